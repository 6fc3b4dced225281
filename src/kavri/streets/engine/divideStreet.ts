import { streetIntersectionLocation } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import type { IntersectionAreaRecord } from '../records'
import { findSpans } from './areaSpans'
import { areasOf } from './areas'
import type { StreetBreakLine } from './breakLine'
import { findBreakLines } from './breakLines'
import { bordersOf, type NetStreet, type StreetNet } from './net'
import type { Places } from './places'
import { type CornerChanges, settledAreas } from './settledAreas'

/** Where other streets meet this one, in the order along it. */
export function divideStreet(
  net: StreetNet,
  street: NetStreet,
  places: Places,
  changes: CornerChanges,
): { areas: IntersectionAreaRecord[]; lines: StreetBreakLine[] } {
  const corners = bordersOf(street).flatMap(({ key }) =>
    places.on(street.key, key).map((place) => place.curbReturn),
  )
  const { settled, left } = settledAreas(net, street, corners, changes)
  const lines = left.size > 0 ? findBreakLines(net, street, places, left) : []
  const seen = street.areas.filter((area) => !settled.includes(area))
  const found = areasOf(
    net,
    street,
    findSpans(net, street, lines, changes.byKey, settled),
    seen,
    changes.byKey,
  )
  const areas = [...settled, ...found]
    .map((area) => ({ area, at: startOf(street, area) }))
    .sort((a, b) => a.at - b.at)
    .map(({ area }) => area)
  return { areas, lines }
}

/** The area across a loop's start comes last. */
function startOf({ axis }: NetStreet, { intLocation, border1 }: IntersectionAreaRecord): number {
  const { streetStart, streetBothEnds } = streetIntersectionLocation
  if (intLocation === streetStart) return Number.NEGATIVE_INFINITY
  if (intLocation === streetBothEnds) return Number.POSITIVE_INFINITY
  return axis.getOffsetsToPoint(readPolyArc(border1).getMidPoint())?.fromStart ?? 0
}
