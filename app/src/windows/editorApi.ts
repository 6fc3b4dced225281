import type { ExceptionDisplay } from '../page/exceptionHandlers'
import type { ClipboardEditor } from '../page/systemClipboard'
import type { ClipboardContent } from '../utility/remoteFunctions'

/** Questions and events of the engine that its host answers. */
export interface HostEvents {
  exception(error: Error, errorNumber: number, summary: string, detail: string, logOnly?: boolean): void
  diagramDirty(isDirty: boolean): void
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
  show(): void
  on<E extends keyof HostEvents>(eventName: E, handler: HostEvents[E]): unknown
  set(name: string, value: unknown): void
  addMenu(items: { label: string; onClick(): void }[]): void
  isDiagramDirty(): boolean
  isDiagramEmpty(): boolean
  eraseDiagram(): void
  getRevision(): number
  markStored(revision: number): void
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

export type EditorClass = new (options: undefined, element: HTMLElement) => Editor

/** The engine's global, for the one number that its editor object doesn't tell. */
declare const kavri: { diagramManager: { documentVersion: number } }

/** The version of the diagrams and shapes that the engine on this page reads and writes. */
export const getDocumentVersion = () => kavri.diagramManager.documentVersion
