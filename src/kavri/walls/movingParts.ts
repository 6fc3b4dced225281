import { GeomLine } from '../utility/GeomLine'
import { isInner } from './faces'
import { isEnd, isMidWall, type JointMember } from './joints'
import { bendBetween, endOf, lowest, moved, type Offset, withEnd } from './lines'
import { closedRoom, isTrace } from './misread'
import { movedOpening, type Opening } from './openings'
import type { Plan, Wall } from './Plan'
import { Ties } from './Ties'

// One part of a building moves and the rest stays, so that all walls keep their directions and joints. Only walls that
// run the way of the move can lead from one part to the other: they become longer or shorter.

/** Degrees: walls that are turned by less run the same way. */
const STRAIGHT = 0.01
/** What a wall keeps of its length, and a corridor of its width. Inches. */
const SHORTEST = 18
/** Of a changed length. A wall that only closed a room needn't have been measured. */
const PRICE = { measured: 3, closing: 1 }

export interface MovedPart {
  plan: Plan
  /** How many ends of walls have moved. */
  size: number
}

/** Moves an end of the wall along it, with all that has to come along so that the fewest other lengths change. */
export function movePart(plan: Plan, wall: Wall, atStart: boolean, offset: Offset): MovedPart | undefined {
  const [end, other] = [0, 1].map((at) => nameOf({ key: wall.key, at: atStart ? at : 1 - at }))
  const moving = tiesOf(plan, wall, offset).movingWith(end, other)
  if (!moving) return undefined
  const changed = plan.walls.reduce((result, { key, axis }) => {
    const [start, stop] = [0, 1].map((at) => {
      const point = endOf(axis, at === 0)
      return moving.has(nameOf({ key, at })) ? moved(point, offset) : point
    })
    return result.withAxis(key, new GeomLine(start, stop), true)
  }, plan)
  const result = plan.openings
    .filter((opening) => isCarried(plan, opening, moving))
    .reduce(
      (result, { key }) => result.withOpening(movedOpening(result, result.opening(key)!, offset)),
      changed,
    )
  return { plan: result.rejoined(), size: moving.size }
}

const nameOf = ({ key, at }: JointMember) => `${key}@${at}`

/**
 * Whether a door or window moves though an end of its own wall stays: it keeps its distance from that end, or from
 * another wall that stands nearer to it.
 */
function isCarried(plan: Plan, { parentWallKey: key, positionPct }: Opening, moving: ReadonlySet<string>) {
  const isMoved = (one: JointMember) => moving.has(nameOf(one))
  const fixed = [0, 1].map((at) => ({ key, at, positionPct: at })).filter((end) => !isMoved(end))
  const places = [...fixed, ...plan.connectionsOf(key).filter(isMidWall)]
  const nearest = lowest(places, (place) => Math.abs(place.positionPct - positionPct))
  return fixed.length > 0 && isMoved(nearest!)
}

/** Between the ends of all walls, when some of them move by the offset. */
function tiesOf(plan: Plan, wall: Wall, { cx, cy }: Offset): Ties {
  const ties = new Ties()
  const way = new GeomLine({ x: 0, y: 0 }, { x: cx, y: cy })
  const bendOf = ({ key }: { key: number }) => bendBetween(plan.wall(key)!.axis, way)
  const isAlong = (one: { key: number }) => Math.min(bendOf(one), 180 - bendOf(one)) < STRAIGHT
  const isAhead = (end: JointMember) => bendOf(end) < 90 === (end.at === 1)
  const bindAll = ([first, ...others]: readonly JointMember[]) => {
    for (const other of others) ties.bind(nameOf(first), nameOf(other))
  }
  const slide = (end: JointMember, { key, at }: JointMember) => {
    for (const host of [0, 1].map((at) => ({ key, at }))) {
      const { axis, depth } = plan.wall(key)!
      const spare = plan.connectionsAt(key, host.at === 0).length ? 0 : depth
      if (Math.abs(host.at - at) * axis.getLength() > way.getLength() - spare) continue
      if (isAhead(host)) ties.pull(nameOf(end), nameOf(host))
      else ties.pull(nameOf(host), nameOf(end))
    }
  }

  /** Of moving only this end of a wall. */
  const priceOf = (one: Wall, { at }: JointMember) => {
    const axis = withEnd(one.axis, at === 0, moved(endOf(one.axis, at === 0), { cx, cy }))
    if (isTrace(plan, one, axis, way)) return PRICE.closing
    const isShort = axis.getLength() < Math.min(SHORTEST, one.axis.getLength())
    if (!isAlong(one) || isShort || bendBetween(axis, one.axis) > 90) return undefined
    return closedRoom(plan, one) ? PRICE.closing : PRICE.measured
  }

  /** Walls on the same side of the host don't pass each other. */
  const keepOrder = ({ key, axis }: Wall) => {
    const standing = plan.connectionsOf(key).filter(isMidWall)
    const sideOf = (one: JointMember) =>
      Math.sign(axis.getOffsetsToPoint(endOf(plan.wall(one.key)!.axis, one.at === 1)).normal)
    const length = isAhead({ key, at: 1 }) ? axis.getLength() : -axis.getLength()
    for (const one of standing) {
      for (const other of standing) {
        const gap = (other.positionPct - one.positionPct) * length
        const isNear = gap > 0 && gap - way.getLength() < (gap < SHORTEST ? 0 : SHORTEST)
        if (isNear && sideOf(one) === sideOf(other)) ties.pull(nameOf(one), nameOf(other))
      }
    }
  }

  for (const one of plan.walls) {
    if (isAlong(one)) keepOrder(one)
    if (one === wall) continue
    const ends = [0, 1].map((at) => ({ key: one.key, at }))
    for (const [end, other] of [ends, ends.toReversed()])
      ties.pull(nameOf(end), nameOf(other), priceOf(one, end))
  }
  for (const joint of plan.joints) {
    const members = joint.filter(({ key }) => plan.wall(key))
    const ends = members.filter(({ at }) => isEnd(at))
    const [along, across] = [true, false].map((is) => ends.filter((one) => isAlong(one) === is))
    const [inner, outer] = [true, false].map((is) =>
      across.filter(({ key }) => isInner(plan, plan.wall(key)!) === is),
    )
    // An inner length leaves the outline as it is: there an inner wall may leave the line of an outer one.
    const mayPart = isInner(plan, wall) && !ends.some(({ key }) => key === wall.key)
    if (mayPart && along.length && inner.length && outer.length) {
      bindAll(inner)
      bindAll(outer)
      for (const host of along) {
        bindAll([host, isAhead(host) ? inner[0] : outer[0]])
        slide(inner[0], host)
        slide(outer[0], host)
      }
    } else bindAll(ends)
    for (const host of members.filter(({ at }) => !isEnd(at))) {
      if (isAlong(host)) slide(ends[0], host)
      else bindAll([ends[0], { key: host.key, at: 0 }])
    }
  }
  return ties
}
