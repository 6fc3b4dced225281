/*
 * Runs the property dialog in a browser against a real test drawing. The tests draw and select
 * shapes through the diagram manager, work the fields as a user would, and read the outcome back
 * from the shapes' agents, often once more after an undo. Setup gives each test its own drawing
 * and dialog and fixes the unit to feet and inches, on which the expected texts depend. Errors
 * published while a test runs are gathered and make it fail at teardown.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { move, press, release } from '../../editor/editor.testing'
import { kavri } from '../../kavri'
import '../../shape/allShapes'
import { agentOf } from '../../shape/agents'
import { drawWith, samples } from '../../shape/samples.testing'
import '../../theme/kavri.css'
import { Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { Measurement } from '../../utility/Measurement'
import { ShapePropertyDialog } from '../ShapePropertyDialog'
import { choosePropertyUI } from './index'

let dialog: ShapePropertyDialog
const failures: unknown[] = []

beforeEach(() => {
  openTestDrawing()
  Measurement.setCurrentUom('feetAndInches')
  dialog = new ShapePropertyDialog({ duration: 1 })
  dialog.startup()
  // The constant array is emptied in place, because the subscribers push into this very one.
  failures.length = 0
  subscribe(Topic.exceptionOccurred, (error) => failures.push(error))
})
afterEach(() => {
  // Destroying comes first, so that an error published during it is still counted and the dialog
  // is gone even when the expectation fails.
  dialog.destroy()
  expect(failures).toEqual([])
})

/**
 * The exclamation mark only quiets the type checker: without a matching field the result is null,
 * and one test below relies on that. Readonly inputs are passed over.
 */
const byClass = (name: string) =>
  dialog.domNode.querySelector<HTMLInputElement>(`.${name} input:not([readonly])`)!
const tabs = () => [...dialog.domNode.querySelectorAll('[role=tab]')].map((tab) => tab.textContent?.trim())

/** Draws shapes and selects them all. */
function select(...tools: string[]): SVGElement[] {
  // All shapes are drawn before any is selected, so that the final selection does not depend on
  // what drawing leaves selected. The elements are looked up by id at the end.
  const ids = tools.map((tool) => drawWith(tool).id)
  kavri.diagramManager.shapesUnselectAll()
  for (const id of ids) kavri.diagramManager.shapeSelectById(id)
  return ids.map((id) => kavri.diagramManager.findById(id)!)
}

/**
 * The agent is fetched by id at each reading, since an undo may have put a new element in place.
 * The getter is taken by name and therefore needs call to get its agent back as this.
 */
const read = (id: string, getter: string): unknown => {
  const agent = agentOf(kavri.diagramManager.findById(id)!)
  return (Reflect.get(agent, getter) as () => unknown).call(agent)
}
const lineWidths = (shapes: SVGElement[]) => shapes.map(({ id }) => read(id, 'getLineWidth'))

test.each(Object.entries(samples))('%s shows its properties', (_, make) => {
  const shape = make()
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(shape.id)
  dialog.show()
  // Controls must appear exactly when the shape names some properties; a shape that names none
  // must show a page without inputs or buttons.
  const hasControls = dialog.domNode.querySelector('.kavriPropertyPage :is(input, button)') !== null
  expect(hasControls).toBe(Boolean(agentOf(shape).getPropertyUI()))
})

test('shapes of different widths take one width in one undo step', async () => {
  const shapes = select('rect', 'rect')
  const [first] = shapes
  // Width 5 goes to the first shape alone, so the two differ once the second joins the selection.
  // The field then has no common value and shows an empty text.
  kavri.diagramManager.shapesUnselectOthers(first!.id)
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LineWidth', value: 5 })
  const before = lineWidths(shapes)
  kavri.diagramManager.shapeSelectById(shapes[1]!.id)
  dialog.show()
  const field = byClass('kavriLineWidthSelector')
  expect(field.value).toBe('')
  await userEvent.fill(field, '2 in')
  // Leaving the field commits the text. A single undo must then bring back both former widths, and
  // with them the empty field.
  await userEvent.tab()
  expect(lineWidths(shapes)).toEqual([2, 2])
  kavri.transactor.transactionUndo()
  expect([lineWidths(shapes), field.value]).toEqual([before, ''])
})

test('the pages follow when an edit makes another kind of the shape', () => {
  const [line] = select('line')
  dialog.show()
  // The same element now answers with another name, as after an edit that changes its kind.
  // Publishing diagramUpdated makes the dialog ask again.
  vi.spyOn(agentOf(line!), 'getPropertyUI').mockReturnValue('GenericPropertyUI')
  publish(Topic.diagramUpdated)
  expect(tabs()).toEqual(['Style'])
})

test.each(['mouse', 'pen'] as const)(
  'a %s drags in the colour picker: one undo step, also over several shapes',
  async (movesAs) => {
    const shapes = select('rect', 'rect')
    dialog.show()
    await userEvent.click(dialog.domNode.querySelector('.kavriColorPalletPopup button')!)
    await userEvent.click(document.querySelector('.kvr-more-colors-btn button')!)
    const shades = document.querySelector<HTMLElement>('.kvr-color-shades')!
    const { left, top, width } = shades.getBoundingClientRect()
    const strokes = () => shapes.map(({ id }) => read(id, 'getStrokeColor'))
    const before = strokes()
    // A point 20 pixels to the right of the shades and 20 above them. The drag ends outside, and
    // the colour must stop at the top right corner, pure red.
    const beyondCorner = [left + width + 20, top - 20] as const
    await press([left + 20, top + 10])
    // Read before the release: the shapes must already show the colour while the pointer is down.
    // The press and both moves still count as one step to undo.
    const preview = strokes()
    await move([left + 40, top + 10], { movesAs })
    await move(beyondCorner, { movesAs })
    await release(beyondCorner)
    expect(preview).not.toEqual(before)
    expect(strokes()).toEqual(['#FF0000', '#FF0000'])
    kavri.transactor.transactionUndo()
    expect(strokes()).toEqual(before)
  },
)

test('a change of the unit rewrites the open page', () => {
  select('rect')
  dialog.show('Size')
  expect(byClass('kavriShapeWidthSelector').value).toBe('10 ft')
  // Setting the unit is followed by the topic that tells the page to rewrite itself: 10 ft are
  // 3.048 m, shown as 3.05 m.
  Measurement.setCurrentUom('meters')
  publish(Topic.uomChange)
  expect(byClass('kavriShapeWidthSelector').value).toBe('3.05 m')
})

test('a text left unfinished never reaches the shape selected next', async () => {
  const shapes = select('rect', 'square')
  kavri.diagramManager.shapesUnselectOthers(shapes[0]!.id)
  dialog.show()
  const field = byClass('kavriLineWidthSelector')
  const before = lineWidths(shapes)
  field.focus()
  // The text is set while the field keeps the focus, so nothing has been committed when the
  // selection changes. The later blur must not write 9 into either shape.
  field.value = '9 in'
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(shapes[1]!.id)
  field.blur()
  expect(lineWidths(shapes)).toEqual(before)
})

test('the dialog follows the selection, opens the same page where there is one, and closes with it', async () => {
  const [rectangle, circle] = select('rect', 'circle')
  kavri.diagramManager.shapesUnselectOthers(rectangle!.id)
  const closed = vi.fn()
  dialog.show('Size', closed)
  expect(tabs()).toEqual(['Style', 'Text', 'Visibility', 'Size'])
  // The focus sits in a field that the circle's page lacks, so the pages are exchanged under it.
  // The last checks want it to be still inside the dialog.
  byClass('kavriShapeWidthSelector').focus()
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(circle!.id)
  expect(dialog.domNode.querySelector('[aria-selected=true]')?.textContent?.trim()).toBe('Size')
  // This adds the rectangle to the selected circle, and the radius is not among the properties the
  // two have in common.
  kavri.diagramManager.shapeSelectById(rectangle!.id)
  expect(byClass('kavriCircleRadiusSelector')).toBeNull()
  expect(dialog.domNode.contains(document.activeElement)).toBe(true)
  kavri.diagramManager.shapesUnselectAll()
  await vi.waitFor(() => expect(closed).toHaveBeenCalledOnce())
})

describe('which properties a selection has', () => {
  test.each([
    [[], 'NullPropertyUI'],
    [['A', 'A'], 'A'],
    [['A', 'B', undefined], 'GenericPropertyUI'],
    [['A', undefined, 'B'], 'NullPropertyUI'],
  ])('%s: %s', (names, expected) => {
    const getters = names.map((name) => () => ({ getPropertyUI: () => name }) as never)
    // The leading getter without an agent shows that such shapes are skipped. With A, B, undefined
    // the search ends at B, which differs; with A, undefined, B it ends at the shape without
    // properties, before B is seen.
    expect(choosePropertyUI([() => undefined, ...getters])).toBe(expected)
  })
})
