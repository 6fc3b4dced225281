/*
 * Builds SVG path elements for closed loops: from one or two points while drawing, from an
 * existing polyarc, or from a circle or an ellipse. The conversions obtain segments first and hand
 * them to createLoop, which makes a path with only a start and lets that path's own agent write
 * the rest. The polyarc conversion alone wraps its result.
 */
import { agentName, role as roles, svgAttr } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import type { PointLike } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { type PathItem, writePath } from '../../../utility/pathData'
import { getCircleSegments, getEllipseSegments } from '../../../utility/UtilityGeom'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { Circle } from '../closed/circle'
import { Ellipse } from '../closed/ellipse'
import type { ClosedPolyArc } from '.'

/** A loop that is still to be drawn. */
export function createClosedPolyArc(
  first: PointLike,
  second?: PointLike | null,
  role?: string | null,
): SVGPathElement {
  const path = createSvgElement('path', role, agentName.closedPolyArc)
  const items: PathItem[] = [{ type: 'M', x: first.x, y: first.y }]
  if (second) items.push({ type: 'L', x: second.x, y: second.y })
  path.setAttribute(svgAttr.d, writePath(items))
  return path
}

/** A new shape around the loop. */
export function createClosedPolyArcShapeWithAxis(loop: GeomPolyArc): SVGElement {
  return agentOf<ClosedPolyArc>(createLoop(loop.arrSegments, roles.core)).wrap()
}

export function createClosedPolyArcFromCircleShape(circle: SVGElement, role?: string | null): SVGPathElement {
  const agent = agentOf(circle, Circle)
  return createLoop(getCircleSegments(agent.getCenter(), agent.getRadius()), role)
}

export function createClosedPolyArcFromEllipseShape(
  ellipse: SVGElement,
  role?: string | null,
): SVGPathElement {
  const agent = agentOf(ellipse, Ellipse)
  // The segments are built from half axes: an ellipse 200 wide and 100 high passes 100 and 50.
  const [a, b] = [agent.getWidth() / 2, agent.getHeight() / 2]
  return createLoop(getEllipseSegments(agent.getCenter(), a, b, agent.getRotation()), role)
}

export function createLoop(segments: readonly GeomSegment[], role?: string | null): SVGPathElement {
  // The lone start point is provisional, as setPath replaces the whole path data. The list needs
  // at least one segment; an empty one throws here.
  const path = createClosedPolyArc(segments[0].ptStart, null, role)
  agentOf<ClosedPolyArc>(path).setPath(segments)
  return path
}
