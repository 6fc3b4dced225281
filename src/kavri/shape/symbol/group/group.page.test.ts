import '../../allShapes'
import { afterEach, beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing, select, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { Topic } from '../../../tenum'
import { publish } from '../../../topic'
import { readPolyArc } from '../../../utility/GeomPath'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { Measurement } from '../../../utility/Measurement'
import { agentOf, shapesIn } from '../../agents'
import { Axial } from '../../basic/axial'
import { type AxialTool, createAxialShape, createAxialShapeWithAxis } from '../../basic/axial/create'
import { createRectangle } from '../../basic/closed/create'
import { createClosedPolyArcShapeWithAxis } from '../../basic/closedPolyArc/create'
import { asLabelled } from '../../roles'
import { drawWith } from '../../samples.testing'
import { Articulating } from '../articulating'
import { createWrapper } from '../cluster/create'
import { addLinear, linearDocument, rail } from '../linear/samples.testing'
import { CAR, placeSymbol } from '../samples.testing'

beforeEach(() => openTestDrawing())
afterEach(() => Measurement.setCurrentUom('feetAndInches'))

/** Of 40 feet, with its length beside it and a mark every 5 feet. */
function addLine(tool: AxialTool = 'line', stop = { x: 480, y: 0 }): Axial {
  const shape = createAxialShape(tool, { x: 0, y: 0 }, stop)
  kavri.transactor.shapeAddOrdered(shape)
  const line = agentOf(shape, Axial)
  line.setShowLength(true)
  line.setIntervalWidth(60)
  line.setShowInterval(true)
  return line
}
const addRectangle = () => select(createWrapper(createRectangle(new GeomPoint(0, 100), 480, 100)))[0]

function groupAll(): Articulating {
  kavri.diagramManager.shapesSelectAll()
  kavri.transactor.selectedShapesGroup()
  return agentOf(kavri.diagramManager.getSelectedShapes()[0], Articulating)
}
function enlarge(group: Articulating, wide: number, high: number): void {
  group.setWidth(wide * group.getWidth())
  group.setHeight(high * group.getHeight())
}
const inLayer = () => shapesIn(kavri.diagramManager.getActiveLayer()!)
const drawn = (selector: string) => document.querySelector<SVGGraphicsElement>(`#kvr-layer-base ${selector}`)!
const length = () => drawn('[kvr-agent=axial] text').textContent.replace(/\s/g, ' ')

/** From the element's coordinates to those of the drawing, y up. */
const toDrawing = (element: SVGGraphicsElement) =>
  Matrix.from(kavri.diagramManager.viewport.getScreenCTM()!.inverse().multiply(element.getScreenCTM()!))
/** How far apart the marks are seen. */
function markDistances(): number[] {
  const marks = drawn('[kvr-role=intervalMarks]')
  const middles = marks
    .getAttribute('d')!
    .split('M')
    .slice(1)
    .map((mark) => {
      const [from, to] = mark.split('L').map((end) => {
        const [x, y] = end.split(',').map(Number)
        return toDrawing(marks).apply({ x, y })
      })
      return from.MidPoint(to)
    })
  return middles.slice(1).map((middle, i) => Math.round(100 * middle.distance(middles[i])) / 100)
}

describe('the length of a line in a group', () => {
  test('is the one that is seen, at any depth, in any unit and in the file', () => {
    addLine()
    addRectangle()
    const group = groupAll()
    group.setWidth(1.5 * group.getWidth())
    expect([length(), markDistances()]).toEqual(['60 ft', Array(11).fill(60)])
    expect(storedText()).toContain('60 ft')
    addRectangle()
    const outer = groupAll()
    outer.setWidth(2 * outer.getWidth())
    expect([length(), markDistances()]).toEqual(['120 ft', Array(23).fill(60)])
    Measurement.setCurrentUom('meters')
    publish(Topic.uomChange)
    expect(length()).toBe('36.58 m')
  })

  test.each([7, 33, 101, 222])('is the same after a turn by %d degrees', (degrees) => {
    addLine('line', { x: 480.5, y: 0 })
    addRectangle()
    const alone = length()
    groupAll()
    kavri.transactor.selectedShapesRotate(degrees)
    expect([length(), markDistances()]).toEqual([alone, Array(8).fill(60)])
    agentOf(drawn('[kvr-agent=axial]'), Axial).setPointStop({ x: 480, y: 0 })
    expect(markDistances()).toEqual(Array(7).fill(60))
  })

  test('is right beside a line that is damaged', () => {
    addLine()
    const damaged = addLine()
    addRectangle()
    damaged.core.remove()
    const group = groupAll()
    enlarge(group, 2, 1)
    publish(Topic.uomChange)
    expect(length()).toBe('80 ft')
  })

  test('of a bent line is that of the ellipse that it becomes', () => {
    const arc = createAxialShapeWithAxis(readPolyArc('M-1200,0A1200,1200 0 0 0 1200,0'))
    kavri.transactor.shapeAddOrdered(arc)
    agentOf(arc, Axial).setShowLength(true)
    expect(length()).toBe('314 ft 2 in')
    addRectangle()
    const group = groupAll()
    group.setHeight(group.getHeight() / 2)
    // Half the circumference of an ellipse with the axes 100 ft and 50 ft: 242.211 ft.
    expect(length()).toBe('242 ft 3 in')
  })
})

describe('out of an enlarged group', () => {
  test('a line keeps its arrowheads, in the proportions that were seen', () => {
    const line = addLine()
    line.setLineWidth(4)
    line.setTerminatorStyle('arrowSimple')
    line.setTerminatorWidth(20)
    const head = () => drawn('[kvr-role=stopTerminator] path').getBoundingClientRect()
    addRectangle()
    enlarge(groupAll(), 3, 3)
    const { width, height } = head()
    expect([width, height]).toEqual([90, 60].map((size) => expect.closeTo(size, 3)))
    kavri.transactor.selectedShapeUngroup()
    expect([head().width, head().height]).toEqual([width, height].map((size) => expect.closeTo(size, 3)))
    expect([length(), markDistances()[0]]).toEqual(['120 ft', 60])
  })

  test.each([
    [3, 3],
    [1, 3],
    [3, 1],
  ])('%d times as wide and %d times as high, a lane shift stays where it was seen', (wide, high) => {
    const shape = createAxialShape('offsetArc', { x: 0, y: 0 }, { x: 2400, y: 0 })
    kavri.transactor.shapeAddOrdered(shape)
    addRectangle()
    enlarge(groupAll(), wide, high)
    const ends = () => {
      const path = drawn('[kvr-role=drawPath]') as SVGPathElement
      return [path.getPointAtLength(0), path.getPointAtLength(1e6)].map((point) =>
        toDrawing(path).apply(point).toString(),
      )
    }
    const before = ends()
    kavri.transactor.selectedShapeUngroup()
    expect(ends()).toEqual(before)
  })

  test.each([
    [4, 1, 2],
    [1, 4, 8],
    [3, 3, 6],
  ])('%d times as long and %d times as high, a level line is %d thick', (long, high, expected) => {
    const line = addLine()
    line.setLineWidth(2)
    addRectangle()
    enlarge(groupAll(), long, high)
    kavri.transactor.selectedShapeUngroup()
    expect(agentOf(inLayer()[0], Axial).getLineWidth()).toBeCloseTo(expected, 9)
  })

  test.each([
    [2, 1, 2, 4],
    [1, 3, 6, 12],
    [2, 2, 4, 8],
  ])(
    '%d times as long and %d times as high, a linear symbol has lines of %d, %d apart',
    (long, high, ...expected) => {
      addLinear(linearDocument(rail(-2) + rail(2)))
      addRectangle()
      enlarge(groupAll(), long, high)
      kavri.transactor.selectedShapeUngroup()
      const [right, left] = inLayer()[0].querySelectorAll<SVGPathElement>(
        ':scope > path[stroke-width="' + expected[0] + '"]',
      )
      expect(Math.abs(left.getPointAtLength(0).y - right.getPointAtLength(0).y)).toBeCloseTo(expected[1], 6)
    },
  )

  test('a car that stood aslant has right angles again, and the length and width of its axes', () => {
    const car = placeSymbol(CAR)
    car.rotate(30)
    addRectangle()
    const group = groupAll()
    group.setWidth(2 * group.getWidth())
    kavri.transactor.selectedShapeUngroup()
    const freed = agentOf(inLayer()[0], Articulating)
    const [a, b, c, d] = freed.box.getCorners()
    expect(a.distance(c)).toBeCloseTo(b.distance(d), 6)
    // 180 by 70 at 30 degrees: its axes become (2 cos 30, sin 30) and (2 sin 30, cos 30) times as long.
    expect([freed.getWidth(), freed.getHeight()]).toEqual([
      expect.closeTo(180 * Math.hypot(2 * 0.8660254, 0.5), 3),
      expect.closeTo(70 * Math.hypot(2 * 0.5, 0.8660254), 3),
    ])
    expect(freed.getRotation()).toBe(16.1)
    freed.setWidth(200)
    expect(freed.getWidth()).toBeCloseTo(200, 6)
  })
})

describe('the texts of a mirrored group', () => {
  /** Directions in which the letters run and stand, y up. */
  const reads = (selector: string) => {
    const { a, b, c, d } = toDrawing(drawn(selector)).scale(1, -1)
    return [a, b, c, d].map((value) => Math.round(100 * value) / 100 + 0).join(' ')
  }

  const texts = (vehicle: string) => [
    '[kvr-agent=axial] text',
    'rect ~ [kvr-role=text] text',
    'path[kvr-agent=closedPolyArc] ~ [kvr-role=text] text',
    `${vehicle} > [kvr-role=text] text`,
    '[kvr-role=column2] text',
  ]
  const UPRIGHT = Array(5).fill('1 0 0 1')

  test.each([
    { flips: ['horizontal'] },
    { flips: ['vertical'] },
    { flips: ['horizontal', 'vertical'] },
  ] as const)('read as always after $flips, and out of the group', ({ flips }) => {
    addLine()
    asLabelled(addRectangle())?.setTextContent('Debris')
    const [field] = select(createClosedPolyArcShapeWithAxis(readPolyArc('M0,-300L200,-300L0,-200Z')))
    asLabelled(field)?.setTextContent('Field')
    const car = placeSymbol(CAR, 0, 300)
    car.setTextContent('Unit 1')
    car.setData([{ name: 'Make', value: 'Ford', show: true }])
    groupAll()
    for (const kind of flips) kavri.transactor.selectedShapesFlip(kind)
    const vehicle = '[kvr-agent=articulating]'
    expect(texts(`${vehicle} ${vehicle}`).map(reads)).toEqual(UPRIGHT)
    const [name, value] = ['column1', 'column2'].map((column) =>
      drawn(`[kvr-role=${column}] text`).getBoundingClientRect(),
    )
    expect(name.right).toBeLessThan(value.left)
    kavri.transactor.selectedShapeUngroup()
    expect(texts(vehicle).map(reads)).toEqual(UPRIGHT)
  })
})

describe('what is changed of a group reaches what is in it, however it was grouped and turned', () => {
  function addNested(): void {
    const car = placeSymbol(CAR, 100, 300)
    car.setFillColor('#FFFFFF')
    car.setTextContent('V1')
    asLabelled(addRectangle())!.setTextContent('Bench')
    const note = drawWith('textBox')
    asLabelled(note)!.setTextContent('Note')
    groupAll()
    addRectangle()
    groupAll()
    kavri.transactor.selectedShapesRotate(30)
  }
  const ungroupAll = () => {
    for (let i = 0; i < 2; i++) {
      for (const { id } of inLayer()) kavri.transactor.shapeUngroup(id)
    }
    return inLayer()
  }

  test('its colour, but for lines and the ground of texts', () => {
    drawWith('line')
    addNested()
    const before = storedText()
    const [group] = kavri.diagramManager.getSelectedAgents()
    expect(group.getFillColor()).toBe('#FFFFFF')
    kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'FillColor', value: '#3366FF' })
    expect(kavri.diagramManager.getSelectedAgents()[0].getFillColor()).toBe('#3366FF')
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(before)
    kavri.transactor.transactionRedo()
    const colors = ungroupAll().map((shape) => {
      const agent = agentOf(shape)
      return agent.getAgentName() === 'axial' ? agent.getStrokeColor() : agent.getFillColor()
    })
    expect(colors.toSorted()).toEqual(['#000000', '#3366FF', '#3366FF', '#3366FF', 'transparent'])
  })

  test('the size of all texts', () => {
    addNested()
    kavri.diagramManager.setDefaultTextSize(20)
    const heights = () =>
      Array.from(document.querySelectorAll('#kvr-layer-base text'), (text) => {
        const { a, b } = toDrawing(text as SVGGraphicsElement)
        return Math.hypot(a, b) * Number.parseFloat(getComputedStyle(text).fontSize)
      })
    const [before, text] = [heights(), storedText()]
    kavri.transactor.textMakeLarger()
    heights().forEach((height, i) => {
      expect(height / before[i]).toBeCloseTo(1.2, 1)
    })
    kavri.transactor.textMakeSmaller()
    kavri.transactor.textMakeSmaller()
    heights().forEach((height, i) => {
      expect(height / before[i]).toBeCloseTo(0.83, 1)
    })
    for (let i = 0; i < 3; i++) kavri.transactor.transactionUndo()
    expect([before.length, storedText()]).toEqual([3, text])
  })
})
