import { type StripePattern, stripePattern } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import {
  carryLengths,
  createPattern,
  isDashed,
  isPaintable,
  sectionIndexAt,
  sectionStop,
} from './patternSections'
import type { Editable, StripeRecord, StripeSection } from './records'

/** A stretch that ends this near to an end of the line is painted up to it. */
const SNAP = 0.02

/** The lines of a stripe with their sections. */
export type StripeLines = Pick<StripeRecord, 'primary' | 'axis'>
/** Of lines that may be changed, the sections may be, too. */
type SectionOf<Lines extends StripeLines> = Lines['primary']['patterns'][number]

/** Sections are numbered through both lines of a stripe, the primary ones first. */
export function sectionByNumber<Lines extends StripeLines>(
  stripe: Lines,
  number: number | undefined,
): SectionOf<Lines> | undefined {
  if (number === undefined) return undefined
  const { patterns } = stripe.primary
  return number < patterns.length || !stripe.axis
    ? patterns[number]
    : stripe.axis.patterns[number - patterns.length]
}

export const allSections = <Lines extends StripeLines>({ primary, axis }: Lines): SectionOf<Lines>[] => [
  ...primary.patterns,
  ...(axis?.patterns ?? []),
]

/** Changes the section where it stands. */
export function restyleSection(section: Editable<StripeSection>, pattern: StripePattern): void {
  const { startPct, paintable } = section
  const restyled = { ...carryLengths(section, createPattern(pattern)), startPct, paintable }
  for (const name of Object.keys(section)) delete section[name as keyof StripeSection]
  Object.assign(section, restyled)
}

/** Gives the whole stripe one pattern; what a turn bay covers stays covered. */
export function restyleStripe(stripe: Editable<StripeLines>, pattern: StripePattern): void {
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

/** A list in which the stretch from one fraction toward another has a section of its own. */
export function paintedBetween(
  sections: readonly StripeSection[],
  a: number,
  b: number,
  pattern: StripePattern,
): StripeSection[] {
  const [from, to] = a < b ? [a, b] : [b, a]
  const [first, last] = paintableAround(sections, a)
  const toEnd = to > 1 - SNAP
  const start = Math.max(first, !toEnd && from < SNAP ? 0 : from)
  const stop = Math.min(last, toEnd ? 1 : to)
  if (a === b || start >= stop) return [...sections]
  const before = sections.filter(({ startPct }) => startPct < start)
  const next = sections.findLastIndex(({ startPct }) => startPct <= stop)
  const after = stop < 1 ? [{ ...sections[next], startPct: stop }, ...sections.slice(next + 1)] : []
  return [...before, { ...createPattern(pattern), startPct: start }, ...after]
}

/** The same the shorter way round a loop, which may lead across its start. */
export const paintedOnLoop: typeof paintedBetween = (sections, a, b, pattern) => {
  if (Math.abs(a - b) <= 0.5) return paintedBetween(sections, a, b, pattern)
  return paintedBetween(paintedBetween(sections, 0, Math.min(a, b), pattern), Math.max(a, b), 1, pattern)
}

/** Painting ends where a turn bay covers the line. */
function paintableAround(sections: readonly StripeSection[], fraction: number): [number, number] {
  const covered = sections.findIndex((section) => !isPaintable(section))
  if (covered < 0) return [0, 1]
  const [start, stop] = [sections[covered].startPct, sectionStop(sections, covered)]
  return fraction < (start + stop) / 2 ? [0, start] : [stop, 1]
}

export function fractionAt(profile: string, point: PointLike): number {
  return readPolyArc(profile).getOffsetsToPoint(point)?.fromStartPercent ?? 0
}

export const hasGaps = ({ pattern }: StripeSection) => isDashed(pattern) || pattern === stripePattern.circles

export function setDashLength(sections: readonly Editable<StripeSection>[], length: number): void {
  for (const section of sections.filter(({ pattern }) => isDashed(pattern)))
    Object.assign(section, { dashLength: length, initDash: length })
}

export function setGapLength(sections: readonly Editable<StripeSection>[], length: number): void {
  for (const section of sections.filter(hasGaps))
    Object.assign(section, { gapLength: length, initGap: length })
}
