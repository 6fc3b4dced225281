/*
 * Draws and edits an open line whose core path holds the geometry, while the seen line,
 * arrowheads, ticks and text are made from it. Setters store metadata or attributes and then
 * refresh; the refresh makes the arrowheads first, because the trimmed line and the ticks depend
 * on the lengths they cover. Closing turns the line into another shape under the same id, with
 * commands for undo. Dimension lines and direction arrows are the same line, set up with sizes of
 * their own.
 */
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
import type { BoxLike } from '../../../utility/GeomRect'
import type { AffineMatrix } from '../../../utility/Matrix'
import { Measurement } from '../../../utility/Measurement'
import { parseBoolean } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _MixinStrokeOnly } from '../../mixins/_MixinStrokeOnly'
import { _MixinTerminators } from '../../mixins/_MixinTerminators'
import { _MixinViewVisibility } from '../../mixins/_MixinViewVisibility'
import { boxAround, polygonBox } from '../../partBoxes'
import { replacePart } from '../../parts'
import { Cluster } from '../../symbol/cluster'
import type { ShapeCommand } from '../../types'
import { getViewFontSize } from '../../viewFontSize'
import { createClosedPolyArcShapeWithAxis } from '../closedPolyArc/create'
import { createTerminator, getMaximumWidth } from '../terminator/create'
import { AlongPath } from './alongPath'
import { placeText } from './textPlace'
import { ticksPathData } from './ticks'

/**
 * Later mixins and the class itself override what AlongPath brings, so super calls below go down
 * this chain.
 */
const Base = compose(AlongPath, _MixinLineStyle, _MixinStrokeOnly, _MixinTerminators, _MixinViewVisibility)

/** Inches, where no view says how large texts are. */
const SIZES = { meters: { line: 1.25 / 2.54, terminator: 30 / 2.54 }, feet: { line: 0.5, terminator: 12 } }

/** An open line that the user draws: straight, bent or connected, with what stands on it. */
export class Axial extends Base {
  override version = 3
  /** How much of the line the arrowheads cover, in inches. */
  startTerminatorLength = 0
  stopTerminatorLength = 0
  override propertyUI = 'AxialPropertyUI'

  // ── A line and its parts: the path itself is only there to be hit, what is seen is made along it.

  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.terminatorType, terminatorType.none)
    this.setMetadata(kvrMeta.showLength, false)
    this.setMetadata(kvrMeta.showInterval, false)
    this.initializeTextPosition(textPosition.topMiddle)
    // The width follows the text size of the view: size 10 gives 2. Without one, the width isn't
    // touched.
    const size = this.getInitialFontSize()
    if (size) this.setLineWidth(size / 5)
    return true
  }
  override upgrade(storedVersion: number): boolean {
    // Before version 2 there was no such setting, so old lines are stored without ticks.
    if (storedVersion < 2) this.setMetadata(kvrMeta.showInterval, false)
    // Done for any stored version: a butt cap ends the stroke exactly at the end of the path,
    // where round or square ones would stick out.
    this.node.setAttribute(svgAttr.strokeLineCap, 'butt')
    return true
  }

  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }

  // ── Draws what is seen of a line: the line itself, arrowheads, tick marks and the text beside it.

  override refreshNonCoreElements(): void {
    this.refreshTerminators()
    super.refreshNonCoreElements()
  }

  override getTerminatorProportions() {
    // Counted in line widths, so a line of width 2 gets 12 by default and not less than 6.
    return { least: 3, usual: 6 }
  }
  override refreshTerminators(): void {
    const start = this.hasTerminatorAtStart() ? this.makeTerminator(role.startTerminator) : undefined
    const stop = this.hasTerminatorAtStop() ? this.makeTerminator(role.stopTerminator) : undefined
    // Both fields must be set before the line is trimmed and before makeTicks runs, as both read
    // them. An arrowhead that wasn't made counts as 0, and the line is then seen up to its end.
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
    // New parts are put behind the last one present, which keeps line, arrowheads and marks in
    // this order, also when one in the middle appears later.
    for (const [name, part] of Object.entries(parts))
      last = replacePart(this.node, name, part, (made) => last.after(made)) ?? last
  }
  /** As wide as the line has room for, or none at all. */
  private makeTerminator(end: string) {
    const [lineWidth, style] = [this.getLineWidth(), this.getTerminatorStyle()]
    const free = this.getLength() - 2 * lineWidth
    // With a length of 100 and a width of 2, 96 are free: 48 for each of two arrowheads, or all 96
    // for a single one.
    const room = this.getTerminatorType() === terminatorType.both ? free / 2 : free
    // The stored width is a wish. It isn't changed here, so arrowheads grow back when the line
    // gets longer.
    const width = Math.min(this.getTerminatorWidth() ?? 0, getMaximumWidth(room, style))
    const isStart = end === role.startTerminator
    const tip = isStart ? this.getPointStart() : this.getPointStop()
    // A line of 20 with arrowheads at both ends has only 8 for each. If what fits is narrower than
    // 6, there is no arrowhead at all.
    if (!tip || width < this.getTerminatorProportions().least * lineWidth) return undefined
    return createTerminator({
      tip,
      // Asked with a length from the end in question, so that the arrowhead can follow the
      // direction of a bent path.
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
    // A covered length of 12 at line width 2 gives 15. Zero stays zero, so that without an
    // arrowhead a tick may stand right at the end.
    const clearance = (terminator: number) => (terminator ? terminator + 1.5 * lineWidth : 0)
    const ticks = {
      interval: this.getIntervalWidth() ?? 0,
      length: this.getTickLength(),
      startClearance: clearance(this.startTerminatorLength),
      stopClearance: clearance(this.stopTerminatorLength),
    }
    const d = ticksPathData(this.path.getGeomPolyArc(), ticks, this.getSeenPath())
    // Without an interval, or when the ticks would be too dense, the path data is empty and any
    // old marks are removed by the caller.
    if (!d) return undefined
    const marks = createSvgElement('path', role.intervalMarks)
    // The marks would otherwise inherit dashes and thickness from the shape around them. A line of
    // width 2 has marks of about 0.67.
    writeAttributes(marks, {
      d,
      [svgAttr.strokeWidth]: Math.max(lineWidth / 3, 0.1),
      [svgAttr.strokeDashArray]: 'none',
      [svgAttr.strokeLineCap]: 'butt',
    })
    return marks
  }
  override followGroup(): void {
    // Ticks are worked out with getSeenPath as well as the path itself, so they are made again
    // here. A line without ticks is spared the work.
    if (this.getShowInterval()) this.refreshTerminators()
    super.followGroup()
  }
  /** Ticks are no wider than the arrowheads, unless those are small. */
  private getTickLength(): number {
    const lineWidth = this.getLineWidth()
    // At line width 2 the result lies between 10 and 20: arrowheads of 6 give 10, of 12 give 12,
    // and of 40 give 20.
    const most = Math.max(this.getTerminatorWidth() ?? 0, 5 * lineWidth)
    return this.getTerminatorType() === terminatorType.none ? 10 * lineWidth : Math.min(10 * lineWidth, most)
  }

  getShowInterval(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.showInterval))
  }
  setShowInterval(on: unknown): void {
    this.setMetadata(kvrMeta.showInterval, parseBoolean(on))
    const width = this.getIntervalWidth()
    // An interval that is unset or not above zero would give no ticks, so one unit of the current
    // measure is stored: 12 for feet.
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
    // The limit may make the line thinner than asked, which is why the code below reads the width
    // back.
    super.setLineWidth(Math.min(width, Measurement.convertToStandardUnits(Limits.maxLineWidth)))
    // Callers that pass noRefresh also keep the old arrowhead width and have to see to both
    // themselves.
    if (noRefresh) return
    const terminator = this.getTerminatorWidth() ?? 0
    const hasTerminators = this.getTerminatorType() !== terminatorType.none
    const least = this.getTerminatorProportions().least * this.getLineWidth()
    // From width 2 to 5, the least goes from 6 to 15, and arrowheads of 12 would vanish at the
    // next refresh if they didn't grow.
    if (hasTerminators && terminator < least) this.setTerminatorWidth(least)
    this.refreshNonCoreElements()
  }
  override setPrimaryColor(color: string | undefined): void {
    super.setPrimaryColor(color)
    // The colour was written into the arrowheads when they were made, so they don't follow the
    // shape by themselves.
    this.refreshTerminators()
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
    // The path is passed as a function, so placeText needs to know only distances along it.
    return placeText(text, (distance, normal) => this.path.getAlignmentAtLength(distance, normal))
  }

  /** All of it comes from the geometry and the fonts, so the shape need not be in the page. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    // The seen line is left out because it runs within the core.
    const parts = [role.core, role.startTerminator, role.stopTerminator, role.text]
    const boxes = parts.map((part) => this.getComponentAgent(part)?.getBoundingBox())
    boxes.push(polygonBox(this.getComponent(role.intervalMarks)))
    return boxAround(boxes)
  }

  /** Replaces the line by a closed shape with the same id; the commands that undo it join the list. */
  closePath(commands: ShapeCommand[]): void {
    const shape = this.createClosedShape()
    // A path without ends can't be closed. Nothing has been deleted yet, so line and list stay as
    // they were.
    if (!shape) return
    const { diagramManager, command } = kavri
    // Has to be read before the loop takes the line out of its layer.
    const layerName = this.getParentLayerName()
    this.deletionCommandsPrepare(commands)
    // Shapes that have already left the page, for example along with another one, aren't deleted
    // twice.
    for (const { svgShape } of commands) if (svgShape?.isConnected) diagramManager.shapeDelete(svgShape)
    // Only now is the id free. Connections and lookups by id then find the new shape.
    shape.id = this.getId()
    diagramManager.shapeAddOrdered(shape)
    diagramManager.shapeSelectById(shape.id)
    commands.push(new command.ShapeAdd({ idShape: shape.id, layerName }))
  }
  private createClosedShape(): SVGElement | undefined {
    const loop = this.path.getGeomPolyArc()
    const [start, stop] = [loop.getPointStart(), loop.getPointStop()]
    if (!start || !stop) return undefined
    // For a path from 0,0 to 4,9 this adds the straight way back; ends that meet get no segment of
    // zero length.
    if (start.isNotEqual(stop)) loop.pushSegment(new GeomLine(stop, start))
    const shape = createClosedPolyArcShapeWithAxis(loop)
    const agent = agentOf(shape, Cluster)
    agent.setFillColor(TransparentColor)
    agent.setStrokeColor(this.getStrokeColor())
    agent.setLineWidth(this.getLineWidth())
    agent.setStrokePattern(this.getStrokePattern())
    // The length was that of the open path.
    if (this.getShowLength()) return shape
    // The text has to be there before its style is copied, as copyTextStyle gives up when the
    // target has no text agent.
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
    // Without the attribute this is NaN, which the next line skips, so the new shape keeps its own
    // size.
    const size = Number.parseFloat(text.node.getAttribute(svgAttr.fontSize) ?? '')
    if (size) target.setTextSize(size)
  }

  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    return this.cloneAroundCore(matrix)
  }
  /** Arrowheads keep their size in line widths. */
  override transformStrokeWidth(matrix: AffineMatrix): void {
    // Read before super changes it, since the ratio of the two widths is the scale for the
    // arrowheads.
    const before = this.getLineWidth()
    super.transformStrokeWidth(matrix)
    const width = this.getTerminatorWidth()
    // Scaled by 2, a line of width 2 with arrowheads of 12 ends up with 4 and 24. A width of zero
    // is skipped, as it would divide by zero.
    if (width && before) this.setMetadata(kvrMeta.terminatorWidth, (width * this.getLineWidth()) / before)
  }

  // ── Lines that show a length or a direction.

  /** For a line that the user draws with the dimension tool. */
  setupDimensionLine(): void {
    const fontSize = this.getInitialFontSize()
    const usual = Measurement.currentUom === 'meters' ? SIZES.meters : SIZES.feet
    // A text size of 10 gives a line of 1 with arrowheads of 12. Without a size, feet give 0.5 and
    // 12, and meters 1.25 cm and 30 cm, turned into inches.
    const line = fontSize ? fontSize / 10 : usual.line
    this.setShowLength(true)
    this.setLineWidth(line)
    this.setTerminatorStyle(terminatorStyle.arrowSimple)
    // Comes after the style, because choosing a style brings in a usual width of six line widths,
    // which this replaces.
    this.setTerminatorWidth(fontSize ? 12 * line : usual.terminator)
  }

  /**
   * For the dimensions that other shapes show while they are edited, always as large on the screen. They
   * are no text of the diagram, and so don't choose its text size.
   */
  configureShapeDimensionLine(textPosition: number): void {
    const { diagramManager } = kavri
    // Has to be asked before setTextSize below, which may set the size for the whole diagram. If
    // there was none, it is cleared again at the end.
    const hadTextSize = diagramManager.getDefaultTextSize() !== undefined
    const pixel = diagramManager.getUserUnitsPerPixel()
    // Written as an attribute, past setLineWidth with its limit and its growing arrowheads. At
    // half a unit to the pixel, the sizes are 0.75, 3.5 and 6.5.
    this.setShapeAttr('stroke-width', 1.5 * pixel)
    this.present(customColor.dimensionLine, {
      [kvrMeta.terminatorType]: terminatorType.both,
      [kvrMeta.terminatorStyle]: terminatorStyle.arrowTriangleLine,
      [kvrMeta.terminatorWidth]: 7 * pixel,
      [kvrMeta.showLength]: true,
      [kvrMeta.textPosn]: textPosition,
    })
    // Needed because present only stores that the length is shown. It also makes the text, if
    // there is none yet, so the agent is fetched afterwards.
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
    // The length is switched off in the metadata alone, so a text that is already there isn't
    // cleared by this.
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
    // Comes last, as it makes the arrowheads and the trimmed line again, now from the metadata and
    // width set before.
    this.setPrimaryColor(color)
  }

  // ── What the editor asks of it.

  override getPropertyUI(): string {
    // A core with an editor of its own takes precedence over the usual one for lines.
    return this.path.getPropertyUI() ?? this.propertyUI
  }
  override hasViewVisibility(): boolean {
    return true
  }
  override canSetClosedPathProfile(): boolean {
    return true
  }
  override canConvertToStreet(): boolean {
    return true
  }
}

// Importing this module has this effect: groups that carry the axial name, such as those from
// createAxialShape, get this class as their agent.
registerShape(agentName.axial, Axial)
