import { type StripePattern, stripePattern } from '../tenum'
import { UserSettings } from '../utility/UserSettings'
import type { Editable, StripeSection } from './records'

const { singleDash, doubleDash, solidDash, dashSolid, doubleSolid, circles } = stripePattern
const DASHED: readonly StripePattern[] = [singleDash, doubleDash, solidDash, dashSolid]
const DOUBLE: readonly StripePattern[] = [doubleDash, solidDash, dashSolid, doubleSolid]
const LENGTHS = ['dashLength', 'gapLength', 'initDash', 'initGap'] as const

export const isDashed = (pattern: StripePattern) => DASHED.includes(pattern)
export const patternIsDouble = (pattern: StripePattern) => DOUBLE.includes(pattern)

/** Not where the line of a turn bay lies over the section. */
export const isPaintable = ({ paintable }: StripeSection) => paintable !== false

/** A whole line of the pattern, with the lengths that the user's settings give. */
export function createPattern(pattern: StripePattern): Editable<StripeSection> {
  const section: Editable<StripeSection> = { pattern, startPct: 0, paintable: true }
  if (pattern === circles) section.gapLength = UserSettings.getSettingInStdU('stripeGapLength')
  if (!isDashed(pattern)) return section
  const dashLength = UserSettings.getSettingInStdU('stripeDashLength')
  const gapLength = UserSettings.getSettingInStdU('stripeGapLength')
  return { ...section, dashLength, gapLength, initDash: dashLength, initGap: 0 }
}

/** The new section has the old one's lengths wherever both have one. */
export function carryLengths(from: StripeSection, to: StripeSection): StripeSection {
  const result = { ...to }
  for (const name of LENGTHS)
    if (typeof from[name] === 'number' && typeof to[name] === 'number') result[name] = from[name]
  return result
}

/** The last section that begins before the fraction; the first when none does. */
export function sectionIndexAt(sections: readonly StripeSection[], fraction: number): number {
  return Math.max(
    0,
    sections.findLastIndex(({ startPct }) => startPct < fraction),
  )
}

/** Where the section ends. */
export function sectionStop(sections: readonly StripeSection[], index: number): number {
  return sections[index + 1]?.startPct ?? 1
}
