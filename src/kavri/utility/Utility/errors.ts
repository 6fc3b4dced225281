import { Topic } from '../../tenum'
import { publish } from '../../topic'

/** The number names the error's text and travels with it to the host. */
export interface NumberedError extends Error {
  kavriErrNbr: number
}

export function createError(message: string, errorNumber: number): NumberedError {
  return Object.assign(new Error(message), { kavriErrNbr: errorNumber })
}

/** Reports an error to the user and the log. Without an error object the message becomes the detail. */
export function raiseException(errorNumber: number, message: string, error?: unknown): void {
  if (error) publish(Topic.exceptionOccurred, error, errorNumber, message)
  else publish(Topic.exceptionOccurred, new Error(message), errorNumber)
}
