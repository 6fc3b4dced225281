import type { ShellWindow } from '../runtime/shellWindow'
import { globals } from '../utility/globals'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import type { UserOptions } from '../utility/pageMessages'
import { timeout } from '../utility/promise'
import type { MessageBoxOptions } from '../utility/remoteFunctions'
import { showMessageBox } from './dialog'
import { findParent, leave, stayFor } from './editorWindow'
import type { KeptWork } from './handedDiagram'
import { askAbout, giveWork, holdWork, isUntouched, takeWork } from './keptDiagram'
import { focusModal } from './modal'
import { settle } from './patience'
import { singleWindow } from './singleWindow'
import { create, decideOnClosing } from './window'

/** Given to the page. */
export interface TemplateWindowData {
  options: UserOptions
  /** Names what its user goes on with. */
  kept?: string
}

/** What its user goes on with, in a window. Another one may be open meanwhile. */
const shown = new WeakSet<KeptWork>()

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
    const window = await create({
      page,
      data,
      parent: over,
      modal: true,
      // A host closes it with its editor.
      outlivesParent: !globals.apiMode,
      asksBeforeClosing: true,
      ...size,
    })
    stayFor(window)
    if (work) {
      holdWork(window, work)
      shown.add(work)
    }
    decideOnClosing(window, () => closeUnlessUnsaved(window))
    let hasCrashed = false
    window.on('crashed', () => {
      hasCrashed = true
      window.destroy().catch(log.error)
    })
    window.on('closed', () => {
      log.info(i18n('Template manager window closing.'))
      const goOn = async (left: KeptWork) => {
        await show(parent, gisConfiguration, autoDrawConfiguration, userSettings, left)
        return shown.has(left)
      }
      offerUnsaved(window, parent, hasCrashed ? AFTER_CRASH : ON_CLOSING, goOn)
        .catch(log.error)
        .finally(() => leave(window))
    })
    log.info('Template manager created.')
    return window
  },
)

/** Nobody could ask before the window closed. */
async function offerUnsaved(
  window: ShellWindow,
  parent: ShellWindow,
  question: Question,
  goOn: (work: KeptWork) => Promise<boolean>,
): Promise<void> {
  const work = takeWork(window)
  // A host has closed its editor, and this window with it.
  if (!work?.isUnsaved || (globals.apiMode && parent.isDestroyed())) return
  const about = { ...question, options: () => askAbout(work, question.options()) }
  await settle(
    async () => !(await mayLoseChanges(about, findParent(parent))),
    () => goOn(work),
  )
}

async function closeUnlessUnsaved(window: ShellWindow): Promise<void> {
  // A page that can't tell may still hold a drawing.
  const isUnsaved = await timeout(window.call('has-unsaved-changes')).catch(async () => {
    // The template has not come back into it: it is offered once more.
    if (isUntouched(window)) await window.destroy()
    return true
  })
  if (window.isDestroyed() || focusModal(window)) return
  if (isUnsaved && !(await mayLoseChanges(ON_CLOSING, window))) return
  takeWork(window)
  await window.destroy()
}

interface Question {
  /** The button that gives the changes up. */
  loss: number
  options(): MessageBoxOptions
}

const ON_CLOSING: Question = {
  loss: 0,
  options: () => ({
    type: 'question',
    buttons: [i18n('Yes'), i18n('No')],
    defaultId: 1,
    cancelId: 1,
    title: i18n('Unsaved Template Changes'),
    message: i18n('Are you sure you want to exit without saving your changes?'),
    detail: i18n('Your template changes have not been saved. If you exit now your changes will be lost.'),
  }),
}

const AFTER_CRASH: Question = {
  loss: 1,
  options: () => ({
    type: 'error',
    buttons: [i18n('Open Again'), i18n("Don't Save")],
    cancelId: 0,
    message: i18n('The template editor has ended unexpectedly.'),
    detail: i18n('Your template is still there. You can go on with it.'),
  }),
}

async function mayLoseChanges({ loss, options }: Question, window?: ShellWindow): Promise<boolean> {
  return (await showMessageBox(options(), window)).response === loss
}
