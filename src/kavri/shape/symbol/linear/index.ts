/*
 * Ties a linear symbol's axis, template and metadata to the editor. The path holds the axis, the
 * template says what is drawn along it, and the metadata holds the width and the extents to both
 * sides. Methods that change one of these end in refreshNonCoreElements or leave that to their
 * caller, because the visible parts, and with them the bounding box, are derived and go stale
 * otherwise. Scaling and mirroring must change template and extents together, or the hit band and
 * the text would no longer fit the drawing.
 */
import { format, nls } from '../../../nls'
import { type _PosnBase, PosnSymbolLinear } from '../../../position'
import { agentName, type FlipType, kvrMeta, Limits, textPosition } from '../../../tenum'
import { features } from '../../../utility/Compatibility'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike, GeomRect } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { parseBoolean } from '../../../utility/Utility'
import { agentOf, MissingParts, registerShape, shapesIn } from '../../agents'
import { AlongPath } from '../../basic/axial/alongPath'
import { placeText } from '../../basic/axial/textPlace'
import type { DragHandleDef } from '../../DragHandleDef'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinFlip } from '../../mixins/_MixinFlip'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { boxAround } from '../../partBoxes'
import type { LinearPart } from '../../roles'
import type { DragOptions } from '../../types'
import { type Band, boxOfPart, conformToAxis } from './conform'
import { lengthenTemplate, mirrorTemplate, readInches, SOURCE, thickenLines, widenTemplate } from './template'

/**
 * The limit is kept in feet and lengths are in inches.
 */
const MAX_INCHES = Limits.maxSymbolLinearLength * 12

/** A symbol of the library that is drawn along a path: a guardrail, a track, a skid mark. */
export class SymbolLinear extends compose(AlongPath, _MixinFlip, _MixinTransparency) implements LinearPart {
  override version = 3

  override initNew(): boolean {
    this.initializeTextPosition(textPosition.topMiddle)
    return true
  }
  /** Older templates can't be read: such a symbol stays the picture that it is. */
  override upgrade(): boolean {
    const { unableToCompleteShapeInitialization, shapeUpgradeFailed } = nls.errorMessages
    throw new MissingParts(format(unableToCompleteShapeInitialization, { details: shapeUpgradeFailed }))
  }

  // ── All that is seen of it is made from the template and the axis, after every change of either.

  getSymbolSource(): SVGElement | undefined {
    return this.getComponent(SOURCE)
  }
  /** A copy of the symbol that is given this one's position takes nothing from it. */
  setSymbolSource(source: SVGElement): void {
    const present = this.getSymbolSource()
    // Where the symbol has no template yet, nothing is put in. An equal one is left in place, so
    // the given node stays free for its owner.
    if (!present?.isEqualNode(source)) present?.replaceWith(source)
  }
  /**
   * Read from the metadata at each call, so a change of the extents counts from the next refresh
   * on.
   */
  private getBand(): Band {
    return {
      extentPos: readInches(this, kvrMeta.symbolExtentPos),
      extentNeg: readInches(this, kvrMeta.symbolExtentNeg),
      drawAxis: parseBoolean(this.getMetadata('drawAxis')),
    }
  }
  private setExtents(extentPos: number, extentNeg: number): void {
    this.setMetadata(kvrMeta.symbolExtentPos, extentPos)
    this.setMetadata(kvrMeta.symbolExtentNeg, extentNeg)
  }

  private conformToAxis(): void {
    conformToAxis(this.node, this.path, this.getSymbolSource(), this.getBand())
  }
  override refreshNonCoreElements(): void {
    this.conformToAxis()
    super.refreshNonCoreElements()
  }
  /** What is made anew comes after the text: so it does from the start. */
  override createTextChild(): SVGElement | undefined {
    const child = super.createTextChild()
    this.conformToAxis()
    return child
  }
  override notifyStoring(): void {
    if (features.safari) this.refreshNonCoreElements()
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    // Measured from the parts as last laid; boxOfPart leaves out the template and the fill.
    return boxAround(shapesIn(this.node).map(boxOfPart))
  }
  override getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    const position = this.getTextPosition() ?? textPosition.topMiddle
    const { extentPos, extentNeg } = this.getBand()
    // The drawing may reach further on one side, so the text is placed as if it were symmetrical
    // with the extent of the text's own side. With extents 6 and 2, text at the top positions gets
    // a width of 12, other text one of 4.
    const pathWidth = 2 * (position <= textPosition.topRight ? extentPos : extentNeg)
    const beside = { pathLength: this.getLength(), pathWidth, startTerminator: 0, stopTerminator: 0 }
    return placeText({ position, size, length, ...beside }, (distance, normal) =>
      this.path.getAlignmentAtLength(distance, normal),
    )
  }

  // ── Changes of the axis.

  override getPosition(): PosnSymbolLinear {
    return new PosnSymbolLinear({ axis: this.path.getPosition()!, source: this.getSymbolSource() })
  }
  override setPosition(record: _PosnBase): void {
    const { axis, source } = record as PosnSymbolLinear
    // The template goes in before the axis is set, so whatever is laid from then on uses the new
    // one. A record without a source changes the axis alone.
    if (source) this.setSymbolSource(source)
    super.setPosition(axis)
  }

  /** A step that would make it too long is left out. */
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // Taken before the step, as the way back. The step itself is measured from the start record,
    // not from the step before it.
    const { axis: before } = this.getPosition()
    this.path.dragHandle((start as PosnSymbolLinear | undefined)?.axis, handle, dx, dy, options)
    if (this.isTooLong()) {
      this.path.setPosition(before)
      return
    }
    // The parts are laid anew first, because the box of the symbol is measured from them.
    this.refreshNonCoreElements()
    this.ensureInsideRectangle(kavri.diagramManager.rCanvasLimits)
  }
  override checkConstraints(): boolean {
    return !this.isTooLong() && super.checkConstraints()
  }
  private isTooLong(): boolean {
    // Rounded to whole inches: with a limit of 60000, a length of 60000.4 still passes and 60001
    // doesn't.
    return Math.round(this.getLength()) > MAX_INCHES
  }

  stretchTo(end: GeomPoint): void {
    this.setPointStop(end)
  }
  override getTurningBox(): GeomRect | undefined {
    return this.path.getTurningBox()
  }
  /** In place, about the middle of the axis. */
  override rotate(
    angleDeg: number,
    ptPivot = this.path.getAlignmentAtLength(this.getLength() / 2)?.ptAlign,
  ): void {
    super.rotate(angleDeg, ptPivot)
  }
  /** It never closes. */
  override setProfile(profile: string): void {
    if (profile !== 'closedpathcircle') super.setProfile(profile)
  }

  // ── Changes of the template.

  override flip(kind: FlipType): void {
    // Flipping the path doesn't move the drawing to its other side: an axis running to the right
    // looks the same when flipped vertically, yet posts above it must come below. changeSides does
    // that part.
    this.path.flip(kind)
    this.changeSides()
    this.refreshNonCoreElements()
  }
  private changeSides(): void {
    const { extentPos, extentNeg } = this.getBand()
    // Extents 6 and 2 become 2 and 6, in step with the mirrored template.
    if (extentPos !== extentNeg) this.setExtents(extentNeg, extentPos)
    mirrorTemplate(this.getSymbolSource())
  }

  getWidth(): number | undefined {
    return this.getMetadata(kvrMeta.symbolWidth)
  }
  /** Refused for a symbol that has no width to scale. */
  setWidth(width: number): boolean {
    // A missing width reads as 0 and gives Infinity or NaN, which the next line refuses, as it
    // does a factor of 0 or below. From 8 to 16 the factor is 2, and extents 6 and 2 become 12 and
    // 4.
    const factor = width / readInches(this, kvrMeta.symbolWidth)
    if (!(factor > 0 && Number.isFinite(factor))) return false
    if (factor === 1) return true
    const { extentPos, extentNeg } = this.getBand()
    widenTemplate(this.getSymbolSource(), factor)
    this.setMetadata(kvrMeta.symbolWidth, width)
    this.setExtents(extentPos * factor, extentNeg * factor)
    this.refreshNonCoreElements()
    return true
  }
  /**
   * Scales spacing and line widths on top of what setWidth does. The last two steps lay nothing
   * anew, so the caller has to refresh afterwards.
   */
  scaleSymbolSource(along: number, across: number): void {
    this.setWidth(readInches(this, kvrMeta.symbolWidth) * across)
    const source = this.getSymbolSource()
    if (along > 0 && Number.isFinite(along) && along !== 1) lengthenTemplate(source, along)
    if (across > 0 && Number.isFinite(across) && across !== 1) thickenLines(source, across)
  }

  /** As it was seen in its group. */
  override cloneAsTopLevelShape(values: AffineMatrix): SVGElement | undefined {
    const copy = this.cloneAroundCore(values)
    if (!copy) return undefined
    const symbol = agentOf(copy, SymbolLinear)
    const matrix = Matrix.from(values)
    const length = this.getLength()
    // The point halfway along the axis and the one a unit beside it; how far apart the matrix
    // takes them is the scale across the axis.
    const [onAxis, beside] = [0, 1].map(
      (normal) => this.path.getAlignmentAtLength(length / 2, normal)?.ptAlign,
    )
    const across = onAxis && beside ? matrix.apply(onAxis).distance(matrix.apply(beside)) : 1
    // For a matrix that scales by 2 and -3, an axis of 100 becomes 200 and a width of 8 becomes
    // 24. The spacing doubles with the length, so the number of posts stays 11.
    symbol.scaleSymbolSource(nearOne(symbol.getLength() / length), nearOne(across))
    // A negative determinant means that the group mirrored its content, which distances alone
    // can't show.
    if (matrix.determinant < 0) symbol.changeSides()
    symbol.refreshNonCoreElements()
    return copy
  }

  // ── What the editor asks of it.

  override getPropertyUI(): string {
    if (this.core.localName === 'line') return 'LinearSymbolLinePropertyUI'
    // A core that is no path counts as a single piece, whatever its segments.
    const isSingle = this.core.localName !== 'path' || this.path.getGeomSegments().length <= 1
    return isSingle ? 'LinearSymbolArcPropertyUI' : 'LinearSymbolMultiSegmentPropertyUI'
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  override getManifestData(): object | undefined {
    const data = this.getMetadata(kvrMeta.data)
    const text = this.getTextAgent()?.getTextContent()
    // Without data there is no entry, even if the symbol has a text.
    return data ? { source: this.getMetadata(kvrMeta.source), data, text } : undefined
  }
}

/** A group that was only moved and turned scales nothing. */
const nearOne = (factor: number) => (Math.abs(factor - 1) < 1e-6 ? 1 : factor)

registerShape(agentName.symbolLinear, SymbolLinear)
