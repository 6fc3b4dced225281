import { existsSync, mkdirSync, readdirSync } from 'node:fs'
import { basename, dirname, extname, resolve } from 'node:path'
import type { ShellWindow } from '../runtime/shellWindow'
import { i18n } from '../utility/i18n'
import { log } from '../utility/log'
import { getDocumentsPath } from '../utility/paths'
import type { FolderList, MessageBoxOptions, OpenDialogOptions } from '../utility/remoteFunctions'
import { create } from './window'

const CHOOSER_SIZE = { width: 560, height: 460, useContentSize: true }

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
  const answer = await ask('folderChooser.page.html', data, CHOOSER_SIZE, parent)
  return typeof answer === 'string' ? [answer] : undefined
}

/** Where the last file was saved. */
let savingFolder: string | undefined

/** Lets the user choose where a file goes. One that exists is only answered after a question. */
export async function showSaveDialog(proposal: string, parent: ShellWindow): Promise<string | undefined> {
  const extension = extname(proposal)
  const extensions = extension === '.jpg' ? ['.jpg', '.jpeg'] : [extension]
  let fileName = proposal
  for (;;) {
    const start = listFolders(savingFolder ?? getDocumentsPath())
    const data = { title: i18n('Save'), buttonLabel: i18n('Save'), start, fileName, extensions }
    const answer = await ask('folderChooser.page.html', data, CHOOSER_SIZE, parent)
    if (typeof answer !== 'string') return undefined
    const path = extensions.includes(extname(answer).toLowerCase()) ? answer : answer + extension
    if (existsSync(dirname(path))) savingFolder = dirname(path)
    fileName = basename(path)
    if (!existsSync(path) || (await askToReplace(path, parent))) return path
  }
}

async function askToReplace(path: string, parent: ShellWindow): Promise<boolean> {
  const { response } = await showMessageBox(
    {
      type: 'warning',
      buttons: [i18n('Replace'), i18n('Cancel')],
      defaultId: 1,
      message: i18n('Replace "%s"?', basename(path)),
      detail: i18n('A file with this name exists already. What it holds will be lost.'),
    },
    parent,
  )
  return response === 0
}

/** What is in a folder; for one that can't be read, in the nearest one above that can. */
function listFolders(path: string): FolderList {
  const folder = resolve(path)
  const parent = dirname(folder)
  try {
    const entries = readdirSync(folder, { withFileTypes: true }).filter(({ name }) => !name.startsWith('.'))
    const names = (wanted: boolean) =>
      entries
        .filter((entry) => entry.isDirectory() === wanted)
        .map(({ name }) => name)
        .sort()
    return { path: folder, parent, folders: names(true), files: names(false) }
  } catch {
    return folder === parent ? { path: folder, parent, folders: [], files: [] } : listFolders(parent)
  }
}

/** Only the folder chooser may look around on the disk. */
export function listFoldersFor(window: ShellWindow, path: string): FolderList {
  if (!answers.has(window.id)) throw new Error('No dialog is open in this window.')
  return listFolders(path)
}

/** Makes a folder, and answers what is in it; where none can be made, what is around it. */
export function makeFolderFor(window: ShellWindow, path: string): FolderList {
  const around = listFoldersFor(window, dirname(path))
  try {
    mkdirSync(path)
    return listFolders(path)
  } catch (error) {
    log.error(error)
    return around
  }
}
