import { streetIntersectionLocation } from '../../tenum'
import type { IntersectionAreaRecord } from '../records'
import { cornersOf } from './areas'
import type { CornersByKey } from './crossingSpans'
import { isSameArea } from './formerAreas'
import { groupedBy } from './grouped'
import type { NetStreet } from './net'

const { streetStart, streetStop } = streetIntersectionLocation

/**
 * Where three or more streets end at one junction, none of them may cover its middle: outlines through the
 * apexes of the curb returns that they share.
 */
export function junctionFills(streets: readonly NetStreet[], curbReturns: CornersByKey): string[] {
  const fills: string[] = []
  const tees = streets.flatMap(({ areas }) =>
    areas.filter(({ intLocation }) => intLocation === streetStart || intLocation === streetStop),
  )
  const corners = new Map(tees.map((tee) => [tee, cornersOf(tee, curbReturns)]))
  const teesAt = groupedBy(
    tees.flatMap((tee) => corners.get(tee)!.map((corner) => ({ tee, corner }))),
    ({ corner }) => corner,
  )
  const rest = new Set(tees)
  const order = new Map(tees.map((tee, i) => [tee, i]))
  const beside = (tee: IntersectionAreaRecord) =>
    corners
      .get(tee)!
      .flatMap((corner) => teesAt.get(corner)!.map((one) => one.tee))
      .filter((one) => rest.has(one))
      .sort((a, b) => order.get(a)! - order.get(b)!)
  for (const first of rest) {
    const ring = ringFrom(first, beside)
    const apexes = ring.map((tee, i) => {
      const next = corners.get(ring[(i + 1) % ring.length])!
      return corners.get(tee)!.find((corner) => next.includes(corner))?.apex
    })
    const closes = ring.length > 2 && apexes.every((apex) => apex !== undefined)
    if (closes) fills.push(`M${apexes.join(' L')} Z`)
    for (const tee of closes ? ring : [first]) rest.delete(tee)
  }
  return fills
}

/** From one street to the next over the corner between them, until it comes round or ends. */
function ringFrom(
  first: IntersectionAreaRecord,
  beside: (tee: IntersectionAreaRecord) => IntersectionAreaRecord[],
): IntersectionAreaRecord[] {
  const ring = [first]
  for (;;) {
    const [previous, last] = [ring.at(-2), ring.at(-1)!]
    const next = beside(last).find(
      (tee) => !isSameArea(tee, last) && !(previous && isSameArea(tee, previous)),
    )
    if (!next || isSameArea(next, first) || ring.includes(next)) return ring
    ring.push(next)
  }
}
