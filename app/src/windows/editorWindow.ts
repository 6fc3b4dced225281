import { EventEmitter, once } from 'node:events'
import type { ShellWindow } from '../runtime/shellWindow'
import * as templateScannerWindow from '../templates/templateScannerWindow'
import { constants, exitCodes } from '../utility/constants'
import { exit, isSigningOut } from '../utility/exit'
import { globals } from '../utility/globals'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { timeout } from '../utility/promise'
import type { MessageBoxOptions } from '../utility/remoteFunctions'
import { showMessageBox } from './dialog'
import { failWindow, hasFailed } from './failure'
import type { KeptDiagram } from './handedDiagram'
import {
  askAbout,
  giveWork,
  hasLastWord,
  holdWork,
  isUnsaved,
  isUntouched,
  saveDiagram,
  takeWork,
} from './keptDiagram'
import { focusModal } from './modal'
import { askUntilAnswered, settle } from './patience'
import { type CreateOptions, create as createWindow, decideOnClosing, getWindowReferences } from './window'

/** The windows, and diagrams whose page has gone before its user has decided about them. */
const editors = new Set<ShellWindow | KeptDiagram>()
const numbers = new WeakMap<ShellWindow, number>()
let lastNumber = 0

/** A host program cares for them. */
const hosted = new WeakSet<ShellWindow | KeptDiagram>()

/** The program lasts until this window has left, too. */
export function stayFor(window: ShellWindow): void {
  editors.add(window)
  if (globals.apiMode) hosted.add(window)
}

/** Also while the question about a diagram whose window has gone is still opening. */
export const isNeeded = () => editors.size > 0

/** Also under a host, when its editor has ended with what was drawn. */
export const isNeededByUser = () => [...editors].some((editor) => !hosted.has(editor))

const leaving = new EventEmitter()

export async function untilUserHasLeft(): Promise<void> {
  while (isNeededByUser()) await once(leaving, 'left')
}

/** A host's window, which its user can only hide. */
export interface Host {
  /** The pipe on which the host drives the window. */
  ipcResourceName: string
  /** The user has closed it, and the browser let nobody ask before. @param reopen makes another one for the diagram */
  onLeft(diagram: KeptDiagram, reopen: () => Promise<ShellWindow>): void
}

export function getOptions(
  number: number,
  show: boolean,
  ipcResourceName?: string,
  diagram?: KeptDiagram,
): CreateOptions {
  const query = new URLSearchParams({ n: `${number}`, ...(ipcResourceName && { p: ipcResourceName }) })
  return {
    page: `editor.page.html?${query}`,
    data: diagram && giveWork(diagram),
    width: 1024,
    height: 768,
    geometrySection: `editor.${number}`,
    asksBeforeClosing: true,
    show,
  }
}

export const create = (show: boolean, host?: Host) => open(++lastNumber, show, undefined, host)

/** @param diagram with which the user goes on */
async function open(number: number, show: boolean, diagram?: KeptDiagram, host?: Host): Promise<ShellWindow> {
  log.debug(`Creating editor window ${number}.`)
  const window = await createWindow(getOptions(number, show, host?.ipcResourceName, diagram))
  editors.add(window)
  numbers.set(window, number)
  if (host) hosted.add(window)
  if (diagram) holdWork(window, diagram)
  decideOnClosing(window, async () => {
    log.debug(`Editor window ${number} closing.`)
    // A host's window is closed by its endpoint.
    if (!host) await closeWhenSaved(window)
  })
  let telling: Promise<void> | undefined
  window.on('crashed', () => {
    telling = onCrash(window, number).catch(log.error)
  })
  window.on('closed', async () => {
    log.info(`Editor window ${number} closed.`)
    const diagram = decided.has(window) ? undefined : takeWork<KeptDiagram>(window)
    if (diagram && host) goOnForHost(diagram, number, host)
    else if (diagram) offerUnsaved(diagram, number).catch(log.error)
    // The whole browser may have ended: the program lasts until its user has heard that.
    if (telling) await telling
    leave(window)
  })
  log.info(`Editor window ${number} created.`)
  return window
}

export function leave(editor: ShellWindow | KeptDiagram): void {
  editors.delete(editor)
  leaving.emit('left')
  const failed = 'id' in editor && hasFailed(editor)
  if (editors.size === 0) endWithLastWindow(failed).catch(log.error)
}

/** The host still wants what was drawn in a window that its user has closed. */
function goOnForHost(diagram: KeptDiagram, number: number, host: Host): void {
  editors.add(diagram)
  hosted.add(diagram)
  const reopen = () => askUntilAnswered(() => open(number, false, { ...diagram, isLeft: true }, host))
  host.onLeft(diagram, () => reopen().finally(() => leave(diagram)))
}

/** Its user has closed the window, and the browser let nobody ask before. */
async function offerUnsaved(diagram: KeptDiagram, number: number): Promise<void> {
  editors.add(diagram)
  // Only in the editor he can correct them.
  const goesBack = diagram.openRows && open(number, true, { ...diagram, isLeft: true })
  if (await goesBack?.catch(log.error)) return leave(diagram)
  if (await isUnsaved(diagram)) await offer(diagram, number, ON_CLOSING).catch(log.error)
  leave(diagram)
}

async function onCrash(window: ShellWindow, number: number): Promise<void> {
  if (hasLastWord(window)) return window.destroy()
  const diagram = takeWork<KeptDiagram>(window)
  // What ends now was asked to end, too.
  if (isSigningOut() && !diagram?.isUnsaved) return discard(window)
  // A host has what its user hasn't changed.
  if (!diagram || (hosted.has(window) && !(globals.uiEnabled && diagram.isUnsaved)))
    return failWindow(window, i18n('The editor has ended unexpectedly.'), '')
  log.error(`Editor window ${number} has ended unexpectedly.`)
  decided.add(window)
  editors.add(diagram)
  // The browser may have asked him first whether he wants to leave.
  const question = asked.has(window) ? ON_CLOSING : AFTER_CRASH
  await offer(diagram, number, question, window).catch(log.error)
  await window.destroy()
  leave(diagram)
}

/** Until the diagram of a page that has gone is saved, given up, or in an editor again. */
async function offer(
  diagram: KeptDiagram,
  number: number,
  question: Question,
  parent?: ShellWindow,
): Promise<void> {
  const ask = () =>
    put(question, parent?.isDestroyed() ? undefined : parent, diagram).catch(async (error) => {
      if (await isUnsaved(diagram)) throw error
      log.error(error)
      return 'close'
    })
  await settle(
    async () => (await ask()) === 'stay',
    () => open(number, true, diagram),
  )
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

type Answer = 'save' | 'close' | 'stay'

interface Question {
  /** What the buttons mean. */
  answers: readonly Answer[]
  options(): MessageBoxOptions
}

const ON_CLOSING: Question = {
  answers: ['save', 'close', 'stay'],
  options: () => ({
    type: 'question',
    buttons: [i18n('Save'), i18n("Don't Save"), i18n('Cancel')],
    message: i18n('Do you want to save your changes to the diagram?'),
  }),
}

const AFTER_CRASH: Question = {
  answers: ['stay', 'save', 'close'],
  options: () => ({
    type: 'error',
    buttons: [i18n('Open Again'), i18n('Save'), i18n("Don't Save")],
    cancelId: 0,
    message: i18n('The editor has ended unexpectedly.'),
    detail: i18n('Your diagram is still there. You can go on with it, or save it first.'),
  }),
}

/** @param diagram is saved over the question, where no page can do that */
async function put(question: Question, parent?: ShellWindow, diagram?: KeptDiagram): Promise<Answer> {
  const answerOf = (response: unknown) => question.answers[response as number]!
  const options = question.options()
  // Its window may have gone, and another drawing may lie behind the question.
  const about = diagram && { title: diagram.file.name, diagram: giveWork(diagram) }
  const { response } = await showMessageBox(
    diagram ? { ...askAbout(diagram, options), ...about } : options,
    parent,
    async (given, box) => !diagram || answerOf(given) !== 'save' || saveDiagram(diagram, box),
  )
  return answerOf(response)
}

export const askToSave = (window: ShellWindow) => put(ON_CLOSING, window)

/** Windows whose diagram nobody needs any more, or has been taken over. */
const decided = new WeakSet<ShellWindow>()
/** Windows about which it is being decided. */
const asked = new Set<ShellWindow>()

/** Ends a window whose diagram nobody needs any more. */
export async function discard(window: ShellWindow): Promise<void> {
  decided.add(window)
  await window.destroy()
}

/**
 * The editor, or the one in which its user goes on with the diagram. Nothing for one that has ended, or is about to: it
 * would take along what is over it.
 */
export const findParent = (editor: ShellWindow) =>
  getWindowReferences().find((window) => numbers.get(window) === numbers.get(editor) && !decided.has(window))

async function closeWhenSaved(window: ShellWindow): Promise<void> {
  if (focusModal(window) || asked.has(window)) return
  asked.add(window)
  const answer = await decide(window).finally(() => asked.delete(window))
  if (answer === 'stay' || (answer === 'save' && !(await window.call('save-diagram')))) return
  // Not every system keeps the user from drawing on while its save dialog is open.
  if (answer === 'save') return closeWhenSaved(window)
  await discard(window)
}

async function decide(window: ShellWindow): Promise<Answer> {
  try {
    const answer = await timeout(readState(window), 30 * constants.ONE_SECOND)
    if (answer) return answer
  } catch (error) {
    // A page that can't tell may still hold a drawing.
    log.error(error)
    // The diagram has not come back into it: what it would save is an empty page.
    if (isUntouched(window)) await window.destroy()
  }
  // On a busy computer the save dialog may have come meanwhile, or the page has ended: then its diagram is offered.
  return window.isDestroyed() || focusModal(window) ? 'stay' : askToSave(window)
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
