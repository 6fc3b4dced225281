import type { CurbReturn, StreetNet } from '../engine/net'
import { moveSetback, stretchOf } from './corner'
import { type End, type Meeting, meetingsOf } from './meetings'

/** Whether the setbacks of the two cross each other on a stripe that both lie on. */
export function overlaps(net: StreetNet, one: CurbReturn, other: CurbReturn): boolean {
  return meetingsOf(net, one, other).some(areCrossed)
}

/** Lets both curb lines end where they meet: each keeps what it can of the setback that it wants. */
export function negotiateOverlap(net: StreetNet, one: CurbReturn, other: CurbReturn): void {
  for (const meeting of meetingsOf(net, one, other)) if (areCrossed(meeting)) negotiate(meeting)
}

function areCrossed({ one, other, toOne }: Meeting): boolean {
  const a = one.side.record.apexOffset
  const b = toOne(other.side.record.apexOffset)
  const [setbackA, setbackB] = [effectiveSetback(one), toOne(effectiveSetback(other))]
  if (a === b) return (setbackA - a) * (setbackB - b) < 0
  return a < b ? setbackA > setbackB : setbackA < setbackB
}

/** Where the other street passes over this one, the corner takes nothing of the stripe. */
function effectiveSetback({ curbReturn, index, side }: End): number {
  const { apexOffset, setbackOffset } = side.record
  return curbReturn.stripes[1 - index].isOverpass ? apexOffset : setbackOffset
}

function negotiate({ one, other, toOne, toOther }: Meeting): void {
  const [a, b] = [one.side.record.apexOffset, toOne(other.side.record.apexOffset)]
  const [wantedA, wantedB] = [one.side.record.setbackPref, other.side.record.setbackPref]
  const [movesA, movesB] = [canMove(one), canMove(other)]
  const gap = Math.abs(a - b)
  const sign = a < b ? 1 : -1
  let meeting: number
  if (wantedA < gap / 2) meeting = a + sign * wantedA
  else if (wantedB < gap / 2) meeting = b - sign * wantedB
  else if (movesA && movesB) meeting = (a + b) / 2
  else if (movesA) {
    meeting = wantedB > gap ? b : a + sign * wantedA
    if (wantedB > gap && other.side.record.isOverpass) fillInStripeSetback(one, b)
  } else {
    meeting = wantedA > gap ? a : b - sign * wantedB
    if (wantedA > gap && one.side.record.isOverpass) fillInStripeSetback(other, toOther(a))
  }
  if (movesA) moveSetback(one.side, Math.abs(meeting - a))
  if (movesB) moveSetback(other.side, Math.abs(meeting - b))
}

function canMove({ curbReturn }: End): boolean {
  return curbReturn.stripes.every(({ isOverpass }) => !isOverpass)
}

/** Paints the stripe between the place and the corner's setback: there it isn't part of the corner any more. */
function fillInStripeSetback({ curbReturn, index, side }: End, offset: number): void {
  curbReturn.spans[index] = stretchOf(side, offset, side.record.setbackOffset).getSvgPathData()
}
