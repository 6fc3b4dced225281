import type { FileState } from '../runtime/bridge'
import type { ScaledPage } from '../runtime/printWindow'
import type { KeptDiagram } from '../windows/handedDiagram'
import type { Globals } from './globals'
import type { LogLevel } from './log'

/** A page stands still until a call on the first channel is answered. */
export const ipcChannels = { sync: 'sync-function', async: 'async-function' } as const

export interface MessageBoxOptions {
  type?: 'error' | 'warning' | 'question' | 'info'
  /** Texts of the buttons, left to right. */
  buttons: string[]
  defaultId?: number
  /** The answer when the box is closed without a button. */
  cancelId?: number
  noLink?: boolean
  title?: string
  message: string
  detail?: string
  /** Names the kept diagram that the question is about. */
  diagram?: string
}

export interface OpenDialogOptions {
  title?: string
  defaultPath?: string
  buttonLabel?: string
  properties?: string[]
}

export interface FolderList {
  path: string
  folders: string[]
  files: string[]
}

/** What the user is told in place of what he wanted. */
export interface Problem {
  problem: string
}

/** Another file is in the place of the one to be saved. */
export interface Replacement {
  found: FileState
  message: string
  detail: string
}

/** A picture or shapes, as the engine hands them over and takes them. */
export interface ClipboardContent {
  type: 'shapes' | 'image' | 'text'
  value: string
  width?: number
  height?: number
  preserveSize?: boolean
}

export interface ClipboardState {
  hasImage: boolean
  /** Document version of the shapes on the clipboard. */
  shapesVersion?: number
}

/** Inches. */
export interface PaperSize {
  width: number
  height: number
}

/** What is known of the paper that the user has. */
export interface UserPaper {
  /** Language and country, as in "en-CA". */
  locale: string
  /** The paper of the default printer. */
  size?: PaperSize
}

export type StoreName = 'app' | 'user' | 'window'

/** All that a page can ask of the main process. */
export interface RemoteFunctions {
  getProperty(name: keyof Globals): unknown
  setProperty(name: keyof Globals, value: unknown): unknown
  getSetting(store: StoreName, key: string): unknown
  setSetting(store: StoreName, key: string, value: unknown): void
  writeLog(level: LogLevel, text: string): void
  exit(code?: number): void

  showErrorBox(title: string, content: string): void
  showMessageBox(options: MessageBoxOptions): { response: number }
  showMessageBoxSync(options: MessageBoxOptions): number
  showOpenDialog(options: OpenDialogOptions): string[] | undefined

  show(): void
  hide(): void
  close(): void
  focus(): void
  maximize(): void
  destroy(): void
  getSize(): [width: number, height: number]
  setSize(width: number, height: number): void
  setMinimumSize(width: number, height: number): void
  isVisible(): boolean
  isMenuBarVisible(): boolean
  isDestroyed(): boolean
  getNativeWindowHandle(): string

  countClipboardChanges(): number | undefined
  getClipboardState(): ClipboardState
  /** @param maxSize the largest area in pixels; 0 for any */
  getClipboardImage(maxSize: number): ClipboardContent | undefined
  getClipboardShapes(): ClipboardContent | undefined
  setClipboard(content: ClipboardContent): void

  findUserPaper(): UserPaper
  /** Tells what the next print window will print; nothing when that has no scale. */
  preparePrintWindow(page: ScaledPage | null): void

  /** Ends the dialog in whose window it is called. */
  answerDialog(answer: unknown): void
  /** @param orAbove look into the nearest folder above where this one can't be read */
  listFolders(path: string, orAbove: boolean): FolderList | Problem
  makeFolder(folder: string, name: string): FolderList | Problem
  /** Ends the dialog once the file is written. @param replaceable what the user has agreed to lose */
  saveFile(folder: string, name: string, replaceable: FileState | null): Problem | Replacement | undefined
  /** The user has turned to another name or folder while the file is being written. */
  giveUpSaving(): void
  /** Asks whether the diagram is to be saved before it goes. */
  askToSave(): 'save' | 'close' | 'stay'
  isFolder(path: string): boolean
  /** The names of the folders that tell a case from others; none where the disk doesn't answer. */
  findCaseFolders(folder: string): string[]
  /** Whether no file holds the diagram, as far as its page knows, or the one that did is gone. */
  isUnsaved(diagram: Pick<KeptDiagram, 'isUnsaved' | 'file'>): boolean
  getLogTail(lines: number): string
  showLogFile(): void
  /** Opens a web page in the system's browser. */
  openExternal(address: string): void
  showUnhandledError(title: string, stack: string): void
  /** The editor has refused the record of the user's settings with this key. */
  reportRefusedSetting(key: string, detail: string): void
  /** The page can't go on: says why and ends its window. */
  failPage(title: string, detail: string): void
}
