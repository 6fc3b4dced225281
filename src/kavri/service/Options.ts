/*
 * Passes the topic that asks for the options on to the openOptions event, which is built here
 * without an action of its own.
 */
import { Topic } from '../tenum'
import { SingletonEvent } from '../utility/SingletonEvent'
import { HostService } from './HostService'

const createEvents = () => ({ openOptions: new SingletonEvent() })

/** Only a host has a window with options. */
class OptionsService extends HostService<ReturnType<typeof createEvents>> {
  constructor() {
    const notInitialized = 'Options not initialized'
    super({ notInitialized, initializedTwice: 'Options already initialized' }, createEvents)
  }

  initialize(): void {
    this.start()
    // Held by the service's subscriptions, so the inherited reset ends it.
    this.subscriptions.subscribe(Topic.cmdOpenOptions, () => void this.events.openOptions.fire())
  }
}

export const Options = new OptionsService()
