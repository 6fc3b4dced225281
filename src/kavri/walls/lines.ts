import { GeomLine } from '../utility/GeomLine'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import { toDegrees, toFixed } from '../utility/UtilityMath'

// Points and lines that are handed around here are never changed: these answer new ones.

export interface Offset {
  cx: number
  cy: number
}

export function clamp(value: number, min: number, max: number): number {
  return Math.min(max, Math.max(min, value))
}

export function moved(point: PointLike, { cx, cy }: Offset): GeomPoint {
  return new GeomPoint(point.x + cx, point.y + cy)
}

export function lineMoved(line: GeomLine, offset: Offset): GeomLine {
  return new GeomLine(moved(line.ptStart, offset), moved(line.ptStop, offset))
}

/** May pass the target; a negative distance leads away from it. */
export function towards(point: GeomPoint, target: PointLike, distance: number): GeomPoint {
  const result = point.clone()
  result.offsetToward(target, distance)
  return result
}

export function turned(point: GeomPoint, degrees: number, pin: PointLike): GeomPoint {
  const result = point.clone()
  result.rotateDeg(degrees, pin)
  return result
}

export function lineTurned(line: GeomLine, degrees: number, pin: PointLike): GeomLine {
  return new GeomLine(turned(line.ptStart, degrees, pin), turned(line.ptStop, degrees, pin))
}

/** On its left. */
export function lineBeside(line: GeomLine, distance: number): GeomLine {
  const result = line.clone()
  result.offsetNormal(distance)
  return result
}

/** At both ends. */
export function lengthened(line: GeomLine, distance: number): GeomLine {
  const { ptStart, ptStop } = line
  return new GeomLine(towards(ptStart, ptStop, -distance), towards(ptStop, ptStart, -distance))
}

export function withEnd(line: GeomLine, atStart: boolean, point: PointLike): GeomLine {
  return atStart ? new GeomLine(point, line.ptStop) : new GeomLine(line.ptStart, point)
}

export function endOf(line: GeomLine, atStart: boolean): GeomPoint {
  return atStart ? line.ptStart : line.ptStop
}

/** Degrees counter-clockwise from the x axis, from 0 up to 360. */
export function directionOf({ ptStart, ptStop }: GeomLine): number {
  return toDegrees(ptStart.AngleFromHorizontal(ptStop))
}

/** Degrees between the ways of two lines, from 0 to 180. */
export function bendBetween(a: GeomLine, b: GeomLine): number {
  const turn = Math.abs(directionOf(a) - directionOf(b))
  return Math.min(turn, 360 - turn)
}

/** Whether they run the same way, or opposite ways, but for less than 15 degrees. */
export function isInLine(a: GeomLine, b: GeomLine): boolean {
  const bend = bendBetween(a, b)
  return Math.min(bend, 180 - bend) < 15
}

/** Whether they run the same way, or opposite ways, but for what rounding does to them. */
export function isParallel(a: GeomLine, b: GeomLine): boolean {
  const bend = bendBetween(a, b)
  return Math.min(bend, 180 - bend) < 0.01
}

/** Whether the angle at the vertex is a right one, to the nearest degree. */
export function isRightAngle(vertex: GeomPoint, a: PointLike, b: PointLike): boolean {
  return Math.round(vertex.angleBetweenDeg(a, b)) === 90
}

/** As it reads back from a stored diagram. */
export function asStored({ ptStart, ptStop }: GeomLine): GeomLine {
  const point = ({ x, y }: PointLike) => ({ x: Number(toFixed(x)) + 0, y: Number(toFixed(y)) + 0 })
  return new GeomLine(point(ptStart), point(ptStop))
}
