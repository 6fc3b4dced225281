import type { Subscription } from '../topic'
import { callGuarded, type HostHandler } from './guardedHandler'

/** A host event that tells every registered handler, in the order of registration. */
export class MultiCastEvent<Values extends unknown[] = unknown[]> {
  handlers: HostHandler[] = []

  registerHandler(handler: HostHandler): Subscription {
    if (!this.handlers.includes(handler)) this.handlers.push(handler)
    return {
      remove: () => {
        this.handlers = this.handlers.filter((registered) => registered !== handler)
      },
    }
  }

  /** Handlers may register and remove others meanwhile: new ones wait for the next time. */
  fire(...values: Values): void {
    for (const handler of [...this.handlers]) {
      if (this.handlers.includes(handler)) callGuarded(handler, values)
    }
  }

  destroy(): void {
    this.handlers = []
  }
}
