import { nls } from '../nls'
import { ComputeService } from '../service/ComputeService'
import { sendCrashReport } from '../service/crashReports'
import { ExceptionLog } from '../service/ExceptionLog'
import { complain } from '../service/failures'
import { type Handler, registerHandler } from '../service/HostService'
import { Topic } from '../tenum'
import { publish, type Subscription, subscribe } from '../topic'
import { SingletonEvent } from '../utility/SingletonEvent'
import { isNonEmptyString, isTypeofNumber } from '../utility/Utility'

type Report = [error: unknown, errorNumber: number, summary: string, detail: string, logOnly?: boolean]

/** Where every failure of the engine ends: one report for the host, or else for the user and the error log. */
export class ErrorReports {
  private readonly events = {
    exception: new SingletonEvent<Report, void>((...report) => this.show(...report)),
  }
  private isTelling = false

  /** Before the editor has started, errors are logged without a message. */
  constructor(private readonly isEditorStarted: () => boolean) {
    subscribe(Topic.exceptionOccurred, (...failure) => this.report(...failure))
  }

  on(eventName: string, handler: Handler): Subscription | undefined {
    return registerHandler(this.events, eventName, handler)
  }

  report(error: unknown, errorNumber?: number, summary?: string, detail?: string, logOnly?: boolean): void {
    try {
      const { message, kavriErrNbr } = (error ?? {}) as Partial<Error & { kavriErrNbr: unknown }>
      const number = [errorNumber, kavriErrNbr].find(isTypeofNumber) ?? 1180
      const text = isNonEmptyString(summary) ? summary : nls.errorMessages.ruvWebError1180
      const more = isNonEmptyString(detail) ? detail : (message ?? '')
      sendCrashReport(
        error,
        number,
        ComputeService.getUserId(),
        ComputeService.getProductInfo().productAcronym,
      )
      this.tell(error, number, text, more, logOnly)
    } catch (failure) {
      complain(failure)
    }
  }

  /** What the host's own handler throws is only logged: telling the host again would never end. */
  private tell(...report: Report): void {
    if (this.isTelling) {
      const [error, errorNumber, summary, detail] = report
      ExceptionLog.logException(error, errorNumber, summary, detail)
      return
    }
    this.isTelling = true
    try {
      this.events.exception.fire(...report)
    } finally {
      this.isTelling = false
    }
  }

  private show(error: unknown, number: number, summary: string, detail: string, logOnly?: boolean): void {
    try {
      if (this.isEditorStarted() && !logOnly) publish(Topic.showExceptionMessage, number, summary, detail)
    } catch (failure) {
      complain(failure)
    }
    ExceptionLog.logException(error, number, summary, detail)
  }
}
