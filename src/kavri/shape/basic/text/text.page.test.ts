/*
 * Checks in a page how a text is placed, turned, moved, wrapped, sized and given a direction.
 * Before each test a text of size 10 is put into a rectangle whose placement is stubbed, and a
 * test sets `place` before the change that lays the lines out. Results are read from the
 * attributes of the line elements or measured by the page. Values of y in the lines are negative
 * because the group is flipped by scale(1, -1).
 */
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { Measurement } from '../../../utility/Measurement'
import { getComputedTextLength } from '../../../utility/UtilityText'
import { agentOf } from '../../agents'
import '../../allShapes'
import { createWrapper } from '../../symbol/cluster/create'
import { createRectangle } from '../closed/create'
import { Text } from '.'
import { createTextShape } from './create'
import { placeLines } from './placeLines'
import { constrainTextSize, isMinimumTextSize, scaleTextSize } from './sizes'

const SIZE = 10
let text: Text
let place: Partial<GeomAlignRect>

/** A text in a rectangle 100 by 40, aligned as the test says. */
beforeEach(() => {
  openTestDrawing()
  place = {}
  const shape = createWrapper(createRectangle({ x: 0, y: 0 }, 100, 40))
  kavri.diagramManager.shapeAddOrdered(shape)
  const child = createTextShape(new GeomPoint(10, 20), 'text')
  shape.append(child)
  const rAlign = new GeomRect({ x: 0, y: 0, width: 100, height: 40 })
  // Reads `place` at each call, so a test can assign a new one after this setup has run.
  Object.assign(agentOf(shape), { getTextPlacementRect: () => new GeomAlignRect({ rAlign, ...place }) })
  text = agentOf(child, Text)
  // Without a refresh the text still stands at (10, 20), where it was created, which the first
  // test relies on.
  text.setTextSizeNoRefresh(SIZE)
})
// The unit of measure outlives a test, so one that sets meters would change the rounding in the
// next.
afterEach(() => Measurement.setCurrentUom('feetAndInches'))

const lines = () => Array.from(text.node.querySelectorAll('text'))
const read = (name: string) => lines().map((line) => Number(line.getAttribute(name)))

test('a new text stands at its point and is upright', () => {
  expect([read('x'), read('y'), text.node.getAttribute('transform')]).toEqual([[10], [-20], 'scale(1, -1)'])
})

test('each line has its place, and elements are kept', () => {
  place = { alignVert: 'bottom', alignHorz: 'left' }
  text.setTextContent('a\r\n\rc ')
  const [first] = lines()
  expect(lines().map((line) => line.textContent)).toEqual(['a', '\u00A0', 'c'])
  expect(lines().map((line) => line.getAttribute('fill'))).toEqual([null, 'none', null])
  // Three lines of 10 leave 10 of the height of 40. Aligned to the bottom, the first baseline is
  // at 40 - 10 - 8.3 = 21.7, and each further line is 10 lower.
  expect(read('y').map((y) => Math.round(10 * y) / 10)).toEqual([-21.7, -11.7, -1.7])
  text.setTextContent('b')
  expect([lines().length, lines()[0] === first]).toEqual([1, true])
})

// The angle is brought into one full turn and negated for the flipped group: -90 becomes 270 and
// is written as -270, while 360 counts as no turn.
test.each([
  [0, 'scale(1, -1)'],
  [360, 'scale(1, -1)'],
  [90, 'scale(1, -1),rotate(-90)'],
  [-90, 'scale(1, -1),rotate(-270)'],
])('turned by %d about the centre of its place', (rotateDeg, transform) => {
  place = { rotateDeg }
  text.setTextContent('ab\ncd')
  expect(text.node.getAttribute('transform')).toBe(transform)
  // Its letters stand a little above the middle of a line.
  expect(text.getCenter().distance(new GeomPoint(50, 20))).toBeLessThan(SIZE / 20)
})

test('the box is around what the page draws', () => {
  place = { rotateDeg: 30, alignHorz: 'right' }
  text.setTextSizeNoRefresh(20)
  text.setTextContent('Long\nshort')
  const drawn = text.node.getBoundingClientRect()
  const { left, right, top, bottom } = text.getBoundingBox()!
  const canvas = kavri.diagramManager.svgroot.getBoundingClientRect()
  const [a, b] = [new GeomPoint(left, top), new GeomPoint(right, bottom)].map((point) =>
    kavri.diagramManager.userPtToDevicePt(point),
  )
  // A precision of -0.5 allows about 1.6 pixels, half of 10 to the power 0.5, as glyph edges don't
  // fall exactly on the computed box.
  expect(a.x).toBeCloseTo(drawn.left - canvas.left, -0.5)
  expect(a.y).toBeCloseTo(drawn.top - canvas.top, -0.5)
  expect(b.x).toBeCloseTo(drawn.right - canvas.left, -0.5)
  expect(b.y).toBeCloseTo(drawn.bottom - canvas.top, -0.5)
})

describe('background', () => {
  const background = () => text.node.querySelector('rect')

  test('lies behind the lines and is as large as they are', () => {
    text.setBackgroundColor('#FFFFFF')
    text.setTextContent('a\nlong')
    expect(text.node.children[1]).toBe(background())
    expect(Number(background()!.getAttribute('width'))).toBeCloseTo(getComputedTextLength('long', text.node))
    text.setTextContent('')
    // An empty text keeps its rect at width 0, and with it the colour, though it has no bounding
    // box.
    expect([background()!.getAttribute('width'), text.getBoundingBox()]).toEqual(['0', undefined])
    text.setBackgroundColor('transparent')
    expect([background(), text.getBackgroundColor()]).toEqual([null, 'transparent'])
  })
})

describe('moved', () => {
  test('along its own axes when it is turned', () => {
    place = { rotateDeg: 90 }
    text.setTextContent('a')
    const before = [...read('x'), ...read('y')]
    text.offset(1, 0)
    expect(read('x')[0]).toBeCloseTo(before[0], 10)
    // Turned by 90 degrees, a line's own y runs along the x of the drawing, so a move by 1 to the
    // right adds 1 to y and leaves x alone.
    expect(read('y')[0]).toBeCloseTo(before[1] + 1, 10)
  })

  test('by its matrix when it has one', () => {
    place = { matrix: Matrix.scaling(2) }
    text.setTextContent('a')
    text.offset(0.00000001, 3)
    // The move goes into the last two numbers of the matrix, unscaled. The tiny step checks that a
    // number in exponent form is written whole.
    expect(text.node.getAttribute('transform')).toBe('matrix(2,0,0,-2,1e-8,3)')
  })

  test('its position record puts it back', () => {
    text.setTextContent('a')
    const start = text.getPosition()
    text.offset(5, -7)
    text.setPosition(start)
    // The point in the record is the centre of the text, so it can be compared directly.
    expect(text.getCenter().distance(start.point)).toBeLessThan(1e-9)
  })
})

describe('wrapped', () => {
  test('within its place', () => {
    text.setTextContent('several words that are longer than the line')
    expect(lines()).toHaveLength(1)
    text.setAutoWrap(true)
    expect(lines().length).toBeGreaterThan(1)
  })

  test('and sized to it: only then does the rule count', () => {
    text.setTextContent('M')
    text.setAutoTextSizeRule('full')
    expect(text.node.getAttribute('transform')).toBe('scale(1, -1)')
    text.setAutoWrap(true)
    // One line of 10 fits four times into the height of 40, and the width of 100 doesn't limit a
    // single letter.
    expect(text.getTransformMatrix().a).toBeCloseTo(4, 10)
  })
})

describe('sizes', () => {
  test('are held to the limits', () => {
    // What isn't a number counts as 0 and so ends at the lower limit.
    expect([0, 10000, 'x'].map(constrainTextSize)).toEqual([0.1, 6000, 0.1])
  })

  test.each([
    ['feetAndInches', 0.1],
    ['feetAndEighthInches', 0.125],
    ['feetAndTenths', 0.12],
    ['meters', 0.8 / 2.54],
  ] as const)('the smallest in %s is %d inches', (uom, smallest) => {
    Measurement.setCurrentUom(uom)
    // The limit is converted in the current unit at every call, so its length differs by unit;
    // probing just below and just above pins the boundary.
    expect([smallest - 1e-9, smallest + 1e-9].map(isMinimumTextSize)).toEqual([true, false])
  })

  test('a step always changes the size', () => {
    // In whole inches 1.2 rounds back to 1, so a full step is added and gives 2; 10 becomes 12
    // directly; 1.66 rounds back to 2, so a step is taken off and gives 1.
    expect([scaleTextSize(1, 1.2), scaleTextSize(10, 1.2), scaleTextSize(2, 0.83)]).toEqual([2, 12, 1])
    Measurement.setCurrentUom('meters')
    expect(scaleTextSize(1 / 2.54, 1.2)).toBeCloseTo(2 / 2.54, 10)
  })

  test('of all texts change together', () => {
    text.setTextContent('a')
    text.adjustTextSize(1.2)
    expect(text.getTextSize()).toBe(12)
  })
})

test('from right to left, the same edge has the other name', () => {
  const rAlign = new GeomRect({ x: 0, y: 0, width: 100, height: 40 })
  const anchorOf = (isRightToLeft: boolean) =>
    placeLines(new GeomAlignRect({ rAlign, alignHorz: 'left' }), 1, 1, isRightToLeft).anchor
  // In right-to-left text the start is the right edge, so a block aligned left has to be anchored
  // by its end.
  expect([anchorOf(false), anchorOf(true)]).toEqual(['start', 'end'])
})

test('a text from a right-to-left page looks the same elsewhere', () => {
  place = { alignHorz: 'left' }
  document.documentElement.dir = 'rtl'
  text.setTextContent('49 ft')
  const [line] = lines()
  const edges = () => [
    line!.getBBox().x,
    line!.getStartPositionOfChar(0).x,
    line!.getStartPositionOfChar(3).x,
  ]
  const before = edges()
  // The page's direction changes after the text was laid out and nothing is refreshed, so the line
  // must carry its direction itself.
  document.documentElement.dir = ''
  expect(edges()).toEqual(before)
  expect(before[0]).toBeCloseTo(0, 1)
  // Character 3 is the 'f', which has to stay to the right of the '4'.
  expect(before[1]).toBeLessThan(before[2]!)
})

test('an Arabic text keeps its order in a left-to-right page', () => {
  place = { alignHorz: 'left' }
  text.setTextContent('مركبة A')
  const [line] = lines()
  expect(line!.getBBox().x).toBeCloseTo(0, 0)
  // Character 6 is the Latin letter, written last and therefore leftmost.
  expect(line!.getStartPositionOfChar(6).x).toBeLessThan(line!.getStartPositionOfChar(0).x)
})

test('a program that goes by the direction alone reads lengths and names as they are written', () => {
  place = { alignHorz: 'center' }
  document.documentElement.dir = 'rtl'
  text.setTextContent('12 ft 6 in\nشارع 26')
  document.documentElement.dir = ''
  // Each line takes its direction from its own letters: the first is left-to-right although the
  // page was right-to-left when it was set.
  expect(lines().map((line) => line.getAttribute('direction'))).toEqual(['ltr', 'rtl'])
})

test('a label becomes a text box where it stands', () => {
  text.setTextContent('label')
  text.setBackgroundColor('#FFFFFF')
  const shape = text.cloneAsTextWrap()!
  kavri.diagramManager.shapeAddOrdered(shape)
  const agent = agentOf<{ getTextContent(): string; getCenter(): GeomPoint }>(shape)
  expect([agent.getTextContent(), shape.getAttribute('fill')]).toEqual(['label', '#FFFFFF'])
  // The box takes over the whole place of the label, 100 by 40, not the smaller extent of its
  // letters.
  expect(String(agentOf(shape.querySelector('rect')!).getBoundingBox())).toBe(
    '{left:0,top:40,right:100,bottom:0}',
  )
})
