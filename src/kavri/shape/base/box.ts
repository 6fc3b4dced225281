import type { PointLike } from '../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../utility/GeomRect'
import { pathBounds } from '../../utility/pathBounds'
import { childAgents } from '../agents'

/** The geometry box of the element in its own coordinates; strokes don't count. */
export function boxOf(element: SVGElement): BoxLike | undefined {
  if (element.localName === 'g') return boxOfChildren(element)
  if (element.localName === 'path') return pathBounds(element.getAttribute('d') ?? '')
  return element instanceof SVGGraphicsElement && element.isConnected ? element.getBBox() : undefined
}

function boxOfChildren(group: SVGElement): BoxLike | undefined {
  const total = new GeomRect()
  for (const child of childAgents(group)) {
    const box = isDrawn(child.node) && child.getBoundingBox()
    if (box) total.AccumRect(box)
  }
  return toBox(total)
}

function isDrawn(element: SVGElement): boolean {
  return element.localName !== 'defs' && element.getAttribute('display') !== 'none'
}

export function toBox(rect: GeomRect): BoxLike {
  return { x: rect.left, y: rect.bottom, width: rect.Width(), height: rect.Height() }
}

/** Whether a turned box, given by its corners, and a rectangle share a point: no side keeps them apart. */
export function meets(corners: PointLike[], rect: GeomRect): boolean {
  const [a, b, c] = corners
  const normals = [
    { x: 1, y: 0 },
    { x: 0, y: 1 },
    { x: b.y - a.y, y: a.x - b.x },
    { x: c.y - b.y, y: b.x - c.x },
  ]
  return normals.every((normal) => overlap(extent(corners, normal), extent(rect.getVertices(), normal)))
}

function extent(points: PointLike[], along: PointLike): [low: number, high: number] {
  const places = points.map(({ x, y }) => x * along.x + y * along.y)
  return [Math.min(...places), Math.max(...places)]
}

function overlap([low, high]: [number, number], [otherLow, otherHigh]: [number, number]): boolean {
  return low <= otherHigh && otherLow <= high
}
