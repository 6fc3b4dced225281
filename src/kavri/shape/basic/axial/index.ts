import { kavri } from '../../../kavri'
import {
  agentName,
  customColor,
  kvrMeta,
  Limits,
  role,
  strokePattern,
  svgAttr,
  type TerminatorStyle,
  type TerminatorType,
  TransparentColor,
  terminatorStyle,
  terminatorType,
  textPosition,
} from '../../../tenum'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint, LineLike, PointLike } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { Measurement } from '../../../utility/Measurement'
import { parseBoolean } from '../../../utility/Utility'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { writeAttributes } from '../../elements'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinSegmentEdits } from '../../mixins/_MixinSegmentEdits'
import { _MixinStrokeOnly } from '../../mixins/_MixinStrokeOnly'
import { _MixinTerminators } from '../../mixins/_MixinTerminators'
import { _MixinText } from '../../mixins/_MixinText'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { boxAround, polygonBox } from '../../partBoxes'
import { replacePart } from '../../parts'
import type { PathCore } from '../../pathCore'
import { _ShapeBase } from '../../ShapeBase'
import type { Cluster } from '../../symbol/cluster'
import type { MenuItem, ShapeCommand } from '../../types'
import { getViewFontSize } from '../../viewFontSize'
import { createClosedPolyArcShapeWithAxis } from '../closedPolyArc/create'
import { createTerminator, getMaximumWidth } from '../terminator/create'
import { createProfile } from './profiles'
import { placeText } from './textPlace'
import { ticksPathData } from './ticks'

const Base = compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinLineStyle,
  _MixinStrokeOnly,
  _MixinTerminators,
  _MixinViewVisibility,
  _MixinSegmentEdits,
)

/** The path that the line is drawn along. */
export interface AxialCore extends PathCore {
  setPointStart(point: PointLike): void
  setPointStop(point: PointLike): void
}

const TEXT_BACKGROUND = '#FFFFFF'

/** Inches, where no view says how large texts are. */
const SIZES = { meters: { line: 1.25 / 2.54, terminator: 30 / 2.54 }, feet: { line: 0.5, terminator: 12 } }

/** An open line that the user draws: straight, bent or connected, with what stands on it. */
export class Axial extends Base {
  override version = 3
  /** How much of the line the arrowheads cover, in inches. */
  startTerminatorLength = 0
  stopTerminatorLength = 0
  override propertyUI = 'AxialPropertyUI'
  /** The ends that an aligned line had before. */
  private unalignedEnds?: LineLike

  // ── A line and its parts: the path itself is only there to be hit, what is seen is made along it.

  get path(): AxialCore {
    return agentOf<AxialCore>(this.core)
  }

  override initStart(): boolean {
    return this.initCoreMixin() && typeof this.path.setPointStart === 'function'
  }
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.terminatorType, terminatorType.none)
    this.setMetadata(kvrMeta.showLength, false)
    this.setMetadata(kvrMeta.showInterval, false)
    this.initializeTextPosition(textPosition.topMiddle)
    const size = this.getInitialFontSize()
    if (size) this.setLineWidth(size / 5)
    return true
  }
  override upgrade(storedVersion: number): boolean {
    if (storedVersion < 2) this.setMetadata(kvrMeta.showInterval, false)
    this.node.setAttribute(svgAttr.strokeLineCap, 'butt')
    return true
  }

  getLength(): number {
    return this.path.getLength()
  }
  getPointStart(): GeomPoint | null {
    return this.path.getPointStart()
  }
  getPointStop(): GeomPoint | null {
    return this.path.getPointStop()
  }
  setPointStart(point: PointLike): void {
    this.path.setPointStart(point)
    this.refreshNonCoreElements()
  }
  setPointStop(point: PointLike): void {
    this.path.setPointStop(point)
    this.refreshNonCoreElements()
  }
  override offset(dx: number, dy: number): void {
    this.path.offset(dx, dy)
    this.refreshNonCoreElements()
  }

  override getSupportedTextPositions(): number[] {
    const { topLeft, topMiddle, topRight, bottomRight, bottomMiddle, bottomLeft } = textPosition
    return [topLeft, topMiddle, topRight, bottomRight, bottomMiddle, bottomLeft]
  }
  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }

  // ── Draws what is seen of a line: the line itself, arrowheads, tick marks and the text beside it.

  override refreshNonCoreElements(): void {
    this.refreshTerminators()
    if (this.getShowLength()) this.writeLength()
    this.refreshTextPlacement()
  }

  override getTerminatorProportions() {
    return { least: 3, usual: 6 }
  }
  override refreshTerminators(): void {
    const start = this.hasTerminatorAtStart() ? this.makeTerminator(role.startTerminator) : undefined
    const stop = this.hasTerminatorAtStop() ? this.makeTerminator(role.stopTerminator) : undefined
    this.startTerminatorLength = start?.length ?? 0
    this.stopTerminatorLength = stop?.length ?? 0
    const line = this.path.copyTrimmedShape(
      this.startTerminatorLength,
      this.stopTerminatorLength,
      role.visibleCore,
    )
    let last = this.core
    const parts = {
      [role.visibleCore]: line,
      [role.startTerminator]: start?.terminator,
      [role.stopTerminator]: stop?.terminator,
      [role.intervalMarks]: this.makeTicks(),
    }
    for (const [name, part] of Object.entries(parts))
      last = replacePart(this.node, name, part, (made) => last.after(made)) ?? last
  }
  /** As wide as the line has room for, or none at all. */
  private makeTerminator(end: string) {
    const [lineWidth, style] = [this.getLineWidth(), this.getTerminatorStyle()]
    const free = this.getLength() - 2 * lineWidth
    const room = this.getTerminatorType() === terminatorType.both ? free / 2 : free
    const width = Math.min(this.getTerminatorWidth() ?? 0, getMaximumWidth(room, style))
    const isStart = end === role.startTerminator
    const tip = isStart ? this.getPointStart() : this.getPointStop()
    if (!tip || width < this.getTerminatorProportions().least * lineWidth) return undefined
    return createTerminator({
      tip,
      angleAt: (length) => (isStart ? this.path.getStartAngle(length) : this.path.getStopAngle(length)),
      width,
      style,
      lineWidth,
      color: this.getStrokeColor(),
      role: end,
    })
  }

  private makeTicks(): SVGElement | undefined {
    if (!this.getShowInterval()) return undefined
    const lineWidth = this.getLineWidth()
    const clearance = (terminator: number) => (terminator ? terminator + 1.5 * lineWidth : 0)
    const d = ticksPathData(this.path.getGeomPolyArc(), {
      interval: this.getIntervalWidth() ?? 0,
      length: this.getTickLength(),
      startClearance: clearance(this.startTerminatorLength),
      stopClearance: clearance(this.stopTerminatorLength),
    })
    if (!d) return undefined
    const marks = createSvgElement('path', role.intervalMarks)
    writeAttributes(marks, {
      d,
      [svgAttr.strokeWidth]: Math.max(lineWidth / 3, 0.1),
      [svgAttr.strokeDashArray]: 'none',
      [svgAttr.strokeLineCap]: 'butt',
    })
    return marks
  }
  /** Ticks are no wider than the arrowheads, unless those are small. */
  private getTickLength(): number {
    const lineWidth = this.getLineWidth()
    const most = Math.max(this.getTerminatorWidth() ?? 0, 5 * lineWidth)
    return this.getTerminatorType() === terminatorType.none ? 10 * lineWidth : Math.min(10 * lineWidth, most)
  }

  getShowInterval(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.showInterval))
  }
  setShowInterval(on: unknown): void {
    this.setMetadata(kvrMeta.showInterval, parseBoolean(on))
    const width = this.getIntervalWidth()
    if (!(width && width > 0)) this.setMetadata(kvrMeta.intervalWidth, Measurement.convertToStandardUnits(1))
    this.refreshNonCoreElements()
  }
  getIntervalWidth(): number | undefined {
    return this.getMetadata(kvrMeta.intervalWidth)
  }
  setIntervalWidth(width: number): void {
    this.setMetadata(kvrMeta.intervalWidth, width)
    this.refreshNonCoreElements()
  }

  /** Arrowheads that the new width would hide grow with it. */
  override setLineWidth(width: number, noRefresh = false): void {
    super.setLineWidth(Math.min(width, Measurement.convertToStandardUnits(Limits.maxLineWidth)))
    if (noRefresh) return
    const terminator = this.getTerminatorWidth() ?? 0
    const hasTerminators = this.getTerminatorType() !== terminatorType.none
    const least = this.getTerminatorProportions().least * this.getLineWidth()
    if (hasTerminators && terminator < least) this.setTerminatorWidth(least)
    this.refreshNonCoreElements()
  }
  override setPrimaryColor(color: string | undefined): void {
    super.setPrimaryColor(color)
    this.refreshTerminators()
  }

  getShowLength(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.showLength))
  }
  setShowLength(on: unknown): void {
    this.setMetadata(kvrMeta.showLength, parseBoolean(on))
    if (this.getShowLength()) this.writeLength()
    else super.setTextContent('')
  }
  /** While the length is shown, there is no other text. */
  override setTextContent(text: string): void {
    if (!this.getShowLength()) super.setTextContent(text)
  }
  /** A line that is still to be drawn has no text; one that has shrunk to nothing says so. */
  private writeLength(): void {
    const length = this.getLength()
    if (!(length > 0) && !this.hasTextContent()) return
    const text = Measurement.format(Measurement.convertFromStandardUnits(length))
    if (text !== this.getTextContent()) super.setTextContent(text)
  }
  override onUOMChange(): void {
    if (this.getShowLength()) this.writeLength()
  }

  override createTextChild(): SVGElement | undefined {
    const child = super.createTextChild()
    this.getTextAgent()?.setBackgroundColor(TEXT_BACKGROUND)
    return child
  }
  override getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    const lineWidth = this.getLineWidth()
    const terminatorWidth = this.getTerminatorWidth() ?? 0
    const text = {
      position: this.getTextPosition() ?? textPosition.topMiddle,
      size,
      length,
      pathLength: this.getLength(),
      pathWidth: this.getShowInterval() ? Math.max(this.getTickLength(), lineWidth) : lineWidth,
      startTerminator: this.hasTerminatorAtStart() ? terminatorWidth : 0,
      stopTerminator: this.hasTerminatorAtStop() ? terminatorWidth : 0,
    }
    return placeText(text, (distance, normal) => this.path.getAlignmentAtLength(distance, normal))
  }

  /** All of it comes from the geometry and the fonts, so the shape need not be in the page. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const parts = [role.core, role.startTerminator, role.stopTerminator, role.text]
    const boxes = parts.map((part) => this.getComponentAgent(part)?.getBoundingBox())
    boxes.push(polygonBox(this.getComponent(role.intervalMarks)))
    return boxAround(boxes)
  }

  // ── Changes of the path as a whole. Those on the menu answer the command that undoes them.

  onProfileSet(profile: string): ShapeCommand[] {
    return this.editCore((line) => line.setProfile(profile))
  }
  /** A core that can't be split becomes a path of two segments. */
  override splitSegment(segment: number): ShapeCommand[] {
    return this.core.localName === 'line' ? this.onProfileSet('doublearc') : super.splitSegment(segment)
  }

  /** The line keeps its ends, its look and its text. */
  setProfile(profile: string): void {
    const core = createProfile(profile, this.path, this.getLineWidth())
    if (!core) return
    setShapeStrokeSelectionLine(core)
    core.setAttribute(svgAttr.fill, 'none')
    this.core.replaceWith(core)
    this.core = core
  }

  /** Replaces the line by a closed shape with the same id; the commands that undo it join the list. */
  closePath(commands: ShapeCommand[]): void {
    const shape = this.createClosedShape()
    if (!shape) return
    const { diagramManager, command } = kavri
    const layerName = this.getParentLayerName()
    this.deletionCommandsPrepare(commands)
    for (const { svgShape } of commands) if (svgShape?.isConnected) diagramManager.shapeDelete(svgShape)
    shape.id = this.getId()
    diagramManager.shapeAddOrdered(shape)
    diagramManager.shapeSelectById(shape.id)
    commands.push(new command.ShapeAdd({ idShape: shape.id, layerName }))
  }
  private createClosedShape(): SVGElement | undefined {
    const loop = this.path.getGeomPolyArc()
    const [start, stop] = [loop.getPointStart(), loop.getPointStop()]
    if (!start || !stop) return undefined
    if (start.isNotEqual(stop)) loop.pushSegment(new GeomLine(stop, start))
    const shape = createClosedPolyArcShapeWithAxis(loop)
    const agent = agentOf<Cluster>(shape)
    agent.setFillColor(TransparentColor)
    agent.setStrokeColor(this.getStrokeColor())
    agent.setLineWidth(this.getLineWidth())
    agent.setStrokePattern(this.getStrokePattern())
    agent.setTextContent(this.getTextContent())
    this.copyTextStyle(agent)
    return shape
  }
  private copyTextStyle(shape: Cluster): void {
    const text = this.getTextAgent()
    const target = shape.getTextAgent()
    if (!text || !target) return
    target.setTextColor(text.getTextColor())
    target.setTextBold(text.getTextBold())
    target.setTextItalic(text.getTextItalic())
    const size = Number.parseFloat(text.node.getAttribute(svgAttr.fontSize) ?? '')
    if (size) target.setTextSize(size)
  }

  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    return this.cloneAroundCore(matrix)
  }

  // ── Lines that show a length or a direction.

  /** For a line that the user draws with the dimension tool. */
  setupDimensionLine(): void {
    const fontSize = this.getInitialFontSize()
    const usual = Measurement.currentUom === 'meters' ? SIZES.meters : SIZES.feet
    const line = fontSize ? fontSize / 10 : usual.line
    this.setShowLength(true)
    this.setLineWidth(line)
    this.setTerminatorStyle(terminatorStyle.arrowSimple)
    this.setTerminatorWidth(fontSize ? 12 * line : usual.terminator)
  }

  /**
   * For the dimensions that other shapes show while they are edited, always as large on the screen. They
   * are no text of the diagram, and so don't choose its text size.
   */
  configureShapeDimensionLine(textPosition: number): void {
    const { diagramManager } = kavri
    const hadTextSize = diagramManager.getDefaultTextSize() !== undefined
    const pixel = diagramManager.getUserUnitsPerPixel()
    this.setShapeAttr('stroke-width', 1.5 * pixel)
    this.present(customColor.dimensionLine, {
      [kvrMeta.terminatorType]: terminatorType.both,
      [kvrMeta.terminatorStyle]: terminatorStyle.arrowTriangleLine,
      [kvrMeta.terminatorWidth]: 7 * pixel,
      [kvrMeta.showLength]: true,
      [kvrMeta.textPosn]: textPosition,
    })
    this.writeLength()
    const text = this.getTextAgent()
    text?.setTextSize(13 * pixel)
    text?.setTextColor(customColor.dimensionText)
    text?.setBackgroundColor(TransparentColor)
    if (!hadTextSize) diagramManager.restoreTextSize(null)
  }

  /** For arrows that show a direction of travel, as large on the screen at any zoom. Sizes are in pixels. */
  configureZoomAwareArrow(
    lineWidth: number,
    type: TerminatorType,
    style: TerminatorStyle,
    terminatorWidth: number,
    color: string,
  ): void {
    const pixel = kavri.diagramManager.getUserUnitsPerPixel()
    this.setShapeAttr('stroke-width', lineWidth * pixel)
    this.present(color, {
      [kvrMeta.terminatorType]: type,
      [kvrMeta.terminatorStyle]: style,
      [kvrMeta.terminatorWidth]: terminatorWidth * pixel,
      [kvrMeta.showLength]: false,
    })
  }

  /** Whoever calls it says all, so nothing is held to the limits for users. */
  private present(color: string, metadata: Record<string, unknown>): void {
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(metadata)) this.setMetadata(key, value)
    this.setMetadata(kvrMeta.showInterval, false)
    this.setStrokePattern(strokePattern.solid)
    this.endMetaDataTransaction()
    this.setPrimaryColor(color)
  }

  // ── What the editor asks of it.

  override getPropertyUI(): string {
    return this.path.getPropertyUI() ?? this.propertyUI
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override isGroupable(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }
  override canSetProfile(): boolean {
    return true
  }
  override canSetClosedPathProfile(): boolean {
    return true
  }
  override canConvertToStreet(): boolean {
    return true
  }
  override getCustomMenuItems(point: GeomPoint): MenuItem[] {
    const items: MenuItem[] = []
    this.path.addCustomSegmentMenus(items, point)
    return items
  }

  override drawComplete(): void {
    super.drawComplete()
    this.refreshNonCoreElements()
  }
  override onShapeAdd(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  override onChangeUndo(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  override onChangeRedo(): boolean {
    this.refreshNonCoreElements()
    return true
  }
  override notifyAdded(isFirstTime?: boolean): void {
    super.notifyAdded(isFirstTime)
    if (this.getShowLength()) this.writeLength()
  }

  override isAlignable(): boolean {
    return !!this.getSymbolAlign()
  }
  override alignAtPoint(point: GeomPoint): boolean {
    super.alignAtPoint(point)
    return true
  }
  /** It is laid onto the axis instead. */
  override setAlignmentRotation(): boolean {
    return false
  }
  /** Lays the line onto the axis; without one, back to where it was before it was first aligned. */
  override setAlignmentAxis(axis: LineLike | undefined): boolean {
    const [ptStart, ptStop] = [this.getPointStart(), this.getPointStop()]
    if (axis && ptStart && ptStop) this.unalignedEnds ??= { ptStart, ptStop }
    const ends = axis ?? this.unalignedEnds
    if (!ends) return false
    this.path.setPointStart(ends.ptStart)
    this.path.setPointStop(ends.ptStop)
    this.refreshNonCoreElements()
    return true
  }
}

registerShape(agentName.axial, Axial)
