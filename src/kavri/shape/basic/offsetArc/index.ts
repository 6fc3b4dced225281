import { type _PosnBase, PosnOffsetArc } from '../../../position'
import { agentName, type FlipType, flipType, kvrAttr, role, svgAttr } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { GeomOffsetArc } from '../../../utility/GeomOffsetArc'
import { itemsOf, readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { BoxLike } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { writePath } from '../../../utility/pathData'
import { createSvgElement, removeShapeStrokeAttributes } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { boxOf } from '../../base/box'
import type { DragHandleDef } from '../../DragHandleDef'
import type { ActionButtonDefs, DragOptions } from '../../types'
import { createPolyArcOf } from '../polyArc/create'
import { dragOffsetArc, isOffsetArcHandle } from './dragging'
import { offsetArcHandles } from './handles'
import { OffsetArcParameters } from './parameters'
import '../polyArc'

/**
 * A path that runs beside an axis, crosses it in an S-curve and goes on along the other side. Moves and
 * turns act on the axis; the path follows from it and the parameters.
 */
export class OffsetArc extends OffsetArcParameters {
  /** Holds the parameters to what the axis allows, and draws the path. */
  updatePath(): void {
    const geometry = new GeomOffsetArc(
      this.axisAgent.getGeomSegments(),
      this.getTransitionRadius(),
      this.getTransitionLengthFactor(),
      this.getTransitionPercentFromStart(),
      this.getStopOffset(),
      this.getCurveStartOffset(),
    )
    geometry.calculateOffsetPath()
    this.setParameters(geometry)
    this.setDrawnPath(writePath(itemsOf(geometry.arrOffsetArcSegments)))
  }
  private setDrawnPath(pathData: string): void {
    const path = this.offsetArcPath ?? this.node.appendChild(this.createDrawnPath())
    path.setAttribute(svgAttr.d, pathData)
  }
  private createDrawnPath(): SVGElement {
    const path = this.axisAgent.clone()
    path.setAttribute(kvrAttr.role, role.drawPath)
    return withoutLine(path)
  }

  protected override readPath(): GeomPolyArc {
    return readPolyArc(this.getSvgPathData())
  }
  override getSvgPathData(): string {
    return this.offsetArcPath?.getAttribute(svgAttr.d) ?? ''
  }
  protected override createPart(segments: readonly GeomSegment[], role?: string | null): SVGElement {
    return createPolyArcOf(segments, role)
  }
  /** Replaces the axis. */
  override setPath(segments: readonly GeomSegment[]): void {
    this.axisAgent.setPath(segments)
    this.updatePath()
  }
  protected override changePath(change: (axis: GeomPolyArc) => void): void {
    const axis = this.axisAgent.getGeomPolyArc()
    change(axis)
    this.setPath(axis.arrSegments)
  }
  override getUntransformedBoundingBox(): BoxLike | undefined {
    return boxOf(this.node)
  }

  override offset(dx: number, dy: number): void {
    this.changePath((axis) => axis.offset(dx, dy))
  }
  override rotate(angleDeg: number, ptPivot?: GeomPoint): void {
    this.axisAgent.rotate(angleDeg, ptPivot)
    this.updatePath()
  }
  setPointStart(point: PointLike): void {
    this.axisAgent.setPointStart(point)
    this.updatePath()
  }
  setPointStop(point: PointLike): void {
    this.axisAgent.setPointStop(point)
    this.updatePath()
  }
  /** The path keeps its place; its crossing counts from the other end. */
  override reverse(): void {
    this.setTransitionPercentFromStart(1 - this.getTransitionPercentFromStart())
    super.reverse()
  }
  /** What was to the right of the axis comes to its left. */
  override flipHorizontal(x: number): void {
    this.setStopOffset(-this.getStopOffset())
    super.flipHorizontal(x)
  }
  override flipVertical(y: number): void {
    this.setStopOffset(-this.getStopOffset())
    super.flipVertical(y)
  }
  override flip(kind: FlipType): void {
    const { x, y } = this.axisAgent.getCenter()
    if (kind === flipType.horizontal) this.flipHorizontal(x)
    else this.flipVertical(y)
  }
  /** The shift keeps its size. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const copy = this.clone()
    const agent = agentOf<OffsetArc>(copy)
    if (Matrix.from(matrix).determinant < 0) agent.setStopOffset(-this.getStopOffset())
    agent.setPath(this.axisAgent.getGeomSegments().map((segment) => segment.cloneTransformed(matrix)))
    return copy
  }

  override getPosition(): PosnOffsetArc {
    return new PosnOffsetArc({
      pathData: this.axisAgent.getSvgPathData(),
      offsetArcPath: this.getSvgPathData(),
      ...this.getParameters(),
    })
  }
  override setPosition(record: _PosnBase): void {
    const position = record as PosnOffsetArc
    this.axisAgent.setPosition(position)
    this.setDrawnPath(position.offsetArcPath)
    this.setParameters(position)
  }

  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    const path = createSvgElement('path', null, agentName.polyArc)
    path.setAttribute(svgAttr.d, this.getSvgPathData())
    marks.append(path, withoutLine(this.axisAgent.getSelectionMarksShape()))
    return marks
  }
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    const [start, stop] = [this.getPointStart(), this.getPointStop()]
    if (!start || !stop) return undefined
    const offset = Math.abs(this.getStopOffset())
    const middle = this.axisAgent.getLength() / 2
    const beside = (normal: number) => this.axisAgent.getAlignmentAtLength(middle, normal)!.ptAlign
    return { [stop.x < start.x ? 'tr' : 'tl']: start, br: stop, mt: beside(offset), mb: beside(-offset) }
  }

  /** Those of the axis, and those that shift the path. */
  override getDragHandleDefs(): DragHandleDef[] {
    return [...this.axisAgent.getDragHandleDefs(), ...offsetArcHandles(this)]
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    if (start) this.setPosition(start)
    if (isOffsetArcHandle(handle)) dragOffsetArc(this, handle, dx, dy)
    else this.axisAgent.dragHandle(undefined, handle, dx, dy, options)
    this.updatePath()
  }
}

/** Such parts take the line of what they stand in. */
function withoutLine(path: SVGElement): SVGElement {
  path.removeAttribute('class')
  removeShapeStrokeAttributes(path)
  return path
}

registerShape(agentName.offsetArc, OffsetArc)
