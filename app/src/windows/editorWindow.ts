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

interface Saves {
  /** Fingerprint of the diagram in the last file that was written. */
  written?: string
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

/** Fingerprint of the window's diagram; nothing when it has not changed since it was loaded. */
async function readChanges(window: ShellWindow): Promise<string | undefined> {
  const text = await timeout(window.call('get-changed-diagram'), 10 * constants.ONE_SECOND)
  return typeof text === 'string' ? createHash('sha256').update(text).digest('hex') : undefined
}

/**
 * Remembers what a diagram file will hold.
 * @param save lets the user choose the file and writes it; false when the user chose none
 */
export async function saveDiagram(window: ShellWindow, save: () => Promise<boolean>): Promise<void> {
  const changes = await readChanges(window)
  const written = await save()
  const state = saves.get(window)
  if (state && written) state.written = changes
  state?.onEnd?.(written)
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

async function hasUnsavedDiagram(window: ShellWindow): Promise<boolean> {
  try {
    const changes = await readChanges(window)
    return changes !== undefined && changes !== saves.get(window)?.written
  } catch (error) {
    // A page that can't tell may still hold a drawing.
    log.error(error)
    return true
  }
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
