import type { StreetBreakLineType } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { BreakLineProposal } from './net'

/** A line across a street where an intersection area begins or ends, the same way across as all others. */
export interface StreetBreakLine {
  type: StreetBreakLineType
  axisOffset: number
  /** It ends an area; otherwise it begins one. */
  closes: boolean
  line: GeomLine
  apexLine: GeomLine
  /** Of the curb returns at the start and at the end of the line; 0 where there is none. */
  curbReturnKeys: [number, number]
  crossStreetKeys: [number, number]
  isOverpass: boolean
  isUnderpass: boolean
}

/** Lines run from the border with the lower stripe key to the other one, unless the proposal knows better. */
export function breakLineOf(proposal: BreakLineProposal): StreetBreakLine {
  const { points, apexes, curbReturnKeys, stripeKeys } = proposal
  const isFlipped = proposal.isFlipped ?? stripeKeys[0] >= stripeKeys[1]
  const [a, b] = isFlipped ? [1, 0] : [0, 1]
  return {
    type: proposal.type,
    axisOffset: proposal.axisOffset,
    closes: proposal.closes,
    line: new GeomLine(points[a], points[b]),
    apexLine: new GeomLine(apexes[a], apexes[b]),
    curbReturnKeys: [curbReturnKeys[a], curbReturnKeys[b]],
    crossStreetKeys: proposal.crossStreetKeys,
    isOverpass: proposal.isOverpass,
    isUnderpass: proposal.isUnderpass,
  }
}

/** Sorts the lines along the street. One that begins an area goes before those that it crosses. */
export function inOrder(lines: readonly StreetBreakLine[]): StreetBreakLine[] {
  const sorted = lines.toSorted((a, b) => a.axisOffset - b.axisOffset)
  for (let i = sorted.length - 1; i > 0; i--) {
    const [before, line] = [sorted[i - 1], sorted[i]]
    if (line.closes || !line.line.getPointIntersect(before.line)) continue
    sorted[i - 1] = line
    sorted[i] = before
  }
  return sorted
}
