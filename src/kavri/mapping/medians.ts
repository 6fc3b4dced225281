import { cosDeg, sinDeg } from '../utility/UtilityMath'
import type { Way } from './joinStreets'
import type { Stretch } from './laneLines'
import { lengthOf, mayMeet, type Polyline, pathOf } from './polyline'

/** Inches between the pavements of two carriageways of which the edges look like one line. */
const NARROW = 12
/** Inches by which one comes nearer to the other, and along which it does so. */
const CLOSER = 6
const RAMP = 60

/** A stretch in inches, and whether the other carriageway lies to its left or to its right. */
interface Closing {
  from: number
  to: number
  side: 1 | -1
}

/**
 * The line between two carriageways that lie beside each other ends where their lane lines do: from a
 * crosswalk to the junction the pavement of one reaches into that of the other.
 * @param others of two carriageways, only one knows of the other
 */
export function closeMedian(
  way: Way,
  others: readonly Way[],
  withoutLines: ReadonlyMap<Way, readonly Stretch[]>,
  crosswalks: readonly Polyline[],
): Polyline {
  const path = pathOf(way.line)
  const length = path.getLength()
  const stretches = withoutLines.get(way)!.map(({ start, end }) => [start * length, end * length])
  const closings = ([1, -1] as const).flatMap((side) =>
    stretches
      .filter((ends) => ends.some((at) => isBesideAnother(way, side, at, others, withoutLines)))
      .map((ends) => ends.map((at) => endOnEdge(way, side, at, crosswalks)))
      .map(([from, to]): Closing => ({ from, to, side })),
  )
  if (closings.length === 0) return way.line
  const ramps = closings.flatMap(({ from, to }) => [from, from + RAMP, to - RAMP, to])
  const offsets = [...new Set([...cornersOf(way), ...ramps.filter((at) => 0 < at && at < length)])]
  return offsets
    .sort((a, b) => a - b)
    .map((at) => {
      const shares = closings.map(
        ({ from, to, side }) => side * Math.max(0, Math.min(1, (at - from) / RAMP, (to - at) / RAMP)),
      )
      const toLeft = CLOSER * shares.reduce((sum, share) => sum + share)
      return path.getAlignmentAtLength(at, toLeft)!.ptAlign
    })
}

const cornersOf = ({ line }: Way) => line.map((_, i) => lengthOf(line.slice(0, i + 1)))

const edgeAt = ({ line, width }: Way, side: number, at: number) =>
  pathOf(line).getAlignmentAtLength(at, (side * width) / 2)!.ptAlign

/** A slanted crosswalk crosses the edge of the pavement before or behind the middle. */
function endOnEdge(way: Way, side: number, at: number, crosswalks: readonly Polyline[]): number {
  const place = [edgeAt(way, side, at)]
  const near = crosswalks.filter((crosswalk) => mayMeet(crosswalk, place, way.width))
  const edge = pathOf(cornersOf(way).map((corner) => edgeAt(way, side, corner)))
  return (
    near
      .flatMap((crosswalk) => edge.getIntersection(pathOf(crosswalk)))
      .map(({ pt }) => pathOf(way.line).getOffsetsToPoint(pt)!.fromStart)
      .find((mark) => Math.abs(mark - at) < way.width / 2) ?? at
  )
}

/** Whether the edge of another street that has no lane lines either lies along this one's. */
function isBesideAnother(
  way: Way,
  side: number,
  at: number,
  others: readonly Way[],
  withoutLines: ReadonlyMap<Way, readonly Stretch[]>,
): boolean {
  const edge = edgeAt(way, side, at)
  const { rotateDeg } = pathOf(way.line).getAlignmentAtLength(at)!
  const place = [edge]
  return others.some((other) => {
    const stretches = withoutLines.get(other)!
    if (!stretches.length || !mayMeet(other.line, place, other.width)) return false
    const path = pathOf(other.line)
    const { x, y } = path.getPointClosest(edge)!
    const [dx, dy] = [x - edge.x, y - edge.y]
    const aside = side * (dy * cosDeg(rotateDeg) - dx * sinDeg(rotateDeg))
    const ahead = dx * cosDeg(rotateDeg) + dy * sinDeg(rotateDeg)
    if (Math.abs(aside - other.width / 2) > NARROW || Math.abs(ahead) > aside / 3) return false
    const [its, length] = [path.getOffsetsToPoint(edge)!.fromStart, path.getLength()]
    return stretches.some(
      ({ start, end }) => start * length - other.width < its && its < end * length + other.width,
    )
  })
}
