import type { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { lineTurned, turned } from '../lines'
import { Plan } from '../Plan'
import { at, axesOf } from '../plans.testing'
import { type DrawingScale, findResumePoint, PerimeterDrawing } from '.'

export const ORIGIN = at(0, 0)
export const scale: DrawingScale = {
  snapProximity: 2,
  wallLengthMin: 6.6,
  snapAngleDeg: 5,
  onCanvas: (point) => point,
}

/** A drawing from the origin, with a pointer whose places are those on the page. */
export function begin({ isMeasured = false, plan = new Plan([]), from = ORIGIN } = {}) {
  const newWall = { depth: 6, color: '#000000' }
  const drawing = new PerimeterDrawing({
    plan,
    depth: 6,
    newWall,
    nextKey: 100,
    isRotated: false,
    isMeasured,
  })
  const { data } = drawing
  if (plan.walls.length) drawing.resume(findResumePoint(plan, from, 6))
  const local = (point: GeomPoint) =>
    data.turn ? turned(point, -data.turn.angleDeg, data.turn.ptPin) : point
  const onPage = (line: GeomLine) =>
    data.turn ? lineTurned(line, data.turn.angleDeg, data.turn.ptPin) : line
  const move = (x: number, y: number, keys = scale) => drawing.move(ORIGIN, local(at(x, y)), keys)
  return {
    drawing,
    move,
    click(x: number, y: number, isLast = false) {
      move(x, y)
      return drawing.click(local(at(x, y)), isLast, scale)
    },
    axes: () => axesOf(data.plan)!,
    /** On the page. */
    last: () => onPage(data.walls.at(-1)!.axis),
    /** Of the first wall, as it is shown on the page. */
    shownStart: () => onPage(drawing.shownPlan.walls[0].axis).ptStart,
    finish: () => drawing.finish(() => true),
  }
}
