import { streetIntersectionLocation } from '../../tenum'
import type { IntersectionAreaRecord } from '../records'
import { cornersOf, isSameArea } from './areas'
import type { CurbReturn } from './net'

const { streetStart, streetStop } = streetIntersectionLocation

/**
 * Where three or more streets end at one junction, none of them may cover its middle: outlines through the
 * apexes of the curb returns that they share. `areas` are those of all streets.
 */
export function junctionFills(
  areas: readonly IntersectionAreaRecord[],
  curbReturns: ReadonlyMap<number, CurbReturn>,
): string[] {
  const fills: string[] = []
  const tees = areas.filter(({ intLocation }) => intLocation === streetStart || intLocation === streetStop)
  const corners = new Map(tees.map((tee) => [tee, cornersOf(tee, curbReturns)]))
  let rest = [...tees]
  while (rest.length > 2) {
    const ring = ringFrom(rest, corners)
    const apexes = ring.map((tee, i) => {
      const next = corners.get(ring[(i + 1) % ring.length])!
      return corners.get(tee)!.find((corner) => next.includes(corner))?.apex
    })
    const closes = ring.length > 2 && apexes.every((apex) => apex !== undefined)
    if (closes) fills.push(`M${apexes.join(' L')} Z`)
    const done = closes ? ring : ring.slice(0, 1)
    rest = rest.filter((tee) => !done.includes(tee))
  }
  return fills
}

type Corners = ReadonlyMap<IntersectionAreaRecord, readonly CurbReturn[]>

/** From one street to the next over the corner between them, until it comes round or ends. */
function ringFrom(tees: readonly IntersectionAreaRecord[], corners: Corners): IntersectionAreaRecord[] {
  const ring = [tees[0]]
  while (ring.length <= tees.length) {
    const [previous, last] = [ring.at(-2), ring.at(-1)!]
    const next = tees.find(
      (tee) =>
        !isSameArea(tee, last) &&
        !(previous && isSameArea(tee, previous)) &&
        corners.get(tee)!.some((corner) => corners.get(last)!.includes(corner)),
    )
    if (!next || isSameArea(next, ring[0])) break
    ring.push(next)
  }
  return ring
}
