import { utility } from '../../page/application'
import { close, find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'
import type { FolderList, OpenDialogOptions } from '../../utility/remoteFunctions'

const answerDialog = asyncFunction('answerDialog')
const listFolders = asyncFunction('listFolders')
const makeFolder = asyncFunction('makeFolder')

startDialogPage()

interface Choice extends OpenDialogOptions {
  start: FolderList
  /** Proposed for a file that is to be saved; without one a folder is chosen. */
  fileName?: string
  /** Of the files to show. */
  extensions?: string[]
}

const { title, buttonLabel, start, fileName, extensions = [] } = utility.data as Choice
const path = find<HTMLInputElement>('path')
const name = find<HTMLInputElement>('name')
let current = start

if (title) document.title = title
if (buttonLabel) find('choose').textContent = buttonLabel

function show(list: FolderList): void {
  current = list
  path.value = list.path
  const files = list.files.filter((file) => extensions.some((end) => file.toLowerCase().endsWith(end)))
  find('folders').replaceChildren(
    ...list.folders.map((folder) => itemOf(folder, 'folder', () => open(pathOf(folder)))),
    ...files.map((file) => itemOf(file, 'file', () => (name.value = file))),
  )
}

function itemOf(text: string, kind: string, onClick: () => void): HTMLElement {
  const item = document.createElement('li')
  const button = item.appendChild(document.createElement('button'))
  button.textContent = text
  button.className = kind
  button.addEventListener('click', onClick)
  return item
}

function pathOf(entry: string): string {
  const separator = /[\\/]$/.test(current.path) ? '' : current.path.includes('\\') ? '\\' : '/'
  return current.path + separator + entry
}

async function open(folder: string): Promise<void> {
  show(await listFolders(folder))
}

/** A field at the head of the list takes the new folder's name. */
function askForFolder(): void {
  const item = document.createElement('li')
  const field = item.appendChild(document.createElement('input'))
  field.ariaLabel = find('new').textContent
  field.addEventListener('keydown', async ({ key }) => {
    const folder = field.value.trim()
    if (key === 'Enter' && folder !== '') show(await makeFolder(pathOf(folder)))
  })
  find('folders').prepend(item)
  field.focus()
}

find('new').addEventListener('click', askForFolder)
find('up').addEventListener('click', () => open(current.parent))
find('form').addEventListener('submit', (event) => {
  event.preventDefault()
  open(path.value)
})
find('cancel').addEventListener('click', close)

async function choose(): Promise<void> {
  if (path.value !== current.path) await open(path.value)
  if (fileName === undefined) return void answerDialog(current.path)
  const chosen = name.value.trim()
  if (chosen !== '') answerDialog(chosen.startsWith('/') ? chosen : pathOf(chosen))
}

find('choose').addEventListener('click', choose)
name.addEventListener('keydown', ({ key }) => {
  if (key === 'Enter') choose()
})

show(start)
if (fileName === undefined) find('choose').focus()
else {
  name.hidden = find('new').hidden = false
  name.value = fileName
  name.focus()
  name.setSelectionRange(0, fileName.lastIndexOf('.'))
}
