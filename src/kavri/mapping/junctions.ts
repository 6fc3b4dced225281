import type { AxisSection } from '../streets/StreetLike'
import type { GeomPoint } from '../utility/GeomPoint'
import { cosDeg, sinDeg } from '../utility/UtilityMath'
import { isRing, LEVELS, type Way } from './joinStreets'
import { lastOf, lengthOf, mayMeet, type Polyline, pathOf, withoutNeedless } from './polyline'

/** Inches between ends that meet. */
export const REACH = 36
/** Inches along a way by which its direction is told: the data may begin with a crumb. */
const AHEAD = 120
/** Ways that part by fewer degrees don't cross: one forks off the other. */
export const FORK_DEGREES = 35
/** Inches that a corner takes up beside the street that it leads into. */
const CORNER = 180
/** Inches by which a street may leave its line on the map, which is no more exact. */
const ASIDE = 6

export interface End {
  street: Way
  isStart: boolean
}

/** The street's line as it leaves that end. */
export function leaving({ street, isStart }: End): Polyline {
  return isStart ? street.line : street.line.toReversed()
}

export function pointOf({ street, isStart }: End): GeomPoint {
  return isStart ? street.line[0] : lastOf(street.line)
}

/** Degrees in which the line sets out. */
export function headingOf(line: Polyline): number {
  const ahead = pathOf(line).getPointAtLength(Math.min(AHEAD, lengthOf(line)))
  return (Math.atan2(ahead.y - line[0].y, ahead.x - line[0].x) * 180) / Math.PI
}

/** From -180 to 180. */
export function turnBetween(heading: number, next: number): number {
  return ((((next - heading + 180) % 360) + 360) % 360) - 180
}

const isWithin = (sections: readonly AxisSection[], offset: number) =>
  sections.some(({ start, end }) => start <= offset && offset <= end)

/** Where the lines meet on one level, as distances from the starts of both. */
export function meetings(way: Way, other: Way): [number, number][] {
  const [mine, its] = [way, other].map(({ line }) => pathOf(line))
  const crossings = mine
    .getIntersection(its)
    .map(({ offset0, offset1 }): [number, number] => [offset0, offset1])
  const box = mine.getBoundingBox()!
  const ends = ([true, false] as const).flatMap((isStart): [number, number][] => {
    const point = pointOf({ street: other, isStart })
    const isFar =
      point.x < box.left - REACH ||
      point.x > box.right + REACH ||
      point.y < box.bottom - REACH ||
      point.y > box.top + REACH
    if (isFar || mine.getPointClosest(point)!.distance(point) > REACH) return []
    return [[mine.getOffsetsToPoint(point)!.fromStart, isStart ? 0 : lengthOf(other.line)]]
  })
  return [...crossings, ...ends].filter(([a, b]) =>
    LEVELS.every((level) => isWithin(way.sections[level], a) === isWithin(other.sections[level], b)),
  )
}

/** A street that leaves a place to one side or to both. */
export interface Branch {
  heading: number
  width: number
}

/** What leaves the point of the other streets. */
export function branchesAt(point: GeomPoint, streets: readonly Way[]): Branch[] {
  const place = [point]
  return streets.flatMap((street) => {
    if (!mayMeet(street.line, place, REACH)) return []
    const path = pathOf(street.line)
    if (path.getPointClosest(point)!.distance(point) > REACH) return []
    const [at, length] = [path.getOffsetsToPoint(point)!.fromStart, path.getLength()]
    const branch = (isBack: boolean): Branch => {
      const ahead = path.getPointAtLength(isBack ? Math.max(0, at - AHEAD) : Math.min(length, at + AHEAD))
      return { heading: headingOf([path.getPointAtLength(at), ahead]), width: street.width }
    }
    return [...(at > REACH ? [branch(true)] : []), ...(at < length - REACH ? [branch(false)] : [])]
  })
}

/** Whether it leaves the road, which leaves the place by these two headings, for its left or its right. */
export function sideOf({ heading }: Branch, [back, ahead]: readonly [number, number]): -1 | 0 | 1 {
  const [fromAhead, fromBack] = [turnBetween(ahead, heading), turnBetween(back, heading)]
  if (Math.min(Math.abs(fromAhead), Math.abs(fromBack)) < FORK_DEGREES) return 0
  return fromAhead > 0 ? 1 : -1
}

/** Inches along a road from the middle of a junction to where the corner of the branch ends. */
export function clearance(roadWidth: number, { width }: Pick<Branch, 'width'>, degrees: number): number {
  const sin = Math.max(Math.abs(sinDeg(degrees)), 0.5)
  return (width + roadWidth * Math.abs(cosDeg(degrees))) / (2 * sin) + CORNER
}

/** Inches from the end up to the first junction beyond that distance. */
export function roomAt(end: End, from: number, streets: readonly Way[]): number {
  const { street, isStart } = end
  const length = lengthOf(street.line)
  const path = pathOf(street.line)
  const rooms = streets
    .filter((other) => other !== street)
    .flatMap((other) =>
      meetings(street, other).flatMap(([at, its]) => {
        const distance = isStart ? at : length - at
        if (distance <= from + REACH) return []
        const heading = path.getAlignmentAtLength(at)!.rotateDeg
        const degrees = pathOf(other.line).getAlignmentAtLength(its)!.rotateDeg - heading
        if (Math.abs(sinDeg(degrees)) < sinDeg(FORK_DEGREES)) return []
        return distance - clearance(street.width, other, degrees)
      }),
    )
  return Math.max(from, Math.min(length, ...rooms))
}

/** Where other streets cross or meet the way at an angle, in inches along it. */
export function crossingsOf(way: Way, streets: readonly Way[]): { at: number; other: Way }[] {
  const path = pathOf(way.line)
  const length = path.getLength()
  return streets
    .filter((other) => other !== way && mayMeet(way.line, other.line, other.width + REACH))
    .flatMap((other) => {
      const its = pathOf(other.line)
      // An end that was moved aside still lies in the other street.
      const ends = [0, length].filter((at) => {
        const point = path.getPointAtLength(at)
        return its.getPointClosest(point)!.distance(point) < other.width / 2
      })
      return [...meetings(way, other).map(([at]) => at), ...ends]
        .filter((at) => {
          const { ptAlign, rotateDeg } = path.getAlignmentAtLength(at)!
          const degrees = its.getAlignmentAtLength(its.getOffsetsToPoint(ptAlign)!.fromStart)!.rotateDeg
          return Math.abs(sinDeg(degrees - rotateDeg)) > sinDeg(FORK_DEGREES)
        })
        .map((at) => ({ at, other }))
    })
}

/**
 * Streets that hardly bend before the junctions at their ends run straight up to them: a turn bay lies in the last
 * straight piece. Where other streets or crosswalks end on a street, it stays.
 */
export function straightenEnds(streets: readonly Way[], crosswalks: readonly Polyline[]): void {
  const ends = crosswalks.map((line) => [line[0], lastOf(line)])
  const shared = sharedPoints([...streets.map(({ line }) => line), ...ends])
  const isShared = (point: GeomPoint) => shared.has(String(point))
  for (const street of streets) {
    if (isRing(street)) continue
    const { line } = street
    const [start, stop] = [line[0], lastOf(line)]
    const bends = withoutNeedless(line, ASIDE, isShared)
    const from = isShared(start) ? line.indexOf(bends[1]) : 1
    const to = isShared(stop) ? line.indexOf(bends.at(-2)!) : line.length - 2
    street.line = [start, ...line.slice(from, to + 1), stop]
  }
}

/** The points that the map has on several of the lines, as texts. */
function sharedPoints(lines: readonly Polyline[]): Set<string> {
  const [once, shared] = [new Set<string>(), new Set<string>()]
  for (const point of lines.flat().map(String)) (once.has(point) ? shared : once).add(point)
  return shared
}
