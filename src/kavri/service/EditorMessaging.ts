/*
 * Two topics feed one toaster that the whole module shares: exception messages come in through the
 * service's method, warnings through a plain function, and both end in show, which builds a new
 * MessageToaster. The service subscribes in initialize and gives up its subscriptions and the
 * toaster in reset. Texts go into lit-html templates as values, so markup in a message appears as
 * plain text.
 */
import { html, nothing, type TemplateResult } from 'lit-html'
import { format, nls } from '../nls'
import { Topic } from '../tenum'
import { publish, subscribe } from '../topic'
import { anchors } from '../ui'
import { MessageToaster } from '../widget/MessageToaster'
import { HostService, noEvents } from './HostService'

let toaster: MessageToaster | undefined

/** Shows errors and warnings at the top of the editor; a new message replaces the one before. */
class EditorMessagingService extends HostService {
  constructor() {
    const notInitialized = 'EditorMessaging not initialized'
    super({ notInitialized, initializedTwice: 'EditorMessaging is already initialized' }, noEvents)
  }

  initialize(): void {
    this.start()
    const { subscriptions } = this
    subscriptions.subscribe(Topic.showExceptionMessage, (...message) => this.showExceptionMessage(...message))
    subscriptions.subscribe(Topic.showWarningMessage, showWarning)
  }

  override reset(): void {
    // Throws when the service isn't initialized, so nothing below runs then.
    super.reset()
    toaster?.destroy()
    toaster = undefined
  }

  showExceptionMessage(errorNumber?: number, summary?: string, detail?: string): void {
    // The test on the type lets 0 count as an error number; a test for truth would drop it.
    const number =
      typeof errorNumber === 'number' ? format(nls.errorMessages.errorNumber, { errorNumber }) : undefined
    // The log is asked for by topic, so this file needs no import of the dialog; InfoEvents
    // listens to that topic once it is initialized.
    const showLog = () => publish(Topic.cmdShowErrorLog)
    // The type and the empty form attribute keep the button from submitting a form that surrounds
    // the editor.
    const logButton = html`<div id="kavriToasterErrLogBtn">
      <button type="button" form="" class="kvr-ui-button" @click=${showLog}>${nls.core.showErrorLog}</button>
    </div>`
    const closeButton = html`<div class="kavriToasterCloseBtn">${close('')}</div>`
    show('error', message(summary, detail, number), html`${closeButton}${logButton}`)
  }
}

export const EditorMessaging = new EditorMessagingService()

function showWarning(summary: string, detail?: string, until?: typeof Topic.mapLocationChanged): void {
  const shown = show('warning', message(summary, detail), close('kavriToasterCloseBtn'))
  // The callback holds the toaster of this very message. Going through the shared variable
  // instead, it could hide a later message.
  if (until) shown.own(subscribe(until, () => void shown.hide()))
}

/** Any click on the toaster closes it. */
const close = (className: string) =>
  html`<button type="button" form="" class="kvr-ui-button ${className}">${nls.core.closeMessage}</button>`

/**
 * A detail that equals the summary is left out: 'Failed' with the detail 'Failed' gives one line,
 * not two.
 */
const message = (summary?: string, detail?: string, number?: string) => html`
  ${number ? html`<div class="kavriToasterErrNum">${number}</div>` : nothing}
  <div class="kavriToasterSummaryMsg">${summary}</div>
  ${detail && detail !== summary ? html`<div class="kavriToasterDetailMsg">${detail}</div>` : nothing}
`

function show(level: 'error' | 'warning', texts: TemplateResult, buttons: TemplateResult): MessageToaster {
  // The old toaster goes before the new one is made, because both carry the same id.
  toaster?.destroy()
  toaster = new MessageToaster({ id: anchors.messageToaster })
  // The keyboard stays where it is when the message is clicked away.
  toaster.listen(toaster.domNode, 'mousedown', (event) => event.preventDefault())
  toaster.setContent(
    html`<div class="kavriToasterMsgWrapper">
        <div class="msgRow">
          <div class="iconColumn">
            <div class="msgIcon">
              <div class="kvr-msg-icon" id="kvr-msg-icon-error" role="img" aria-label="Error Icon"></div>
            </div>
          </div>
          <div class="msgColumn"><div class="msgtxt">${texts}</div></div>
        </div>
      </div>
      <div class="kavriToasterBtns">${buttons}</div>`,
    level,
  )
  toaster.show()
  return toaster
}
