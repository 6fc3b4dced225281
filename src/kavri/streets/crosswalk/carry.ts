import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { type KeptEnds, placingOn } from '../keptPlaces'

/**
 * Where a point beside the axis goes when the axis is edited, and by how many degrees what lies there turns.
 * Nothing when the street ends before it now.
 */
export function carriedAlong(
  before: GeomPolyArc,
  after: GeomPolyArc,
  kept: KeptEnds,
  point: GeomPoint,
): { point: GeomPoint; turn: number } | undefined {
  const offsets = before.getOffsetsToPoint(point)
  if (!offsets) return undefined
  const at = placingOn(before, after, kept, [offsets.fromStart])(offsets.fromStart)
  if (at < 0 || at > after.getLength()) return undefined
  const [from, to] = [
    before.getAlignmentAtLength(offsets.fromStart),
    after.getAlignmentAtLength(at, offsets.normal),
  ]
  return from && to && { point: to.ptAlign, turn: to.rotateDeg - from.rotateDeg }
}
