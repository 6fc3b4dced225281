import type { StripeSection } from '../records'

/** A break this near to an end of the line snaps to it. */
const SNAP = 0.02
/** While the drag lasts, the section that will go keeps this much of the line. */
const SLIVER = 0.001

/** The sections after the start of one was dragged to a fraction of the line. */
export function movedBreak(
  sections: readonly StripeSection[],
  index: number,
  fraction: number,
  final: boolean,
): StripeSection[] {
  const moved = sections[index]
  if (!moved || moved.startPct === fraction) return [...sections]
  const later = sections.slice(index + 1)
  if (fraction < SNAP) {
    if (final || index === 0) return [{ ...moved, startPct: 0 }, ...later]
    return [{ ...sections[index - 1], startPct: 0 }, { ...moved, startPct: SLIVER }, ...later]
  }
  const earlier = sections.slice(0, index)
  if (fraction > 1 - SNAP) return final ? earlier : [...earlier, { ...moved, startPct: 1 - SLIVER }]
  // Sections that the break has passed are gone; of those ahead the last one is left and begins there.
  const passed = later.findLastIndex(({ startPct }) => startPct < fraction)
  const next = passed < 0 ? moved : later[passed]
  return [
    ...earlier.filter(({ startPct }) => startPct <= fraction),
    { ...next, startPct: fraction },
    ...later.slice(passed + 1),
  ]
}
