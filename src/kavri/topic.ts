import type { DrawAction, LayerName, SurfaceType, Topic } from './tenum'

/**
 * The values that travel on a channel, in order. Channels that carry records of higher folders are
 * declared there, next to the record:
 *
 *     declare module '../topic' {
 *       interface TopicValues { [Topic.viewAdded]: [view: ViewState] }
 *     }
 */
export interface TopicValues {
  // Commands that take nothing, or plain values
  [Topic.cmdDraw]: [tool: string, ...details: unknown[]]
  [Topic.cmdUndo]: []
  [Topic.cmdRedo]: []
  [Topic.cmdDelete]: []
  [Topic.cmdGroup]: []
  [Topic.cmdUngroup]: [shapeId: string]
  [Topic.cmdUngroupSelected]: []
  [Topic.cmdAlign]: [side: string]
  [Topic.cmdRotate]: [degrees: number]
  [Topic.cmdOffset]: [dx: number, dy: number]
  [Topic.cmdPan]: []
  [Topic.cmdShapeBringToFront]: []
  [Topic.cmdShapeSendToBack]: []
  [Topic.cmdShapeShowOutline]: []
  [Topic.cmdChangeLayer]: [layer: LayerName]
  [Topic.cmdTemplateSelect]: [template: unknown, rotation?: number]
  [Topic.cmdManageTemplates]: []
  [Topic.cmdOpenOptions]: []
  [Topic.cmdTextMakeLarger]: []
  [Topic.cmdTextMakeSmaller]: []
  [Topic.cmdImageImport]: [url: string, width?: number, height?: number, keepSize?: boolean]
  [Topic.cmdTextImport]: []
  [Topic.cmdEraseAndStartOver]: []
  [Topic.cmdFlipVertical]: []
  [Topic.cmdFlipHorizontal]: []
  [Topic.cmdNextAspect]: []
  [Topic.cmdPreviousAspect]: []
  [Topic.cmdToggleResizeHandles]: []
  [Topic.cmdToggleStretchHandles]: []
  [Topic.cmdShowLayer]: [layer: LayerName]
  [Topic.cmdHideLayer]: [layer: LayerName]
  [Topic.cmdAddView]: []
  [Topic.cmdDeleteActiveView]: []
  [Topic.cmdActivateView]: [key: number]
  [Topic.cmdDeactivateView]: []
  /** Hosts send the key as it stands in their list. */
  [Topic.cmdSetPrimaryView]: [key: number | string | undefined]
  [Topic.cmdSmoothPath]: []
  [Topic.cmdClosePath]: []
  [Topic.cmdConnectStreets]: []
  [Topic.cmdShowErrorLog]: []
  [Topic.cmdExportImage]: [options?: unknown]
  [Topic.cmdPrintDiagram]: [options?: unknown]
  [Topic.cmdSaveDiagram]: [options?: unknown]
  [Topic.cmdCut]: []
  [Topic.cmdCopy]: []
  [Topic.cmdCopyDrawing]: [viewKey?: unknown]
  [Topic.cmdThrowTestException]: []
  [Topic.cmdRemoveMap]: []
  [Topic.cmdRefreshMap]: []
  [Topic.cmdRefreshMapFromMetadata]: []
  [Topic.cmdGetLocationAndMap]: []
  [Topic.cmdSetMapOpacity]: [opacity: number | string]
  [Topic.cmdCancel]: [command?: string]
  [Topic.cmdLoadDiagramFile]: [file?: unknown]
  [Topic.cmdImportImageFile]: unknown[]
  [Topic.cmdImportKMLFile]: [file?: unknown]
  [Topic.cmdConfigureMapService]: []
  [Topic.cmdRequestCasebookLocation]: []
  [Topic.cmdRequestLocation]: []
  [Topic.cmdRequestMap]: []
  [Topic.cmdDeleteAutoDrawShapes]: []
  /** After any command. */
  'kavri/editor/cmd/executed': []

  // Errors
  [Topic.exceptionOccurred]: [
    error: unknown,
    errorNumber?: number,
    summary?: string,
    detail?: string,
    logOnly?: boolean,
  ]
  [Topic.startupExceptionOccurred]: [summary: string, errorNumber: number, detail: unknown]
  [Topic.showExceptionMessage]: [errorNumber: number, summary: string, detail: string]
  /** Once the map lies elsewhere, a warning about its place has had its day. */
  [Topic.showWarningMessage]: [summary: string, detail: string, until?: typeof Topic.mapLocationChanged]

  // The diagram
  [Topic.diagramUpdated]: []
  [Topic.isDirty]: [dirty: boolean]
  [Topic.showEmptyDiagramInfo]: [isEmpty: boolean]
  [Topic.layerChanged]: [layer: LayerName]
  [Topic.setDefaultLayer]: [layer: LayerName]
  [Topic.editorOperationInProgress]: [progressText?: string]
  [Topic.editorOperationComplete]: []
  [Topic.moveStructureToStructureLayer]: [structureId: string]
  [Topic.cmdMoveAllStructuresToStructuresLayer]: [structureId: string]
  [Topic.showAttachment]: [attachmentId: string]

  // Requests and notices
  [Topic.shapeSelectAll]: []
  [Topic.enableAutoDrawUI]: []
  [Topic.diagramStored]: []
  [Topic.favoritesChange]: [favorites: unknown]
  [Topic.uomChange]: []
  [Topic.diagramFileLoaded]: []
  [Topic.startupComplete]: [productInfo?: unknown]
  [Topic.selectTemplate]: []
  [Topic.repositionPropertyUI]: []
  [Topic.resetToolbar]: []
  [Topic.resize]: []
  [Topic.updateAttachments]: []
  [Topic.userSettingsChange]: []
  [Topic.refreshActionButton]: []
  [Topic.drawCancel]: []
  [Topic.dragStarted]: []
  [Topic.shapeDragContinuing]: []
  [Topic.shapeDragTerminated]: []
  [Topic.handleDragTerminated]: []
  [Topic.rightClickTerminated]: []
  [Topic.editShapeTextTerminated]: []
  [Topic.activateDragDrop]: []
  [Topic.activateReady]: []
  [Topic.activateDraw]: [action: DrawAction, ...drawing: unknown[]]
  [Topic.loadDiagramFromFile]: []
  [Topic.showHelpVideos]: []
  [Topic.showHelpHollet]: []
  [Topic.showAboutBox]: []
  [Topic.showQuickStart]: []
  [Topic.showAttributions]: []
  [Topic.deleteTriangMeasShading]: []
  [Topic.setCurrentMapService]: []
  [Topic.keyboardPan]: []
  [Topic.dragCloneSymbolReady]: []
  [Topic.dropSymbol]: []
  [Topic.dropSymbolCenter]: [symbol: SVGElement | null]
  [Topic.terminateScroll]: []
  [Topic.showTemplateManager]: []

  // Selection and editing
  [Topic.shapeUnselect]: [shapeId: string]
  [Topic.shapeUnselectAll]: []
  [Topic.shapeSelectById]: [shapeId: string]
  [Topic.shapeSelectByIdNoRefresh]: [shapeId: string]
  [Topic.editorActionEnable]: [commands: string | readonly string[], enabled: boolean]
  /** With `leavesTool`, it ends what has begun, and a tool that was only chosen waits. */
  [Topic.terminateDraw]: [leavesTool?: boolean]
  /**
   * The diagram is about to be read: what is still being typed belongs to it. False when somebody only looks,
   * or saves in the background: a half-typed number or measured point would falsify it.
   */
  [Topic.takeOverTyping]: [isAsked: boolean]
  /** Whoever holds typing that the diagram lacks says so, and leaves the diagram as it is. */
  [Topic.findTyping]: [answer: { isFound: boolean }]
  [Topic.drawStart]: [tool: string]
  [Topic.drawEnd]: [command: string]
  [Topic.drawComplete]: []
  [Topic.drawUndo]: []
  [Topic.commandEnd]: [command: string]
  [Topic.closePropertyUI]: []
  [Topic.propertyUIClosed]: []
  [Topic.modalDialogBegin]: []
  [Topic.modalDialogEnd]: []

  // Paths
  [Topic.cmdProfileSet]: [profile: string]
  [Topic.cmdSegmentDelete]: [vertexIndex: number]
  [Topic.cmdSegmentMerge]: [vertexIndex: number]
  [Topic.cmdSegmentSplit]: [segmentIndex: number]
  [Topic.cmdConvertToStreet]: [surface: SurfaceType]

  // Zoom, pan and the grid
  [Topic.zoomIn]: []
  [Topic.zoomOut]: []
  [Topic.zoomResize]: []
  [Topic.zoomReset]: []
  [Topic.panUp]: []
  [Topic.panDown]: []
  [Topic.panRight]: []
  [Topic.panLeft]: []
  [Topic.panToOrigin]: []
  [Topic.panTerminated]: []
  [Topic.viewportChange]: []
  [Topic.zoomPan]: [scaled: boolean, moved: boolean, refreshHandles: boolean]
  [Topic.pan]: [dx: number, dy: number]
  [Topic.panNoRefresh]: [dx: number, dy: number]
  [Topic.enableGrid]: [enabled: boolean]
  [Topic.setGridToDiagramZero]: []
  [Topic.clearAlignToGridState]: []
  [Topic.measurementShapeDeleted]: []
  [Topic.getIdOfCurrentlyAlignedToGrid]: [answer: { id?: string }]

  // Maps and auto-draw
  [Topic.cmdSetMapService]: [index: number]
  [Topic.mapOpacityChanged]: [opacity: number | undefined]
  [Topic.mapServiceUnavailable]: [serviceLabel: string]
  [Topic.mapSet]: []
  [Topic.mapRemoved]: []
  [Topic.beginMapUpdate]: []
  [Topic.endMapUpdate]: [error?: string]
  [Topic.hideAutoDrawFlyoutContainer]: [hide: boolean]
  [Topic.activateAutoDrawStartOverBtns]: [active: boolean]
  [Topic.showAutoDrawUIStep]: [step: number]

  // Symbol library and templates
  [Topic.resizeSymbolManager]: [thumbnailsShown: boolean]
  [Topic.clearSearchBox]: []
  [Topic.clearSelectedLayerNode]: []
  [Topic.emptySymbols]: []
  [Topic.refreshTemplateManager]: [keepSelection?: boolean]
}

export type Channel = keyof TopicValues

type Handler<Name extends Channel> = (...values: TopicValues[Name]) => void

export interface Subscription {
  remove(): void
}

interface Subscriber extends Subscription {
  handler: (...values: unknown[]) => void
}

const channels = new Map<string, Set<Subscriber>>()

/**
 * Calls the subscribers of the channel in the order in which they subscribed and returns after the
 * last one. What one of them throws reaches the caller, and the later ones aren't called.
 */
export function publish<Name extends Channel>(channel: Name, ...values: TopicValues[Name]): void {
  const subscribers = channels.get(channel)
  if (!subscribers) return
  for (const subscriber of [...subscribers]) {
    if (subscribers.has(subscriber)) subscriber.handler(...values)
  }
}

export function subscribe<Name extends Channel>(channel: Name, handler: Handler<Name>): Subscription {
  const subscribers = channels.get(channel) ?? new Set()
  channels.set(channel, subscribers)
  const subscriber: Subscriber = {
    handler: handler as Subscriber['handler'],
    remove: () => void subscribers.delete(subscriber),
  }
  subscribers.add(subscriber)
  return subscriber
}

/** Ends every subscription. */
export function releaseAll(): void {
  for (const subscribers of channels.values()) subscribers.clear()
}

/** The subscriptions of one owner, who ends them together with `remove()`. */
export class Subscriptions implements Subscription {
  readonly #all: Subscription[] = []

  subscribe<Name extends Channel>(channel: Name, handler: Handler<Name>): Subscription {
    const subscription = subscribe(channel, handler)
    this.#all.push(subscription)
    return subscription
  }

  remove(): void {
    for (const subscription of this.#all.splice(0)) subscription.remove()
  }
}
