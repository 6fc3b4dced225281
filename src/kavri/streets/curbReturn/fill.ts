import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import type { CurbReturn, NetStreet, StreetNet } from '../engine/net'
import { type Corner, cornerOf, setbackPoint } from './corner'

/** How far the fill reaches under the streets' own fills. */
const OVERLAP = 24

/** Outline of the pavement in the corner; empty when one of its streets is missing. */
export function getFillPathData(net: StreetNet, curbReturn: CurbReturn): string {
  const corner = cornerOf(net, curbReturn)
  return corner ? fillOf(net, corner, curbReturn.curve) : ''
}

/** Along the curb line, then back through both streets around the apex. */
function fillOf({ byKey }: StreetNet, { apex, sides }: Corner, curve: string): string {
  const [start, stop] = sides.map(setbackPoint)
  const [one, other] = sides.map(({ record }) => byKey.get(record.keyStreet)!)
  const behind = moved(apex, start, -OVERLAP).MidPoint(moved(apex, stop, -OVERLAP))
  const toApex = `C${inner(other, stop)} ${innerMiddle(other, stop, apex)} ${behind}`
  return `${curve} ${toApex} C${innerMiddle(one, start, apex)} ${inner(one, start)} ${start} Z`
}

function inner({ axis }: NetStreet, setback: GeomPoint): GeomPoint {
  return moved(setback, axis.getPointClosest(setback), OVERLAP)
}

function innerMiddle({ axis, laneWidthDefault }: NetStreet, setback: GeomPoint, apex: GeomPoint): GeomPoint {
  const middle = setback.MidPoint(apex)
  return moved(middle, axis.getPointClosest(middle), Math.min(setback.distance(middle), laneWidthDefault))
}

function moved(point: GeomPoint, target: PointLike | null, distance: number): GeomPoint {
  const copy = point.clone()
  if (target) copy.offsetToward(target, distance)
  return copy
}
