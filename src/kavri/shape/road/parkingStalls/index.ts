/*
 * Models a row of parking stalls as a straight core line and a few metadata values, from which the
 * painted marks are computed anew. The setters change the line or the metadata and then call
 * refreshNonCoreElements, which builds the marks from both. The number of stalls is not stored but
 * follows from the length of the line, so setting a count resizes the line, and turning the stalls
 * resizes it again to keep the count. A position record holds the line and the stall values, which
 * lets a drag start over from its first state at each step.
 */
import { type _PosnBase, PosnParkingStalls } from '../../../position'
import {
  countStalls,
  getSeparatorEnd,
  growthFor,
  rotationToward,
  type Stalls,
  stallMarks,
} from '../../../streets/stalls'
import {
  agentName,
  CSS,
  HandleBehavior,
  kvrMeta,
  type ParkingStallSeparator,
  type ParkingStallType,
  parkingStallSeparator,
  parkingStallType,
  role,
  svgAttr,
} from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import { GeomPoint, type PointLike } from '../../../utility/GeomPoint'
import { parseBoolean } from '../../../utility/Utility'
import { normalizeAngleDeg } from '../../../utility/UtilityMath'
import { agentOf, registerShape } from '../../agents'
import type { PolyArc } from '../../basic/polyArc'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinStrokeOnly } from '../../mixins/_MixinStrokeOnly'
import { rotationHandleDef } from '../../mixins/rotationHandle'
import { reconcileParts } from '../../parts'
import { _ShapeBase } from '../../ShapeBase'
import type { DragOptions } from '../../types'

const Base = compose(_ShapeBase, _MixinCore, _MixinLifeCycle, _MixinLineStyle, _MixinStrokeOnly)

const NEW = {
  [kvrMeta.parkingStallSeparator]: parkingStallSeparator.line,
  [kvrMeta.parkingStallWidth]: 102,
  [kvrMeta.parkingStallLength]: 216,
  [kvrMeta.parkingStallRotation]: 0,
  [kvrMeta.parkingStallType]: parkingStallType.standard,
  [kvrMeta.parkingStallShowBaseline]: true,
}

/** A row of stalls along a straight baseline. Everything painted follows from it and a few numbers. */
export class ParkingStalls extends Base {
  override version = 1
  override propertyUI = 'ParkingStallPropertyUI'

  override initStart(): boolean {
    // The core has to be set up first, because path looks up the agent of the core. A core whose
    // agent can't set a start point is refused.
    return this.initCoreMixin() && typeof this.path.setPointStart === 'function'
  }
  override initNew(): boolean {
    this.store(NEW)
    return true
  }
  override initExisting(): boolean {
    // A row stored without this entry shows its baseline; a stored false is left alone.
    if (this.getMetadata(kvrMeta.parkingStallShowBaseline) === undefined)
      this.setMetadata(kvrMeta.parkingStallShowBaseline, true)
    return true
  }

  private get path(): PolyArc {
    return agentOf(this.core)
  }
  private getBaseline(): GeomLine {
    // Without a stop the baseline has no length, and without a start it lies at the origin, so
    // callers get a line even while the row is still being drawn.
    const start = this.getPointStart() ?? new GeomPoint(0, 0)
    return new GeomLine(start, this.getPointStop() ?? start)
  }
  private getStalls(): Stalls {
    return {
      width: this.getStallWidth(),
      length: this.getStallLength(),
      rotation: this.getStallRotation(),
      separator: this.getStallSeparator(),
      showBaseline: this.getShowBaseline(),
    }
  }
  /** In one write. */
  private store(metadata: Readonly<Record<string, unknown>>): void {
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(metadata)) this.setMetadata(key, value)
    this.endMetaDataTransaction()
  }
  private change(metadata: Readonly<Record<string, unknown>>): void {
    // Storing alone does not redraw, which is why swapWidthLength can be used in the middle of
    // setStallType.
    this.store(metadata)
    this.refreshNonCoreElements()
  }

  getLength(): number {
    return this.getBaseline().getLength()
  }
  getPointStart(): GeomPoint | null {
    return this.path.getPointStart()
  }
  getPointStop(): GeomPoint | null {
    return this.path.getPointStop()
  }
  setPointStart(point: PointLike): void {
    // A point equal to the other end is not taken, as the baseline would lose its length and
    // direction. The marks are redrawn either way.
    if (!this.getPointStop()?.isEqual(point)) this.path.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    if (!this.getPointStart()?.isEqual(point)) this.path.setPointStop(point)
    this.refreshNonCoreElements()
  }

  getStallWidth(): number {
    return this.getMetadata<number>(kvrMeta.parkingStallWidth) ?? 0
  }
  setStallWidth(width: number): void {
    this.change({ [kvrMeta.parkingStallWidth]: width })
  }
  getStallLength(): number {
    return this.getMetadata<number>(kvrMeta.parkingStallLength) ?? 0
  }
  setStallLength(length: number): void {
    this.change({ [kvrMeta.parkingStallLength]: length })
  }
  getStallSeparator(): ParkingStallSeparator {
    return (
      this.getMetadata<ParkingStallSeparator>(kvrMeta.parkingStallSeparator) ?? parkingStallSeparator.line
    )
  }
  getShowBaseline(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.parkingStallShowBaseline))
  }
  setShowBaseline(show: unknown): void {
    this.change({ [kvrMeta.parkingStallShowBaseline]: parseBoolean(show) })
  }

  getStallType(): ParkingStallType {
    return this.getMetadata<ParkingStallType>(kvrMeta.parkingStallType) ?? parkingStallType.standard
  }
  /** Parallel stalls lie along the baseline, the others across it. */
  setStallType(type: ParkingStallType): void {
    // Swapping opens a transaction of its own inside this one, so the begin and end calls nest.
    this.beginMetaDataTransaction()
    const isParallel = type === parkingStallType.parallel1 || type === parkingStallType.parallel2
    // Negative when the stall is longer than it is wide. A stall of 102 by 216 gives -1, so
    // parallel1 swaps it to 216 by 102; going on to parallel2 finds 1 and leaves it. A square
    // stall gives 0 and is not swapped.
    const lies = Math.sign(this.getStallWidth() - this.getStallLength())
    if (isParallel ? lies < 0 : type === parkingStallType.standard && lies > 0) this.swapWidthLength()
    // A type that is not among the known ones is stored below, but the separator stays as it was.
    if (Object.hasOwn(parkingStallType, type)) {
      const { line, tee } = parkingStallSeparator
      this.setMetadata(kvrMeta.parkingStallSeparator, type === parkingStallType.parallel2 ? tee : line)
    }
    this.setMetadata(kvrMeta.parkingStallType, type)
    this.endMetaDataTransaction()
    this.refreshNonCoreElements()
  }
  swapWidthLength(): void {
    const [width, length] = [this.getStallWidth(), this.getStallLength()]
    this.store({ [kvrMeta.parkingStallWidth]: length, [kvrMeta.parkingStallLength]: width })
  }

  getStallCount(): number {
    return countStalls(this.getLength(), this.getStalls())
  }
  /** The row grows or shrinks at both ends. */
  setStallCount(count: number): void {
    const baseline = this.getBaseline()
    const growth = growthFor(count, baseline.getLength(), this.getStalls())
    // Half of the growth goes to each end, so the middle stays put. For 5 stalls of 102 a baseline
    // of 360 needs 150 more, which is 75 at either end.
    baseline.inflate(growth / 2)
    // The baseline is a computed line and not the core itself, so it has to be written back before
    // the marks are redrawn.
    this.path.setPath([baseline])
    this.refreshNonCoreElements()
  }

  /** The angle between the stalls and the row. */
  getStallAngle(): number {
    // Stalls square to the row have rotation 0 and angle 90; an angle of 30 is stored as rotation
    // 60.
    return normalizeAngleDeg(90 - this.getStallRotation())
  }
  setStallAngle(degrees: number): void {
    this.setStallRotation(90 - degrees)
  }
  getStallRotation(): number {
    return this.getMetadata<number>(kvrMeta.parkingStallRotation) ?? 0
  }
  /** The row keeps its number of stalls, and its length when it is too short for one. */
  setStallRotation(degrees: number): void {
    // An unchanged rotation must not go through setStallCount, so that the baseline keeps its
    // exact length.
    if (degrees === this.getStallRotation()) return
    // Counted before the change, because turned stalls take up more of the baseline. Five stalls
    // of 102 fill 510 when square to it, but 1020 at an angle of 30. Counted afterwards, the row
    // would lose stalls instead of growing.
    const count = this.getStallCount()
    this.change({ [kvrMeta.parkingStallRotation]: degrees })
    if (count) this.setStallCount(count)
  }

  override refreshNonCoreElements(): void {
    super.refreshNonCoreElements()
    const d = stallMarks(this.getBaseline(), this.getStalls())
    if (!d) return
    // Both parts share one outline, so what can be selected follows what is painted. The
    // selectable part is made invisible by its opacity, and has no dashes so that it stays
    // unbroken whatever the line style is.
    reconcileParts(this.node, {
      [role.drawPath]: { tag: 'path', attributes: { d } },
      [role.selectable]: {
        tag: 'path',
        attributes: {
          d,
          class: CSS.selectionLineClass,
          [svgAttr.strokeOpacity]: 0,
          [svgAttr.strokeDashArray]: 'none',
          [svgAttr.strokeLineCap]: 'butt',
        },
      },
    })
  }

  override offset(dx: number, dy: number): void {
    this.path.offset(dx, dy)
    this.refreshNonCoreElements()
  }
  override getPosition(): PosnParkingStalls {
    // The stall type and the visibility of the baseline are not in the record, so setPosition
    // leaves them as they are.
    return new PosnParkingStalls({
      core: this.path.getPosition(),
      stallWidth: this.getStallWidth(),
      stallLength: this.getStallLength(),
      stallSeparator: this.getStallSeparator(),
      stallRotation: this.getStallRotation(),
    })
  }
  override setPosition(record: _PosnBase): void {
    const { core, stallWidth, stallLength, stallSeparator, stallRotation } = record as PosnParkingStalls
    // The line goes first, since change redraws the marks from it.
    this.path.setPosition(core)
    this.change({
      [kvrMeta.parkingStallWidth]: stallWidth,
      [kvrMeta.parkingStallLength]: stallLength,
      [kvrMeta.parkingStallSeparator]: stallSeparator,
      [kvrMeta.parkingStallRotation]: stallRotation,
    })
  }

  getRotationLineAnchorPoint(): GeomPoint {
    return this.getBaseline().getMidPoint()
  }
  getRotationHandlePoint(): GeomPoint {
    const baseline = this.getBaseline()
    // The handle sits at the end of a separator drawn from the middle of the baseline, so it moves
    // with the length and rotation of the stalls.
    return getSeparatorEnd(baseline, baseline.getLength() / 2, this.getStalls())
  }
  override getSelectionMarksShape(): SVGElement | undefined {
    const marks = super.getSelectionMarksShape()
    const turned = `M${this.getRotationLineAnchorPoint()} L${this.getRotationHandlePoint()}`
    // The outline from the base class is replaced by the baseline and a line from its middle to
    // the rotation handle.
    marks?.setAttribute(svgAttr.d, `${this.path.getSvgPathData()} ${turned}`)
    return marks
  }
  /** The baseline can't be bent. */
  override getDragHandleDefs(): DragHandleDef[] {
    // The curve handle is dropped, and the rotation handle comes after those of the ends.
    const ends = this.path.getDragHandleDefs().filter(({ behavior }) => behavior !== HandleBehavior.arcCurve)
    return [...ends, rotationHandleDef(this, this.getRotationHandlePoint())]
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // The offsets count from the start of the drag. Without going back to that state, each step
    // would add its offset to the result of the one before.
    if (start) this.setPosition(start)
    if (handle.behavior !== HandleBehavior.rotate) {
      // The base class gets the record of the core line alone, not that of the whole row.
      super.dragHandle(start && (start as PosnParkingStalls).core, handle, dx, dy, options)
      return
    }
    // The handle's place after the reset, moved by the offset, is where the stalls should point.
    // With stalls 216 long, a move of 8 sideways turns them by about 2 degrees, which snapping
    // brings back to 0.
    const point = this.getRotationHandlePoint()
    point.offset(dx, dy)
    this.setStallRotation(rotationToward(this.getBaseline(), point, !options.suppressHandleSnap))
  }

  override getDimension(): undefined {}
  override setDimension(): void {}
  override canFlip(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
}

registerShape(agentName.parkingStalls, ParkingStalls)
