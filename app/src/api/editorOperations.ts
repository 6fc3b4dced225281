/*
 * Carries out, in the page of an editor, the calls that the main process passes on from a host. A
 * call arrives as JSON in pieces, runs against a table of operations once it is complete, and
 * leaves its outcome as text under its id until that has been fetched, again in pieces. Exceptions
 * that the engine reports on its own are matched to the operation that was running, and either
 * answer the host or go to the log and the user. Whether the editor has started and is open
 * decides which.
 */
import { log, send } from '../page/application'
import { areReportsMuted } from '../page/exceptionHandlers'
import { forLog, jsonRpcErr, toRpcError } from '../rpc/errors'
import { on } from '../runtime/bridge'
import type { Editor, HostEvents } from '../windows/editorApi'
import { MOST_MEGABYTES, type Outcome, type OutcomePiece, PIECE, tooLarge } from './pageCalls'

type Options = Record<string, unknown>

/** An exception that the engine has caught and reported. */
interface Report {
  record: { code: unknown; kavriErrNbr: number; message?: string; stack?: string; logOnly: boolean }
  error: unknown
  show(): void
}

/** The engine's operations with two callbacks always call one of them. */
function answerOf<Values extends unknown[]>(
  run: (onSuccess: (...values: Values) => void, onError: (error: unknown) => boolean) => void,
): Promise<Values> {
  // Resolves with the callback's values as a tuple, from which most callers take the first. A
  // throw inside `run` rejects as well.
  return new Promise((resolve, reject) => {
    const fail = (error: unknown) => {
      reject(error)
      return true
    }
    run((...values) => resolve(values), fail)
  })
}

const first = <Value>([value]: [Value, ...unknown[]]) => value

interface State {
  isStarted: boolean
  isOpen: boolean
  /** A user may have drawn in it. */
  wasOpen: boolean
}

/**
 * @param handOver gives the program what its user draws, from now on
 * @param goOn shows what the program has of a page that its user has left
 */
function createOperations(editor: Editor, state: State, handOver: () => void, goOn: () => Promise<void>) {
  const store = (options: Options, keepDirtyState: boolean) =>
    answerOf<[string, Options]>((done, failed) => editor.store(options, done, failed, keepDirtyState))
  return {
    startup(options: Options, withActions: boolean): void {
      editor.startup(options)
      // Reached only when the engine's startup hasn't thrown. A failed start leaves the editor
      // unstarted, and `isDirty` then answers without the engine.
      state.isStarted = true
      if (withActions && editor.get('showToolbar') !== false) addActions(editor)
    },
    setOpen(isOpen: boolean, title?: string): void {
      state.isOpen = isOpen
      // Must precede the update of `wasOpen`: opening, closing and opening again calls `handOver`
      // once, at the first opening.
      if (isOpen && !state.wasOpen) handOver()
      state.wasOpen ||= isOpen
      if (!isOpen) editor.leaveDrawing()
      if (title) document.title = title
    },
    goOn,
    load: (diagram: string) =>
      answerOf<[number]>((done, failed) => editor.load(diagram, done, failed)).then(first),
    loadMobileCasebook(base64: string) {
      // `atob` gives one character for each byte, with codes from 0 to 255. Base64 is needed
      // because calls travel as JSON.
      const bytes = Uint8Array.from(atob(base64), (byte) => byte.charCodeAt(0))
      return answerOf<[number]>((done, failed) => editor.loadMobileCasebook(bytes, done, failed)).then(first)
    },
    store: (options: Options) => store(options, false).then(first),
    /** The diagram isn't stored before the text is safe: `markStored` then takes the revision. */
    async getText(options: Options) {
      // Both requests are made without a pause between them, so that the revision belongs to the
      // text. Before the start there is no revision to ask for.
      const [[text], revision] = await Promise.all([
        store(options, true),
        state.isStarted ? editor.getRevision() : 0,
      ])
      return { text, revision }
    },
    markStored: (revision: number) => editor.markStored(revision),
    getFieldMeasurements: () =>
      store(
        { includeFieldMeasurements: true, ignoreMapError: true, suppressMap: true, keepDrawing: true },
        true,
      ).then(([, info]) => info['fieldMeasurements']),
    exportImage: (options: Options) =>
      answerOf<[string]>((done, failed) => editor.exportImage(options, done, failed)).then(first),
    executeCommand(command: string, ...values: unknown[]): void {
      // Failures are gathered and the first is thrown after the command has returned, not inside
      // the engine's callback. That throw becomes the host's answer in `run`.
      const failures: unknown[] = []
      editor.executeCommandEx(
        command,
        () => {},
        (error) => failures.push(error),
        ...values,
      )
      if (failures.length > 0) throw failures[0]
    },
    erase: () => editor.eraseDiagram(),
    get: (name: string) => editor.get(name),
    set: (name: string, value: unknown) => editor.set(name, value),
    /** Also while something is drawn that no step has yet. */
    isDirty: () => state.isStarted && editor.isDiagramDirty(),
    isEmpty: () => editor.isDiagramEmpty(),
    lookupVINs: (vehicles: unknown) =>
      answerOf<[unknown]>((done, failed) => editor.lookupVINs(vehicles, done, failed)).then(first),
    addShapes: (text: string) => answerOf<[]>((done, failed) => editor.addShapesFromJSON(text, done, failed)),
  }
}

export type PageOperations = ReturnType<typeof createOperations>

/** Before the start, these fail by themselves; all others because the engine refuses them. */
const WITHOUT_ENGINE: readonly string[] = ['startup', 'get', 'set']

function addActions(editor: Editor): void {
  const entry = (label: string, save: boolean) => ({
    label,
    showLabel: true,
    onClick() {
      const close = () => send('close-for-host', save)
      // When saving, the engine may keep `close` for later by returning true; otherwise the window
      // closes at once. Without saving, it isn't asked.
      if (!(save && editor.keepsOpenRows(close))) close()
    },
  })
  editor.addMenu([entry('Close and Save Changes', true), entry('Close without Saving Changes', false)])
}

/** The page's half of a host's editor endpoint. It takes no paths: pipes and files are the main process's. */
export class EditorOperations {
  private readonly state: State = { isStarted: false, isOpen: false, wasOpen: false }
  private readonly operations: PageOperations
  /** While an operation runs: what the engine reports meanwhile. */
  private reports?: Report[]
  /**
   * One buffer serves all calls, so pieces of two calls must not mix. `EditorPage` ensures this by
   * sending a call's pieces within one turn.
   */
  private incoming = ''
  /**
   * Promises, so that an outcome can be asked for while its operation still runs.
   */
  private readonly outcomes = new Map<number, Promise<string>>()

  constructor(
    private readonly editor: Editor,
    handOver: () => void,
    goOn: () => Promise<void>,
  ) {
    this.operations = createOperations(editor, this.state, handOver, goOn)
    editor.on('exception', (...report) => this.onException(...report))
    on('host-call', (id: number, piece: string, isLast: boolean) => this.takePiece(id, piece, isLast))
    on('host-outcome', (id: number, from: number) => this.givePiece(id, from))
  }

  /**
   * Returns without waiting for the operation, so the next call can begin meanwhile.
   */
  private takePiece(id: number, piece: string, isLast: boolean): void {
    this.incoming += piece
    if (!isLast) return
    const [name, ...values] = JSON.parse(this.incoming)
    this.incoming = ''
    this.outcomes.set(id, this.run(name, values).then(toText))
  }

  /**
   * With pieces of 2,000,000 characters, a text of 4,500,000 is read from 0, 2,000,000 and
   * 4,000,000. The last read removes the entry, so an outcome can be fetched to its end only once.
   */
  private async givePiece(id: number, from: number): Promise<OutcomePiece> {
    const text = await this.outcomes.get(id)!
    const isLast = from + PIECE >= text.length
    if (isLast) this.outcomes.delete(id)
    return { text: text.slice(from, from + PIECE), isLast }
  }

  /** An operation that answers at once has failed when the engine reported something; the others say so. */
  private async run(name: keyof PageOperations, values: unknown[]): Promise<Outcome> {
    const reports: Report[] = []
    // Removes at most one report and returns a list of none or one, which suits the destructuring
    // below. What stays in `reports` goes to the user at the end.
    const takeReport = () => reports.splice(0, 1).map(({ record }) => ({ ...jsonRpcErr.parms, more: record }))
    try {
      const result = this.collecting(reports, () => Reflect.apply(this.operations[name], undefined, values))
      const [error] = result instanceof Promise || name === 'startup' ? [] : takeReport()
      // The `await` has to stay inside the `try`, or a rejected operation would bypass the `catch`
      // and leave the host without a proper error.
      return error ? { error } : { result: await result }
    } catch (failure) {
      // Before the start, the engine's own report explains the refusal better than the failure
      // that follows from it, so it takes precedence.
      const [refusal] = this.state.isStarted || WITHOUT_ENGINE.includes(name) ? [] : takeReport()
      // The engine may report the same error object that it also throws. The host gets it as the
      // answer, so one report of it is dropped.
      const repeated = reports.findIndex(({ error }) => error === failure)
      if (repeated >= 0) reports.splice(repeated, 1)
      return { error: refusal ?? toRpcError(failure) }
    } finally {
      for (const report of reports) this.tellUser(report)
    }
  }

  /**
   * Collects only until `run` returns, not until its promise settles. Operations that overlap thus
   * never share a list, and what is reported later goes straight to `tellUser`.
   */
  private collecting(reports: Report[], run: () => unknown): unknown {
    this.reports = reports
    try {
      return run()
    } finally {
      this.reports = undefined
    }
  }

  private onException(
    ...[error, number, summary, detail, logOnly]: Parameters<HostEvents['exception']>
  ): void {
    if (areReportsMuted) return
    // `Object` makes this work for anything thrown: `null` gives code 0 and no message.
    const { code = 0, message, stack } = Object(error)
    const report: Report = {
      record: { code, kavriErrNbr: number || 0, message, stack, logOnly: Boolean(logOnly) },
      error,
      show: () => this.editor.showExceptionMessage(number, summary, detail),
    }
    // A report meant only for the log never fails an operation.
    if (this.reports && !logOnly) this.reports.push(report)
    else this.tellUser(report)
  }

  private tellUser({ record, show }: Report): void {
    log.error(forLog(record))
    // The log has the report in any case; a message appears only where a user has a started editor
    // open before him.
    if (this.state.isOpen && this.state.isStarted && !record.logOnly) show()
  }
}

function toText(outcome: Outcome): string {
  try {
    const text = JSON.stringify(outcome)
    // The limit is 150 × 1,048,576 = 157,286,400 characters. The throw is caught just below, so an
    // oversized result reaches the host as an error, as does a value that JSON can't express, such
    // as a circular one.
    if (text.length > MOST_MEGABYTES * 1024 ** 2) throw tooLarge()
    return text
  } catch (failure) {
    return JSON.stringify({ error: toRpcError(failure) })
  }
}
