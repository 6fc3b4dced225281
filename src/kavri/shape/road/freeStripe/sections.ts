/*
 * Keeps the pattern of a stripe as a list of sections in the metadata and redraws the stripe from
 * that list. The editing methods read the list, have the pattern helpers work on it and hand the
 * result to setSections, which stores it and rebuilds the drawn line, the drop targets and the
 * split handles. Points from callers are first turned into fractions of the path. The selected
 * index refers to the same list and decides whether a change of pattern or length reaches one
 * section or the whole stripe.
 */
import { breakHandles } from '../../../streets/breakHandles'
import { GeomStripe } from '../../../streets/GeomStripe'
import { carryLengths, createPattern, isPaintable, sectionStop } from '../../../streets/patternSections'
import type { StripeSection } from '../../../streets/records'
import {
  paintedBetween,
  restyledAt,
  setDashLength,
  setGapLength,
  splitAt,
} from '../../../streets/stripePatterns'
import {
  agentName,
  CSS,
  kvrMeta,
  role,
  type StripePattern,
  stripePattern,
  strokePattern,
  svgAttr,
} from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { isTypeofNumber } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { Axial } from '../../basic/axial'
import { writeAttributes } from '../../elements'
import { compose } from '../../mixin'
import { _MixinStripeTargets } from '../../mixins/_MixinStripeTargets'
import { replacePart } from '../../parts'

/** The pattern of the stripe, which may change along its path. */
export abstract class StripeSections extends compose(Axial, _MixinStripeTargets) {
  /** The number of the selected section; undefined while the whole stripe is selected. */
  declare idSelectedComponent?: number
  override accept = ['stripeCmd', 'symbol']

  /**
   * Stores one solid section, so that restyling and splitting at a point have something to work
   * on. Nothing is drawn here.
   */
  override initNew(): boolean {
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.patterns, [createPattern(stripePattern.singleSolid)])
    return true
  }

  getSections(): StripeSection[] {
    return this.getMetadata<StripeSection[]>(kvrMeta.patterns) ?? []
  }
  protected setSections(sections: readonly StripeSection[]): void {
    // The list must be stored before the refresh, which reads it back through getSections.
    this.setMetadata(kvrMeta.patterns, sections)
    this.refreshNonCoreElements()
  }
  /** Where on the stripe the point is: 0 at its start, 1 at its end. */
  protected fractionAt(point: PointLike): number {
    // A point for which the path gives no offsets counts as the start of the stripe.
    return this.path.getOffsetsToPoint(point)?.fromStartPercent ?? 0
  }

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
    replacePart(this.node, role.visibleCore, line, (made) => this.core.after(made))
    this._createDropTargets()
    this._createStripeTargets()
  }

  createPatternSplitHandles(): void {
    // The handles are derived from the sections and the path and then stored, so they go stale
    // unless this runs after a change to either.
    this.setMetadata(kvrMeta.handles, breakHandles(this.getSections(), this.path.getGeomPolyArc()))
  }

  /** Each section that can be painted takes drops by itself. */
  override _createStripeTargetElements(): SVGElement[] {
    const path = this.path.getGeomPolyArc()
    const length = path.getLength()
    const painted = this.getSections().filter(isPaintable)
    return painted.flatMap((_, i) => {
      // The first target reaches back to the start of the stripe even if a hidden section comes
      // before it. With painted sections that start at 0.25 and 0.5 on a path of 400, the targets
      // start at 0 and 200.
      const from = i ? painted[i].startPct : 0
      const to = sectionStop(painted, i)
      if (from === to) return []
      const target = createSvgElement('path', null, agentName.polyArc)
      const d =
        painted.length > 1 ? path.stretch(from * length, to * length).getSvgPathData() : path.getSvgPathData()
      writeAttributes(target, { class: CSS.stripeSelectionClass, [svgAttr.d]: d })
      return [target]
    })
  }

  protected get selectedSection(): StripeSection | undefined {
    // Compared with undefined because 0 is a valid index. An index past the end also gives
    // undefined, and setStripePattern then treats the stripe as a whole.
    return this.idSelectedComponent === undefined ? undefined : this.getSections()[this.idSelectedComponent]
  }
  getStripePattern(): StripePattern | undefined {
    return (this.selectedSection ?? this.getSections()[0])?.pattern
  }
  /** Without a selected section, the stripe gets the pattern from end to end. */
  setStripePattern(pattern: StripePattern): void {
    const sections = this.getSections()
    const selected = this.selectedSection
    const [only, another] = sections
    if (selected) {
      const { startPct } = selected
      // The start comes last in the literal so that it wins over the one from the new pattern, and
      // the section stays in its place.
      const restyled = { ...carryLengths(selected, createPattern(pattern)), startPct }
      // The index is in range here, since a section was found with it; otherwise with() would
      // throw.
      this.setSections(sections.with(this.idSelectedComponent!, restyled))
    } else {
      const whole = createPattern(pattern)
      // Dash and gap lengths are carried over from a lone section. With several sections, or none,
      // the new pattern keeps its own.
      this.setSections([only && !another ? carryLengths(only, whole) : whole])
    }
  }
  setPatternAtPoint(pattern: StripePattern, point: PointLike): void {
    const sections = this.getSections()
    if (sections.length) this.setSections(restyledAt(sections, this.fractionAt(point), pattern))
  }
  splitPatternAtPoint(point: PointLike): void {
    const sections = this.getSections()
    if (sections.length) this.setSections(splitAt(sections, this.fractionAt(point)))
  }
  paintBetween(a: PointLike, b: PointLike, pattern: StripePattern): void {
    this.setSections(paintedBetween(this.getSections(), this.fractionAt(a), this.fractionAt(b), pattern))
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
    // A selected section without this length gives 0; the other sections are not consulted.
    return sections.map((section) => section[name]).find(isTypeofNumber) ?? 0
  }
  setStripeDashLength(length: unknown): void {
    this.changeLengths(length, setDashLength)
  }
  setStripeGapLength(length: unknown): void {
    this.changeLengths(length, setGapLength)
  }
  private changeLengths(length: unknown, change: (sections: StripeSection[], length: number) => void): void {
    if (!isTypeofNumber(length)) return
    const sections = this.getSections()
    const selected = this.idSelectedComponent
    // The slice is a new array but holds the same section objects. The change therefore has to be
    // made on the objects themselves, and it then shows in the full list that is stored below.
    // With section 1 selected, slice(1, 2) passes just that one.
    change(selected === undefined ? sections : sections.slice(selected, selected + 1), length)
    this.setSections(sections)
  }

  override setLineWidth(width: number): void {
    // The width has to be set before the redraw, which takes it from getLineWidth. The split
    // handles depend on sections and path alone, so they are not rebuilt.
    this.setShapeAttr(svgAttr.strokeWidth, width)
    this.refreshStripe()
  }
}
