/*
 * Keeps a line between two ends that are set in different ways: a refresh of the placement works
 * the start out from a pin in the metadata and the box transform, while a drag of the handle moves
 * the stop. Both ends, like the terminator settings, live in the axial core, so nothing is stored
 * twice.
 */
import { agentName, kvrMeta, type TerminatorStyle } from '../../../tenum'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import type { Matrix } from '../../../utility/Matrix'
import { parseToGeomPoint } from '../../../utility/Utility'
import { agentOf, registerShape } from '../../agents'
import { Axial } from '../../basic/axial'
import type { DragHandleDef } from '../../DragHandleDef'
import { movedBy } from '../../movedBy'
import type { DragOptions } from '../../types'
import { KeyedPart } from './keyed'

/** A line from a pin on the body of a symbol to an end that stays where the user puts it, as a signal's arm. */
export class Projection extends KeyedPart {
  override version = 1

  private get line(): Axial {
    return agentOf(this.core, Axial)
  }
  /**
   * The inherited step has to come first, as it sets up the core whose agent is tested here. A
   * core that isn't axial answers false, and `line` counts on that check.
   */
  override initStart(): boolean {
    return super.initStart() && this.coreAgent instanceof Axial
  }

  getProjectionPinPt(): GeomPoint {
    return this.line.getPointStart() ?? new GeomPoint(0, 0)
  }
  getProjectionHandlePt(): GeomPoint {
    return this.line.getPointStop() ?? new GeomPoint(0, 0)
  }
  /**
   * A point equal to the pin is ignored, since the line would lose its length and direction.
   */
  setProjectionHandlePt(point: PointLike): void {
    if (this.getProjectionPinPt().isNotEqual(point)) this.line.setPointStop(point)
  }
  /** `box` is the transform of the controlling box. */
  refreshPlacement(box: Matrix): void {
    // With the pin at (0, 5) and a box moved by (10, 0), the start goes to (10, 5). Without a pin,
    // or if the start would fall on the handle, the line stays as it is.
    const pin = parseToGeomPoint(this.getMetadata(kvrMeta.ptPin))
    if (pin && this.getProjectionHandlePt().isNotEqual(box.apply(pin)))
      this.line.setPointStart(box.apply(pin))
    else this.line.refreshNonCoreElements()
  }
  override offset(dx: number, dy: number): void {
    this.line.offset(dx, dy)
  }

  getTerminatorStyle(): TerminatorStyle | undefined {
    return this.line.getTerminatorStyle()
  }
  setTerminatorStyle(style: TerminatorStyle): void {
    this.line.setMetadata(kvrMeta.terminatorStyle, style)
  }
  getTerminatorWidth(): number | undefined {
    return this.line.getTerminatorWidth()
  }
  setTerminatorWidth(width: number): void {
    this.line.setMetadata(kvrMeta.terminatorWidth, width)
  }

  dragHandleDefsAdd(handles: DragHandleDef[]): void {
    handles.push(...this.keyedHandleDef(this.line.getPointStop(), 0))
  }
  followHandle(dx: number, dy: number, options: DragOptions): void {
    const end = movedBy(this.getProjectionHandlePt(), dx, dy)
    // Snapping changes `end` in place, so it must come before the end is stored.
    if (!options.suppressHandleSnap) end.SnapPoint(this.getProjectionPinPt())
    this.setProjectionHandlePt(end)
  }
}

registerShape(agentName.projectingNode, Projection)
