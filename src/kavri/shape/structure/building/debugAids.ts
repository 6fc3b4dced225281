import { customColor } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { lengthened } from '../../../walls/lines'
import { DEFAULT_WALL_DEPTH, type Plan } from '../../../walls/Plan'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { createLabel, createPath } from './guides'
import { pixels } from './screen'

declare module '../../../utility/config' {
  interface KavriConfig {
    clientDebugAids?: boolean
  }
}

/** Inches of each axis that are shown. */
const AXIS = 30

/** For developers: the joints, each wall's key and whether it lies along an axis, and further points. */
export function debugAids(plan: Plan, rotation: number, points: readonly GeomPoint[] = []): SVGElement[] {
  if (!kavri.config.clientDebugAids) return []
  const joints = plan.joints.flatMap(
    ([first]) => plan.wall(first?.key)?.axis.getPointAtPercent(first.at) ?? [],
  )
  const axes = plan.walls.flatMap(({ key, axis }) => {
    const stroke = axis.isVerticalOrHorizontal() ? customColor.wallAligned : customColor.wallNotAligned
    const middle = lengthened(axis, Math.min(0, (AXIS - axis.getLength()) / 2))
    const beside = axis.pointOffsetNormal(axis.getMidPoint(), pixels(10))
    return [
      createPath(middle.getSvgPathData(), { stroke, 'stroke-width': pixels(3), 'stroke-dasharray': 'none' }),
      createLabel(String(key), beside, pixels(10), rotation, stroke),
    ]
  })
  return [
    ...joints.map((at) => dot(at, 0.4 * DEFAULT_WALL_DEPTH)),
    ...axes,
    ...points.map((at) => dot(at, pixels(4))),
  ]
}

function dot({ x, y }: GeomPoint, diameter: number): SVGElement {
  const circle = createSvgElement('circle')
  const color = customColor.connectionPoint
  writeAttributes(circle, { cx: x, cy: y, r: diameter / 2, fill: color, stroke: color })
  return circle
}
