import { kvrMeta, svgAttr, textPosition } from '../../../tenum'
import type { GeomPoint, LineLike, PointLike } from '../../../utility/GeomPoint'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { Measurement } from '../../../utility/Measurement'
import { parseBoolean } from '../../../utility/Utility'
import { round } from '../../../utility/UtilityMath'
import { setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinSegmentEdits } from '../../mixins/_MixinSegmentEdits'
import { _MixinText } from '../../mixins/_MixinText'
import type { PathCore } from '../../pathCore'
import { _ShapeBase } from '../../ShapeBase'
import { findPlacement } from '../../symbol/group/seen'
import type { MenuItem, ShapeCommand } from '../../types'
import { createProfile } from './profiles'
import { SeenPath, scaleAcross } from './seenPath'

/** The path that the line is drawn along. */
export interface AxialCore extends PathCore {
  setPointStart(point: PointLike): void
  setPointStop(point: PointLike): void
}

const TEXT_BACKGROUND = '#FFFFFF'

/** What is made along an open path that the user draws and edits, with a text or its length beside it. */
export abstract class AlongPath extends compose(
  _ShapeBase,
  _MixinCore,
  _MixinLifeCycle,
  _MixinText,
  _MixinSegmentEdits,
) {
  /** The ends that an aligned line had before. */
  private unalignedEnds?: LineLike

  get path(): AxialCore {
    return agentOf<AxialCore>(this.core)
  }

  override initStart(): boolean {
    return this.initCoreMixin() && typeof this.path.setPointStart === 'function'
  }

  getLength(): number {
    return this.path.getLength()
  }
  /** In a group: how long the path is there. */
  protected getSeenPath(): SeenPath | undefined {
    const placement = findPlacement(this.node)
    return placement && new SeenPath(this.path.getGeomPolyArc(), placement)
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

  override refreshNonCoreElements(): void {
    if (this.getShowLength()) this.writeLength()
    this.refreshTextPlacement()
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
  protected writeLength(): void {
    const seen = this.getSeenPath()
    // The transforms of groups are rounded themselves.
    const length = seen ? round(seen.getLength(), 3) : this.getLength()
    if (!(length > 0) && !this.hasTextContent()) return
    const text = Measurement.format(Measurement.convertFromStandardUnits(length))
    if (text !== this.getTextContent()) super.setTextContent(text)
  }
  override onUOMChange(): void {
    if (this.getShowLength()) this.writeLength()
  }
  /** After the group that it is in was placed anew: what tells its length follows. */
  followGroup(): void {
    if (this.getShowLength()) this.writeLength()
  }

  override createTextChild(): SVGElement | undefined {
    const child = super.createTextChild()
    this.getTextAgent()?.setBackgroundColor(TEXT_BACKGROUND)
    return child
  }

  /** For a copy whose path the matrix has placed already: what lies along a path is scaled across it. */
  override transformStrokeWidth(matrix: AffineMatrix): void {
    const { determinant } = Matrix.from(matrix)
    if (!determinant) return
    const back = scaleAcross(this.path.getGeomPolyArc(), Matrix.from(matrix).inverse())
    super.transformStrokeWidth(Matrix.scaling(1 / back))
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
    const core = createProfile(
      profile,
      this.path,
      Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? '') || 0,
    )
    if (!core) return
    setShapeStrokeSelectionLine(core)
    core.setAttribute(svgAttr.fill, 'none')
    this.core.replaceWith(core)
    this.core = core
  }

  // ── What the editor asks of it.

  override isGroupable(): boolean {
    return true
  }
  override supportsMeasurementPointSnap(): boolean {
    return true
  }
  override canSetProfile(): boolean {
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
