import { meets } from '../../shape/base/box'
import { writeAttributes } from '../../shape/elements'
import type { PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'
import { placeOffScreen } from '../../utility/offScreen'
import { type Frame, readFrame } from '../print/frame'

/** Where something lies in the measured drawing, in pixels: the corners of its turned box, and the box around them. */
export interface Place {
  corners: readonly PointLike[]
  box: GeomRect
}

/** The drawing is measured at this size, in pixels of its longer side. */
const MEASURED_SIZE = 20_000
/** Pixels that get lost in the arithmetic. */
const TOLERANCE = 1

/** Lays the drawing out where nobody sees it. `toPixels` tells where a part of it lies there. */
export async function whileMeasured<Result>(
  drawing: SVGElement,
  measure: (toPixels: (part: Frame) => Place) => Promise<Result>,
): Promise<Result> {
  const { left, top, width, height } = readFrame(drawing)
  const scale = MEASURED_SIZE / Math.max(width, height)
  const size = ['width', 'height'].map((name) => [name, drawing.getAttribute(name)])
  writeAttributes(drawing, { width: width * scale, height: height * scale })
  const host = placeOffScreen(drawing as SVGSVGElement)
  try {
    const { x, y } = drawing.getBoundingClientRect()
    return await measure((part) => {
      const corner = { x: x + (part.left - left) * scale, y: y + (part.top - top) * scale }
      const size = { width: part.width * scale, height: part.height * scale }
      return placeAt(new GeomRect({ ...corner, ...size }).getVertices())
    })
  } finally {
    host.remove()
    writeAttributes(drawing, Object.fromEntries(size))
  }
}

/** The corners are given in the element's own coordinates. */
export function placeOf(element: Element, corners: readonly PointLike[]): Place {
  const toPixels = Matrix.from((element as SVGGraphicsElement).getScreenCTM()!)
  return placeAt(corners.map((corner) => toPixels.apply(corner)))
}

export function placeAt(corners: readonly PointLike[]): Place {
  const box = new GeomRect(corners[0])
  for (const corner of corners) box.IncludePoint(corner)
  return { corners, box }
}

/** Around all that the elements draw, with their lines; nothing when that has no size. */
export function placeAround(elements: readonly Element[]): Place | undefined {
  return around(elements.flatMap(drawnPlace))
}

export function around(places: readonly Place[]): Place | undefined {
  if (places.length < 2) return places[0]
  const box = places.reduce((all, place) => all.AccumRect(place.box), new GeomRect())
  return placeAt(box.getVertices())
}

/** Of what the element draws, with its lines; none when that has no size. */
export function drawnPlace(element: Element): Place[] {
  const { stroke, strokeWidth } = getComputedStyle(element)
  const line = stroke === 'none' ? 0 : Number.parseFloat(strokeWidth) / 2
  const box = new GeomRect((element as SVGGraphicsElement).getBBox())
  return box.IsRectEmpty() ? [] : [placeOf(element, box.InflateRect(line, line).getVertices())]
}

export const shifted = ({ corners, box }: Place, dx: number, dy: number): Place => ({
  corners: corners.map(({ x, y }) => ({ x: x + dx, y: y + dy })),
  box: box.clone().OffsetRect(dx, dy),
})

/** So much longer at both ends of the lines of a text. */
export function lengthened({ corners }: Place, by: number): Place {
  const [start, , , end] = corners
  const part = by / Math.hypot(end.x - start.x, end.y - start.y)
  const [across, down] = [part * (end.x - start.x), part * (end.y - start.y)]
  return placeAt(
    corners.map(({ x, y }, i) => (i < 2 ? { x: x - across, y: y - down } : { x: x + across, y: y + down })),
  )
}

export const isWithin = ({ box }: Place, area: Place): boolean =>
  area.box.IsRectInside(box.clone().InflateRect(-TOLERANCE, -TOLERANCE))

export function overlap(one: Place, other: Place): boolean {
  return gap(one, other) <= 0 && meets(one.corners, other.corners)
}

export const distance = (one: Place, other: Place): number => lengthOf(wayBetween(one, other))

/** Where something lies, and the nearest point of the other. */
export type Way = readonly [PointLike, PointLike]

export const lengthOf = ([from, to]: Way): number => Math.hypot(to.x - from.x, to.y - from.y)

/** The shortest way from the one to the other; without length where they overlap. */
export function wayBetween(one: Place, other: Place): Way {
  if (overlap(one, other)) return [one.corners[0]!, one.corners[0]!]
  let [best, least]: [Way | undefined, number] = [undefined, Number.POSITIVE_INFINITY]
  for (const [{ corners: points }, { corners }] of [
    [one, other],
    [other, one],
  ])
    for (const point of points)
      for (let i = 0; i < corners.length; i++) {
        const on = nearestOn(point, corners[i]!, corners.at(i - 1)!)
        const length = (point.x - on.x) ** 2 + (point.y - on.y) ** 2
        if (length < least) [best, least] = [[point, on], length]
      }
  return best!
}

export const shortest = (ways: readonly Way[]): Way =>
  ways.reduce((best, way) => (lengthOf(way) < lengthOf(best) ? way : best))

/** What lies along a way, so wide. */
export function alongWay([from, to]: Way, width: number): Place {
  const part = width / 2 / (lengthOf([from, to]) || 1)
  const [x, y] = [part * (from.y - to.y), part * (to.x - from.x)]
  return placeAt([
    { x: from.x + x, y: from.y + y },
    { x: to.x + x, y: to.y + y },
    { x: to.x - x, y: to.y - y },
    { x: from.x - x, y: from.y - y },
  ])
}

/** Between the boxes around them; the places themselves are no nearer to each other. */
export function gap({ box: a }: Place, { box: b }: Place): number {
  return Math.max(a.left - b.right, b.left - a.right, a.bottom - b.top, b.bottom - a.top)
}

function nearestOn({ x, y }: PointLike, from: PointLike, to: PointLike): PointLike {
  const [across, down] = [to.x - from.x, to.y - from.y]
  const along = ((x - from.x) * across + (y - from.y) * down) / (across ** 2 + down ** 2 || 1)
  const part = Math.min(Math.max(along, 0), 1)
  return { x: from.x + part * across, y: from.y + part * down }
}
