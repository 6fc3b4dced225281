/*
 * Draws, resizes, mirrors and copies closed shapes in a page and checks the attributes they end up
 * with. Shapes come from the create functions, and `agentOf` gives the object that works on the
 * element, so element and agent show the same state. A new test drawing is opened before each
 * test, but the shapes in the `test.each` tables are built earlier, while the tests are being
 * collected. The two text box tests also go through drawing, the text edit topic and undo, where
 * the callback that ends typing is held back and called by hand.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { flipType, Topic } from '../../../tenum'
import { subscribe } from '../../../topic'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { agentOf } from '../../agents'
import '../../allShapes'
import { drawWith } from '../../samples.testing'
import { Circle } from './circle'
import { createCircle, createEllipse, createRectangle, createSquare } from './create'
import { Ellipse } from './ellipse'
import { Rect } from './rect'

beforeEach(() => openTestDrawing())

const at = (x: number, y: number) => new GeomPoint(x, y)
/**
 * Shared by many tests as a corner, a centre and a pivot. `rotateDeg` changes a point in place, so
 * points that are to be turned are made anew with `at`.
 */
const origin = at(0, 0)

/** The element with its numbers rounded. */
function text(element: Element): string {
  // Drops the leading `<` and everything from the closing tag on, which leaves the tag name and
  // its attributes.
  const tag = element.outerHTML.replace(/^<|><.*/g, '')
  // Whole numbers don't match. The exponent belongs to the match, so that 6.1e-15 becomes 0 as a
  // whole; 19.9999999999 becomes 20.
  return tag.replace(/-?\d+\.\d+(e-\d+)?/g, (number) => String(Math.round(Number(number) * 1e6) / 1e6 || 0))
}

// The square takes the larger distance, 30, and grows left from its start to x -30. For the circle
// the drag is a diameter: length 50 about the centre 15,20, hence the box from -10,-5. The ellipse
// has its centre halfway, at -20,5, with radii 20 and 5.
test.each([
  [
    'a rectangle',
    createRectangle(origin, 0, 0),
    at(10, 50),
    at(0, 20),
    { x: 0, y: 20, width: 10, height: 30 },
  ],
  ['a square', createSquare(origin, 0), at(0, 0), at(-30, 10), { x: -30, y: 0, width: 30, height: 30 }],
  ['a circle', createCircle(origin, 0), at(0, 0), at(30, 40), { x: -10, y: -5, width: 50, height: 50 }],
  ['an ellipse', createEllipse(origin, 0, 0), at(0, 0), at(-40, 10), { x: -40, y: 0, width: 40, height: 10 }],
])('%s spans the drag', (_, shape, from, to, box) => {
  agentOf(shape).newShapeDrawTo(from, to)
  expect(agentOf(shape).getUntransformedBoundingBox()).toEqual(box)
})

test('a square and a circle stay on the canvas while they are drawn', () => {
  for (const shape of [createSquare(origin, 5), createCircle(origin, 5)]) {
    const before = shape.outerHTML
    // The square's side would be the larger distance, 40000, which takes it to x 230000. Such a
    // step is undone as a whole, so even the markup is the same as before.
    agentOf(shape).newShapeDrawTo(at(190000, 190000), at(190100, 150000))
    expect(shape.outerHTML).toBe(before)
  }
})

test('the corner radius is at most half of the shorter side', () => {
  const rect = agentOf(createRectangle(origin, 60, 80), Rect)
  rect.setCornerRadius(50)
  expect(rect.getCornerRadius()).toBe(30)
  // Width 40 cuts the radius to 20. Widening again doesn't bring back 30, because the attributes
  // hold just the reduced value.
  rect.setWidth(40)
  rect.setWidth(60)
  expect(rect.getCornerRadius()).toBe(20)
  // `NaN >= 0` is false, so the radius falls to 0 and no NaN gets into the attributes.
  rect.setCornerRadius(Number.NaN)
  expect(rect.getCornerRadius()).toBe(0)
})

test('a drag that passes through a small size leaves the corners as they were', () => {
  const rect = agentOf(createRectangle(origin, 60, 80), Rect)
  rect.setCornerRadius(30)
  // Both drags below count from this one position, as the moves of a single drag do. The first
  // makes the width 10 and the radius 5. The second gives 70, and the radius is 30 again because
  // it is taken from the start and not from the step before.
  const start = rect.getPosition()
  const right = rect.getDragHandleDefs().find(({ idHandle }) => idHandle?.endsWith('mr'))!
  rect.dragHandle(start, right, -50, 0, {})
  expect(rect.getCornerRadius()).toBe(5)
  rect.dragHandle(start, right, 10, 0, {})
  expect(rect.getCornerRadius()).toBe(30)
})

test('lengths of old files have a unit', () => {
  const rect = createRectangle(origin, 1, 1)
  // The unit is ignored on reading and gone after writing: 12.5px moved by 1 is 13.5.
  rect.setAttribute('x', '12.5px')
  agentOf(rect).offset(1, 0)
  expect(rect.getAttribute('x')).toBe('13.5')
})

// Nine decimals must survive both the reading of the box and a round trip through the position;
// any rounding on the way would make a shape creep.
test('far from the origin a shape keeps its place to the last digit', () => {
  const rect = createRectangle({ x: 180000.123456789, y: -180000.987654321 }, 0.333333333, 1)
  expect(agentOf(rect).getBoundingBox()!.left).toBe(180000.123456789)
  agentOf(rect).setPosition(agentOf(rect).getPosition()!)
  expect(rect.getAttribute('y')).toBe('-180000.987654321')
})

test('a mirrored rectangle is where its mirror image is', () => {
  const rect = createRectangle(at(10, 0), 20, 10)
  const agent = agentOf(rect, Rect)
  agent.setRotation(30)
  // The centre 20,5 goes to -20,5 and the turn of 30 becomes -30, which reads as 330.
  agent.flipHorizontal(0)
  expect(agent.getRotation()).toBe(330)
  expect(agent.getCenter().toString()).toBe('-20,5')
  // Flipped across its own centre, it stays in place and just the turn changes sign again.
  agent.flip(flipType.vertical)
  expect(agent.getRotation()).toBe(30)
  expect(agent.getCenter().toString()).toBe('-20,5')
})

const twiceAsWide = Matrix.scaling(2, 1)

// The order of the attributes tells how a copy was made. The rectangle is cloned and gets its role
// afterwards, so `x` comes first. The square is replaced by a new rectangle that is created with
// the role, so `kvr-role` comes first. At 20 by 10 its sides differ too much for a square.
test.each([
  [
    'a rectangle',
    createRectangle(origin, 10, 20),
    0,
    'rect x="0" y="0" rx="0" ry="0" width="20" height="20"',
  ],
  [
    'a turned rectangle',
    createRectangle(origin, 10, 20),
    30,
    'path kvr-role="core" kvr-agent="closedPolyArc"',
  ],
  [
    'a square',
    createSquare(origin, 10),
    0,
    'rect kvr-role="core" x="0" y="0" rx="0" ry="0" width="20" height="10"',
  ],
  ['a circle', createCircle(origin, 10), 0, 'ellipse kvr-role="core" cx="0" cy="0" rx="10" ry="5"'],
])('stretched, %s becomes what it looks like', (_, shape, rotation, expected) => {
  if (rotation) agentOf(shape).rotate(rotation)
  const copy = agentOf(shape).cloneTransformed(twiceAsWide)!
  expect(text(copy)).toContain(expected)
})

test('a stretched and turned rectangle keeps its corners as a path', () => {
  const rect = createRectangle(origin, 10, 20)
  agentOf(rect).rotate(30, origin)
  // In the order of `getCorners`: top-left, bottom-left, bottom-right, top-right, where top is the
  // larger y.
  const corners = [at(0, 20), at(0, 0), at(10, 0), at(10, 20)]
  for (const corner of corners) corner.rotateDeg(30, origin)
  const path = agentOf(rect).cloneTransformed(twiceAsWide)!
  // Without its `M` the data splits into five vertices: the four corners and the first one again,
  // which closes the path.
  const vertices = path.getAttribute('d')!.slice(1).split('L')
  expect(vertices).toHaveLength(5)
  const shown = vertices.slice(0, 4).map((vertex) => {
    const [x, y] = vertex.split(',').map(Number)
    // The path holds its corners turned back, so its own transform has to be applied before they
    // can be compared with places in the drawing.
    return Matrix.parse(path.getAttribute('transform')).apply({ x, y }).toString()
  })
  expect(shown).toEqual(corners.map(({ x, y }) => at(2 * x, y).toString()))
})

// Just a sheared copy makes the longer axis its width. Here the width has to stay 10 beside a
// height of 40, with no turn of 90 degrees.
test('a copied ellipse keeps its own axes', () => {
  const copy = agentOf(createEllipse(at(3, 4), 10, 40)).cloneTransformed(Matrix.identity)!
  const agent = agentOf(copy, Ellipse)
  expect([agent.getWidth(), agent.getHeight(), agent.getRotation()]).toEqual([10, 40, 0])
  expect(agent.getCenter().toString()).toBe('3,4')
})

test('a circle must be large enough to become a street', () => {
  // `createCircle` takes a diameter and `setRadius` a radius. The limit itself, radius 288, is
  // large enough.
  const circle = agentOf(createCircle(origin, 2 * 287), Circle)
  expect(circle.canConvertToStreet()).toBe(false)
  circle.setRadius(288)
  expect(circle.canConvertToStreet()).toBe(true)
})

test('a text box that stays empty leaves neither a shape nor an undo step, and others alone', () => {
  let complete = () => {}
  // Stands in for the text editor: it keeps the callback, so that the test decides when typing
  // ends.
  subscribe(Topic.cmdTextEdit, (onComplete) => {
    complete = onComplete as () => void
  })
  const { id } = drawWith('textBox')
  expect(kavri.diagramManager.isShapeSelected(id)).toBe(true)
  const next = drawWith('rect')
  // Typing ends without a text after another shape has been drawn, so the cancelling must find the
  // text box by its id and not take the latest shape.
  complete()
  expect([kavri.diagramManager.findById(id), next.isConnected]).toEqual([null, true])
  // This takes back the rectangle. Had the text box left a step of its own, there would be
  // something more to undo.
  kavri.transactor.transactionUndo()
  expect(kavri.transactor.getEnableUndo()).toBe(false)
})

test('the end of typing spares the shape that has got the id of the text box', () => {
  let complete = () => {}
  subscribe(Topic.cmdTextEdit, (onComplete) => {
    complete = onComplete as () => void
  })
  const { id } = drawWith('textBox')
  // The new drawing gives out the same ids again, so the late callback finds a rectangle under the
  // id of the text box. The last line checks that the ids really are equal, without which the test
  // would prove nothing.
  openTestDrawing()
  const other = drawWith('rect')
  complete()
  expect([other.id, other.isConnected]).toEqual([id, true])
})
