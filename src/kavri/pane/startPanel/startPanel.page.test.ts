import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { mapImage, startMapEditor, until, useStandIn } from '../../../dev/standIn/page.testing'
import { MAIN_AND_FIFTH } from '../../../dev/standIn/session.testing'
import { testShapes } from '../../diagram/shapes.testing'
import { startEditor } from '../../editor/host.testing'
import { kavri } from '../../kavri'
import type { GeoLocation } from '../../mapping/UtilityGis'

const byId = (id: string) => document.getElementById(id)!
// biome-ignore lint/performance/useDomNodeTextContent: only what is shown counts
const text = () => byId('kavri-autodraw-container').innerText.replace(/\s+/g, ' ').trim()
const click = (id: string) => userEvent.click(byId(id))
/**
 * Hidden buttons stay in the document, so visibility is checked. The cut takes off the 15
 * characters of `kavri-autodraw-`: `kavri-autodraw-delete` becomes 'delete'.
 */
const buttons = () =>
  [...byId('kavri-autodraw-controls').children]
    .filter((button) => button.checkVisibility())
    .map(({ id }) => id.slice(15))
/**
 * Sorted, so that the order in which the streets were drawn doesn't matter; '5th Ave' comes before
 * 'Main St'.
 */
const streetNames = () =>
  kavri.diagramManager
    .findShapesByAgentName('street')
    .map((street) => street.textContent.replace(/\s/g, ' '))
    .sort()
const isCovered = () => byId('kavri-overlay').checkVisibility()

let standIn: ReturnType<typeof useStandIn>
beforeEach(() => {
  standIn = useStandIn()
})

/**
 * Types into whatever has the focus, so the step before must have left it in the search field.
 */
async function search(address: string) {
  await userEvent.keyboard(`${address}{Enter}`)
}

/** Up to the button that draws. */
async function reachStepTwo() {
  const started = startMapEditor()
  await page.getByText('Start with Auto Draw').click()
  await search('Main St & 5th Ave #2')
  await page.getByText(MAIN_AND_FIFTH.description).click()
  await until(() => expect(mapImage()).not.toBeNull())
  return started
}

/**
 * Needs step two to be open. Returns once exactly these two streets are in the diagram.
 */
async function autoDraw() {
  await click('kavri-autodraw-step-2-go')
  await until(() => expect(streetNames()).toEqual(['5th Ave', 'Main St']))
}

test.each([
  [{}, 'Start with a template or drag shapes to the drawing area'],
  [{ enableMaps: false }, 'Start with a template or drag shapes to the drawing area'],
  [{ templateMode: true }, 'Drag shapes to the drawing area'],
  [{ readOnlyMode: true }, ''],
])('without services and with %j the start panel offers: %s', async (config, offer) => {
  const editor = startEditor(config)
  await until(() => expect(editor.get('showEmptyDiagramInfo')).toBe(true))
  expect(text()).toBe(`Start a New Diagram ${offer}`.trim())
  // `in` asks whether the key is there, not what it holds: `{ enableMaps: false }` counts, and
  // expects no buttons.
  expect(buttons()).toEqual('enableMaps' in config || 'readOnlyMode' in config ? [] : ['map-configure'])
})

test('the start panel gives way to a tool and to the templates, and comes back', async () => {
  const { editor } = startMapEditor()
  await until(() => expect(text()).toContain('Start with Auto Draw Start with a template Start with a map'))
  editor.executeCommand('draw_streetStraight')
  expect([editor.get('showEmptyDiagramInfo'), text()]).toEqual([false, ''])
  editor.executeCommand('abortCurrentDraw')
  const chosen = vi.fn()
  editor.on('selectTemplate', chosen)
  await click('kavri-template-start')
  expect([text(), chosen.mock.calls.length]).toEqual(['Select a template', 1])
  await page.getByRole('button', { name: 'Start a New Diagram' }).click()
  expect(editor.get('showEmptyDiagramInfo')).toBe(true)
  // The pressed link is hidden along with its flyout, so the focus has to move on to the editor.
  expect(document.activeElement?.id).toBe('kavri-editor-main')
})

test.each(['loaded', 'drawn', 'brought back by an undo'])(
  'the templates go when a diagram is %s, which they would replace',
  async (how) => {
    const { editor, store, load } = startMapEditor()
    const draw = () => kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
    // Something is drawn, stored and erased first: the erasing brings the start panel back, and
    // leaves a diagram to load and a step to undo.
    draw()
    const diagram = await store()
    editor.executeCommand('eraseAndStartOver')
    editor.on('selectTemplate', () => {})
    await click('kavri-template-start')
    expect(text()).toContain('Select a template')
    if (how === 'loaded') await load(diagram)
    else if (how === 'drawn') draw()
    else editor.executeCommand('undo')
    expect([kavri.diagramManager.isDiagramEmpty(), text()]).toEqual([false, ''])
  },
)

test('search, pick, Auto Draw: one undo or the delete button takes the streets off the map', async () => {
  const { editor, errors } = await reachStepTwo()
  // `&` and `#` must be escaped, or the address would end at the first of them: `#2` is sent as
  // `%232`.
  expect((await standIn.heard())[0].url).toContain('SingleLine=Main%20St%20%26%205th%20Ave%20%232')
  expect(text()).toContain(`Auto Draw - Step Two Location: ${MAIN_AND_FIFTH.description}`)
  await autoDraw()
  expect([text(), isCovered(), buttons()]).toEqual([
    '',
    false,
    ['now', 'map-configure', 'configure', 'delete'],
  ])
  editor.executeCommand('undo')
  // The map stays through all this, as the last line of the test checks, so 'map' is passed when
  // asking whether the diagram is empty.
  expect(kavri.diagramManager.isDiagramEmpty(['map'])).toBe(true)
  editor.executeCommand('redo')
  expect(streetNames()).toHaveLength(2)
  await click('kavri-autodraw-delete')
  expect(kavri.diagramManager.isDiagramEmpty(['map'])).toBe(true)
  expect(text()).toContain('Auto Draw Sources')
  expect([mapImage() !== null, errors]).toEqual([true, []])
})

test('another source replaces what was drawn, in one undo step', async () => {
  const { editor, errors } = await reachStepTwo()
  await autoDraw()
  // Takes each source's name up to its first digit, hence the space at the end of the expected
  // names. The set folds many shapes into their distinct sources, and is empty if nothing matches.
  const sources = () => new Set(kavri.diagramManager.viewport.innerHTML.match(/(?<=sautoDrawSource=")\D+/g))
  await click('kavri-autodraw-configure')
  await page.getByLabelText('Vector Tile Map').click()
  // Equality with a set of one also proves that no shape of the former source is left.
  await until(() => expect(sources()).toEqual(new Set(['Vector Tile Data Source '])))
  expect(streetNames()).toEqual(['5th Ave', 'Main St'])
  // Two crossing streets have four corners.
  expect(kavri.diagramManager.findShapesByAgentName('curbReturn')).toHaveLength(4)
  editor.executeCommand('undo')
  expect([sources(), errors]).toEqual([new Set(['OSM Data Source ']), []])
})

// A string has to occur somewhere in the message; the patterns with `^` and `$` must match all of
// it.
test.each([
  [{ mode: 'refuse' }, 'Error contacting Auto draw source. (Response: 504, Gateway Timeout)'],
  [{ mode: 'drop' }, /^Error contacting Auto draw source\. \(.*Failed to fetch\)$/],
  [{ mode: 'rubbish' }, /^Error contacting Auto draw source\. \(.*The answer is no JSON\)$/],
  [{ answer: { elements: [] } }, 'Auto draw found nothing here.'],
  [{ answer: { elements: [], remark: 'runtime error: out of memory' } }, '(runtime error: out of memory)'],
] as const)('a source that fails with %j says so, and the drawing stays', async (behaviour, message) => {
  const { errors } = await reachStepTwo()
  await autoDraw()
  // Set only after a drawing has succeeded, so that there is one to lose.
  await standIn.behave(behaviour)
  await click('kavri-autodraw-now')
  await click('kavri-autodraw-step-2-go')
  await until(() => expect(errors).toHaveLength(1))
  expect(errors[0]).toMatch(message)
  expect([streetNames().length, isCovered()]).toEqual([2, false])
})

test('an interpreter that never answers is given 100 s; then the editor is free again', async () => {
  const { errors } = await reachStepTwo()
  await autoDraw()
  await standIn.behave({ mode: 'stall' })
  const patience = new AbortController()
  // The test holds the signal itself and needn't wait out the 100 s. The real function is put back
  // once the request has asked for its signal.
  const timeout = vi.spyOn(AbortSignal, 'timeout').mockReturnValue(patience.signal)
  await click('kavri-autodraw-now')
  await click('kavri-autodraw-step-2-go')
  await until(() => expect(timeout).toHaveBeenCalledWith(100_000))
  timeout.mockRestore()
  await until(() => expect(isCovered()).toBe(true))
  // The same kind of error with which a real timeout signal aborts.
  patience.abort(new DOMException('signal timed out', 'TimeoutError'))
  await until(() => expect([errors.length, isCovered()]).toEqual([1, false]))
  expect(errors[0]).toMatch(/^Error contacting Auto draw source\. \(.*No response from the server\./)
  expect(streetNames()).toHaveLength(2)
})

test('the dialog finds the place for a map; the card changes its source and type, and removes it', async () => {
  const { editor, nextMapUpdate } = startMapEditor([
    { schemeId: 'OSM' },
    { schemeId: 'Google', options: { key: 'k' } },
  ])
  await page.getByText('Start with a map').click()
  await search(' ')
  await expect.element(page.getByRole('dialog').getByText('No address or landmark')).toBeVisible()
  await search('nowhere')
  await expect.element(page.getByRole('dialog').getByText('Location not found')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await page.getByText('Start with a map').click()
  await search('Main')
  // The map may be asked for before the click has returned.
  const update = nextMapUpdate()
  await page.getByText(MAIN_AND_FIFTH.description).click()
  expect([await update, editor.get('showEmptyDiagramInfo')]).toEqual([undefined, false])

  await click('kavri-autodraw-map-configure')
  expect(text()).toContain('Change Location Remove Map Map Source Open Street Map Google Map Opacity')
  // The services count from 0 in the order given above, so this is Google.
  await click('mapService1')
  await page.getByText('Configure Map Source').click()
  await userEvent.selectOptions(byId('kvr-google-map-type').querySelector('select')!, 'Roads')
  await click('kavri-google-options-ok-button')
  await until(async () => expect((await standIn.heard()).at(-1)?.url).toMatch(/maptype=roadmap.*format=png/))
  await page.getByText('Remove Map').click()
  // Removing the map leaves the diagram its location.
  expect([mapImage(), editor.get('diagramLocation'), text()]).toEqual([null, MAIN_AND_FIFTH, ''])
})

test('a place that is not on earth is refused with a reason', async () => {
  startMapEditor()
  await page.getByText('Start with Auto Draw').click()
  // Replaces the search with one that answers at once with latitude 91, just past the limit of 90.
  kavri.gis.getCurrentLocationService()!.searchForLocations = (_text, onFound) =>
    onFound([{ latitude: 91, longitude: 0, description: 'Beyond the pole' }])
  await search('pole')
  await page.getByText('Beyond the pole').click()
  await until(() =>
    expect(byId('kvr-autodraw-geocode-bad-request-error').textContent).toMatch(/latitude.*90/),
  )
  expect(kavri.diagramManager.getMapLayer().hasLocation()).toBe(false)
})

test('only the newest search shows its places', async () => {
  startMapEditor()
  await page.getByText('Start with Auto Draw').click()
  // Keeps the callbacks, so that the test decides when each search is answered: here the second
  // before the first.
  const answers: ((found: GeoLocation[]) => void)[] = []
  kavri.gis.getCurrentLocationService()!.searchForLocations = (_text, onFound) => void answers.push(onFound)
  await search('slow')
  await search('er')
  answers[1]([{ ...MAIN_AND_FIFTH, description: 'newer' }])
  answers[0]([{ ...MAIN_AND_FIFTH, description: 'older' }])
  expect(byId('kvr-autodraw-geocode-results').textContent.trim()).toBe('newer')
})
