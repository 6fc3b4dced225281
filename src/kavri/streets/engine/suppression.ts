import { streetIntersectionLocation } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { parseToGeomPoint } from '../../utility/Utility'
import type { AreaSpan } from './areaSpans'
import { crossingPoints } from './crossingPoints'
import type { CurbReturn, NetStreet, StreetNet } from './net'
import { isInside, outlineThrough } from './outline'
import { streetKeysOf } from './scope'

/** Streets that meet at a sharper angle merge: the lane lines go on. */
const SQUARE_ENOUGH = { min: 60, max: 120 }

/** Whether the lane lines stop at the area, as the user hasn't decided it. */
export function suppressesStripes(
  { byKey }: StreetNet,
  street: NetStreet,
  { location }: AreaSpan,
  lines: readonly [GeomLine, GeomLine],
  curbReturns: readonly CurbReturn[],
): boolean {
  const { streetMid, streetBothEnds } = streetIntersectionLocation
  const others = new Set(curbReturns.flatMap(streetKeysOf))
  others.delete(street.key)
  const isWholeCrossing = location === streetMid || location === streetBothEnds
  if (isWholeCrossing && curbReturns.length === 4 && others.size === 1) return true
  if (!curbReturns.some(isSquare)) return false
  if (others.size !== 1) return true
  const [other] = [...others].map((key) => byKey.get(key))
  return other !== undefined && axesCrossOnce(street, other, lines)
}

function isSquare({ apex, stripes }: CurbReturn): boolean {
  const [one, other] = stripes.map(({ ptSetback }) => parseToGeomPoint(ptSetback))
  if (!one || !other) return false
  const angle = apex.angleBetweenDeg(one, other)
  return angle >= SQUARE_ENOUGH.min && angle <= SQUARE_ENOUGH.max
}

function axesCrossOnce(
  street: NetStreet,
  other: NetStreet,
  [start, stop]: readonly [GeomLine, GeomLine],
): boolean {
  const area = outlineThrough([
    start,
    new GeomLine(start.ptStop, stop.ptStop),
    new GeomLine(stop.ptStop, stop.ptStart),
    new GeomLine(stop.ptStart, start.ptStart),
  ])
  const crossings = crossingPoints(street.axis, lengthened(other))
  return crossings.filter(({ pt }) => isInside(area, pt)).length === 1
}

/** Streets often end on the axis of another one, which counts as a crossing whatever the rounding. */
function lengthened({ axis, isClosed }: NetStreet): GeomPolyArc {
  const [start, stop] = [axis.getPointStart(), axis.getPointStop()]
  if (isClosed || !start || !stop) return axis
  const before = axis.getAlignmentAtLength(-1)!.ptAlign
  const beyond = axis.getAlignmentAtLength(axis.getLength() + 1)!.ptAlign
  const ends = [new GeomLine(before, start), new GeomLine(stop, beyond)]
  return new GeomPolyArc([ends[0], ...axis.arrSegments, ends[1]])
}
