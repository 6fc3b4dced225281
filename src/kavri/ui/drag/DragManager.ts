import { isTouchMode, zLevel } from '../config'
import type { Point } from '../placing'
import { DropTarget } from './DropTarget'
import { Signal } from './Signal'

/** Who started a drag; targets get it together with the dragged nodes. */
export interface DragSource {
  /** What a dragged node stands for; its types decide which targets take it. */
  getItem(node: Element): DragItem | undefined
}

export interface DragItem {
  data?: unknown
  type: string[]
}

/** What follows the pointer. */
export interface DragAvatar {
  readonly node: HTMLElement | undefined
  /** The place of its top left corner relative to the pointer. */
  readonly offset: Point
  /** Called once the node is in the page and whenever dropping becomes possible or impossible. */
  update(canDrop: boolean): void
  destroy(): void
}

export interface DragState {
  readonly source: DragSource
  readonly nodes: Element[]
  readonly types: string[]
  readonly copy: boolean
}

/**
 * Drags of library items, one at a time. The browser says which element a pointer event hit, so
 * that no move asks the page for it; the innermost target around it that takes the item is "over".
 */
class DragManager {
  /** A drag has begun. */
  readonly started = new Signal<[DragState]>()
  /** An item is about to be dropped on a target. */
  readonly dropping = new Signal<[event: PointerEvent, drag: DragState, target: DropTarget]>()
  /** The drag was given up, or ended where nothing takes the item. */
  readonly cancelled = new Signal<[DragState]>()
  makeAvatar: (drag: DragState) => DragAvatar = (drag) => new PlainAvatar(drag)
  /** Moves the point of a drop away from the pointer, where a finger would hide it. */
  dropPointAdjustment: Point | undefined
  avatar: DragAvatar | undefined
  private drag: DragState | undefined
  private over: DropTarget | undefined
  private lifetime = new AbortController()

  get dragging(): DragState | undefined {
    return this.drag
  }

  /** Starts a drag. The pointer is expected to be down. */
  start(source: DragSource, nodes: Element[], copy: boolean, event?: PointerEvent): void {
    this.cancel()
    const types = nodes.flatMap((node) => source.getItem(node)?.type ?? [])
    const drag: DragState = { source, nodes, types, copy }
    this.drag = drag
    this.lifetime = new AbortController()
    const options = { capture: true, signal: this.lifetime.signal }
    document.addEventListener('pointermove', (move) => this.onMove(move), options)
    document.addEventListener('pointerup', (up) => this.onUp(up), options)
    document.addEventListener('pointercancel', () => this.cancel(), options)
    document.addEventListener('keydown', (key) => this.onKey(key), options)
    document.body.classList.toggle('kvr-ui-drag-copy', copy)
    document.body.classList.add('kvr-ui-dragging')
    this.started.fire(drag)
    if (this.drag !== drag) return
    this.avatar = this.makeAvatar(drag)
    if (this.avatar.node) document.body.append(this.avatar.node)
    this.avatar.update(false)
    if (event) this.onMove(event)
  }

  cancel(): void {
    const drag = this.drag
    if (!drag) return
    this.enter(undefined)
    this.end()
    this.cancelled.fire(drag)
  }

  private onMove(event: PointerEvent): void {
    const { avatar } = this
    if (avatar?.node) {
      const x = event.clientX + avatar.offset.x
      const y = event.clientY + avatar.offset.y
      avatar.node.style.transform = `translate(${x}px, ${y}px)`
    }
    this.enter(DropTarget.at(event.target, this.drag!))
    this.over?.onMouseMove(event)
  }

  private enter(target: DropTarget | undefined): void {
    if (target === this.over) return
    const left = this.over
    this.over = target
    left?.onDraggingOut()
    target?.onDraggingOver()
    this.avatar?.update(target !== undefined)
  }

  private onUp(event: PointerEvent): void {
    const { drag, over } = this
    if (!drag || !over) {
      this.cancel()
      return
    }
    event.stopPropagation()
    this.dropping.fire(event, drag, over)
    this.over = undefined
    this.end()
    over.onDrop(drag.source, drag.nodes, drag.copy)
  }

  private onKey(event: KeyboardEvent): void {
    if (event.key !== 'Escape') return
    event.preventDefault()
    event.stopPropagation()
    this.cancel()
  }

  private end(): void {
    this.lifetime.abort()
    this.drag = undefined
    this.avatar?.destroy()
    this.avatar?.node?.remove()
    this.avatar = undefined
    document.body.classList.remove('kvr-ui-drag-copy', 'kvr-ui-dragging')
  }
}

/** A faint copy of the dragged node. */
class PlainAvatar implements DragAvatar {
  readonly offset: Point = isTouchMode() ? { x: -24, y: -64 } : { x: 8, y: 8 }
  readonly node = document.createElement('div')

  constructor({ nodes: [first] }: DragState) {
    this.node.className = 'kvr-ui-avatar'
    this.node.style.zIndex = String(zLevel('dragAvatar'))
    const copy = first?.cloneNode(true)
    if (copy instanceof Element) {
      copy.removeAttribute('id')
      this.node.append(copy)
    }
  }

  update(canDrop: boolean): void {
    this.node.classList.toggle('kvr-ui-avatar-can-drop', canDrop)
  }

  destroy(): void {}
}

export const dragManager = new DragManager()
