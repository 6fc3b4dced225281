import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc, Intersection } from '../../utility/GeomPolyArc'
import { onLoop } from './paths'

/** Crossings nearer to each other than this are one. */
const SAME_POINT = 0.05
/** How far to look along a path to see whether it changes sides. */
const STEP = 0.5
/** Points nearer to a path than this are on neither side of it. */
const ON_PATH = 0.0001

/**
 * Where path a passes from one side of path b to the other: once at a vertex, which the geometry reports
 * twice or, between arcs, not at all; and not where the two only touch.
 */
export function crossingPoints(a: GeomPolyArc, b: GeomPolyArc): Intersection[] {
  const found = [...a.getIntersection(b), ...arcEndsOn(a, b), ...arcEndsOn(b, a).map(swapped)]
  return found.filter(
    ({ pt, offset0 }, i) =>
      !found.slice(0, i).some((earlier) => earlier.pt.proximityTest(pt, SAME_POINT)) &&
      changesSides(a, offset0, b),
  )
}

function arcEndsOn(a: GeomPolyArc, b: GeomPolyArc): Intersection[] {
  let offset0 = 0
  return a.arrSegments.flatMap((segment) => {
    const before = offset0
    offset0 += segment.getLength()
    if (segment.declaredClass !== 'kavri.GeomArc') return []
    return [...touching(segment.ptStart, before, b), ...touching(segment.ptStop, offset0, b)]
  })
}

function touching(pt: GeomPoint, offset0: number, path: GeomPolyArc): Intersection[] {
  if (!path.getPointClosest(pt)?.proximityTest(pt, SAME_POINT)) return []
  return [{ pt: pt.clone(), offset0, offset1: path.getOffsetsToPoint(pt)!.fromStart }]
}

function swapped({ pt, offset0, offset1 }: Intersection): Intersection {
  return { pt, offset0: offset1, offset1: offset0 }
}

function changesSides(a: GeomPolyArc, offset: number, b: GeomPolyArc): boolean {
  const sideAt = (at: number) => {
    const point = a.getAlignmentAtLength(a.isClosed ? onLoop(at, a.getLength()) : at)!.ptAlign
    const { normal } = b.getOffsetsToPoint(point)!
    return Math.abs(normal) < ON_PATH ? 0 : Math.sign(normal)
  }
  return sideAt(offset - STEP) * sideAt(offset + STEP) < 0
}
