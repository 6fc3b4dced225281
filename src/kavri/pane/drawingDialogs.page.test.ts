/*
 * Drives the small dialogs of the drawing with clicks and keys in a browser, and checks what they
 * hand to their callbacks. `open` remembers the dialog of the running test, which is destroyed
 * after it. The unit is set before each test because the expected texts and numbers, such as "10
 * ft", depend on it.
 */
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
import { WallLengthDialog } from './WallLengthDialog'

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
  // One dialog is shown four times, each time with a new callback. Four answers in the end mean
  // that no way of closing answers twice.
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
  // Below the limits, above them, no length at all, and a good one. The button has to follow the
  // typing, before the field is left.
  for (const text of ['0', '20000 ft', 'wide', '10 ft']) {
    await userEvent.fill(size.measurementTextBox.control, text)
    enabled.push(!size.okButton.disabled)
  }
  expect(enabled).toEqual([false, false, false, true])
  await userEvent.keyboard('{Enter}')
  // The answer is 10, a number of feet, and not 120 inches.
  expect(answer.mock.calls).toEqual([[true, 10]])
})

test('a view gets its new name; one opened with the name that the box holds waits for an edit', async () => {
  const view = document.createElementNS('http://www.w3.org/2000/svg', 'g')
  // The change is replaced by a stub, so the test sees what would be changed without touching the
  // drawing.
  const rename = vi.spyOn(kavri.transactor, 'changeAttributeShapes').mockReturnValue(undefined)
  const name = open(new ViewNameDialog())
  name.setViewShape(view)
  const closed = vi.fn()
  name.show(closed)
  expect(name.okButton.disabled).toBe(true)
  // Blanks alone are no name: the button stays disabled and Enter doesn't close the dialog.
  await userEvent.fill(name.viewNameSelector.control, '   ')
  await userEvent.keyboard('{Enter}')
  expect([name.okButton.disabled, closed.mock.calls]).toEqual([true, []])
  // An Enter that answers nothing leaves the keyboard where it was.
  await userEvent.keyboard('{Control>}a{/Control}Point of impact, from the north{Enter}')
  // The typed name has 31 characters, of which the first 24 are kept.
  expect(rename.mock.calls).toEqual([[[view], { attributeName: 'Name', value: 'Point of impact, from th' }]])
  expect(closed).toHaveBeenCalledOnce()
})

test('typing replaces the name that the box opens with', async () => {
  const name = open(new ViewNameDialog())
  name.viewNameSelector.value = 'View 1'
  name.show(() => {})
  // Nothing is clicked or cleared before typing, so the old name has to be selected when the
  // dialog opens.
  await userEvent.keyboard('Rest')
  expect(name.viewNameSelector.value).toBe('Rest')
})

test('the wall length dialog steers the drawing', async () => {
  // This wall takes lengths under 1200 inches, which is 100 ft.
  const [setLength, redraw, stop] = [vi.fn((inches: number) => inches < 1200), vi.fn(), vi.fn()]
  const getLength = (isExterior: boolean) => (isExterior ? 132 : 120)
  const firstWall = { getLength, getDialogPosition: () => undefined, setLength, stop }
  const length = open(new WallLengthDialog())
  length.show(firstWall)
  expect([length.measurementTextBox.control.value, length.redrawButton.disabled]).toEqual(['10 ft', true])
  // The first two are stopped by the field itself: one is no length, the other is beyond its
  // limits. "200 ft" reaches `setLength` as 2400 inches, is refused there, and the dialog stays
  // open. "12 ft" is taken as 144 inches and closes it.
  for (const typed of ['12 fz', '20000 ft', '200 ft', '12 ft']) {
    await userEvent.fill(length.measurementTextBox.control, typed)
    await userEvent.keyboard('{Enter}')
    expect(length.open).toBe(typed !== '12 ft')
  }
  expect(setLength.mock.calls).toEqual([
    [2400, false],
    [144, false],
  ])
  // With the box for the exterior checked, the dialog asks for the other length: 132 inches, shown
  // as 11 ft.
  length.exteriorCheckbox.set('value', true)
  length.show({ ...firstWall, redraw })
  expect([length.measurementTextBox.control.value, length.redrawButton.disabled]).toEqual(['11 ft', false])
  await userEvent.keyboard('{Escape}')
  expect(redraw).toHaveBeenCalledOnce()
  length.show(firstWall)
  length.doneButton.domNode.click()
  // Neither Escape nor the Done button hands over a length, so `setLength` still has its two calls
  // from above.
  expect([stop.mock.calls.length, setLength.mock.calls.length]).toEqual([1, 2])
})
