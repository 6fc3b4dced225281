import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openTestDrawing } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import '../shape/allShapes'
import type { Dialog } from '../ui'
import { Measurement } from '../utility/Measurement'
import { MoveStructureDialog } from './questions'
import { ScaleImageDialogSize } from './ScaleImageDialogSize'
import { ViewNameDialog } from './ViewNameDialog'
import { type WallDrawing, WallLengthDialog } from './WallLengthDialog'

let dialog: Dialog
const open = <Made extends Dialog>(made: Made): Made => {
  made.duration = 1
  dialog = made
  return made
}

beforeEach(() => {
  openTestDrawing()
  Measurement.setCurrentUom('feetAndInches')
})
afterEach(() => dialog.destroy())

test('yes answers true; No, the close box and Escape answer false', async () => {
  const answers: boolean[] = []
  const question = open(new MoveStructureDialog())
  const close = question.domNode.querySelector<HTMLElement>('.kvr-ui-dialog-close')!
  const ways = [
    () => question.okButton.domNode.click(),
    () => question.cancelButton.domNode.click(),
    () => close.click(),
    () => userEvent.keyboard('{Escape}'),
  ]
  for (const answer of ways) {
    question.show((isAgreed) => answers.push(isAgreed))
    await answer()
  }
  expect(answers).toEqual([true, false, false, false])
})

test('only a length within the limits scales a picture', async () => {
  const answer = vi.fn()
  const size = open(new ScaleImageDialogSize())
  size.show(answer)
  const enabled: boolean[] = []
  for (const text of ['0', '20000 ft', 'wide', '10 ft']) {
    await userEvent.fill(size.measurementTextBox.control, text)
    enabled.push(!size.okButton.disabled)
  }
  expect(enabled).toEqual([false, false, false, true])
  await userEvent.keyboard('{Enter}')
  expect(answer.mock.calls).toEqual([[true, 10]])
})

test('a view gets its new name; one opened with the name that the box holds waits for an edit', async () => {
  const view = document.createElementNS('http://www.w3.org/2000/svg', 'g')
  const rename = vi.spyOn(kavri.transactor, 'changeAttributeShapes').mockReturnValue()
  const name = open(new ViewNameDialog())
  name.setViewShape(view)
  const closed = vi.fn()
  name.show(closed)
  expect(name.okButton.disabled).toBe(true)
  await userEvent.fill(name.viewNameSelector.control, 'Point of impact, from the north')
  await userEvent.keyboard('{Enter}')
  expect(rename.mock.calls).toEqual([[[view], { attributeName: 'Name', value: 'Point of impact, from th' }]])
  expect(closed).toHaveBeenCalledOnce()
})

test('the wall length dialog steers the drawing', async () => {
  const drawDelete = vi.fn()
  const drawTerminate = vi.fn()
  const wall = { getInteriorLength: () => 120, getExteriorLength: () => 132 }
  const drawing = (walls: number, data = {}): WallDrawing => ({
    structureAgent: { perimeterDrawData: data, drawDelete },
    wallDrawingNow: { key: 7, agent: { getPropertyDialogPosition: () => null } },
    arrWallAgents: Array(walls).fill(wall),
    drawTerminate,
  })
  const answer = vi.fn()
  const length = open(new WallLengthDialog())
  length.show(answer, drawing(1))
  expect([length.measurementTextBox.control.value, length.redrawButton.disabled]).toEqual(['10 ft', true])
  await userEvent.fill(length.measurementTextBox.control, '12 ft')
  await userEvent.keyboard('{Enter}')
  expect(answer.mock.calls[0]?.slice(0, 3)).toEqual([true, 144, false])
  length.show(answer, drawing(2, { drawResumed: true, resumeWallKey: 7 }))
  expect(length.redrawButton.disabled).toBe(true)
  await userEvent.keyboard('{Escape}')
  expect(drawDelete).not.toHaveBeenCalled()
  length.show(answer, drawing(2))
  await userEvent.keyboard('{Escape}')
  expect(drawDelete).toHaveBeenCalledOnce()
  length.show(answer, drawing(2))
  length.doneButton.domNode.click()
  expect([drawTerminate.mock.calls.length, answer.mock.calls.length]).toEqual([1, 1])
})
