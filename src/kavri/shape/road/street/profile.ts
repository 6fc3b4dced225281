/*
 * Makes a new axis element for a street from the name of a profile. The present axis is reduced to
 * a start, a stop and up to two points between them, through which a new line is laid. A circle
 * takes its segments from a profile shape instead, and createLoop turns them into a closed axis.
 */
import { role } from '../../../tenum'
import type { GeomSegment } from '../../../utility/GeomIntersect'
import { GeomLine } from '../../../utility/GeomLine'
import { GeomPoint } from '../../../utility/GeomPoint'
import { agentOf } from '../../agents'
import { createProfile } from '../../basic/axial/profiles'
import { ClosedPolyArc } from '../../basic/closedPolyArc'
import { createClosedPolyArc } from '../../basic/closedPolyArc/create'
import { createOffsetArc } from '../../basic/offsetArc/create'
import { createPolyLine } from '../../basic/polyArc/create'
import { PathCore } from '../../pathCore'
import type { Street } from '.'

/** Through the ends of the axis, and the points between them that the profile needs. */
export function createAxis(street: Street, profile: string): SVGElement | undefined {
  const path = street.getAxisPath()
  const [start, end] = [path.getPointStart(), path.getPointStop()]
  const width = street.getStreetWidth()
  if (!start || !end) return undefined
  if (profile === 'closedpathcircle') {
    const circle = createProfile(profile, street.axisAgent, width)
    return circle && createLoop(agentOf(circle, PathCore).getGeomSegments())
  }
  // Ends closer than the street is wide, as on a loop, can't carry a new axis. The stop then
  // becomes the path's middle or, if that is too near as well, a point two widths from the start:
  // with a width of 40 and the middle 25 away, 80 to the side.
  const isShort = start.distance(end) < width
  const middle = path.getMidPoint()
  const far = new GeomPoint(start.x + 2 * width, start.y)
  const stop = !isShort ? end : start.distance(middle) < width ? far : middle
  const line = new GeomLine(start, stop)
  // With a replaced stop the points come from the straight line to it, as the old path doesn't end
  // there. Otherwise they lie on the path: thirds of 900 are 300 and 600.
  const at = (part: number) =>
    isShort ? line.getPointAtPercent(part) : path.getPointAtLength(part * path.getLength())
  switch (profile) {
    case 'offsetarc':
      return createOffsetArc(start, stop)
    case 'line':
    case 'arc':
      return createPolyLine([start, stop])
    case 'doublearc':
      return createPolyLine([start, at(1 / 2), stop])
    case 'triplearc':
      return createPolyLine([start, at(1 / 3), at(2 / 3), stop])
    default:
      return undefined
  }
}

/**
 * Needs at least one segment, because the first one's start creates the shape that setPath then
 * fills.
 */
export function createLoop(segments: readonly GeomSegment[]): SVGElement {
  const loop = createClosedPolyArc(segments[0].ptStart, null, role.axis)
  agentOf(loop, ClosedPolyArc).setPath(segments)
  return loop
}
