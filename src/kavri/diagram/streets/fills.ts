import { getFillPathData } from '../../streets/curbReturn/fill'
import { junctionFills } from '../../streets/engine/junctionFills'
import {
  bordersOf,
  type CurbReturn,
  type NetStreet,
  type StreetNet,
  streetKeysOf,
} from '../../streets/engine/net'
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
  const outlines = new Map(net.streets.map((street) => [street.key, outlineText(street)]))
  const rounded = corners.filter(({ isHidden }) => !isHidden).map((corner) => fillOf(net, corner, outlines))
  return [
    net.surface,
    [
      ...rounded.filter(({ pathData }) => pathData),
      ...junctions.map((pathData) => ({ role: role.fill.intersection, pathData })),
    ],
  ]
}

/** All of a street that the fills of its corners depend on. */
function outlineText(street: NetStreet): string {
  const borders = bordersOf(street).map(({ record }) => record.primary.profile)
  return [street.laneWidthDefault, street.axis.getSvgPathData(), ...borders].join()
}

const known = new WeakMap<CurbReturn, { fill: SurfaceFill; one?: string; other?: string }>()

/** An edit leaves most corners and their streets as they were. */
function fillOf(net: StreetNet, corner: CurbReturn, outlines: ReadonlyMap<number, string>): SurfaceFill {
  const [one, other] = streetKeysOf(corner).map((key) => outlines.get(key))
  const last = known.get(corner)
  if (last && last.one === one && last.other === other) return last.fill
  const fill = { key: corner.key, role: role.fill.curbReturn, pathData: getFillPathData(net, corner) }
  known.set(corner, { fill, one, other })
  return fill
}
