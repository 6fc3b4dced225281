import { format, nls } from '../nls'
import { type Subscription, Subscriptions } from '../topic'
import { raiseException } from '../utility/Utility'

/** A handler of a host event; what it takes and returns is known to the event's owner. */
export type Handler = (...values: never[]) => unknown

interface HostEvent {
  registerHandler(handler: Handler): Subscription
}

interface Complaints {
  /** Thrown by whatever needs the service before it is initialized. */
  notInitialized: string
  initializedTwice: string
}

export const noEvents = () => ({})

/** A part of the engine that exists once in the page, lives as long as the editor and has events for hosts. */
export class HostService<Events extends Readonly<Record<string, HostEvent>> = Record<never, never>> {
  protected readonly subscriptions = new Subscriptions()
  private created: Events | undefined

  constructor(
    private readonly complaints: Complaints,
    private readonly createEvents: () => Events,
  ) {}

  protected get events(): Events {
    if (!this.created) throw new Error(this.complaints.notInitialized)
    return this.created
  }

  get isInitialized(): boolean {
    return this.created !== undefined
  }

  protected start(): void {
    if (this.isInitialized) throw new Error(this.complaints.initializedTwice)
    this.created = this.createEvents()
  }

  reset(): void {
    this.checkInitialized()
    this.subscriptions.remove()
    this.created = undefined
  }

  protected checkInitialized(): void {
    void this.events
  }

  /** A wrong name or handler is reported, not thrown. */
  on(eventName: string, handler: Handler): Subscription | undefined {
    return registerHandler(this.events, eventName, handler)
  }
}

export function registerHandler(
  events: Readonly<Record<string, HostEvent>>,
  eventName: string,
  handler: Handler,
): Subscription | undefined {
  const event = Object.hasOwn(events, eventName) ? events[eventName] : undefined
  if (event && typeof handler === 'function') return event.registerHandler(handler)
  raiseException(1300, format(nls.errorMessages.invalidEditorEventHandlerRegistration1300, { eventName }))
  return undefined
}
