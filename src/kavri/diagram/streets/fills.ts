import { getFillPathData } from '../../streets/curbReturn/fill'
import { indexOfCorners } from '../../streets/engine/cornerIndex'
import { junctionFills } from '../../streets/engine/junctionFills'
import type { CurbReturn, NetStreet, StreetNet } from '../../streets/engine/net'
import { seamFills } from '../../streets/engine/seams'
import { pavementOf, withSlantedEnds } from '../../streets/engine/slantedEnds'
import type { SurfaceFill } from '../../streets/records'
import { role } from '../../tenum'
import type { LayerNet } from './LayerNet'

/**
 * The pavement of one surface: of the streets, of the corners, and of the space between streets that end at
 * one junction. What an edit has left alone is the same object as before.
 */
export function fillsOf(given: StreetNet, kept: LayerNet): SurfaceFill[] {
  const net = withSlantedEnds(given)
  const fills: SurfaceFill[] = []
  const outlines = new Map<number, string>()
  for (const street of net.streets) {
    const { fill, outline } = fillOfStreet(street)
    outlines.set(street.key, outline)
    if (fill.pathData) fills.push(fill)
  }
  const corners = { get: (key: number) => kept.getCorner(key)?.getCurbReturn() }
  const middles = [...junctionFills(net.streets, corners), ...seamFills(net)]
  return fills.concat(
    cornerFills(net, outlines),
    middles.map((pathData) => ({ role: role.fill.intersection, pathData })),
  )
}

type Outlines = ReadonlyMap<number, string>

const lastOfList = new WeakMap<readonly CurbReturn[], { fills: SurfaceFill[]; outlines: Outlines }>()

function cornerFills(net: StreetNet, outlines: Outlines): SurfaceFill[] {
  const { curbReturns } = net
  const last = lastOfList.get(curbReturns)
  const streetKeys = () => [...indexOfCorners(curbReturns).partners.keys()]
  if (last && streetKeys().every((key) => last.outlines.get(key) === outlines.get(key))) return last.fills
  const fills: SurfaceFill[] = []
  for (const corner of curbReturns) {
    const fill = corner.isHidden ? undefined : fillOf(net, corner, outlines)
    if (fill?.pathData) fills.push(fill)
  }
  lastOfList.set(curbReturns, { fills, outlines })
  return fills
}

const streetFills = new WeakMap<NetStreet, { fill: SurfaceFill; outline: string }>()

/** `outline` is all of the street that the fills of its corners depend on. */
function fillOfStreet(street: NetStreet) {
  let found = streetFills.get(street)
  if (!found) {
    const pathData = pavementOf(street)
    const outline = [street.laneWidthDefault, street.axis.getSvgPathData(), pathData].join()
    found = { fill: { key: street.key, role: role.fill.street, pathData }, outline }
    streetFills.set(street, found)
  }
  return found
}

const known = new WeakMap<CurbReturn, { fill: SurfaceFill; one?: string; other?: string }>()

function fillOf(net: StreetNet, corner: CurbReturn, outlines: Outlines): SurfaceFill {
  const one = outlines.get(corner.stripes[0]?.keyStreet)
  const other = outlines.get(corner.stripes[1]?.keyStreet)
  const last = known.get(corner)
  if (last && last.one === one && last.other === other) {
    // The very same texts are compared at once the next time.
    last.one = one
    last.other = other
    return last.fill
  }
  const fill = { key: corner.key, role: role.fill.curbReturn, pathData: getFillPathData(net, corner) }
  known.set(corner, { fill, one, other })
  return fill
}
