import { render } from 'lit-html'
import type { Content } from './dialog'
import { putInPage, roomOf } from './page'
import { Widget, type WidgetOptions } from './Widget'

export type MessageLevel = 'message' | 'warning' | 'error' | 'fatal'

const SLIDE_MS = 500
const FADE_MS = 1000

/** A message that slides in at the top of the page and stays until it is clicked. */
export class Toaster extends Widget {
  private readonly clip = document.createElement('div')
  private readonly box = document.createElement('div')
  private readonly message = document.createElement('div')
  private leaving = false

  constructor(options: WidgetOptions = {}) {
    super(options)
    this.clip.className = 'kvr-ui-toaster-clip'
    this.message.className = 'kvr-ui-toaster-content'
    this.clip.append(this.box)
    this.box.append(this.message)
    this.domNode.append(this.clip)
    this.visible = false
    putInPage(this.domNode)
    this.listen(this.box, 'click', () => void this.hide())
    this.listen(window, 'scroll resize', () => this.place())
  }

  setContent(content: Content, level: MessageLevel = 'message'): void {
    this.box.className = `kvr-ui-toaster kvr-ui-toaster-${level}`
    this.box.setAttribute('role', level === 'message' ? 'status' : 'alert')
    if (content instanceof Node) this.message.replaceChildren(content)
    else render(content, this.message)
  }

  show(): void {
    putInPage(this.domNode)
    this.visible = true
    this.place()
    const above = -this.box.offsetHeight - 10
    this.box.animate(
      { transform: [`translateY(${above}px)`, 'none'] },
      { duration: SLIDE_MS, easing: 'ease-out' },
    )
  }

  async hide(): Promise<void> {
    if (this.leaving || !this.visible) return
    this.leaving = true
    await this.box.animate({ opacity: [1, 0] }, FADE_MS).finished
    this.visible = this.leaving = false
  }

  /** The clip is as large as the message, which slides in behind its edge. */
  protected place(): void {
    if (!this.visible) return
    const { offsetWidth: width, offsetHeight: height } = this.box
    const { top, right } = this.corner(width)
    const { origin } = roomOf(this.domNode)
    const left = document.documentElement.clientWidth - right - width
    Object.assign(this.clip.style, {
      width: `${width}px`,
      height: `${height}px`,
      top: `${top - origin.y}px`,
      left: `${left - origin.x}px`,
    })
  }

  /** The message's top right corner, from the edges of the window. */
  protected corner(_width: number): { top: number; right: number } {
    return { top: 0, right: 0 }
  }
}
