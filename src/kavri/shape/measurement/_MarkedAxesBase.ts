/*
 * Draws a measurement with two arms, a cross bar and the points measured from its zero point. The
 * metadata hold the arm lengths and markers; frame and ends are worked out from them for each
 * drawing, box or handle. A subclass says how a marker becomes a point and what the four ends are
 * called. Changes end in refreshNonCoreElements, which redraws the arrow, paths, labels and
 * crosses. Through topics the shape also tells the rulers and grid where its zero point is.
 */
import { storedRecords } from '../../measuring/lengths'
import { type Frame, isOnCanvas, type Marker, pointInFrame } from '../../measuring/markers'
import { PosnMarkedAxes } from '../../position'
import { kvrMeta, role, svgAttr, Topic, terminatorStyle } from '../../tenum'
import { publish } from '../../topic'
import type { GeomPoint } from '../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../utility/GeomRect'
import { toRadians } from '../../utility/UtilityMath'
import { toBox } from '../base/box'
import { createTerminator } from '../basic/terminator/create'
import { readNumber } from '../elements'
import { replacePart } from '../parts'
import type { GridOrigin, MeasuredPoints } from '../roles'
import type { PointsToUnits } from '../ShapeBase'
import { _ZeroPointBase } from './_ZeroPointBase'
import { drawCrosses, drawLabels, markerLabel } from './markerParts'
import { labelSize, lineWidth } from './sizes'

const HEAD = kvrMeta.xyMeasurementLenZeroToHead
const TAIL = kvrMeta.xyMeasurementLenZeroToTail
const MARKERS = kvrMeta.xyMeasurementMarkers
const IS_ALIGNED = kvrMeta.xyMeasurementAlignToGrid

/** Inches. */
export const NEW_ARMS = { [HEAD]: 180, [TAIL]: 36 }
/**
 * Counts for each side of the zero point, so the whole bar is twice as long.
 */
const BAR_WITHOUT_CIRCLE = 36

/** An axis with a cross bar at its zero point, and the points that were measured from it. */
export abstract class _MarkedAxesBase<Measured extends Marker>
  extends _ZeroPointBase
  implements GridOrigin, MeasuredPoints
{
  /** How many points lay beyond the canvas when the shape was read. */
  private strays = 0
  /** As in the metadata, which would be copied whole for every question. */
  private markers: readonly Measured[] = []

  /** Those of the head, the tail, the left and the right. */
  abstract getDirectionLabels(): string[]
  /**
   * Answers undefined for a marker that can't be read; getPlacedMarkers then skips it.
   */
  protected abstract locate(frame: Frame, marker: Measured): GeomPoint | undefined

  protected initWith(metadata: Readonly<Record<string, unknown>>): boolean {
    // Spread last below, so these values win over the same keys in the given metadata.
    const placed = { ptZero: '0,0', rotation: '90', [IS_ALIGNED]: true }
    for (const [key, value] of Object.entries({ ...metadata, ...placed })) this.setMetadata(key, value)
    return true
  }
  override initExisting(): boolean {
    // The markers have to be read first, as counting the strays goes through them.
    this.markers = storedRecords(this.getMetadata(MARKERS))
    this.strays = this.countStrays()
    return true
  }

  // ── The measured points.

  getMarkers(): { markers: Measured[] } {
    // Hands out copies, so a caller that changes a record must give it back through setMarkers for
    // it to count.
    return { markers: this.markers.map((marker) => ({ ...marker })) }
  }
  setMarkers({ markers }: { markers: readonly Measured[] }): void {
    // The field and the metadata are set together; writing the metadata alone would leave the
    // drawing with the old markers.
    this.markers = markers.map((marker) => ({ ...marker }))
    this.setMetadata(MARKERS, this.markers)
    this.refreshNonCoreElements()
  }

  /** A marker that can't be read stays in the metadata, and nowhere else. */
  private getPlacedMarkers(): { marker: Measured; point: GeomPoint }[] {
    const frame = this.getFrame()
    return this.markers.flatMap((marker) => {
      const point = this.locate(frame, marker)
      return point ? { marker, point } : []
    })
  }
  getMeasurementPoints(points: GeomPoint[]): void {
    for (const { point } of this.getPlacedMarkers()) points.push(point)
  }

  private countStrays(): number {
    return this.getPlacedMarkers().filter(({ point }) => !isOnCanvas(point)).length
  }
  /** A point that a file has put beyond the canvas doesn't keep the others from being edited. */
  override checkConstraints(): boolean {
    // With 2 strays in the file, an edit that leaves 2 passes and one that makes 3 fails.
    return this.countStrays() <= this.strays
  }

  // ── The axes.

  protected getArmLength(): number {
    return this.getLength(HEAD)
  }
  protected getHandlePoints(): GeomPoint[] {
    const frame = this.getFrame()
    // The head comes first, which makes it handle 1 and the tail handle 2, as moveHandle expects.
    return [pointInFrame(frame, this.getLength(HEAD)), pointInFrame(frame, -this.getLength(TAIL))]
  }
  protected moveHandle(index: number, to: GeomPoint): void {
    // Just the length changes, not the direction: a head at 180 that is dragged 75 sideways gives
    // an arm of 195.
    this.setMetadata(index === 1 ? HEAD : TAIL, this.getPointZero().distance(to))
  }

  /** Head, tail, and the left and right end of the cross bar. */
  private getEnds(): GeomPoint[] {
    const circle = this.getComponent(role.zero)
    // The bar reaches four radii to each side: with r = 3 it runs from 12 to -12.
    const bar = circle ? 4 * readNumber(circle, 'r') : BAR_WITHOUT_CIRCLE
    return [...this.getHandlePoints(), ...[bar, -bar].map((left) => pointInFrame(this.getFrame(), 0, left))]
  }

  override getPosition(): PosnMarkedAxes {
    // The rotation comes from the frame, so the record holds a number even if the metadata don't.
    return new PosnMarkedAxes({
      core: this.line.getPosition(),
      ptZero: this.getMetadata(kvrMeta.xyMeasurementPtZero),
      rotation: this.getFrame().rotation,
      lenZeroHead: this.getMetadata(HEAD),
      lenZeroTail: this.getMetadata(TAIL),
    })
  }
  override offset(dx: number, dy: number): void {
    // The zero point must have moved before it is published to the grid.
    super.offset(dx, dy)
    this.alignGridToZeroPoint()
  }

  override getUntransformedBoundingBox(): BoxLike {
    const points = this.getEnds()
    // Adds the measured points to the same array, so the box holds them as well as the ends.
    this.getMeasurementPoints(points)
    return toBox(points.reduce((box, point) => box.IncludePoint(point), new GeomRect(points[0])))
  }

  // ── Drawing.

  refreshCore(): void {
    const [head, tail] = this.getHandlePoints()
    this.line.setPointStart(head)
    this.line.setPointStop(tail)
  }

  override onResolutionChange(toUserUnits: PointsToUnits): void {
    // Text size and line width come before the redraw, which reads both to size labels, arrowhead
    // and crosses.
    this.getComponent(role.text)?.setAttribute(svgAttr.fontSize, String(labelSize(toUserUnits)))
    this.setShapeAttr(svgAttr.strokeWidth, lineWidth(toUserUnits))
    this.refreshNonCoreElements()
  }

  override refreshNonCoreElements(): void {
    const frame = this.getFrame()
    const width = this.getStrokeWidth()
    const ends = this.getEnds()
    const [head, tail, left, right] = ends
    // Made before the path, because its length says where the line has to stop: with an arm of 180
    // and an arrowhead of 16, at 164. Otherwise the line would run on beneath the tip.
    const { terminator, length } = createTerminator({
      tip: head,
      // The axis is straight, so the angle is the same wherever it is asked for.
      angleAt: () => toRadians(frame.rotation),
      width: 8 * width,
      style: terminatorStyle.arrowSimple,
      lineWidth: width,
      color: this.getStrokeColor(),
      role: role.startTerminator,
    })
    const cross = `M${pointInFrame(frame, this.getLength(HEAD) - length)} L${tail} M${left} L${right}`
    this.drawPath(role.drawPath, cross)
    this.drawPath(role.selectable, cross)
    this.centerZeroMark()
    this.refreshLabelsAndMarkers(ends)
    replacePart(this.node, role.startTerminator, terminator, (made) => this.node.append(made))
  }

  private refreshLabelsAndMarkers(ends: readonly GeomPoint[]): void {
    const texts = this.getComponent(role.text)
    const fontSize = Number.parseFloat(texts?.getAttribute(svgAttr.fontSize) ?? '')
    // Without a text element or a readable font size, neither labels nor crosses are drawn.
    if (!texts || Number.isNaN(fontSize)) return
    const awayFrom = this.getPointZero()
    const placed = this.getPlacedMarkers()
    const labels = [
      ...this.getDirectionLabels().map((text, index) => ({ text, anchor: ends[index], awayFrom })),
      ...placed.map(({ marker, point }) => markerLabel(String(marker.markerId ?? ''), point)),
    ]
    drawLabels(texts, labels, fontSize)
    const points = placed.map(({ point }) => point)
    drawCrosses(this.node, points, 3.8 * this.getStrokeWidth())
  }

  // ── Rulers and grid count from the zero point of at most one measurement.

  getAlignToGrid(): boolean {
    return this.getMetadata(IS_ALIGNED) === true
  }
  setAlignToGrid(isAligned: boolean): void {
    // Published before the flag is compared, so if a listener clears it on this shape too, it is
    // set again just below.
    if (isAligned) publish(Topic.clearAlignToGridState)
    if (isAligned !== this.getAlignToGrid()) this.setMetadata(IS_ALIGNED, isAligned)
    this.alignGridToZeroPoint()
  }
  alignGridToZeroPoint(): void {
    if (this.getAlignToGrid()) publish(Topic.alignGridToShape, this.getPointZero())
  }

  override onShapeAdd(): boolean {
    // A shape that is added takes the grid over, even if its flag was off.
    this.setAlignToGrid(true)
    return super.onShapeAdd()
  }
  override onShapeDelete(): boolean {
    if (this.getAlignToGrid()) publish(Topic.measurementShapeDeleted)
    return super.onShapeDelete()
  }
  override onChangeUndo(): boolean {
    // An undo may have moved the zero point, so the grid has to hear of it again.
    this.alignGridToZeroPoint()
    return true
  }
  override onChangeRedo(): boolean {
    return this.onChangeUndo()
  }
}
