import type { ShellWindow } from '../runtime/shellWindow'
import { log } from '../utility/log'
import { create } from './window'

export async function show(parent: ShellWindow): Promise<void> {
  log.debug('Loading about window.')
  const window = await create({ page: 'about.page.html', parent, width: 648, height: 341 })
  window.on('closed', () => log.debug('About window closing.'))
}
