/*
 * Checks behaviour that shapes share, on real elements in a test drawing: finishing a drag,
 * placement, visibility, style, deletion, order, alignment, menu and flips. A helper adds a
 * wrapped rectangle and returns its agent; tests then call the agent and compare what it answers
 * or what changed. The drawing is reopened before each test, which the fixed ids in the deletion
 * test rely on.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import { DrawStatus, type FlipType, flipType, kvrMeta } from '../../tenum'
import { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { agentOf, registerShape } from '../agents'
import '../allShapes'
import { createCircle, createRectangle } from '../basic/closed/create'
import { _ShapeBase } from '../ShapeBase'
import { createWrapper } from '../symbol/cluster/create'
import type { MenuItem, ShapeAgent, ShapeCommand } from '../types'

beforeEach(() => openTestDrawing())

function add(x = 0, y = 0, width = 30, height = 20): ShapeAgent {
  const shape = createWrapper(createRectangle({ x, y }, width, height))
  kavri.transactor.shapeAddOrdered(shape)
  return agentOf(shape)
}

test('a release too near to the press gives the drawing up', () => {
  const rect = agentOf(createRectangle({ x: 0, y: 0 }, 0, 0))
  const press = new GeomPoint(0, 0)
  // The limit lies above 0.9 and no higher than 1 user unit; a release at exactly 1 still counts.
  const release = (x: number) => rect.drawOnMouseUp(press, { kavriUserPt: new GeomPoint(x, 0) })
  expect([release(0.9), release(1)]).toEqual([DrawStatus.CANCEL, DrawStatus.COMPLETE])
})

// The larger y is called top here. The second shape spans x 95 to 125, so it moves 25 to the left,
// and up from y -5 to 0; its size of 30 by 20 stays.
test.each([
  [{ x: -10, y: 0 }, '{left:0,top:20,right:30,bottom:0}'],
  [{ x: 95, y: -5 }, '{left:70,top:20,right:100,bottom:0}'],
  [{ x: 20, y: 95 }, '{left:20,top:100,right:50,bottom:80}'],
])('a shape at %o is pulled inside', ({ x, y }, expected) => {
  const shape = add(x, y)
  shape.ensureInsideRectangle(new GeomRect({ x: 0, y: 0, width: 100, height: 100 }))
  expect(String(shape.getBoundingBox())).toBe(expected)
})

// The second rectangle surrounds the view, so a check that only looked for its corners in view
// would miss it.
test.each([
  ['inside', 10, -20, 30, 20, true],
  ['all around', -5000, -5000, 10000, 10000, true],
  ['far away', 5000, 0, 30, 20, false],
])('visible: a shape %s', (_, x, y, width, height, expected) => {
  const shape = add(x, y, width, height)
  shape.rotate(10)
  expect(shape.isVisible()).toBe(expected)
})

test('style: a target keeps what it has', () => {
  const rect = createRectangle({ x: 0, y: 0 }, 1, 1)
  const target = createRectangle({ x: 0, y: 0 }, 1, 1)
  rect.setAttribute('fill', 'red')
  rect.setAttribute('stroke', 'blue')
  target.setAttribute('fill', 'green')
  agentOf(rect).moveStyleTo(target)
  const style = [rect, target].map((shape) => [shape.getAttribute('fill'), shape.getAttribute('stroke')])
  expect(style).toEqual([
    ['red', null],
    ['green', 'blue'],
  ])
})

// The shape added second supplies idNextShape, and the repeated call must add nothing to the list.
test('a deletion is prepared once', () => {
  const shape = add()
  add()
  const commands: ShapeCommand[] = []
  shape.deletionCommandsPrepare(commands)
  shape.deletionCommandsPrepare(commands)
  expect(commands).toEqual([
    expect.objectContaining({ idShape: 'kvr-s-1', idNextShape: 'kvr-s-2', layerName: 'base' }),
  ])
})

test.each([
  ['structures', 'sendToBack', -4],
  ['base', 'sendToBack', -40],
  ['base', 'bringToFront', 0],
])('in the layer %s, %s gives the order group %s', (layer, activity, group) => {
  const shape = add()
  // Starts from a group that no row expects, so a call that changed nothing would fail.
  shape.setOrderGroup(7)
  shape.onShapeWillArrange(kavri.diagramManager.getLayer(layer)!, activity)
  expect(shape.getOrderGroup()).toBe(group)
})

/**
 * Offers 35 degrees where x is above 0 and nothing elsewhere, which gives the alignment test both
 * outcomes.
 */
class Wall extends _ShapeBase {
  override getAlignToRotation(pt: GeomPoint) {
    return pt.x > 0 ? { rotation: 35 } : undefined
  }
}
registerShape('testWall', Wall)

test('a symbol turns to what a layer offers at the point, and level elsewhere', () => {
  const wall = document.createElementNS('http://www.w3.org/2000/svg', 'g')
  wall.setAttribute('kvr-agent', 'testWall')
  kavri.transactor.shapeAddOrdered(wall)
  const symbol = add()
  // Aligns before it reads the rotation, as array items are evaluated in order. With the metadata
  // set, the first call turns by 35 - 0 and reports true, the next by 35 - 35 = 0 and reports
  // false; at x = -5 the fallback of 0 turns the symbol back by 35.
  const turned = () => [symbol.alignAtPoint(new GeomPoint(5, 0)), symbol.getRotation()]
  expect(turned()).toEqual([false, 0])
  symbol.setMetadata(kvrMeta.symbolAlign, 'wall')
  expect(turned()).toEqual([true, 35])
  expect(turned()).toEqual([false, 35])
  expect([symbol.alignAtPoint(new GeomPoint(-5, 0)), symbol.getRotation()]).toEqual([true, 0])
})

/** The ids of the entries; a dash for a separator. */
const idsOf = (items: MenuItem[]) => items.map((item) => ('id' in item ? item.id : '-')).join(' ')

test('the menu offers what the shape can do', () => {
  const shape = add()
  const start = 'cut copy paste - bringToFront sendToBack'
  expect(idsOf(shape.buildContextMenu(new GeomPoint(0, 0)))).toBe(
    `${start} - flipVertical flipHorizontal showOutline`,
  )
  const circle = createWrapper(createCircle({ x: 0, y: 0 }, 1000))
  kavri.transactor.shapeAddOrdered(circle)
  agentOf(circle).setMetadata(kvrMeta.resizeHandleType, 'all')
  expect(idsOf(agentOf(circle).buildContextMenu(new GeomPoint(0, 0)))).toBe(
    `${start} convertToStreet showSizingHandles showOutline`,
  )
})

// A turn nearer to 90 or 270 than to 0 or 180 swaps the kind, as 46 and 300 do; exactly halfway,
// at 45 and 225, the kind is kept.
test.each<[number, FlipType, string]>([
  [45, flipType.vertical, 'vertical'],
  [46, flipType.vertical, 'horizontal'],
  [225, flipType.horizontal, 'horizontal'],
  [300, flipType.horizontal, 'vertical'],
])('turned by %s degrees, a flip that looks %s is a %s one in its own frame', (rotation, kind, expected) => {
  const shape = add()
  shape.rotate(rotation)
  // The wrapper is turned but its core is asked, so the answer has to take in the turn made
  // through the wrapper.
  const core = agentOf<ShapeAgent & { adjustFlipTypeForRotation(kind: FlipType): FlipType }>(
    shape.getComponent('core')!,
  )
  expect(core.adjustFlipTypeForRotation(kind)).toBe(expected)
})
