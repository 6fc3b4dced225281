import type { AxisSection } from '../streets/StreetLike'
import type { Edges } from '../utility/GeomCrop'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { createGeomPolyArcFromPoints } from '../utility/UtilityGeom'

/** Inches: sections end within this of where they were meant to. */
export const ROUNDING = 0.01

/** At least two points, joined by straight lines. */
export type Polyline = readonly GeomPoint[]

export const lastOf = (line: Polyline) => line[line.length - 1]

export function lengthOf(line: Polyline): number {
  return line.reduce((sum, point, i) => sum + (i && point.distance(line[i - 1])), 0)
}

export function pointsOf({ arrSegments }: GeomPolyArc): Polyline {
  return [arrSegments[0].ptStart, ...arrSegments.map(({ ptStop }) => ptStop)]
}

const paths = new WeakMap<Polyline, GeomPolyArc>()

/** The line as a path, which is shared: clone it before a change. */
export function pathOf(line: Polyline): GeomPolyArc {
  const known = paths.get(line) ?? createGeomPolyArcFromPoints(line)
  paths.set(line, known)
  return known
}

const boxes = new WeakMap<Polyline, Edges>()

function boxOf(line: Polyline): Edges {
  const known = boxes.get(line)
  if (known) return known
  const [xs, ys] = [line.map(({ x }) => x), line.map(({ y }) => y)]
  const box = {
    left: Math.min(...xs),
    right: Math.max(...xs),
    bottom: Math.min(...ys),
    top: Math.max(...ys),
  }
  boxes.set(line, box)
  return box
}

/** Whether the boxes around two lines are no farther apart: a quick answer before the exact one. */
export function mayMeet(first: Polyline, second: Polyline, reach: number): boolean {
  const [a, b] = [boxOf(first), boxOf(second)]
  return (
    a.left - reach <= b.right &&
    b.left - reach <= a.right &&
    a.bottom - reach <= b.top &&
    b.bottom - reach <= a.top
  )
}

/** What lies of the sections in that stretch, measured from its start. */
export function between(sections: readonly AxisSection[], from: number, to: number): AxisSection[] {
  return sections
    .map((section) => ({
      ...section,
      start: Math.max(section.start, from) - from,
      end: Math.min(section.end, to) - from,
    }))
    .filter(({ start, end }) => end - start > ROUNDING)
}

/** Measured from the other end of a line of that length. */
export function mirrored(sections: readonly AxisSection[], length: number): AxisSection[] {
  return sections.map(({ start, end, ...rest }) => ({ ...rest, start: length - end, end: length - start }))
}

const distinct = (points: readonly PointLike[]): Polyline =>
  points
    .map(({ x, y }) => new GeomPoint(x, y))
    .filter((point, i, all) => i === 0 || point.isNotEqual(all[i - 1]))

/** The pieces that lie inside; none is without length. */
export function crop(points: readonly PointLike[], rect: Edges): Polyline[] {
  const line = distinct(points)
  if (line.length < 2) return []
  return createGeomPolyArcFromPoints(line)
    .cropToBoundingBox(rect)
    .filter((piece) => piece.getLength() > 0)
    .map(pointsOf)
}

/** What lies of the area inside, closed along the edges; nothing where its outline stays outside. */
export function cropArea(points: readonly PointLike[], rect: Edges): Polyline[] {
  if (crop([...points, ...points.slice(0, 1)], rect).length === 0) return []
  const depthsInside = [
    ({ x }: PointLike) => x - rect.left,
    ({ x }: PointLike) => rect.right - x,
    ({ y }: PointLike) => y - rect.bottom,
    ({ y }: PointLike) => rect.top - y,
  ]
  const cut = (ring: readonly PointLike[], depthOf: (point: PointLike) => number) =>
    ring.flatMap((point, i) => {
      const before = ring.at(i - 1)!
      const [from, to] = [depthOf(before), depthOf(point)]
      const at = (axis: 'x' | 'y') => before[axis] + ((point[axis] - before[axis]) * from) / (from - to)
      const crossing = from * to < 0 ? [{ x: at('x'), y: at('y') }] : []
      return to < 0 ? crossing : [...crossing, point]
    })
  return [distinct(depthsInside.reduce(cut, points))]
}

/** Leaves out the points by which the line bends aside by fewer inches, but for those that are to stay. */
export function withoutNeedless(
  line: Polyline,
  aside: number,
  stays: (point: GeomPoint) => boolean = () => false,
): Polyline {
  const [first, last] = [line[0], lastOf(line)]
  const chord = pathOf([first, last])
  const off = line
    .slice(1, -1)
    .map((point) => (stays(point) ? Number.POSITIVE_INFINITY : chord.getPointClosest(point)!.distance(point)))
  const most = Math.max(...off)
  if (most < aside) return [first, last]
  const farthest = off.indexOf(most) + 1
  return [
    ...withoutNeedless(line.slice(0, farthest + 1), aside, stays).slice(0, -1),
    ...withoutNeedless(line.slice(farthest), aside, stays),
  ]
}
