import { kavri } from '../kavri'
import type { _PosnBase } from '../position/_PosnBase'
import { agentOf } from '../shape/agents'
import { Topic } from '../tenum'
import { publish } from '../topic'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { GeomSize } from '../utility/GeomSize'
import { LiftedPicture } from './LiftedPicture'
import { isLargeDrawing } from './largeDrawing'

/** Shapes that follow the pointer, with their positions from before the drag. */
export class DraggedShapes {
  hasMoved = false
  private offset = new GeomSize(0, 0)
  /** How far the shapes themselves have come; in a large drawing only their picture follows the pointer. */
  private placed = new GeomSize(0, 0)
  private picture?: LiftedPicture | null

  constructor(
    private readonly start: GeomPoint,
    private readonly positions: ReadonlyMap<string, _PosnBase | undefined>,
    /** Around all of them, before the drag. */
    readonly box: GeomRect,
  ) {}

  private getShapes(): SVGElement[] {
    return [...this.positions.keys()]
      .map((idShape) => kavri.diagramManager.findById(idShape))
      .filter((shape) => shape !== null)
  }

  offsetTo(point: GeomPoint): GeomSize {
    return point.subtract(this.start)
  }

  /** All stop together at the edge of the canvas; a single shape may know better, and answer nothing to stay. */
  allowedOffsetTo(point: GeomPoint): GeomSize | undefined {
    const [shape, ...others] = this.getShapes()
    const offset = this.offsetTo(point)
    if (!shape || this.box.IsRectEmpty()) return offset
    if (!others.length) return agentOf(shape).getCanvasConstrainedOffset(offset, this.box)
    offset.constrainToCanvas(this.box)
    return offset
  }

  moveTo(offset: GeomSize): void {
    this.offset = offset
    if (!this.hasMoved) this.picture = this.lift()
    this.hasMoved = true
    if (this.picture) this.picture.moveBy(offset)
    else this.place(false)
  }

  private lift(): LiftedPicture | null {
    const shapes = this.getShapes()
    if (!isLargeDrawing() || !shapes.every((shape) => agentOf(shape).isDraggedAsItIs)) return null
    publish(Topic.shapeDragContinuing)
    return new LiftedPicture(shapes)
  }

  /** Takes the shapes to where they are shown. */
  place(isFinal: boolean): void {
    this.picture?.remove()
    this.picture = null
    const { offset, placed, positions } = this
    const step = new GeomSize(offset.cx - placed.cx, offset.cy - placed.cy)
    const scope = { isAlone: positions.size === 1 }
    for (const shape of this.getShapes()) {
      agentOf(shape).dragShape(step, offset, positions.get(shape.id), isFinal, scope)
    }
    this.placed = offset
    publish(Topic.shapeDragContinuing)
  }
}
