/*
 * Keeps one scanner for the whole process in module state, started and stopped by the two
 * functions here, each within ten seconds.
 */
import { constants } from '../utility/constants'
import { log } from '../utility/log'
import { timeout } from '../utility/promise'
import { TemplateScanner } from './TemplateScanner'
import { openTemplateDatabase } from './templateDatabaseManager'

const WINDOW_EVENT_TIMEOUT = 10 * constants.ONE_SECOND

let scanner: TemplateScanner | undefined

/** Resolves after the first scan. One that takes too long is a failure, but goes on. */
export async function create(templateLocation: string): Promise<void> {
  if (scanner) return
  log.info('Creating the template scanner window.')
  // Set before the wait, so a second call during the first scan returns at once and starts no
  // other scanner.
  scanner = new TemplateScanner(templateLocation, openTemplateDatabase())
  await timeout(scanner.start(), WINDOW_EVENT_TIMEOUT, 'Template scanner window create timed out.')
  log.info('Template scanner window created.')
}

export async function close(): Promise<void> {
  if (!scanner) return
  log.info('Closing the template scanner window.')
  await timeout(scanner.stop(), WINDOW_EVENT_TIMEOUT, 'Template scanner window close timed out.')
  // Reached only when the stop succeeded; after a throw the scanner is kept and close can be
  // called again.
  scanner = undefined
  log.info('Template scanner window closed.')
}
