import { utility } from '../../page/application'
import { close, find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'
import type { FolderList, OpenDialogOptions } from '../../utility/remoteFunctions'

const answerDialog = asyncFunction('answerDialog')
const listFolders = asyncFunction('listFolders')

startDialogPage()

const { title, buttonLabel, start } = utility.data as OpenDialogOptions & { start: FolderList }
const path = find<HTMLInputElement>('path')
let current = start

if (title) document.title = title
if (buttonLabel) find('choose').textContent = buttonLabel

function show(list: FolderList): void {
  current = list
  path.value = list.path
  const separator = /[\\/]$/.test(list.path) ? '' : list.path.includes('\\') ? '\\' : '/'
  const items = list.folders.map((name) => {
    const item = document.createElement('li')
    const button = item.appendChild(document.createElement('button'))
    button.textContent = name
    button.addEventListener('click', () => open(list.path + separator + name))
    return item
  })
  find('folders').replaceChildren(...items)
}

async function open(folder: string): Promise<void> {
  show(await listFolders(folder))
}

find('up').addEventListener('click', () => open(current.parent))
find('form').addEventListener('submit', (event) => {
  event.preventDefault()
  open(path.value)
})
find('cancel').addEventListener('click', close)
find('choose').addEventListener('click', async () => {
  if (path.value !== current.path) await open(path.value)
  answerDialog(current.path)
})

show(start)
find('choose').focus()
