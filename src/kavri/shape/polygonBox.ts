import { svgAttr } from '../tenum'
import { GeomRect } from '../utility/GeomRect'
import { readPath } from '../utility/pathData'

/** The box of a path of straight lines, known without the page. */
export function polygonBox(path: Element | undefined): GeomRect | undefined {
  const points = readPath(path?.getAttribute(svgAttr.d) ?? '').filter((item) => item.type !== 'Z')
  if (!points.length) return undefined
  const box = new GeomRect({ x: points[0].x, y: points[0].y })
  for (const point of points) box.IncludePoint(point)
  return box
}
