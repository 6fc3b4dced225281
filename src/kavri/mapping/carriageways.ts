import { GeomPoint } from '../utility/GeomPoint'
import { toRadians } from '../utility/UtilityMath'
import { byLevel, measuresOf, USUAL_LANES, type Way } from './joinStreets'
import { branchesAt, type End, headingOf, leaving, pointOf, REACH, turnBetween } from './junctions'
import { between, lengthOf, type Polyline, pathOf, pointsOf } from './polyline'

/** Carriageways leave their road by fewer degrees. */
const MOST_TURN_DEGREES = 60
/** Inches: from where a road splits, it has the lanes of its carriageways for this length. */
const STUB = 240
/** Inches for which they go straight on at first, so that their ends lie on that of the road. */
const STRAIGHT = 60
/** Inches: on a shorter way from there to their own lines they would swerve. */
const TAPER = 600
/** Inches between the places at which the room between two lines is measured. */
const STEP = 60
/** Inches: which way two lines lie apart is told from here on. */
const APART = 12

/** Where a road becomes two carriageways, the right one and the left one of whoever arrives on the road. */
export interface Split {
  road: End
  right: End
  left: End
}

export function findSplits(streets: readonly Way[]): Split[] {
  const [oneWay, twoWay] = [true, false].map((is) =>
    streets.filter(({ hints, isClosed }) => !isClosed && !!hints.oneway === is),
  )
  const branchesOf = (road: End, isStart: boolean) => {
    const ahead = headingOf(leaving(road)) + 180
    return oneWay
      .map((street) => ({ end: { street, isStart }, turn: 0 }))
      .filter(({ end }) => end.street !== road.street && pointOf(end).distance(pointOf(road)) < REACH)
      .map(({ end }) => ({ end, turn: turnBetween(ahead, headingOf(leaving(end))) }))
      .filter(({ turn }) => Math.abs(turn) < MOST_TURN_DEGREES)
      .sort((a, b) => Math.abs(a.turn) - Math.abs(b.turn))
  }
  const endsOf = (street: Way) => [true, false].map((isStart) => ({ street, isStart }))
  const carriageways = twoWay.flatMap(endsOf).flatMap((road) => {
    const [[away], [back]] = [branchesOf(road, true), branchesOf(road, false)]
    return away && back && away.end.street !== back.end.street ? [{ road, pair: [away, back] }] : []
  })
  // Where one direction forks, each branch has lanes of its own; otherwise one only leaves the other.
  const forks = oneWay.flatMap(endsOf).flatMap((road) => {
    const pair = branchesOf(road, !road.isStart)
    const lanes = pair.reduce((sum, { end }) => sum + (end.street.laneCount || USUAL_LANES), 0)
    return pair.length === 2 && lanes === road.street.laneCount ? [{ road, pair }] : []
  })
  return [...carriageways, ...forks].map(({ road, pair }) => {
    const [right, left] = pair.toSorted((a, b) => a.turn - b.turn).map(({ end }) => end)
    return { road, right, left }
  })
}

/** Carriageways of which the data don't tell the lanes have those of their side of the road. */
export function takeLanes({ road: { street: road, isStart }, right, left }: Split): void {
  const lanes = road.laneCount || USUAL_LANES
  const { lanes_forward: forward, lanes_backward: backward } = road.hints
  const [ownRight, ownLeft] = isStart ? [left, right] : [right, left]
  const rightLanes = Number(forward) || lanes - (Number(backward) || Math.floor(lanes / 2))
  for (const [{ street }, count] of [
    [ownRight, rightLanes],
    [ownLeft, lanes - rightLanes],
  ] as const)
    if (street.laneCount === undefined) Object.assign(street, measuresOf(Math.max(1, count), street.hints))
}

/**
 * Gives the road the lanes of its carriageways before it splits, unless other streets meet there: what it
 * has more or less is then left to a transition. The new piece is the road of the split from now on.
 */
export function fitRoad(split: Split, streets: readonly Way[]): Way[] {
  const { road, right, left } = split
  const { street, isStart } = road
  const width = right.street.width + left.street.width
  const length = lengthOf(street.line)
  const others = streets.filter((other) => ![street, right.street, left.street].includes(other))
  if (Math.abs(width - street.width) < 1 || length < 2 * STUB || branchesAt(pointOf(road), others).length)
    return []
  const stretch = (from: number, to: number) => ({
    line: pointsOf(pathOf(street.line).stretch(from, to)),
    sections: byLevel((level) => between(street.sections[level], from, to)),
  })
  const lanes = ({ street: way }: End) => way.laneCount || USUAL_LANES
  const hasBikes = ({ street: { hints } }: End) => hints.bikelane_left || hints.bikelane_right
  const [ownRight, ownLeft] = isStart ? [left, right] : [right, left]
  const piece: Way = {
    ...street,
    ...(isStart ? stretch(0, STUB) : stretch(length - STUB, length)),
    name: undefined,
    laneCount: lanes(right) + lanes(left),
    effectiveLaneCount: right.street.effectiveLaneCount + left.street.effectiveLaneCount,
    width,
    hints: {
      lanes_forward: lanes(ownRight),
      lanes_backward: lanes(ownLeft),
      ...(hasBikes(ownRight) && { bikelane_right: true }),
      ...(hasBikes(ownLeft) && { bikelane_left: true }),
    },
  }
  Object.assign(street, isStart ? stretch(STUB, length) : stretch(0, length - STUB))
  road.street = piece
  return [piece]
}

/** Carriageways whose lines are too near to each other for their widths move apart, to both sides of the road. */
export function setSideBySide({ road, right, left }: Split): void {
  const ahead = headingOf(leaving(road)) + 180
  const [rightLine, leftLine] = [leaving(right), leaving(left)]
  const need = (right.street.width + left.street.width) / 2
  const set = ({ street, isStart }: End, [start, ...rest]: Polyline) => {
    const [dx, dy] = [Math.cos(toRadians(ahead)), Math.sin(toRadians(ahead))]
    const isFarther = ({ x, y }: GeomPoint) => (x - start.x) * dx + (y - start.y) * dy > 2 * STRAIGHT
    const next = new GeomPoint(start.x + STRAIGHT * dx, start.y + STRAIGHT * dy)
    const line = [start, next, ...rest.slice(Math.max(0, rest.findIndex(isFarther)))]
    street.line = isStart ? line : line.toReversed()
  }
  set(right, moveAside(rightLine, leftLine, need, left.street.width / 2, ahead - 90))
  set(left, moveAside(leftLine, rightLine, need, right.street.width / 2, ahead + 90))
}

/** Away from the other line, by the most where they touch, and in that direction there. */
function moveAside(line: Polyline, other: Polyline, need: number, most: number, degrees: number): Polyline {
  const [path, beside] = [pathOf(line), pathOf(other)]
  const length = lengthOf(line)
  const gapAt = (point: GeomPoint) => beside.getPointClosest(point)!.distance(point)
  const move = (point: GeomPoint) => {
    const gap = gapAt(point)
    const shift = most * Math.max(0, 1 - gap / need)
    const from = beside.getPointClosest(point)!
    const [dx, dy] =
      gap > APART
        ? [(point.x - from.x) / gap, (point.y - from.y) / gap]
        : [Math.cos(toRadians(degrees)), Math.sin(toRadians(degrees))]
    return new GeomPoint(point.x + shift * dx, point.y + shift * dy)
  }
  const steps = Array.from({ length: Math.ceil(length / STEP) }, (_, i) => i * STEP)
  const free = steps.find((at) => at >= TAPER && gapAt(path.getPointAtLength(at)) >= need)
  if (free === undefined) return line.map(move)
  const near = pointsOf(path.stretch(0, free)).slice(0, -1)
  const moved = near.filter((point, i) => i === 0 || gapAt(point) < need).map(move)
  return [...moved, ...pointsOf(path.stretch(free, length))]
}
