import '../../shape/allShapes'
import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { samples } from '../../shape/samples.testing'
import { Topic } from '../../tenum'
import { subscribe } from '../../topic'
import { openTestDrawing, steps, storedText } from '../drawing.testing'

beforeEach(() => {
  openTestDrawing()
  subscribe(Topic.exceptionOccurred, (error) => {
    throw error
  })
})

/** Draws these and selects them. */
function draw(...names: string[]): SVGElement[] {
  const shapes = names.map((name, index) => {
    const shape = samples[name]()
    agentOf(shape).offset(index * 130, index * 20)
    return shape
  })
  kavri.diagramManager.shapesUnselectAll()
  for (const shape of shapes) kavri.diagramManager.shapeSelectById(shape.id)
  return shapes
}

type Edit = (t: typeof kavri.transactor) => void

const edits: [name: string, selected: string[], edit: Edit][] = [
  ['align', ['tool rect', 'tool line', 'tool circle'], (t) => t.selectedShapesAlign('left')],
  ['offset', ['tool rect', 'polyArc'], (t) => t.selectedShapesOffset(3, -4)],
  ['flip', ['symbol', 'picture'], (t) => t.selectedShapesFlip('horizontal')],
  ['rotate', ['tool rect', 'tool line'], (t) => t.selectedShapesRotate(30)],
  ['rotate to', ['tool rect', 'symbol'], (t) => t.selectedShapesRotateAbsolute(30)],
  [
    'color',
    ['tool rect', 'tool line'],
    (t) => t.changeAttributeSelectedShapes({ attributeName: 'LineWidth', value: 7 }),
  ],
  ['width', ['tool rect'], (t) => t.changeDimensionSelectedShapes({ dimensionName: 'width', value: 77 })],
  ['text', ['tool rect', 'tool circle'], (t) => t.selectedShapesUpdateText('Unit 1')],
  ['outline', ['symbol'], (t) => t.selectedShapeShowOutlineOnly()],
  ['handles', ['symbol'], (t) => t.selectedShapeToggleResizeHandles()],
  ['delete', ['tool rect', 'tool line'], (t) => t.selectedShapesDelete()],
  ['ungroup', ['symbol'], (t) => t.selectedShapeUngroup()],
  ['to the front', ['tool rect', 'tool line'], (t) => t.selectedShapesBringToFront()],
  ['smooth', ['tool closedPolyArc'], (t) => t.selectedShapeSmoothPath()],
  ['split', ['tool closedPolyArc'], (t) => t.selectedShapeSegmentSplit(1)],
  ['profile', ['tool line'], (t) => t.selectedShapeSetProfile('doublearc')],
  ['closed line', ['tool polyArc'], (t) => t.selectedShapeClosePath()],
  ['layer', [], (t) => t.changeLayer('symbols')],
  ['erase', ['tool rect'], (t) => t.eraseAndStartOver()],
  ['paste text', [], (t) => t.addTextBoxWithPastedText('Scene A', 1)],
  ['location', [], (t) => t.setLocation({ latitude: 1, longitude: 2 })],
]

test.each(edits)('%s is one step that can be undone and redone', (name, selected, edit) => {
  draw('tool ellipse', ...selected)
  kavri.diagramManager.shapesSelect(kavri.diagramManager.idsSelectedShapes.slice(1))
  const before = storedText()
  const count = steps()
  edit(kavri.transactor)
  const after = storedText()
  expect(steps()).toBe(count + 1)
  if (name !== 'layer') expect(after).not.toBe(before)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  kavri.transactor.transactionRedo()
  expect(storedText()).toBe(after)
})
