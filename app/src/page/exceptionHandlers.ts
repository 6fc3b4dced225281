import { i18n } from '../utility/i18n'
import { log } from './log'
import { asyncFunction } from './remote'

/** What the editor's exception handler needs of the editor. */
export interface ExceptionDisplay {
  showExceptionMessage(errorNumber: number, summary: string, detail: string): void
}

type HandledError = Error & { __handled?: boolean }

const getProperty = asyncFunction('getProperty')
const showMessageBox = asyncFunction('showMessageBox')
const setClipboard = asyncFunction('setClipboard')
const failPage = asyncFunction('failPage')

let established = false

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

/** The engine's errors, shown in the editor that reports them. */
export function createEditorExceptionHandler(editor: ExceptionDisplay) {
  return (
    error: HandledError | undefined,
    errorNumber: number,
    summary: string,
    detail: string,
    logOnly?: boolean,
  ): void => {
    try {
      log.error(`Editor error #${errorNumber}: ${summary} ${detail} ${error?.stack ?? ''}`)
      if (!logOnly) editor.showExceptionMessage(errorNumber, summary, detail)
      if (error instanceof Error) error.__handled = true
    } catch (failure) {
      endPage(failure)
    }
  }
}

async function report(reason: unknown, title: string): Promise<void> {
  try {
    const stack = stackOf(reason)
    log.error(stack)
    if (!(await getProperty('uiEnabled'))) return
    const buttons = [i18n('OK'), i18n('Copy Error')]
    const options = { type: 'error', noLink: true, defaultId: 0, cancelId: 0, title, message: title } as const
    const { response } = await showMessageBox({ ...options, buttons, detail: stack })
    if (response === 1) await setClipboard({ type: 'text', value: `${title}\n${stack}` })
  } catch (failure) {
    endPage(failure)
  }
}

/** An error inside an error handler: this page is past help, the others are not. */
export function endPage(failure: unknown, title = i18n('Exception in exception handler.')): void {
  failPage(title, stackOf(failure)).catch(() => window.close())
}

function stackOf(reason: unknown): string {
  return reason instanceof Error ? (reason.stack ?? reason.message) : `${reason}`
}
