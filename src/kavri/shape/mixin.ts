/** Any class of agents: each is constructed with the element that it serves. */
export type AgentClass<Instance> = abstract new (element: SVGElement) => Instance

/**
 * A function that puts a class on top of another. `Adds` lists the operations that the class has
 * besides those it replaces, as methods, those of the mixins below it included; `Needs` is what it
 * finds below it.
 */
export interface Mixin<Adds, Needs = never> {
  (Base: AgentClass<Needs>): AgentClass<unknown>
  readonly below: readonly Mixin<unknown>[]
  /** Only for the type. */
  readonly adds?: Adds
}

/** `below` names the mixins that must lie under this one; `compose` puts them there. */
export function mixin<Adds, Needs>(
  below: readonly Mixin<unknown>[],
  extend: (Base: AgentClass<Needs>) => AgentClass<Needs & Adds>,
): Mixin<Adds, Needs> {
  return Object.assign((Base: AgentClass<Needs>) => extend(Base), { below })
}

type AddedBy<Mixins> = Mixins extends readonly [Mixin<infer Adds>, ...infer Rest]
  ? Adds & AddedBy<Rest>
  : unknown

const applied = new WeakMap<object, ReadonlySet<Mixin<unknown>>>()

/**
 * The base class with the mixins on top, the last one uppermost: it wins, and its `super.x()` is the
 * operation that it replaced. A mixin that is in already, also by way of the base, isn't applied again.
 */
export function compose<Base extends AgentClass<object>, const Mixins extends readonly Mixin<unknown>[]>(
  Base: Base,
  ...mixins: Mixins
): AgentClass<InstanceType<Base> & AddedBy<Mixins>> {
  const done = new Set(appliedTo(Base))
  let result: AgentClass<unknown> = Base
  const add = (mixin: Mixin<unknown>) => {
    if (done.has(mixin)) return
    mixin.below.forEach(add)
    done.add(mixin)
    result = mixin(result as AgentClass<never>)
  }
  mixins.forEach(add)
  applied.set(result, done)
  return result as AgentClass<InstanceType<Base> & AddedBy<Mixins>>
}

/** Whether the agent's class has the mixin, and so its operations. */
export function hasMixin<Agent extends object, Adds>(
  agent: Agent,
  mixin: Mixin<Adds>,
): agent is Agent & Adds {
  return appliedTo(agent.constructor).has(mixin)
}

function appliedTo(Class: object | null): ReadonlySet<Mixin<unknown>> {
  for (let at = Class; at; at = Object.getPrototypeOf(at)) {
    const mixins = applied.get(at)
    if (mixins) return mixins
  }
  return new Set()
}
