import type { StreetBreakLine } from './breakLine'
import type { NetStreet } from './net'
import { borderNear } from './outline'
import { aheadOf } from './paths'

/**
 * The lines of an area such that it begins before it ends on both borders. A line that goes straight across
 * from a single curb return may cross the other one: then both meet at the border. Two corners change places.
 * `rounds` is the part of a loop that the area takes up.
 */
export function untwisted(street: NetStreet, start: StreetBreakLine, stop: StreetBreakLine, rounds: number) {
  const lines = { start, stop }
  for (const side of [0, 1] as const) {
    const [from, to] = [start, stop].map(({ line }) => line[ENDS[side]])
    const border = borderNear(street, from)
    const [a, b] = [from, to].map((point) => border.getOffsetsToPoint(point)?.fromStart ?? 0)
    if (aheadOf(border, a, b, rounds) >= a) continue
    const [hasFirst, hasLast] = [start, stop].map(({ curbReturnKeys }) => curbReturnKeys[side] !== 0)
    if (hasLast || !hasFirst) lines.start = withEndOf(lines.start, stop, side, hasFirst)
    if (hasFirst || !hasLast) lines.stop = withEndOf(lines.stop, start, side, hasLast)
  }
  return lines
}

const ENDS = ['ptStart', 'ptStop'] as const

function withEndOf(
  one: StreetBreakLine,
  other: StreetBreakLine,
  side: 0 | 1,
  takesCorner: boolean,
): StreetBreakLine {
  const [line, apexLine] = [one.line.clone(), one.apexLine.clone()]
  line[ENDS[side]] = other.line[ENDS[side]].clone()
  apexLine[ENDS[side]] = other.apexLine[ENDS[side]].clone()
  const curbReturnKeys: StreetBreakLine['curbReturnKeys'] = [...one.curbReturnKeys]
  if (takesCorner) curbReturnKeys[side] = other.curbReturnKeys[side]
  return { ...one, line, apexLine, curbReturnKeys }
}
