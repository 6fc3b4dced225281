/*
 * Draws and edits a road stripe whose pattern may change along its path. The path itself is kept
 * by the core line, while the sections and the handles at their breaks are kept in metadata; the
 * visible line and the drop targets are derived from these and made anew on a redraw. Edits end in
 * setSections, which stores, redraws and renews the handles, or, for steps of a drag and restored
 * positions, in refreshStripe, which leaves the handles alone. Sections store their start as a
 * fraction of the path's length, so a change of length has to recompute them if the breaks are to
 * stay in place.
 */
import type { _PosnBase } from '../../../position'
import { PosnFreeStripe } from '../../../position'
import type { BreakHandle } from '../../../streets/breakHandles'
import { breakHandles } from '../../../streets/breakHandles'
import { GeomStripe } from '../../../streets/GeomStripe'
import { keptEnds, keptSections } from '../../../streets/keptPlaces'
import { createPattern, isPaintable, patternIsDouble, sectionStop } from '../../../streets/patternSections'
import type { Editable, StripeSection } from '../../../streets/records'
import type { StripeLines } from '../../../streets/stripePatterns'
import type { StripePattern } from '../../../tenum'
import {
  agentName,
  CSS,
  HandleBehavior,
  HandleIndex,
  kvrMeta,
  role,
  stripePattern,
  strokePattern,
  svgAttr,
  Topic,
} from '../../../tenum'
import { publish } from '../../../topic'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { ParentChildTarget } from '../../../utility/ParentChildTarget'
import { isTypeofNumber, parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { registerShape } from '../../agents'
import { Axial } from '../../basic/axial'
import { changeShape } from '../../changeShape'
import { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinStripeTargets } from '../../mixins/_MixinStripeTargets'
import { replacePart } from '../../parts'
import type { DragOptions, DrawEvent, ShapeCommand, ShapeState } from '../../types'
import { _MixinStripes, type StripeHit } from '../common/_MixinStripes'
import { bandWidthUnder, createSectionBand } from '../common/marks'

/** A road stripe on its own, along any open path. */
export class FreeStripe extends compose(Axial, _MixinStripeTargets, _MixinStripes) {
  override version = 2
  /** The number of the selected section; undefined while the whole stripe is selected. */
  declare idSelectedComponent?: number
  override accept = ['stripeCmd', 'symbol']

  // The stripe as a shape.

  override upgrade(storedVersion: number): boolean {
    // Gives old stripes the line ends that createFreeStripeShape sets on new ones.
    if (storedVersion < 2) this.node.setAttribute(svgAttr.strokeLineCap, 'butt')
    return true
  }
  override initComplete(): boolean {
    // The rest only serves dragging and dropping, which a rasterizer has no use for.
    if (kavri.config.rasterizerMode) return true
    const target = new ParentChildTarget(this.node, { accept: this.accept })
    target.onDrop = (source, nodes, copy) => publish(Topic.onDropCommand, source, nodes, copy)
    target.onDraggingOver = () => publish(Topic.activateDragDrop)
    this._createDropTargets()
    this._createStripeTargets()
    return true
  }
  override clone(): SVGElement {
    const copy = super.clone()
    // The copy must not carry the drop targets of this stripe along.
    this._deleteDropTargets(copy)
    return copy
  }

  override getPropertyUI(): string {
    if (this.selectedSection) return 'FreeStripeSectionPropertyUI'
    const several = this.path.getGeomPolyArc().arrSegments.length > 1
    return several ? 'FreeStripeMultiSegmentPropertyUI' : 'FreeStripePropertyUI'
  }
  override isGroupable(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  override canAttachText(): boolean {
    return false
  }
  override hasViewVisibility(): boolean {
    return false
  }
  override canSetClosedPathProfile(): boolean {
    return false
  }
  override closePath(): void {}

  override getPosition(): PosnFreeStripe {
    return new PosnFreeStripe({
      core: this.path.getPosition()!,
      patterns: this.getSections(),
      handles: this.getMetadata<BreakHandle[]>(kvrMeta.handles) ?? [],
    })
  }
  /**
   * The path and the metadata have to be in place before the redraw, which reads the path and the
   * sections. The handles are restored as they were recorded, not computed.
   */
  override setPosition(record: _PosnBase): void {
    const { core, patterns, handles } = record as PosnFreeStripe
    this.path.setPosition(core)
    this.setMetadata(kvrMeta.patterns, patterns)
    this.setMetadata(kvrMeta.handles, handles)
    this.refreshStripe()
  }
  override getState(): ShapeState {
    return { idSelectedComponent: this.idSelectedComponent }
  }
  /**
   * A number is kept only while it still names a section: after a stripe has been merged into one
   * section, a stored 1 becomes undefined.
   */
  override setState(state: { idSelectedComponent?: number } | undefined): void {
    const selected = state?.idSelectedComponent
    this.idSelectedComponent = selected !== undefined && this.getSections()[selected] ? selected : undefined
  }

  override notifySelected(): void {
    // Cleared before the inherited handling, so that whatever it triggers already finds the whole
    // stripe selected.
    this.idSelectedComponent = undefined
    super.notifySelected()
  }
  override notifyUnselected(): void {
    this.idSelectedComponent = undefined
    super.notifyUnselected()
  }
  /** Clicks go between the section under the pointer and the whole stripe. */
  override notifyMouseUp(event: DrawEvent): boolean {
    super.notifyMouseUp(event)
    const sections = this.getSections()
    const fraction = this.fractionAt(event.kavriUserPt)
    // Takes the last section that starts before the point. With starts at 0 and 0.5, a click at
    // 0.7 gives 1, while one at exactly 0.5 still gives 0. At the very start of the stripe the
    // result is -1, and no section is chosen.
    const section = sections.findLastIndex(({ startPct }) => startPct < fraction)
    // While a section is selected, a click anywhere on the stripe returns to the whole of it. A
    // stripe with a single section never gets a section selected.
    if (this.idSelectedComponent !== undefined || sections.length === 1) this.idSelectedComponent = undefined
    else if (section >= 0) this.idSelectedComponent = section
    kavri.diagramManager.publishSelectionChanged()
    return true
  }

  /** A band under the stripe or the selected section, and the stripe on it. */
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    // A clone is used because the marks need a line of their own; appending the original would
    // take it out of the stripe.
    const stripe = this.getComponent(role.visibleCore)?.cloneNode(true) as SVGElement | undefined
    if (!stripe) return marks
    const line = { profile: this.getStripePathDataPrimary(), patterns: this.getSections() }
    const band = createSectionBand(line, this.idSelectedComponent, this.getStripeSelectionMarkWidth())
    // The visible line is given only a fill and a path, and takes its stroke from the stripe
    // around it. Outside that group the clone would lose this, so the stroke is written onto it.
    writeAttributes(stripe, {
      [svgAttr.strokeDashArray]: 'none',
      [svgAttr.strokeWidth]: this.getLineWidth(),
      [svgAttr.strokeOpacity]: 1,
      [svgAttr.stroke]: this.getPrimaryColor(),
    })
    marks.append(band, stripe)
    return marks
  }
  getStripeSelectionMarkWidth(): number {
    // One double section is enough to widen the band for the whole stripe: a line width of 4 then
    // counts as 10.
    const isDouble = this.getSections().some(({ pattern }) => patternIsDouble(pattern))
    return bandWidthUnder((isDouble ? 2.5 : 1) * this.getLineWidth())
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const ofPath = this.path.getDragHandleDefs()
    // The handles of the path are numbered from 10 up by their place in the list, except those for
    // arc transitions, which get 2. Together with the 1 of the breaks, this keeps the three kinds
    // apart.
    for (const [i, handle] of ofPath.entries())
      handle.priority = handle.behavior === HandleBehavior.offsetArcPathTransition ? 2 : i + 10
    const breaks = this.getMetadata<BreakHandle[]>(kvrMeta.handles) ?? []
    // Records without a readable point yield no handle. The others keep their index in the stored
    // list, by which dragHandle finds the record again.
    return [...ofPath, ...breaks.flatMap((record, i) => this.makeBreakHandle(record, i) ?? [])]
  }
  /**
   * The rotation is that of the record less the tangent of the path: with no rotation stored and a
   * tangent of 30, it is -30.
   */
  private makeBreakHandle(record: BreakHandle, handleDefIndex: number): DragHandleDef | undefined {
    const ptUser = parseToGeomPoint(record.ptHandle)
    if (!ptUser) return undefined
    return new DragHandleDef({
      handleDefIndex,
      idShape: this.getId(),
      idHandle: `${this.getId()}${handleDefIndex}-h`,
      index: HandleIndex.patternBreak,
      behavior: HandleBehavior.patternBreak,
      priority: 1,
      ptUser,
      rotationDeg: (record.handleRotation ?? 0) - record.tangent,
      dragConstraintPathData: record.pathConstraint,
    })
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    // The offsets dx and dy count from the start of the drag, not from the last step, so both
    // branches below work from the position recorded then. Using the current state would add up
    // the steps.
    const position = (start as PosnFreeStripe | undefined) ?? this.getPosition()
    if (handle.index !== HandleIndex.patternBreak || handle.handleDefIndex === undefined) {
      // Undoes the previous step first, so that the path kept for comparison is the one to which
      // the recorded sections belong.
      this.path.setPosition(position.core)
      const before = this.path.getGeomPolyArc()
      super.dragHandle(position.core, handle, dx, dy, options)
      this.keepSections(position.patterns, before)
      return
    }
    // The handle leads to its record, and the record to the section that begins at this break.
    const { index } = position.handles[handle.handleDefIndex]
    const path = this.path.getGeomPolyArc()
    // On a path of 240, a section starting at 0.5 gives the point at 120. Moved by 60, it lies at
    // 180, and is projected back onto the path as 0.75.
    const point = path.getPointAtLength(position.patterns[index].startPct * path.getLength())
    point.offset(dx, dy)
    const stripe = new GeomStripe(path, 0, position.patterns, [], this.getLineWidth())
    stripe.applyPatternBreakUpdate(index, this.fractionAt(point), !!options.bFinal)
    // A step that would leave nothing to see isn't stored; the sections of the step before remain.
    if (stripe.hasVisiblePattern()) this.setMetadata(kvrMeta.patterns, stripe.arrPatterns)
    this.refreshStripe()
    // The handles are renewed only when the drag ends. Until then the metadata keeps those from
    // its start.
    if (options.bFinal) this.createPatternSplitHandles()
  }

  /** After its path has changed, each section begins where it did, as long as one is left that is seen. */
  private keepSections(patterns: StripeSection[], before: GeomPolyArc): void {
    // A single section covers the whole path at any length, so there is nothing to recompute.
    if (patterns.length < 2) return
    const path = this.path.getGeomPolyArc()
    const line = { profile: before.getSvgPathData(), patterns }
    const kept = keptSections(line, path, keptEnds(before, path))
    // If the end of a path of 240 is dragged out to 480, a section that began at 0.5 begins at
    // 0.25, still 120 from the start. Should only invisible sections be left, the old fractions
    // are used instead, even though the breaks then move with the length.
    this.setSections(kept.some(({ pattern }) => pattern !== stripePattern.invisible) ? kept : patterns)
  }

  override isDropTarget(command: string): boolean {
    return command === 'patternset'
  }
  /** At least one section stays visible. */
  onDropCommand(command: string, argument: unknown, point?: GeomPoint): ShapeCommand[] {
    if (command !== 'patternset' || !point) return []
    // Done before the checks below, so even a drop that is refused selects the stripe and clears
    // its highlighting.
    this.selectAlone()
    this._removeDropTargetHiglighting()
    const visible = this.getSections().filter(({ pattern }) => pattern !== stripePattern.invisible)
    // Counts the whole stripe, not the section under the point: with one visible section left,
    // hiding is refused wherever the drop lands.
    if (argument === stripePattern.invisible && visible.length < 2) return []
    // The change has to be made on the stripe passed to the callback, since a command replaces the
    // element of this one.
    return changeShape<FreeStripe>(this, (stripe) =>
      argument === 'split'
        ? stripe.splitStripeAtPoint(point)
        : stripe.setStripePatternAtPoint(String(argument) as StripePattern, point),
    )
  }
  private selectAlone(): void {
    // A stripe that is already selected is left as it is.
    if (kavri.diagramManager.isShapeSelected(this.getId())) return
    kavri.diagramManager.shapesUnselectAll()
    kavri.diagramManager.shapeSelectById(this.getId())
  }

  getStripePathDataPrimary(): string {
    return this.path.getGeomPolyArc().getSvgPathData()
  }

  // The pattern of the stripe, which may change along its path.

  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    // One solid section over the full length, so that a new stripe has something to draw.
    this.setMetadata(kvrMeta.patterns, [createPattern(stripePattern.singleSolid)])
    return true
  }

  getSections(): StripeSection[] {
    return this.getMetadata<StripeSection[]>(kvrMeta.patterns) ?? []
  }
  /**
   * Use this for a change that is complete: besides drawing the stripe it renews the break
   * handles, which depend on where the sections start.
   */
  protected setSections(sections: readonly StripeSection[]): void {
    this.setMetadata(kvrMeta.patterns, sections)
    this.refreshNonCoreElements()
  }
  /** Where on the stripe the point is: 0 at its start, 1 at its end. */
  protected fractionAt(point: PointLike): number {
    // A point for which the path gives no offsets counts as lying at the start.
    return this.path.getOffsetsToPoint(point)?.fromStartPercent ?? 0
  }

  /**
   * The handles are included here, unlike in refreshStripe, which also runs in the middle of a
   * drag.
   */
  override refreshNonCoreElements(): void {
    this.refreshStripe()
    this.createPatternSplitHandles()
  }
  /** There are no arrowheads: the stripe itself is drawn anew. */
  override refreshTerminators(): void {
    this.refreshStripe()
  }
  refreshStripe(): void {
    const path = this.path.getGeomPolyArc()
    const stripe = new GeomStripe(path, 0, this.getSections(), [], this.getLineWidth())
    const line = createSvgElement('path', role.visibleCore, agentName.polyArc)
    // A stripe that has only hidden sections can still be found.
    writeAttributes(line, { fill: 'none', d: stripe.computeRenderPath() || path.getSvgPathData() })
    // Put right after the core, replacing the line drawn before, so redrawing doesn't pile up
    // lines.
    replacePart(this.node, role.visibleCore, line, (made) => this.core.after(made))
    // The targets follow the path and the sections, so they are made again whenever the line is.
    this._createDropTargets()
    this._createStripeTargets()
  }

  /**
   * Reads the stored sections and the current path, so call it after both have been set.
   */
  createPatternSplitHandles(): void {
    this.setMetadata(kvrMeta.handles, breakHandles(this.getSections(), this.path.getGeomPolyArc()))
  }

  /** Each section that can be painted takes drops by itself. */
  override _createStripeTargetElements(): SVGElement[] {
    const path = this.path.getGeomPolyArc()
    const length = path.getLength()
    const painted = this.getSections().filter(isPaintable)
    return painted.flatMap((_, i) => {
      // Sections that can't be painted leave no hole between the targets: the first target starts
      // at 0 even if its section begins later, and the stops are looked up among the painted
      // sections alone.
      const from = i ? painted[i].startPct : 0
      const to = sectionStop(painted, i)
      // A section without length would give a target that nothing can hit.
      if (from === to) return []
      const target = createSvgElement('path', null, agentName.polyArc)
      // With one painted section the path is used uncut, from end to end.
      const d =
        painted.length > 1 ? path.stretch(from * length, to * length).getSvgPathData() : path.getSvgPathData()
      writeAttributes(target, { class: CSS.stripeSelectionClass, [svgAttr.d]: d })
      return [target]
    })
  }

  /**
   * Undefined for the whole stripe, and also when the number no longer names a section.
   */
  protected get selectedSection(): StripeSection | undefined {
    return this.idSelectedComponent === undefined ? undefined : this.getSections()[this.idSelectedComponent]
  }
  /**
   * For the whole stripe, the pattern of the first section stands for all of them.
   */
  getStripePattern(): StripePattern | undefined {
    return (this.selectedSection ?? this.getSections()[0])?.pattern
  }
  /** There is one stripe, whatever its key. */
  override readStripe(): Editable<StripeLines> | undefined {
    const patterns: Editable<StripeSection>[] = this.getSections()
    return patterns.length ? { primary: { profile: this.getStripePathDataPrimary(), patterns } } : undefined
  }
  /**
   * The key is ignored, and any lines besides the primary one are not stored.
   */
  override writeStripe(_key: number, { primary }: StripeLines): void {
    this.setSections(primary.patterns)
  }
  override stripeHit(): StripeHit {
    return { key: 0, part: 'primary' }
  }
  override selectedSectionNumber(): number | undefined {
    return this.idSelectedComponent
  }
  setStripePattern(pattern: StripePattern): void {
    // The methods that take a key are made for shapes with several stripes; here the key is always
    // 0.
    this.setStripePatternByKey(pattern, 0)
  }
  getStripeDashLength(): number {
    return this.findLength('dashLength')
  }
  getStripeGapLength(): number {
    return this.findLength('gapLength')
  }
  /** Of the selected section, or else of the first one that has it; 0 when there is none. */
  private findLength(name: 'dashLength' | 'gapLength'): number {
    const sections = this.selectedSection ? [this.selectedSection] : this.getSections()
    return sections.map((section) => section[name]).find(isTypeofNumber) ?? 0
  }
  setStripeDashLength(length: unknown): void {
    // Input that isn't a number is dropped without a change, and so it is for the gap.
    if (isTypeofNumber(length)) this.setStripeDashLengthByKey(length, 0)
  }
  setStripeGapLength(length: unknown): void {
    if (isTypeofNumber(length)) this.setStripeGapLengthByKey(length, 0)
  }

  /**
   * The width enters into the computed path as well as the stroke, so the stripe has to be
   * redrawn. The breaks stay where they are, and their handles need no renewal.
   */
  override setLineWidth(width: number): void {
    this.setShapeAttr(svgAttr.strokeWidth, width)
    this.refreshStripe()
  }
}

// Ties the class to the agent name that createFreeStripeShape gives its group. It takes effect
// when the module is imported, so that has to happen before an agent for such a stripe is asked
// for.
registerShape(agentName.freeStripe, FreeStripe)
