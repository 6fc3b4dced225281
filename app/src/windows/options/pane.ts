import type { UserOptions } from '../../utility/pageMessages'
import type { MessageBoxOptions } from '../../utility/remoteFunctions'
import type { Options, Stores, UserSettings } from './options'

/** What the options window needs of the program around it. */
export interface OptionsShell {
  stores: Stores
  isFolder(path: string): Promise<boolean>
  chooseFolder(startAt: string): Promise<string | undefined>
  showMessageBox(options: MessageBoxOptions): Promise<unknown>
  openExternal(address: string): void
  /** Hands the stored options to every open window. */
  announce(options: UserOptions): Promise<void>
  /** The window's own texts are English from now on. */
  useEnglish(): void
  close(): void
}

/** A pane shows the working copies and reports every edit at once. It never changes them in place. */
export interface PaneContext {
  readonly options: Readonly<Options>
  readonly shell: OptionsShell
  /** Replaces whole working copies. */
  update(change: Partial<Options>, needsRestart?: boolean): void
  updateUserSettings(change: UserSettings): void
}

export interface Pane {
  title: string
  description?: string
  form: unknown
}
