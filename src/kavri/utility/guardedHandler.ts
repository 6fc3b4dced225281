import { nls } from '../nls'
import { raiseException } from './Utility/errors'

/** Hosts register what they like: what it takes and returns is known only to the event's owner. */
export type HostHandler = (...values: never[]) => unknown

/** Host code never stops the engine: what it throws is reported, and the fallback is the result. */
export function callGuarded(handler: HostHandler, values: unknown[], fallback?: unknown): unknown {
  try {
    return handler(...(values as never[]))
  } catch (error) {
    raiseException(1320, nls.errorMessages.exceptionInEditorEventHandler1320, error)
    return fallback
  }
}
