import { kavri } from '../kavri'
import type { ClickTarget } from '../shape/types'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { GeomSize } from '../utility/GeomSize'
import { _ObserverBase, type UserEvent } from './_ObserverBase'
import type { EdgeScroller } from './EdgeScroller'

/** A mode that acts while the button is held. Its end is told at once, wherever the button is released. */
export abstract class _DragBase extends _ObserverBase {
  protected abstract readonly scroller: EdgeScroller

  override deactivate(): void {
    this.scroller.stop()
    super.deactivate()
  }
}

/** How far something has been dragged. */
export class DragPath {
  private readonly start: GeomPoint
  private last: GeomPoint
  hasMoved = false

  constructor(
    { ptClick }: ClickTarget,
    /** Around all that moves, before the drag. */
    readonly box: GeomRect,
  ) {
    this.start = ptClick.clone()
    this.last = ptClick.clone()
  }

  offsetTo(point: GeomPoint): GeomSize {
    return point.subtract(this.start)
  }

  /** Takes the offset since the press, and answers the step since the last call. */
  advance({ cx, cy }: GeomSize): GeomSize {
    const next = this.start.clone()
    next.offset(cx, cy)
    const step = next.subtract(this.last)
    this.last = next
    this.hasMoved = true
    return step
  }
}

/** Several shapes stop at the edge of the canvas together. */
export function constrainToCanvas(offset: GeomSize, box: GeomRect): GeomSize {
  const allowed = new GeomSize(offset)
  if (!box.IsRectEmpty()) allowed.constrainToCanvas(box)
  return allowed
}

/** Where the event lies, also when it happened beside the drawing. */
export function userPointOf(event: UserEvent): GeomPoint {
  return event.kavriUserPt ?? kavri.diagramManager.clientPtToUserPt({ x: event.clientX, y: event.clientY })
}
