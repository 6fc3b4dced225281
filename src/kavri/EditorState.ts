/*
 * Runs commands by their id and passes the program's messages on to the host as events. A command
 * goes from `executeCommand` to `executeCommandEx`, which checks it, ends a drawing in progress
 * where needed, publishes the command's topic to whoever carries it out, and then fires the begin
 * and end events. In the other direction, `initialize` subscribes to topics and turns them into
 * host events, mostly by the `forwarded` table. The enable states are kept in a map of the module,
 * so they survive `reset`, while subscriptions have to be made again by `initialize`.
 */
import { format, nls } from './nls'
import { type CommandId, checkArguments, commandIds, commands, isCommandId } from './service/commands'
import { toError } from './service/failures'
import { HostService } from './service/HostService'
import { Topic } from './tenum'
import { type Channel, publish } from './topic'
import { MultiCastEvent } from './utility/MulticastEvent'
import { pageStorage } from './utility/pageStorage'
import { SingletonEvent } from './utility/SingletonEvent'
import { createError, raiseException } from './utility/Utility'

type OnError = (error: Error) => void

/** What the library pane keeps for the user. */
interface FavoritesKeeper {
  preferences: Record<string, unknown>
}

/**
 * Reading and writing share this key; with another one, favorites that users have already stored
 * would no longer be found.
 */
const FAVORITES_KEY = 'SarvelleSymbolPreferences'

/** A command's values come from anywhere; `checkArguments` has seen them. */
const publishChecked = publish as (channel: Channel, ...values: unknown[]) => void

/** Host events that pass a message on, by its channel; some take only part of its values. */
const forwarded: readonly (readonly [Channel, EventName, ((...values: unknown[]) => unknown[])?])[] = [
  [Topic.isDirty, 'diagramDirty'],
  [Topic.showAttachment, 'showAttachment'],
  [Topic.modalDialogBegin, 'modalDialogBegin', () => []],
  [Topic.modalDialogEnd, 'modalDialogEnd', () => []],
  [Topic.favoritesChange, 'favoritesChange'],
  [Topic.mapServicesUpdate, 'mapServicesUpdate'],
  [Topic.currentMapServiceChanged, 'mapServiceChange'],
  [Topic.locationServicesUpdate, 'locationServicesUpdate'],
  [Topic.beginMapUpdate, 'mapUpdateBegin', () => []],
  [Topic.endMapUpdate, 'mapUpdateEnd'],
  [Topic.mapRemoved, 'mapRemoved', () => []],
  [Topic.mapServiceUnavailable, 'mapServiceUnavailable'],
  [Topic.casebookLocationChanged, 'casebookLocationChanged'],
  [Topic.mapLocationChanged, 'locationSet'],
  [Topic.mapOpacityChanged, 'mapOpacityChange'],
  [Topic.selectionChanged, 'selectionChanged', (shapes) => [(shapes as unknown[]).length]],
  [Topic.viewAdded, 'viewAdded'],
  [Topic.viewDeleted, 'viewDeleted'],
  [Topic.viewStateChange, 'viewStateChange'],
  [Topic.layerChanged, 'layerChanged'],
  [Topic.diagramFileLoaded, 'diagramFileLoaded'],
  [Topic.cmdResizeView, 'commandBegin', () => ['resizeView']],
  [Topic.cmdSetViewSuppressMap, 'commandBegin', () => ['setViewSuppressMap']],
]

/**
 * The keys are the names hosts register for. `Events` and `EventName` are derived from this
 * object, so an event has to be added here before `forwarded` can name it. The two favorites
 * events carry a function of their own, which works with the browser's storage.
 */
function createEvents() {
  return {
    commandEnable: new MultiCastEvent(),
    commandBegin: new MultiCastEvent(),
    commandEnd: new MultiCastEvent(),
    diagramDirty: new MultiCastEvent(),
    showAttachment: new MultiCastEvent(),
    modalDialogBegin: new MultiCastEvent(),
    modalDialogEnd: new MultiCastEvent(),
    favoritesInitialize: new SingletonEvent<unknown[], unknown>(readStoredFavorites),
    favoritesChange: new SingletonEvent<unknown[], unknown>(storeFavorites),
    mapOpacityChange: new MultiCastEvent(),
    mapServiceChange: new MultiCastEvent(),
    mapServicesUpdate: new MultiCastEvent(),
    locationServicesUpdate: new MultiCastEvent(),
    mapUpdateBegin: new MultiCastEvent(),
    mapUpdateEnd: new MultiCastEvent(),
    mapServiceUnavailable: new MultiCastEvent(),
    mapRemoved: new MultiCastEvent(),
    casebookLocationChanged: new MultiCastEvent(),
    locationSet: new MultiCastEvent(),
    selectionChanged: new MultiCastEvent(),
    viewAdded: new MultiCastEvent(),
    viewDeleted: new MultiCastEvent(),
    viewStateChange: new MultiCastEvent(),
    layerChanged: new MultiCastEvent(),
    diagramFileLoaded: new MultiCastEvent(),
  }
}

type Events = ReturnType<typeof createEvents>
type EventName = keyof Events

/**
 * Nothing stored counts as an empty list. Damaged text makes `JSON.parse` throw, which rejects the
 * promise and is reported by `favoritesInitialize`.
 */
async function readStoredFavorites(): Promise<unknown> {
  await new Promise((resolve) => setTimeout(resolve))
  return JSON.parse(pageStorage.get(FAVORITES_KEY) ?? '[]')
}

/**
 * Reached by publishing `Topic.favoritesChange`; the stored list is replaced as a whole, not added
 * to.
 */
function storeFavorites(favorites: unknown): void {
  pageStorage.set(FAVORITES_KEY, JSON.stringify(favorites))
}

/** The states outlive an editor: they belong to the page. */
const enabled = new Map(commandIds.map((id) => [id, !commands[id].startsDisabled]))

/** Runs the commands of the editor and tells the host what happens. */
class EditorStateService extends HostService<Events> {
  /** Name of the interaction mode that the pointer is in. */
  activeObserverName: string | undefined

  constructor() {
    const notInitialized = 'EditorState not initialized'
    super({ notInitialized, initializedTwice: 'EditorState is already initialized' }, createEvents)
  }

  initialize(): void {
    this.start()
    const { events, subscriptions } = this
    // One id or a list is accepted: `'cut'` becomes `['cut']`, and a list stays as it is.
    subscriptions.subscribe(Topic.editorActionEnable, (ids, state) => this.enable([ids].flat(), state))
    // Long-running commands get their end event from here, since `executeCommandEx` leaves it out
    // for them. A message without an id names no command and fires nothing.
    for (const ending of [Topic.drawEnd, Topic.commandEnd, Topic.cmdCancel])
      subscriptions.subscribe(ending, (id?: string) => void (id && events.commandEnd.fire(id)))
    // Without a function in the table all values pass unchanged; with one, its result replaces
    // them, so a selection of two shapes reaches the host as the number 2.
    for (const [channel, name, values] of forwarded)
      subscriptions.subscribe(channel, (...all) => void events[name].fire(...(values?.(...all) ?? all)))
    // The error travels through `publish` into the catch of `executeCommandEx`, the same way as a
    // failure in a real command.
    subscriptions.subscribe(Topic.cmdThrowTestException, () => {
      throw new Error('Test exception')
    })
  }

  /**
   * Works through the ids in order and stops at the first unknown one; those before it keep their
   * new state and have been announced.
   */
  private enable(ids: readonly string[], state: boolean): void {
    for (const id of ids) {
      if (!isCommandId(id)) throw new Error(`Attempt to set the enable state of an unknown command: ${id}`)
      // Set before the event is fired, so a handler that runs the command at once meets the new
      // state.
      enabled.set(id, state)
      this.events.commandEnable.fire(id, state)
    }
  }

  /**
   * Sends failures to `Topic.exceptionOccurred` instead of a callback. It calls through the
   * exported instance and not `this`, so it can also be passed around as a plain function.
   */
  executeCommand(id: string, ...values: unknown[]): void {
    const report = (error: Error & { kavriErrNbr?: number }) =>
      publish(Topic.exceptionOccurred, error, error.kavriErrNbr, error.message)
    EditorState.executeCommandEx(id, () => {}, report, ...values)
  }

  /** A disabled command does nothing and calls neither callback. */
  executeCommandEx(id: string, onSuccess: () => void, onError: OnError, ...values: unknown[]): void {
    const { commandBegin, commandEnd } = this.events
    // Has to come before the look at `enabled`: an unknown id has no entry there and would be
    // dropped silently like a disabled command.
    if (!isCommandId(id)) {
      onError(createError(format(nls.errorMessages.invalidEditorCommand1310, { commandId: id }), 1310))
      return
    }
    const mode = EditorState.activeObserverName ?? ''
    const isDrawing = ['drawNew', 'drawResume'].includes(mode)
    // What is being drawn comes before any step, also where there is none.
    const undoesDrawing = id === 'undo' && (isDrawing || mode === 'scaleImage')
    // Undo during a drawing concerns the unfinished shape, so it goes on even if the command
    // `undo` is disabled, for example in the mode `drawNew`.
    if (!enabled.get(id) && !undoesDrawing) return
    const { topic, subTopic, longRunning, isLook } = commands[id]
    try {
      // Comes before the first message, so wrong arguments leave a drawing in progress untouched.
      checkArguments(id, values)
      // It ends for a host that doesn't want it; before other commands it is completed.
      const isAborted = id === 'abortCommand'
      if (isDrawing && isAborted) publish(Topic.drawCancel)
      // The value is true for an ordinary command such as `rotateLeft45`, and false for a
      // long-running one or `abortCommand`. Commands marked `isLook`, and those whose own topic is
      // `drawCancel`, leave the drawing alone here.
      if (undoesDrawing) publish(Topic.drawUndo)
      else if (topic !== Topic.drawCancel && !isLook) publish(Topic.terminateDraw, !longRunning && !isAborted)
      // A `subTopic` goes in front of the caller's values: `rotateLeft45` with `'more'` publishes
      // 45 and `'more'`. The comparison with undefined lets a `subTopic` of 0 count too.
      if (!undoesDrawing) publishChecked(topic, ...(subTopic === undefined ? values : [subTopic, ...values]))
      // Fired after the topic, so the host hears of a command once its owner has dealt with it; if
      // the owner throws, neither begin nor end is fired.
      commandBegin.fire(id, values)
      if (!longRunning) commandEnd.fire(id, values)
      onSuccess()
    } catch (error) {
      onError(commandError(id, error))
    }
  }

  /** Reports the state of every command once, to handlers that have just registered. */
  initializeCommandEnabledState(): void {
    for (const [id, state] of enabled) this.events.commandEnable.fire(id, state)
  }

  /**
   * The pane is changed only by a list that isn't empty, and gets a new object in which its other
   * preferences are kept: `{ size: 3 }` and `['car']` give both entries. A failure is raised as
   * 1320 and leaves the pane as it was.
   */
  async favoritesInitialize(libraryPane?: FavoritesKeeper): Promise<void> {
    try {
      const favorites: unknown = await this.events.favoritesInitialize.fire()
      if (libraryPane && Array.isArray(favorites) && favorites.length)
        libraryPane.preferences = { ...libraryPane.preferences, favorites }
    } catch (error) {
      raiseException(1320, nls.errorMessages.exceptionInEditorEventHandler1320, error)
    }
  }
}

export const EditorState = new EditorStateService()

/**
 * The new error names the command and carries 1360, but takes over the stack of the original, so
 * the trace still leads to the place of failure.
 */
function commandError(commandId: CommandId, cause: unknown): Error {
  const { message, stack } = toError(cause)
  const summary = format(nls.errorMessages.errorInEditorCommand1360, { commandId })
  return Object.assign(createError(`${summary}: ${message}`, 1360), { cause, stack })
}
