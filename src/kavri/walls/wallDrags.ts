import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { GeomSize } from '../utility/GeomSize'
import { faceLength } from './faces'
import {
  type Coordinate,
  constantOf,
  type Guides,
  guideLine,
  guidesOf,
  NO_GUIDES,
  nearestGuide,
  snapLine,
  type UsedGuide,
  withCoordinate,
} from './guides'
import { isEnd, isEndToEnd, isMidWall, meetOtherWall, type WallConnection, type WallMeeting } from './joints'
import { endOf, lengthened, lineMoved, lowest, type Offset, towards, withEnd } from './lines'
import { isOuterWall } from './outside'
import type { Plan, Wall } from './Plan'

// Every step of a drag starts from the plan as it was at the press. Inches.

/** Lines that are lengthened by this count as endless. */
const FAR = 60000
/** What a wall keeps of its length when the one at its end is dragged. */
const SHORTEST_NEIGHBOUR = 18
/** Degrees. Walls that are more nearly in line don't guide each other. */
const LEAST_BEND = 15
const ANGLE_STEP = 5
/** A face that misses a typed length by less has that length: stored points are rounded. */
const HAIR = 0.0005

export interface WallDrag {
  plan: Plan
  guides: UsedGuide[]
  /** Where the dragged end has met another wall. */
  snapPoint?: GeomPoint
}

// ── One end

export interface EndDragOptions {
  /** Within which the end snaps. */
  proximity: number
  /** How near it may come to the other end. */
  shortest: number
  /** Around the building: guides reach across it. */
  clip: GeomRect
  /** Without steps of the angle. */
  isFree: boolean
  isFinal: boolean
}

/** The walls that end on its middle follow; those at the dragged end stay behind. */
export function dragWallEnd(
  plan: Plan,
  wall: Wall,
  atStart: boolean,
  target: GeomPoint,
  options: EndDragOptions,
): WallDrag {
  const { shortest, isFinal } = options
  const fixed = endOf(wall.axis, !atStart)
  const snap = snapEnd(plan, wall, fixed, target, options)
  const { point, met, guides } =
    snap.point.distance(fixed) < shortest ? { ...snap, ...NO_SNAP, point: target } : snap
  const away = point.isEqual(fixed) ? endOf(wall.axis, atStart) : point
  const end = point.distance(fixed) < shortest ? towards(fixed, away, shortest) : point
  let result = followMiddle(plan.withAxis(wall.key, withEnd(wall.axis, atStart, end), true), wall.key)
  if (isFinal && met) {
    const { key, axis } = met.wall
    const nearEnd = [true, false].find((start) => endOf(axis, start).distance(met.point) <= met.reach)
    if (nearEnd !== undefined)
      result = result.withAxis(key, withEnd(result.wall(key)!.axis, nearEnd, end), true)
  }
  return { plan: result.rejoined(), guides, snapPoint: met && end }
}

interface EndSnap {
  point: GeomPoint
  guides: UsedGuide[]
  met?: WallMeeting
}

const NO_SNAP = { met: undefined, guides: [] }

type Snapped = Partial<Record<Coordinate, number>>

function snapEnd(
  plan: Plan,
  wall: Wall,
  fixed: GeomPoint,
  target: GeomPoint,
  options: EndDragOptions,
): EndSnap {
  const { proximity, clip, isFree } = options
  const guides = guidesOf(plan, [wall.key, ...onMiddle(plan, wall)])
  const guidesNear = ({ x, y }: GeomPoint): Snapped => ({
    x: nearestGuide(x, guides.x, proximity)?.value,
    y: nearestGuide(y, guides.y, proximity)?.value,
  })
  const line = new GeomLine(fixed, target)
  const met = meetOtherWall(plan.walls, [wall.key], target, lengthened(line, clip.getPerimeter()), proximity)
  const point = (met?.point ?? target).clone()
  const snapped = met ? snapOnWall(line, met.wall.axis, point, guidesNear(point), options) : guidesNear(point)
  if (!met && !isFree) point.snapToAxisAlignedAngle(fixed, ANGLE_STEP)
  point.setXY(snapped.x ?? point.x, snapped.y ?? point.y)
  const used = (['y', 'x'] as const).filter((coordinate) => snapped[coordinate] !== undefined)
  return { point, met, guides: used.map((coordinate) => ({ coordinate, point })) }
}

/** The coordinates that an end keeps which has met a wall at `crossing`; that may slide along the wall. */
function snapOnWall(
  line: GeomLine,
  other: GeomLine,
  crossing: GeomPoint,
  near: Snapped,
  { clip, proximity }: EndDragOptions,
): Snapped {
  const [ofWall, ofLine] = [constantOf(other), constantOf(line)]
  if (ofWall && ofLine) return crossing.clone()
  const constant = ofWall ?? ofLine
  if (constant) return { ...near, [constant]: crossing[constant] }
  if (crossing.isEqual(other.ptStart) || crossing.isEqual(other.ptStop)) return crossing.clone()
  const target = line.ptStop
  const found = (['x', 'y'] as const).filter((coordinate) => near[coordinate] !== undefined)
  const coordinate = lowest(found, (one) => withCoordinate(crossing, one, near[one]!).distance(target))
  if (!coordinate) return {}
  const point = withCoordinate(target, coordinate, near[coordinate]!)
  const onWall = guideLine({ coordinate, point }, clip).getPointIntersect(other)
  if (!onWall || onWall.distance(target) > proximity) return {}
  crossing.setEqual(onWall)
  return { [coordinate]: near[coordinate] }
}

// ── The whole wall

/** An end that stays on another wall while its own is dragged. */
interface Track {
  connection: WallConnection
  other: Wall
  line: GeomLine
}

/** A wall snaps to the guides within the proximity; one of 0 is only rounded, and none leaves it exact. */
type Proximity = number | undefined

/** Its neighbours follow. Nothing when one of them would become too short. */
export function dragWall(plan: Plan, wall: Wall, offset: Offset, proximity: Proximity): WallDrag | undefined {
  const tracks = tracksOf(plan, wall)
  const following = [wall.key, ...onMiddle(plan, wall), ...tracks.map(({ other }) => other.key)]
  const guides = proximity ? guidesOf(plan, following) : NO_GUIDES
  const used: UsedGuide[] = []
  let axis = lineMoved(wall.axis, allowedOffset(wall.axis, offset, tracks))
  const constant = constantOf(axis)
  // A wall that stands at a typed fraction isn't rounded by a move that doesn't take it from there.
  if (constant && Math.abs(axis.ptStart[constant] - wall.axis.ptStart[constant]) < HAIR)
    return { plan, guides: [] }
  if (proximity !== undefined && constant) axis = snapLine(axis, guides, proximity, used)
  else if (proximity && !tracks.length) axis = snapOblique(axis, guides, proximity, used)
  const endless = lengthened(axis, FAR)
  let result = plan
  for (const { connection, other, line } of tracks) {
    const point = endless.getPointIntersect(line)
    if (!point) return undefined
    const atStart = connection.positionPct === 0
    if (isEnd(connection.at)) result = withEndAt(result, other.key, connection.at === 0, point)
    for (const { key, at } of goingOn(plan, wall, connection, point))
      result = withEndAt(result, key, at === 0, point.clone())
    if (tracks.length === 1) axis = lineMoved(axis, point.subtract(endOf(axis, atStart)))
    axis = withEnd(axis, atStart, point)
  }
  const dragged = result.withAxis(wall.key, axis, false)
  return { plan: followMiddle(dragged, wall.key).rejoined(), guides: used }
}

/** Walls that go straight on from the neighbour behind this joint, as far as they reach. */
function goingOn(
  plan: Plan,
  wall: Wall,
  { key, positionPct }: WallConnection,
  joint: GeomPoint,
): WallConnection[] {
  const isWithNeighbour = (one: WallConnection) =>
    plan.connectionsOf(key).some((other) => other.key === one.key && isInLine(plan, plan.wall(key)!, other))
  const reaches = ({ key, at }: WallConnection) => {
    const { axis } = plan.wall(key)!
    const far = endOf(axis, at === 1)
    return far.angleBetweenDeg(endOf(axis, at === 0), joint) < LEAST_BEND && far.distance(joint) > 1
  }
  return plan
    .connectionsAt(wall.key, positionPct === 0)
    .filter((one) => one.key !== key && isEnd(one.at) && isWithNeighbour(one) && reaches(one))
}

/** Along its one neighbour; a free wall that is level or upright moves only across itself. */
function allowedOffset(axis: GeomLine, { cx, cy }: Offset, tracks: readonly Track[]): Offset {
  const allowed = new GeomSize(cx, cy)
  if (tracks.length === 1) allowed.constrainOntoLine(tracks[0].other.axis)
  else if (!tracks.length && axis.isVertical()) allowed.cy = 0
  else if (!tracks.length && axis.isHorizontal()) allowed.cx = 0
  return allowed
}

/** By its start, or else by its stop. */
function snapOblique(axis: GeomLine, guides: Guides, proximity: number, used: UsedGuide[]): GeomLine {
  for (const end of [axis.ptStart, axis.ptStop]) {
    const point = end.clone()
    for (const coordinate of ['x', 'y'] as const) {
      const guide = nearestGuide(point[coordinate], guides[coordinate], proximity)
      if (!guide) continue
      point[coordinate] = guide.value
      used.push({ coordinate, point })
    }
    if (used.length) return lineMoved(axis, point.subtract(end))
  }
  return axis
}

function isInLine(plan: Plan, { axis }: Wall, { positionPct, key, at }: WallConnection): boolean {
  const atStart = positionPct === 0
  const angle = endOf(axis, atStart).angleBetweenDeg(
    endOf(axis, !atStart),
    endOf(plan.wall(key)!.axis, at === 1),
  )
  return angle < LEAST_BEND || angle > 180 - LEAST_BEND
}

function tracksOf(plan: Plan, wall: Wall): Track[] {
  const chosen = [true, false].flatMap((atStart) => {
    const connections = plan.connectionsAt(wall.key, atStart)
    const connection = connections.find((one) => !isEndToEnd(one)) ?? connections[0]
    if (!connection || (isEndToEnd(connection) && isInLine(plan, wall, connection))) return []
    return { connection, other: plan.wall(connection.key)! }
  })
  const apex = chosen.length === 2 ? apexBehind(wall, chosen[0].other, chosen[1].other) : undefined
  return chosen.map(({ connection, other }) => {
    let line = lengthened(other.axis, FAR)
    if (isEnd(connection.at)) {
      const [joined, far] = [endOf(other.axis, connection.at === 0), endOf(other.axis, connection.at === 1)]
      const meetsApex = apex && apex.distance(joined) < apex.distance(far)
      line = new GeomLine(far, meetsApex ? apex : towards(joined, far, -FAR))
    }
    return { connection, other, line: lengthened(line, -Math.min(SHORTEST_NEIGHBOUR, line.getLength() / 2)) }
  })
}

/** Where the two neighbours would meet, when that is on the other side of the wall than they are. */
function apexBehind({ axis }: Wall, ...neighbours: [Wall, Wall]): GeomPoint | undefined {
  const apex = neighbours[0].axis.getPointInflateAndIntersect(neighbours[1].axis, FAR)
  const sideOf = (point: GeomPoint) => Math.sign(axis.getOffsetsToPoint(point).normal)
  return apex && neighbours.every((other) => sideOf(other.axis.getMidPoint()) !== sideOf(apex))
    ? apex
    : undefined
}

function onMiddle(plan: Plan, { key }: Wall): number[] {
  return plan
    .connectionsOf(key)
    .filter(({ positionPct }) => !isEnd(positionPct))
    .map((other) => other.key)
}

/** A level or upright wall stays so exactly; the point is brought onto it. */
function withEndAt(plan: Plan, key: number, atStart: boolean, point: GeomPoint): Plan {
  const { axis } = plan.wall(key)!
  const constant = constantOf(axis)
  if (constant) point[constant] = axis.ptStart[constant]
  return plan.withAxis(key, withEnd(axis, atStart, point), true)
}

/** Walls that end on the middle of this one reach it again, where they can. */
function followMiddle(plan: Plan, key: number): Plan {
  const { axis } = plan.wall(key)!
  return plan
    .connectionsOf(key)
    .filter(isMidWall)
    .reduce((result, other) => {
      const point = axis.getPointIntersect(lengthened(plan.wall(other.key)!.axis, FAR))
      return point ? withEndAt(result, other.key, other.at === 0, point) : result
    }, plan)
}

// ── A typed length

/**
 * Moves a free end, or else the wall at one: that at the stop, unless it is an outer wall and the other isn't.
 * Nothing when the face can't have that length.
 */
export function withFaceLength(
  plan: Plan,
  wall: Wall,
  isInterior: boolean,
  length: number,
  keepsOuterWalls = true,
): Plan | undefined {
  const excess = faceLength(plan, wall, isInterior) - length
  if (Math.abs(excess) < HAIR) return plan
  const { key, axis } = wall
  if (!(axis.getLength() - excess > 1)) return undefined
  const [atStart, atStop] = [true, false].map((isStart) => boundAt(plan, wall, isStart))
  const isOuter = ({ key }: WallConnection) => isOuterWall(plan, plan.wall(key)!)
  const movesStart =
    atStop !== undefined && (!atStart || (keepsOuterWalls && isOuter(atStop) && !isOuter(atStart)))
  const bound = movesStart ? atStart : atStop
  const end = towards(endOf(axis, movesStart), endOf(axis, !movesStart), excess)
  const resized = plan.withAxis(key, withEnd(axis, movesStart, end), true)
  if (!bound) return resized.rejoined()
  const other = plan.wall(bound.key)!
  if (!isEndToEnd(bound) || !isInLine(plan, wall, bound)) {
    const offset = end.subtract(endOf(axis, movesStart))
    return straightRun(plan, bound.key).reduce<Plan | undefined>(
      (result, key) => result && dragWall(result, result.wall(key)!, offset, undefined)?.plan,
      plan,
    )
  }
  // A wall that goes straight on can't push this one: it gives way at their joint.
  const keepsLength = other.axis.getLength() + excess > 1
  return keepsLength
    ? resized.withAxis(other.key, withEnd(other.axis, bound.at === 0, end), true).rejoined()
    : undefined
}

/** With those that go straight on from it: together they are one wall to the user. */
function straightRun(plan: Plan, key: number, found: number[] = []): number[] {
  found.push(key)
  for (const one of plan.connectionsOf(key)) {
    const goesOn = isEndToEnd(one) && isInLine(plan, plan.wall(key)!, one)
    if (goesOn && !found.includes(one.key)) straightRun(plan, one.key, found)
  }
  return found
}

/** The wall that bounds it there; one that goes straight on only when there is no other. */
function boundAt(plan: Plan, wall: Wall, atStart: boolean): WallConnection | undefined {
  const others = plan.connectionsAt(wall.key, atStart)
  return others.findLast((one) => !isEndToEnd(one) || !isInLine(plan, wall, one)) ?? others.at(-1)
}
