import { stopAwaiting } from '../runtime/bridge'
import { i18n } from '../utility/i18n'
import { stackOf } from '../utility/stack'
import { log } from './log'
import { asyncFunction } from './remote'

/** What the editor's exception handler needs of the editor. */
export interface ExceptionDisplay {
  showExceptionMessage(errorNumber: number, summary: string, detail: string): void
}

type HandledError = Error & { __handled?: boolean }

const showUnhandledError = asyncFunction('showUnhandledError')
const failPage = asyncFunction('failPage')

let established = false
let showing = false
export let areReportsMuted = false

/** Reports the errors of this page that nobody caught. */
export function establishLastChanceExceptionHandlers(): void {
  if (established) return
  established = true
  window.addEventListener('error', ({ error, message }) => {
    if (!(error as HandledError | null)?.__handled) report(error ?? message, i18n('Unhandled Error'))
  })
  window.addEventListener('unhandledrejection', ({ reason }) =>
    report(reason, i18n('Unhandled Promise Rejection')),
  )
}

/** The engine reports what it refuses besides throwing it; whoever catches it meanwhile tells the user. */
export function withoutReports(work: () => void): void {
  areReportsMuted = true
  try {
    work()
  } finally {
    areReportsMuted = false
  }
}

/** The engine's errors, shown in the editor that reports them. */
export function createEditorExceptionHandler(editor: ExceptionDisplay) {
  return (
    error: HandledError | undefined,
    errorNumber: number,
    summary: string,
    detail: string,
    logOnly?: boolean,
  ): void => {
    if (areReportsMuted) return
    try {
      log.error(`Editor error #${errorNumber}: ${summary} ${detail} ${error?.stack ?? ''}`)
      if (!logOnly) {
        stopAwaiting()
        editor.showExceptionMessage(errorNumber, summary, detail)
      }
      if (error instanceof Error) error.__handled = true
    } catch (failure) {
      endPage(failure)
    }
  }
}

async function report(reason: unknown, title: string): Promise<void> {
  try {
    log.error(reason)
    // What fails again and again must not bury the screen under boxes; the log has it all.
    if (showing) return
    showing = true
    await showUnhandledError(title, stackOf(reason))
    showing = false
  } catch (failure) {
    endPage(failure)
  }
}

/** An error inside an error handler: this page is past help, the others are not. */
export function endPage(failure: unknown, title = i18n('Exception in exception handler.')): void {
  failPage(title, stackOf(failure)).catch(() => window.close())
}
