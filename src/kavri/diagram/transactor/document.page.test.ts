import '../../shape/allShapes'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { loadWithTransaction } from '../../editor/documents/load'
import { kavri } from '../../kavri'
import { agentOf, registerShape, shapesIn } from '../../shape/agents'
import { addReferencePoints, findNetwork } from '../../shape/measurement/samples.testing'
import { createViewShape } from '../../shape/measurement/view/create'
import type { WithText } from '../../shape/mixins/_MixinText'
import { _ShapeBase } from '../../shape/ShapeBase'
import type { ShapeAgent } from '../../shape/types'
import { agentName, id, layerName, Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { registry } from '../../ui'
import { GeomRect } from '../../utility/GeomRect'
import { createSvgElement } from '../../utility/UtilitySvg'
import { openTestDrawing, steps, storedText } from '../drawing.testing'
import { Layer } from '../Layer'
import { testShapes } from '../shapes.testing'

beforeEach(() => openTestDrawing())
afterEach(() => vi.restoreAllMocks())

const boxes = () =>
  shapesIn(kavri.diagramManager.getLayer(layerName.base)!).map((shape) => {
    const { left, bottom, right, top } = agentOf(shape).getBoundingBox()!
    return [left, bottom, right, top].map(Math.round).join()
  })

/** The stored text of a drawing with these shapes; the drawing open now is another, empty one. */
function storeTemplate(...shapes: SVGElement[]): string {
  for (const shape of shapes) kavri.transactor.shapeAddOrdered(shape)
  const text = storedText()
  openTestDrawing()
  return text
}

test('the active layer is part of the undo steps, but no change of the diagram', () => {
  kavri.diagramManager.setDirtyState(0)
  publish(Topic.cmdChangeLayer, 'symbols')
  publish(Topic.cmdChangeLayer, 'symbols')
  expect(steps()).toBe(1)
  kavri.transactor.resetWasDirtyFlags()
  kavri.transactor.transactionUndo()
  expect(kavri.diagramManager.getActiveLayerName()).toBe('base')
  kavri.transactor.transactionRedo()
  expect(kavri.diagramManager.getActiveLayerName()).toBe('symbols')
  expect(kavri.diagramManager.isDiagramDirty()).toBe(false)
})

test('undo brings the drawing back, however often it was erased', () => {
  kavri.transactor.shapeAddOrdered(testShapes.square(0, 0))
  const before = storedText()
  for (let press = 0; press < 40; press++) publish(Topic.cmdEraseAndStartOver)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('a template takes the place of the drawing, turned, and gives it back', () => {
  const template = storeTemplate(testShapes.rect(0, 0), testShapes.rect(200, 0))
  const zoomed = vi.fn()
  subscribe(Topic.zoomToFit, zoomed)
  kavri.transactor.shapeAddOrdered(testShapes.square(0, 0))
  const before = storedText()
  kavri.transactor.templateSelect(template, 90)
  expect(boxes()).toEqual(['125,-125,175,-25', '125,75,175,175'])
  expect(steps()).toBe(2)
  const after = storedText()
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  kavri.transactor.transactionRedo()
  expect(storedText()).toBe(after)
})

test.each([90, 180, 30])(
  'in a template that is turned by %i degrees, a view shows what it did',
  (degrees) => {
    const { diagramManager, transactor } = kavri
    transactor.shapeAddOrdered(createViewShape({ x: 190, y: -10 }, { x: 310, y: 60 }))
    transactor.templateSelect(storeTemplate(testShapes.rect(0, 0), testShapes.rect(200, 0)), degrees)
    const shown = () => {
      const [{ viewRect }] = diagramManager.getViewDefs()
      const inside = new GeomRect(
        { x: viewRect.left, y: viewRect.bottom },
        { x: viewRect.right, y: viewRect.top },
      )
      const agents = shapesIn(diagramManager.getLayer(layerName.base)!).map((shape) => agentOf(shape))
      return agents.map((agent) => inside.IsPtInside(agent.getCenter()) && agent.isInsideRectangle(inside))
    }
    expect(shown()).toEqual([false, true])
    transactor.transactionUndo()
    transactor.transactionRedo()
    expect(shown()).toEqual([false, true])
  },
)

test('texts of a template that have sizes of their own leave that of the next one to the drawing', () => {
  const label = (size?: number) => {
    const shape = testShapes.rect(0, 0)
    kavri.transactor.shapeAddOrdered(shape)
    const agent = agentOf<ShapeAgent & WithText>(shape)
    agent.setTextContent('Front')
    if (size) agent.setTextSize(size)
    kavri.diagramManager.setDefaultTextSize(100)
    return storeTemplate()
  }
  const sizeAfter = (template: string) => {
    kavri.transactor.templateSelect(template)
    return kavri.diagramManager.getDefaultTextSize()
  }
  const [own, inherited] = [label(6), label()]
  // The least size in a small drawing, at one pixel for each inch.
  expect([sizeAfter(own), sizeAfter(inherited)]).toEqual([12, 100])
  kavri.transactor.transactionUndo()
  expect(kavri.diagramManager.getDefaultTextSize()).toBe(12)
})

test('the reference points of a turned template stay on their corners', () => {
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  addReferencePoints([0, 0], [100, 50])
  kavri.transactor.templateSelect(storeTemplate(), 90)
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionRedo()
  const [left, bottom, right, top] = boxes()[0]!.split(',')
  const { referencePts } = findNetwork().getMeasurements()
  expect(referencePts.map(({ ptRef }) => ptRef)).toEqual([`${right},${bottom}`, `${left},${top}`])
})

test('the view fits a turned template again when its streets are joined', () => {
  const template = storeTemplate(testShapes.rect(0, 0))
  const events: string[] = []
  subscribe(Topic.zoomToFit, () => events.push('fit'))
  vi.spyOn(Layer.prototype, 'recompute').mockImplementation(() => void events.push('join'))
  kavri.transactor.templateSelect(template, 90)
  expect(events.slice(-2)).toEqual(['join', 'fit'])
})

test.each([
  [
    'a newer version',
    (text: string) => text.replace('diagramVersion="13"', 'diagramVersion="14"'),
    'newer version',
  ],
  ['no diagram', () => '<svg/>', 'not recognized'],
  ['broken text', (text: string) => text.slice(0, -20), 'invalid'],
])('a template with %s leaves the drawing as it was', (_, damage, message) => {
  const template = storeTemplate(testShapes.rect(0, 0))
  kavri.transactor.shapeAddOrdered(testShapes.square(0, 0))
  kavri.diagramManager.shapesSelectAll()
  const before = storedText()
  const heard = vi.fn()
  subscribe(Topic.exceptionOccurred, heard)
  kavri.transactor.templateSelect(damage(template), 90)
  expect(storedText()).toBe(before)
  expect(kavri.diagramManager.idsSelectedShapes).toEqual(['kvr-s-1'])
  expect(steps()).toBe(1)
  expect(heard).toHaveBeenCalledWith(expect.any(Error), 1262, 'Unable to load template.', undefined, true)
  expect(registry.byId(id.templateSelectFailureDialog)!.domNode.textContent).toContain(message)
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  expect(steps()).toBe(2)
})

test('after erasing, one undo brings everything back', () => {
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  kavri.transactor.changeLayer('symbols')
  const before = storedText()
  publish(Topic.cmdEraseAndStartOver)
  expect(kavri.diagramManager.isDiagramEmpty()).toBe(true)
  expect(kavri.diagramManager.isDiagramDirty()).toBe(true)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  expect(kavri.diagramManager.getActiveLayerName()).toBe('symbols')
  expect(kavri.diagramManager.getNextShapeId()).toBe('kvr-s-2')
})

test('each diagram has a record of its file, which undo and redo bring back with it', async () => {
  const template = storeTemplate(testShapes.rect(0, 0))
  const fileOf = () => kavri.diagramManager.fileRecord.name
  const ways = {
    'a load': () => new Promise<void>((loaded) => loadWithTransaction(template, loaded)),
    'an erasure': () => publish(Topic.cmdEraseAndStartOver),
    'a template': () => kavri.transactor.templateSelect(template),
  }
  kavri.diagramManager.fileRecord.name = 'first'
  for (const [way, replace] of Object.entries(ways)) {
    kavri.transactor.shapeAddOrdered(testShapes.square(0, 0))
    await replace()
    const seen = [fileOf()]
    kavri.diagramManager.fileRecord.name = way
    kavri.transactor.transactionUndo()
    seen.push(fileOf())
    kavri.transactor.transactionRedo()
    seen.push(fileOf())
    kavri.transactor.transactionUndo()
    expect([way, ...seen, fileOf()]).toEqual([way, undefined, 'first', way, 'first'])
  }
  kavri.transactor.templateSelect('<svg diagramVersion="13"/>')
  expect(fileOf()).toBe('first')
  kavri.diagramManager.eraseDiagram()
  expect(fileOf()).toBeUndefined()
})

test('what is drawn after all was deleted may be another case than that of the file', () => {
  const draw = () => kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  draw()
  const record = kavri.diagramManager.fileRecord
  publish(Topic.cmdAddView)
  kavri.transactor.addTextBoxWithPastedText('Only in this view', 1)
  const [text] = kavri.diagramManager.getSelectedAgents()
  text!.setMetadata('view', [kavri.diagramManager.getActiveViewKey()])
  publish(Topic.cmdDeactivateView)
  // Deleting all leaves the map, which moves on to the next case.
  vi.spyOn(kavri.diagramManager.getMapLayer(), 'isEmpty').mockReturnValue(false)
  record.holds = undefined
  draw()
  publish(Topic.shapeSelectAll)
  publish(Topic.cmdDelete)
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionRedo()
  expect([record.holds, boxes().length]).toEqual(['this case', 1])
  draw()
  expect([record.holds, kavri.diagramManager.fileRecord === record]).toEqual(['another case', true])
})

test('undo and redo across an empty drawing may lead to another case than that of the file', () => {
  const draw = () => kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  const { fileRecord: record } = kavri.diagramManager
  draw()
  publish(Topic.shapeSelectAll)
  publish(Topic.cmdDelete)
  draw()
  for (const step of ['transactionUndo', 'transactionRedo'] as const) {
    record.holds = undefined
    kavri.transactor[step]()
    kavri.transactor[step]()
    expect([step, record.holds, kavri.diagramManager.isDiagramEmpty()]).toEqual([step, 'another case', false])
  }
})

test('a file that was written or read before anything was drawn has no case to lose', () => {
  const { fileRecord: record } = kavri.diagramManager
  // The map may be there, and what is to be printed laid out on it.
  vi.spyOn(kavri.diagramManager.getMapLayer(), 'isEmpty').mockReturnValue(false)
  publish(Topic.cmdAddView)
  publish(Topic.cmdDeactivateView)
  record.holds = undefined
  const draw = () => kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  draw()
  kavri.transactor.transactionUndo()
  draw()
  expect(record.holds).toBe('nothing')
})

/** As much of a view as the layer asks for. */
class StandInView extends _ShapeBase {
  getKey(): number {
    return Number(this.getMetadata('key'))
  }
  getViewState(): void {}
  isActive(): boolean {
    return this.getMetadata('active') === true
  }
  setActive(isActive: boolean): void {
    this.setMetadata('active', isActive)
  }
}

test('views are activated one after the other, and back', () => {
  registerShape(agentName.view, StandInView)
  kavri.diagramManager.setActiveLayer('views')
  for (const key of [1, 2]) {
    const view = createSvgElement('g', null, agentName.view)
    kavri.transactor.shapeAddOrdered(view)
    agentOf(view).setMetadata('key', key)
  }
  const active = () => kavri.diagramManager.getActiveViewKey()
  for (const key of [1, 2, 2, 7]) publish(Topic.cmdActivateView, key)
  expect(steps()).toBe(5)
  const seen = [active()]
  for (let step = 0; step < 3; step++) {
    kavri.transactor.transactionUndo()
    seen.push(active())
  }
  kavri.transactor.transactionRedo()
  expect([...seen, active()]).toEqual([0, 2, 1, 0, 1])
})
