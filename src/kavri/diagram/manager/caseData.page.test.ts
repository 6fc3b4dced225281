import '../../shape/allShapes'
import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { registerShape, shapesIn } from '../../shape/agents'
import { asLabelled } from '../../shape/roles'
import { _ShapeBase } from '../../shape/ShapeBase'
import { samples } from '../../shape/samples.testing'
import { agentName, diagramDirtyState, Topic } from '../../tenum'
import { publish } from '../../topic'
import { createSvgElement } from '../../utility/UtilitySvg'
import { openTestDrawing } from '../drawing.testing'

beforeEach(() => {
  openTestDrawing()
  kavri.availableAttachments = [
    { id: 'a', label: 'Skid marks' },
    { id: 'b', label: 'Overview' },
  ]
})

const icons = () =>
  kavri.diagramManager.findAttachmentShapes().map((shape) => asLabelled(shape)?.getTextContent())

test('an attachment is placed as one step, and only on a layer to draw on', () => {
  const request = { id: 'a', dropPt: { x: 30, y: 40 } }
  publish(Topic.cmdAddImageAttachment, request)
  publish(Topic.cmdAddImageAttachment, { id: 'unknown' })
  expect(icons()).toEqual(['Skid marks'])
  expect(kavri.diagramManager.idsSelectedShapes.length).toBe(1)
  kavri.diagramManager.setActiveLayer('measurement')
  publish(Topic.cmdAddImageAttachment, request)
  expect(icons()).toEqual(['Skid marks'])
  expect(document.querySelector('#kvr-warning-Measurements-layer-dialog')?.textContent).toContain(
    'Unable to Add Attachment',
  )
  kavri.transactor.transactionUndo()
  expect(icons()).toEqual([])
})

test("icons follow the host's list", () => {
  const manager = kavri.diagramManager
  for (const id of ['a', 'b']) publish(Topic.cmdAddImageAttachment, { id })
  manager.setDirtyState(diagramDirtyState.clean)
  manager.updateAttachments()
  expect(manager.isDiagramDirty()).toBe(false)
  kavri.availableAttachments = [{ id: 'b', label: 'Overview from the north' }]
  manager.updateAttachments()
  expect(icons()).toEqual(['Overview from the north'])
  expect(manager.dirtyState).toBe(diagramDirtyState.dirtyAPI)
})

test.each([
  ['2', '6'],
  ['3', '3'],
  ['A', '6'],
])('among the numbers 1, 2 and 5, "%s" becomes %s', (text, expected) => {
  const number = (content: string) => {
    const agent = asLabelled(samples['tool callout']())!
    agent.setTextContent(content, true)
    agent.setMetadata('autoNumber', true)
    return agent
  }
  for (const taken of ['1', '2', '5']) number(taken)
  const agent = number(text)
  kavri.diagramManager.updateAutoNumberedShapeText(agent)
  expect(agent.getTextContent()).toBe(expected)
})

test('structures move to their own layer, with what stands in them, and back', () => {
  class Structure extends _ShapeBase {
    getShapesFromLayer = (layer: SVGElement) => shapesIn(layer).filter((shape) => shape !== this.node)
  }
  registerShape(agentName.structure, Structure)
  const manager = kavri.diagramManager
  kavri.transactor.shapeAddOrdered(createSvgElement('g', null, agentName.structure))
  samples['tool rect']()
  const before = manager.viewport.outerHTML
  const counts = () => ['base', 'structures'].map((name) => shapesIn(manager.getLayer(name)!).length)
  publish(Topic.cmdMoveAllStructuresToStructuresLayer, '')
  expect(counts()).toEqual([0, 2])
  kavri.transactor.transactionUndo()
  expect(counts()).toEqual([2, 0])
  expect(manager.viewport.outerHTML).toBe(before)
})
