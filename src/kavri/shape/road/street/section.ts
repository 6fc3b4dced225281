/*
 * Keeps a street's cross-section as component records in the metadata and draws stripe elements to
 * match. An edit runs through editSection, which hands the records to a function that changes them
 * in place and then lays the street out again. That layout goes from the records and the axis to
 * placed stripes, then to elements matched by key, and last to the street's name, which a subclass
 * aligns. Code that changes records directly has to call alignComponentsToStreetAxis itself if
 * widths or patterns are affected.
 */
import { dividerTypeOf, isRegion, isStripe, lanesOf, stripesOf, widthOf } from '../../../streets/components'
import type { CrossSection } from '../../../streets/crossSection'
import * as edits from '../../../streets/crossSectionEdits'
import { layOut, type PlacedStripe } from '../../../streets/layout'
import { createPattern } from '../../../streets/patternSections'
import type { StreetComponent, StripeRecord } from '../../../streets/records'
import type { StreetHints } from '../../../streets/StreetLike'
import { allSections } from '../../../streets/stripePatterns'
import { agentName, type DividerTypeCode, kvrAttr, kvrMeta, surfaceType, svgAttr } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { UserSettings } from '../../../utility/UserSettings'
import { childrenWith } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { StreetCommon } from '../common'
import { createStripe, type Stripe } from '../stripe'

/** The pattern that the middle stripe had before a divider took its place. */
const BEFORE_DIVIDER = 'patternPreDivider'

/** A street's cross-section: the records in its metadata, and the stripes that it draws for them. */
export abstract class StreetSection extends StreetCommon {
  /**
   * Edits change these records in place, and editSection doesn't write them back, so returning a
   * copy here would lose them. Without stored components the result is a new empty array.
   */
  override getComponents(): StreetComponent[] {
    return this.getMetadataRef<StreetComponent[]>(kvrMeta.components) ?? []
  }
  override setComponents(components: StreetComponent[]): void {
    this.setMetadata(kvrMeta.components, components)
  }

  getStreetWidth(): number {
    return widthOf(this.getComponents())
  }
  getLaneCount(): number {
    return lanesOf(this.getComponents()).length
  }
  getDividerType(): DividerTypeCode {
    return dividerTypeOf(this.getComponents())
  }
  getHints(): StreetHints | undefined {
    return this.getMetadata('hints')
  }
  /**
   * Null both for a key that isn't a stripe's and for a stripe without an axis line.
   */
  getStripePathDataAxis(key: number): string | null {
    const stripe = this._getComponentItem(key)
    return isStripe(stripe) ? (stripe.axis?.profile ?? null) : null
  }

  /** Only stripes have elements with their keys. */
  getComponentByKey(key: number): SVGElement | null {
    return this.stripeElements().find((stripe) => agentOf(stripe).getMetadata(kvrMeta.key) === key) ?? null
  }
  private stripeElements(): SVGElement[] {
    return childrenWith(this.node, kvrAttr.agent, agentName.stripe)
  }

  /** Lays every record out along the axis, and draws the stripes there. */
  alignComponentsToStreetAxis(): void {
    const axis = this.getAxisPath()
    // Without segments there is nothing to lay out along, and the records and stripes stay as they
    // are. Leaving before the transaction begins keeps begin and end paired.
    if (!axis.arrSegments.length) return
    this.beginMetaDataTransaction()
    const { stripes, travelDirBorder } = layOut(this.getComponents(), axis)
    this.setMetadata(kvrMeta.travelDirBorder, travelDirBorder)
    this.drawStripes(stripes)
    this.alignStreetName()
    this.endMetaDataTransaction()
  }
  protected abstract alignStreetName(): void

  /** While one stripe is dragged: the others stay as they are, and so does what intersections hide of it. */
  protected alignStripe(record: StripeRecord): void {
    const components = this.getComponents()
    // The record is found by identity, so it must be the object from getComponents and not a copy
    // with the same key. The whole section is laid out, because a stripe's place depends on the
    // widths beside it, but only this one is drawn.
    const placed = layOut(components, this.getAxisPath()).stripes.find((one) => one.record === record)
    const stripe = this.getComponentByKey(record.key)
    const parts = { hidden: record.hiddenSegments }
    if (placed && stripe)
      agentOf<Stripe>(stripe).alignToAxis(placed.primary, placed.axis, record, undefined, parts)
    // Stores the same array again, now that the record may have changed.
    this.setComponents(components)
  }

  /** Roads without pavement show their borders only. */
  private drawStripes(stripes: readonly PlacedStripe[]): void {
    const isPaved = this.getSurfaceType() === surfaceType.paved
    // The first and last stripes are the borders. Of five stripes, 0 and 4 remain, and elements of
    // the other three are removed at the end.
    const drawn = isPaved ? stripes : stripes.filter((_, i) => i === 0 || i === stripes.length - 1)
    const width = Number(this.node.getAttribute(svgAttr.strokeWidth)) || 0
    const existing = this.stripeElements()
    const byKey = new Map(existing.map((stripe) => [agentOf(stripe).getMetadata(kvrMeta.key), stripe]))
    // Marks where a new stripe goes. With elements for keys 1 and 3 and records 1, 2, 3, stripe 1
    // is kept and the mark moves to 3; stripe 2 is inserted before it, and 3 is then found.
    // Without any stripes the mark is null, which appends.
    let next: Element | null = existing[0] ?? null
    for (const { record, primary, axis } of drawn) {
      let stripe = byKey.get(record.key)
      // Taking a used element out of the map leaves only those whose record is no longer drawn,
      // and the last loop removes them.
      if (stripe) byKey.delete(record.key)
      else stripe = this.node.insertBefore(createStripe(primary, record, width), next)
      agentOf<Stripe>(stripe).alignToAxis(primary, axis, record)
      next = stripe.nextElementSibling
    }
    for (const stripe of byKey.values()) stripe.remove()
  }

  /** Runs an edit of the cross-section, and shows the result; false when the edit refuses. */
  protected editSection<Result>(edit: (street: CrossSection) => Result): Result {
    const section: CrossSection = {
      components: this.getComponents(),
      axis: this.getAxisPath(),
      laneWidth: this.getLaneWidthDefault(),
      // A function, so that a key is asked for only when the edit makes a component.
      newKey: () => this.getNextComponentKey(),
      patternPreDivider: this.getMetadata(BEFORE_DIVIDER),
    }
    this.beginMetaDataTransaction()
    const result = edit(section)
    // The edit may have set or cleared the pattern on the section object, which is separate from
    // the metadata, so it has to be written back.
    this.setMetadata(BEFORE_DIVIDER, section.patternPreDivider)
    // Only false counts as a refusal; edits that return nothing are laid out too.
    if (result !== false) this.alignComponentsToStreetAxis()
    this.endMetaDataTransaction()
    return result
  }

  addTravelLane(point?: GeomPoint): boolean {
    return this.editSection((street) => edits.addTravelLane(street, point))
  }
  addBikeLane(point?: GeomPoint): boolean {
    return this.editSection((street) => edits.addBikeLane(street, point))
  }
  addShoulderAtPoint(point: GeomPoint): boolean {
    return this.editSection((street) => edits.addShoulderAt(street, point))
  }
  addShoulders(): boolean {
    return this.editSection(edits.addShoulders)
  }
  addDividerAtPoint(name: string, point: GeomPoint): boolean {
    return this.editSection((street) => edits.addDividerAt(street, name, point))
  }
  removeRegionAtPoint(point: GeomPoint): boolean {
    return this.editSection((street) => edits.removeRegionAt(street, point))
  }
  setLaneCount(count: number): void {
    this.editSection((street) => edits.setLaneCount(street, count))
  }
  setDividerType(type: DividerTypeCode): void {
    this.editSection((street) => edits.setDividerType(street, type))
  }
  setRegionWidth(key: number, width: number): void {
    // Keys of stripes and unknown keys are ignored.
    const region = this._getComponentItem(key)
    if (isRegion(region)) this.editSection((street) => edits.setRegionWidth(street, region, width))
  }
  /** Lanes that have the default width follow. */
  setLaneWidthDefault(width: number): void {
    if (width === this.getLaneWidthDefault()) return
    // Runs before the new width is stored, because editSection passes the stored default as
    // laneWidth, and lanes that follow are recognised by that old value.
    this.editSection((street) => edits.changeLaneWidth(street, width))
    this.setMetadata(kvrMeta.laneWidth, width)
  }
  /** A street that comes from a tool or from the library looks as the user likes streets. */
  applyUserSettings(): void {
    this.beginMetaDataTransaction()
    for (const section of stripesOf(this.getComponents()).flatMap(allSections)) {
      const { pattern, startPct, paintable } = section
      // The fresh pattern overwrites the section's values, but startPct and paintable are put
      // back, so sections keep their places on the line.
      Object.assign(section, createPattern(pattern), { startPct, paintable })
    }
    const laneWidth = UserSettings.getSettingInStdU('laneWidth') ?? 0
    // A setting that is missing or 0 leaves the street's own width; the stripe width below works
    // the same way.
    if (laneWidth > 0) this.setLaneWidthDefault(laneWidth)
    const stripeWidth = UserSettings.getSettingInStdU('stripeWidth') ?? 0
    if (stripeWidth > 0) this.node.setAttribute(svgAttr.strokeWidth, String(stripeWidth))
    // Needed even after setLaneWidthDefault, which returns early if the width is the same and
    // knows nothing of the new patterns and stroke width.
    this.alignComponentsToStreetAxis()
    this.endMetaDataTransaction()
  }
}
