/*
 * Makes the parts that are seen from the core path and the metadata of the line. Setters store a
 * value and then refresh, and the refresh builds arrowheads, the trimmed line and the ticks before
 * it places the text. The lengths of the arrowheads are kept in two fields, which the trimming and
 * the ticks both read, so they must be set first. While the length is shown, it owns the text, and
 * other texts are turned away.
 */
import { kvrMeta, Limits, role, svgAttr, terminatorType, textPosition } from '../../../tenum'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { BoxLike } from '../../../utility/GeomRect'
import { Measurement } from '../../../utility/Measurement'
import { parseBoolean } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'
import { boxAround, polygonBox } from '../../partBoxes'
import { replacePart } from '../../parts'
import { createTerminator, getMaximumWidth } from '../terminator/create'
import { AxialBase } from './base'
import { placeText } from './textPlace'
import { ticksPathData } from './ticks'

const TEXT_BACKGROUND = '#FFFFFF'

/** Draws what is seen of a line: the line itself, arrowheads, tick marks and the text beside it. */
export abstract class DecoratedLine extends AxialBase {
  /** How much of the line the arrowheads cover, in inches. */
  startTerminatorLength = 0
  stopTerminatorLength = 0

  /**
   * The length is written before the text is placed, because the place depends on how long the
   * text is.
   */
  override refreshNonCoreElements(): void {
    this.refreshTerminators()
    if (this.getShowLength()) this.writeLength()
    this.refreshTextPlacement()
  }

  /**
   * In line widths: a line of width 2 has arrowheads of 12 by default and of at least 6.
   */
  override getTerminatorProportions() {
    return { least: 3, usual: 6 }
  }
  /**
   * Arrowheads come first, since the line is cut back by what they really cover, which is 0 where
   * none was made.
   */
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
    // Keeps the parts in the order listed: a new one goes in right behind the last one present,
    // and a part that is absent leaves that place unchanged.
    for (const [name, part] of Object.entries(parts))
      last = replacePart(this.node, name, part, (made) => last.after(made)) ?? last
  }
  /** As wide as the line has room for, or none at all. */
  private makeTerminator(end: string) {
    const [lineWidth, style] = [this.getLineWidth(), this.getTerminatorStyle()]
    // Two line widths are kept free so that some line stays visible. A line of length 100 and
    // width 2 leaves 96, or 48 for each of two arrowheads.
    const free = this.getLength() - 2 * lineWidth
    const room = this.getTerminatorType() === terminatorType.both ? free / 2 : free
    const width = Math.min(this.getTerminatorWidth() ?? 0, getMaximumWidth(room, style))
    const isStart = end === role.startTerminator
    const tip = isStart ? this.getPointStart() : this.getPointStop()
    // Too narrow an arrowhead is left out rather than drawn thinner than three line widths.
    if (!tip || width < this.getTerminatorProportions().least * lineWidth) return undefined
    return createTerminator({
      tip,
      // A function, because the length at which the direction is wanted comes from
      // createTerminator.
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
    // An arrowhead of length 12 on a line of width 2 keeps ticks 15 away from the end. Without one
    // the clearance is 0, so a tick can stand on the end itself.
    const clearance = (terminator: number) => (terminator ? terminator + 1.5 * lineWidth : 0)
    const d = ticksPathData(this.path.getGeomPolyArc(), {
      interval: this.getIntervalWidth() ?? 0,
      length: this.getTickLength(),
      startClearance: clearance(this.startTerminatorLength),
      stopClearance: clearance(this.stopTerminatorLength),
    })
    if (!d) return undefined
    const marks = createSvgElement('path', role.intervalMarks)
    // Set on the marks themselves, so that a dashed line doesn't hand its pattern down to them.
    // They are a third as thick as the line, but at least 0.1.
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
    // For a line width of 2: 20 without arrowheads, 12 with arrowheads of 12, 10 with arrowheads
    // of 6, and again 20 with arrowheads of 40.
    const most = Math.max(this.getTerminatorWidth() ?? 0, 5 * lineWidth)
    return this.getTerminatorType() === terminatorType.none ? 10 * lineWidth : Math.min(10 * lineWidth, most)
  }

  getShowInterval(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.showInterval))
  }
  setShowInterval(on: unknown): void {
    this.setMetadata(kvrMeta.showInterval, parseBoolean(on))
    const width = this.getIntervalWidth()
    // A missing, zero or negative distance becomes one unit of the current measure, 12 inches for
    // feet. This happens even when the ticks are switched off.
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
    // Wider lines are held to the limit, so the width has to be read back below and not taken from
    // the argument.
    super.setLineWidth(Math.min(width, Measurement.convertToStandardUnits(Limits.maxLineWidth)))
    if (noRefresh) return
    const terminator = this.getTerminatorWidth() ?? 0
    const hasTerminators = this.getTerminatorType() !== terminatorType.none
    const least = this.getTerminatorProportions().least * this.getLineWidth()
    // Going from width 2 to 5 with arrowheads of 6 raises them to 15. With noRefresh this step is
    // skipped as well.
    if (hasTerminators && terminator < least) this.setTerminatorWidth(least)
    this.refreshNonCoreElements()
  }
  /**
   * Arrowheads are made with the stroke colour as a value of their own, so a new colour means
   * making them again.
   */
  override setPrimaryColor(color: string | undefined): void {
    super.setPrimaryColor(color)
    this.refreshTerminators()
  }

  getShowLength(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.showLength))
  }
  setShowLength(on: unknown): void {
    // Stored first, because writeLength and the guard in setTextContent go by it. Switching off
    // clears the text.
    this.setMetadata(kvrMeta.showLength, parseBoolean(on))
    if (this.getShowLength()) this.writeLength()
    else super.setTextContent('')
  }
  /** While the length is shown, there is no other text. */
  override setTextContent(text: string): void {
    if (!this.getShowLength()) super.setTextContent(text)
  }
  /** A line that is still to be drawn has no text; one that has shrunk to nothing says so. */
  protected writeLength(): void {
    const length = this.getLength()
    // Written this way, a length that is not a number counts as none.
    if (!(length > 0) && !this.hasTextContent()) return
    const text = Measurement.format(Measurement.convertFromStandardUnits(length))
    // Goes past the override above, which would refuse it. An equal text isn't written again.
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
  /**
   * Hands placeText the sizes it has to keep clear of. Ticks count as the width of the line: with
   * ticks of 20 on a line of 2, the text stays off 20.
   */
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
    // The seen line is not asked, as it is a shortened copy of the core and lies within it.
    const parts = [role.core, role.startTerminator, role.stopTerminator, role.text]
    const boxes = parts.map((part) => this.getComponentAgent(part)?.getBoundingBox())
    boxes.push(polygonBox(this.getComponent(role.intervalMarks)))
    return boxAround(boxes)
  }
}
