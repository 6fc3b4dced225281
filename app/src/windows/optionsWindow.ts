import type { ShellWindow } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { singleWindow } from './singleWindow'
import { create } from './window'

export const show = singleWindow(async (parent: ShellWindow) => {
  const size = { width: 802, height: 860, useContentSize: true }
  const window = await create({ page: 'optionsWindow.page.html', parent, modal: true, ...size })
  log.info('Options window created.')
  window.on('closed', () => log.info(i18n('Editor Options window closing.')))
  return window
})
