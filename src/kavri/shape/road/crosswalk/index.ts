/*
 * Keeps the place of a crosswalk in four unseen lines and its look in metadata and the stroke
 * width, and draws the visible stripes anew from these. The setters store a value and then call
 * rebuild, which reads the band back from the lines, writes the lines again and replaces the
 * stripe group. When a transaction is about to end, settle looks for a street under the centre,
 * has the band fitted to it and rebuilds once more. The opacity of the background lives on the
 * drawn element alone, so each redraw has to carry it over.
 */
import type { _PosnBase } from '../../../position'
import { PosnCrosswalk } from '../../../position'
import type { Band, Corners } from '../../../streets/crosswalk/band'
import { allCorners, bandCorners, mapCorners, pointOn, roundLength } from '../../../streets/crosswalk/band'
import type { CrosswalkStyle } from '../../../streets/crosswalk/paint'
import { type Fitted, fitToStreet } from '../../../streets/crosswalk/snap'
import { isTransition } from '../../../streets/joints'
import type { CrosswalkStripeType, SymbolAlign } from '../../../tenum'
import {
  agentName,
  Color,
  crosswalkStripeType,
  kvrMeta,
  role,
  strokePattern,
  svgAttr,
  symbolAlign,
  TransactionType,
} from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomLine } from '../../../utility/GeomLine'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import { GeomRect } from '../../../utility/GeomRect'
import { isTypeofNumber, parseBoolean } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { Line } from '../../basic/line'
import type { DragHandleDef } from '../../DragHandleDef'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinText } from '../../mixins/_MixinText'
import { boxAround } from '../../partBoxes'
import { replacePart } from '../../parts'
import { playing } from '../../roles'
import { _ShapeBase } from '../../ShapeBase'
import type { ActionButtonDefs, DragOptions, ShapeTransaction } from '../../types'
import type { StreetShape } from '../common'
import { asStreetLayer, asStreetOrTransition } from '../roles'
import { dragByHandle, ENDS, makeHandle } from './handles'
import { MAX_STRIPE_WIDTH, OUTSIDE_STRIPE_WIDTH, usualBars, WIDTH } from './limits'
import { writeLines } from './lines'
import { createBackground, createStripes } from './stripes'

const { shapeAdd, shapePaste, shapeDrag, shapeDrawComplete, shapeHandleDrag, shapeChange } = TransactionType
/**
 * After these the crosswalk is fitted to the street whether or not isSnapPending is set.
 */
const MOVES: readonly number[] = [shapeAdd, shapePaste, shapeDrag, shapeDrawComplete]
/**
 * After these it is fitted only if isSnapPending is set, so a new colour doesn't shift it.
 */
const CHANGES: readonly number[] = [shapeHandleDrag, shapeChange]
const Base = compose(_ShapeBase, _MixinCore, _MixinLifeCycle, _MixinText, _MixinLineStyle)
/**
 * Brings a width into the range from 0 to MAX_STRIPE_WIDTH: -3 becomes 0.
 */
const withinLimits = (width: number) => Math.min(Math.max(width, 0), MAX_STRIPE_WIDTH)
/** Inches. */
const SAME = 1
/**
 * getPosition takes the lines apart in this order, so the two must change together.
 */
const LINES = [role.core, role.coreWidth, role.coreTop, role.coreBottom] as const

/** A painted way for pedestrians across a street. It fits itself to the street that it lies on. */
export class Crosswalk extends Base {
  override version = 1
  override propertyUI = 'CrosswalkPropertyUI'
  /** The last change may have moved the crosswalk off its place on the street. */
  isSnapPending = false

  // The crosswalk as a shape, and its place on the street.

  override initStart(): boolean {
    return this.initCoreMixin()
  }
  /**
   * Type, colour and end angles are stored before the first rebuild, because that reads them for
   * drawing. No coreWidth line can be relied on yet and getBand would give a width of 0, so the
   * width is passed in. It is measured between the middles of the outside stripes, hence one
   * stripe less than the whole: 120 with stripes of 12 gives 108.
   */
  override initNew(): boolean {
    this.store({
      [kvrMeta.stripeType]: crosswalkStripeType.horizontal,
      [kvrMeta.stripeColor]: Color.black,
      [kvrMeta.snapToStreet]: true,
    })
    this.storeEndAngles(allCorners(0))
    this.setStrokePattern(strokePattern.solid)
    this.rebuild({ width: WIDTH - OUTSIDE_STRIPE_WIDTH })
    return true
  }
  /**
   * Without the three derived lines the lengths can't be read back, so such a shape is refused.
   * The opacity is read as an argument before replaceWith takes the old element away, and the new
   * rectangle keeps it.
   */
  override initExisting(): boolean {
    const isWhole = [role.coreWidth, role.coreTop, role.coreBottom].every((name) => this.getComponent(name))
    // For a time, slanted ones were stored with a path there.
    if (isWhole && this.background?.localName === 'path')
      this.background.replaceWith(
        ...createBackground(this.getBand(), this.getStyle(), this.getBackgroundOpacity()),
      )
    return isWhole
  }

  override newShapeDrawTo(): void {
    // Drawing changes the core, while the derived lines still hold the former lengths. All four
    // reaches are therefore set from the core: a length of 200 gives 100 to each corner.
    this.rebuild({ reach: allCorners(this.getLength() / 2) })
  }
  override offset(dx: number, dy: number): void {
    // Moving the core is enough. The derived lines are still at the old place, but only distances
    // between them are read, and rebuild then writes them around the moved core.
    this.coreAgent.offset(dx, dy)
    this.rebuild()
  }

  getSnapToStreet(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.snapToStreet))
  }
  setSnapToStreet(value: unknown): void {
    // Switching on asks for a fit at the end of the transaction, and switching off also withdraws
    // a fit that was still waiting.
    this.isSnapPending = parseBoolean(value)
    this.setMetadata(kvrMeta.snapToStreet, this.isSnapPending)
  }
  /** Where streets lie over one another, the first one. */
  getStreetAtPoint(point: GeomPoint): SVGElement | undefined {
    return this.getStreetsAt(point)[0]
  }
  private getStreetsAt(point: GeomPoint): SVGElement[] {
    // If the active layer isn't a street layer the list is empty, and callers go on as if beside
    // all streets.
    return asStreetLayer(kavri.diagramManager.getActiveLayer())?.getStreetLikeShapesAtPoint(point) ?? []
  }
  /** The one between whose borders it lies already, whatever others lie there. */
  findOwnStreet(): SVGElement | undefined {
    const { ptStart, ptStop } = this.getCenterLine()
    const streets = playing(asStreetOrTransition, this.getStreetsAt(this.getCenter()))
    // Each candidate is tried by fitting the crosswalk to it. If the fitted centre line has both
    // ends within SAME of the present ones, the crosswalk lies there already. A street that allows
    // no fit is passed over.
    const own = streets.find((street) => {
      const line = this.fitTo(street)?.line
      return line?.ptStart.proximityTest(ptStart, SAME) && line.ptStop.proximityTest(ptStop, SAME)
    })
    return own?.node
  }
  /**
   * The angles are stored before rebuild, which reads them from the metadata. An id that isn't a
   * street, or a street that gives no fit, leaves the crosswalk as it is.
   */
  snapToStreet(idStreet: string): void {
    const street = asStreetOrTransition(kavri.diagramManager.findById(idStreet))
    const fitted = street && this.fitTo(street)
    if (fitted?.endAngles) this.storeEndAngles(fitted.endAngles)
    if (fitted) this.rebuild(fitted)
  }
  private fitTo(street: StreetShape): Fitted | undefined {
    // The first and the last stripe serve as the borders, so the street must have at least one
    // stripe.
    const stripes = street.getStripes()
    return fitToStreet(
      this.getBand(),
      {
        axis: street.getAxisPath(),
        width: street.getStreetWidth(),
        borders: [stripes[0], stripes.at(-1)!].map(({ primary }) => readPolyArc(primary.profile)),
        // A transition accepts every point, without a test against its shape.
        contains: (point) => isTransition(street) || street.isPointInShape(point),
      },
      this.getOutsideStripeWidth(),
    )
  }
  /** Beside all streets, the stripes end squarely. */
  private settle(): void {
    // Cleared before the early return, so that a request doesn't linger while snapping is off.
    this.isSnapPending = false
    if (!this.getSnapToStreet()) return
    // The street it already fits comes first. Otherwise a small change where streets overlap could
    // make it jump to the first one found at its centre.
    const street = this.findOwnStreet() ?? this.getStreetAtPoint(this.getCenter())
    if (street) this.snapToStreet(street.id)
    else {
      // Angles from an earlier street would keep the ends slanted, so they go to 0 before the
      // redraw.
      this.storeEndAngles(allCorners(0))
      this.rebuild()
    }
    // Marks and handles were placed for the band before the fit, and only a selected crosswalk
    // needs them renewed.
    if (!kavri.diagramManager.isShapeSelected(this.getId())) return
    this.selectionMarksRefresh()
    this.dragHandlesRefresh()
  }
  override transactionPending({ transactionType }: ShapeTransaction): void {
    const isMoved = MOVES.includes(transactionType)
    if (isMoved || (this.isSnapPending && CHANGES.includes(transactionType))) this.settle()
  }
  /** What made the change snap at first has been done again. */
  override onChangeRedo(): boolean {
    if (this.isSnapPending) this.settle()
    return true
  }

  override isAlignable(): boolean {
    return this.getSnapToStreet()
  }
  override getSymbolAlign(): SymbolAlign {
    return symbolAlign.street
  }
  override canFlip(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    const band = this.getBand()
    // Half of getWidth and not of the band, so that the outer halves of the outside stripes are
    // inside the box: a band of 108 with stripes of 12 gives 60.
    const half = this.getWidth() / 2
    const box = new GeomRect(pointOn(band, 0, half), pointOn(band, 0, -half))
    // Each reach is taken in both directions and on both sides. With reaches of 100 and 120 the
    // box therefore extends 120 both ways.
    for (const along of [...Object.values(band.reach), ...Object.values(band.reach).map((reach) => -reach)])
      for (const across of [half, -half]) box.IncludePoint(pointOn(band, along, across))
    return boxAround([box, this.getTextAgent()?.getBoundingBox()])
  }
  override getActionButtonDefs(): ActionButtonDefs {
    const { topLeft, topRight, bottomLeft, bottomRight } = this.getCorners()
    return { tl: topLeft, tr: topRight, bl: bottomLeft, br: bottomRight }
  }
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    for (const name of [role.core, role.coreWidth, role.coreTop, role.coreBottom]) {
      const line = this.getLine(name)?.clone()
      if (!line) continue
      // The lines are stored with a stroke opacity of 0, so the copies must lose class and stroke
      // attributes before they can serve as marks.
      line.removeAttribute('class')
      agentOf(line).removeStrokeAttributes()
      marks.append(line)
    }
    return marks
  }

  /** Under the crosswalk, as the reader sees it. */
  override getTextPlacementRect(size: number): GeomAlignRect {
    const { topLeft, bottomRight } = this.getCorners()
    const band = this.getBand()
    // Normally the border on the bottom side is the lower one. If the crosswalk is turned so far
    // that topLeft lies to the right of bottomRight, the top side is below for the reader and is
    // taken instead.
    const { x, y } = pointOn(band, 0, topLeft.x > bottomRight.x ? band.width / 2 : -band.width / 2)
    // Half a stripe, the size of the text and one and a half screen pixels, turned into drawing
    // units so that the gap looks the same at each zoom.
    const clear = this.getOutsideStripeWidth() / 2 + size + 1.5 * kavri.diagramManager.getUserUnitsPerPixel()
    // Between 90 and 270 degrees the text would stand on its head, so it is turned by 180: 200
    // becomes 20. Exactly 90 and 270 stay.
    const rotation = this.getRotation()
    return new GeomAlignRect({
      rAlign: new GeomRect(new GeomPoint(x, y - clear), new GeomPoint(x, y + clear)),
      rotateDeg: rotation > 90 && rotation < 270 ? rotation - 180 : rotation,
      alignHorz: 'center',
      alignVert: 'bottom',
    })
  }

  // Four unseen lines keep where it lies: the middle of the way, its width and the two outside stripes.

  getLine(name: string): Line | undefined {
    return this.getComponentAgent<Line>(name)
  }
  getCenterLine(): GeomLine {
    const { ptStart, ptStop } = agentOf(this.core, Line).getPosition()
    return new GeomLine(ptStart, ptStop)
  }

  /** The lengths come from the derived lines, so that they outlast a change of the core. */
  getBand(): Band {
    const line = this.getCenterLine()
    const across = this.getLine(role.coreWidth)
    // Before the first writeLines there is no width to read. The band is then 0 wide and reaches
    // half the core's length to each corner.
    if (!across) return { line, width: 0, reach: allCorners(line.getLength() / 2) }
    // The top line is measured from the start of coreWidth and the bottom line from its end, which
    // relies on the direction in which writeLines draws them.
    const [topLeft, topRight] = this.readReach(role.coreTop, across.getPointStart())
    const [bottomLeft, bottomRight] = this.readReach(role.coreBottom, across.getPointStop())
    const reach = { topLeft, topRight, bottomLeft, bottomRight }
    return { line, width: roundLength(across.getLength()), reach }
  }
  private readReach(name: string, middle: GeomPoint): [number, number] {
    // A reach is a plain distance from the middle of a stripe to its end, so it has no sign. The
    // start of the line belongs to the left corner and its end to the right one.
    const { ptStart, ptStop } = this.getLine(name)!.getPosition()
    return [roundLength(middle.distance(ptStart)), roundLength(middle.distance(ptStop))]
  }

  getLength(): number {
    return this.getCenterLine().getLength()
  }
  override getRotation(): number {
    return this.getCenterLine().getAlignmentAtLength(0).rotateDeg
  }
  override getCenter(): GeomPoint {
    return this.getCenterLine().getMidPoint()
  }
  getCorners(): Corners<GeomPoint> {
    return bandCorners(this.getBand())
  }

  // What a crosswalk looks like. The property pages read and write it by attribute.

  /** Draws everything anew from the lines, with what is given of the band changed. */
  rebuild(changes: Partial<Band> = {}): void {
    // What is passed in wins over what is read: a call with only a width keeps the line and the
    // four reaches.
    const { line, width, reach } = { ...this.getBand(), ...changes }
    const band = { line, width: roundLength(width), reach: mapCorners(reach, roundLength) }
    writeLines(this, band)
    // The opacity must be read before replacePart removes the old group, since it is stored
    // nowhere else.
    const colors = { stripes: this.getStripeColor(), backgroundOpacity: this.getBackgroundOpacity() }
    const stripes = createStripes(band, this.getStyle(), colors)
    // The callback puts the group right after the coreBottom line.
    replacePart(this.node, role.crosswalkStripes, stripes, (made) =>
      this.getComponent(role.coreBottom)?.after(made),
    )
    this.refreshTextPlacement()
  }
  override refreshNonCoreElements(): void {
    this.rebuild()
  }

  /**
   * Types without bars have no inside sizes, and 0 stands in for them.
   */
  private getStyle(): CrosswalkStyle {
    return {
      type: this.getStripeType(),
      outsideWidth: this.getOutsideStripeWidth(),
      insideWidth: this.getInsideStripeWidth() ?? 0,
      insideGap: this.getInsideGapWidth() ?? 0,
      endAngles: this.getEndAngles(),
    }
  }
  private getEndAngles(): Corners<number> {
    // A missing or unreadable angle counts as 0, a square end.
    const read = (key: string) => Number(this.getMetadata(key)) || 0
    return {
      topLeft: read(kvrMeta.topLeftEndCapAngle),
      topRight: read(kvrMeta.topRightEndCapAngle),
      bottomLeft: read(kvrMeta.bottomLeftEndCapAngle),
      bottomRight: read(kvrMeta.bottomRightEndCapAngle),
    }
  }
  /**
   * Only stores. The ends look different after the next rebuild.
   */
  protected storeEndAngles({ topLeft, topRight, bottomLeft, bottomRight }: Corners<number>): void {
    this.store({
      [kvrMeta.topLeftEndCapAngle]: topLeft,
      [kvrMeta.topRightEndCapAngle]: topRight,
      [kvrMeta.bottomLeftEndCapAngle]: bottomLeft,
      [kvrMeta.bottomRightEndCapAngle]: bottomRight,
    })
  }
  /** In one write. */
  protected store(metadata: Readonly<Record<string, unknown>>): void {
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(metadata)) this.setMetadata(key, value)
    this.endMetaDataTransaction()
  }

  /** Along the street, with the outside stripes. */
  getWidth(): number {
    return this.getBand().width + this.getOutsideStripeWidth()
  }
  setWidth(width: unknown): void {
    // Raised so that transactionPending fits the new width to the street when the change is
    // completed.
    this.isSnapPending = true
    if (!isTypeofNumber(width)) return
    const stripe = this.getOutsideStripeWidth()
    // The whole width can't go below two stripes, where they just touch. With stripes of 12, a
    // width of 120 gives a band of 108, and a width of 10 is raised to 24 and gives 12.
    this.rebuild({ width: Math.max(width, 2 * stripe) - stripe })
  }

  getStripeType(): CrosswalkStripeType {
    return this.getMetadata<CrosswalkStripeType>(kvrMeta.stripeType) ?? crosswalkStripeType.horizontal
  }
  /** The bars get the usual sizes of the new type. */
  setStripeType(type: CrosswalkStripeType): void {
    // A type that isn't a key of crosswalkStripeType changes nothing.
    if (!Object.hasOwn(crosswalkStripeType, type)) return
    // For a type without bars this is undefined, and both sizes are then stored as undefined.
    const bars = usualBars[type]
    this.store({
      [kvrMeta.stripeType]: type,
      [kvrMeta.insideStripeWidth]: bars?.width,
      [kvrMeta.insideGapWidth]: bars?.gap,
    })
    this.rebuild()
  }
  getStripeColor(): string {
    // An empty string counts as missing too.
    return this.getMetadata<string>(kvrMeta.stripeColor) || Color.black
  }
  setStripeColor(color: string): void {
    this.setMetadata(kvrMeta.stripeColor, color)
    this.rebuild()
  }

  getOutsideStripeWidth(): number {
    const width = Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? '')
    // A missing attribute parses to NaN, which fails the comparison and leads to the default. A
    // width of 0 is kept.
    return width >= 0 ? width : OUTSIDE_STRIPE_WIDTH
  }
  /** The stripes stay where they are, unless they would overlap. */
  setOutsideStripeWidth(value: unknown): void {
    if (!isTypeofNumber(value)) return
    const width = withinLimits(value)
    // The stroke width goes first, since rebuild reads it for the drawing. The band is then at
    // least one stripe wide: a band of 20 with new stripes of 24 grows to 24.
    this.setLineWidth(width)
    this.rebuild({ width: Math.max(this.getBand().width, width) })
  }
  getInsideStripeWidth(): number | undefined {
    // A stored 0 is used as it is. The usual size steps in only when readWidth finds no usable
    // number.
    return this.readWidth(kvrMeta.insideStripeWidth) ?? usualBars[this.getStripeType()]?.width
  }
  setInsideStripeWidth(width: unknown): void {
    this.writeWidth(kvrMeta.insideStripeWidth, width)
  }
  getInsideGapWidth(): number | undefined {
    return this.readWidth(kvrMeta.insideGapWidth) ?? usualBars[this.getStripeType()]?.gap
  }
  setInsideGapWidth(width: unknown): void {
    this.writeWidth(kvrMeta.insideGapWidth, width)
  }
  private readWidth(key: string): number | undefined {
    const width = this.getMetadata(key)
    // A negative value or one that isn't a number counts as not stored.
    return isTypeofNumber(width) && width >= 0 ? width : undefined
  }
  private writeWidth(key: string, width: unknown): void {
    if (!isTypeofNumber(width)) return
    this.setMetadata(key, withinLimits(width))
    this.rebuild()
  }

  private get background(): Element | null | undefined {
    // Relies on createBackground putting the rectangle before its mask, and on createStripes
    // putting both before the stripes.
    return this.getComponent(role.crosswalkStripes)?.firstElementChild
  }
  private getBackgroundOpacity(): string | null {
    return this.background?.getAttribute(svgAttr.fillOpacity) ?? null
  }
  /** Percent. The stripes themselves stay opaque. */
  getTransparency(): number {
    const opacity = Number.parseFloat(this.getBackgroundOpacity() ?? '')
    // An opacity of 0.25 reads as 75. Without the attribute the background is opaque, so the
    // answer is 0.
    return Number.isNaN(opacity) ? 0 : 100 - 100 * opacity
  }
  setTransparency(value: unknown): void {
    const percent = Number(value)
    // What is no number or outside 0 to 100 becomes 0 and not the nearest bound: 120 gives 0.
    const transparency = percent >= 0 && percent <= 100 ? percent : 0
    // Written straight to the element without a redraw. Later redraws pick it up from there.
    this.background?.setAttribute(svgAttr.fillOpacity, String(1 - transparency / 100))
  }

  // Changing a crosswalk by its handles.

  override getPosition(): PosnCrosswalk {
    const [core, coreWidth, coreTop, coreBottom] = LINES.map((name) => this.getLine(name)!.getPosition())
    return new PosnCrosswalk({ core, coreWidth, coreTop, coreBottom })
  }
  override setPosition(record: _PosnBase): void {
    // The derived lines are restored along with the core, because rebuild takes width and reaches
    // from them. Restoring the core alone would keep the lengths of the change being undone.
    for (const name of LINES) this.getLine(name)!.setPosition((record as PosnCrosswalk)[name])
    this.rebuild()
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const band = this.getBand()
    // The handles of the core come first, then one for each of ENDS, all made from the same
    // reading of the band.
    return [...this.coreAgent.getDragHandleDefs(), ...ENDS.map((end) => makeHandle(this, end, band))]
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    dragByHandle(this, start, handle, dx, dy, options)
  }
}

registerShape(agentName.crosswalk, Crosswalk)
