import { html, nothing, render } from 'lit-html'
import { nls } from '../nls'
import { Topic } from '../tenum'
import { Subscriptions } from '../topic'
import { zLevel } from '../ui'

const DELAY_MS = 500
/** One sees the drawing and works in it. */
const LIGHT = 'kavri-overlay-light'

/** Covers the editor while it starts, and while something takes long. For a map it only shows its spinner. */
export class ProgressOverlay {
  private readonly element = document.createElement('div')
  private readonly subscriptions = new Subscriptions()
  private running = 0
  private timer: ReturnType<typeof setTimeout> | undefined
  private mapTimer: ReturnType<typeof setTimeout> | undefined
  private isMapSlow = false

  constructor(editorElement: HTMLElement) {
    this.element.id = 'kavri-overlay'
    this.element.style.opacity = '1'
    this.followZIndex()
    this.showProgress(false)
    editorElement.prepend(this.element)
  }

  /** The configured level may only be known once the editor starts. */
  followZIndex(): void {
    this.element.style.zIndex = String(zLevel('overlay'))
  }

  followOperations(): void {
    this.subscriptions.subscribe(Topic.editorOperationInProgress, (message) => this.begin(message))
    this.subscriptions.subscribe(Topic.editorOperationComplete, () => this.end())
    this.subscriptions.subscribe(Topic.beginMapUpdate, () => {
      this.mapTimer = setTimeout(() => this.showMapProgress(true), DELAY_MS)
    })
    this.subscriptions.subscribe(Topic.endMapUpdate, () => {
      clearTimeout(this.mapTimer)
      this.showMapProgress(false)
    })
  }

  /** From now on it is a translucent cover with a spinner. */
  uncover(): void {
    this.visible = false
    this.element.style.opacity = '0.75'
    this.showProgress(true)
  }

  /** The editor stays covered for good. */
  showStartupFailure(summary: string, detail?: unknown): void {
    const reason = detail instanceof Error ? detail.message : detail
    const part = (name: string, text: unknown) =>
      html`<div id=${`kavri-overlay-startup-message-${name}`}>${text}</div>`
    const failure = html`<div id="kavri-overlay-startup-message" role="alert">
      ${part('title', nls.errorMessages.startupError)} ${part('summary', summary)}
      ${reason ? part('detail', reason) : nothing}
    </div>`
    render(failure, this.element)
  }

  destroy(): void {
    clearTimeout(this.timer)
    clearTimeout(this.mapTimer)
    this.subscriptions.remove()
    this.element.remove()
  }

  /** Only what takes long shows the cover; operations within others change nothing. */
  private begin(message?: string): void {
    this.running++
    if (this.running > 1) return
    this.timer = setTimeout(() => {
      this.showProgress(true, message)
      this.visible = true
    }, DELAY_MS)
  }

  private end(): void {
    if (this.running === 0) return
    this.running--
    if (this.running > 0) return
    clearTimeout(this.timer)
    this.visible = false
    this.showProgress(true)
  }

  private showMapProgress(isSlow: boolean): void {
    const isCovering = this.visible && !this.element.classList.contains(LIGHT)
    this.isMapSlow = isSlow
    if (!isCovering) this.visible = false
  }

  private get visible(): boolean {
    return this.element.style.display !== 'none'
  }

  /** Without the cover, the spinner stays as long as a map is awaited. */
  private set visible(visible: boolean) {
    this.element.classList.toggle(LIGHT, !visible)
    this.element.style.display = visible || this.isMapSlow ? 'flex' : 'none'
  }

  private showProgress(isSpinning: boolean, message = ''): void {
    const progress = html`<div
        id="kavri-overlay-spinner"
        style="display: ${isSpinning ? 'block' : 'none'}"
      ></div>
      <div id="kavri-overlay-message">${message}</div>`
    render(progress, this.element)
  }
}
