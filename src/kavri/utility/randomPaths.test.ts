import { expect, test } from 'vitest'
import { segmentsOf } from './GeomPath'
import { GeomPoint } from './GeomPoint'
import { GeomPolyArc } from './GeomPolyArc'
import { Matrix } from './Matrix'
import type { PathItem } from './pathData'

let seed = 7
function random(range: number): number {
  seed = (seed * 48271) % 2147483647
  return (seed / 2147483647) * range
}
const whole = (range: number) => Math.floor(random(range))

/** Half of the paths have their vertices on a coarse grid, so that segments overlap, touch and vanish. */
function randomPath(isClosed: boolean): GeomPolyArc {
  const onGrid = whole(2) === 0
  const place = () => (onGrid ? whole(8) * 50 : random(1000))
  const start = { x: place(), y: place() }
  const items: PathItem[] = [{ type: 'M', ...start }]
  let from = start
  for (let i = whole(6); i >= 0; i--) {
    const to = { x: place(), y: place() }
    const r = (Math.hypot(to.x - from.x, to.y - from.y) / 2) * (1 + random(3))
    const [largeArcFlag, sweepFlag] = [whole(4) === 0, whole(2) === 0]
    if (whole(2)) items.push({ type: 'L', ...to })
    else items.push({ type: 'A', r1: r, r2: r, angle: 0, largeArcFlag, sweepFlag, ...to })
    from = to
  }
  if (isClosed) items.push({ type: 'L', ...start })
  return new GeomPolyArc(segmentsOf(items), isClosed)
}

function largestGap({ arrSegments }: GeomPolyArc): number {
  const gaps = arrSegments.slice(1).map((next, i) => arrSegments[i].ptStop.distance(next.ptStart))
  return Math.max(0, ...gaps)
}

test('random paths keep together, whatever is done to them', () => {
  for (let i = 0; i < 3000; i++) {
    const path = randomPath(i % 3 === 0)
    const text = path.getSvgPathData()
    const length = path.getLength()
    const at = random(length)

    const parts = path.stretch(0, at).getLength() + path.stretch(at, length).getLength()
    expect(Math.abs(parts - length), `${text} cut at ${at}`).toBeLessThan(1e-5)

    const place = path.getPointAtLength(at)
    expect(Math.abs(path.getOffsetsToPoint(place)?.normal ?? 0), `${text} at ${at}`).toBeLessThan(1e-5)

    const moved = path.clone()
    moved.offsetNormal(at / 5 - 50)
    expect(largestGap(moved), `${text} moved by ${at / 5 - 50}`).toBeLessThan(1e-6)
    expect(moved.getSvgPathData()).not.toMatch(/NaN|Infinity/)

    const turn = Matrix.rotation(random(360), place)
    const turned = new GeomPolyArc(
      path.arrSegments.map((segment) => segment.cloneTransformed(turn)),
      path.isClosed,
    )
    expect(Math.abs(turned.getLength() - length), text).toBeLessThan(1e-4)
    const point = new GeomPoint(random(400), random(400))
    expect(turned.isPointInShape(turn.apply(point)), `${text} around ${point}`).toBe(
      path.isPointInShape(point),
    )
  }
})
