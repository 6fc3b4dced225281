import type { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { lowest } from '../utility/UtilityMath'
import { endOf, lengthened } from './lines'

/** Its positive side is on the left of the way from start to stop. Inches, before the building's transform. */
export interface Wall {
  readonly key: number
  readonly axis: GeomLine
  readonly depth: number
  readonly color: string
}

/** A place on a wall: 0 is its start, 1 its stop, and between them lies its middle. */
export interface JointMember {
  key: number
  at: number
}

/** Where two or more walls meet. */
export type Joint = readonly Readonly<JointMember>[]

/** How one wall meets another: `positionPct` is the place on the first. */
export interface WallConnection extends JointMember {
  positionPct: number
}

export const isEnd = (at: number) => at === 0 || at === 1

export const isEndToEnd = ({ positionPct, at }: WallConnection) => isEnd(positionPct) && isEnd(at)

/** The other wall ends on the middle of the first. */
export const isMidWall = ({ positionPct, at }: WallConnection) => !isEnd(positionPct) && isEnd(at)

const knownConnections = new WeakMap<readonly Joint[], Map<number, WallConnection[]>>()

/** By the key of each wall: one for each partner in each of its joints. */
export function connectionsIn(joints: readonly Joint[]): ReadonlyMap<number, readonly WallConnection[]> {
  const known = knownConnections.get(joints)
  if (known) return known
  const connections = new Map<number, WallConnection[]>()
  for (const joint of joints) {
    for (const own of joint) {
      const ofWall = connections.get(own.key) ?? []
      connections.set(own.key, ofWall)
      for (const { key, at } of joint) if (key !== own.key) ofWall.push({ key, at, positionPct: own.at })
    }
  }
  knownConnections.set(joints, connections)
  return connections
}

/** Inches by which an end may miss the axis of the wall that it stands on. */
const TOLERANCE = 1
const OVERSHOOT = 3

/** Ends that are the same point, then ends that lie on the middle of another wall. */
export function findJoints(walls: readonly Wall[]): Joint[] {
  const joints: JointMember[][] = []
  const jointsOf = new Map(walls.map(({ key }): [number, JointMember[][]] => [key, []]))
  const jointAt = ({ key, at }: JointMember) =>
    jointsOf.get(key)!.find((joint) => joint.some((member) => member.key === key && member.at === at))
  const add = (joint: JointMember[], member: JointMember) => {
    const known = joint.find(({ key }) => key === member.key)
    if (known) known.at = member.at
    else {
      joint.push(member)
      jointsOf.get(member.key)!.push(joint)
    }
  }
  const record = (end: JointMember, other: JointMember) => {
    const joint = jointAt(end) ?? jointAt(other) ?? []
    if (!joint.length) joints.push(joint)
    add(joint, other)
    add(joint, end)
  }
  walls.forEach(({ key, axis }, i) => {
    for (let j = i + 1; j < walls.length; j++) {
      const ends = sharedEnds(axis, walls[j].axis)
      if (ends) record({ key, at: ends[0] }, { key: walls[j].key, at: ends[1] })
    }
  })
  for (const { key, axis } of walls) {
    const line = lengthened(axis, OVERSHOOT)
    const ends = [0, 1].map((at) => ({ at, members: jointAt({ key, at })?.map((member) => member.key) }))
    for (const { at, members = [key] } of ends) {
      const met = meetOtherWall(walls, members, endOf(axis, at === 0), line, TOLERANCE)
      if (!met) continue
      const { axis: host } = met.wall
      const fraction = host.ptStart.distance(met.point) / host.getLength()
      if (fraction > 0 && fraction < 1) record({ key, at }, { key: met.wall.key, at: fraction })
    }
  }
  return joints
}

function sharedEnds(a: GeomLine, b: GeomLine): [number, number] | undefined {
  if (a.ptStart.isEqual(b.ptStart)) return [0, 0]
  if (a.ptStart.isEqual(b.ptStop)) return [0, 1]
  if (a.ptStop.isEqual(b.ptStart)) return [1, 0]
  return a.ptStop.isEqual(b.ptStop) ? [1, 1] : undefined
}

export interface WallMeeting {
  wall: Wall
  point: GeomPoint
  /** How far beyond its ends the wall counted. */
  reach: number
}

/** The wall whose axis the line crosses nearest to the point, and less than `proximity` from it. */
export function meetOtherWall(
  walls: readonly Wall[],
  excludedKeys: readonly number[],
  near: GeomPoint,
  line: GeomLine,
  proximity: number,
): WallMeeting | undefined {
  const meetings: WallMeeting[] = []
  for (const wall of walls) {
    const reach = Math.max(proximity, wall.depth / 2)
    if (!wall.axis.proximityTest(near, reach + proximity) || excludedKeys.includes(wall.key)) continue
    const point = lengthened(wall.axis, reach).getPointIntersect(line)
    if (point && point.distance(near) < proximity) meetings.push({ wall, point, reach })
  }
  return lowest(meetings, ({ point }) => point.distance(near))
}
