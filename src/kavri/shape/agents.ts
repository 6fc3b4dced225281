import { nls } from '../nls'
import { agentName, kvrAttr, Topic } from '../tenum'
import { publish } from '../topic'
import { isShapeElement } from '../utility/UtilitySvg/elements'
import type { _MixinMetadata } from './_MixinMetadata'
import type { ShapeAgent } from './types'

export type AgentType = new (element: SVGElement) => _MixinMetadata

/** Agent classes by declared name: "kavri.shape.street", "kavri.MapLayer". */
const classes = new Map<string, AgentType>()
/** On the element itself: a weak map of thousands takes long to fill, and longer to be cleared of what is gone. */
const AGENT = Symbol('agent')
type WithAgent = Element & { [AGENT]?: _MixinMetadata }
const reportedNames = new Set<string>()

const shapeClass = (name: string) => `kavri.shape.${name}`
const GROUP = shapeClass(agentName.group)
const FALLBACK = shapeClass('fallback')

/** The element types that have agents: always of this class, or of this one when the element names none. */
const elementTypes = new Map<string, { always: string } | { byDefault: string }>([
  ['line', { always: shapeClass('line') }],
  ['image', { always: shapeClass(agentName.image) }],
  ['text', { always: FALLBACK }],
  ['tspan', { always: FALLBACK }],
  ['defs', { always: FALLBACK }],
  ['pattern', { always: FALLBACK }],
  ['circle', { byDefault: shapeClass(agentName.circle) }],
  ['rect', { byDefault: shapeClass('rect') }],
  ['ellipse', { byDefault: shapeClass('ellipse') }],
  ['path', { byDefault: FALLBACK }],
  ['g', { byDefault: GROUP }],
])

/** Makes the class the agent of the elements whose `kvr-agent` is this name. */
export function registerShape(name: string, Agent: AgentType): void {
  classes.set(shapeClass(name), Agent)
}

/** The same for layers, by class name: "MapLayer" serves the groups whose `kvr-agent` is "mapLayer". */
export function registerLayer(name: string, Agent: AgentType): void {
  classes.set(`kavri.${name}`, Agent)
}

/** The names under which shapes are registered. */
export function registeredShapes(): string[] {
  const prefix = shapeClass('')
  return [...classes.keys()]
    .filter((name) => name.startsWith(prefix))
    .map((name) => name.slice(prefix.length))
}

/** Whether the element is of a type that has agents; the root element and metadata have none. */
export const hasAgent = isShapeElement

/** A damaged shape lacks the elements that its agent works on. */
export class MissingParts extends Error {}

type ClassOf<Agent> = abstract new (...values: never[]) => Agent

/**
 * The agent of the element, made and initialized on the first call. A failed `init` is reported and
 * not tried again. The agent is known before its `init` runs, which may ask for it.
 *
 * With a class, an element whose agent is none of it is an error at once: a damaged shape isn't what it
 * is named. Without one the type is the caller's promise; where other shapes may come, ask a finder of
 * `roles.ts`.
 */
export function agentOf<Agent extends object>(element: Element, Class: ClassOf<Agent>): Agent
export function agentOf<Agent extends object = ShapeAgent>(element: Element): Agent
export function agentOf(element: Element, Class?: ClassOf<object>): object {
  const agent = findAgent(element)
  if (Class && !(agent instanceof Class))
    throw new Error(`${element.id || element.localName} is no ${Class.name}`)
  return agent
}

function findAgent(element: Element): _MixinMetadata {
  const known = (element as WithAgent)[AGENT]
  if (known) return known
  const className = agentClassName(element)
  const agent = new (classNamed(className))(element as SVGElement)
  const owner: WithAgent = element
  owner[AGENT] = agent
  if (className === FALLBACK) reportUnknownName(element)
  try {
    agent.init()
  } catch (error) {
    reportFailure(error)
    if (error instanceof MissingParts) return treatAsDamaged(element)
  }
  return agent
}

/**
 * From now on the shape, and any copy of it, is a plain one: it can be seen, selected, moved and deleted.
 * So are its parts, any of which may be what fails. Stored, it is what it was.
 */
export function treatAsDamaged<Agent extends object>(element: Element): Agent {
  for (const part of [element, ...element.querySelectorAll(`[${kvrAttr.agent}]`)]) {
    part.setAttribute(kvrAttr.damaged, 'true')
    dropAgent(part)
  }
  return agentOf<Agent>(element)
}

/** The next `agentOf` makes a new agent: for a layer whose content was replaced. */
export function dropAgent(element: Element): void {
  const owner: WithAgent = element
  owner[AGENT] = undefined
}

/** The agents of the children that have one, in drawing order. */
export function childAgents(element: Element): ShapeAgent[] {
  return Array.from(element.children)
    .filter(hasAgent)
    .map((child) => agentOf(child))
}

/** Declared name of the agent's class, such as "kavri.shape.circle"; makes no agent. */
export function agentClassName(element: Element): string {
  const type = elementTypes.get(element.localName)
  if (!type) throw new Error(`A ${element.localName} element has no agent`)
  if ('always' in type) return type.always
  if (element.hasAttribute(kvrAttr.damaged)) return FALLBACK
  const name = element.getAttribute(kvrAttr.agent)
  if (!name) return type.byDefault
  const className = shapeClass(name)
  if (classes.has(className)) return className
  if (type.byDefault !== GROUP) return FALLBACK
  const layer = `kavri.${name.charAt(0).toUpperCase()}${name.slice(1)}`
  return /layer$/i.test(name) && classes.has(layer) && !isPart(element) ? layer : GROUP
}

/** Whether the element belongs to something that has an agent by name: layers don't. */
function isPart(element: Element): boolean {
  return element.parentElement?.closest(`[${kvrAttr.agent}]`) != null
}

/** Whether the agent has an operation of that name; makes no agent. */
export function agentImplements(element: Element, operation: string): boolean {
  return typeof Reflect.get(classNamed(agentClassName(element)).prototype, operation) === 'function'
}

function classNamed(className: string): AgentType {
  const Agent = classes.get(className)
  if (!Agent) throw new Error(`${className} is not registered`)
  return Agent
}

/** Shapes of an unknown kind stay in the drawing as they are; the user hears of each kind once. */
function reportUnknownName(element: Element): void {
  const name = element.getAttribute(kvrAttr.agent)
  const type = elementTypes.get(element.localName)
  if (!name || !type || 'always' in type || type.byDefault === GROUP) return
  if (classes.has(shapeClass(name)) || reportedNames.has(name)) return
  reportedNames.add(name)
  reportFailure(new Error(`Unknown shape "${name}"`))
}

export function reportFailure(error: unknown): void {
  publish(Topic.exceptionOccurred, error, 1000, nls.errorMessages.shapeInitialzationError1000)
}

/** The shapes of a layer, the lowest first. */
export function shapesIn(layer: Element): SVGElement[] {
  const shapes: SVGElement[] = []
  for (let child = layer.firstElementChild; child; child = child.nextElementSibling) {
    if (hasAgent(child)) shapes.push(child)
  }
  return shapes
}

/** Those of them whose kind has the operation; asks each kind once and makes no agents. */
export function shapesWith(layer: Element, operation: string): SVGElement[] {
  const kinds = new Map<string, boolean>()
  return shapesIn(layer).filter((shape) => {
    const kind = `${shape.localName} ${shape.getAttribute(kvrAttr.agent)}`
    const known = kinds.get(kind) ?? agentImplements(shape, operation)
    kinds.set(kind, known)
    return known
  })
}
