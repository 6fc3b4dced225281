import { createHash } from 'node:crypto'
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

/** What happened last to the diagram files of one window. */
interface Saves {
  /** Fingerprint of the text in the last file that was written. */
  written?: string
  /** Fingerprint of a text whose file was not written although the engine handed it over. */
  refused?: string
  /** Takes the end of the next save. */
  onEnd?: (written: boolean) => void
}

const saves = new Map<ShellWindow, Saves>()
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
  saves.set(window, {})
  window.on('closing', () => {
    log.debug(`Editor window ${number} closing.`)
    closeWhenSaved(window).catch(log.error)
  })
  window.on('crashed', () => {
    const title = i18n('The editor has ended unexpectedly.')
    failWindow(window, title, i18n('The other windows are not affected.')).catch(log.error)
  })
  window.on('closed', () => {
    log.info(`Editor window ${number} closed.`)
    saves.delete(window)
    if (saves.size === 0) endWithLastWindow(hasFailed(window)).catch(log.error)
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

const fingerprint = (text: string | Buffer) => createHash('sha256').update(text).digest('hex')

/** The user has chosen what becomes of a diagram that a window handed over for saving. */
export function noteSave(window: ShellWindow | undefined, text: Buffer, written: boolean): void {
  const state = window && saves.get(window)
  if (!state) return
  state[written ? 'written' : 'refused'] = fingerprint(text)
  state.onEnd?.(written)
}

const closing = new Set<ShellWindow>()

async function closeWhenSaved(window: ShellWindow): Promise<void> {
  if (focusModal(window) || closing.has(window)) return
  closing.add(window)
  try {
    if (!(await hasUnsavedDiagram(window)) || (await offerToSave(window))) await window.destroy()
  } finally {
    closing.delete(window)
  }
}

interface DiagramState {
  dirty: boolean
  text?: string
}

/**
 * The engine counts a diagram as saved once it has handed the text over; the user may still have refused the
 * file.
 */
async function hasUnsavedDiagram(window: ShellWindow): Promise<boolean> {
  const { written, refused } = saves.get(window) ?? {}
  let state: DiagramState
  try {
    const answer = window.call('get-diagram-state', refused !== undefined) as Promise<
      DiagramState | undefined
    >
    state = (await timeout(answer, 10 * constants.ONE_SECOND)) ?? { dirty: false }
  } catch (error) {
    // Whoever can't tell may still hold a drawing.
    log.error(error)
    return true
  }
  if (state.text === undefined) return state.dirty
  const current = fingerprint(state.text)
  return current !== written && (state.dirty || current === refused)
}

/** @returns whether the window may close */
async function offerToSave(window: ShellWindow): Promise<boolean> {
  const { response } = await showMessageBox(
    {
      type: 'question',
      buttons: [i18n('Save'), i18n("Don't Save"), i18n('Cancel')],
      defaultId: 0,
      cancelId: 2,
      message: i18n('Do you want to save your changes to the diagram?'),
    },
    window,
  )
  if (response !== 0) return response === 1
  return new Promise((resolve, reject) => {
    saves.get(window)!.onEnd = resolve
    window.call('save-diagram').catch(reject)
  })
}
