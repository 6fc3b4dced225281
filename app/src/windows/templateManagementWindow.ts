import type { ShellWindow } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { timeout } from '../utility/promise'
import { showMessageBox } from './dialog'
import { focusModal } from './modal'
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
    const page = 'templateManagement.page.html'
    const window = await create({ page, data, parent, modal: true, asksBeforeClosing: true, ...size })
    window.on('closing', () => closeUnlessUnsaved(window).catch(log.error))
    log.info('Template manager created.')
    window.on('closed', () => log.info(i18n('Template manager window closing.')))
    return window
  },
)

async function closeUnlessUnsaved(window: ShellWindow): Promise<void> {
  // A page that can't tell may still hold a drawing.
  const isUnsaved = await timeout(window.call('has-unsaved-changes')).catch(() => true)
  if (focusModal(window)) return
  if (!isUnsaved || (await mayLoseChanges(window))) await window.destroy()
}

async function mayLoseChanges(window: ShellWindow): Promise<boolean> {
  const { response } = await showMessageBox(
    {
      type: 'question',
      buttons: [i18n('Yes'), i18n('No')],
      defaultId: 1,
      cancelId: 1,
      title: i18n('Unsaved Template Changes'),
      message: i18n('Are you sure you want to exit without saving your changes?'),
      detail: i18n('Your template changes have not been saved. If you exit now your changes will be lost.'),
    },
    window,
  )
  return response === 0
}
