import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { lengthened, turned } from './lines'
import type { Plan, Wall } from './Plan'

/** Degrees: so near beside the end of a wall the view is free, if it is free at all. */
const BESIDE = 0.01

/** Whether some stretch of it stands between the building and what lies around it. */
export function isOuterWall(plan: Plan, { key, axis, depth }: Wall): boolean {
  const joints = plan.connectionsOf(key).map(({ positionPct }) => positionPct)
  const ends = [...new Set([0, ...joints, 1])].sort((a, b) => a - b)
  return ends.slice(1).some((end, i) => {
    const middle = axis.getPointAtLength(((ends[i] + end) / 2) * axis.getLength())
    return [depth, -depth].some((beside) => seesOutside(plan, axis.pointOffsetNormal(middle, beside)))
  })
}

function seesOutside(plan: Plan, from: GeomPoint): boolean {
  // Walls that meet may miss each other by a hair.
  const axes = plan.walls.map(({ axis, depth }) => lengthened(axis, depth / 2))
  const far = plan.box!.getPerimeter()
  return axes
    .flatMap(({ ptStart, ptStop }) => [ptStart, ptStop])
    .flatMap((end) => [turned(end, BESIDE, from), turned(end, -BESIDE, from)])
    .some((target) => {
      const view = new GeomLine(from, target)
      view.ptStop.offsetToward(from, -far)
      return !axes.some((axis) => axis.getPointIntersect(view))
    })
}
