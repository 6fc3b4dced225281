import { kavri } from '../../../kavri'
import { DrawStatus } from '../../../tenum'
import { Compatibility } from '../../../utility/Compatibility'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { getSnapPixels } from '../../../utility/Utility'
import { getTopLevelShape } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { snapTo } from '../../snapping'
import type { DrawEvent, DrawResult } from '../../types'
import { PathElement } from './path'
import { arcTo, lineTo, type PathItems, vertexAt } from './vertices'

/** Device pixels. While a press is held, a vertex is set whenever the pointer is farther than this. */
const FREEHAND_STEP = 50
/** Inches. Shorter arcs are drawn as lines. */
const SHORTEST_ARC = 10
const RIGHT_BUTTON = 2

/**
 * Drawing a path vertex by vertex. Its last vertex follows the pointer until a press fixes it. With one
 * of the flags the path is a single segment, drawn by one drag.
 */
export abstract class DrawnPath extends PathElement {
  declare drawAsLine?: boolean
  declare drawAsArc?: boolean

  private isOneSegmentDrawing(): boolean {
    return !!(this.drawAsLine || this.drawAsArc)
  }

  override drawOnMouseMove(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    if (this.isOneSegmentDrawing()) return super.drawOnMouseMove(ptStart, event)
    const point = event.kavriUserPt
    this.changeItems((items) => {
      if (items.length === 1) items.push(lineTo(point))
      else this.drawLastVertexTo(items, point, event)
    })
    return DrawStatus.CONTINUE
  }
  private drawLastVertexTo(items: PathItems, point: GeomPoint, event: DrawEvent): void {
    const before = vertexAt(items, items.length - 2)
    if (!before) return
    const snapped = snapTo(point, before)
    const target = snapped.isEqual(before) ? point : snapped
    items[items.length - 1] = lineTo(target)
    const far = FREEHAND_STEP * kavri.diagramManager.getUserUnitsPerPixel()
    if (isPressed(event) && target.distance(before) > far && this.canDrawFreehand())
      items.push(lineTo(target))
  }
  private canDrawFreehand(): boolean {
    return agentOf(getTopLevelShape(this.node) ?? this.node).canDrawContinuous()
  }

  override drawOnMouseDown(event: DrawEvent): DrawResult {
    if (this.isOneSegmentDrawing()) return super.drawOnMouseDown(event)
    const items = this.getItems()
    const point = event.kavriUserPt
    const ends = event.button === RIGHT_BUTTON || isNearOnScreen(point, vertexAt(items, items.length - 2))
    if (items.length > 2 && ends) return this.complete()
    this.setItems([...items, lineTo(point)])
    return DrawStatus.CONTINUE
  }
  /** A last vertex that stands on the one before is dropped; a tap draws nothing. */
  private complete(): DrawResult {
    const items = this.getItems()
    const [before, last] = [vertexAt(items, items.length - 2), vertexAt(items, items.length - 1)]
    if (isNearOnScreen(last, before)) items.pop()
    if (items.length < 2) return DrawStatus.CANCEL
    this.setItems(items)
    this.completePath()
    return DrawStatus.COMPLETE
  }

  override drawOnMouseUp(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    if (this.isOneSegmentDrawing()) {
      const result = super.drawOnMouseUp(ptStart, event)
      if (result === DrawStatus.COMPLETE) {
        this.drawAsLine = undefined
        this.drawAsArc = undefined
      }
      return result
    }
    const isTouch = event.pointerType === 'touch' || event.type === 'touchend'
    return isTouch ? this.complete() : DrawStatus.CONTINUE
  }

  /** Runs when free drawing ends. */
  protected completePath(): void {}

  /** Takes back the vertex that was set last; without one, the whole drawing. */
  override drawDelete(): DrawResult {
    const items = this.getItems()
    if (items.length <= 2) return DrawStatus.CANCEL
    items.pop()
    items.push(lineTo(vertexAt([items.pop()!], 0)!))
    this.setItems(items)
    return DrawStatus.CONTINUE
  }

  override newShapeDrawTo(ptStart: GeomPoint, pt: GeomPoint): void {
    if (!this.isOneSegmentDrawing()) return
    const position = this.getPosition()
    const anchor = this.getPointStart() ?? ptStart
    const target = snapTo(pt, anchor)
    if (target.isEqual(anchor)) return
    const r = ptStart.distance(target)
    const straight = this.drawAsLine || r <= SHORTEST_ARC
    const segment = straight ? lineTo(target) : arcTo(target, { r, largeArcFlag: false, sweepFlag: false })
    this.setItems([...this.getItems().slice(0, 1), segment])
    if (!this.checkConstraints()) this.setPosition(position)
  }
}

function isPressed(event: DrawEvent): boolean {
  return Compatibility.isLeftButtonDown({ buttons: event.buttons ?? 0 })
}

export function isNearOnScreen(a: GeomPoint | undefined, b: GeomPoint | undefined): boolean {
  if (!a || !b) return false
  const { diagramManager } = kavri
  return diagramManager.userPtToDevicePt(a).distance(diagramManager.userPtToDevicePt(b)) < getSnapPixels()
}
