import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import '../shape/allShapes'
import '../theme/kavri.css'
import { openTestDrawing, steps, storedText } from '../diagram/drawing.testing'
import { kavri } from '../kavri'
import { ShapePropertyDialog } from '../pane/ShapePropertyDialog'
import { agentOf } from '../shape/agents'
import type { Street } from '../shape/road/street'
import { drawWith } from '../shape/samples.testing'
import type { Structure } from '../shape/structure/building'
import { addBuilding } from '../shape/structure/samples.testing'
import { Measurement, type Uom } from '../utility/Measurement'
import { openingOf, ROOM } from '../walls/plans.testing'

let dialog: ShapePropertyDialog

beforeEach(() => {
  openTestDrawing()
  dialog = new ShapePropertyDialog({ duration: 1 })
  dialog.startup()
})
afterEach(() => {
  dialog.destroy()
  Measurement.setCurrentUom('feetAndInches')
})

/** The right wall moves with the length of the one below. */
function roomWithWall(): SVGElement {
  const { node } = addBuilding(ROOM)
  kavri.diagramManager.shapeSelectById(node.id)
  agentOf<Structure>(node).setSelectedComponent(1)
  return node
}

test.each<[string, string, () => SVGElement, Uom, string]>([
  ['a rectangle', 'kavriShapeWidthSelector', () => drawWith('rect'), 'feetAndInches', '40 ft'],
  ['a wall', 'kavriInteriorWallLengthSelector', roomWithWall, 'meters', '20.00 m'],
])(
  'the field says that %s would leave the diagram, and keeps what was typed',
  async (_, name, make, uom, text) => {
    Measurement.setCurrentUom(uom)
    const shape = make()
    const { diagramManager, transactor } = kavri
    diagramManager.shapesUnselectOthers(shape.id)
    const room = diagramManager.rCanvasLimits.right - diagramManager.getShapesBBox([shape]).right
    diagramManager.shapeSelectById(shape.id)
    dialog.show('Size')
    agentOf(shape).offset(room - 100, 0)
    const before = [storedText(), steps()]
    const field = dialog.domNode.querySelector<HTMLInputElement>(`.${name} [role=spinbutton]`)!
    await vi.waitUntil(() => field.checkVisibility())
    await userEvent.fill(field, text)
    await userEvent.keyboard('{Enter}')
    expect([field.value, field.ariaInvalid]).toEqual([text, 'true'])
    expect(document.body.textContent).toContain('With this value the shape would leave the diagram')
    await userEvent.tab()
    expect([field.value, storedText(), steps()]).toEqual([text, ...before])
    await userEvent.fill(field, uom === 'meters' ? '3 m' : '9 ft')
    await userEvent.keyboard('{Enter}')
    expect([field.ariaInvalid, steps()]).toEqual(['false', Number(before[1]) + 1])
    transactor.transactionUndo()
  },
)

test('a field that is empty because the streets differ is stepped only once something is typed', async () => {
  const { diagramManager, transactor } = kavri
  const ids = [2, 4].map((lanes) => {
    const { id } = drawWith('streetStraight')
    const street = agentOf<Street>(diagramManager.findById(id)!)
    street.setLaneCount(lanes)
    street.offset(0, 1000 * lanes)
    return id
  })
  const lanes = () => ids.map((id) => agentOf<Street>(diagramManager.findById(id)!).getLaneCount())
  diagramManager.shapesUnselectAll()
  for (const id of ids) diagramManager.shapeSelectById(id)
  dialog.show('Lanes')
  const spinner = dialog.domNode.querySelector('.kavriLaneCountSelector')!
  const field = spinner.querySelector<HTMLInputElement>('[role=spinbutton]')!
  await vi.waitUntil(() => field.checkVisibility())
  const before = steps()
  for (const arrow of ['.kavriDownArrowButton', '.kavriUpArrowButton'])
    await userEvent.click(spinner.querySelector(arrow)!)
  await userEvent.keyboard('{ArrowDown}{PageUp}')
  field.dispatchEvent(new WheelEvent('wheel', { deltaY: 100, cancelable: true }))
  expect([field.value, lanes(), steps()]).toEqual(['', [2, 4], before])
  await userEvent.fill(field, '3')
  await userEvent.keyboard('{ArrowUp}')
  expect([field.value, lanes()]).toEqual(['4', [4, 4]])
  transactor.transactionUndo()
  expect(lanes()).toEqual([2, 4])
})

test('a mistyped length of a wall leaves nothing behind once it is corrected', async () => {
  const building = addBuilding(ROOM)
  building.coreOfWalls.setPlan(building.coreOfWalls.plan.withOpening(openingOf({ positionPct: 0.55 })))
  kavri.diagramManager.shapeSelectById(building.getId())
  building.setSelectedComponent(1)
  dialog.show('Size')
  const find = (part: string) =>
    dialog.domNode.querySelector<HTMLInputElement>(`.kavriInteriorWallLengthSelector ${part}`)!
  await vi.waitUntil(() => find('[role=spinbutton]').checkVisibility())
  const state = () => [storedText(), steps(), kavri.transactor.getEnableRedo()]
  const before = state()
  await userEvent.click(find('[role=spinbutton]'))
  await userEvent.keyboard('6 ft{Enter}')
  expect(state()).not.toEqual(before)
  await userEvent.keyboard('9 ft 6 in{Enter}')
  expect(state()).toEqual(before)
  for (let i = 0; i < 3; i++) await userEvent.click(find('.kavriUpArrowButton'))
  expect([find('[role=spinbutton]').value, steps()]).toEqual(['12 ft', Number(before[1]) + 1])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before[0])
})
