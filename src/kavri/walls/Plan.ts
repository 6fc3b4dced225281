import type { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomRect } from '../utility/GeomRect'
import { lowest } from '../utility/UtilityMath'
import { connectionsIn, findJoints, type Joint, type Wall, type WallConnection } from './joints'
import { asStored, lineBeside } from './lines'
import { keptAtFixedEnd, type Opening } from './openings'

export type { Wall }

/** Inches. */
export const DEFAULT_WALL_DEPTH = 6

/** The walls and openings of a building. It never changes: every edit answers a new one. */
export class Plan {
  private readonly byKey: ReadonlyMap<number, Wall>
  private knownJoints?: readonly Joint[]
  private knownBox?: GeomRect

  /** Without joints, they are those of the walls as they stand. */
  constructor(
    readonly walls: readonly Wall[],
    readonly openings: readonly Opening[] = [],
    joints?: readonly Joint[],
  ) {
    this.byKey = new Map(walls.map((wall) => [wall.key, wall]))
    this.knownJoints = joints
  }

  get joints(): readonly Joint[] {
    return (this.knownJoints ??= findJoints(this.walls))
  }

  wall(key: number | undefined): Wall | undefined {
    return key === undefined ? undefined : this.byKey.get(key)
  }
  opening(key: number | undefined): Opening | undefined {
    return this.openings.find((opening) => opening.key === key)
  }
  wallOf(opening: Opening): Wall {
    return this.byKey.get(opening.parentWallKey)!
  }
  openingsOf(wallKey: number): Opening[] {
    return this.openings.filter((opening) => opening.parentWallKey === wallKey)
  }

  /** One for each partner in each joint of the wall; partners that aren't there don't count. */
  connectionsOf(key: number): readonly WallConnection[] {
    return (
      connectionsIn(this.joints)
        .get(key)
        ?.filter((other) => this.byKey.has(other.key)) ?? []
    )
  }
  connectionsAt(key: number, atStart: boolean): WallConnection[] {
    return this.connectionsOf(key).filter(({ positionPct }) => positionPct === (atStart ? 0 : 1))
  }

  /** Around the bodies of all walls; nothing without any. */
  get box(): GeomRect | undefined {
    const [first, ...others] = this.knownBox ? [] : this.walls.map(boxOfWall)
    this.knownBox ??= first && others.reduce((all, box) => all.IncludeRect(box), first)
    return this.knownBox?.clone()
  }

  closestWall(point: GeomPoint): Wall | undefined {
    return lowest(this.walls, ({ axis }) => axis.getPointClosest(point).distance(point))
  }

  // Edits keep the joints, so that walls follow those that they were joined to; `rejoined` ends them.

  /**
   * With `isPinned`, openings keep their distance from an end that stays; otherwise their share of the
   * length. An axis without length changes nothing.
   */
  withAxis(key: number, line: GeomLine, isPinned: boolean): Plan {
    const wall = this.wall(key)
    const axis = asStored(line)
    if (!wall || !(axis.getLength() > 0) || axis.isEqual(wall.axis)) return this
    const walls = this.walls.map((one) => (one === wall ? { ...wall, axis } : one))
    const plan = new Plan(walls, this.openings, this.joints)
    if (!isPinned) return plan
    const openings = this.openings.map((opening) =>
      opening.parentWallKey === key ? keptAtFixedEnd(plan, opening, wall.axis) : opening,
    )
    return new Plan(walls, openings, this.joints)
  }
  withWall(wall: Wall): Plan {
    return new Plan([...this.walls, { ...wall, axis: asStored(wall.axis) }], this.openings, this.joints)
  }
  /** In place of the one with its key, or as a new one. */
  withOpening(opening: Opening): Plan {
    const index = this.openings.findIndex(({ key }) => key === opening.key)
    const openings = index < 0 ? [...this.openings, opening] : this.openings.with(index, opening)
    return new Plan(this.walls, openings, this.joints)
  }
  /** A wall goes with its openings. */
  without(key: number): Plan {
    const walls = this.walls.filter((wall) => wall.key !== key)
    const openings = this.openings.filter((opening) => opening.key !== key && opening.parentWallKey !== key)
    return new Plan(walls, openings, this.joints)
  }
  rejoined(): Plan {
    return new Plan(this.walls, this.openings)
  }
}

/** The face on the left (1) or the right (-1), as long as the axis. */
export function faceOf({ axis, depth }: Wall, side: number): GeomLine {
  return lineBeside(axis, (Math.sign(side) * depth) / 2)
}

function boxOfWall(wall: Wall): GeomRect {
  const [left, right] = [faceOf(wall, 1), faceOf(wall, -1)]
  return new GeomRect(left.ptStart, left.ptStop).IncludePoint(right.ptStart).IncludePoint(right.ptStop)
}

/** Remembers what is worked out for a wall of a plan. */
export function perWall<Result>(compute: (plan: Plan, wall: Wall) => Result): typeof compute {
  const known = new WeakMap<Plan, Map<Wall, Result>>()
  return (plan, wall) => {
    const results = known.get(plan) ?? new Map<Wall, Result>()
    known.set(plan, results)
    if (!results.has(wall)) results.set(wall, compute(plan, wall))
    return results.get(wall)!
  }
}
