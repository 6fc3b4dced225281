/*
 * Recomputes where the sections of a line begin when a turn bay covers part of it. It copies the
 * stored sections, finds the covered one, works out the fraction at which the lines part, and then
 * rebuilds the list for a bay at the start or at the end. A flattened bay has no such point, so
 * the painted sections on the far side of the covered one are dropped.
 */
import { stripePattern } from '../../tenum'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { createPattern } from '../patternSections'
import type { Editable, StripeSection } from '../records'

/** Where a stripe's turn bay leaves or meets its undisplaced line; fractions are of the bay's segment. */
export interface TurnBaySpec {
  /**
   * When true, the covered part comes first and the painted one follows it; when false, the order
   * is reversed.
   */
  atEnd: boolean
  multiSegment: boolean
  transitionPercentFromStart: number
  /**
   * Distance from `transitionPercentFromStart` to the parting point, taken off for a bay at the
   * start and added for a single-segment bay at the end.
   */
  curveStartOffset: number
  curveStopOffset?: number
  /** 0 when the bay has been flattened. */
  stopOffset: number
  transitionRadius?: number
}

/**
 * The sections of a stripe's undisplaced line: where the bay's own line lies over it, it is invisible
 * and can't be painted; that part is made to end or begin where the two lines part.
 */
export function turnBaySections(
  stored: readonly StripeSection[],
  axis: GeomPolyArc,
  bay: TurnBaySpec,
): StripeSection[] {
  // The steps below overwrite `startPct` and `paintable`, so they must work on copies or the
  // stored records would change with each drawing.
  const sections = stored.map((section) => ({ ...section }))
  const covered = coveredIndex(sections, bay.atEnd)
  const parting = partingFraction(axis, bay)
  return bay.atEnd
    ? openedAtEnd(sections, covered, parting, bay.stopOffset === 0)
    : openedAtStart(sections, covered, parting, bay.stopOffset === 0)
}

/** Index of the first section that can't be painted, or -1. */
function coveredIndex(sections: Editable<StripeSection>[], atEnd: boolean): number {
  const index = sections.findIndex(({ paintable }) => paintable === false)
  // Without a marked section, an invisible one at the covered side of the line is taken and marked
  // instead.
  const outer = atEnd ? 0 : sections.length - 1
  if (index >= 0 || sections[outer]?.pattern !== stripePattern.invisible) return index
  console.warn('Warning: No nonpaintable pattern found in turn bay axis.')
  sections[outer].paintable = false
  return outer
}

function partingFraction(axis: GeomPolyArc, bay: TurnBaySpec): number {
  const { transitionPercentFromStart: middle, curveStartOffset: half, curveStopOffset } = bay
  const length = axis.getLength()
  const lengthOf = (index: number) => axis.arrSegments.at(index)?.getLength() ?? 0
  if (!length) return 0
  if (!bay.atEnd) return clamp((lengthOf(0) * (middle - half)) / length)
  if (!bay.multiSegment) return clamp(middle + half)
  const curve = Number.isFinite(curveStopOffset) ? curveStopOffset! : -half
  // Measured back from the end of the line, since the bay lies in the last segment and the
  // fractions count from that segment's start.
  return clamp((length - lengthOf(-1) * (1 - (curve + middle))) / length)
}

const clamp = (fraction: number) => Math.max(0, Math.min(1, fraction))

function openedAtEnd(
  sections: Editable<StripeSection>[],
  covered: number,
  parting: number,
  isFlat: boolean,
): StripeSection[] {
  if (isFlat) return covered < 0 ? sections : sections.slice(0, covered + 1)
  if (covered < 0) return openedAtEnd([coveredSection(0), ...sections], 0, parting, false)
  if (covered === sections.length - 1)
    return [...sections, { ...createPattern(stripePattern.singleSolid), startPct: parting }]
  const last = sections.findLastIndex(({ startPct }) => startPct < parting)
  // The section in force at the parting point is pulled there and those before it are dropped:
  // with starts 0 (covered), 0 and 0.9 and a parting at 0.7, the painted ones begin at 0.7 and
  // 0.9. The lower bound keeps the covered section itself from being moved.
  const painted = sections.slice(Math.max(last, covered + 1))
  painted[0].startPct = parting
  return [...sections.slice(0, covered + 1), ...painted]
}

function openedAtStart(
  sections: Editable<StripeSection>[],
  covered: number,
  parting: number,
  isFlat: boolean,
): StripeSection[] {
  if (isFlat) {
    const rest = sections.slice(Math.max(0, covered))
    if (rest[0]) rest[0].startPct = 0
    return rest
  }
  // The added section goes last, so the old `sections.length` is its index.
  if (covered < 0)
    return openedAtStart([...sections, coveredSection(parting)], sections.length, parting, false)
  const painted = sections.slice(0, covered).filter(({ startPct }) => startPct < parting)
  // A covered section that came first has nothing painted before it, so a solid line fills the way
  // to the parting point.
  if (covered === 0 && parting !== 0) painted.push(createPattern(stripePattern.singleSolid))
  return [...painted, { ...sections[covered], startPct: parting }, ...sections.slice(covered + 1)]
}

const coveredSection = (startPct: number): StripeSection => ({
  ...createPattern(stripePattern.invisible),
  startPct,
  paintable: false,
})
