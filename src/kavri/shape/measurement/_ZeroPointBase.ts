/*
 * Keeps a measurement's zero point and direction in its metadata and derives the drawing from
 * them. Setters and handle drags write the metadata, then refresh places the core and redraws the
 * other parts. Moving and restoring a record set the core directly instead. Subclasses supply the
 * arm length, the handle points and the two refresh steps, and say what a dragged handle changes.
 */
import { storedNumber } from '../../measuring/lengths'
import { type Frame, pointInFrame } from '../../measuring/markers'
import type { _PosnBase, PosnLine } from '../../position'
import { agentName, HandleBehavior, kvrMeta, layerName, role, svgAttr } from '../../tenum'
import { GeomPoint, type PointLike } from '../../utility/GeomPoint'
import { parseToGeomPoint } from '../../utility/Utility'
import { normalizeAngleDeg, snapToAxis, toDegrees } from '../../utility/UtilityMath'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import type { DragHandleDef } from '../DragHandleDef'
import { writeAttributes } from '../elements'
import { compose } from '../mixin'
import { _MixinCore } from '../mixins/_MixinCore'
import { _MixinLifeCycle } from '../mixins/_MixinLifeCycle'
import { _MixinResolutionDependent } from '../mixins/_MixinResolutionDependent'
import { _MixinStrokeOnly } from '../mixins/_MixinStrokeOnly'
import { movedBy } from '../movedBy'
import { _ShapeBase } from '../ShapeBase'
import type { DragOptions, ShapeAgent } from '../types'

const Base = compose(_ShapeBase, _MixinCore, _MixinLifeCycle, _MixinStrokeOnly, _MixinResolutionDependent)

interface StraightCore extends ShapeAgent {
  setPointStart(point: PointLike): void
  setPointStop(point: PointLike): void
  getPosition(): PosnLine
}

const PT_ZERO = kvrMeta.xyMeasurementPtZero
/**
 * Lies outside the indices of the other handles, which count from 1.
 */
const ROTATION_HANDLE = -1

/** A measurement that stands on a zero point and points somewhere. Its metadata say where all its parts lie. */
export abstract class _ZeroPointBase extends Base {
  override version = 1

  /** Puts the core where the metadata say. */
  abstract refreshCore(): void
  /** The length of the arm that carries the rotation handle. */
  protected abstract getArmLength(): number
  /** The handles other than that for turning; their indices count from 1. */
  protected abstract getHandlePoints(): GeomPoint[]
  /** Changes the metadata for a handle that has come to the point. */
  protected abstract moveHandle(index: number, to: GeomPoint): void

  protected get line(): StraightCore {
    return agentOf<StraightCore>(this.core)
  }

  override initStart(): boolean {
    // The type of the core is merely asserted, so this check turns away a core whose agent can't
    // set its end points.
    return this.initCoreMixin() && typeof this.line.setPointStart === 'function'
  }

  // ── Place and direction.

  getPointZero(): GeomPoint {
    // Parsed anew for each call; a missing or unreadable value puts the zero point at the origin.
    return parseToGeomPoint(this.getMetadata(PT_ZERO)) ?? new GeomPoint(0, 0)
  }
  protected setPointZero(point: GeomPoint): void {
    this.setMetadata(PT_ZERO, point.toString())
  }

  /** Whatever is no number, a text of digits too, stands for 90 degrees. */
  protected getDegrees(key: string): number {
    const degrees = this.getMetadata(key)
    return typeof degrees === 'number' && Number.isFinite(degrees) ? degrees : 90
  }
  protected getLength(key: string): number {
    // A length that is missing or not a number counts as 0, which keeps NaN out of the paths.
    return storedNumber(this.getMetadata(key)) || 0
  }

  getFrame(): Frame {
    return { zero: this.getPointZero(), rotation: this.getDegrees(kvrMeta.rotation) }
  }
  setRotation(degrees: number): void {
    // Stores the angle as given; rotate and dragHandle bring it into range before they call this.
    this.setMetadata(kvrMeta.rotation, degrees)
    this.refresh()
  }

  protected refresh(): void {
    this.refreshCore()
    this.refreshNonCoreElements()
  }

  override offset(dx: number, dy: number): void {
    // Core and zero point move by the same amount, so the core needn't be placed anew from the
    // metadata.
    this.line.offset(dx, dy)
    this.setPointZero(movedBy(this.getPointZero(), dx, dy))
    this.refreshNonCoreElements()
  }
  override rotate(angleDeg: number, ptPivot?: GeomPoint): void {
    if (ptPivot) {
      const zero = this.getPointZero()
      // Turns the point in place, so it has to be stored again afterwards.
      zero.rotateDeg(angleDeg, ptPivot)
      this.setPointZero(zero)
    }
    // The direction turns with or without a pivot: 300 and 90 degrees give 30. Without one, the
    // zero point stays put.
    this.setRotation(normalizeAngleDeg(this.getFrame().rotation + angleDeg))
  }

  /** Besides the core, the fields of a record are named as the metadata are. */
  override setPosition(record: _PosnBase): void {
    const { core, ...values } = record as { core: PosnLine }
    // The core takes its own part of the record, which is why refreshCore isn't called here.
    this.line.setPosition(core)
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(values)) this.setMetadata(key, value)
    this.endMetaDataTransaction()
    this.refreshNonCoreElements()
  }

  // ── Handles.

  getRotationHandlePoint(): GeomPoint {
    // Three quarters along the arm, so 135 for an arm of 180, which keeps it apart from a handle
    // at the arm's end.
    return pointInFrame(this.getFrame(), 0.75 * this.getArmLength())
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const look = { behavior: HandleBehavior.offset, rotationDeg: -this.getFrame().rotation }
    const turning = { index: ROTATION_HANDLE, behavior: HandleBehavior.rotate, priority: 1 }
    return [
      ...this.getHandlePoints().map((ptUser, i) =>
        this.createHandleDef(i + 1, { ...look, index: i + 1, ptUser }),
      ),
      this.createHandleDef('rot', { ...turning, ptUser: this.getRotationHandlePoint() }),
    ]
  }

  override dragHandle(
    start: _PosnBase | undefined,
    { index = ROTATION_HANDLE }: DragHandleDef,
    dx: number,
    dy: number,
    { suppressHandleSnap }: DragOptions,
  ): void {
    // Going back to the start first makes dx and dy count from there. Without it, each step of a
    // drag would be added to those before.
    if (start) this.setPosition(start)
    if (index !== ROTATION_HANDLE) {
      // Reads the handle's place after the reset above and before the metadata change.
      this.moveHandle(index, movedBy(this.getHandlePoints()[index - 1], dx, dy))
      this.refresh()
      return
    }
    const to = movedBy(this.getRotationHandlePoint(), dx, dy)
    const degrees = toDegrees(this.getPointZero().AngleFromHorizontal(to))
    // Rounds to whole degrees after any snapping; the remainder turns 359.6, rounded to 360, into
    // 0.
    this.setRotation(Math.round(suppressHandleSnap ? degrees : snapToAxis(degrees)) % 360)
  }

  // ── Parts.

  getStrokeWidth(): number {
    // Drops a unit behind the number, and gives 0 when there is no width.
    return Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? '') || 0
  }
  override setPrimaryColor(color: string | undefined): void {
    this.setShapeAttr(svgAttr.stroke, color)
    // Parts that carry the colour themselves, such as an arrowhead, have to be made again.
    this.refreshNonCoreElements()
  }

  /** Gives the path of that role its data; one that the shape lacks is added. */
  protected drawPath(partRole: string, d: string, agent?: string): void {
    const known = this.getComponent(partRole)
    const path = known ?? this.node.appendChild(createSvgElement('path', partRole, agent))
    if (!known && partRole === role.selectable) setShapeStrokeSelectionLine(path)
    // A path that was already there keeps its fill; a new one gets none, or its outline would be
    // filled in.
    writeAttributes(path, known ? { d } : { d, fill: 'none' })
  }

  protected centerZeroMark(): void {
    const mark = this.getComponent(role.zero)
    const zero = this.getPointZero()
    // A circle is moved by its own attributes, any other mark by its agent; a shape without a mark
    // is left as it is.
    if (mark?.localName === 'circle') writeAttributes(mark, { cx: zero.x, cy: zero.y })
    else if (mark) agentOf(mark).centerShapeAt(zero)
  }

  override getSelectionMarksShape(): SVGElement | undefined {
    // The marks trace the path as last drawn, so there are none before the first drawing.
    const d = this.getComponent(role.drawPath)?.getAttribute(svgAttr.d)
    if (!d) return undefined
    const marks = createSvgElement('path', role.drawPath, agentName.polyArc)
    writeAttributes(marks, { d, fill: 'none' })
    return marks
  }

  // ── What the editor asks of it.

  /** The zoom may have changed while the shape was out of the drawing. */
  override onShapeAdd(): boolean {
    this.forceResolutionChange()
    return true
  }

  override constrainedToLayer(): string {
    return layerName.measurement
  }
  override canCutCopy(): boolean {
    return false
  }
  override isCloneable(): boolean {
    return false
  }
  override canFlip(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
}
