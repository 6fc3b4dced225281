import { kvrAttr, svgAttr } from '../../tenum'
import type { PointLike } from '../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { pathBounds } from '../../utility/pathBounds'
import { agentOf, shapesIn } from '../agents'

/** The geometry box of the element in its own coordinates; strokes don't count. */
export function boxOf(element: SVGElement): BoxLike | undefined {
  if (element.localName === 'g') return boxOfChildren(element)
  if (element.localName === 'path') return pathBounds(element.getAttribute('d') ?? '')
  return element instanceof SVGGraphicsElement && element.isConnected ? element.getBBox() : undefined
}

function boxOfChildren(group: SVGElement): BoxLike | undefined {
  const total = new GeomRect()
  for (const child of shapesIn(group)) {
    const box = isDrawn(child) && (isPlainPath(child) ? boxOfPath(child) : agentOf(child).getBoundingBox())
    if (box) total.AccumRect(box)
  }
  return toBox(total)
}

/** A symbol is drawn of dozens of them: their boxes are known without an agent. */
function isPlainPath(element: SVGElement): boolean {
  return element.localName === 'path' && !element.hasAttribute(kvrAttr.agent)
}
function boxOfPath(path: SVGElement): GeomRect {
  const box = new GeomRect(boxOf(path))
  const transform = path.getAttribute(svgAttr.transform)
  return transform ? box.getTransformedBoundingBox(Matrix.parse(transform)) : box
}

function isDrawn(element: SVGElement): boolean {
  return element.localName !== 'defs' && element.getAttribute('display') !== 'none'
}

export function toBox(rect: GeomRect): BoxLike {
  return { x: rect.left, y: rect.bottom, width: rect.Width(), height: rect.Height() }
}

/** Whether two turned boxes, given by their corners, share a point: no side keeps them apart. One may be a point. */
export const meets = (one: readonly PointLike[], other: readonly PointLike[]): boolean =>
  !isParted(one, other) && !isParted(other, one)

/** By one of the first two sides of `box`. Printing asks this a million times: it makes no objects. */
function isParted(box: readonly PointLike[], other: readonly PointLike[]): boolean {
  for (let i = 1; i < Math.min(3, box.length); i++) {
    const [x, y] = [box[i].y - box[i - 1].y, box[i - 1].x - box[i].x]
    let [low, high, otherLow, otherHigh] = [Infinity, -Infinity, Infinity, -Infinity]
    for (const point of box) {
      const place = point.x * x + point.y * y
      if (place < low) low = place
      if (place > high) high = place
    }
    for (const point of other) {
      const place = point.x * x + point.y * y
      if (place < otherLow) otherLow = place
      if (place > otherHigh) otherHigh = place
    }
    if (low > otherHigh || otherLow > high) return true
  }
  return false
}
