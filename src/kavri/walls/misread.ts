import type { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { faceLength } from './faces'
import { inLineWith } from './guides'
import { isMidWall, type JointMember } from './joints'
import { endOf, isInLine, isParallel, lengthened, towards, withEnd } from './lines'
import type { Plan, Wall } from './Plan'

// A misread length leaves a trace where its room was closed: the last wall sticks out past the start, or one more wall
// leads there, aslant or as a short piece. The trace goes when the length is corrected.

/** Inches by which such a wall may still miss being straight, besides what its corners settle. */
const SLACK = 1
const MOST_ROUNDS = 8

/** Whether it ends at a wall that was drawn earlier: nobody had to measure it. */
export function closedRoom(plan: Plan, { key }: Wall): boolean {
  return plan.connectionsAt(key, false).some((other) => other.key < key)
}

/**
 * Whether a wall that closed a room is only there, or only aslant, because of a misread length: with that axis it would
 * vanish from a corner, or be straight between two that run along the way. A short wall between parallel ones stays.
 *
 * For example, the first wall of a room of 20 by 12 ft was typed as 21 ft. The last one leads back aslant; if it was typed
 * as well, a short fifth one does. With 20 ft for the first wall, the last one is straight and the fifth vanishes.
 */
export function isTrace(plan: Plan, wall: Wall, axis: GeomLine, way: GeomLine): boolean {
  const neighbours = plan.connectionsOf(wall.key).map(({ key }) => plan.wall(key)!.axis)
  if (!closedRoom(plan, wall) || neighbours.length !== 2) return false
  if (!isInLine(neighbours[0], neighbours[1]))
    return axis.getLength() < wall.depth && !plan.openingsOf(wall.key).length
  const [slant, rest] = [wall.axis, axis].map(({ ptStart, ptStop }) =>
    Math.abs(way.getOffsetsToPoint(ptStop).fromStart - way.getOffsetsToPoint(ptStart).fromStart),
  )
  const atCorners = (wall.depth * slant) / axis.getLength()
  const isStraight = rest < slant && Math.abs(rest - atCorners) < SLACK
  return isStraight && isInLine(wall.axis, axis) && neighbours.every((one) => isParallel(one, way))
}

/** The building before and after one part has moved for a typed length. */
export interface Correction {
  before: Plan
  after: Plan
  wall: Wall
  isInterior: boolean
  length: number
}

export function withoutTraces(correction: Correction): Plan {
  const { before, after, wall } = correction
  // Only such a wall turns or vanishes.
  const trace = before.walls.find(({ key, axis, depth }) => {
    const now = after.wall(key)!.axis
    const hasVanished = now.getLength() < depth && axis.getLength() >= depth
    return key !== wall.key && (hasVanished || !isParallel(axis, now))
  })
  if (!trace) return withoutStubs(before, after)
  const hasVanished = after.wall(trace.key)!.axis.getLength() < trace.depth
  return hasVanished ? withoutWall(correction, trace) : withCorners(correction, trace)
}

/** The walls beside it meet. */
function withoutWall({ before, after }: Correction, { key, depth }: Wall): Plan {
  const ends = before.connectionsOf(key)
  const [one, other] = ends.map((end) => lengthened(after.wall(end.key)!.axis, 3 * depth))
  const corner = one.getPointIntersect(other)
  return corner
    ? ends.reduce((plan, end) => withEndAt(plan, end, corner), after.without(key)).rejoined()
    : after
}

/** Its corners move until the walls beside it have their lengths. */
function withCorners({ before, after, wall, isInterior, length }: Correction, { key }: Wall): Plan {
  const excessOf = (plan: Plan, one: number) =>
    faceLength(plan, plan.wall(one)!, isInterior) -
    (one === wall.key ? length : faceLength(before, before.wall(one)!, isInterior))
  let result = after
  for (let round = 0; round < MOST_ROUNDS; round++)
    for (const end of before.connectionsOf(key)) {
      const { axis } = result.wall(end.key)!
      const [from, to] = [end.at === 0, end.at === 1].map((atStart) => endOf(axis, atStart))
      const other = endOf(result.wall(key)!.axis, end.positionPct === 1)
      const corner = inLineWith(towards(from, to, excessOf(result, end.key)), other, axis)
      result = withEndAt(withEndAt(result, end, corner), { key, at: end.positionPct }, corner).rejoined()
    }
  return result
}

/** A free end that has come near to where another wall ends on its own forms a corner with that. */
function withoutStubs(before: Plan, after: Plan): Plan {
  let result = after
  for (const { key, depth } of before.walls)
    for (const other of before.connectionsOf(key).filter(isMidWall)) {
      const corner = endOf(after.wall(other.key)!.axis, other.at === 0)
      for (const at of [0, 1]) {
        const isFree = !before.connectionsAt(key, at === 0).length
        if (isFree && endOf(after.wall(key)!.axis, at === 0).distance(corner) < depth)
          result = withEndAt(result, { key, at }, corner)
      }
    }
  return result === after ? after : result.rejoined()
}

function withEndAt(plan: Plan, { key, at }: JointMember, point: GeomPoint): Plan {
  return plan.withAxis(key, withEnd(plan.wall(key)!.axis, at === 0, point), true)
}
