import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { constantOf, withCoordinate } from '../guides'
import { asStored, directionOf, isRightAngle, lineTurned, turned } from '../lines'
import type { PerimeterDrawData } from './record'

/** Degrees. */
const STEP = 15

/**
 * At its first right angle a building gets a frame of its own, in which these walls lie along the axes:
 * the walls turn back by as much as the building turns.
 */
export function axisAlignStructure(data: PerimeterDrawData): void {
  const [reference, now] = data.walls.slice(-2)
  if (data.settings.isRotated || data.axisAlignedWallKey !== undefined) return
  if (!isRightAngle(reference.axis.ptStop, reference.axis.ptStart, now.axis.ptStop)) return
  data.axisAlignedWallKey = now.key
  if (now.axis.isVerticalOrHorizontal()) return
  data.turn = { angleDeg: directionOf(now.axis), ptPin: data.walls[0].axis.ptStart }
  turnWalls(data, -data.turn.angleDeg, data.turn.ptPin)
  straighten(data, now.key)
  straighten(data, reference.key)
}

export function axisAlignUndo(data: PerimeterDrawData): void {
  if (data.turn) turnWalls(data, data.turn.angleDeg, data.turn.ptPin)
  data.axisAlignedWallKey = data.turn = undefined
}

function turnWalls(data: PerimeterDrawData, degrees: number, pin: GeomPoint): void {
  const turn = (line: GeomLine) => asStored(lineTurned(line, degrees, pin))
  data.walls = data.walls.map((wall) => ({ ...wall, axis: turn(wall.axis) }))
  for (const entry of data.entries.values()) {
    entry.asDrawn &&= turn(entry.asDrawn)
    entry.transition &&= turned(entry.transition, degrees, pin)
  }
}

/** Turns the start of the wall, with all ends that meet there, until the wall lies exactly along an axis. */
function straighten(data: PerimeterDrawData, key: number): void {
  const { ptStart, ptStop } = data.walls.find((wall) => wall.key === key)!.axis
  const start = ptStart.clone()
  start.snapToAxisAlignedAngle(ptStop, STEP)
  const follow = (end: GeomPoint) => (end.isEqual(ptStart) ? start : end)
  for (const { key, axis } of data.walls)
    data.setAxis(key, new GeomLine(follow(axis.ptStart), follow(axis.ptStop)))
  const entry = data.entryOf(key)
  const constant = constantOf(new GeomLine(start, ptStop))
  if (!entry.asDrawn || !constant) return
  const onAxis = (end: GeomPoint) => withCoordinate(end, constant, ptStop[constant])
  entry.asDrawn = asStored(new GeomLine(onAxis(follow(entry.asDrawn.ptStart)), onAxis(entry.asDrawn.ptStop)))
}
