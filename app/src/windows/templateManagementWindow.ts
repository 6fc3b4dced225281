import type { ShellWindow } from '../runtime/shellWindow'
import { globals } from '../utility/globals'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import type { UserOptions } from '../utility/pageMessages'
import { timeout } from '../utility/promise'
import { showMessageBox } from './dialog'
import { leave, stayFor } from './editorWindow'
import type { KeptWork } from './handedDiagram'
import { giveWork, holdWork, takeWork } from './keptDiagram'
import { focusModal } from './modal'
import { singleWindow } from './singleWindow'
import { create } from './window'

/** Given to the page. */
export interface TemplateWindowData {
  options: UserOptions
  /** Names what its user goes on with. */
  kept?: string
}

export const show = singleWindow(
  async (
    parent: ShellWindow,
    gisConfiguration: unknown,
    autoDrawConfiguration: unknown,
    userSettings: unknown,
    work?: KeptWork,
  ) => {
    // Map configurations hold keys of map services: they never go into an address.
    const options = { gisConfiguration, autoDrawConfiguration, userSettings }
    const data: TemplateWindowData = { options, kept: work && giveWork(work) }
    const over = findParent(parent)
    const { width, height } = (await over?.getBounds()) ?? {}
    const size = { width, height, useContentSize: true }
    const page = 'templateManagement.page.html'
    const window = await create({ page, data, parent: over, modal: true, asksBeforeClosing: true, ...size })
    stayFor(window)
    if (work) holdWork(window, work)
    window.on('closing', () => closeUnlessUnsaved(window).catch(log.error))
    window.on('crashed', () => window.destroy().catch(log.error))
    window.on('closed', () => {
      log.info(i18n('Template manager window closing.'))
      const goOn = (left: KeptWork) =>
        show(parent, gisConfiguration, autoDrawConfiguration, userSettings, left)
      offerUnsaved(window, parent, goOn)
        .catch(log.error)
        .finally(() => leave(window))
    })
    log.info('Template manager created.')
    return window
  },
)

/** In offices its user can close the editor under an open window. */
const findParent = (parent: ShellWindow) => (parent.isDestroyed() ? undefined : parent)

/** Nobody could ask before the window closed. */
async function offerUnsaved(
  window: ShellWindow,
  parent: ShellWindow,
  goOn: (work: KeptWork) => Promise<void>,
): Promise<void> {
  const work = takeWork(window)
  // A host has closed its editor, and this window with it.
  if (!work?.isUnsaved || (globals.apiMode && parent.isDestroyed())) return
  while (!(await mayLoseChanges(findParent(parent)))) {
    // Whoever closes the new window while it opens is asked again.
    const isOpen = await goOn(work).then(() => true, log.error)
    if (isOpen) return
  }
}

async function closeUnlessUnsaved(window: ShellWindow): Promise<void> {
  // A page that can't tell may still hold a drawing.
  const isUnsaved = await timeout(window.call('has-unsaved-changes')).catch(() => true)
  if (focusModal(window)) return
  if (isUnsaved && !(await mayLoseChanges(window))) return
  takeWork(window)
  await window.destroy()
}

async function mayLoseChanges(window?: ShellWindow): Promise<boolean> {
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
