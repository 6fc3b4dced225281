import { type StreetIntersectionLocation, streetBreakLineType, streetIntersectionLocation } from '../../tenum'
import type { IntersectionAreaRecord } from '../records'
import type { StreetBreakLine } from './breakLine'
import { type CornersByKey, findCrossingSpans, type Span } from './crossingSpans'
import { type NetStreet, type StreetNet, streetKeysOf } from './net'
import { suppressesStripes } from './suppression'
import { untwisted } from './untwisted'

/** A stretch of a street that an intersection takes up; without a line it reaches the street's end. */
export interface AreaSpan {
  start?: StreetBreakLine
  stop?: StreetBreakLine
  location: StreetIntersectionLocation
  /** Of all corners in it, not only of the outermost. */
  curbReturnKeys: number[]
}

const { streetStart, streetStop, streetMid, streetBothEnds } = streetIntersectionLocation

/** The areas of a street between its break lines, beside the settled ones: crossings that overlap make one area. */
export function findSpans(
  net: StreetNet,
  street: NetStreet,
  lines: readonly StreetBreakLine[],
  corners: CornersByKey,
  settled: readonly IntersectionAreaRecord[],
): AreaSpan[] {
  const length = street.axis.getLength()
  const crossings = findCrossingSpans(net, street, lines, corners, settled).map((span) =>
    stretchOf(span, length),
  )
  const keysIn = (stretch: Stretch) =>
    lines
      .filter(
        ({ axisOffset }) =>
          holds(stretch, axisOffset) || (stretch.isOverSeam && holds(stretch, axisOffset + length)),
      )
      .flatMap((line) => line.curbReturnKeys)
  const isMerge = (stretch: Stretch) => {
    const { start, stop, crossStreetKey } = stretch
    if (!start || !stop || [start, stop].some((line) => line.isOverpass || line.isUnderpass)) return false
    const within = [start, stop]
      .flatMap(({ curbReturnKeys }) => curbReturnKeys.flatMap((key) => corners.get(key) ?? []))
      .filter((corner) => !crossStreetKey || streetKeysOf(corner).includes(crossStreetKey))
    return !suppressesStripes(net, street, [start.line, stop.line], within)
  }
  return joined(crossings, length, isMerge).map((stretch) => ({
    ...locate(street, stretch),
    curbReturnKeys: keysIn(stretch),
  }))
}

function holds({ from, to }: Stretch, offset: number): boolean {
  return from <= offset && offset <= to
}

/** Offsets along the axis; a span over a loop's start ends behind the length. */
interface Stretch extends Span {
  from: number
  to: number
}

/** The lines of a joint stand for the end of the street: the area goes on into the connected shape. */
function stretchOf({ start, stop, isOverSeam, crossStreetKey }: Span, length: number): Stretch {
  const { opposingCurbReturnsDifferentStreets: joint } = streetBreakLineType
  const first = start?.type === joint && stop ? undefined : start
  const last = stop?.type === joint && first ? undefined : stop
  const from = first?.axisOffset ?? 0
  const to = last ? last.axisOffset + (isOverSeam ? length : 0) : length
  const [least, most] = [Math.min(from, to), Math.max(from, to)]
  return { start: first, stop: last, isOverSeam, crossStreetKey, from: least, to: most }
}

/** Where another street merges just before a junction, the area is that of the junction: the lane lines go on up to it. */
function joined(
  stretches: readonly Stretch[],
  length: number,
  isMerge: (stretch: Stretch) => boolean,
): Stretch[] {
  const result: Stretch[] = []
  for (const stretch of stretches.toSorted((a, b) => a.from - b.from)) {
    const last = result.at(-1)
    if (!last || !overlap(last, stretch)) {
      result.push(stretch)
      continue
    }
    const [isLastMerge, isThisMerge] = [last, stretch].map(isMerge)
    if (isLastMerge === isThisMerge) result[result.length - 1] = union(last, stretch)
    else if (isLastMerge) result[result.length - 1] = stretch
  }
  const last = result.at(-1)
  if (!last?.isOverSeam) return result
  // Where it comes round, it may reach the first ones.
  const [first] = result
  if (first === last || first.from + length >= last.to) return result
  const shifted = { ...first, from: first.from + length, to: first.to + length }
  return [...result.slice(1, -1), union(last, shifted)]
}

/** The areas at both ends of a short street stay apart: as one it would have no corner left. */
function overlap(a: Stretch, b: Stretch): boolean {
  if (!a.start && !b.stop) return false
  return b.from < a.to || Boolean(b.start && a.stop && b.start.line.getPointIntersect(a.stop.line))
}

function union(a: Stretch, b: Stretch): Stretch {
  const last = b.to > a.to ? b : a
  const crossStreetKey = a.crossStreetKey === b.crossStreetKey ? a.crossStreetKey : undefined
  return { ...a, stop: last.stop, to: last.to, isOverSeam: a.isOverSeam || b.isOverSeam, crossStreetKey }
}

function locate(street: NetStreet, { start, stop, isOverSeam }: Stretch): Omit<AreaSpan, 'curbReturnKeys'> {
  if (!start || !stop) return { start, stop, location: start ? streetStop : streetStart }
  const rounds = (stop.axisOffset - start.axisOffset) / street.axis.getLength() + (isOverSeam ? 1 : 0)
  return { ...untwisted(street, start, stop, rounds), location: isOverSeam ? streetBothEnds : streetMid }
}
