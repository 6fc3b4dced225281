import type { Handle } from '../Widget'

/** A notice with several listeners, called in order. */
export class Signal<Values extends unknown[]> {
  private readonly listeners = new Set<(...values: Values) => void>()

  add(listener: (...values: Values) => void): Handle {
    this.listeners.add(listener)
    return { remove: () => void this.listeners.delete(listener) }
  }

  fire(...values: Values): void {
    for (const listener of [...this.listeners]) listener(...values)
  }
}
