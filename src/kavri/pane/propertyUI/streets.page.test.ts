import { afterEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import '../../shape/allShapes'
import { agentOf } from '../../shape/agents'
import type { Street } from '../../shape/road/street'
import { drawWith } from '../../shape/samples.testing'
import { isLane } from '../../streets/components'
import { Measurement } from '../../utility/Measurement'
import { createPropertyUI } from './index'
import type { PropertyUI } from './PropertyUI'

/**
 * Each test has to open its own, through open or openStreet, because teardown destroys whatever is
 * held here.
 */
let ui: PropertyUI
afterEach(() => ui.destroy())

/** Stands for a shape that answers these operations. */
const shape = (answers: Record<string, unknown>) => {
  // Each value becomes an operation that returns it: getWidth: 72 turns into a function giving 72.
  // The answers are spread last, so a test may also replace getMetadata.
  const operations = Object.entries(answers).map(([name, value]) => [name, () => value])
  const agent = { node: { id: '1' }, getMetadata: () => undefined, ...Object.fromEntries(operations) }
  return () => agent as never
}

function open(name: string, ...shapes: Record<string, unknown>[]): void {
  ui = createPropertyUI(name).placeAt(document.body)
  ui.shapeGetters = shapes.map(shape)
}
/**
 * Gives the open ui other shapes instead of building a new one, which is what lets a test see
 * whether the open page survives.
 */
const select = (...shapes: Record<string, unknown>[]) => {
  ui.shapeGetters = shapes.map(shape)
}
const tabs = () => [...ui.domNode.querySelectorAll('[role=tab]')].map((tab) => tab.textContent?.trim())
const buttons = () =>
  [...ui.domNode.querySelectorAll('button')].map((button) => [button.textContent?.trim(), button.disabled])
/**
 * Hidden rows remain in the document, so the labels are filtered by what can be seen.
 */
const labels = () =>
  [...ui.domNode.querySelectorAll<HTMLElement>('.kavriPropertyLabel')]
    .filter((label) => label.checkVisibility())
    .map((label) => label.textContent)

test('only circular streets have a size, and keep the open page', () => {
  const [loop, road] = [{ hasClosedShapeProfile: true }, { hasClosedShapeProfile: false }]
  open('StreetPropertyUI', loop)
  expect(tabs()).toEqual(['Lanes', 'Style', 'Text', 'Size'])
  ui.topic = 'Text'
  // The mixed selection takes the size page away and the next one brings it back, while Text must
  // stay open throughout.
  select(loop, road)
  select(loop, loop)
  expect([tabs(), ui.topic]).toEqual([['Lanes', 'Style', 'Text', 'Size'], 'Text'])
  select(road)
  expect(tabs()).toEqual(['Lanes', 'Style', 'Text'])
})

// The two booleans tell whether the button named before them is disabled. An overpass blocks the
// stripes but can be removed; an underpass that cannot become an overpass blocks both.
test.each([
  [{ canBeOverpass: true }, 'Hide Interior Stripes Here', false, 'Make Overpass', false],
  [
    { canBeOverpass: true, isOverpass: true, suppressStripes: true },
    'Show Interior Stripes Here',
    true,
    'Remove Overpass',
    false,
  ],
  [{ isUnderpass: true }, 'Hide Interior Stripes Here', true, 'Make Overpass', true],
])('intersection %j', (area, stripes, noStripes, overpass, noOverpass) => {
  // All flags start as false, so that a row of the table names just those that matter to it.
  const flags = { isOverpass: false, isUnderpass: false, suppressStripes: false, canBeOverpass: false }
  open('IntersectionPropertyUI', { getSelectedIntersectionInfo: { ...flags, ...area } })
  expect(buttons()).toEqual([
    [stripes, noStripes],
    [overpass, noOverpass],
  ])
})

// Ladder and zebra together show none of these widths, although ladder alone shows three. The
// filter on "side" catches both Inside and Outside.
test.each([
  [['solid'], []],
  [['vertical'], ['Inside Stripe Width', 'Inside Gap Width']],
  [['dashed'], ['Outside Stripe Width']],
  [['ladder'], ['Outside Stripe Width', 'Inside Stripe Width', 'Inside Gap Width']],
  [['ladder', 'zebra'], []],
])('crosswalks with %s stripes', (types, widths) => {
  open('CrosswalkPropertyUI', ...types.map((getStripeType) => ({ getStripeType })))
  expect(labels().filter((label) => label?.includes('side'))).toEqual(widths)
})

test('a crosswalk leaves room for its outside stripes', () => {
  Measurement.setCurrentUom('feetAndInches')
  // Two outside stripes of 12 inches need 24 inches: 2 ft is just enough, while 1 ft 11 in, or 23
  // inches, is too narrow.
  open('CrosswalkPropertyUI', { getWidth: 72, getOutsideStripeWidth: 12 })
  ui.topic = 'Size'
  const field = ui.domNode.querySelector<HTMLInputElement>('.kavriCrosswalkWidthSelector input[role]')!
  const isValidAt = (text: string) => {
    field.value = text
    // Setting the value from code fires no event, so input is sent by hand to have the text
    // checked as if it had been typed.
    field.dispatchEvent(new Event('input'))
    return field.getAttribute('aria-invalid') === 'false'
  }
  expect([isValidAt('2 ft'), isValidAt('1 ft 11 in')]).toEqual([true, false])
})

test('stripes without dashes have no lengths to set', () => {
  const solid = { getStripeDashLength: 0, getStripeGapLength: 0 }
  const reflectors = { getStripeDashLength: 0, getStripeGapLength: 60 }
  // Neither shape has a dash length, so that field is disabled. The gap of 60 on the second shape
  // is enough to keep the other field usable.
  open('StripePropertyUI', solid, reflectors)
  const fields = ui.domNode.querySelectorAll<HTMLInputElement>('[class*=Length] input[role]')
  expect([...fields].map(({ disabled }) => disabled)).toEqual([true, false])
  expect(ui.domNode.querySelector('.kvr-ui-error')).toBeNull()
  // A name with a single page shows no tabs.
  expect(tabs()).toEqual([])
})

/** A street that answers the pages by itself, also after an undo has renewed its element. */
function openStreet(pick: (street: Street) => void = () => {}): () => Street {
  openTestDrawing()
  Measurement.setCurrentUom('feetAndInches')
  const { id } = drawWith('streetStraight')
  // Looked up by id at each call; an agent kept from before an undo could belong to an element
  // that is no longer in the drawing.
  const street = () => agentOf<Street>(kavri.diagramManager.findById(id)!)
  kavri.diagramManager.shapeSelectById(id)
  // This must come before getPropertyUI, since the selected component decides which name the
  // street answers with.
  pick(street())
  ui = createPropertyUI(street().getPropertyUI()!).placeAt(document.body)
  ui.shapeGetters = [street as never]
  return street
}
const laneWidths = (street: Street) =>
  street
    .getComponents()
    .filter(isLane)
    .map(({ width }) => width)

test('the selected lane gets another width, in one undo step', async () => {
  const street = openStreet((agent) => {
    agent.idSelectedComponent = agent.getComponents().find(isLane)!.key
  })
  expect(ui.name).toBe('LanePropertyUI')
  await userEvent.fill(ui.domNode.querySelector('.kavriStreetRegionWidthSelector input[role]')!, '16')
  await userEvent.tab()
  // A number without a unit is read as feet: 16 times 12 gives 192 inches. The other lane keeps
  // its 144, or 12 ft.
  expect(laneWidths(street())).toEqual([192, 144])
  kavri.transactor.transactionUndo()
  expect(laneWidths(street())).toEqual([144, 144])
})

test('a street with another surface keeps its lanes and its name', async () => {
  const street = openStreet((agent) => {
    agent.setLaneCount(3)
    agent.setTextContent('Elm Street')
  })
  ui.topic = 'Style'
  await userEvent.click(ui.domNode.querySelector('.kavriStreetSurfaceTypeSelector button')!)
  // Both readings go through street(), so they see the element that stands in the drawing at that
  // moment. Lane count and name must come through the change of surface and the undo alike.
  const read = () => [street().getSurfaceType(), street().getLaneCount(), street().getTextContent()]
  expect(read()).toEqual(['gravel', 3, 'Elm Street'])
  kavri.transactor.transactionUndo()
  expect(read()).toEqual(['paved', 3, 'Elm Street'])
})
