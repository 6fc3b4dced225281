import { nls } from '../nls'
import { Limits } from '../tenum'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import { cosDeg, sinDeg } from '../utility/UtilityMath'
import { storedNumber } from './lengths'

/** A measured point, with the text that stands beside it in the drawing. Lengths are inches. */
export interface Marker {
  markerId?: string | number
  description?: string
}

/** Y is measured toward the head of the axis, X to the right of it. */
export interface XYMarker extends Marker {
  x: number
  y: number
}

/** The station is measured toward the head of the line, the offset to the left of it. */
export interface StationMarker extends Marker {
  station: number
  offset: number
}

/** Where a measurement stands, and where its head points to, in degrees counter-clockwise. */
export interface Frame {
  zero: PointLike
  rotation: number
}

export function pointInFrame({ zero, rotation }: Frame, along: number, left = 0): GeomPoint {
  const [cos, sin] = [cosDeg(rotation), sinDeg(rotation)]
  return new GeomPoint(zero.x + along * cos - left * sin, zero.y + along * sin + left * cos)
}

const ifReadable = (point: GeomPoint) => (Number.isFinite(point.x + point.y) ? point : undefined)

/** Nothing for a marker whose numbers can't be read. */
export function xyPoint(frame: Frame, { x, y }: XYMarker): GeomPoint | undefined {
  return ifReadable(pointInFrame(frame, storedNumber(y), -storedNumber(x)))
}

export function stationPoint(frame: Frame, { station, offset }: StationMarker): GeomPoint | undefined {
  return ifReadable(pointInFrame(frame, storedNumber(station), storedNumber(offset)))
}

export function isOnCanvas({ x, y }: PointLike): boolean {
  return Math.max(Math.abs(x), Math.abs(y)) <= Limits.maxDiagramCoordinate
}

export type Compass = 'N' | 'S' | 'E' | 'W'

const AROUND: Record<Compass, [head: Compass, tail: Compass, left: Compass, right: Compass]> = {
  N: ['N', 'S', 'W', 'E'],
  S: ['S', 'N', 'E', 'W'],
  E: ['E', 'W', 'N', 'S'],
  W: ['W', 'E', 'S', 'N'],
}

/** What lies at the ends and sides of a line. One whose head has no known direction points north. */
export function compassAround(head: unknown) {
  return AROUND[typeof head === 'string' && Object.hasOwn(AROUND, head) ? (head as Compass) : 'N']
}

/** The side of the line on which a point with that offset lies. */
export function sideOf(head: unknown, offset: number): Compass {
  const [, , left, right] = compassAround(head)
  return offset < 0 ? right : left
}

export const SIDE_TEXTS: Readonly<Record<Compass, string>> = {
  N: nls.nls_StationLine.directionOptionUp,
  S: nls.nls_StationLine.directionOptionDown,
  E: nls.nls_StationLine.directionOptionRight,
  W: nls.nls_StationLine.directionOptionLeft,
}
