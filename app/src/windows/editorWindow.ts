import type { ShellWindow } from '../runtime/shellWindow'
import * as templateScannerWindow from '../templates/templateScannerWindow'
import { constants, exitCodes } from '../utility/constants'
import { exit } from '../utility/exit'
import { globals } from '../utility/globals'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { timeout } from '../utility/promise'
import { showMessageBox } from './dialog'
import { failWindow, hasFailed } from './failure'
import { focusModal } from './modal'
import { type CreateOptions, create as createWindow } from './window'

const editors = new Set<ShellWindow>()
let lastNumber = 0

export function getOptions(number: number, show: boolean, ipcResourceName?: string): CreateOptions {
  const query = new URLSearchParams({ n: `${number}`, ...(ipcResourceName && { p: ipcResourceName }) })
  return {
    page: `editor.page.html?${query}`,
    width: 1024,
    height: 768,
    geometrySection: `editor.${number}`,
    asksBeforeClosing: true,
    show,
  }
}

/** @param ipcResourceName the pipe on which a host program drives the window */
export async function create(show: boolean, ipcResourceName?: string): Promise<ShellWindow> {
  const number = ++lastNumber
  log.debug(`Creating editor window ${number}.`)
  const window = await createWindow(getOptions(number, show, ipcResourceName))
  editors.add(window)
  window.on('closing', () => {
    log.debug(`Editor window ${number} closing.`)
    // A host's window is closed by its endpoint.
    if (!ipcResourceName) closeWhenSaved(window).catch(log.error)
  })
  window.on('crashed', () => {
    failWindow(window, i18n('The editor has ended unexpectedly.'), '').catch(log.error)
  })
  window.on('closed', () => {
    log.info(`Editor window ${number} closed.`)
    editors.delete(window)
    if (editors.size === 0) endWithLastWindow(hasFailed(window)).catch(log.error)
  })
  log.info(`Editor window ${number} created.`)
  return window
}

async function endWithLastWindow(failed: boolean): Promise<void> {
  log.info('All editor windows closed.')
  if (globals.exiting) return
  if (globals.apiMode) {
    globals.editorStarted = false
    return
  }
  try {
    await templateScannerWindow.close()
  } catch (error) {
    log.error('Unable to close the template scanner window.')
    log.error(error)
    exit(exitCodes.exception)
  }
  exit(failed ? exitCodes.exception : exitCodes.success)
}

const ANSWERS = ['save', 'close', 'stay'] as const
type Answer = (typeof ANSWERS)[number]

/** Windows about which it is being decided. */
const asked = new Set<ShellWindow>()

async function closeWhenSaved(window: ShellWindow): Promise<void> {
  if (focusModal(window) || asked.has(window)) return
  asked.add(window)
  const answer = await decide(window).finally(() => asked.delete(window))
  if (answer === 'stay' || (answer === 'save' && !(await window.call('save-diagram')))) return
  // Not every system keeps the user from drawing on while its save dialog is open.
  if (answer === 'save') return closeWhenSaved(window)
  await window.destroy()
}

async function decide(window: ShellWindow): Promise<Answer> {
  try {
    const answer = await timeout(readState(window), 30 * constants.ONE_SECOND)
    if (answer) return answer
  } catch (error) {
    // A page that can't tell may still hold a drawing.
    log.error(error)
  }
  // On a busy computer the save dialog may have come meanwhile.
  return focusModal(window) ? 'stay' : askToSave(window)
}

/** Nothing for a diagram that is in no file. */
async function readState(window: ShellWindow): Promise<Answer | undefined> {
  if (await asksAboutRows(window)) return 'stay'
  return (await window.call('has-unsaved-diagram')) === true ? undefined : 'close'
}

/** Whether the page asks its user about typed measurements; it closes the window itself when they may go. */
export async function asksAboutRows(window: ShellWindow): Promise<boolean> {
  const isAsking = (await window.call('keeps-open-rows')) === true
  if (isAsking) await window.focus()
  return isAsking
}

export async function askToSave(window: ShellWindow): Promise<Answer> {
  const { response } = await showMessageBox(
    {
      type: 'question',
      buttons: [i18n('Save'), i18n("Don't Save"), i18n('Cancel')],
      message: i18n('Do you want to save your changes to the diagram?'),
    },
    window,
  )
  return ANSWERS[response]!
}
