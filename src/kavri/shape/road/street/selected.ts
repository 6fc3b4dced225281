/*
 * Reads and changes whatever is selected on a street: a region, a stripe, one section of a stripe,
 * or the street itself when no part is. Region properties are set on the record and stored without
 * a new layout, while stripe patterns also need the stripes aligned again. Pattern and dash
 * changes for the selection are wrapped in a command, which can be run at once or handed to the
 * caller. Changes at a point find the closest stripe instead and work directly on the sections of
 * one of its lines.
 */
import { isRegion, isStripe } from '../../../streets/components'
import type { StripePart, StripeRecord, StripeSection } from '../../../streets/records'
import {
  allSections,
  fractionAt,
  paintedBetween,
  paintedOnLoop,
  restyledAt,
  restyleSection,
  restyleStripe,
  sectionByNumber,
  setDashLength,
  setGapLength,
  splitAt,
} from '../../../streets/stripePatterns'
import { type DirectionOfTravel, type StripePattern, svgAttr, TransparentColor } from '../../../tenum'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { changeCommand } from '../../changeShape'
import type { ShapeCommand } from '../../types'
import { StreetProfile } from './profile'

/** Reads and changes the part of the street that is selected: property pages and tools call these by name. */
export abstract class StreetSelected extends StreetProfile {
  /**
   * Stores the records again after one was changed in place. Enough for direction, fill and
   * opacity, which move nothing; a change of width or pattern needs the alignment as well.
   */
  private writeComponents(): void {
    this.setComponents(this.getComponents())
  }

  override getPrimaryColor(): string | undefined {
    const stripe = this.getSelectedComponent()
    return stripe ? agentOf(stripe).getStrokeColor() : this.getStrokeColor()
  }
  override setPrimaryColor(color: string | undefined): void {
    const stripe = this.getSelectedComponent()
    // Without a selected stripe the colour goes to the street's own node.
    agentOf(stripe ?? this.node).setStrokeColor(color)
    if (stripe) this.refreshMarksIfSelected()
  }
  getStripeWidth(): number | undefined {
    const stripe = this.getSelectedComponent()
    return stripe ? Number(agentOf(stripe).getEffectiveAttribute(svgAttr.strokeWidth)) : undefined
  }
  setStripeWidth(width: number): void {
    const stripe = this.getSelectedComponent()
    if (!stripe) return
    agentOf(stripe).setShapeAttr(svgAttr.strokeWidth, width)
    this.refreshMarksIfSelected()
  }
  getSelectedRegionWidth(): number | '' {
    const region = this.selectedRecord()
    return isRegion(region) ? region.width : ''
  }
  setSelectedRegionWidth(width: number): void {
    // The getter's empty string for "no region" is turned away here, like any other value that
    // isn't a number. The key is compared with undefined, so a key of 0 would still count.
    if (this.idSelectedComponent !== undefined && typeof width === 'number')
      this.setRegionWidth(this.idSelectedComponent, width)
  }

  getDirectionOfTravel(): DirectionOfTravel | undefined {
    const region = this.selectedRecord()
    return isRegion(region) ? region.travelDir : undefined
  }
  setDirectionOfTravel(direction: DirectionOfTravel): void {
    const region = this.selectedRecord()
    if (!isRegion(region)) return
    region.travelDir = direction
    this.writeComponents()
  }
  /** Of the selected region; without one, of the pavement. */
  override getFillColor(): string | undefined {
    const region = this.selectedRecord()
    return isRegion(region) ? (region.fillColor ?? TransparentColor) : super.getFillColor()
  }
  override setFillColor(color: string | undefined): void {
    const region = this.selectedRecord()
    if (isRegion(region)) {
      // Undefined removes the region's colour, and getFillColor then reports it as transparent.
      region.fillColor = color
      this.writeComponents()
    } else super.setFillColor(color)
  }
  /** Percent; one that is no percentage counts as opaque. */
  setTransparency(percent: number): void {
    const record = this.selectedRecord()
    if (!isRegion(record) && !isStripe(record)) return
    // 25 percent gives an opacity of 0.75, and 100 gives 0. For 120, -5 or NaN the comparison
    // fails and the result is 1.
    record.opacity = percent >= 0 && percent <= 100 ? 1 - percent / 100 : 1
    this.writeComponents()
  }

  private stripeByKey(key: unknown): StripeRecord | undefined {
    const stripe = this._getComponentItem(key)
    return isStripe(stripe) ? stripe : undefined
  }
  findSelectedStripeSection(stripe: StripeRecord): StripeSection | undefined {
    return sectionByNumber(stripe, this.idSelectedSubComponent)
  }
  /** The selected section of the stripe, or all of them. */
  private sectionsToEdit(key: number): StripeSection[] {
    const stripe = this.stripeByKey(key)
    if (!stripe) return []
    // No selected section means the edit goes to the whole stripe, its axis line included if it
    // has one.
    const selected = this.findSelectedStripeSection(stripe)
    return selected ? [selected] : allSections(stripe)
  }
  private editStripe(execute: boolean, edit: (street: this, key: number) => void): ShapeCommand | undefined {
    // The key is read now and kept by the command, so a later change of selection doesn't send the
    // edit to another part.
    const key = this.idSelectedComponent
    if (key === undefined) return undefined
    // The edit works on the street it is handed, not on `this`. Aligning comes after it, and the
    // marks last, so that they fit the redrawn stripe.
    const command = changeCommand(this, (street) => {
      edit(street, key)
      street.alignComponentsToStreetAxis()
      street.refreshMarksIfSelected()
    })
    // With execute false nothing has changed yet: the caller gets the command and has to run it.
    if (execute) command.execute()
    return command
  }
  setStripePattern(pattern: StripePattern, execute = true): ShapeCommand | undefined {
    return this.editStripe(execute, (street, key) => street.setStripePatternByKey(pattern, key))
  }
  setStripePatternByKey(pattern: StripePattern, key: number): void {
    const stripe = this.stripeByKey(key)
    const selected = stripe && this.findSelectedStripeSection(stripe)
    // A selected section is restyled alone; otherwise the whole stripe takes the pattern.
    if (selected) restyleSection(selected, pattern)
    else if (stripe) restyleStripe(stripe, pattern)
  }
  setStripeDashLength(length: number, execute = true): ShapeCommand | undefined {
    if (typeof length !== 'number') return undefined
    return this.editStripe(execute, (street, key) => street.setStripeDashLengthByKey(length, key))
  }
  setStripeDashLengthByKey(length: number, key: number): void {
    setDashLength(this.sectionsToEdit(key), length)
  }
  setStripeGapLength(length: number, execute = true): ShapeCommand | undefined {
    if (typeof length !== 'number') return undefined
    return this.editStripe(execute, (street, key) => street.setStripeGapLengthByKey(length, key))
  }
  setStripeGapLengthByKey(length: number, key: number): void {
    setGapLength(this.sectionsToEdit(key), length)
  }

  setStripePatternAtPoint(pattern: StripePattern, point: GeomPoint): boolean {
    const hit = this.getStripeClosest(point)
    // False when no stripe is found near the point, or when the stripe lacks the line that was
    // hit.
    return (
      !!hit && this.editSections(hit.stripe.key, hit.part, point, (list, at) => restyledAt(list, at, pattern))
    )
  }
  splitStripeAtPoint(point: GeomPoint): boolean {
    const hit = this.getStripeClosest(point)
    // Splits the primary line, even if the point was closest to the stripe's axis line.
    return !!hit && this.editSections(hit.stripe.key, 'primary', point, splitAt)
  }
  private editSections(
    key: number,
    part: StripePart,
    point: PointLike,
    edit: (sections: readonly StripeSection[], fraction: number) => StripeSection[],
  ): boolean {
    const line = this.stripeByKey(key)?.[part]
    if (!line) return false
    // The point becomes a fraction of this line's length, the same measure as the sections'
    // startPct. The edit returns a new list, which replaces the old one before the stripes are
    // drawn again.
    line.patterns = edit(line.patterns, fractionAt(line.profile, point))
    this.alignComponentsToStreetAxis()
    return true
  }
  stripePaintPartialByKey(
    key: number,
    part: StripePart,
    from: PointLike,
    to: PointLike,
    pattern: StripePattern,
  ): void {
    // On a closed street a stretch can run over the point where the line starts and ends, say from
    // 0.9 to 0.1, so loops have a painter of their own.
    const paint = this.hasClosedShapeProfile() ? paintedOnLoop : paintedBetween
    // editSections turns only one point into a fraction, so the other end is worked out here, on
    // the same line.
    const stop = fractionAt(this.stripeByKey(key)?.[part]?.profile ?? '', to)
    this.editSections(key, part, from, (sections, start) => paint(sections, start, stop, pattern))
  }
}
