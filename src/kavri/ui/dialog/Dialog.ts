import { html, nothing, render, type TemplateResult } from 'lit-html'
import { nls } from '../../nls'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { anchors } from '../anchors'
import { isTouchMode } from '../config'
import { followPointer } from '../drag'
import { cycleFocus, focusFirst } from '../focus'
import { putInPage, roomOf, type VisibleArea } from '../page'
import type { Point } from '../placing'
import { Widget, type WidgetOptions } from '../Widget'
import { dialogLevels } from './levels'

/** Where the top left corner of a dialog of this size goes; nothing centres it. */
export type DialogPosition = (area: VisibleArea, width: number, height: number) => Point | null | undefined

export type Content = string | TemplateResult | Node

export interface DialogOptions extends WidgetOptions {
  title?: string
  content?: Content
  /** Milliseconds of fading in and out. */
  duration?: number
  refocus?: boolean
  autofocus?: boolean
  draggable?: boolean
  closable?: boolean
}

const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(value, max))

/**
 * A window inside the page. `present` shows it; dialogs built on it have a `show` of their own that
 * fills them first.
 */
export class Dialog extends Widget {
  duration: number
  refocus: boolean
  autofocus: boolean
  readonly draggable: boolean
  /** True while a modal dialog is shown or fading. */
  modal = false
  onExecute: () => void = () => {}
  onCancel: () => void = () => {}
  onHide: () => void = () => {}
  private state: 'hidden' | 'opening' | 'open' | 'closing' = 'hidden'
  private fade: Animation | undefined
  private placed: Point | undefined
  /** The host knows that a modal dialog is open. */
  private announced = false
  private isClosable: boolean
  private titleText: string

  constructor(options: DialogOptions = {}) {
    super(options)
    const { duration = 200, refocus = true, autofocus = true, draggable = true, closable = true } = options
    this.duration = duration
    this.refocus = refocus
    this.autofocus = autofocus
    this.draggable = draggable
    this.isClosable = closable
    this.titleText = options.title ?? ''
    this.addClass(`kvr-ui-dialog ${anchors.dialog}`)
    this.domNode.setAttribute('role', 'dialog')
    this.domNode.setAttribute('aria-labelledby', `${this.id}_title`)
    this.domNode.tabIndex = -1
    this.domNode.style.position = 'fixed'
    this.visible = false
    this.renderFrame()
    if (options.content !== undefined) this.content = options.content
    putInPage(this.domNode)
    this.listen<KeyboardEvent>(this.domNode, 'keydown', (event) => this.onKey(event))
    this.listen(window, 'resize scroll', () => this.resize())
    if (draggable) this.listen<PointerEvent>(this.part('title'), 'pointerdown', (event) => this.onDrag(event))
  }

  get open(): boolean {
    return this.state === 'open'
  }

  /** Shown already, or on its way; `open` becomes true when it has faded in. */
  get showing(): boolean {
    return this.state === 'open' || this.state === 'opening'
  }

  get title(): string {
    return this.titleText
  }

  set title(title: string) {
    this.titleText = title
    this.renderFrame()
  }

  get closable(): boolean {
    return this.isClosable
  }

  set closable(closable: boolean) {
    this.isClosable = closable
    this.renderFrame()
  }

  override get contentNode(): HTMLElement {
    return this.part('content')
  }

  set content(content: Content) {
    if (content instanceof Node) this.contentNode.replaceChildren(content)
    else render(content, this.contentNode)
    if (this.showing) this.resize()
  }

  /** Shows the dialog; resolves when it is fully there. */
  async present(modal = true, position?: DialogPosition): Promise<boolean> {
    if (this.state === 'open') {
      this.onShown()
      return true
    }
    this.fade?.cancel()
    if (this.state === 'opening') dialogLevels.hide(this)
    this.state = 'opening'
    this.modal = modal
    this.domNode.setAttribute('aria-modal', String(modal))
    putInPage(this.domNode)
    dialogLevels.show(this, modal)
    this.visible = true
    this.onPresent()
    this.position(position)
    if (this.autofocus && !isTouchMode()) this.focus()
    else if (modal) this.domNode.focus({ preventScroll: true })
    if (!(await this.fadeTo(1))) return false
    this.state = 'open'
    this.announce(modal)
    this.onShown()
    return true
  }

  /** Hides the dialog; resolves when it is gone. What lies below can be used while it fades. */
  async hide(): Promise<boolean> {
    if (!this.showing) return false
    this.fade?.cancel()
    this.state = 'closing'
    this.placed = undefined
    dialogLevels.hide(this)
    if (!(await this.fadeTo(0))) return false
    this.state = 'hidden'
    this.visible = false
    this.announce(false)
    this.onHide()
    return true
  }

  /** Brings the dialog back inside the window and keeps it there. */
  reposition(): void {
    const { x, y } = this.domNode.getBoundingClientRect()
    this.moveTo({ x, y })
  }

  /** Called when the window or the content has changed its size. */
  resize(): void {
    if (!this.showing) return
    if (this.placed) this.moveTo(this.placed)
    else this.position()
  }

  override focus(): void {
    if (!focusFirst(this.contentNode) && !focusFirst(this.domNode)) this.domNode.focus()
  }

  override destroy(): void {
    this.fade?.cancel()
    dialogLevels.hide(this)
    this.announce(false)
    super.destroy()
  }

  /** OK: reports, then hides. */
  protected execute(): void {
    if (!this.showing) return
    this.onExecute()
    void this.hide()
  }

  /** Cancel, close box and Escape: reports, then hides. */
  protected cancel(): void {
    if (!this.showing) return
    this.onCancel()
    void this.hide()
  }

  /** The dialog is displayed, still transparent: the moment to fill it. */
  protected onPresent(): void {}

  /** The dialog is fully shown. */
  protected onShown(): void {
    this.resize()
  }

  /** Elements between the title bar and the foot. */
  protected renderBody(): TemplateResult {
    return html`<div class="kvr-ui-dialog-content"></div>`
  }

  protected renderFoot(): TemplateResult | typeof nothing {
    return nothing
  }

  protected part(name: string): HTMLElement {
    return this.domNode.querySelector<HTMLElement>(`:scope .kvr-ui-dialog-${name}`)!
  }

  private renderFrame(): void {
    const close = html`<button
      type="button"
      form=""
      class="kvr-ui-dialog-close"
      aria-label=${nls.core.buttonClose}
      title=${nls.core.buttonClose}
      @pointerdown=${(event: Event) => event.stopPropagation()}
      @click=${() => this.cancel()}
    ></button>`
    render(
      html`<div class="kvr-ui-dialog-title ${this.draggable ? 'kvr-ui-dialog-movable' : ''}">
          <span id="${this.id}_title">${this.titleText}</span>${this.isClosable ? close : nothing}
        </div>
        ${this.renderBody()} ${this.renderFoot()}`,
      this.domNode,
    )
  }

  private position(place?: DialogPosition): void {
    const { width, height } = this.domNode.getBoundingClientRect()
    const { origin, ...area } = roomOf(this.domNode)
    const { l, t, w, h } = area
    this.placed = place?.(area, width, height) ?? undefined
    const center = { x: l + Math.floor((w - width) / 2), y: t + Math.floor((h - height) / 2) }
    this.showAt(this.placed ?? center, origin)
  }

  private moveTo({ x, y }: Point): void {
    const { width, height } = this.domNode.getBoundingClientRect()
    const { l, t, w, h, origin } = roomOf(this.domNode)
    this.placed = {
      x: clamp(Math.floor(x), l, l + w - width),
      y: clamp(Math.floor(y), t, t + h - height),
    }
    this.showAt(this.placed, origin)
  }

  /** On whole pixels, where borders stay sharp. */
  private showAt({ x, y }: Point, origin: Point): void {
    this.domNode.style.left = `${Math.round(x - origin.x)}px`
    this.domNode.style.top = `${Math.round(y - origin.y)}px`
  }

  private announce(modal: boolean): void {
    if (modal === this.announced) return
    this.announced = modal
    publish(modal ? Topic.modalDialogBegin : Topic.modalDialogEnd)
  }

  /** False when another fade took over. */
  private async fadeTo(opacity: 0 | 1): Promise<boolean> {
    const fade = this.domNode.animate({ opacity: [1 - opacity, opacity] }, this.duration)
    this.fade = fade
    try {
      await fade.finished
    } catch {
      return false
    }
    this.fade = undefined
    return true
  }

  private onKey(event: KeyboardEvent): void {
    if (event.key === 'Tab') cycleFocus(this.domNode, event)
    // It left its field alone when it opened, or the screen's keyboard would have come. A real one types there.
    const isTyped = event.key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey
    if (isTyped && this.modal && event.target === this.domNode && isTouchMode()) this.focus()
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    if (this.isClosable) this.cancel()
  }

  private onDrag(press: PointerEvent): void {
    if (press.button !== 0) return
    const { x, y } = this.domNode.getBoundingClientRect()
    followPointer(press, ({ clientX, clientY }) =>
      this.moveTo({ x: x + clientX - press.clientX, y: y + clientY - press.clientY }),
    )
  }
}
