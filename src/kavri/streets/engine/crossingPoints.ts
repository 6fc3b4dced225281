import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc, Intersection } from '../../utility/GeomPolyArc'
import { aheadOf, pointOnPath } from './paths'

/** Crossings nearer to each other than this are one. */
export const SAME_POINT = 0.05
/** How far to look along a path to see whether it changes sides. */
const STEP = 0.5
/** Points nearer to a path than this are on neither side of it. */
const ON_PATH = 0.0001

export interface CrossingPoint extends Intersection {
  /** The first path goes on to the left of the second, and so the second to the right of the first. */
  isToLeft: boolean
}

/** Where path a passes from one side of path b to the other, not where the two only touch. */
export function crossingPoints(a: GeomPolyArc, b: GeomPolyArc): CrossingPoint[] {
  return commonPoints(a, b).flatMap((point) => {
    const [before, behind] = [-STEP, STEP].map((step) => sideOf(b, pointOnPath(a, point.offset0 + step)))
    return before * behind < 0 ? { ...point, isToLeft: behind > 0 } : []
  })
}

/** Each once, also at a vertex, which the geometry reports twice or, at the end of an arc, not at all. */
export function commonPoints(a: GeomPolyArc, b: GeomPolyArc): Intersection[] {
  const found = [...a.getIntersection(b), ...verticesOn(a, b), ...verticesOn(b, a).map(swapped)]
  return found.filter(({ pt }, i) => found.findIndex((one) => one.pt.proximityTest(pt, SAME_POINT)) === i)
}

/**
 * Where the edge of an area crosses the path, as a distance along it: the first time when `direction` is -1,
 * the last time when it is 1. Without a crossing where it comes nearest.
 */
export function crossingAt(path: GeomPolyArc, edge: GeomPolyArc, direction: 1 | -1): number {
  const offsets = commonPoints(path, edge).map(({ offset0 }) => offset0)
  if (offsets.length === 0) {
    const offset = path.getOffsetsToPoint(edge.getMidPoint())?.fromStart ?? 0
    return Math.min(Math.max(offset, 0), path.getLength())
  }
  return offsets.reduce((best, at) => (direction * (aheadOf(path, best, at, 0) - best) > 0 ? at : best))
}

/** The ends of the segments of a that lie on b; those of a single line the geometry finds itself. */
function verticesOn(a: GeomPolyArc, b: GeomPolyArc): Intersection[] {
  if (a.isStraight()) return []
  let offset0 = 0
  const stops = a.arrSegments.flatMap((segment) => {
    offset0 += segment.getLength()
    return touching(segment.ptStop, offset0, b)
  })
  return a.arrSegments[0] ? [...touching(a.arrSegments[0].ptStart, 0, b), ...stops] : []
}

function touching(pt: GeomPoint, offset0: number, path: GeomPolyArc): Intersection[] {
  if (!path.getPointClosest(pt)?.proximityTest(pt, SAME_POINT)) return []
  return [{ pt: pt.clone(), offset0, offset1: path.getOffsetsToPoint(pt)!.fromStart }]
}

function swapped({ pt, offset0, offset1 }: Intersection): Intersection {
  return { pt, offset0: offset1, offset1: offset0 }
}

/** 1 to the left of the path, -1 to its right. */
function sideOf(path: GeomPolyArc, point: GeomPoint): number {
  const { normal } = path.getOffsetsToPoint(point)!
  return Math.abs(normal) < ON_PATH ? 0 : Math.sign(normal)
}
