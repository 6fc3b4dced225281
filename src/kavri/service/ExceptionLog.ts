/*
 * Keeps a limited list of errors as JSON in the page's storage and shows it as text in a dialog.
 * An entry is put together from the error, the facts of the session, the configuration and the
 * diagram, then appended while the oldest ones beyond the limit drop out. For the dialog the list
 * is read back, written out and followed by facts about the browser. Message texts and the service
 * id lose their queries before they are stored, so the stored log and the shown one agree on them.
 */
import { kavri } from '../kavri'
import { nls } from '../nls'
import { id, kvrAttr, localStorageKeys } from '../tenum'
import { Dialog, registry } from '../ui'
import { pageStorage } from '../utility/pageStorage'
import { deserializeMetadata } from '../utility/UtilitySerialize'
import { describeBrowser } from './browserInfo'
import { complain, toError } from './failures'
import { describeStack, withoutQueries } from './stackTrace'

/** What the connection to the editor's service knows. */
export interface SessionFacts {
  productInfo?: object
  userId?: string
  computerId?: string
  serviceVersion?: string
  serviceId?: string
}

/**
 * One error as it is stored. JSON leaves out fields that are undefined, so a reader must expect
 * the optional ones to be missing.
 */
interface Entry extends SessionFacts {
  dateTime: string
  errorNumber?: number
  message?: string
  uiMessage?: string
  detailMessage?: string
  stackTrace?: string
  quorbinVerConverted?: unknown
  quorbinVerLastUpdate?: unknown
  diagVersion?: string
  clientVersion?: string
  timeout?: number
  userAgent: string
}

/** The last errors, kept in the browser so that the user can send them. */
export const ExceptionLog = {
  /** Set by the service connection. */
  describeSession: (): SessionFacts => ({}),

  /** Never throws. */
  logException(error: unknown, errorNumber?: number, uiMessage?: string, detailMessage?: string): void {
    try {
      // A limit of 0 or none turns the storing off. It also keeps store away from slice(-0), which
      // is slice(0) and would keep the whole list.
      if (kavri.config?.maxLogExceptions) store(makeEntry(error, errorNumber, uiMessage, detailMessage))
    } catch (failure) {
      // Trouble while gathering or storing ends here, so the error itself still reaches the
      // console below.
      complain(failure)
    }
    console.error(error)
  },

  showExceptions(): void {
    const area = document.createElement('textarea')
    Object.assign(area, { id: 'kvr-exception-txt-area', dir: 'ltr', readOnly: true, cols: 100, rows: 20 })
    area.setAttribute('aria-label', nls.core.errorLog)
    // The form property of a textarea is read-only, so Object.assign can't set it; the empty
    // attribute keeps the area out of a surrounding form.
    area.setAttribute('form', '')
    const entries = readEntries()
    area.value = entries.length ? describeEntries(entries) + describeBrowser() : nls.core.noExceptionsMsg
    const frame = Object.assign(document.createElement('div'), { id: 'kvr-exception-text-wrapper' })
    frame.append(area)
    const content = Object.assign(document.createElement('div'), { id: 'kvr-exception-wrapper' })
    content.append(frame)
    // A dialog that is already registered under this id is used again. Its content is replaced at
    // each call, so it shows the log as it is now.
    const dialog =
      (registry.byId(id.errorLogDialog) as Dialog | undefined) ??
      new Dialog({ id: id.errorLogDialog, title: nls.core.errorLog, autofocus: false })
    dialog.content = content
    void dialog.present()
  },

  getBrowserInfo: describeBrowser,
}

/** A damaged log counts as empty. */
function readEntries(): Entry[] {
  try {
    const entries: unknown = JSON.parse(pageStorage.get(localStorageKeys.errors) ?? '[]')
    // Empty places such as null are dropped, since describeEntries reads fields of each entry.
    return Array.isArray(entries) ? entries.filter(Boolean) : []
  } catch {
    return []
  }
}

function store(entry: Entry): void {
  // With a limit of 3 and three entries stored, the list grows to four and slice(-3) drops the
  // oldest. The limit is known to be set, because logException tests it first.
  const entries = [...readEntries(), entry].slice(-kavri.config.maxLogExceptions!)
  pageStorage.set(localStorageKeys.errors, JSON.stringify(entries))
}

function makeEntry(error: unknown, errorNumber?: number, uiMessage?: string, detailMessage?: string): Entry {
  const session = ExceptionLog.describeSession()
  // A missing or empty text is returned as it is; withoutQueries gets real text only.
  const clean = (text?: string) => text && withoutQueries(text)
  // The order counts: serviceId stands after the spread of the session and so replaces the raw
  // value that the spread brings in.
  return {
    dateTime: new Date().toUTCString(),
    errorNumber,
    message: clean(toError(error).message),
    uiMessage: clean(uiMessage),
    detailMessage: clean(detailMessage),
    ...describeCause(error),
    ...session,
    serviceId: clean(session.serviceId),
    clientVersion: kavri.config.clientVersion,
    timeout: kavri.config.requestTimeout,
    userAgent: navigator.userAgent,
  }
}

/** The stack and the versions of the diagram; an error report mustn't fail for want of them. */
function describeCause(error: unknown): Partial<Entry> {
  try {
    const root = kavri.diagramManager?.svgroot
    // Without a diagram root, or without metadata, the empty object lets both versions come out
    // undefined.
    const { quorbinVerConverted, quorbinVerLastUpdate } = (root && deserializeMetadata(root)) ?? {}
    return {
      stackTrace: error instanceof Error ? describeStack(error) : undefined,
      quorbinVerConverted,
      quorbinVerLastUpdate,
      diagVersion: root?.getAttribute(kvrAttr.diagramVersion) ?? undefined,
    }
  } catch (failure) {
    complain(failure)
    // The stack is given up together with the versions; describeEntries then writes that no stack
    // trace is available.
    return {}
  }
}

/** The newest first. */
function describeEntries(entries: readonly Entry[]): string {
  // Here a 0 is written and only null or undefined leaves the place blank, while optional drops
  // the whole line for 0: a timeout of 0 gives 'Timeout: 0', an error number of 0 gives nothing.
  const line = (label: string, value: unknown) => `${label}${value ?? ''}\n`
  const optional = (label: string, value: unknown) => (value ? line(label, value) : '')
  return entries
    .toReversed()
    .map((entry) =>
      [
        line('----- Error -----', ''),
        line('', entry.dateTime),
        optional('Number: ', entry.errorNumber),
        optional('Message: ', entry.uiMessage),
        optional('Detail Message: ', entry.detailMessage),
        line('Client Version: ', entry.clientVersion),
        line('Service Version: ', entry.serviceVersion),
        line('Service ID: ', entry.serviceId),
        line('User ID: ', entry.userId),
        line('Timeout: ', entry.timeout),
        optional('Converted version: ', entry.quorbinVerConverted),
        optional('Last update version: ', entry.quorbinVerLastUpdate),
        optional('Diagram version: ', entry.diagVersion),
        entry.stackTrace ? `Stack Trace:\n${entry.stackTrace}\n` : 'Stack trace unavailable\n\n',
      ].join(''),
    )
    .join('')
}
