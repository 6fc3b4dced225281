import { GeomLine } from '../../utility/GeomLine'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { parseToGeomPoint } from '../../utility/Utility'
import { crossingPoints } from './crossingPoints'
import { arePartsOfOne } from './cutRoads'
import { areJoined, bordersOf, type CurbReturn, type NetStreet, type StreetNet, streetKeysOf } from './net'
import { isInside, outlineThrough } from './outline'

/** Streets that meet at a sharper angle merge: the lane lines go on. */
const SQUARE_ENOUGH = { min: 59.99, max: 120.01 }

/** Whether the lane lines stop at the area, as the user hasn't decided it. */
export function suppressesStripes(
  { byKey }: StreetNet,
  street: NetStreet,
  lines: readonly [GeomLine, GeomLine],
  curbReturns: readonly CurbReturn[],
): boolean {
  const keys = new Set(curbReturns.flatMap(streetKeysOf))
  const others = [...keys].flatMap((key) => (key === street.key ? [] : (byKey.get(key) ?? [])))
  if (isCrossed(byKey, street, curbReturns)) return true
  if (!curbReturns.some(isSquare)) return false
  return others.length !== 1 || axesCrossOnce(street, others[0], lines)
}

/** Whether there are two corners on each border, and one street, or what is joined to it, passes right through. */
function isCrossed(
  byKey: StreetNet['byKey'],
  street: NetStreet,
  curbReturns: readonly CurbReturn[],
): boolean {
  const [left, right] = bordersOf(street).map(({ key }) =>
    curbReturns.flatMap(({ stripes }) => {
      const own = stripes.findIndex(
        ({ keyStreet, keyStripe }) => keyStreet === street.key && keyStripe === key,
      )
      return own < 0 ? [] : (byKey.get(stripes[1 - own].keyStreet) ?? [])
    }),
  )
  if (left.length < 2 || right.length < 2) return false
  return left.some((one) =>
    right.some((other) => one === other || areJoined(one, other) || arePartsOfOne(one, other)),
  )
}

/** No corner is not square. */
export function isSquare(corner: CurbReturn | undefined): boolean {
  if (!corner) return false
  const { apex, stripes } = corner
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
