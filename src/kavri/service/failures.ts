import { Topic } from '../tenum'
import { publish } from '../topic'

/** Told of a failure. When it returns true, the failure isn't reported besides. */
export type OnError = (error: Error) => unknown

export function toError(failure: unknown): Error {
  return failure instanceof Error ? failure : new Error(String(failure))
}

export function reporting(onError: OnError | undefined): (failure: unknown) => void {
  return (failure) => {
    const error = toError(failure)
    if (!onError?.(error)) publish(Topic.exceptionOccurred, error)
  }
}

/** For a failure while another one is being reported: only the console hears of it. */
export function complain(failure: unknown): void {
  console.error(`Exception while handling exception: ${toError(failure).message}`)
}
