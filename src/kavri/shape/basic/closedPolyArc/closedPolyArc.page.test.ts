/*
 * Draws, edits, turns and copies closed loops of lines and arcs and compares their path data. The
 * data is kept unturned in `d` with the rotation in the transform, so some tests read `d` and
 * others the path as the user sees it. A closed loop names its start twice, as first and last
 * vertex, and many tests check that both ends stay together. The last tests cover loops made from
 * circles and ellipses, stored quadratic curves, and loops whose data ends in different ways.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { agentOf } from '../../agents'
import { BezierQuadratic } from '../bezierQuadratic'
import '../bezierQuadratic'
import { ClosedPolyArc } from '.'
import '.'
import { createCircle, createEllipse } from '../closed/create'
import {
  createClosedPolyArc,
  createClosedPolyArcFromCircleShape,
  createClosedPolyArcFromEllipseShape,
} from './create'
import '../closed/circle'
import '../closed/ellipse'
import { at, drag, handleOf, show } from '../../paths.testing'

beforeEach(() => openTestDrawing())

const pt = (x: number, y: number) => new GeomPoint(x, y)
const start = pt(0, 0)
/**
 * Vertices count from 0, and vertex 4 is the start again. The sides are 100 long, the centre is
 * 50,50.
 */
const square = 'M0,0 L100,0 L100,100 L0,100 L0,0 Z'
/**
 * The path data replaces what the creation wrote, and the rotation is set last. It turns the path
 * about the origin and leaves `d` as given.
 */
const shape = (pathData: string, rotation = 0) => {
  const element = createClosedPolyArc(start, null, 'core')
  element.setAttribute('d', pathData)
  const agent = show<ClosedPolyArc>(element)
  agent.setTransformRotationValue(rotation)
  return agent
}
const dataOf = (agent: ClosedPolyArc) => agent.node.getAttribute('d')
/** Where the user sees the corners. */
const corners = (agent: ClosedPolyArc) => agent.getSvgPathData().replace(/-0(?=[, ])/g, '0')

describe('drawing', () => {
  test('a double click closes the loop', () => {
    const agent = show<ClosedPolyArc>(createClosedPolyArc(start, null, 'core'))
    agent.drawOnMouseMove(start, at(100, 10))
    // The result 0 means that drawing goes on. This press fixes the vertex too, as 100,10 is still
    // in the final path after the next move.
    expect(agent.drawOnMouseDown(at(100, 10, { button: 2 }))).toBe(0)
    agent.drawOnMouseMove(start, at(50, 90))
    agent.drawOnMouseDown(at(50, 90))
    // A second press on the same spot ends the drawing with 1 and adds no vertex.
    expect(agent.drawOnMouseDown(at(50, 90))).toBe(1)
    expect(dataOf(agent)).toBe('M0,0 L100,10 L50,90 L0,0 Z')
    expect(agent.node.hasAttribute('fill')).toBe(false)
  })

  test('ended on its start, it gets no second vertex there', () => {
    // The two last vertices lie at 1,1, close to the start. The loop then closes at exactly 0,0
    // and both of them are gone.
    const agent = shape('M0,0 L100,10 L50,90 L1,1 L1,1')
    expect(agent.drawOnMouseDown(at(1, 1))).toBe(1)
    expect(dataOf(agent)).toBe('M0,0 L100,10 L50,90 L0,0 Z')
  })
})

describe('handles', () => {
  test('the closing vertex has one for both ends', () => {
    const agent = shape(square)
    // The slice cuts off the nine characters that the ids begin with. Each of the four sides has
    // an `amp` handle, while vertices 0 and 4 share the one named `7-flpd`.
    expect(agent.getDragHandleDefs().map(({ idHandle }) => idHandle?.slice(9))).toEqual([
      '1-amp',
      '1',
      '2-amp',
      '2',
      '3-amp',
      '3',
      '4-amp',
      '7-flpd',
      '-rot',
    ])
    // The first and the last vertex move together, or the loop would open.
    drag(agent, '7-flpd', -30, -20)
    expect(dataOf(agent)).toBe('M-30,-20 L100,0 L100,100 L0,100 L-30,-20 Z')
    // From -30,-20 this leads to -2,-40, but x snaps to 0, where the neighbour 0,100 lies.
    drag(agent, '7-flpd', 28, -20)
    expect(dataOf(agent)).toBe('M0,-40 L100,0 L100,100 L0,100 L0,-40 Z')
  })

  test.each([0, 90, 180, 30])('a vertex of a shape turned by %d° follows the pointer', (rotation) => {
    const agent = shape(square, rotation)
    // Handle points are in the user's coordinates, as the pointer's moves are. The distances
    // therefore hold for a turned shape just as for one that isn't.
    const handle = handleOf(agent, '2').ptUser!.clone()
    drag(agent, '2', 13, 29)
    expect(handleOf(agent, '2').ptUser!.distance(pt(handle.x + 13, handle.y + 29))).toBeLessThan(1e-9)
    const middle = handleOf(agent, '1-amp').ptUser!.clone()
    const out = middle.clone()
    // A negative distance leads away from the centre, so the side is pulled outward by 40 at any
    // rotation, and its line turns into an arc.
    out.offsetToward(agent.getCenter(), -40)
    drag(agent, '1-amp', out.x - middle.x, out.y - middle.y)
    expect(dataOf(agent)).toMatch(/^M0,0 A/)
  })

  // 87.5 degrees is near enough to 90 to snap, unless the option suppresses it.
  test.each([
    [{}, 90],
    [{ suppressHandleSnap: true }, 87.5],
  ])('rotation snaps to the axes: %o', (options, expected) => {
    const agent = shape(square)
    const handle = handleOf(agent, '-rot').ptUser!
    const target = handle.clone()
    // The pointer goes where the handle would be after a turn by 87.5 degrees about the centre,
    // which has to stay in place.
    target.rotateDeg(87.5, pt(50, 50))
    drag(agent, '-rot', target.x - handle.x, target.y - handle.y, options)
    expect(agent.getRotation()).toBeCloseTo(expected, 9)
    expect(agent.getCenter().distance(pt(50, 50))).toBeLessThan(1e-9)
  })
})

// Vertices 0 and 4 are the same point, so removing either one has the same effect: the loop starts
// and closes at 100,0.
test.each([0, 4])('without its start, vertex %d, the loop closes at the next one', (vertex) => {
  const agent = shape(square)
  agent.mergeSegment(vertex)
  expect(dataOf(agent)).toBe('M100,0 L100,100 L0,100 L100,0 Z')
  // Three corners are left now, and a loop doesn't go below that, so the second merge changes
  // nothing.
  agent.mergeSegment(1)
  expect(dataOf(agent)).toBe('M100,0 L100,100 L0,100 L100,0 Z')
})

test('shows its corners as the user sees them', () => {
  const agent = shape(square, 90)
  expect(corners(agent)).toBe('M0,0 L0,100 L-100,100 L-100,0 L0,0 Z')
  // The move is in the user's directions: each corner shifts by 10,5 although the shape is turned
  // by 90 degrees.
  agent.offset(10, 5)
  expect(corners(agent)).toBe('M10,5 L10,105 L-90,105 L-90,5 L10,5 Z')
})

test.each([0, 90, 30])('flipped in place as the user sees it, turned by %d°', (rotation) => {
  const agent = shape('M0,0 L100,0 L0,60 L0,0 Z', rotation)
  const center = agent.getCenter()
  const side = (path: string) => path.match(/-?[\d.]+,-?[\d.]+/g)!.map((text) => text.split(',').map(Number))
  const before = side(agent.getSvgPathData())
  agent.flip('horizontal')
  const after = side(agent.getSvgPathData())
  expect(agent.getCenter().distance(center)).toBeLessThan(1e-9)
  expect(agent.getRotation()).toBe(rotation)
  // Measured from the first corner, each x distance changes its sign and each y distance stays.
  // The rotation is kept, so for a turned shape the mirroring has to be in the path data, unlike a
  // rectangle's, which reverses its turn.
  for (const [i, [x, y]] of before.entries()) {
    expect(after[i][0] - after[0][0]).toBeCloseTo(before[0][0] - x, 3)
    expect(after[i][1] - after[0][1]).toBeCloseTo(y - before[0][1], 3)
  }
})

test('copies keep turns apart from the layout', () => {
  const agent = shape(square)
  const copy = (matrix: Matrix) => agentOf(agent.cloneTransformed(matrix), ClosedPolyArc)
  // The turn goes to the transform and the layout stays as it was, while the translation below
  // goes into the coordinates and leaves no transform.
  const turned = copy(Matrix.rotation(30))
  expect(turned.getRotation()).toBeCloseTo(30, 9)
  expect(
    turned
      .getGeomPolyArc()
      .getSvgPathData()
      .replace(/-0(?=[, ]|$)/g, '0'),
  ).toBe('M0,0 L100,0 L100,100 L0,100 L0,0')
  const moved = copy(Matrix.translation(5, 5))
  expect([moved.getRotation(), dataOf(moved)]).toEqual([0, 'M5,5 L105,5 L105,105 L5,105 L5,5 Z'])
  expect(moved.node.hasAttribute('transform')).toBe(false)
})

test('goes on from its start, and stays closed when smoothed', () => {
  const agent = shape(square)
  // The loop is 400 long, so length 450 runs past the end and lies 50 along the first side.
  expect(agent.getAlignmentAtLength(450)).toMatchObject({ ptAlign: pt(50, 0), rotateDeg: 0 })
  agent.smoothPath()
  expect(dataOf(agent)).toMatch(/Z$/)
  expect(agent.getPointStart()!.distance(agent.getGeomPolyArc().getPointStop()!)).toBeLessThan(1e-9)
})

test('circles and ellipses as loops', () => {
  const circle = agentOf(
    createClosedPolyArcFromCircleShape(createCircle(pt(10, 10), 10), 'axis'),
    ClosedPolyArc,
  )
  // Four quarter arcs that begin at the leftmost point: centre 10,10 and radius 5 give 5,10.
  expect(dataOf(circle)).toBe('M5,10 A5 5 0 0 1 10,5 A5 5 0 0 1 15,10 A5 5 0 0 1 10,15 A5 5 0 0 1 5,10 Z')
  const ellipse = createClosedPolyArcFromEllipseShape(createEllipse(pt(0, 0), 40, 20), 'axis')
  expect(agentOf(ellipse, ClosedPolyArc).getBoundingBox()!.Width()).toBeCloseTo(40, 6)
})

test('quadratic curves of stored drawings can be moved', () => {
  const element = createClosedPolyArc(start)
  // The replaced agent name makes `agentOf` treat the path as a quadratic curve.
  element.setAttribute('kvr-agent', 'bezierQuadratic')
  element.setAttribute('d', 'M0,0 Q10,10 20,0 Z')
  const curve = agentOf(element, BezierQuadratic)
  expect([curve.getPointStart(), curve.getPointStop()]).toEqual([pt(0, 0), pt(20, 0)])
  // The control point moves along, from 10,10 to 15,5. Setting the start afterwards changes the
  // first point alone.
  curve.offset(5, -5)
  curve.setPointStart(pt(1, 1))
  expect(element.getAttribute('d')).toBe('M1,1 Q15,5 25,-5 Z')
})

// The same loop written in three ways: with a line back to the start and a `Z`, with the line
// alone, and with `Z` alone. Vertex 5 is the start again, even where the data doesn't spell it
// out.
describe.each(['L-400,0 Z', 'L-400,0', 'Z'])('a loop that ends with "%s"', (end) => {
  // Whichever way the loop ended, the result has both the closing line and `Z`. Vertices 0 and 5
  // give the same path, which now starts at -200,0; removing an inner vertex keeps the start.
  test.each([
    [0, 'M-200,0 L-200,200 L-300,300 L-400,200 L-200,0 Z'],
    [3, 'M-400,0 L-200,0 L-200,200 L-400,200 L-400,0 Z'],
    [4, 'M-400,0 L-200,0 L-200,200 L-300,300 L-400,0 Z'],
    [5, 'M-200,0 L-200,200 L-300,300 L-400,200 L-200,0 Z'],
  ])('is merged at vertex %i', (vertex, expected) => {
    const agent = shape(`M-400,0 L-200,0 L-200,200 L-300,300 L-400,200 ${end}`)
    agent.mergeSegment(vertex)
    expect(agent.node.getAttribute('d')).toBe(expected)
  })
})
