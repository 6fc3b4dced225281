import type { Edges } from '../../utility/GeomCrop'
import type { GeomSegment } from '../../utility/GeomIntersect'
import { GeomLine } from '../../utility/GeomLine'
import { readSegments } from '../../utility/GeomPath'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { bordersOf, type NetStreet } from './net'

/** Points nearer to a border than this lie on it, not in the street. */
const ON_BORDER = 0.01
/** Streets nearer to each other than this meet. */
const TOUCHING = 0.1

/** The sides of an area. A point is inside when a ray from it crosses an odd number of them. */
export interface Outline {
  sides: GeomPolyArc
  box: Edges
}

const outlines = new WeakMap<NetStreet, Outline>()

export function outlineOf(street: NetStreet): Outline {
  let outline = outlines.get(street)
  if (!outline) {
    outline = outlineThrough(sidesOf(street))
    outlines.set(street, outline)
  }
  return outline
}

/** Both borders and, unless the street is a loop, the lines across its ends. */
function sidesOf(street: NetStreet): GeomSegment[] {
  const { isClosed, paved = bordersOf(street), pavedEnds } = street
  const borders = paved.flatMap(({ path }) => path.arrSegments)
  const ends = pavedEnds?.flatMap(({ arrSegments }) => arrSegments)
  return isClosed ? borders : [...borders, ...(ends ?? endLines(street))]
}

const ends = new WeakMap<NetStreet, readonly GeomLine[]>()

/** The lines across a street at its start and at its end, from the first border to the last. */
export function endLines(street: NetStreet): readonly GeomLine[] {
  let lines = ends.get(street)
  if (!lines) {
    lines = linesBetween(bordersOf(street).map(({ path }) => path))
    ends.set(street, lines)
  }
  return lines
}

function linesBetween([first, last]: readonly GeomPolyArc[]): GeomLine[] {
  if (!first) return []
  const start = [first.getPointStart(), last.getPointStart()]
  const stop = [first.getPointStop(), last.getPointStop()]
  return [start, stop].flatMap(([a, b]) => (a && b ? [new GeomLine(a, b)] : []))
}

/** 1 when the outside of the street lies to the left of its border, -1 when to the right. */
export function outwardOf(street: NetStreet, border: GeomPolyArc): 1 | -1 {
  return (border === street.stripes[0].path) === isFirstLeft(street) ? 1 : -1
}

/** A transition has its stripes in the order of the street that it comes from, whichever way that runs. */
function isFirstLeft(street: NetStreet): boolean {
  if (street.kind === 'street') return true
  const [across] = endLines(street)
  return !across || street.stripes[0].path.arrSegments[0].getOffsetsToPoint(across.ptStop).normal <= 0
}

/** The line of the border that is nearer to the point. */
export function borderNear(street: NetStreet, point: GeomPoint): GeomPolyArc {
  const [first, last] = bordersOf(street).map(({ path }) => path)
  const distance = (path: GeomPolyArc) => path.getPointClosest(point)?.distance(point) ?? 0
  return distance(first) <= distance(last) ? first : last
}

/** The outline that closed path data draw; it may lack the last side. */
export function readOutline(pathData: string): Outline {
  const segments = readSegments(pathData)
  if (segments.length === 0) return outlineThrough([])
  const back = new GeomLine(segments.at(-1)!.ptStop, segments[0].ptStart)
  return outlineThrough(back.isDegenerate() ? segments : [...segments, back])
}

export function outlineThrough(segments: readonly GeomSegment[]): Outline {
  const sides = new GeomPolyArc()
  sides.arrSegments = [...segments]
  return { sides, box: sides.getBoundingBox() ?? { left: 1, right: 0, top: 0, bottom: 1 } }
}

export function isInside({ sides, box }: Outline, point: PointLike): boolean {
  if (!isInBox(box, point)) return false
  return sides.arrSegments.reduce((inside, side) => side.crossesRayFrom(point) !== inside, false)
}

export function isInBox(box: Edges, { x, y }: PointLike): boolean {
  return box.left <= x && x <= box.right && box.bottom <= y && y <= box.top
}

export function boxesMeet(a: Edges, b: Edges, slack = 0): boolean {
  return (
    a.left - b.right <= slack &&
    b.left - a.right <= slack &&
    a.bottom - b.top <= slack &&
    b.bottom - a.top <= slack
  )
}

/** Whether the areas have a point in common, or nearly so. */
export function outlinesMeet(a: Outline, b: Outline, slack = TOUCHING): boolean {
  if (!boxesMeet(a.box, b.box, slack)) return false
  const reaches = (one: Outline, other: Outline) =>
    other.sides.arrSegments.some(({ ptStart }) => isInside(one, ptStart) || isOnSide(one, ptStart, slack))
  return a.sides.getIntersection(b.sides).length > 0 || reaches(a, b) || reaches(b, a)
}

/** Whether the point lies on the street, its borders left out. */
export function isInStreet(street: NetStreet, point: GeomPoint): boolean {
  const outline = outlineOf(street)
  if (!isInBox(outline.box, point)) return false
  if (isBesideAxis(street, point)) return true
  // Level with a border that a turn bay has left, rounding would decide.
  const beside = { x: point.x, y: point.y + ON_BORDER / 3 }
  return isInside(outline, beside) && !isOnSide(outline, point, ON_BORDER)
}

/** In sharp bends the inner border crosses itself, but the axis knows what is street. The core of a transition doesn't. */
function isBesideAxis(street: NetStreet, point: GeomPoint): boolean {
  const { kind, axis, isClosed, width, stripes } = street
  if (kind === 'transition' || stripes.some((stripe) => stripe.axis)) return false
  const closest = axis.getPointClosest(point)
  if (!closest || closest.distance(point) >= width / 2 - ON_BORDER || isCutOff(street, closest)) return false
  return isClosed || !(closest.isEqual(axis.getPointStart()!) || closest.isEqual(axis.getPointStop()!))
}

/** Whether a border of the street may end before that point of its axis. */
function isCutOff({ axis, pavedAxis }: NetStreet, point: GeomPoint): boolean {
  if (!pavedAxis) return false
  const at = axis.getOffsetsToPoint(point)!.fromStart
  return at < pavedAxis.from || at > pavedAxis.to
}

function isOnSide({ sides }: Outline, point: GeomPoint, tolerance = TOUCHING): boolean {
  const closest = sides.getPointClosest(point)
  return closest !== null && closest.distance(point) < tolerance
}
