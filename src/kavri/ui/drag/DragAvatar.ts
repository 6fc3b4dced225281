import { zLevel } from '../config'
import { PictureLayer } from '../PictureLayer'
import type { Point } from '../placing'

/** What follows the pointer during a drag. */
export class DragAvatar {
  readonly node = document.createElement('div')
  /** The place of its top left corner relative to the pointer. */
  offset: Point = { x: 0, y: 0 }
  private readonly layer = new PictureLayer(this.node)

  constructor() {
    this.node.className = 'kvr-ui-avatar'
    this.node.style.zIndex = String(zLevel('dragAvatar'))
    // Also what asks for pointer events by itself lets them through.
    this.node.inert = true
  }

  /** Called once the node is in the page. */
  startup(): void {}

  onMouseMove({ clientX, clientY }: PointerEvent): void {
    this.layer.move(`translate(${clientX + this.offset.x}px, ${clientY + this.offset.y}px)`)
  }

  update(canDrop: boolean): void {
    this.node.classList.toggle('kvr-ui-avatar-can-drop', canDrop)
  }

  /** For a target that shows by itself what a drop would do. */
  hide(): void {
    this.node.classList.add('kvr-ui-avatar-hidden')
  }

  show(): void {
    this.node.classList.remove('kvr-ui-avatar-hidden')
  }

  destroy(): void {
    this.layer.remove()
    this.node.remove()
  }
}
