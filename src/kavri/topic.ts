import type { Topic } from './tenum'

/**
 * The values that travel on a channel, in order. Whoever owns a channel declares it:
 *
 *     declare module '../topic' {
 *       interface TopicValues { [Topic.layerChanged]: [layer: LayerName] }
 *     }
 */
export interface TopicValues {
  /** Without a number the subscriber takes that of the error; without a detail the error's message. */
  [Topic.exceptionOccurred]: [
    error: unknown,
    errorNumber?: number,
    summary?: string,
    detail?: string,
    silent?: boolean,
  ]
}

type ValuesOf<Channel extends string> = Channel extends keyof TopicValues ? TopicValues[Channel] : unknown[]

type Handler<Channel extends string> = (...values: ValuesOf<Channel>) => void

export interface Subscription {
  remove(): void
}

interface Subscriber extends Subscription {
  handler: (...values: unknown[]) => void
}

const channels = new Map<string, Set<Subscriber>>()

/**
 * Calls the subscribers of the channel in the order in which they subscribed and returns after the
 * last one. What one of them throws reaches the caller, and the later ones aren't called.
 */
export function publish<Channel extends string>(channel: Channel, ...values: ValuesOf<Channel>): void {
  const subscribers = channels.get(channel)
  if (!subscribers) return
  for (const subscriber of [...subscribers]) {
    if (subscribers.has(subscriber)) subscriber.handler(...values)
  }
}

export function subscribe<Channel extends string>(channel: Channel, handler: Handler<Channel>): Subscription {
  const subscribers = channels.get(channel) ?? new Set()
  channels.set(channel, subscribers)
  const subscriber: Subscriber = {
    handler: handler as Subscriber['handler'],
    remove: () => void subscribers.delete(subscriber),
  }
  subscribers.add(subscriber)
  return subscriber
}

/** Ends every subscription. */
export function releaseAll(): void {
  for (const subscribers of channels.values()) subscribers.clear()
}

/** The subscriptions of one owner, who ends them together with `remove()`. */
export class Subscriptions implements Subscription {
  readonly #all: Subscription[] = []

  subscribe<Channel extends string>(channel: Channel, handler: Handler<Channel>): Subscription {
    const subscription = subscribe(channel, handler)
    this.#all.push(subscription)
    return subscription
  }

  remove(): void {
    for (const subscription of this.#all.splice(0)) subscription.remove()
  }
}
