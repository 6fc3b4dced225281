import type { Editable, StripePart } from '../../../streets/records'
import {
  allSections,
  fractionAt,
  paintedBetween,
  paintedOnLoop,
  restyledAt,
  restyleSection,
  restyleStripe,
  type StripeLines,
  sectionByNumber,
  setDashLength,
  setGapLength,
  splitAt,
} from '../../../streets/stripePatterns'
import type { StripePattern } from '../../../tenum'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { mixin } from '../../mixin'
import type { _ShapeBase } from '../../ShapeBase'

export interface StripeHit {
  key: number
  part: StripePart
}

/** A shape with stripes whose pattern may change along the way. */
export interface WithStripes {
  /** Copies of the lines of a stripe with their sections. */
  readStripe(key: number): Editable<StripeLines> | undefined
  /** Keeps other sections for a stripe, and shows them. */
  writeStripe(key: number, lines: Editable<StripeLines>): void
  stripeHit(point: GeomPoint): StripeHit | undefined
  /** The number of the selected section; undefined while a stripe is selected as a whole. */
  selectedSectionNumber(): number | undefined

  /** False where there is no such stripe. */
  editStripe(key: number, edit: (lines: Editable<StripeLines>) => void): boolean
  /** Of the selected section, or of the whole stripe. */
  setStripePatternByKey(pattern: StripePattern, key: number): void
  setStripeDashLengthByKey(length: number, key: number): void
  setStripeGapLengthByKey(length: number, key: number): void
  setStripePatternAtPoint(pattern: StripePattern, point: GeomPoint): boolean
  splitStripeAtPoint(point: GeomPoint): boolean
  /** Gives the stretch between two points of a stripe a section of its own. */
  stripePaintPartialByKey(
    key: number,
    part: StripePart,
    from: PointLike,
    to: PointLike,
    pattern: StripePattern,
  ): void
}

/** Edits of stripes, for whoever can read and write their sections. */
export const _MixinStripes = mixin<WithStripes, _ShapeBase>([], (Base) => {
  abstract class Stripes extends Base implements WithStripes {
    abstract readStripe(key: number): Editable<StripeLines> | undefined
    abstract writeStripe(key: number, lines: Editable<StripeLines>): void
    abstract stripeHit(point: GeomPoint): StripeHit | undefined
    abstract selectedSectionNumber(): number | undefined

    editStripe(key: number, edit: (lines: Editable<StripeLines>) => void): boolean {
      const lines = this.readStripe(key)
      if (!lines) return false
      edit(lines)
      this.writeStripe(key, lines)
      return true
    }

    setStripePatternByKey(pattern: StripePattern, key: number): void {
      this.editStripe(key, (lines) => {
        const selected = sectionByNumber(lines, this.selectedSectionNumber())
        if (selected) restyleSection(selected, pattern)
        else restyleStripe(lines, pattern)
      })
    }
    setStripeDashLengthByKey(length: number, key: number): void {
      this.editStripe(key, (lines) => setDashLength(this.chosenSections(lines), length))
    }
    setStripeGapLengthByKey(length: number, key: number): void {
      this.editStripe(key, (lines) => setGapLength(this.chosenSections(lines), length))
    }
    /** The selected section, or all. */
    private chosenSections(lines: Editable<StripeLines>) {
      const selected = sectionByNumber(lines, this.selectedSectionNumber())
      return selected ? [selected] : allSections(lines)
    }

    setStripePatternAtPoint(pattern: StripePattern, point: GeomPoint): boolean {
      const hit = this.stripeHit(point)
      if (!hit) return false
      return this.editStripe(hit.key, (lines) => {
        const line = lines[hit.part] ?? lines.primary
        line.patterns = restyledAt(line.patterns, fractionAt(line.profile, point), pattern)
      })
    }
    splitStripeAtPoint(point: GeomPoint): boolean {
      const hit = this.stripeHit(point)
      if (!hit) return false
      return this.editStripe(hit.key, ({ primary }) => {
        primary.patterns = splitAt(primary.patterns, fractionAt(primary.profile, point))
      })
    }
    stripePaintPartialByKey(
      key: number,
      part: StripePart,
      from: PointLike,
      to: PointLike,
      pattern: StripePattern,
    ): void {
      this.editStripe(key, (lines) => {
        const line = lines[part]
        if (!line) return
        const [a, b] = [from, to].map((point) => fractionAt(line.profile, point))
        const paint = /z\s*$/i.test(line.profile) ? paintedOnLoop : paintedBetween
        line.patterns = paint(line.patterns, a, b, pattern)
      })
    }
  }
  return Stripes
})
