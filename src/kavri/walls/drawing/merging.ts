import { GeomLine } from '../../utility/GeomLine'
import { Plan, type Wall } from '../Plan'
import { isStraight } from '../perimeter'

/** Inches. */
const NEAR = 1

/**
 * Walls that follow each other in a straight line become the last of them, unless they differ, have openings or are
 * parted by a wall that ends between them.
 */
export function mergeCollinearWalls(plan: Plan, keyToKeep?: number): Plan {
  const walls: Wall[] = []
  const isPlain = ({ key }: Wall) => key !== keyToKeep && !plan.openingsOf(key).length
  const areParted = (...pair: Wall[]) =>
    plan.joints.some(
      (joint) => joint.length > 2 && pair.every((wall) => joint.some(({ key }) => key === wall.key)),
    )
  for (const wall of plan.walls) {
    const before = walls.at(-1)
    const merges =
      before && isPlain(before) && isPlain(wall) && goesOn(before, wall) && !areParted(before, wall)
    if (merges)
      walls[walls.length - 1] = { ...wall, axis: new GeomLine(before.axis.ptStart, wall.axis.ptStop) }
    else walls.push(wall)
  }
  return walls.length < plan.walls.length ? new Plan(walls, plan.openings) : plan
}

function goesOn(before: Wall, { axis, depth, color }: Wall): boolean {
  const { ptStart, ptStop } = before.axis
  const touches = [ptStart, ptStop].some(
    (end) => Math.min(end.distance(axis.ptStart), end.distance(axis.ptStop)) < NEAR,
  )
  return (
    depth === before.depth && color === before.color && touches && isStraight(ptStart, ptStop, axis.ptStop)
  )
}
