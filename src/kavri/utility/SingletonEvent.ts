import type { Subscription } from '../topic'
import { callGuarded, type HostHandler } from './guardedHandler'

/** A host event with one handler at a time, which may take over or add to the built-in default. */
export class SingletonEvent<Values extends unknown[] = unknown[], Result = unknown> {
  handlers: { curr?: HostHandler; def?: HostHandler }

  constructor(defaultHandler?: (...values: Values) => Result) {
    this.handlers = { curr: defaultHandler, def: defaultHandler }
  }

  /** Removing the registration brings the default back, unless another handler came since. */
  registerHandler(handler: HostHandler): Subscription {
    this.handlers.curr = handler
    return {
      remove: () => {
        if (this.handlers.curr === handler) this.handlers.curr = this.handlers.def
      },
    }
  }

  /** A handler that returns `{ doDefault: true }` has the default run too, for its result. */
  fire(...values: Values): Result | undefined {
    const { curr, def } = this.handlers
    const result = curr && callGuarded(curr, values)
    const wantsDefault = (result as { doDefault?: unknown } | null | undefined)?.doDefault === true
    return (wantsDefault && def && curr !== def ? callGuarded(def, values, result) : result) as Result
  }

  destroy(): void {
    this.handlers = {}
  }
}
