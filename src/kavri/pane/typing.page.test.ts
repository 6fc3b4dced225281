/*
 * Checks how half-typed text in the property fields relates to the diagram's dirty state, to
 * storing and to undo. openCar gives the tests a stored drawing with one selected car and its
 * properties open, so any dirtiness comes from the typing.
 */
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { EditorState } from '../EditorState'
import { openTestEditor, reported } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { CAR, placeSymbol } from '../shape/symbol/samples.testing'
import '../theme/kavri.css'

/** Opens the properties of a car, the only shape of a drawing that has been stored. */
async function openCar(tab: string) {
  await page.viewport(1200, 800)
  const editor = await openTestEditor()
  kavri.diagramManager.shapesSelect([placeSymbol(CAR).getId()])
  kavri.diagramManager.forceSelectionChange()
  // Storing makes the diagram clean; without it the placed car itself would count as a change.
  editor.store({}, () => {})
  EditorState.executeCommand('editProperties')
  await page.getByRole('tab', { name: tab }).click()
  return editor
}

test.each([
  ['a VIN', 'Vehicle Data', '.kavriVINTextBox input', 'AB', 'AB'],
  ['a cell', 'Vehicle Data', '.kavriVehicleDataGrid .field-value input', 'AB', 'AB'],
  ['a length', 'Size', '.kavriShapeHeightSelector [role=spinbutton]', '37', '37 ft'],
])('a host that looks sees %s that is being typed as a change, and leaves it alone', async (...given) => {
  const [, tab, field, typed, finished] = given
  const editor = await openCar(tab)
  const control = document.querySelector<HTMLInputElement>(field)!
  const drawn = () => kavri.diagramManager.viewport.innerHTML
  const [text, before] = [control.value, drawn()]
  control.select()
  expect(editor.isDiagramDirty()).toBe(false)

  await userEvent.keyboard(typed)
  // The diagram is dirty although the drawing has not changed: asking must neither commit the text
  // nor reformat it, so "37" is not yet "37 ft".
  expect([editor.isDiagramDirty(), drawn() === before, control.value]).toEqual([true, true, typed])
  control.select()
  // Typing the old text back makes the diagram clean again. An empty string would press no key, so
  // Delete clears the field instead.
  await userEvent.keyboard(text || '{Delete}')
  expect(editor.isDiagramDirty()).toBe(false)

  control.select()
  await userEvent.keyboard(typed)
  editor.store({}, () => {})
  // Storing takes the unfinished text into the drawing, which therefore differs now. Leaving the
  // field afterwards must not count as a new change.
  expect([editor.isDiagramDirty(), drawn() === before]).toEqual([false, false])
  await userEvent.tab()
  expect([editor.isDiagramDirty(), control.value]).toEqual([false, finished])

  control.select()
  await userEvent.keyboard('5')
  // The diagram is erased while its field is still being edited; this must not raise an error.
  editor.eraseDiagram()
  expect(editor.isDiagramDirty()).toBe(false)
  expect(reported).toEqual([])
})

test('Ctrl+Z in a text that is being typed means that text, and the drawing stays', async () => {
  await openCar('Vehicle Data')
  const [vin] = document.querySelectorAll<HTMLInputElement>('.kavriVINTextBox input')
  vin!.focus()
  await userEvent.keyboard('AB{Control>}z{/Control}')
  const { transactor } = kavri
  // Undo is still available and nothing can be redone, so the key press went to the text and not
  // to the placed car.
  expect([vin!.value, transactor.getEnableUndo(), transactor.getEnableRedo()]).toEqual(['', true, false])
})
