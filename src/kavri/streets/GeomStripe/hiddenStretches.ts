import { stripePattern } from '../../tenum'
import { isDashed, sectionIndexAt } from '../patternSections'
import type { Editable, HiddenSegment, StripeSection } from '../records'

export type HiddenStretch = Pick<HiddenSegment, 'startPct' | 'stopPct'>

/** The sections with the stretches left out; `length` is that of the line, in inches. */
export function hideStretches(
  sections: readonly StripeSection[],
  hidden: readonly HiddenStretch[],
  length: number,
): StripeSection[] {
  if (hidden.length === 0) return sections.map((section) => ({ ...section }))
  const firstStop = hidden[0].startPct
  const leading = sections.slice(0, countBefore(sections, firstStop)).map((section) => ({ ...section }))
  if (leading.length === 1 && isDashed(leading[0].pattern)) endWithDash(leading[0], length * firstStop)
  return [
    ...leading,
    ...hidden.flatMap(({ startPct, stopPct }, i) => [
      { pattern: stripePattern.invisible, startPct },
      ...(stopPct < 1 ? resumed(sections, stopPct, hidden[i + 1]?.startPct ?? Number.POSITIVE_INFINITY) : []),
    ]),
  ]
}

function countBefore(sections: readonly StripeSection[], fraction: number): number {
  const index = sections.findIndex(({ startPct }) => startPct >= fraction)
  return index < 0 ? sections.length : index
}

/** What goes on behind a hidden stretch, up to the next one. */
function resumed(sections: readonly StripeSection[], from: number, to: number): StripeSection[] {
  const index = sectionIndexAt(sections, from)
  const later = sections.slice(index + 1).filter(({ startPct }) => startPct < to)
  return [{ ...sections[index], startPct: from }, ...later.map((section) => ({ ...section }))]
}

/** Moves the dashes so that one of them ends where the section does. */
function endWithDash(section: Editable<StripeSection>, length: number): void {
  const { dashLength = 0, gapLength = 0 } = section
  const cycle = dashLength + gapLength
  if (!(cycle > 0)) return
  const rest = length - Math.floor(length / cycle) * cycle
  section.initDash = rest > dashLength ? 0 : rest
  section.initGap = rest > dashLength ? rest - dashLength : 0
}
