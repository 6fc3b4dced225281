import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import type { CurbReturn, StreetNet } from '../engine/net'
import { type Corner, cornerOf, type Side, setbackPoint } from './corner'

/** How far the fill reaches under the streets' own fills. */
const OVERLAP = 24

/** Outline of the pavement in the corner; empty when one of its streets is missing. */
export function getFillPathData(net: StreetNet, curbReturn: CurbReturn): string {
  const corner = cornerOf(net, curbReturn)
  return corner ? fillOf(corner, curbReturn.curve) : ''
}

/** Along the curb line, then back through both streets around the apex. */
export function fillOf({ apex, sides }: Corner, curve: string): string {
  const [one, other] = sides
  const [start, stop] = sides.map(setbackPoint)
  const behind = away(apex, start).MidPoint(away(apex, stop))
  const back = `C${inner(other, stop)} ${innerMiddle(other, stop, apex)} ${behind}`
  return `${curve} ${back} C${innerMiddle(one, start, apex)} ${inner(one, start)} ${start} Z`
}

function away(apex: GeomPoint, from: PointLike): GeomPoint {
  return moved(apex, from, -OVERLAP)
}

function inner({ axis }: Side, setback: GeomPoint): GeomPoint {
  return moved(setback, axis.getPointClosest(setback), OVERLAP)
}

function innerMiddle({ axis, record, laneWidth }: Side, setback: GeomPoint, apex: GeomPoint): GeomPoint {
  const middle = setback.MidPoint(apex)
  const distance = Math.abs(record.apexOffset - record.setbackOffset) / 2
  return moved(middle, axis.getPointClosest(middle), Math.min(distance, laneWidth))
}

function moved(point: GeomPoint, target: PointLike | null, distance: number): GeomPoint {
  const copy = point.clone()
  if (target) copy.offsetToward(target, distance)
  return copy
}
