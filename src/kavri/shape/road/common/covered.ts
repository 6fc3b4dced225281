import type { Covered, CurbReturn } from '../../../streets/engine/net'
import type { IntersectionAreaRecord } from '../../../streets/records'
import { GeomPoint } from '../../../utility/GeomPoint'
import { parseToGeomPoint } from '../../../utility/Utility'
import type { StreetCommon } from '.'

const CORNERS = 'coveredCorners'
const AREAS = 'coveredAreas'

type CoveredCorner = Pick<CurbReturn, 'key' | 'stripes' | 'isHidden'> & { ptApex: string }

/** What the street remembers of crossings over which a third street lies; nothing for most. */
export function readCovered(street: StreetCommon): Covered | undefined {
  const corners = street.getMetadata<CoveredCorner[]>(CORNERS)
  if (!corners) return undefined
  const surface = street.getSurfaceType()
  return {
    corners: corners.map(({ ptApex, ...corner }) => ({
      ...corner,
      surface,
      apex: parseToGeomPoint(ptApex) ?? new GeomPoint(),
      curve: '',
      spans: [],
    })),
    areas: street.getMetadata<IntersectionAreaRecord[]>(AREAS) ?? [],
  }
}

export function writeCovered(street: StreetCommon, covered: Covered | undefined): void {
  if (!covered) {
    for (const name of [CORNERS, AREAS]) if (street.getMetadata(name)) street.removeMetadata(name)
    return
  }
  const corners = covered.corners.map(
    ({ key, stripes, isHidden, apex }): CoveredCorner => ({ key, stripes, isHidden, ptApex: String(apex) }),
  )
  street.setMetadata(CORNERS, corners)
  street.setMetadata(AREAS, covered.areas)
}

/** For the second part of a street that is cut in two: both know of all, and each crossing finds its own. */
export function renameCovered(street: StreetCommon, oldKey: number, keyStreet: number): void {
  const covered = readCovered(street)
  if (!covered) return
  const corners = covered.corners.map((corner) => ({
    ...corner,
    stripes: corner.stripes.map((one) => (one.keyStreet === oldKey ? { ...one, keyStreet } : one)),
  }))
  writeCovered(street, { ...covered, corners })
}
