import type { ExceptionDisplay } from '../page/exceptionHandlers'
import type { ClipboardEditor } from '../page/systemClipboard'
import type { ClipboardContent } from '../utility/remoteFunctions'

/** Questions and events of the engine that its host answers. */
export interface HostEvents {
  exception(error: Error, errorNumber: number, summary: string, detail: string, logOnly?: boolean): void
  commandBegin(command: string): void
  commandEnd(command: string): void
  /** The user has chosen a file; the engine loads it when the answer says so. */
  loadFromFile(file: File): { doDefault: true } | undefined
  diagramFileLoaded(): void
  favoritesChange(favorites: unknown): void
  getServiceInformation(): PromiseLike<string>
  convertLegacyDiagram(diagram: unknown): PromiseLike<string>
  getClipboardContent(callback: (content: ClipboardContent) => void): void
  setClipboardContent(content: ClipboardContent): void
  copyDrawing(viewKey?: unknown): void
  showHelpHollet(): void
  showAboutBox(): void
  showQuickStart(): void
  showAttributions(): void
  showErrorLog(): void
  manageTemplates(): void
  openOptions(): void
}

/** When it answers true, the engine doesn't report the error besides. */
type OnError = (error: unknown) => unknown

/** What the program needs of the engine's public editor object. */
export interface Editor extends ClipboardEditor, ExceptionDisplay {
  startup(options: Record<string, unknown>): void
  readonly isStarted: boolean
  show(): void
  hide(): void
  on<E extends keyof HostEvents>(eventName: E, handler: HostEvents[E]): unknown
  set(name: string, value: unknown): void
  addMenu(items: { label: string; onClick(): void }[]): void
  isDiagramDirty(): boolean
  /** Something is still being drawn, read or typed, and isn't in the diagram yet. */
  isAtWork(): boolean
  /** For a user who leaves the drawing. True while rows are asked about that would be lost; `leave` runs after. */
  keepsOpenRows(leave: () => void): boolean
  /** Takes over what is still being typed, and ends that question. */
  leaveDrawing(): void
  isDiagramEmpty(): boolean
  eraseDiagram(): void
  getRevision(): number
  markStored(revision: number): void
  /** No file holds the open diagram, whatever of it is undone. */
  markUnsaved(): void
  /**
   * Of the open diagram, or of the one that is just being given out for saving. Undo and redo bring it back with
   * theirs. What is put into it stays there.
   */
  getFileRecord(): {
    name?: string
    opened?: File
    holds?: 'nothing' | 'this case' | 'another case'
    arriving?: number
  }
  load(diagram: string, onSuccess: (version: number) => void, onError: OnError): void
  loadMobileCasebook(archive: Uint8Array, onSuccess: (version: number) => void, onError: OnError): void
  lookupVINs(vehicles: unknown, onSuccess: (completed: unknown) => void, onError: OnError): void
  addShapesFromJSON(text: string, onSuccess: () => void, onError: OnError): void
  store(
    options: Record<string, unknown>,
    onSuccess: (diagram: string, info: Record<string, unknown>) => void,
    onError: (error: unknown) => void,
    keepDirtyState?: boolean,
  ): void
  executeCommandEx(
    command: string,
    onSuccess: () => void,
    onError: (error: unknown) => void,
    ...values: unknown[]
  ): void
}

declare global {
  /** The engine's loader script asks for the language with this. */
  var getEditorLocale: () => string
  /** The engine's class, set by its loader script. */
  var __LintrovaQuorbin: (new (options: undefined, element: HTMLElement) => Editor) | undefined
}

/**
 * Whether what is stored now lacks something that the user has begun.
 * @param isLeaving he completes what he has drawn or typed: only what is still being read is missing
 */
export const isIncomplete = (editor: Pick<Editor, 'isAtWork' | 'getFileRecord'>, isLeaving = false) =>
  isLeaving ? Boolean(editor.getFileRecord().arriving) : editor.isAtWork()

/** An editor that isn't started yet. */
export function createEditor(elementId: string): Editor {
  if (!globalThis.__LintrovaQuorbin) throw new Error('The drawing engine is missing.')
  return new globalThis.__LintrovaQuorbin(undefined, document.getElementById(elementId)!)
}

/** The engine's global, for the one number that its editor object doesn't tell. */
declare const kavri: { diagramManager: { documentVersion: number } }

/** The version of the diagrams and shapes that the engine on this page reads and writes. */
export const getDocumentVersion = () => kavri.diagramManager.documentVersion
