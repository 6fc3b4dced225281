import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import type { CurbReturn, NetStreet, StreetNet } from '../engine/net'
import { outwardOf } from '../engine/outline'
import { pointOnPath } from '../engine/paths'
import { type Corner, cornerOf, isApart, isBeyondApex, type Side, setbackPoint, stretchOf } from './corner'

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
  const toApex = besideBorder(other, sides[1])?.reverse()
  const { path, record } = sides[1]
  if (isApart(path, record.apexOffset, apex)) {
    const underStreet = pointOnPath(path, record.apexOffset + (isBeyondApex(record) ? -OVERLAP : OVERLAP))
    return `${curve} L${[...(toApex ?? []), underStreet, start].join(' L')} Z`
  }
  const fromApex = besideBorder(one, sides[0])
  const back = [
    toApex
      ? `L${[...toApex, behind].join(' L')}`
      : `C${inner(other, stop)} ${innerMiddle(other, stop, apex)} ${behind}`,
    fromApex
      ? `L${[...fromApex, start].join(' L')}`
      : `C${innerMiddle(one, start, apex)} ${inner(one, start)} ${start}`,
  ]
  return `${curve} ${back.join(' ')} Z`
}

/**
 * Points just inside the border from the apex to the setback. None without a setback, and where it runs straight
 * beside its axis: the core of a transition may lie anywhere.
 */
function besideBorder(street: NetStreet, side: Side): GeomPoint[] | undefined {
  const { apexOffset, setbackOffset, extendedInfo } = side.record
  const stretch = stretchOf(side, apexOffset, setbackOffset)
  if (!stretch.arrSegments.length) return undefined
  if (street.kind === 'street' && !extendedInfo && stretch.isStraight()) return undefined
  const inward = -outwardOf(street, side.path) * OVERLAP
  const steps = Math.ceil(stretch.getLength() / OVERLAP) || 1
  const points = Array.from({ length: steps + 1 }, (_, i) =>
    pointOnPath(stretch, (i / steps) * stretch.getLength(), inward),
  )
  return isBeyondApex(side.record) ? points : points.reverse()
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
