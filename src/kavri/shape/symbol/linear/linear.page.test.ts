/*
 * Checks linear symbols in a real page, from the laid parts up to drawing one with the mouse. Each
 * test starts with a fresh editor, adds a sample document around a given axis and reads back
 * roles, path data and boxes as the browser measures them. The expected numbers follow from the
 * samples: an axis of 100 inches, posts of 2 by 4 whose middle is 4 to the left, and extents of 6
 * and 2. A change to those samples therefore changes results throughout.
 */
import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../../../diagram/drawing.testing'
import { EditorState } from '../../../EditorState'
import { click, move, openTestEditor, reported, undoSteps } from '../../../editor/editor.testing'
import { kavri } from '../../../kavri'
import { flipType, kvrAttr, role } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import { GeomPoint } from '../../../utility/GeomPoint'
import { Matrix } from '../../../utility/Matrix'
import { symbolTextToSvgShape } from '../../../utility/UtilitySvg'
import { agentOf, shapesIn } from '../../agents'
import type { AttributeName } from '../../attributes'
import { SymbolLinear } from '.'
import { createLinearSymbolShape } from './create'
import { addLinear, cones, guardrail, linearDocument, rail } from './samples.testing'

beforeEach(() => openTestEditor())

const add = (text: string, pathData?: string) => agentOf(addLinear(text, pathData), SymbolLinear)
/**
 * The cloned line of a shadow wrapper has no role in the samples, hence the name given to parts
 * without one.
 */
const roles = ({ node }: SymbolLinear) =>
  shapesIn(node).map((part) => part.getAttribute('kvr-role') ?? 'rail')
/**
 * Only direct children count, and the first match wins: of two selectable lines that is the wide
 * one.
 */
const part = ({ node }: SymbolLinear, name: string) =>
  node.querySelector<SVGGraphicsElement>(`:scope > [kvr-role="${name}"]`)!
/**
 * Each post is a subpath with one M, so the split yields one piece more than there are posts.
 */
const posts = (symbol: SymbolLinear) => part(symbol, 'repeat').getAttribute('d')!.split('M').length - 1
const set = (attributeName: AttributeName, value: unknown) =>
  kavri.transactor.changeAttributeShapes(
    [...document.querySelectorAll<SVGElement>('[kvr-agent=symbolLinear]')],
    {
      attributeName,
      value: value as never,
    },
  )

/** As the page draws it: left, bottom, width and height. */
function drawn(element: SVGGraphicsElement): number[] {
  const { x, y, width, height } = element.getBBox()
  // The last step turns -0 into 0, which toEqual would tell apart.
  return [x, y, width, height].map((inches) => Math.round(inches * 100) / 100 || 0)
}

test('a symbol of 100 inches with a figure every 10 has 11, also when it is made again', () => {
  // Posts stand at 0, 10 and so on to 100, centred, so they reach from -1 to 101; across the axis
  // they go from 2 to 6.
  const symbol = add(guardrail())
  const made = symbol.node.outerHTML
  expect([posts(symbol), drawn(part(symbol, 'repeat'))]).toEqual([11, [-1, 2, 102, 4]])
  expect(roles(symbol)).toEqual(['core', 'symbolSource', 'selectable', 'selectable', 'rail', 'repeat'])
  const wide = part(symbol, 'selectable')
  // The band is 6 + 2 wide and runs at (6 - 2) / 2 = 2. Its height is 0 because getBBox leaves out
  // the stroke.
  expect([wide.getAttribute('stroke-width'), drawn(wide)]).toEqual(['8', [0, 2, 100, 0]])
  expect([part(symbol, 'repeat').getAttribute('fill'), symbol.core.getAttribute('stroke')]).toEqual([
    '#333333',
    'transparent',
  ])
  // From the rail at -2 up to the top of the posts at 6. The rail's stroke width isn't counted.
  expect(symbol.getUntransformedBoundingBox()).toEqual({ x: -1, y: -2, width: 102, height: 8 })
  symbol.refreshNonCoreElements()
  expect(symbol.node.outerHTML).toBe(made)
})

test.each([
  [[6, -2], 'interior'],
  [[6, 3, -2], 'selectable'],
  [[0, -2], 'selectable'],
])('below edges at %j lies: %s', (offsets, expected) => {
  const symbol = add(linearDocument(offsets.map((offset) => rail(offset, true)).join('')))
  // Index 2 is the first part after the core and the template, where the fill or the hit lines go.
  expect(roles(symbol)[2]).toBe(expected)
  if (expected === 'interior') expect(drawn(part(symbol, expected))).toEqual([0, -2, 100, 8])
})

test('a template that lays nothing leaves the axis as a band', () => {
  const { core } = add(linearDocument('', 'nversion="3" nextentPos="3" nextentNeg="3"'))
  // Equal extents let the axis itself serve as the band, 3 + 3 wide.
  expect([core.getAttribute('stroke'), core.getAttribute('stroke-width')]).toEqual([null, '6'])
})

test('mirrored, the posts, the hit band and the text change sides; twice is as before', () => {
  const symbol = add(guardrail())
  symbol.flip(flipType.vertical)
  expect([drawn(part(symbol, 'repeat')), drawn(part(symbol, 'selectable'))[1]]).toEqual([
    [-1, -6, 102, 4],
    -2,
  ])
  // The left side now reaches only 2 from the axis, and 50 is half the text's size of 100.
  expect(symbol.getTextPlacementRect(100, 10)!.rAlign.Center().y).toBeCloseTo(2 + 50 + 17)
  symbol.flip(flipType.vertical)
  expect(drawn(part(symbol, 'repeat'))).toEqual([-1, 2, 102, 4])
})

test('the width scales what lies across the axis; whole shapes keep their offset', () => {
  const [symbol, row] = [add(guardrail()), add(cones('nrepeatOffset="50" nnormalOffset="10"'))]
  expect(drawn(part(row, 'msw'))).toEqual([-3, 8, 106, 4])
  set('Width', 16)
  expect([drawn(part(symbol, 'repeat')), symbol.getMetadata('extentPos')]).toEqual([[-1, 4, 102, 8], 12])
  // The cones double from 4 to 8 in height, but their middle stays at 10: 8 to 12 becomes 6 to 14.
  expect(drawn(part(row, 'msw'))).toEqual([-3, 6, 106, 8])
})

test('a width for a symbol without one is refused', () => {
  add(linearDocument(rail(2), 'nversion="3"'))
  // The undo steps are compared too: a refused change must not leave an empty one behind.
  const before = [storedText(), undoSteps()]
  set('Width', 16)
  expect([storedText(), undoSteps()]).toEqual(before)
})

test('its end stops at 5,000 feet', () => {
  const symbol = add(guardrail(1000))
  const [start, end] = [symbol.getPosition(), symbol.getDragHandleDefs().at(-1)!]
  // Both steps start from the same record: the first ends at 60000.4, which rounds to the limit,
  // and the second at 60001, which is dropped. Posts every 1000 inches then make 61.
  for (const dx of [59900.4, 59901]) symbol.dragHandle(start, end, dx, 0, { suppressHandleSnap: true })
  expect([symbol.getLength(), posts(symbol)]).toEqual([60000.4, 61])
})

test('on an axis that runs to the left, the text at position 3 is upright above its left end', () => {
  const symbol = add(guardrail(), 'M100,0L0,0')
  symbol.setTextPosition(3)
  const { rAlign, rotateDeg, alignVert } = symbol.getTextPlacementRect(10, 30)!
  // On an axis running to the left, its right side is on top. There the symbol reaches only 2, so
  // the text sits closer than it would above the posts.
  expect([rAlign.Center().toString(), rotateDeg, alignVert]).toEqual(['17,8.7', 0, 'bottom'])
  symbol.setShowLength(true)
  symbol.setPointStart(new GeomPoint(120, 0))
  // The axis is now 120 inches long, which is 10 feet.
  expect(symbol.getTextContent()).toMatch(/^10\b/)
})

test('profiles and segments decide the size page', () => {
  const symbol = add(guardrail(), 'M0,0L90,0')
  expect(symbol.getPropertyUI()).toBe('LinearSymbolArcPropertyUI')
  symbol.onProfileSet('doublearc')
  expect(symbol.path.getGeomSegments().map(({ ptStop }) => ptStop.x)).toEqual([45, 90])
  expect(symbol.getPropertyUI()).toBe('LinearSymbolMultiSegmentPropertyUI')
  symbol.onProfileSet('offsetarc')
  expect([symbol.core.localName, posts(symbol) >= 10]).toEqual(['g', true])
})

test('out of a stretched and mirrored group it looks as it did there', () => {
  const copy = add(guardrail()).cloneAsTopLevelShape(Matrix.scaling(2, -3))!
  kavri.transactor.shapeAddOrdered(copy)
  const symbol = agentOf(copy, SymbolLinear)
  expect([posts(symbol), symbol.getWidth(), drawn(part(symbol, 'repeat'))]).toEqual([
    11,
    24,
    [-2, -18, 204, 12],
  ])
})

test('it takes the axis that it aligns to, and its own one back', () => {
  const symbol = add(guardrail())
  symbol.setAlignmentAxis(new GeomLine({ x: 0, y: 0 }, { x: 0, y: 30 }))
  // An axis of 30 inches has posts at 0, 10, 20 and 30.
  expect(posts(symbol)).toBe(4)
  symbol.setAlignmentAxis(undefined)
  expect(posts(symbol)).toBe(11)
})

test('one of version 2 is reported once, and is moved as the picture that it is', () => {
  const shape = document.adoptNode(symbolTextToSvgShape(linearDocument(rail(2), 'nversion="2"'))!)
  const content = shape.innerHTML
  kavri.transactor.shapeAddOrdered(shape)
  agentOf(shape).offset(5, 0)
  // The marks for damaged parts are taken out before comparing, so that the rest must be untouched
  // by the move.
  const kept = shape.innerHTML.replaceAll(` ${kvrAttr.damaged}="true"`, '')
  expect([reported.length, kept, agentOf(shape).getBoundingBox()!.left]).toEqual([1, content, 5])
  // A damaged symbol can't serve as a template either.
  expect(createLinearSymbolShape({ x: 0, y: 0 }, undefined, shape)).toBeUndefined()
})

test.each([
  ['text', () => guardrail()],
  ['shape', () => symbolTextToSvgShape(guardrail())],
])('it is drawn point by point from its %s, in one undo step', async (_, template) => {
  EditorState.executeCommand('draw_symbol', template())
  await click([200, 300])
  await move([400, 300])
  await click([400, 300])
  await move([400, 200])
  // The right button ends the drawing; the two segments before it must form a single undo step.
  await click([400, 200], { button: 'right' })
  const symbol = agentOf(document.querySelector('#kvr-svgroot [kvr-agent=symbolLinear]')!, SymbolLinear)
  const pixels = symbol.path
    .getGeomSegments()
    .map((line) => line.getLength() * kavri.diagramManager.getPixelsPerUserUnit())
  expect([pixels.map((length) => Math.round(length / 10) * 10), undoSteps(), reported]).toEqual([
    [200, 100],
    1,
    [],
  ])
  // The small addition keeps a length that falls just short of a multiple of 10 through rounding
  // from losing its last post.
  expect(posts(symbol)).toBe(Math.floor(symbol.getLength() / 10 + 1e-6) + 1)
  expect(symbol.getComponent(role.text)).toBeUndefined()
})
