import './shape/allShapes'
import { autodraw } from './autodraw/autodraw'
import { Clipboard } from './Clipboard'
import type { FileRecord } from './command/snapshot'
import { requireMaps, type StartupConfig, startupKeys } from './config'
import type { AttachmentPosition } from './diagram/attachmentPositions'
import { EditorInput } from './EditorInput'
import { EditorMain } from './EditorMain'
import { EditorOutput } from './EditorOutput'
import { EditorState } from './EditorState'
import { type ExportResult, markStored, type StoreResult } from './editor/documents/store'
import type { VehicleData } from './editor/documents/vehicles'
import { ErrorReports } from './editor/ErrorReports'
import { findEventOwner } from './editor/hostEvents'
import { hostProperties, requireNotStarted, requireStarted } from './editor/hostProperties'
import { ProgressOverlay } from './editor/ProgressOverlay'
import { gis } from './gis/gis'
import { kavri } from './kavri'
import type { SchemeOptions } from './mapping/configuration'
import { nls } from './nls'
import type { ExportImageOptions } from './pane/export'
import { SymbolManager } from './pane/library'
import { keepsOpenRows, leaveDrawing } from './pane/ShapePropertyDialog'
import { Toolbar } from './pane/toolbar'
import type { HostMenuItem } from './pane/toolbar/hostMenu'
import { ComputeService } from './service/ComputeService'
import { EditorMessaging } from './service/EditorMessaging'
import { ExternalDragDrop } from './service/ExternalDragDrop'
import { type OnError, reporting, toError } from './service/failures'
import type { Handler } from './service/HostService'
import { InfoEvents } from './service/InfoEvents'
import { Options } from './service/Options'
import { Templates } from './Templates'
import { diagramDirtyState, type ExportTarget, id, Topic } from './tenum'
import { publish, releaseAll, type Subscription, subscribe } from './topic'
import { BorderContainer, registry, Widget } from './ui'
import { Compatibility } from './utility/Compatibility'
import { isNonEmptyString, isTypeofString, isVisible } from './utility/Utility'
import type { MetadataValue } from './utility/UtilitySerialize'

type OutputOptions = Readonly<Record<string, unknown>>

/** What the page has once for its editor, in the order in which it ends. */
const services = [
  EditorState,
  Clipboard,
  EditorInput,
  EditorOutput,
  EditorMessaging,
  ExternalDragDrop,
  InfoEvents,
  Templates,
  ComputeService,
  Options,
]

/** The editor in the page. */
let current: DiagramEditorWeb | undefined

/** An editor that hasn't started leaves its place to the next one; the element may be wanted again. */
function removeUnstarted(element: HTMLElement): void {
  if (!EditorState.isInitialized || current?.isStartupDone) return
  const place = document.createComment('')
  element.replaceWith(place)
  if (current) current.destroy()
  else clearPage()
  place.replaceWith(element)
}

function clearPage(): void {
  releaseAll()
  for (const service of services) if (service.isInitialized) service.reset()
  for (const widget of registry.all()) widget.destroy()
}

/**
 * The editor as a page or a host program knows it: everything that they may do passes through here.
 * There is one in a page. It takes over an element; then `startup` is called once.
 */
export class DiagramEditorWeb {
  readonly domNode: HTMLElement
  readonly id: string
  showToolbar = true
  /** Operations are possible. */
  isStarted = false
  library: SymbolManager | undefined
  /** Its `startup` has come to its end. */
  isStartupDone = false
  private isDestroyed = false
  private toolbar: Toolbar | undefined
  /** What hosts keep with the editor under names of their own. */
  private readonly attributes = new Map<string, unknown>()
  private readonly frame: BorderContainer
  private readonly main: EditorMain
  private readonly overlay: ProgressOverlay
  private readonly errors: ErrorReports

  constructor(_options?: unknown, element: HTMLElement = document.createElement('div')) {
    removeUnstarted(element)
    EditorState.initialize()
    Clipboard.initialize()
    ComputeService.initialize()
    InfoEvents.initialize()
    this.frame = new BorderContainer({ className: 'kavriEditor kvr-no-select' }, element)
    this.domNode = element
    // The editor's border takes no room from the page.
    element.style.boxSizing = 'border-box'
    this.id = this.frame.id
    this.main = new EditorMain(this.id)
    this.overlay = new ProgressOverlay(element)
    Templates.initialize()
    Options.initialize()
    EditorInput.initialize()
    EditorOutput.initialize()
    EditorMessaging.initialize()
    this.addPane('center', id.kavriContent, this.main)
    this.errors = new ErrorReports(() => this.isStartupDone)
    subscribe(Topic.startupComplete, () => this.overlay.uncover())
    subscribe(Topic.startupExceptionOccurred, (summary, _number, detail) =>
      this.overlay.showStartupFailure(summary, detail),
    )
    document.body.classList.toggle(id.kavriTouch, kavri.config.touchMode)
    current = this
  }

  private addPane(region: 'top' | 'center' | 'side', paneId: string, content: Widget): HTMLElement {
    const pane = new Widget({ id: paneId, className: paneId })
    pane.own(content).placeAt(pane)
    this.frame.addPane(region, pane)
    return pane.domNode
  }

  /** Shows the editor. It stays covered until the host or the service has told what it works with. */
  startup(config: StartupConfig): void {
    this.check(() => this.checkStartup(config))
    for (const key of startupKeys) if (Object.hasOwn(config, key)) this.set(key, config[key])
    this.overlay.followZIndex()
    void ComputeService.connect(config)
    if (!kavri.config.readOnlyMode) this.addLibrary()
    if (this.showToolbar) this.addToolbar(config.productType)
    this.overlay.followOperations()
    this.isStarted = true
    this.main.startup()
    this.library?.startup()
    this.toolbar?.startup()
    this.resize()
    this.followSize()
    void EditorState.favoritesInitialize(this.library)
    ExternalDragDrop.initialize(this.domNode)
    this.isStartupDone = true
    Compatibility.checkBrowserSupport()
  }

  private checkStartup(config: StartupConfig): void {
    const refuse = (message: string) => {
      throw new Error(message)
    }
    if (this.isDestroyed) refuse('The editor has been destroyed.')
    if (!isVisible(this.domNode))
      refuse(
        'The editor cannot be started because the containing DOM element is not visible. See the startup() method in the developer documentation for more information.',
      )
    if (this.isStarted) refuse('The editor has already been started.')
    if (!config) refuse('Editor configuration required.')
    if (!isTypeofString(config.serviceUrl)) refuse('The serviceUrl is required.')
    if (!isNonEmptyString(config.userId)) refuse('The userId is required.')
  }

  private addLibrary(): void {
    this.library = new SymbolManager()
    const pane = this.addPane('side', id.kavriRight, this.library)
    pane.role = 'region'
    pane.ariaLabel = nls.nlsSymbolManager.symbolsLayer
  }

  private addToolbar(productType?: string): void {
    this.toolbar = new Toolbar({ editor: this, productType })
    this.addPane('top', id.kavriHeader, this.toolbar)
  }

  /** Whatever changes the room for the drawing: the window, the toolbar or the edge of the library. */
  private followSize(): void {
    const observer = new ResizeObserver(() => this.main.resize())
    observer.observe(this.main.domNode)
    this.frame.own({ remove: () => observer.disconnect() })
  }

  /** Ends the editor. A new one may be made afterwards, which this one leaves alone. */
  destroy(): void {
    if (this.isDestroyed) return
    this.isDestroyed = true
    current = undefined
    publish(Topic.terminateDraw)
    this.isStarted = false
    this.overlay.destroy()
    this.frame.destroy()
    clearPage()
  }

  resize(): void {
    this.frame.layout()
    this.main.resize()
  }

  show(): void {
    this.safely(() => {
      this.domNode.style.display = ''
      this.frame.layout()
      this.main.show()
    })
  }

  hide(): void {
    this.safely(() => {
      this.main.hide()
      this.domNode.style.display = 'none'
    })
  }

  /** Property names may be written with hyphens too, as in "vehicle-data". */
  get(name: string): unknown {
    return this.explain(`get(${name})`, () => {
      const key = toPropertyKey(name)
      if (this.main.hasProperty(key)) return this.main.getProperty(key)
      const property = Object.hasOwn(hostProperties, key) ? hostProperties[key] : undefined
      return property ? property.get?.(this) : this.attributes.get(key)
    })
  }

  set(name: string, value: unknown): void {
    this.explain(`set(${name})`, () => {
      const key = toPropertyKey(name)
      if (this.main.hasProperty(key)) this.main.setProperty(key, value)
      else if (Object.hasOwn(hostProperties, key)) hostProperties[key]!.set(value, this)
      else this.attributes.set(key, value)
    })
  }

  /** `onSuccess` gets the version of the format that the diagram was stored in. */
  load(diagramText: string, onSuccess: (version: number) => void, onError: OnError): void {
    this.answer(onSuccess, onError, (done, failed) => this.main.load(diagramText, done, failed))
  }

  /** Loads the diagram of a casebook archive, given as its bytes. */
  loadMobileCasebook(
    archive: ArrayBuffer | Uint8Array,
    onSuccess: (version: number) => void,
    onError: OnError,
  ): void {
    this.answer(onSuccess, onError, (done, failed) =>
      EditorInput.getDiagramFromMobileCasebook(archive, (text) => this.main.load(text, done, failed), failed),
    )
  }

  /** The diagram counts as stored from then on, unless `keepDirtyState` is set. */
  store(
    options: OutputOptions,
    onSuccess: (diagramText?: string, info?: StoreResult) => void,
    onError: OnError,
    keepDirtyState = false,
  ): void {
    this.answer(onSuccess, onError, (done, failed) => this.main.store(options, done, failed, keepDirtyState))
  }

  /** Grows with every change of the diagram. */
  getRevision(): number {
    return kavri.diagramManager.revision
  }

  /** After a store with `keepDirtyState`: the text of that revision is safe now. */
  markStored(revision: number): void {
    this.safely(() => markStored(revision))
  }

  /** No file holds the open diagram, whatever of it is undone. */
  markUnsaved(): void {
    this.safely(() => kavri.diagramManager.setDirtyState(diagramDirtyState.dirty))
  }

  /**
   * What the host notes on the open diagram's file; while one is given out for saving, on that one's. Another
   * diagram has another record, undo brings it back.
   */
  getFileRecord(): FileRecord | undefined {
    return this.safely(() => EditorOutput.savedFileRecord ?? kavri.diagramManager.fileRecord)
  }

  exportImage(
    options: OutputOptions,
    onSuccess: (image: string, info: ExportResult) => void,
    onError: OnError,
  ): void {
    this.answer(onSuccess, onError, (done, failed) => this.main.exportImage(options, done, failed))
  }

  /** `onChosen` gets true and what the user wants, or false. The target is "clipboard" or "file". */
  showExportImageOptionsDialog(
    target: ExportTarget,
    onChosen: (isWanted: boolean, options?: ExportImageOptions) => void,
  ): void {
    this.check(() => {
      requireStarted(this)
      if (typeof onChosen !== 'function') throw new Error('onSuccess callback required.')
    })
    EditorOutput.showExportImageOptionsDialog(target, onChosen)
  }

  /** Where the icons of attachments lie in the picture that these options would export. */
  getAttachmentPositionsInExpImage(options: OutputOptions): AttachmentPosition[] | undefined {
    return this.safely(() => this.main.getAttachmentPositionsInExpImage(options))
  }

  addShapesFromJSON(text: string, onSuccess: () => void, onError: OnError): void {
    this.answer(onSuccess, onError, (done, failed) => this.main.addShapesFromJSON(text, done, failed))
  }

  /** Completes the record by what the vehicles' identification numbers tell. */
  lookupVINs(vehicles: VehicleData, onSuccess: (completed: VehicleData) => void, onError: OnError): void {
    this.answer(onSuccess, onError, (done, failed) => this.main.lookupVINs(vehicles, done, failed))
  }

  isDiagramEmpty(): boolean | undefined {
    return this.safely(() => this.main.isDiagramEmpty())
  }

  isDiagramDirty(): boolean | undefined {
    return this.safely(() => this.main.isDiagramDirty())
  }

  /** Something is still being drawn, read or typed, and isn't in the diagram yet. */
  isAtWork(): boolean | undefined {
    return this.safely(() => this.main.isAtWork())
  }

  /**
   * For a user who leaves the drawing: what is still being typed belongs to it. True when measured points would
   * be lost that can't be recorded: the user is asked about them, and `leave` runs once they are dropped.
   */
  keepsOpenRows(leave: () => void): boolean {
    return this.isStarted && this.guard(() => keepsOpenRows(leave)) === true
  }

  /** For a host that closes the drawing without asking: such points stay, and a question about them is over. */
  leaveDrawing(): void {
    this.guard(leaveDrawing)
  }

  eraseDiagram(): void {
    this.safely(() => this.main.eraseDiagram())
  }

  getDiagramMetadata(key: string): MetadataValue | undefined {
    return this.safely(() => this.main.getDiagramMetadata(key))
  }

  setDiagramMetadata(key: string, value: MetadataValue): void {
    this.safely(() => this.main.setDiagramMetadata(key, value))
  }

  getViewDefs(): object[] {
    this.check(() => requireStarted(this))
    return kavri.diagramManager.getViewDefs()
  }

  /** Adds a menu of the host to the toolbar. */
  addMenu(menuItems: HostMenuItem[]): void {
    this.check(() => requireStarted(this))
    this.explain('addMenu', () => {
      if (!this.toolbar) throw new Error('There is no toolbar.')
      this.toolbar.addMenu(menuItems)
    })
  }

  /** A button of the host in the template browser. */
  defineTemplateAction(label: string, action: (templateId: string, onComplete: () => void) => void): void {
    this.check(() => requireNotStarted(this))
    this.guard(() => Templates.defineTemplateAction(label, action))
  }

  declareDataSourceScheme(schemeId: string, properties: object): void {
    this.withMaps('declareDataSourceScheme', () => autodraw.declareDataSource(schemeId, properties))
  }

  declareMapScheme(schemeId: string, properties: object): void {
    this.withMaps('declareMapScheme', () => gis.declareMapScheme(schemeId, properties))
  }

  createDataSource(schemeId: string, displayName: string, options?: SchemeOptions): void {
    this.check(() => requireStarted(this))
    this.withMaps('createDataSource', () => autodraw.createDataSource(schemeId, displayName, options))
  }

  private withMaps(operation: string, run: () => void): void {
    this.explain(operation, () => {
      requireMaps()
      run()
    })
  }

  executeCommand(commandId: string, ...values: unknown[]): void {
    this.safely(() => EditorState.executeCommand(commandId, ...values))
  }

  executeCommandEx(
    commandId: string,
    onSuccess: () => void,
    onError: (error: Error) => void,
    ...values: unknown[]
  ): void {
    this.safely(() => EditorState.executeCommandEx(commandId, onSuccess, onError, ...values))
  }

  /** Tells the state of every command again, for handlers that have just been registered. */
  initializeCommandEnabledState(): void {
    this.safely(() => EditorState.initializeCommandEnabledState())
  }

  clipboardContentChanged(canPaste: boolean): void {
    this.safely(() => Clipboard.clipboardContentChanged(canPaste))
  }

  /** Nothing for an event that nobody knows. */
  on(eventName: string, handler: Handler): Subscription | undefined {
    const owner = eventName === 'exception' ? this.errors : findEventOwner(eventName)
    return this.guard(() => owner?.on(eventName, handler))
  }

  showExceptionMessage(errorNumber?: number, summary?: string, detail?: string): void {
    EditorMessaging.showExceptionMessage(errorNumber, summary, detail)
  }

  /** What it throws is reported and reaches the caller. */
  private check<Result>(run: () => Result): Result {
    try {
      return run()
    } catch (error) {
      publish(Topic.exceptionOccurred, error)
      throw error
    }
  }

  private explain<Result>(operation: string, run: () => Result): Result {
    return this.check(() => {
      try {
        return run()
      } catch (cause) {
        throw new Error(`Exception in ${operation}. ${toError(cause).message}`, { cause })
      }
    })
  }

  /** What it throws is reported, and the host gets nothing. */
  private guard<Result>(run: () => Result): Result | undefined {
    try {
      return run()
    } catch (error) {
      this.errors.report(error)
      return undefined
    }
  }

  private safely<Result>(run: () => Result): Result | undefined {
    this.check(() => requireStarted(this))
    return this.guard(run)
  }

  /** The host always gets an answer: when the operation throws before it has given one, that failure. */
  private answer<Values extends unknown[]>(
    onSuccess: (...values: Values) => void,
    onError: OnError,
    run: (onSuccess: (...values: Values) => void, onError: OnError) => void,
  ): void {
    this.check(() => {
      requireStarted(this)
      if (typeof onSuccess !== 'function') throw new Error('onSuccess callback required.')
      if (typeof onError !== 'function') throw new Error('onError callback required.')
    })
    let isAnswered = false
    const succeed = (...values: Values) => {
      isAnswered = true
      onSuccess(...values)
    }
    const fail: OnError = (error) => {
      isAnswered = true
      return onError(error)
    }
    try {
      run(succeed, fail)
    } catch (error) {
      reporting(isAnswered ? undefined : onError)(error)
    }
  }
}

function toPropertyKey(name: string): string {
  const key = name.replace(/-([a-z])/gi, (_, letter: string) => letter.toUpperCase())
  return key.charAt(0).toLowerCase() + key.slice(1)
}

declare module './kavri' {
  interface Kavri {
    DiagramEditorWeb: typeof DiagramEditorWeb
  }
}

kavri.DiagramEditorWeb = DiagramEditorWeb
