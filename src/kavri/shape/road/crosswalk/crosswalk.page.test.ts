/*
 * Tests crosswalks in a drawing by way of the transactor: their default size, how they fit a
 * street, dragging, attributes, undo and storage. Each test starts with a fresh drawing, and
 * addCrosswalk records the id that crosswalk, set and drag then work on. The agent is looked up
 * anew at each call, because undo and loading put other elements in its place.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing, storedText } from '../../../diagram/drawing.testing'
import { kavri } from '../../../kavri'
import { agentName, type CrosswalkStripeType, TransactionType } from '../../../tenum'
import { createSvgElement } from '../../../utility/UtilitySvg'
import type { AttributeName } from '../../attributes'
import '../../allShapes'
import { agentOf } from '../../agents'
import { createPolyLine } from '../../basic/polyArc/create'
import type { DragHandleDef } from '../../DragHandleDef'
import type { Street } from '../street'
import { createStreetShapeWithAxis } from '../street/create'
import type { Crosswalk } from '.'
import { createCrosswalkShape } from './create'

let id: string
/** Undo replaces the element. */
const crosswalk = () => agentOf<Crosswalk>(kavri.diagramManager.findById(id)!)

function add(shape: SVGElement): string {
  kavri.transactor.run(TransactionType.shapeAdd, () => {
    kavri.diagramManager.shapeAddOrdered(shape)
    return [new kavri.command.ShapeAdd({ idShape: shape.id })]
  })
  return shape.id
}
/** Two lanes of 144 in along the x axis. */
const addStreet = () =>
  add(createStreetShapeWithAxis(createPolyLine([-900, 900].map((x) => ({ x, y: 0 })))!, 'paved'))
/**
 * The crosswalk is 100 in long, upright at x = 0 and centered on y. It has to be added before set
 * or drag is called, as both rely on the id stored here.
 */
const addCrosswalk = (y: number) => {
  id = add(createCrosswalkShape({ x: 0, y: y - 50 }, { x: 0, y: y + 50 }))
}
const ends = () => crosswalk().getCenterLine().getSvgPathData()
const set = (attributeName: AttributeName, value: unknown) => {
  kavri.diagramManager.shapesSelect([id])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName, value: value as never })
}
function drag(find: (handle: DragHandleDef) => boolean, dx: number, dy: number): void {
  const agent = crosswalk()
  // The clone must be taken before the handle moves, since the transaction gets it as the state
  // before the drag.
  const copies = new Map([[id, agent.cloneShape()]])
  const handle = agent.getDragHandleDefs().find(find)!
  agent.dragHandle(agent.getPosition(), handle, dx, dy, { bFinal: true })
  kavri.transactor.shapesTransform(copies, new Map(), TransactionType.shapeHandleDrag)
}

beforeEach(() => openTestDrawing())

test('a new one is 6 ft wide, with stripes of 8 in', () => {
  addCrosswalk(0)
  expect([crosswalk().getWidth(), crosswalk().getOutsideStripeWidth()]).toEqual([72, 8])
  const paths = Array.from(crosswalk().node.querySelectorAll('[kvr-role=crosswalkStripes] > *'), (part) =>
    ['d', 'x', 'y', 'width', 'height'].flatMap((name) => part.getAttribute(name) ?? []).join(' '),
  )
  // Outer edges at 36 and -36 make the width of 72, and each border runs 8 inward, to 28. The
  // rectangle between them reaches to the middle of the borders, 36 - 4 = 32, hence its height of
  // 64.
  expect(paths).toEqual([
    '-46 -32 92 64',
    'M-50,36 L-50,28 L50,28 L50,36',
    'M-50,-28 L-50,-36 L50,-36 L50,-28',
  ])
})

test('it fits itself to the street that it lies on, until it is told not to', () => {
  const idStreet = addStreet()
  addCrosswalk(30)
  // Drawn from -20 to 80, it now spans both lanes of 144 about the axis. With four lanes, each
  // half is 2 * 144 = 288.
  expect(ends()).toBe('M0,-144 L0,144')
  kavri.diagramManager.shapesSelect([idStreet])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 4 })
  expect(ends()).toBe('M0,-288 L0,288')
  kavri.transactor.transactionUndo()
  expect(ends()).toBe('M0,-144 L0,144')
  // The text false switches snapping off, so the drag below holds: the stop moves from 144 to 144
  // - 60 = 84.
  set('SnapToStreet', 'false')
  // Handles of the middle line have no component key; index 2 is its stop.
  drag((handle) => handle.index === 2 && !handle.componentKey, 0, -60)
  expect(ends()).toBe('M0,-144 L0,84')
  set('SnapToStreet', 1)
  expect(ends()).toBe('M0,-144 L0,144')
})

test('a street can be edited beside a damaged one', () => {
  const idStreet = addStreet()
  // A bare group without the middle line inside stands for the damaged crosswalk; changing the
  // street must still work with it in the drawing.
  add(createSvgElement('g', null, agentName.crosswalk))
  kavri.diagramManager.shapesSelect([idStreet])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 4 })
  expect(agentOf<Street>(kavri.diagramManager.findById(idStreet)!).getLaneCount()).toBe(4)
})

test('a stripe that was made longer by hand stays so, also after an undo', () => {
  addStreet()
  addCrosswalk(0)
  // The crosswalk runs along y, so 40 down lengthens the right end of the top stripe from 144 to
  // 184 and leaves the other three.
  drag((handle) => handle.componentKey === 'tr', 0, 40)
  const longer = { topLeft: 144, topRight: 184, bottomLeft: 144, bottomRight: 144 }
  set('StripeColor', '#FF0000')
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionRedo()
  expect(crosswalk().getBand().reach).toEqual(longer)
  drag((handle) => handle.componentKey === 'w', -20, 0)
  // The handle starts 32 from the center, on the middle of the border; 20 farther makes 52, and 2
  // * 52 + 8 = 112. Changing the width also brings the longer stripe back to 144.
  expect([crosswalk().getWidth(), crosswalk().getBand().reach.topRight]).toEqual([112, 144])
  kavri.transactor.transactionUndo()
  expect(crosswalk().getBand().reach).toEqual(longer)
})

// Values out of range are limited or ignored: a width of 10 becomes 16, room for two borders of 8,
// while text that is no number leaves 72. The text no counts as on, unlike false in the test
// above.
test.each<[string, unknown, string, unknown]>([
  ['Width', 10, 'Width', 16],
  ['Width', 'wide', 'Width', 72],
  ['OutsideStripeWidth', 300, 'Width', 480],
  ['InsideStripeWidth', -5, 'InsideStripeWidth', 0],
  ['StripeType', 'zebra', 'InsideStripeWidth', 18],
  ['StripeType', 'unheard of', 'StripeType', 'horizontal'],
  ['Transparency', 25, 'Transparency', 25],
  ['Transparency', 101, 'Transparency', 0],
  ['SnapToStreet', '', 'SnapToStreet', false],
  ['SnapToStreet', 'no', 'SnapToStreet', true],
])('%s set to %s: %s is %s', (attribute, value, read, expected) => {
  addCrosswalk(0)
  set(attribute as AttributeName, value)
  const agent = crosswalk() as unknown as Record<string, () => unknown>
  expect(agent[`get${read}`]!()).toBe(expected)
})

test('another type has its usual bars, and what lies under them stays as transparent', () => {
  addCrosswalk(0)
  set('StripeType', 'zebra')
  set('InsideGapWidth', 40)
  set('Transparency', 50)
  set('StripeType', 'ladder' satisfies CrosswalkStripeType)
  // The gap of 40 set for the zebra is lost, as the new type brings its own 12 and 18; only the
  // transparency carries over.
  expect([crosswalk().getInsideStripeWidth(), crosswalk().getInsideGapWidth()]).toEqual([12, 18])
  expect(crosswalk().getTransparency()).toBe(50)
})

test('the stored dashes are still cut along the borders', () => {
  addStreet()
  addCrosswalk(0)
  set('StripeType', 'dashed')
  const text = storedText()
  const masks = Array.from(text.matchAll(/url\(#(crosswalk[^)]*)\)/g), ([, name]) => name)
  // The stored text must refer to exactly two clip paths, and each must be defined in that same
  // text, or the reference would point to nothing after loading.
  expect(masks.map((name) => text.includes(`<clipPath id="${name}"`))).toEqual([true, true])
})

test.each([
  ['straight', [-900, -450, 900, 450]],
  ['bent', [-900, -450, 20, 10, 900, 900]],
])(
  'a slanted one keeps its transparency in a rectangle, also from a file that has a path there: %s',
  (_, at) => {
    // The flat list holds x and y in turn: each even place makes a point with its neighbor, and
    // odd places give an empty array that flatMap drops.
    const points = at.flatMap((x, i) => (i % 2 ? [] : { x, y: at[i + 1] }))
    add(createStreetShapeWithAxis(createPolyLine(points)!, 'paved'))
    addCrosswalk(0)
    set('Transparency', 25)
    // These are functions because loading replaces the elements; a stored reference would still
    // show the old ones.
    const stripes = () => crosswalk().node.querySelector('[kvr-role=crosswalkStripes]')!
    const under = () => stripes().firstElementChild as SVGGraphicsElement
    expect(under().localName).toBe('rect')
    const text = storedText()

    const path = createSvgElement('path')
    // An opacity of 0.75 is the transparency of 25 set above, so the value has to be read back
    // from the path.
    path.setAttribute('fill-opacity', '0.75')
    for (const mask of stripes().querySelectorAll('clipPath')) mask.remove()
    under().replaceWith(path)
    kavri.diagramManager.diagramLoad(storedText())
    expect(crosswalk().getTransparency()).toBe(25)
    // The loaded crosswalk must be drawn again with its rectangle and clip paths, so that it is
    // stored exactly as before the swap.
    expect(storedText()).toBe(text)
  },
)
