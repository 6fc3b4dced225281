/*
 * Checks the shape of the curb line, its smoothness where it meets the borders, and the fill built
 * on it. Corners come from small nets, and computeRenderPath must run first, because it stores the
 * curve that the other helpers read. Smoothness is measured as the angle between curve and border
 * at both setbacks.
 */
import { expect, test } from 'vitest'
import { readPolyArc } from '../../utility/GeomPath'
import { GeomPoint } from '../../utility/GeomPoint'
import { readPath } from '../../utility/pathData'
import type { StreetNet } from '../engine/net'
import { netOf } from '../engine/net.testing'
import { pointOnPath } from '../engine/paths'
import { cornerOf, isBeyondApex } from './corner'
import { cornerAt, type Wishes } from './corners.testing'
import { computeRenderPath } from './curve'
import { getFillPathData } from './fill'

const MAIN = 'M-9000,0L9000,0'

/** A street that leaves the main street's centre line at the angle. */
function branch(degrees: number): string {
  const end = new GeomPoint(9000, 0)
  end.rotateDeg(degrees, new GeomPoint(0, 0))
  return `M0,0L${end}`
}

function curveAt(net: StreetNet, x: number, y: number, wishes?: Wishes): string {
  const corner = cornerAt(net, x, y, wishes)
  computeRenderPath(net, corner)
  return corner.curve
}

// For 60 and 60.5 the normals cross at 204,204.5, and the radius is the distance to the start,
// 60.5. With 72 the centre would be 12 nearer to one end, above the tolerance of 4, so the curve
// bends through the apex.
test.each<[string, number, [number, number], string]>([
  ['even setbacks give an arc', 90, [60, 60], 'M204,144 A60 60 0 0 0 144,204'],
  ['nearly even ones too', 90, [60, 60.5], 'M204,144 A60.5 60.5 0 0 0 144,204.5'],
  ['uneven ones a curve', 90, [60, 72], 'M204,144 Q144,144 144,216'],
])('%s', (_, degrees, setbacks, expected) => {
  expect(curveAt(netOf(MAIN, branch(degrees)), 144, 144, { setbacks })).toBe(expected)
})

/** Degrees by which the curb line turns off a border where it leaves it. */
function kinks(net: StreetNet, x: number, y: number, setbacks?: [number, number]): number[] {
  const curbReturn = cornerAt(net, x, y, { setbacks })
  computeRenderPath(net, curbReturn)
  const [start, stop] = directions(curbReturn.curve)
  return cornerOf(net, curbReturn)!.sides.map(({ path, record }, i) => {
    // The curve runs toward the apex on the first border and away from it on the second, so the
    // tiny step along each border must do the same.
    const step = isBeyondApex(record) === (i === 0) ? -0.01 : 0.01
    const [from, to] = [record.setbackOffset, record.setbackOffset + step].map((at) => pointOnPath(path, at))
    const turn = Math.abs(from.AngleFromHorizontal(to) - (i === 0 ? start : stop)) * (180 / Math.PI)
    // Angles wrap around: 359 degrees apart is a turn of 1.
    return Math.min(turn, 360 - turn)
  })
}

function directions(curve: string): [number, number] {
  const [from, to] = readPath(curve)
  // A quadratic curve leaves toward its control point and arrives from it.
  if (from.type === 'M' && to.type === 'Q') {
    const control = new GeomPoint(to.x1, to.y1)
    return [new GeomPoint(from.x, from.y).AngleFromHorizontal(control), control.AngleFromHorizontal(to)]
  }
  const [arc] = readPolyArc(curve).arrSegments
  // Alignment comes in degrees; radians match the angles of the other branch.
  const directionAt = (length: number) => (arc.getAlignmentAtLength(length).rotateDeg * Math.PI) / 180
  return [directionAt(0), directionAt(arc.getLength())]
}

const ARCH = 'M-500,0A500 500 0 0 1 500,0'
const UPRIGHT = 'M0,-3000L0,3000'
const RING = 'M-400,0A400 400 0 0 1 400,0A400 400 0 0 1 -400,0Z'

// The sharper the angle, the farther out the borders cross: ahead at 144 for 90 degrees, near 5499
// for 3. Aiming at the street's ends finds the outermost corner either way.
test.each<[string, string[], number, number, [number, number]?]>([
  ...[0.5, 3, 30, 60, 90, 135, 170, 179.5].flatMap((degrees): [string, string[], number, number][] => [
    [`${degrees} degrees, ahead`, [MAIN, branch(degrees)], 9000, 144],
    [`${degrees} degrees, behind`, [MAIN, branch(degrees)], -9000, 144],
  ]),
  ['a curved border', [ARCH, UPRIGHT], 144, -300],
  ['a curved border, far along it', [ARCH, UPRIGHT], 144, -300, [200, 200]],
  ['a curved border, outside', [ARCH, UPRIGHT], 144, -700, [60, 120]],
  ['a roundabout', [RING, 'M0,0L3000,0'], 544, 144],
  ['a vertex at the apex', ['M-900,0L144,0L1500,700', UPRIGHT], 144, 200],
  ['a very short street', [MAIN, 'M0,100L0,180'], 144, 144],
])('the curb line leaves both borders smoothly: %s', (_, streets, x, y, setbacks) => {
  // The margin admits arcs whose centre isn't quite equally far from both ends.
  expect(Math.max(...kinks(netOf(...streets), x, y, setbacks))).toBeLessThan(3)
})

test('the fill covers the corner and reaches into both streets', () => {
  const net = netOf(MAIN, branch(90))
  const corner = cornerAt(net, 144, 144)
  computeRenderPath(net, corner)
  // The first curve's controls are the setback moved 24 inward, 120,204, and the middle 144,174
  // moved 30, 114,174. Both curves meet at 132,132, behind the apex.
  expect(getFillPathData(net, corner)).toBe(
    'M204,144 A60 60 0 0 0 144,204 C120,204 114,174 132,132 C174,114 204,120 204,144 Z',
  )
  // Without stripes cornerOf finds no side, so the fill is empty although the corner still holds
  // its curve.
  net.streets[1].stripes = []
  expect(getFillPathData(net, corner)).toBe('')
})
