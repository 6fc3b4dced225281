import { exitCodes } from './constants'
import { globals } from './globals'
import { log } from './log'

/** Ends the whole program at once; windows are not asked. */
export function exit(code: number = exitCodes.success): never {
  globals.exiting = true
  log.info(`Exiting application with status ${code}.`)
  process.exit(code)
}
