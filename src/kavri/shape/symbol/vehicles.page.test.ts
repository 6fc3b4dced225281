/*
 * Tries real library symbols in a browser page, because several checks measure what is actually
 * drawn. The documents are fetched once, and each test starts with a newly opened drawing. Placing
 * a symbol also selects it, which matters because most edits here go through the transactor and
 * act on the selection. The groups cover turning, edits that must leave the middle in place,
 * stretching, switching between views of a vehicle, and names and tables that must not cover
 * anything. Helpers at the side turn page rectangles into drawing units or test them against the
 * painted paths.
 */
import '../allShapes'
import { beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import type { GeomPoint } from '../../utility/GeomPoint'
import { Matrix } from '../../utility/Matrix'
import { agentOf } from '../agents'
import type { AttributeName } from '../attributes'
import { Articulating } from './articulating'
import { Body } from './group/body'
import type { SymbolLinear } from './linear'
import { placeSymbol } from './samples.testing'

// Symbols of the library as they are delivered.

const documents = new Map<string, string>()
const NAMES = ['Large_Sedan', 'Semi', 'Motorcycle', 'Lying_on_Back', 'Evidence_Marker_1']
/** They have neither parts nor data. */
const SIMPLE = ['Tree_Large', 'Guardrail']
const SEDAN = [...['', '_Side', '_Front', '_Rear', '_Underside'].map((view) => `Large_Sedan${view}`)]
/**
 * Starts with the side and ends with the view from above, so that a walk through the list comes
 * back to the symbol it began with.
 */
const SEMI = ['Semi_Side', 'Semi_Front', 'Semi_Rear', 'Semi_Underside', 'Semi']

beforeAll(async () => {
  // The set drops Large_Sedan and Semi, which are in two lists each, so 15 files are fetched for
  // 17 names.
  for (const name of new Set([...NAMES, ...SIMPLE, ...SEDAN, ...SEMI])) {
    const answer = await fetch(`/editor/kavri/resource/symbols/svg/${name}.svg`)
    documents.set(name, await answer.text())
  }
})
beforeEach(() => openTestDrawing())

const place = (name: string) => placeSymbol(documents.get(name)!, 120, 70)
/**
 * Looked up anew at each call, since changing the aspect can put another node in the place of the
 * selected one.
 */
const selected = () => agentOf(kavri.diagramManager.getSelectedShapes()[0], Articulating)
const DATA = [
  { name: 'Make', value: 'Norland', show: true },
  { name: 'Model', value: 'Estate', show: true },
]

/** Turns a part by its handle, and stretches it where that is unlocked. */
function dragPart(symbol: Articulating, key: number, dx: number, dy: number): void {
  // Handles carry the key of their part as text, hence the String. The part must have a handle, or
  // the test stops here.
  const handle = symbol.getDragHandleDefs().find(({ componentKey }) => componentKey === String(key))!
  symbol.dragHandle(symbol.getPosition(), handle, dx, dy, {})
}

/** As investigators have them: at an angle, mirrored, with a name and a table that was pulled aside. */
function prepare(name: string): Articulating {
  const symbol = place(name)
  // The trailer is swung before flipping and turning, while the drag distances still run along the
  // axes of the unturned truck.
  if (name === 'Semi') dragPart(symbol, 2, 150, 260)
  symbol.flip('vertical')
  symbol.setTextContent('Unit 1')
  kavri.transactor.selectedShapesRotate(33)
  if (SIMPLE.includes(name)) return symbol
  symbol.setData(DATA)
  symbol.setShowVehicleData(true)
  // The first handle is taken to be that of the table, so the table has to be shown before this
  // line.
  const table = symbol.getDragHandleDefs()[0]
  symbol.dragHandle(symbol.getPosition(), table, 300, 90, {})
  return symbol
}

describe('turning in place', () => {
  test.each([...NAMES, ...SIMPLE])('four quarter turns of %s give the text from before', (name) => {
    const symbol = prepare(name)
    // The guardrail is a linear symbol without a Body, so its middle is found halfway along its
    // path.
    const rail = symbol as unknown as SymbolLinear
    const middle = () =>
      name === 'Guardrail'
        ? rail.path.getAlignmentAtLength(rail.getLength() / 2)!.ptAlign
        : agentOf(symbol.core, Body).getMiddle()
    // A path has more digits than sums can keep.
    const text = () =>
      name === 'Guardrail'
        ? storedText().replace(/\d+\.\d{9,}/g, (digits) => Number(digits).toFixed(9))
        : storedText()
    const [before, start] = [text(), middle()]
    for (let turn = 0; turn < 4; turn++) {
      kavri.transactor.selectedShapesRotate(90)
      // Checked after every quarter turn, so a middle that wanders and returns after the fourth is
      // noticed too.
      expect(middle().distance(start)).toBeLessThan(1e-9)
    }
    expect(text()).toBe(before)
  })

  test('several turn about the middle of their boxes, wherever their tables stand', () => {
    const symbols = ['Large_Sedan', 'Semi'].map(prepare)
    // Moves the truck away from the sedan, so that the two turn about a point between them and not
    // each about its own middle.
    symbols[1].offset(900, 300)
    kavri.diagramManager.shapesSelect(symbols.map(({ node }) => node.id))
    const corners = () => symbols.flatMap(({ box }) => box.getCorners())
    const before = corners()
    for (let turn = 0; turn < 4; turn++) kavri.transactor.selectedShapesRotate(90)
    // Four quarter turns bring the corners back only if all four go about the same point. Tables
    // that had a say in that point could shift it between turns.
    for (const [i, corner] of corners().entries()) expect(corner.distance(before[i])).toBeLessThan(1e-6)
  })
})

test.each(NAMES)('no edit but a move moves the middle of %s', (name) => {
  const symbol = prepare(name)
  const { id } = symbol.node
  const change = (attributeName: AttributeName, value: unknown) => () =>
    kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })
  // The edits run in this order on one symbol and add up. Undo and redo come last, when there is
  // an edit to take back.
  const edits = {
    'turn a little': () => kavri.transactor.selectedShapesRotate(-5),
    'turn to an angle': change('Rotation', 71),
    'mirror upright': () => kavri.transactor.selectedShapesFlipVertical(),
    'mirror sideways': () => kavri.transactor.selectedShapesFlipHorizontal(),
    'name it': () => kavri.transactor.selectedShapesUpdateText('The taxi from the airport'),
    'move the name': change('TextPosition', 3),
    'larger texts': () => kavri.transactor.textMakeLarger(),
    'hide the table': change('ShowVehicleData', false),
    'show the table': change('ShowVehicleData', true),
    'thicker lines': change('LineWidth', 3),
    undo: () => kavri.transactor.transactionUndo(),
    redo: () => kavri.transactor.transactionRedo(),
  }
  // The symbol is found by its id each time, because undo and redo may leave the agent from before
  // without a place in the drawing.
  const middle = () => agentOf(kavri.diagramManager.findById(id)!, Articulating).box.getMiddle()
  const start = middle()
  for (const [edit, run] of Object.entries(edits)) {
    run()
    // The name of the edit is compared along with the distance, so that a failure says which edit
    // moved the symbol. The distance must stay below 0.0000005.
    expect([edit, middle().distance(start)]).toEqual([edit, expect.closeTo(0, 6)])
  }
})

/** Where the page draws the element, in inches. */
function seen(element: Element): { width: number; height: number; middle: GeomPoint } {
  const box = element.getBoundingClientRect()
  const toLayer = Matrix.from(kavri.diagramManager.viewport.getScreenCTM()!).inverse()
  // On the page y grows downward and in the layer upward, so the bottom left corner of the box is
  // the lower one here and both differences come out positive.
  const [a, b] = [toLayer.apply({ x: box.left, y: box.bottom }), toLayer.apply({ x: box.right, y: box.top })]
  return { width: b.x - a.x, height: b.y - a.y, middle: a.MidPoint(b) }
}

describe('a stretched trailer', () => {
  /** 876 inches long as it is drawn; the trailer then reaches 150 further back. */
  function stretched(): Articulating {
    const truck = place('Semi')
    // The handles have to be switched to stretching first; otherwise the drag would only turn the
    // trailer.
    kavri.transactor.selectedShapeToggleStretchHandles()
    dragPart(truck, 2, -150, 0)
    return truck
  }

  test('is as long as the Size page says, and as long as it is typed', () => {
    const truck = stretched()
    const length = () => [truck.getWidth(), seen(truck.content.node).width]
    // The computed width must agree to three decimals, while the drawn one may be off by just
    // under half an inch.
    expect(length()).toEqual([expect.closeTo(1026, 3), expect.closeTo(1026, 0)])
    truck.setWidth(840)
    expect(length()).toEqual([expect.closeTo(840, 3), expect.closeTo(840, 0)])
    // Typing a length must change the length alone.
    expect(truck.getHeight()).toBeCloseTo(102, 6)
  })

  test('says so too when an older diagram has kept the box of the short one', () => {
    const truck = stretched()
    const { node } = truck.box
    // Puts the box back to the short truck, from -438 to 438, and removes the note about
    // stretching, as a diagram from before that note would have it.
    node.querySelector('metadata')!.removeAttribute('sunstretched')
    const rect = node.querySelector('rect')!
    rect.setAttribute('x', '-438')
    rect.setAttribute('width', '876')
    const copy = truck.node.cloneNode(true) as SVGElement
    expect(copy.outerHTML).not.toContain('unstretched')
    // Adding the copy has to bring the box up to the drawn length, 876 + 150 = 1026.
    kavri.transactor.shapeAddOrdered(copy)
    const stored = agentOf(copy, Articulating)
    expect(stored.getWidth()).toBeCloseTo(1026, 3)
  })

  test('has its box from before when it is pulled back', () => {
    const truck = place('Semi')
    const rect = () => truck.box.node.innerHTML
    kavri.transactor.selectedShapeToggleStretchHandles()
    const handle = truck.getDragHandleDefs().find(({ componentKey }) => componentKey === '2')!
    const [start, before] = [truck.getPosition(), rect()]
    truck.dragHandle(start, handle, -150, 40, {})
    // Both drags are measured from the same start, so a distance of zero means back to the
    // beginning and not a further step. The box must then match to the last digit.
    truck.dragHandle(start, handle, 0, 0, {})
    expect(rect()).toBe(before)
  })
})

describe('other aspects', () => {
  const show = (name: string) =>
    kavri.transactor.ringNextAllReady(new Map([[selected().getId(), documents.get(name)!]]))

  test('a jackknifed truck comes back as it was, however it was turned, mirrored and stretched', () => {
    const truck = prepare('Semi')
    truck.setStretchLimits('unlocked')
    dragPart(truck, 2, -60, 90)
    // Joined into one text, so that the outlines of the parts and the corners of the box are
    // compared digit by digit.
    const look = () =>
      [
        ...selected().content.getOutlines(selected().box.getTransformMatrix()),
        selected().box.getCorners(),
      ].join(' ')
    const before = look()
    for (const name of SEMI) {
      show(name)
      const { id } = selected().node
      // The drawing is stored and loaded again at each view, so whatever is needed to restore the
      // truck has to be in the stored text. Loading replaces the nodes, so the symbol is selected
      // again by the id taken before.
      kavri.diagramManager.diagramLoad(storedText())
      kavri.diagramManager.shapesSelect([id])
    }
    expect(look()).toBe(before)
  })

  test('an end is as wide as the vehicle; the length comes back', () => {
    const car = place('Large_Sedan')
    car.setRotation(33)
    car.flip('horizontal')
    car.setWidth(240)
    const before = car.box.getCorners().join(' ')
    // The order is side, front, rear, underside and last the view from above. For the ends, the
    // first number is the 75 of the vehicle's width, and 58 is its height wherever the view shows
    // it.
    const sizes = [...SEDAN.slice(1), SEDAN[0]].map((name) => {
      show(name)
      return [selected().getWidth(), selected().getHeight()].map((size) => Math.round(size * 100) / 100)
    })
    expect(sizes).toEqual([
      [240, 58],
      [75, 58],
      [75, 58],
      [240, 75],
      [240, 75],
    ])
    expect(selected().box.getCorners().join(' ')).toBe(before)
  })

  // The width of an end is the width of the vehicle, so 84 shows up as the second number from
  // above. Its height can't be seen from there, so 70 changes nothing. Scaling by 1.1 reaches the
  // hidden length as well: 240 becomes 264, and 75 becomes 82.5.
  test.each([
    ['wider', (end: Articulating) => end.setWidth(84), [240, 84]],
    ['taller', (end: Articulating) => end.setHeight(70), [240, 75]],
    ['larger', (end: Articulating) => end.box.scaleUniform(1.1, 1), [264, 82.5]],
  ])('an end that was made %s changes no more of the vehicle than that', (_, change, [length, width]) => {
    // The length of 240 is set before the front is shown, where it can't be seen, so the test also
    // proves that it is remembered.
    place('Large_Sedan').setWidth(240)
    show('Large_Sedan_Front')
    change(selected())
    show('Large_Sedan')
    expect([selected().getWidth(), selected().getHeight()]).toEqual([
      expect.closeTo(length, 6),
      expect.closeTo(width, 6),
    ])
  })
})

/** Whether any figure of the symbol's drawing is painted below the rectangle. */
function covers(rect: SVGRectElement, symbol: Articulating): boolean {
  const [x, y, width, height] = ['x', 'y', 'width', 'height'].map((name) => Number(rect.getAttribute(name)))
  const [toPage, ground] = [rect.getScreenCTM()!, rect.getBoundingClientRect()]
  // Points in 21 columns and 5 rows, edges included. Number 22 is in column 1 of row 1: a
  // twentieth of the width and a quarter of the height from the corner. They are laid out in the
  // rectangle's own coordinates, so they turn with it.
  const grid = Array.from({ length: 105 }, (_, i) =>
    new DOMPoint(x + (width * (i % 21)) / 20, y + (height * Math.floor(i / 21)) / 4).matrixTransform(toPage),
  )
  return Array.from(symbol.content.node.querySelectorAll<SVGGeometryElement>('path')).some((figure) => {
    // Figures whose page boxes don't meet the rectangle are skipped before the slower test of the
    // points.
    if (!meet(figure.getBoundingClientRect(), ground)) return false
    // isPointInFill expects coordinates of the figure itself, so the page points go back through
    // the inverse of its matrix.
    const toFigure = figure.getScreenCTM()!.inverse()
    return grid.some((point) => figure.isPointInFill(point.matrixTransform(toFigure)))
  })
}
/**
 * Boxes that merely share an edge don't meet: one that ends at 10 and one that begins at 10 give
 * false.
 */
const meet = (a: DOMRect, b: DOMRect) =>
  a.left < b.right && b.left < a.right && a.top < b.bottom && b.top < a.bottom

const nameGround = (symbol: Articulating) => symbol.getTextChild()!.querySelector('rect')!
const table = (symbol: Articulating) =>
  symbol.dataCallout!.node.querySelector<SVGRectElement>('[kvr-role=calloutRect]')!

describe('names and tables', () => {
  // Five symbols at four angles make 20 cases.
  const PARKED = NAMES.flatMap((name) => [0, 33, 90, 200].map((angle) => [name, angle] as const))

  test.each(PARKED)('of %s at %d degrees cover neither it nor each other', (name, angle) => {
    const symbol = place(name)
    if (name === 'Semi') dragPart(symbol, 2, 150, 260)
    symbol.flip('vertical')
    symbol.setRotation(angle)
    // The table starts with one row and gets its second only after the name is there, so the
    // places have to hold when the table grows later.
    symbol.setData(DATA.slice(1))
    symbol.setShowVehicleData(true)
    symbol.setTextContent('Unit 1')
    symbol.setData(DATA)
    for (const position of [0, 1, 2, 3]) {
      symbol.setTextPosition(position)
      expect([position, covers(nameGround(symbol), symbol), covers(table(symbol), symbol)]).toEqual([
        position,
        false,
        false,
      ])
      // Both rectangles are compared by their upright boxes on the page.
      const [label, rows] = [nameGround(symbol), table(symbol)].map((rect) => rect.getBoundingClientRect())
      expect([position, meet(label, rows)]).toEqual([position, false])
    }
  })

  test('the name of a jackknifed truck touches it, wherever the trailer has swung', () => {
    const truck = place('Semi')
    truck.setTextContent('Unit 1')
    for (const [dx, dy] of [
      [0, 0],
      [150, 260],
      [300, -300],
    ]) {
      dragPart(truck, 2, dx, dy)
      for (const position of [0, 1, 2, 3]) {
        truck.setTextPosition(position)
        const text = truck.getTextAgent()!.getCenter()
        const distances = truck.content
          .getOutlines(truck.box.getTransformMatrix())
          .map((corners) => distanceTo(corners, text))
        // Measured from the center of the text to the nearest side of any part, so touching means
        // within one and a half text sizes.
        expect(Math.min(...distances)).toBeLessThan(1.5 * truck.getTextSize()!)
      }
    }
  })

  test('a table is as large as its rows ask for, until the user chooses', () => {
    const car = place('Large_Sedan')
    const rows = ['Make', 'Model', 'Year', 'Owner'].map((name) => ({ name, value: 'A', show: true }))
    const size = (count: number) => {
      car.setData(rows.slice(0, count))
      return car.getVehicleDataTextSize()
    }
    // The calls run from left to right: four rows shrink the text to 10, and going back to two
    // lets it grow to 12 again. Once 22 is chosen, the number of rows no longer matters.
    expect([size(1), size(4), size(2)]).toEqual([12, 10, 12])
    car.setVehicleDataTextSize(22)
    expect([size(1), size(4)]).toEqual([22, 22])
  })
})

/**
 * Distance to the nearest side of the closed outline; a point inside gets its distance to the
 * edge, not zero. Neighboring corners must differ, as a side without length divides zero by zero.
 */
function distanceTo(corners: readonly GeomPoint[], point: GeomPoint): number {
  const sides = corners.map((from, i) => {
    const to = corners[(i + 1) % corners.length]
    const along = to.subtract(from)
    // The share of the side at which the point's perpendicular lands. For a side from (0, 0) to
    // (10, 0) and the point (13, 4) it is 1.3, which is limited to 1, so the distance is taken
    // from (10, 0) and is 5.
    const share = ((point.x - from.x) * along.cx + (point.y - from.y) * along.cy) / from.distanceSquared(to)
    const at = Math.min(1, Math.max(0, share))
    return point.distance({ x: from.x + at * along.cx, y: from.y + at * along.cy })
  })
  return Math.min(...sides)
}
