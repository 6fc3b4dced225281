import { svgAttr } from '../tenum'
import { type BoxLike, GeomRect } from '../utility/GeomRect'
import { readPath } from '../utility/pathData'
import { toBox } from './base/box'

/** The box of a path of straight lines, known without the page. */
export function polygonBox(path: Element | undefined): GeomRect | undefined {
  const points = readPath(path?.getAttribute(svgAttr.d) ?? '').filter((item) => item.type !== 'Z')
  if (!points.length) return undefined
  const box = new GeomRect({ x: points[0].x, y: points[0].y })
  for (const point of points) box.IncludePoint(point)
  return box
}

/** The box around those that are there. */
export function boxAround(boxes: readonly (GeomRect | undefined)[]): BoxLike | undefined {
  const [first, ...others] = boxes.filter((box) => box !== undefined)
  return first && toBox(others.reduce((all, box) => all.IncludeRect(box), first.clone()))
}
