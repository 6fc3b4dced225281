import { type StripePattern, stripePattern } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import { carryLengths, createPattern, isDashed, isPaintable, sectionIndexAt } from './patternSections'
import type { StripeRecord, StripeSection } from './records'

/** A stretch that ends this near to an end of the line is painted up to it. */
const SNAP = 0.02

/** Sections are numbered through both lines of a stripe, the primary ones first. */
export function sectionByNumber(stripe: StripeRecord, number: number | undefined): StripeSection | undefined {
  if (number === undefined) return undefined
  const { patterns } = stripe.primary
  return number < patterns.length || !stripe.axis
    ? patterns[number]
    : stripe.axis.patterns[number - patterns.length]
}

export const allSections = ({ primary, axis }: StripeRecord) => [
  ...primary.patterns,
  ...(axis?.patterns ?? []),
]

/** Changes the section where it stands. */
export function restyleSection(section: StripeSection, pattern: StripePattern): void {
  const { startPct, paintable } = section
  const restyled = { ...carryLengths(section, createPattern(pattern)), startPct, paintable }
  for (const name of Object.keys(section)) delete section[name as keyof StripeSection]
  Object.assign(section, restyled)
}

/** Gives the whole stripe one pattern; what a turn bay covers stays covered. */
export function restyleStripe(stripe: StripeRecord, pattern: StripePattern): void {
  const { primary, axis } = stripe
  let section = createPattern(pattern)
  if (primary.patterns.length === 1) section = carryLengths(primary.patterns[0], section)
  if (axis?.patterns.length) {
    const covered = Math.max(
      0,
      axis.patterns.findIndex((part) => !isPaintable(part)),
    )
    const [first, last] = [axis.patterns[0], axis.patterns.at(-1)!]
    section = carryLengths(isPaintable(first) ? first : (axis.patterns[1] ?? first), section)
    const before = isPaintable(first) ? [{ ...section }] : []
    const after = isPaintable(last)
      ? [{ ...section, startPct: axis.patterns[covered + 1]?.startPct ?? 0 }]
      : []
    axis.patterns = [...before, axis.patterns[covered], ...after]
  }
  primary.patterns = [section]
}

/** A list in which the section at the fraction has another pattern. */
export function restyledAt(sections: readonly StripeSection[], fraction: number, pattern: StripePattern) {
  const index = sectionIndexAt(sections, fraction)
  const old = sections[index]
  return sections.with(index, {
    ...carryLengths(old, createPattern(pattern)),
    startPct: old.startPct,
  })
}

/** A list in which the section at the fraction begins anew there. */
export function splitAt(sections: readonly StripeSection[], fraction: number): StripeSection[] {
  const index = sectionIndexAt(sections, fraction)
  return sections.toSpliced(index + 1, 0, { ...sections[index], startPct: fraction })
}

/** A list in which the stretch between two fractions has a section of its own. */
export function paintedBetween(
  sections: readonly StripeSection[],
  a: number,
  b: number,
  pattern: StripePattern,
): StripeSection[] {
  if (a === b) return [...sections]
  const [from, to] = a < b ? [a, b] : [b, a]
  const toEnd = to > 1 - SNAP
  const start = !toEnd && from < SNAP ? 0 : from
  const before = sections.filter(({ startPct }) => startPct < start)
  const next = sectionIndexAt(sections, to)
  const after = toEnd ? [] : [{ ...sections[next], startPct: to }, ...sections.slice(next + 1)]
  return [...before, { ...createPattern(pattern), startPct: start }, ...after]
}

export function fractionAt(profile: string, point: PointLike): number {
  return readPolyArc(profile).getOffsetsToPoint(point)?.fromStartPercent ?? 0
}

export const hasGaps = ({ pattern }: StripeSection) => isDashed(pattern) || pattern === stripePattern.circles

export function setDashLength(sections: readonly StripeSection[], length: number): void {
  for (const section of sections.filter(({ pattern }) => isDashed(pattern)))
    Object.assign(section, { dashLength: length, initDash: length })
}

export function setGapLength(sections: readonly StripeSection[], length: number): void {
  for (const section of sections.filter(hasGaps))
    Object.assign(section, { gapLength: length, initGap: length })
}
