import type { FileState } from '../runtime/bridge'
import { type ShellWindow, WindowClosed } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import type { MessageBoxOptions, RemoteFunctions } from '../utility/remoteFunctions'
import { create } from './window'

interface Dialog {
  answer(value: unknown): void
  /** In a dialog that saves a file. */
  writer?: FileWriter
  /** The last look into a folder. */
  look?: AbortController
}

export interface FileWriter {
  /** Writes the file, which ends the dialog. @param replaceable what the user has agreed to lose */
  save(
    window: ShellWindow,
    folder: string,
    name: string,
    replaceable: FileState | null,
  ): Promise<ReturnType<RemoteFunctions['saveFile']>>
  giveUp(): void
}

const dialogs = new Map<string, Dialog>()

/** Does what the user has answered, over the dialog. False when he is to answer anew. */
type Follow = (answer: unknown, dialog: ShellWindow) => Promise<boolean>

/**
 * Fails when the browser ends before there is an answer.
 * @returns the answer that the dialog's page gives; nothing when it is closed without one
 */
export async function ask(
  page: string,
  data: unknown,
  size: object,
  parent?: ShellWindow,
  writer?: FileWriter,
  follow: Follow = async () => true,
): Promise<unknown> {
  const window = await create({ page, data, parent, modal: true, ...size }).catch((error) => {
    if (!(error instanceof WindowClosed)) throw error
  })
  if (!window) return undefined
  return new Promise((resolve, reject) => {
    const settle = async (given: unknown) => (await follow(given, window)) && resolve(given)
    dialogs.set(window.id, { answer: (given) => void settle(given).catch(reject), writer })
    window.on('crashed', () => reject(new Error('The dialog has ended without an answer.')))
    window.on('closed', () => resolve(undefined))
  }).finally(async () => {
    dialogs.get(window.id)?.look?.abort()
    dialogs.delete(window.id)
    if (!window.isDestroyed()) await window.destroy()
  })
}

export function dialogIn(window: ShellWindow): Dialog {
  const dialog = dialogs.get(window.id)
  if (!dialog) throw new Error('No dialog is open in this window.')
  return dialog
}

/**
 * A dialog shows one folder at a time. One that never answers is given up for the next one, and with the dialog.
 * @returns ends the new look
 */
export function lookAnew(window: ShellWindow): AbortSignal {
  const dialog = dialogIn(window)
  dialog.look?.abort()
  dialog.look = new AbortController()
  return dialog.look.signal
}

/** A page that is a dialog has its user's answer. */
export function answerDialog(window: ShellWindow, answer: unknown): void {
  dialogs.get(window.id)?.answer(answer)
}

export async function showMessageBox(
  options: MessageBoxOptions,
  parent?: ShellWindow,
  follow?: Follow,
): Promise<{ response: number }> {
  const answer = await ask(
    'messageBox.page.html',
    options,
    { width: 460, height: options.detail ? 150 : 110 },
    parent,
    undefined,
    follow,
  )
  const { buttons, cancelId = buttons.length - 1 } = options
  return { response: typeof answer === 'number' && answer in buttons ? answer : cancelId }
}

export async function showErrorBox(title: string, content: string, parent?: ShellWindow): Promise<void> {
  await showMessageBox(
    { type: 'error', buttons: [i18n('OK')], title, message: title, detail: content },
    parent,
  )
}
