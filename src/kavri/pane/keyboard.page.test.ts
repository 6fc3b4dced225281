import { beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { undoSteps } from '../editor/editor.testing'
import { startEditor } from '../editor/host.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { createPolyLine } from '../shape/basic/polyArc/create'
import type { Street } from '../shape/road/street'
import { createStreetShapeWithAxis } from '../shape/road/street/create'
import { drawWith } from '../shape/samples.testing'
import { isLane } from '../streets/components'
import { surfaceType, Topic } from '../tenum'
import { publish } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import { Measurement } from '../utility/Measurement'

let editor: ReturnType<typeof startEditor>

const find = <E extends HTMLElement = HTMLElement>(selector: string) => document.querySelector<E>(selector)!
const lineWidth = () => find<HTMLInputElement>('.kavriLineWidthSelector [role=spinbutton]')
const box = () => kavri.diagramManager.getSelectedShapesBbox().Center()

beforeEach(async () => {
  editor = startEditor()
  await expect.poll(() => find('#kavri-overlay').checkVisibility()).toBe(false)
  Measurement.setCurrentUom('feetAndInches')
  kavri.diagramManager.shapeSelectById(drawWith('rect').id)
})

test('after a click in the toolbar the arrow keys still move the selection', async () => {
  await userEvent.click(find('#kvr-navTab-draw'))
  await userEvent.click(find('#kvr-tbar-adjustMenu'))
  await userEvent.click(find('#kvr-tbar-flipVertical'))
  const { y } = box()
  await userEvent.keyboard('{ArrowDown}')
  expect(box().y).toBeLessThan(y)
  expect(find('[role=menu]')).toBeNull()
})

test('after a choice in a list of the toolbar, copy, paste and undo still mean the drawing', async () => {
  const shapes = () => kavri.diagramManager.getActiveLayer()!.querySelectorAll(':scope > [id]').length
  await userEvent.click(find('#kvr-navTab-views'))
  for (const list of ['activeView', 'primaryView']) {
    const control = find<HTMLSelectElement>(`#kvr-toolbar-${list}Selector select`)
    await userEvent.selectOptions(control, 'Diagram')
    const [count, { y }] = [shapes(), box()]
    const press = async (keys: string) => {
      control.focus()
      await userEvent.keyboard(keys)
    }
    await press('{Control>}c{/Control}')
    await press('{Control>}v{/Control}')
    expect(shapes()).toBe(count + 1)
    await press('{Control>}z{/Control}')
    expect(shapes()).toBe(count)
    kavri.diagramManager.shapesSelectAll()
    await press('{ArrowDown}')
    expect(box().y).toBe(y)
  }
})

test('a view chosen by pointer leaves the keys to the drawing, one chosen by keys to the list', async () => {
  kavri.diagramManager.shapesUnselectAll()
  for (const _ of [1, 2]) drawWith('view')
  kavri.diagramManager.shapesSelectAll()
  await userEvent.click(find('#kvr-navTab-views'))
  const list = find<HTMLSelectElement>('#kvr-toolbar-activeViewSelector select')
  list.selectedIndex = 0
  list.focus()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  expect([list.selectedIndex, document.activeElement]).toEqual([2, list])
  await userEvent.click(list)
  await userEvent.keyboard('{ArrowUp}{Enter}')
  await expect.poll(() => document.activeElement!.id).toBe('kavri-editor-main')
  await userEvent.keyboard('{ArrowUp}')
  expect(list.selectedIndex).toBe(1)
})

test.each(['{Enter}', ' '])(
  'the key "%s" presses a button, and is not typed into the selected shape',
  async (key) => {
    find('#kvr-tbar-btn-enableGrid').focus()
    await userEvent.keyboard(key)
    expect(find('#kvr-tbar-btn-enableGrid').ariaPressed).toBe('true')
  },
)

test.each([
  ['a strip', '#kvr-tbar-btn-zoomIn', '{ArrowRight}', '#kvr-tbar-btn-zoomOut'],
  ['a colour', '.kavriColorPalletPopup button', '{ArrowDown}{Tab}{Tab}', '.kavriColorPalettePopup td'],
  ['a pattern', '.kavriLinePatternSelector button', '{ArrowDown}', '[role=menuitem]'],
])('arrow keys that work %s leave the drawing alone', async (_, from, keys, to) => {
  editor.executeCommand('editProperties')
  const before = box()
  find(from).focus()
  await userEvent.keyboard(keys)
  expect(document.activeElement?.matches(to)).toBe(true)
  expect(box()).toEqual(before)
})

test('undo in a field takes back the last change of the drawing, unless something is being typed', async () => {
  editor.executeCommand('editProperties')
  const before = lineWidth().value
  await userEvent.click(lineWidth())
  await userEvent.keyboard('7in{Enter}9{Control>}z{/Control}')
  expect(lineWidth().value).toBe('7 in')
  await userEvent.keyboard('{Control>}z{/Control}')
  expect(lineWidth().value).toBe(before)
})

/** Adds a paved street, and selects it alone. */
function addStreet(...points: [number, number][]): Street {
  const axis = createPolyLine(points.map(([x, y]) => new GeomPoint(x, y)))!
  const street = createStreetShapeWithAxis(axis, surfaceType.paved)
  kavri.transactor.shapeAddOrdered(street)
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(street.id)
  return agentOf<Street>(street)
}

test.each([
  ['a lane count and Tab', 'street', '2{Tab}', '.kavriLaneWidthSelector *'],
  ['a step down', 'street', '{ArrowDown}', '.kavriLaneCountSelector *'],
  ['undo in a field', 'street', '{Control>}z{/Control}', '.kavriLaneCountSelector *'],
  ['undo on a button', 'street', '{Tab}{Tab}{Control>}z{/Control}', '.kavriLaneDividerSelector *'],
  ['the button that removes a lane', 'lane', '{Shift>}{Tab}{Tab}{/Shift}{Enter}', '.kavriPropertyDialog'],
])('the keyboard stays in the dialog when %s ends a junction', async (_, selected, keys, place) => {
  const corners = () => document.querySelectorAll('[kvr-agent=curbReturn]').length
  addStreet([600, -1200], [600, -250])
  const street = addStreet([0, 0], [1200, 0])
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 4 })
  if (selected === 'lane') street.idSelectedComponent = street.getComponents().find(isLane)!.key
  editor.executeCommand('editProperties')
  expect(corners()).toBe(2)
  await userEvent.keyboard(keys)
  expect(corners()).toBe(0)
  expect(document.activeElement?.matches(place)).toBe(true)
})

test('a field is written anew in another unit, and leaving it changes nothing', () => {
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LineWidth', value: 18 })
  editor.executeCommand('editProperties')
  const steps = undoSteps()
  Measurement.setCurrentUom('feetAndTenths')
  publish(Topic.uomChange)
  lineWidth().focus()
  lineWidth().blur()
  expect([lineWidth().value, undoSteps()]).toEqual(['1.5 ft', steps])
})

test('the controls of a page stand in columns', () => {
  editor.executeCommand('editProperties')
  const left = (name: string) => find(`.kavri${name}Selector`).getBoundingClientRect().left
  expect([left('Transparency'), left('CornerRadius')]).toEqual([left('LineWidth'), left('LinePattern')])
})
