/*
 * Keeps an angle measurement as two arm lengths, an angle and a rotation in metadata, and derives
 * its drawing from them. The handle points are the link: they are computed from the frame and the
 * metadata, and core line, arm paths, indicator and bounding box start from them. Dragging a
 * handle writes back only lengths, angle or zero point, so the drawing has to be refreshed
 * afterwards. A change of resolution must first set the text and indicator sizes, since the
 * refresh of the other parts reads them.
 */
import { pointInFrame } from '../../../measuring/markers'
import type { FieldMeasurements } from '../../../measuring/record'
import { PosnAngleMeasurement } from '../../../position'
import { agentName, guideSize, kvrMeta, role, svgAttr, textPosition } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { getRightAngleIndicatorPoints } from '../../../utility/UtilityGeom'
import { isClockwise, normalizeAngleDeg } from '../../../utility/UtilityMath'
import { createSvgElement, removeShapeStrokeAttributes } from '../../../utility/UtilitySvg'
import { childAgents, registerShape } from '../../agents'
import { createAngleIndicator } from '../../angleIndicator'
import { boxAround } from '../../partBoxes'
import { asLabelled, type FieldMeasurement } from '../../roles'
import type { PointsToUnits } from '../../ShapeBase'
import { keepingTextSize } from '../../viewFontSize'
import { _ZeroPointBase } from '../_ZeroPointBase'
import { labelSize, lineWidth } from '../sizes'

const BASE = kvrMeta.angleMeasurementLenBase
const LEG = kvrMeta.angleMeasurementLenLeg
const ANGLE = kvrMeta.angleMeasurementAngle
const LEG_ROLE = 'legPath'
const INDICATOR_ROLE = 'indicator'

/** Inches. */
const NEW_ARM = 72

/** An angle between a base, which is a line that can carry a name, and a leg. */
export class AngleMeasurement extends _ZeroPointBase implements FieldMeasurement {
  override propertyUI = 'AngleMeasurementPropertyUI'
  /** Inches, at the present resolution. */
  private fontSize = 0
  /**
   * Stays 0 until the first resolution change, and a size of 0 makes refreshIndicator draw
   * nothing.
   */
  private indicatorSize = 0

  override initNew(): boolean {
    const values = { [BASE]: NEW_ARM, [LEG]: NEW_ARM, [ANGLE]: '90', [kvrMeta.rotation]: '0' }
    for (const [key, value] of Object.entries(values)) this.setMetadata(key, value)
    return true
  }

  // ── What was measured.

  getAngleMeasurementAngle(): number {
    return this.getDegrees(ANGLE)
  }
  setAngleMeasurementAngle(degrees: unknown): void {
    if (typeof degrees !== 'number' || !Number.isFinite(degrees)) return
    // Rounding comes before the comparison, so 359.6 becomes 360 and is stored as 0, while 44.6 is
    // stored as 45. Negative degrees are stored as they come; the indicator normalizes them when
    // it is drawn.
    this.setMetadata(ANGLE, Math.round(degrees) >= 360 ? 0 : Math.round(degrees))
    this.refresh()
  }

  override getRotation(): number {
    return this.getFrame().rotation
  }
  getAngleMeasurementRotation(): number {
    return this.getRotation()
  }
  setAngleMeasurementRotation(degrees: number): void {
    this.setRotation(degrees)
  }

  getName(): string | undefined {
    return this.getMetadata<string>(kvrMeta.name)
  }
  setName(name: string): void {
    this.setMetadata(kvrMeta.name, name)
    // The name is shown as the text of the core line, not of the whole shape. Its size and place
    // come from sizeLine and refreshNonCoreElements, so a resolution change has to follow.
    keepingTextSize(() => asLabelled(this.core)?.setTextContent(name))
    this.forceResolutionChange()
  }

  getOutputMetadata(record: FieldMeasurements): void {
    const id = this.getName()
    record.angleMeasurements.push({
      ...(id ? { id } : {}),
      angle: Math.round(this.getAngleMeasurementAngle()),
    })
  }

  // ── The arms.

  protected getArmLength(): number {
    return this.getLength(BASE)
  }
  /** The zero point, and the ends of base and leg. */
  protected getHandlePoints(): GeomPoint[] {
    const frame = this.getFrame()
    // The leg's direction is the base's plus the angle: a base at 90 with an angle of 90 puts the
    // leg at 180. The spread makes a new frame, so the base's own stays as it is for the next
    // lines.
    const legFrame = { ...frame, rotation: frame.rotation + this.getAngleMeasurementAngle() }
    return [
      this.getPointZero(),
      pointInFrame(frame, this.getLength(BASE)),
      pointInFrame(legFrame, this.getLength(LEG)),
    ]
  }
  protected moveHandle(index: number, to: GeomPoint): void {
    // Both points are read before anything is written, so lengths and angle refer to the state
    // before this move. Index 1 is the zero point, 2 the base end and 3 the leg end. A dragged
    // base end only changes the length; the direction of the base stays.
    const [zero, baseEnd] = this.getHandlePoints()
    if (index === 1) this.setPointZero(to)
    else this.setMetadata(index === 2 ? BASE : LEG, zero.distance(to))
    if (index !== 3) return
    const angle = zero.angleBetweenDeg(to, baseEnd)
    // The angle between two arms can't tell the sides apart, so a leg on the clockwise side gets
    // the rest of the circle. With the zero point at 0,0 and the base pointing up, a leg dragged
    // to 100,0 is 90 degrees away and is stored as 270.
    this.setMetadata(ANGLE, isClockwise(to, zero, baseEnd) ? 360 - angle : angle)
  }

  override getPosition(): PosnAngleMeasurement {
    return new PosnAngleMeasurement({
      core: this.line.getPosition(),
      ptZero: this.getMetadata(kvrMeta.angleMeasurementPtZero),
      rotation: this.getRotation(),
      lenBase: this.getMetadata(BASE),
      lenLeg: this.getMetadata(LEG),
      angle: this.getMetadata(ANGLE),
    })
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    const indicator = this.getComponent(INDICATOR_ROLE)
    const parts = [
      this.coreAgent,
      this.getComponentAgent(role.zero),
      ...(indicator ? childAgents(indicator) : []),
    ]
    // Handle points count as boxes without size, which keeps both arm ends inside even where no
    // drawn part reaches them. Components that don't exist yet yield undefined in the list.
    const arms = this.getHandlePoints().map((point) => new GeomRect(point))
    return boxAround([...arms, ...parts.map((part) => part?.getBoundingBox())])
  }

  // ── Drawing.

  refreshCore(): void {
    const [zero, baseEnd] = this.getHandlePoints()
    this.line.setPointStart(zero)
    this.line.setPointStop(baseEnd)
  }

  override onResolutionChange(toUserUnits: PointsToUnits): void {
    this.fontSize = labelSize(toUserUnits)
    this.indicatorSize = guideSize.rightAngleSymbolPixels * toUserUnits(0, 1)
    this.setShapeAttr(svgAttr.strokeWidth, lineWidth(toUserUnits))
    this.sizeLine(this.core)
    this.refreshNonCoreElements()
  }

  override refreshNonCoreElements(): void {
    const [zero, baseEnd, legEnd] = this.getHandlePoints()
    const leg = `M${zero} L${legEnd}`
    // The second move back to the zero point draws the leg as a stroke of its own instead of
    // continuing from the base end.
    const arms = `M${zero} L${baseEnd} ${leg}`
    this.drawPath(LEG_ROLE, leg, agentName.polyArc)
    this.drawPath(role.drawPath, arms)
    this.drawPath(role.selectable, arms)
    this.centerZeroMark()
    this.refreshIndicator(zero, baseEnd, legEnd)
    const base = asLabelled(this.core)
    if (base?.getTextChild()) base.setTextPosition(textPosition.bottomMiddle)
  }

  private refreshIndicator(zero: GeomPoint, baseEnd: GeomPoint, legEnd: GeomPoint): void {
    // Removal comes before the size check, so an indicator from earlier doesn't linger when an arm
    // shrinks to nothing.
    this.deleteComponent(INDICATOR_ROLE)
    // It takes up at most a third of the shorter arm: with arms of 72 and 30 it is no larger than
    // 10. The negated comparison below also stops at NaN.
    const size = Math.min(this.indicatorSize, this.getLength(BASE) / 3, this.getLength(LEG) / 3)
    if (!(size > 0)) return
    // A dragged leg can leave a fraction, so 359.7 rounds to 360 and the remainder turns that into
    // 0.
    const angle = Math.round(normalizeAngleDeg(this.getAngleMeasurementAngle())) % 360
    const [start, corner, stop] = getRightAngleIndicatorPoints(size, zero, baseEnd, 0, legEnd, 0)
    const mark = createAngleIndicator(angle, size, [start, corner, stop], this.node, true)
    this.node.appendChild(createSvgElement('g', INDICATOR_ROLE)).append(mark)
    this.sizeLine(mark)
  }

  /** Whatever width it took from an active view. The limits of the sizes that users choose don't hold here. */
  private sizeLine(line: SVGElement): void {
    removeShapeStrokeAttributes(line)
    const text = asLabelled(line)?.getTextAgent()
    text?.setShapeAttr(svgAttr.fontSize, this.fontSize)
    text?.refresh()
  }
}

registerShape(agentName.angleMeasurement, AngleMeasurement)
