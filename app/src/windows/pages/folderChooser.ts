import { dialog, i18n, utility } from '../../page/application'
import { close, find, startDialogPage } from '../../page/dialogPage'
import { asyncFunction } from '../../page/remote'
import type { FileState } from '../../runtime/bridge'
import type { FolderList, OpenDialogOptions, Problem } from '../../utility/remoteFunctions'

const answerDialog = asyncFunction('answerDialog')
const listFolders = asyncFunction('listFolders')
const makeFolder = asyncFunction('makeFolder')
const saveFile = asyncFunction('saveFile')

/** Milliseconds after which the user hears that a folder doesn't answer. */
const PATIENCE = 2000

startDialogPage()

interface Choice extends OpenDialogOptions {
  /** The one to begin with. */
  folder: string
  /** Where it can't be read, the nearest one above will do. */
  orAbove: boolean
  /** Proposed for a file that is to be saved; without one a folder is chosen. */
  fileName?: string
  /** Of the files to show. */
  endings?: string[]
}

const { title, buttonLabel, orAbove, fileName, endings = [], ...choice } = utility.data as Choice
const path = find<HTMLInputElement>('path')
const name = find<HTMLInputElement>('name')
/** The folder that is shown. */
let { folder } = choice
let files: string[] = []
/** Takes the name of a folder that is being made. */
let newFolder: HTMLInputElement | undefined

if (title) document.title = title
if (buttonLabel) find('choose').textContent = buttonLabel

function say(problem = ''): void {
  // Within an Arabic sentence a path still runs from left to right.
  find('problem').textContent = problem.replace(/"(\/.*)"/, '"\u2066$1\u2069"')
}

/** What the user waits for. */
let last: Promise<unknown> | undefined
/** A second click on the button does nothing, until the user hears that the disk doesn't answer. */
let isChoosing = false

/** Says so when the disk lets one wait. @returns nothing when the user has turned to something else meanwhile */
async function waitFor<T>(answer: Promise<T>, place: string): Promise<{ answer: T } | undefined> {
  last = answer
  say()
  const silent = () => {
    if (last !== answer) return
    isChoosing = false
    say(i18n('"%s" does not answer yet. Wait, or choose another folder.', place))
  }
  const timer = setTimeout(silent, PATIENCE)
  const result = { answer: await answer.finally(() => clearTimeout(timer)) }
  return last === answer ? result : undefined
}

/** @returns whether the folder is there and shown */
async function look(list: Promise<FolderList | Problem>, place: string): Promise<boolean> {
  const seen = await waitFor(list, place)
  if (!seen) return false
  if ('problem' in seen.answer) say(seen.answer.problem)
  else show(seen.answer)
  return !('problem' in seen.answer)
}

/** Of a long path its end is seen: there cases differ. */
function showPath(): void {
  path.value = folder
  path.scrollLeft = path.scrollWidth
}

function show(list: FolderList): void {
  folder = list.path
  showPath()
  files = list.files.filter((file) => endings.some((ending) => file.toLowerCase().endsWith(ending)))
  const focused = document.activeElement as HTMLElement
  find('folders').replaceChildren(
    // What is being typed stays.
    ...(newFolder ? [newFolder.parentElement!] : []),
    ...list.folders.map((entry) => itemOf(entry, 'folder', () => open(`${folder}/${entry}`))),
    ...files.map((file) => itemOf(file, 'file', () => chooseName(file))),
  )
  if (focused.isConnected) focused.focus()
  else focusAnswer()
}

function itemOf(text: string, kind: string, onClick: () => void): HTMLElement {
  const item = document.createElement('li')
  const button = item.appendChild(document.createElement('button'))
  button.textContent = text
  button.className = kind
  // Where a double click opened a folder, its second half would hit what lies in there.
  button.addEventListener('click', ({ detail }) => {
    if (detail < 2) onClick()
  })
  return item
}

function chooseName(file: string): void {
  // It lies in the folder that is shown, also while another one is being typed or looked for.
  last = turning = undefined
  say()
  showPath()
  name.value = file
  focusAnswer()
}

/** The folder that the user has just chosen. It counts before the disk has shown it. */
let turning: Promise<boolean> | undefined

function turnTo(list: Promise<FolderList | Problem>, place: string): Promise<boolean> {
  const turn = look(list, place).finally(() => {
    if (turning === turn) turning = undefined
  })
  turning = turn
  return turn
}

const open = (wanted: string) => turnTo(listFolders(wanted, false), wanted)

/** What is typed as a path counts from the folder that is shown. */
const openTyped = () => open(/^([\\/]|\w:)/.test(path.value) ? path.value : `${folder}/${path.value}`)

/** A field at the head of the list takes the new folder's name. */
function askForFolder(): void {
  // Some take the button for the way to make the folder that they have named.
  if (newFolder?.value.trim()) return void settleFolder()
  newFolder?.parentElement?.remove()
  const item = document.createElement('li')
  const field = (newFolder = item.appendChild(document.createElement('input')))
  field.ariaLabel = find('new').textContent
  field.addEventListener('keydown', (event) => {
    if (event.key === 'Enter') settleFolder()
    if (event.key !== 'Escape') return
    event.stopPropagation()
    newFolder = undefined
    item.remove()
    focusAnswer()
  })
  find('folders').prepend(item)
  field.focus()
}

/** @returns whether there is no folder left to open or to make */
async function settleFolder(): Promise<boolean> {
  if (!turning && path.value !== folder) openTyped()
  while (turning) if (!(await turning)) return false
  const field = newFolder
  const wanted = field?.value.trim()
  if (!wanted) return true
  newFolder = undefined
  const isMade = await turnTo(makeFolder(folder, wanted), `${folder}/${wanted}`)
  if (!isMade && field?.isConnected) newFolder = field
  return isMade
}

// What comes late must not take the place of what is being typed.
path.addEventListener('input', () => {
  last = turning = undefined
})
find('new').addEventListener('click', askForFolder)
find('up').addEventListener('click', () => open(`${folder}/..`))
find('form').addEventListener('submit', (event) => {
  event.preventDefault()
  openTyped()
})
find('cancel').addEventListener('click', close)

let lastPress: symbol | undefined

/** What is still being typed counts first. */
async function choose(): Promise<void> {
  const press = Symbol()
  lastPress = press
  if (!(await settleFolder()) || press !== lastPress || isChoosing) return
  isChoosing = true
  try {
    if (fileName === undefined) await answerDialog(folder)
    // Blanks belong to a name that there is, and not to one that is typed.
    else await save([fileName, ...files].includes(name.value) ? name.value : name.value.trim())
  } finally {
    isChoosing = false
  }
}

async function save(chosen: string, replaceable: FileState | null = null): Promise<void> {
  const { answer } = (await waitFor(saveFile(folder, chosen, replaceable), folder)) ?? {}
  if (!answer) return
  if ('problem' in answer) return say(answer.problem)
  const { message, detail, found } = answer
  const buttons = [i18n('Replace'), i18n('Cancel')]
  const { response } = await dialog.showMessageBox({
    type: 'warning',
    buttons,
    defaultId: 1,
    message,
    detail,
  })
  if (response === 0) await save(chosen, found)
}

find('choose').addEventListener('click', choose)
name.addEventListener('keydown', ({ key, repeat }) => {
  // A key that is held down must not run past what the dialog has to say.
  if (key === 'Enter' && !repeat) choose()
})

const focusAnswer = () => (fileName === undefined ? find('choose') : name).focus()

showPath()
look(listFolders(folder, orAbove), folder)
if (fileName !== undefined) {
  name.hidden = find('new').hidden = false
  name.value = fileName
}
focusAnswer()
name.setSelectionRange(0, fileName?.lastIndexOf('.') ?? 0)
