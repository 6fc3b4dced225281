import { getFillPathData } from '../../streets/curbReturn/fill'
import { junctionFills } from '../../streets/engine/junctionFills'
import type { CurbReturn, StreetNet } from '../../streets/engine/net'
import type { SurfaceFill } from '../../streets/records'
import { role, type SurfaceType } from '../../tenum'

/** The pavement between the streets of one surface. */
export type SurfaceFills = readonly [SurfaceType, readonly SurfaceFill[]]

/** As the streets are joined now. */
export function fillsBetween(net: StreetNet): SurfaceFills {
  const byKey = new Map(net.curbReturns.map((one) => [one.key, one]))
  const areas = net.streets.flatMap((street) => street.areas)
  return fillsOf(net, net.curbReturns, junctionFills(areas, byKey))
}

/** Of the corners, and of the space between streets that end at one junction. */
export function fillsOf(
  net: StreetNet,
  corners: readonly CurbReturn[],
  junctions: readonly string[],
): SurfaceFills {
  const rounded = corners.flatMap((corner): SurfaceFill[] => {
    const pathData = corner.isHidden ? '' : getFillPathData(net, corner)
    return pathData ? [{ key: corner.key, role: role.fill.curbReturn, pathData }] : []
  })
  return [
    net.surface,
    [...rounded, ...junctions.map((pathData) => ({ role: role.fill.intersection, pathData }))],
  ]
}
