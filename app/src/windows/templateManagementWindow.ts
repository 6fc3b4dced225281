import type { ShellWindow } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { singleWindow } from './singleWindow'
import { create } from './window'

export const show = singleWindow(
  async (
    parent: ShellWindow,
    gisConfiguration: unknown,
    autoDrawConfiguration: unknown,
    userSettings: unknown,
  ) => {
    const { width, height } = await parent.getBounds()
    // Map configurations hold keys of map services: they never go into an address.
    const data = { gisConfiguration, autoDrawConfiguration, userSettings }
    const size = { width, height, useContentSize: true }
    const window = await create({ page: 'templateManagement.page.html', data, parent, modal: true, ...size })
    log.info('Template manager created.')
    window.on('closed', () => log.info(i18n('Template manager window closing.')))
    return window
  },
)
