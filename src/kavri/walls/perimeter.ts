import { GeomLine } from '../utility/GeomLine'
import { GeomPoint, type PointLike } from '../utility/GeomPoint'
import { asStored, directionOf, isRightAngle, lineTurned } from './lines'
import type { Plan } from './Plan'

/** The rotation that takes walls from the building's own frame to where they stand. */
export interface Turn {
  angleDeg: number
  ptPin: GeomPoint
}

/** Whether the way from `a` over the vertex to `b` bends by less than a degree. */
export function isStraight(a: GeomPoint, vertex: GeomPoint, b: GeomPoint): boolean {
  return 180 - vertex.angleBetweenDeg(a, b) < 1 - 1e-9
}

/** Walls from point to point, in a frame in which their first right angle lies along the axes. */
export function wallsAlong(perimeter: readonly PointLike[]): { axes: GeomLine[]; turn?: Turn } {
  const points = perimeter
    .map(({ x, y }) => new GeomPoint(x, y))
    .filter(({ x, y }) => Number.isFinite(x + y))
    .filter((point, i, all) => !i || point.isNotEqual(all[i - 1]))
  const kept = points.slice(0, 1)
  points.slice(1).forEach((point, i) => {
    const next = points[i + 2]
    if (!next || !isStraight(kept.at(-1)!, point, next)) kept.push(point)
  })
  const lines = kept.slice(1).map((point, i) => new GeomLine(kept[i], point))
  const turn = findTurn(lines)
  const axes = lines.map((line) => asStored(turn ? lineTurned(line, -turn.angleDeg, turn.ptPin) : line))
  return { axes: axes.filter((axis) => !axis.isDegenerate()), turn }
}

/** Whether the walls are one line from corner to corner, as outlines are drawn, without doors and windows. */
export function isOutline({ walls, openings }: Plan): boolean {
  const meet = (a: GeomPoint, b: GeomPoint) => a.distance(b) < 1
  return (
    openings.length === 0 &&
    walls.slice(1).every(({ axis: { ptStart } }, i) => {
      const isClosed = meet(ptStart, walls[0].axis.ptStart)
      return meet(ptStart, walls[i].axis.ptStop) && !isClosed
    })
  )
}

function findTurn(lines: readonly GeomLine[]): Turn | undefined {
  for (let i = 1; i < lines.length && !lines[i].isVerticalOrHorizontal(); i++) {
    if (isRightAngle(lines[i].ptStart, lines[i - 1].ptStart, lines[i].ptStop))
      return { angleDeg: directionOf(lines[i]), ptPin: lines[0].ptStart }
  }
  return undefined
}
