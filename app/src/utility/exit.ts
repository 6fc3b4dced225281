import { constants, exitCodes } from './constants'
import { globals } from './globals'
import { log } from './log'

/** Milliseconds in which the system ends all programs of a user who signs out. */
const SIGN_OUT = 10 * constants.ONE_SECOND

let askedToQuit = 0

/** The system has asked the program to end. */
export const noteQuitting = () => void (askedToQuit = Date.now())

/** Milliseconds since then. */
export const sinceQuitting = () => Date.now() - askedToQuit

/** What ends now was asked to end, too: nobody is there to answer. */
export const isSigningOut = () => sinceQuitting() < SIGN_OUT

/** Ends the whole program at once; windows are not asked. */
export function exit(code: number = exitCodes.success): never {
  globals.exiting = true
  log.info(`Exiting application with status ${code}.`)
  process.exit(code)
}
