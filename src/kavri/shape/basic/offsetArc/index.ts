import '../polyArc'
import { type _PosnBase, PosnOffsetArc } from '../../../position'
import { agentName, type FlipType, flipType, kvrAttr, Limits, role, svgAttr } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { GeomOffsetArc } from '../../../utility/GeomOffsetArc'
import { itemsOf, readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { BoxLike } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { writePath } from '../../../utility/pathData'
import { parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement, removeShapeStrokeAttributes } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { boxOf } from '../../base/box'
import type { DragHandleDef } from '../../DragHandleDef'
import { PathCore } from '../../pathCore'
import type { ActionButtonDefs, DragOptions } from '../../types'
import { scaleAcross } from '../axial/seenPath'
import type { PolyArc } from '../polyArc'
import { createPolyArcOf } from '../polyArc/create'
import { dragOffsetArc, isOffsetArcHandle } from './dragging'
import { offsetArcHandles } from './handles'

const STANDARD_STOP_OFFSET = 90
const STANDARD_RADIUS = 50

interface Parameters {
  stopOffset: number
  transitionLengthFactor: number
  transitionPercentFromStart: number
  transitionRadius: number
  curveStartOffset: number
  transitionMidPoint?: GeomPoint | null
}

/**
 * A path that runs beside an axis, crosses it in an S-curve and goes on along the other side. Moves and
 * turns act on the axis; the path follows from it and the parameters.
 */
export class OffsetArc extends PathCore {
  // ── The stored parameters of an offset arc. After a change, `updatePath` draws the path anew.

  /** The line or arc that the path runs beside. */
  get axis(): SVGPathElement {
    return this.getComponent<SVGPathElement>(role.axis)!
  }
  get axisAgent(): PolyArc {
    return agentOf<PolyArc>(this.axis)
  }
  get offsetArcPath(): SVGPathElement | undefined {
    return this.getComponent<SVGPathElement>(role.drawPath)
  }

  private getNumber(key: string): number | undefined {
    const value = Number(this.getMetadata(key) ?? Number.NaN)
    return Number.isNaN(value) ? undefined : value
  }

  /** Half the shift to the side, in inches: the path ends that far to the left of its axis. */
  getStopOffset(): number {
    return this.getNumber('stopOffset') ?? STANDARD_STOP_OFFSET
  }
  setStopOffset(inches: number): void {
    this.setMetadata('stopOffset', inches)
  }
  /** Divides the largest shift that the axis allows. */
  getTransitionLengthFactor(): number {
    return this.getNumber('transitionLengthFactor') ?? Limits.defaultOffsetArcTransitionLengthFactor
  }
  setTransitionLengthFactor(factor: number): void {
    this.setMetadata('transitionLengthFactor', factor)
  }
  /** Where the path crosses its axis, as a fraction of the axis. */
  getTransitionPercentFromStart(): number {
    return this.getNumber('transitionPercentFromStart') ?? Limits.defaultOffsetArcTransitionPercentFromStart
  }
  setTransitionPercentFromStart(fraction: number): void {
    this.setMetadata('transitionPercentFromStart', fraction)
  }
  getTransitionRadius(): number {
    return this.getNumber('transitionRadius') ?? STANDARD_RADIUS
  }
  setTransitionRadius(inches: number): void {
    this.setMetadata('transitionRadius', inches)
  }
  /** Half the length of the curves, as a fraction of the axis. Older drawings tell it only by their path. */
  getCurveStartOffset(): number {
    return (
      this.getNumber('curveStartOffset') ??
      (this.measureCurveStartOffset() || Limits.defaultOffsetArcCurveStartOffset)
    )
  }
  private measureCurveStartOffset(): number | undefined {
    const curve = this.readPath().arrSegments[1]
    const start = curve && this.axisAgent.getOffsetsToPoint(curve.ptStart)
    return start && this.getTransitionPercentFromStart() - start.fromStartPercent
  }
  setCurveStartOffset(fraction: number): void {
    this.setMetadata('curveStartOffset', fraction)
  }
  getTransitionMidPoint(): GeomPoint | undefined {
    return parseToGeomPoint(this.getMetadata('transitionMidPoint'))
  }
  setTransitionMidPoint(point: GeomPoint | null | undefined): void {
    this.setMetadata('transitionMidPoint', point?.toString())
  }

  protected getParameters() {
    return {
      stopOffset: this.getStopOffset(),
      transitionLengthFactor: this.getTransitionLengthFactor(),
      transitionPercentFromStart: this.getTransitionPercentFromStart(),
      transitionRadius: this.getTransitionRadius(),
      curveStartOffset: this.getCurveStartOffset(),
      transitionMidPoint: this.getTransitionMidPoint(),
    }
  }
  protected setParameters(parameters: Readonly<Parameters>): void {
    this.beginMetaDataTransaction()
    this.setStopOffset(parameters.stopOffset)
    this.setTransitionLengthFactor(parameters.transitionLengthFactor)
    this.setTransitionPercentFromStart(parameters.transitionPercentFromStart)
    this.setTransitionRadius(parameters.transitionRadius)
    this.setCurveStartOffset(parameters.curveStartOffset)
    this.setTransitionMidPoint(parameters.transitionMidPoint)
    this.endMetaDataTransaction()
  }

  // ── What the editor asks of it.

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
  /** The shift is scaled across the axis, and with it the largest one where the axis would no longer allow it. */
  override cloneTransformed(matrix: AffineMatrix): SVGElement {
    const axis = this.axisAgent.getGeomPolyArc()
    const across = scaleAcross(axis, matrix)
    const along = Math.abs(Matrix.from(matrix).determinant) / across
    const side = Matrix.from(matrix).determinant < 0 ? -1 : 1
    const copy = this.clone()
    const agent = agentOf<OffsetArc>(copy)
    agent.setStopOffset(side * across * this.getStopOffset())
    if (along < across) agent.setTransitionLengthFactor((this.getTransitionLengthFactor() * along) / across)
    agent.setPath(axis.arrSegments.map((segment) => segment.cloneTransformed(matrix)))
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
