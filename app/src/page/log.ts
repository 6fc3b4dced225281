import { stackOf } from '../utility/stack'
import { asyncFunction } from './remote'

const writeLog = asyncFunction('writeLog')

const write = (level: 'error' | 'info' | 'debug') => (message: unknown) => {
  // The main process may be gone by now; then there is no log either.
  writeLog(level, stackOf(message)).catch(() => {})
}

/** The log of the program; the main process writes it. */
export const log = { error: write('error'), info: write('info'), debug: write('debug') }
