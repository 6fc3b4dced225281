import type { LayerName, SurfaceType, Topic } from './tenum'

/**
 * The values that travel on a channel, in order. Channels that carry records of higher folders are
 * declared there, next to the record:
 *
 *     declare module '../topic' {
 *       interface TopicValues { [Topic.viewAdded]: [view: ViewState] }
 *     }
 */
export interface TopicValues {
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
  [Topic.showWarningMessage]: [summary: string, detail: string]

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

  // Selection and editing
  [Topic.shapeUnselect]: [shapeId: string]
  [Topic.shapeUnselectAll]: []
  [Topic.shapeSelectById]: [shapeId: string]
  [Topic.shapeSelectByIdNoRefresh]: [shapeId: string]
  [Topic.editorActionEnable]: [commands: string | readonly string[], enabled: boolean]
  [Topic.terminateDraw]: []
  [Topic.drawStart]: [tool: string]
  [Topic.drawEnd]: [command: string]
  [Topic.drawComplete]: []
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

type ValuesOf<Channel extends string> = Channel extends keyof TopicValues ? TopicValues[Channel] : unknown[]

type Handler<Channel extends string> = (...values: ValuesOf<Channel>) => void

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
export function publish<Channel extends string>(channel: Channel, ...values: ValuesOf<Channel>): void {
  const subscribers = channels.get(channel)
  if (!subscribers) return
  for (const subscriber of [...subscribers]) {
    if (subscribers.has(subscriber)) subscriber.handler(...values)
  }
}

export function subscribe<Channel extends string>(channel: Channel, handler: Handler<Channel>): Subscription {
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

  subscribe<Channel extends string>(channel: Channel, handler: Handler<Channel>): Subscription {
    const subscription = subscribe(channel, handler)
    this.#all.push(subscription)
    return subscription
  }

  remove(): void {
    for (const subscription of this.#all.splice(0)) subscription.remove()
  }
}
