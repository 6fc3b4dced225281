/*
 * Geometry of a curb line given as path data: moving it, finding its ends and boxing it. The text
 * is parsed on every call and nothing is kept between calls. Quadratic curves get a box of their
 * own here, while other curves are left to the poly arc reader.
 */
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import type { Matrix } from '../../../utility/Matrix'
import { type PathItem, readPath, writePath } from '../../../utility/pathData'

/** The curb line moved and turned; its size stays. */
export function moveCurve(pathData: string, matrix: Matrix): string {
  const place = (x: number, y: number) => matrix.apply(new GeomPoint(x, y))
  return writePath(
    readPath(pathData).map((item): PathItem => {
      if (item.type === 'Z') return item
      const { x, y } = place(item.x, item.y)
      // Arc radii are copied unchanged, so the matrix may turn and shift but not scale.
      if (item.type !== 'Q') return { ...item, x, y }
      const control = place(item.x1, item.y1)
      return { type: 'Q', x1: control.x, y1: control.y, x, y }
    }),
  )
}

export function endsOf(pathData: string): [GeomPoint, GeomPoint] | undefined {
  const points = readPath(pathData).flatMap((item) =>
    item.type === 'Z' ? [] : [new GeomPoint(item.x, item.y)],
  )
  return points.length > 1 ? [points[0], points.at(-1)!] : undefined
}

export function boxOfCurve(pathData: string): GeomRect | undefined {
  const [start, curve] = readPath(pathData)
  if (start?.type === 'M' && !curve) return new GeomRect(start, start)
  if (start?.type !== 'M' || curve?.type !== 'Q') return readPolyArc(pathData).getBoundingBox()
  const [x1, x2] = turn(start.x, curve.x1, curve.x)
  const [y1, y2] = turn(start.y, curve.y1, curve.y)
  return new GeomRect(start, { x: x1, y: y1 }).IncludePoint({ x: x2, y: y2 })
}

/** The farthest that one coordinate of a quadratic curve gets, and its end. */
function turn(start: number, control: number, stop: number): [number, number] {
  // Where the slope is zero. From 0 over control 10 to 0, t is 0.5 and the farthest value 5. A
  // zero divisor gives an infinite t or NaN, which fails the test below and leaves the start.
  const t = (start - control) / (start - 2 * control + stop)
  const isOnCurve = t > 0 && t < 1
  return [isOnCurve ? start + t * (control - start) : start, stop]
}
