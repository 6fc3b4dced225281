import { GeomLine } from '../utility/GeomLine'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { roundSceneDistanceSmall } from '../utility/Measurement'
import { lowest } from '../utility/UtilityMath'
import { cornerFills } from './corners'
import type { Plan } from './Plan'

export type Coordinate = 'x' | 'y'

/** An x or a y that walls line up with. */
export interface Guide {
  value: number
  /** Whether it comes from a corner, not from a free end. */
  wallConnected: boolean
}

/** Each list is sorted and has a value once. */
export type Guides = Record<Coordinate, Guide[]>

/** A guide that something has snapped to: it is shown as a line through the point. */
export interface UsedGuide {
  coordinate: Coordinate
  point: PointLike
}

export const NO_GUIDES: Guides = { x: [], y: [] }

/** Through the ends of all walls but those excluded. */
export function guidesOf(plan: Plan, excludedKeys: readonly (number | undefined)[] = []): Guides {
  const found = { x: new Map<number, boolean>(), y: new Map<number, boolean>() }
  const add = (coordinate: Coordinate, value: number, isJoined: boolean) =>
    found[coordinate].set(value, isJoined && found[coordinate].get(value) !== false)
  for (const wall of plan.walls) {
    if (excludedKeys.includes(wall.key)) continue
    const { ptStart, ptStop } = wall.axis
    const [atStart, atStop] = cornerFills(plan, wall).map((fill) => fill?.joinKey !== undefined)
    for (const coordinate of ['x', 'y'] as const) {
      add(coordinate, ptStart[coordinate], atStart)
      if (ptStop[coordinate] !== ptStart[coordinate]) add(coordinate, ptStop[coordinate], atStop)
    }
  }
  const sorted = (values: Map<number, boolean>) =>
    Array.from(values, ([value, wallConnected]) => ({ value, wallConnected })).sort(
      (a, b) => a.value - b.value,
    )
  return { x: sorted(found.x), y: sorted(found.y) }
}

/** Within the tolerance; of two that are equally near, the greater. */
export function nearestGuide(value: number, guides: readonly Guide[], tolerance: number): Guide | undefined {
  let nearest: Guide | undefined
  let best = tolerance
  for (const guide of guides) {
    const distance = Math.abs(guide.value - value)
    if (distance <= best) [nearest, best] = [guide, distance]
  }
  return nearest
}

export function withCoordinate(point: PointLike, coordinate: Coordinate, value: number): GeomPoint {
  return coordinate === 'x' ? new GeomPoint(value, point.y) : new GeomPoint(point.x, value)
}

/** Inches. A closing wall that misses being level or upright by less does so only by rounding. */
const ROUNDED = 0.001

/** The coordinate that all points of the line share; none for an oblique one. */
export function constantOf(line: GeomLine): Coordinate | undefined {
  return line.isVertical() ? 'x' : line.isHorizontal() ? 'y' : undefined
}

/** The point of the first wall, exactly beside or above the start of the closing wall where it nearly is. */
export function inLineWith(point: GeomPoint, start: GeomPoint, first: GeomLine): GeomPoint {
  const result = point.clone()
  for (const coordinate of ['x', 'y'] as const) {
    const isFree = constantOf(first) !== coordinate
    if (isFree && Math.abs(point[coordinate] - start[coordinate]) < ROUNDED)
      result[coordinate] = start[coordinate]
  }
  return result
}

/** The place on a line that is nearest to the point and in line with a corner or an end. */
export function placeInLine(
  line: GeomLine,
  point: GeomPoint,
  guides: Guides,
  tolerance: number,
): (UsedGuide & { point: GeomPoint }) | undefined {
  const places = (['x', 'y'] as const).flatMap((coordinate) => {
    const guide =
      coordinate !== constantOf(line) && nearestGuide(point[coordinate], guides[coordinate], tolerance)
    if (!guide) return []
    const { ptStart, ptStop } = line
    const share = (guide.value - ptStart[coordinate]) / (ptStop[coordinate] - ptStart[coordinate])
    const place = withCoordinate(line.getPointAtPercent(share), coordinate, guide.value)
    return share > 0 && share < 1 && place.distance(point) <= tolerance ? { coordinate, point: place } : []
  })
  return lowest(places, (place) => place.point.distance(point))
}

/** Puts a vertical or horizontal line onto a guide, or else onto a whole inch or centimetre. */
export function snapLine(line: GeomLine, guides: Guides, tolerance: number, used: UsedGuide[]): GeomLine {
  const coordinate = constantOf(line)
  if (!coordinate) return line
  const guide = nearestGuide(line.ptStart[coordinate], guides[coordinate], tolerance)
  const value = guide?.value ?? roundSceneDistanceSmall(line.ptStart[coordinate])
  const [start, stop] = [line.ptStart, line.ptStop].map((end) => withCoordinate(end, coordinate, value))
  if (guide) used.push({ coordinate, point: start })
  return new GeomLine(start, stop)
}

export function guideLine({ coordinate, point: { x, y } }: UsedGuide, box: GeomRect): GeomLine {
  return coordinate === 'x'
    ? new GeomLine({ x, y: box.bottom }, { x, y: box.top })
    : new GeomLine({ x: box.left, y }, { x: box.right, y })
}
