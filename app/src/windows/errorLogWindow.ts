/*
 * Opens the error log page as a modal window over its parent; the promise resolves once it is
 * created, not when it closes.
 */
import type { ShellWindow } from '../runtime/shellWindow'
import { log } from '../utility/log'
import { create } from './window'

export async function show(parent: ShellWindow): Promise<void> {
  const size = { width: 648, height: 400, useContentSize: true }
  const window = await create({ page: 'errorLog.page.html', parent, modal: true, ...size })
  log.debug('Error log window created.')
  window.on('closed', () => log.debug('Error log window closing.'))
}
