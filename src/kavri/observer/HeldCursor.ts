import { putInPage, zLevel } from '../ui'

/**
 * The pointer's picture over the whole page while the button is held. One of the drawing would be inherited
 * by every shape, which stops a large drawing for a moment.
 */
export class HeldCursor {
  readonly pane = document.createElement('div')

  show(cursor: string): void {
    this.pane.style.cssText = `position: fixed; inset: 0; z-index: ${zLevel('overlay')}; cursor: ${cursor}`
    putInPage(this.pane)
  }

  remove(): void {
    this.pane.remove()
  }
}
