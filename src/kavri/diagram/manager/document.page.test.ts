import '../../shape/allShapes'
import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { agentOf, shapesIn } from '../../shape/agents'
import { createRectangle } from '../../shape/basic/closed/create'
import { createWrapper } from '../../shape/symbol/cluster/create'
import { diagramDirtyState, Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { GeomPoint } from '../../utility/GeomPoint'
import { Matrix } from '../../utility/Matrix'
import { openTestDrawing } from '../drawing.testing'

beforeEach(() => openTestDrawing())

const rect = (x = 0) => createWrapper(createRectangle({ x, y: 0 }, 100, 50))

function add(id?: string, orderGroup?: number): SVGElement {
  const shape = rect()
  if (id) shape.id = id
  if (orderGroup !== undefined) agentOf(shape).setOrderGroup(orderGroup)
  kavri.diagramManager.shapeAddOrdered(shape)
  return shape
}

const order = () => shapesIn(kavri.diagramManager.getActiveLayer()!).map(({ id }) => id)

test('shape ids go on after the highest one', () => {
  const manager = kavri.diagramManager
  manager.svgroot.setAttribute('kvr-idshapenext', '5')
  expect(manager.getNextShapeId()).toBe('kvr-s-5')
  for (const [taken, next] of [
    ['kvr-s-9', '10'],
    ['kvr-s-3', '10'],
    ['other', '10'],
  ]) {
    manager.ensureIdShapeNext(taken)
    expect(manager.svgroot.getAttribute('kvr-idshapenext')).toBe(next)
  }
})

test('shapes lie by their order groups, later ones above', () => {
  for (const [id, group] of [
    ['street', -10],
    ['structure', -5],
    ['first', 0],
    ['second', 0],
    ['dirt', -30],
    ['another street', -10],
  ] as const)
    add(id, group)
  expect(order()).toEqual(['dirt', 'street', 'another street', 'structure', 'first', 'second'])
  const find = (id: string) => kavri.diagramManager.findById(id)!
  kavri.diagramManager.shapeSendToBack(find('second'))
  expect(order()[0]).toBe('second')
  expect(agentOf(find('second')).getOrderGroup()).toBe(-40)
  kavri.diagramManager.shapeBringToFront(find('structure'))
  expect(order().at(-1)).toBe('structure')
  expect(agentOf(find('structure')).getOrderGroup()).toBe(0)
  kavri.diagramManager.shapeRestorePosition(find('dirt'), 'no such shape')
  expect(order()).toEqual(['second', 'dirt', 'street', 'another street', 'first', 'structure'])
})

test('a change for the host outranks those of the user until the diagram is stored', () => {
  const manager = kavri.diagramManager
  const told: boolean[] = []
  subscribe(Topic.isDirty, (isDirty) => told.push(isDirty))
  for (const state of ['dirty', 'dirtyAPI', 'dirty', 'clean', 'clean'] as const) {
    manager.setDirtyState(diagramDirtyState[state])
  }
  expect(told).toEqual([true, true, false])
})

test('several selected shapes are in drawing order and in the active layer', () => {
  const manager = kavri.diagramManager
  const [first, second] = [add(), add()]
  manager.setActiveLayer('symbols')
  const symbol = add()
  const selected = (...shapes: SVGElement[]) => {
    for (const shape of shapes) publish(Topic.shapeSelectById, shape.id)
    return manager.idsSelectedShapes
  }
  expect(selected(symbol)).toEqual([symbol.id])
  manager.setActiveLayer('base')
  expect(selected(symbol, first)).toEqual([first.id])
  publish(Topic.shapeUnselectAll)
  expect(selected(second, first)).toEqual([first.id, second.id])
})

test('an empty selection is not emptied again', () => {
  let told = 0
  subscribe(Topic.selectionChanged, () => told++)
  add()
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapesSelectAll()
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapesUnselectAll()
  expect(told).toBe(2)
})

test('marks and handles of shape 1 are not those of shape 12', () => {
  const manager = kavri.diagramManager
  for (const id of ['kvr-s-1', 'kvr-s-12']) add(id)
  manager.shapesSelectAll()
  const shown = () => {
    const ids = document.querySelectorAll('#kvr-selmarks > *, #kvr-handles > *')
    return Array.from(ids, ({ id }) => id)
  }
  const all = shown()
  manager.shapeUnselectById('kvr-s-1')
  expect(shown()).toEqual(all.filter((id) => id.startsWith('kvr-s-12-')))
  expect(shown().length).toBe(all.length / 2)
})

test('only shapes wholly inside the rectangle are selected', () => {
  const shapes = [0, 200, 400].map((x) => {
    const shape = rect(x)
    kavri.diagramManager.shapeAddOrdered(shape)
    return shape.id
  })
  const inside = kavri.diagramManager.getShapesBBox([kavri.diagramManager.findById(shapes[1])!])
  inside.InflateRect(120, 10)
  kavri.diagramManager.shapeSelectAllInRect(inside)
  expect(kavri.diagramManager.idsSelectedShapes).toEqual([shapes[1]])
})

test('commands are enabled by what is selected', () => {
  const enabled = new Map<string, boolean>()
  subscribe(Topic.editorActionEnable, (ids, state) => {
    for (const id of [ids].flat()) enabled.set(id, state)
  })
  const state = () => ['delete', 'align_Top', 'rotate', 'ungroup'].map((id) => enabled.get(id))
  const [first, second] = [add(), add()]
  publish(Topic.shapeSelectById, first.id)
  expect(state()).toEqual([true, false, true, false])
  publish(Topic.shapeSelectById, second.id)
  expect(state()).toEqual([true, true, true, false])
  publish(Topic.shapeUnselectAll)
  expect(state()).toEqual([false, false, false, false])
})

test('the text size suits the diagram, and all text grows by whole steps', () => {
  const manager = kavri.diagramManager
  add()
  expect(manager.computeDefaultFontSize()).toBe(7.875)
  manager.setDefaultTextSize(10)
  manager.resizeAllText(true)
  expect(manager.getDefaultTextSize()).toBe(12)
  manager.setDefaultTextSize(7000)
  manager.resizeAllText(true)
  expect(manager.getDefaultTextSize()).toBe(6000)
  manager.viewport.setAttribute('font-size', '0')
  expect(manager.getDefaultTextSize()).toBeUndefined()
})

test.each([
  ['an empty drawing', 1, 1, 30],
  ['a car in a wide view', 200, 90, 30],
  ['a street that fills the view', 1800, 900, 33.9],
])('the first text can be read: %s', (_, width, height, expected) => {
  const manager = kavri.diagramManager
  manager.viewportCTM = Matrix.scaling(0.4, -0.4)
  manager.shapeAddOrdered(createWrapper(createRectangle({ x: 0, y: 0 }, width, height)))
  manager.ensureDefaultTextHeight()
  expect(manager.getDefaultTextSize()).toBeCloseTo(expected, 1)
})

test('a point snaps to the nearest measured point in reach, but not to the other end of its line', () => {
  const layer = kavri.diagramManager.getMeasurementLayer()
  layer.arrPtsMeasurement = [new GeomPoint(5, 0), new GeomPoint(-4, 0), new GeomPoint(0, 6.1)]
  const snapped = (x: number, y: number, excluded?: GeomPoint) => {
    const point = new GeomPoint(x, y)
    kavri.diagramManager.snapToNearbyMeasurementPoint(point, excluded)
    return [point.x, point.y, Boolean(point.snapped)]
  }
  const rings = () => document.querySelectorAll('#kvr-layer-highlight').length
  expect(snapped(0, 0)).toEqual([-4, 0, true])
  expect(snapped(0, 0, new GeomPoint(-4, 2))).toEqual([5, 0, true])
  expect(rings()).toBe(1)
  expect(snapped(11, 0)).toEqual([5, 0, true])
  expect(snapped(11.1, 0)).toEqual([11.1, 0, false])
  expect(rings()).toBe(0)
})
