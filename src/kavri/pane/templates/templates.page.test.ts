/*
 * Tests the template browser in a real page, with a whole editor around it and the tests playing
 * the host. Each browser test starts with open, which resets the shared variables, answers the
 * editor's events and clicks the browser open. The handlers read ids and getTemplate at each call,
 * so a test changes what the store holds by assigning to them. What was requested is then checked
 * in asked, and what was raised in errors. The last tests skip the browser and apply the built-in
 * templates directly.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import crossing from '../../../../templates/LintrovaDraw/en-US/four-way-intersection.json'
import type { DiagramEditorWeb } from '../../DiagramEditorWeb'
import { findCorners } from '../../diagram/streets/layouts.testing'
import { createEditor, hostConfig, startEditor } from '../../editor/host.testing'
import { kavri } from '../../kavri'

let editor: DiagramEditorWeb
/**
 * What the store holds at the moment, in the order of the list.
 */
let ids: string[]
/**
 * Each entry is the name of an event followed by its values without the last one.
 */
let asked: unknown[][]
/**
 * Numbers of the exceptions raised, except 404.
 */
let errors: number[]
let getTemplate: (id: string) => Promise<string>

/**
 * Repeats the look until the expectation holds or time runs out.
 */
const soon = <T>(look: () => T) => expect.poll(look)
const node = (id: string) => document.getElementById(id)!
/**
 * The button is drawn only once the template has loaded, so finding it means that the thumbnail is
 * ready.
 */
const thumbnail = (id: string) => vi.waitUntil(() => document.querySelector(`#kvr-thumbnail-${id} button`))
const selected = () =>
  document.querySelector<HTMLElement>('.kavriTemplateContainerSelected')?.dataset.kvrTemplateId
const rotation = () =>
  node('kavri-template-rotation-selector').querySelector<HTMLInputElement>('[role=spinbutton]')!
const message = () => node('kvr-template-mgr-error').textContent
/**
 * Requests for groups aren't recorded in asked, so what remains are the requests for lists.
 */
const lists = () => asked.filter(([event]) => event !== 'getTemplate')
/**
 * The browser tells a missing template from other failures by this errorNumber.
 */
const notFound = () => Promise.reject(Object.assign(new Error('Not Found'), { errorNumber: 404 }))

async function open(count: number, prepare = () => {}): Promise<void> {
  ;[ids, asked, errors] = [Array.from({ length: count }, (_, index) => `t${index}`), [], []]
  getTemplate = async () => crossing.templateSvg
  editor = createEditor()
  // The files of the library aren't served here.
  editor.on('exception', (_error, number) => number === 404 || void errors.push(number as number))
  const answer = (event: string, reply: (id: string) => Promise<string>) =>
    editor.on(event, (...values) => {
      asked.push([event, ...values.slice(0, -1)])
      return reply(values[0] as string)
    })
  // The group with the empty name appears in the selector as [Default].
  editor.on('getTemplateGroups', async () => '["", "Ramps"]')
  // The names contain tags so that a test can see them shown as text, not as markup.
  for (const event of ['findTemplates', 'findAllTemplates', 'findTemplatesByLocation'])
    answer(event, async () =>
      JSON.stringify(ids.map((templateId) => ({ templateId, name: `<b>${templateId}</b>` }))),
    )
  answer('getTemplate', (id) => getTemplate(id))
  // Runs after the usual handlers are set and before startup, so a test can add handlers or
  // actions or change the replies.
  prepare()
  editor.startup(hostConfig)
  await page.getByText('Start with a template').click()
}

/** Types, and lets the pause after typing pass. */
function typeInto(id: string, value: string): void {
  // Only these two are faked; promises and animation frames go on as usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const before = asked.length
  Object.assign(node(id).querySelector('.kvr-ui-text')!, { value }).dispatchEvent(new Event('input'))
  // One millisecond short of the pause of 750, when nothing may have been asked yet.
  vi.advanceTimersByTime(749)
  expect(asked).toHaveLength(before)
  vi.advanceTimersByTime(1)
  // Polling in the tests needs real timers again.
  vi.useRealTimers()
}

// Brings the real timers back even if an expectation inside typeInto has failed.
afterEach(() => vi.useRealTimers())

test('templates stand in rows of five; one that is turned is applied with its corners, and undone at once', async () => {
  await open(12)
  await userEvent.click((await thumbnail('t11'))!)
  const rows = [...node('kvr-template-mgr-table').querySelectorAll('tr')]
  // Twelve templates make two full rows and one of two.
  expect(rows.map(({ cells }) => cells.length)).toEqual([5, 5, 2])
  expect([selected(), rows[0].cells[0].textContent.trim()]).toEqual(['t11', '<b>t0</b>'])
  // Thumbnails are pictures, so the ids inside their diagrams don't enter the page.
  expect(document.querySelectorAll('[id^=diagram-clipPath]')).toHaveLength(0)
  await userEvent.fill(rotation(), '45')
  rotation().blur()
  const { rotate, scale } = node('kavriTemplatePreviewBox').querySelector('img')!.style
  // CSS turns clockwise for positive angles, hence the minus sign. A square turned by 45 degrees
  // is √2 times as wide, so it fits its box again at 1/√2, or 0.7071.
  expect([rotate, Number(scale).toFixed(4)]).toEqual(['-45deg', '0.7071'])
  await userEvent.click(node('kavri-tmpl-mgr-ok-button'))
  // The apexes lie 12 ft from both axes: turned, they lie on the axes.
  const apexes = findCorners().map((corner) => corner.getPointApex()!)
  // With 12 units to the foot the apexes start at 144 on both axes; turned by 45 degrees they lie
  // 144 × √2 = 203.6 from the centre, rounded to 204. Sorting makes the order of the corners
  // irrelevant.
  expect(apexes.map(({ x, y }) => `${Math.round(x) + 0},${Math.round(y) + 0}`).sort()).toEqual([
    '-204,0',
    '0,-204',
    '0,204',
    '204,0',
  ])
  await expect.element(node('kavri-tmpl-mgr-bc')).not.toBeVisible()
  // A single undo must empty the diagram, so applying and turning count as one step.
  editor.executeCommand('undo')
  expect([editor.isDiagramEmpty(), errors]).toEqual([true, []])
})

test.each([
  [1366, 690],
  [853, 515],
  [800, 560],
])('in a window of %i by %i pixels the whole chooser is in sight', async (width, height) => {
  await open(12)
  await thumbnail('t11')
  Object.assign(node('editor').style, { inset: '0 auto auto 0', width: `${width}px`, height: `${height}px` })
  editor.resize()
  for (const id of ['kavri-autodraw-flyouts', 'kvr-template-mgr-container', 'kvr-template-mgr-selectors']) {
    const { scrollWidth, clientWidth } = node(id)
    // Equal widths mean that nothing overflows sideways. The id is compared too, so that a failure
    // names its element.
    expect([id, scrollWidth]).toEqual([id, clientWidth])
  }
  const card = node('kavri-autodraw-flyouts').getBoundingClientRect()
  const cancel = node('kavri-tmpl-mgr-cancel-button').getBoundingClientRect()
  expect(card.right).toBeLessThan(width)
  // The button must end above the lower edge of the card or of the window, whichever is higher.
  expect([cancel.right < card.right, cancel.bottom < Math.min(card.bottom, height)]).toEqual([true, true])
})

test('thumbnails beyond four rows are fetched when they come into view, once', async () => {
  await open(100)
  await thumbnail('t19')
  // One request for the list and twenty for the templates of the first four rows.
  expect(asked).toHaveLength(1 + 20)
  // Far more than the height of the list, so the browser stops at its end.
  node('kvr-template-mgr-container').scrollTop = 10_000
  await thumbnail('t99')
  node('kvr-template-mgr-container').scrollTop = 0
  // Gives the observer a frame in which to report rows that are back in view.
  await new Promise(requestAnimationFrame)
  // A template fetched twice would make the set smaller than the list of requests.
  expect(new Set(asked.map(String)).size).toBe(asked.length)
  // t25 begins the sixth row, which the jump to the end and back passes over.
  expect(asked).not.toContainEqual(['getTemplate', 't25'])
})

test('group and search narrow the list; Cancel keeps the group and brings the start back', async () => {
  await open(1)
  await thumbnail('t0')
  await userEvent.selectOptions(node('kvr-template-mgr-group-select').querySelector('select')!, '[Default]')
  // Set before typing, so that the search finds nothing.
  ids = []
  typeInto('kvr-template-mgr-search-txt', ' exit ')
  await soon(message).toBe('There are no matching templates.')
  await expect.element(node('kavri-tmpl-mgr-ok-button')).toBeDisabled()
  await userEvent.click(node('kavri-tmpl-mgr-cancel-button'))
  await page.getByText('Start with a template').click()
  // The spaces around the search text are gone. The last request shows the group kept and the
  // search cleared after Cancel.
  await soon(lists).toEqual([
    ['findAllTemplates', ''],
    ['findTemplates', '', ''],
    ['findTemplates', '', 'exit'],
    ['findTemplates', '', ''],
  ])
})

test("after a host's action the selection stays, or goes to a neighbour", async () => {
  let gone = ''
  await open(7, () =>
    editor.defineTemplateAction('Archive', (templateId, onComplete) => {
      // Only the selected template can go, and only if it is the one named in gone; an empty name
      // removes nothing.
      ids = ids.filter((id) => id !== templateId || id !== gone)
      onComplete()
    }),
  )
  await thumbnail('t5')
  // The name is a label for the thumbnail's button, so clicking it selects the template.
  await userEvent.click(page.getByText('<b>t5</b>', { exact: true }))
  await userEvent.fill(rotation(), '30')
  // First t5 stays and keeps its 30 degrees. Once it is gone, t6 from the same row follows,
  // unturned. By then t6 is alone in the second row, so its removal leads to the first template.
  for (const [removed, next, degrees] of [
    ['', 't5', '30°'],
    ['t5', 't6', '0°'],
    ['t6', 't0', '0°'],
  ]) {
    gone = removed
    await page.getByText('Archive').click()
    await soon(() => [selected(), rotation().value]).toEqual([next, degrees])
  }
})

test('a template that is not found refreshes the list once; other failures mark their cell', async () => {
  await open(3, () => {
    // t0 is missing, t1 is broken SVG and t2 loads.
    getTemplate = async (id) => (id === 't0' ? notFound() : id === 't1' ? '<svg' : crossing.templateSvg)
  })
  await expect.element(page.getByText('Templates have been refreshed.')).toBeVisible()
  await soon(() => [0, 1, 2].map((index) => node(`kvr-thumb-error-t${index}`)?.hidden)).toEqual([
    false,
    false,
    true,
  ])
  // The first list and one refresh: when t0 is missing again, its cell is marked and no third list
  // is requested.
  expect([lists().length, errors]).toEqual([2, []])
})

test.each([
  ['getTemplateGroups', 'Unable to load the template groups!', 1261],
  ['findAllTemplates', 'Unable to load template library.', 1260],
])('when %s fails, the browser says so', async (event, text, number) => {
  // Registered in prepare, so the failure is in place before the browser opens.
  await open(3, () => editor.on(event, () => Promise.reject(new Error('down'))))
  await soon(message).toBe(text)
  expect(errors).toEqual([number])
})

test('without a location service the list stays what it is, quietly', async () => {
  await open(1)
  await thumbnail('t0')
  await page.getByRole('tab', { name: 'Templates Near' }).click()
  // The tab can be clicked, but no new list is asked for and the selection remains.
  expect([lists().length, selected(), errors]).toEqual([1, 't0', []])
})

test('near the location, templates are asked for within the distance in metres', async () => {
  await open(1)
  editor.set('gisConfiguration', { geoCodeScheme: { schemeId: 'ESRI' }, mapSchemes: [] })
  // Closed and opened again, because the browser checks for a location service only when it starts
  // to browse.
  await userEvent.click(node('kavri-tmpl-mgr-cancel-button'))
  await page.getByText('Start with a template').click()
  await page.getByRole('tab', { name: 'Templates Near' }).click()
  expect(message()).toBe('No diagram location set...')
  kavri.transactor.setLocation({ latitude: 40, longitude: -105, description: 'Main Street' })
  await soon(() => lists().at(-1)).toEqual(['findTemplatesByLocation', 40, -105, 8044])
  await expect.element(node('kvr-template-mgr-location-txt')).toBeVisible()
  typeInto('kavri-template-distance-selector', '99 ft')
  // 99 ft gives no distance to search with, so a message appears and the last request is still the
  // earlier one.
  expect([message(), lists().at(-1)![3]]).toEqual(['There are no matching templates.', 8044])
  typeInto('kavri-template-distance-selector', '1000 ft')
  // 1000 ft are 304.8 m, rounded to 305.
  expect([lists().at(-1)![3], errors]).toEqual([305, []])
})

/**
 * Loaded eagerly, because test.each needs the templates while the tests are being defined.
 */
const builtIn = import.meta.glob<typeof crossing>('../../../../templates/**/*.json', {
  eager: true,
  import: 'default',
})

test.each(Object.values(builtIn))(
  'the built-in $name keeps its corners when it is turned',
  ({ templateSvg }) => {
    // A template without curb returns matches nothing, which counts as 0 corners.
    const drawn = templateSvg.match(/kvr-agent="curbReturn"/g)?.length ?? 0
    startEditor().executeCommand('applyTemplate', templateSvg, 45)
    expect([kavri.diagramManager.isDiagramEmpty(), findCorners().length]).toEqual([false, drawn])
  },
)
