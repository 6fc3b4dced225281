import { beforeEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { TransactionType } from '../../tenum'
import { deserializeMetadata } from '../../utility/UtilitySerialize'
import { openTestDrawing } from '../drawing.testing'
import { testShapes } from '../shapes.testing'

beforeEach(() => openTestDrawing())

const drawing = () => kavri.diagramManager.viewport.outerHTML

test('an edit that throws leaves the drawing as it was and reaches the caller', () => {
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  const before = drawing()
  const edit = () => {
    const shape = kavri.diagramManager.findById('kvr-s-1')!
    agentOf(shape).offset(5, 5)
    kavri.diagramManager.shapeAddOrdered(testShapes.rect(0, 0))
    shape.remove()
    throw new Error('broken')
  }
  expect(() => kavri.transactor.run(TransactionType.shapeChange, edit)).toThrow('broken')
  expect(drawing()).toBe(before)
  kavri.transactor.transactionUndo()
  expect(kavri.diagramManager.isDiagramEmpty()).toBe(true)
  expect(kavri.transactor.getEnableUndo()).toBe(false)
})

test('what a failed edit had written to the metadata is written again by the next', () => {
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  const shape = kavri.diagramManager.findById('kvr-s-1')!
  const write = (notes: object[]) => agentOf(shape).setMetadata('notes', notes)
  write([{ size: 1 }])
  const longer = [{ size: 1 }, { size: 2 }]
  const edit = () => {
    write(longer)
    throw new Error('broken')
  }
  expect(() => kavri.transactor.run(TransactionType.shapeChange, edit)).toThrow('broken')
  write(longer)
  expect(deserializeMetadata(shape)?.['notes']).toEqual(longer)
})

test('undo and redo of an added shape', () => {
  const empty = drawing()
  kavri.transactor.shapeAddOrdered(testShapes.rect(3, 4))
  const added = drawing()
  kavri.transactor.transactionUndo()
  expect(drawing()).toBe(empty)
  kavri.transactor.transactionRedo()
  expect(drawing()).toBe(added)
})
