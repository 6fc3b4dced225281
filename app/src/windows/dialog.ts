import { readdirSync } from 'node:fs'
import { dirname, resolve } from 'node:path'
import type { ShellWindow } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import { getDocumentsPath } from '../utility/paths'
import type { FolderList, MessageBoxOptions, OpenDialogOptions } from '../utility/remoteFunctions'
import { create } from './window'

/** The open dialogs, with what takes their answer. */
const answers = new Map<string, (answer: unknown) => void>()

/** @returns the answer that the dialog's page gives; nothing when it is closed without one */
async function ask(page: string, data: unknown, size: object, parent?: ShellWindow): Promise<unknown> {
  const window = await create({ page, data, parent, modal: true, ...size })
  const answer = await new Promise((resolve) => {
    answers.set(window.id, resolve)
    window.on('closed', () => resolve(undefined))
  })
  answers.delete(window.id)
  if (!window.isDestroyed()) await window.destroy()
  return answer
}

/** A page that is a dialog has its user's answer. */
export function answerDialog(window: ShellWindow, answer: unknown): void {
  answers.get(window.id)?.(answer)
}

export async function showMessageBox(
  options: MessageBoxOptions,
  parent?: ShellWindow,
): Promise<{ response: number }> {
  const answer = await ask(
    'messageBox.page.html',
    options,
    { width: 460, height: options.detail ? 150 : 110 },
    parent,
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

/** Lets the user choose a folder. */
export async function showOpenDialog(
  options: OpenDialogOptions,
  parent?: ShellWindow,
): Promise<string[] | undefined> {
  const start = listFolders(options.defaultPath || getDocumentsPath())
  const data = { ...options, start }
  const answer = await ask(
    'folderChooser.page.html',
    data,
    { width: 560, height: 460, useContentSize: true },
    parent,
  )
  return typeof answer === 'string' ? [answer] : undefined
}

/** The folders inside a folder; for one that can't be read, those of the nearest one above that can. */
function listFolders(path: string): FolderList {
  const folder = resolve(path)
  try {
    const entries = readdirSync(folder, { withFileTypes: true })
    const folders = entries.filter((entry) => entry.isDirectory() && !entry.name.startsWith('.'))
    return { path: folder, parent: dirname(folder), folders: folders.map(({ name }) => name).sort() }
  } catch {
    return folder === dirname(folder)
      ? { path: folder, parent: folder, folders: [] }
      : listFolders(dirname(folder))
  }
}

/** Only the folder chooser may look around on the disk. */
export function listFoldersFor(window: ShellWindow, path: string): FolderList {
  if (!answers.has(window.id)) throw new Error('No dialog is open in this window.')
  return listFolders(path)
}
