import { zLevel } from '../config'
import { PictureLayer } from '../PictureLayer'
import { roomOf } from '../page'
import type { Point } from '../placing'

/** What follows the pointer during a drag. */
export class DragAvatar {
  readonly node = document.createElement('div')
  /** The place of its top left corner relative to the pointer. */
  offset: Point = { x: 0, y: 0 }
  private readonly layer = new PictureLayer(this.node)
  private origin: Point = { x: 0, y: 0 }

  constructor() {
    this.node.className = 'kvr-ui-avatar'
    this.node.style.zIndex = String(zLevel('dragAvatar'))
    // Also what asks for pointer events by itself lets them through.
    this.node.inert = true
  }

  /** Called once the node is in the page. */
  startup(): void {
    this.origin = roomOf(this.node).origin
  }

  onMouseMove({ clientX, clientY }: PointerEvent): void {
    const { offset, origin } = this
    this.layer.move(`translate(${clientX + offset.x - origin.x}px, ${clientY + offset.y - origin.y}px)`)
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
