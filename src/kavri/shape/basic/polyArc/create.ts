import { agentName } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import type { PointLike } from '../../../utility/GeomPoint'
import { type PathItem, writePath } from '../../../utility/pathData'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import type { PolyArc } from '.'

/** An open path. Without a stop, it is still to be drawn. */
export function createPolyArc(
  ptStart: PointLike,
  ptStop?: PointLike | null,
  role?: string | null,
): SVGPathElement {
  return createPath([ptStart, ...(ptStop ? [ptStop] : [])], role)
}

/** A path that is drawn as one straight segment. */
export function createLine(
  ptStart: PointLike,
  ptStop?: PointLike | null,
  role?: string | null,
): SVGPathElement {
  const path = createPolyArc(ptStart, ptStop, role)
  agentOf<PolyArc>(path).drawAsLine = true
  return path
}

/** A path that is drawn as one arc. */
export function createArc(
  ptStart: PointLike,
  ptStop?: PointLike | null,
  role?: string | null,
): SVGPathElement {
  const path = createPolyArc(ptStart, ptStop, role)
  agentOf<PolyArc>(path).drawAsArc = true
  return path
}

export function createPolyLine(
  points: readonly PointLike[],
  role?: string | null,
): SVGPathElement | undefined {
  return points.length ? createPath(points, role) : undefined
}

function createPath(points: readonly PointLike[], role?: string | null): SVGPathElement {
  const path = createSvgElement('path', role, agentName.polyArc)
  const items = points.map(({ x, y }, i): PathItem => ({ type: i ? 'L' : 'M', x, y }))
  writeAttributes(path, { fill: 'none', d: writePath(items) })
  return path
}

/** A path through the segments: for a part of another shape. */
export function createPolyArcOf(segments: readonly GeomSegment[], role?: string | null): SVGPathElement {
  const path = createPolyArc(segments[0].ptStart, null, role)
  agentOf<PolyArc>(path).setPath(segments)
  return path
}
