/*
 * Drives the template window in a browser against a store that lives in this module: `answer`
 * replaces fetch and serves the array `templates`, and `fakeEditor` keeps its diagram in `editor`.
 * beforeEach builds thirty templates and a new window; a test then clicks and types, changes
 * `templates` directly where a colleague would, and compares the page or the array. `held` and
 * `failure` let a test delay or refuse requests. Answers and pictures arrive later than the click,
 * so the tests wait for them through `part` or `soon`.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { areSameTemplates, type TemplateRecord } from '../../templates/templateRecord'
import '../pages/shell.css'
import '../pages/templateManagement.css'
import type { TemplateEditor } from './EditorDialog'
import * as store from './store'
import { TemplateManagerRoot } from './TemplateManagerRoot'

/**
 * The mark can be found again in the address of the thumbnail, so a test can tell from an image
 * which diagram it shows.
 */
const drawing = (mark: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><g id="${mark}"/></svg>`

/**
 * A save puts its record last, so templates.at(-1) is the one saved most recently.
 */
let templates: TemplateRecord[]
/** Holds back the answers to the requests whose address has this in it. */
let held: { part: string; release: Promise<void> } | undefined
let failure: string | undefined
let root: TemplateManagerRoot
const editor = { diagram: '', isDirty: false }

async function answer(address: string, { method = 'GET', body }: RequestInit = {}): Promise<Response> {
  const { pathname, searchParams } = new URL(address)
  // /templates/group/en/Bends gives the action group and the rest Bends; without a last part the
  // rest is empty, which means the default group.
  const [, , action, , rest = ''] = pathname.split('/').map(decodeURIComponent)
  if (held && address.includes(held.part)) await held.release
  if (method !== 'GET' && failure) return new Response(failure, { status: 500 })
  if (method === 'POST') {
    // JSON leaves out an id that is undefined, so the default new stays for a template without
    // one.
    const { previous, ...record } = { templateId: 'new', ...JSON.parse(body as string) }
    // An id that is no longer stored means that the template was deleted; the 409 makes the row a
    // new one.
    if (record.templateId !== 'new' && !templates.some(({ templateId }) => templateId === record.templateId))
      return new Response('Conflict', { status: 409 })
    const present = templates.find(({ templateId }) => templateId === record.templateId)
    if (present && !areSameTemplates(present, previous))
      return new Response('Precondition Failed', { status: 412 })
    templates = [...templates.filter(({ templateId }) => templateId !== record.templateId), record]
    return new Response(record.templateId)
  }
  if (method === 'DELETE') {
    const present = templates.find(({ templateId }) => templateId === rest)
    if (present && !areSameTemplates(present, JSON.parse(body as string)))
      return new Response('Precondition Failed', { status: 412 })
  }
  if (method === 'DELETE') templates = templates.filter(({ templateId }) => templateId !== rest)
  // A DELETE that went through gets here too and finds nothing, so its reply is empty but ok.
  if (action === 'template')
    return new Response(templates.find(({ templateId }) => templateId === rest)?.templateSvg)
  if (action === 'groups') return Response.json([...new Set(templates.map(({ groupName }) => groupName))])
  const found = templates.filter(({ name }) => name.includes(searchParams.get('s') ?? ''))
  return Response.json(found.filter(({ groupName }) => action === 'allgroups' || groupName === rest))
}

/**
 * Its `store` hands over the diagram at once, while `load` refuses one marked newer, as that of
 * template t2 is.
 */
const fakeEditor: TemplateEditor = {
  on() {},
  show() {},
  hide() {},
  isDiagramDirty: () => editor.isDirty,
  isAtWork: () => false,
  getFileRecord: () => ({}),
  getRevision: () => editor.diagram.length,
  keepsOpenRows: () => false,
  eraseDiagram: () => void Object.assign(editor, { diagram: '', isDirty: false }),
  store: (_options, onSuccess) => onSuccess(editor.diagram, { location: { latitude: 1, longitude: 2 } }),
  load(diagram, _onSuccess, onError) {
    if (diagram.includes('newer')) onError(new Error('The version is too new.'))
    else editor.diagram = diagram
  },
}

const soon = <T>(look: () => T) => expect.poll(look)
const button = (name: string) => page.getByRole('button', { name, exact: true })
const row = (index: number) => document.querySelectorAll('.template')[index]
/**
 * Rows off the screen have no fields and a picture comes later, so this waits until the element is
 * there.
 */
const part = (index: number, selector: string) =>
  vi.waitUntil(() => row(index)?.querySelector<HTMLElement>(selector))
const count = () => document.querySelectorAll('.template').length
const isEditorOpen = () => !document.getElementById('editor-dialog')!.hidden
const banner = () => document.querySelector<HTMLElement>('.banner')?.textContent

/**
 * Holds back matching requests until the returned function is called, which then waits for a round
 * trip and a frame so that the released answer can take effect. With a text that matches nothing
 * it is just that wait.
 */
function hold(text: string): () => Promise<void> {
  let release = () => {}
  held = { part: text, release: new Promise((resolve) => (release = resolve)) }
  return async () => {
    release()
    await store.getGroups()
    await new Promise(requestAnimationFrame)
  }
}

async function draw(index: number, mark: string): Promise<void> {
  await userEvent.click(await part(index, '.thumbnail'))
  await vi.waitUntil(isEditorOpen)
  // Set once the editor is open, as loading puts the stored diagram into `editor` and would
  // replace the drawing.
  Object.assign(editor, { diagram: drawing(mark), isDirty: true })
  await button('Update').click()
}

beforeEach(async () => {
  // Two templates are in Bends and 28 in the default group. The names hold markup, which has to
  // show as plain text.
  templates = Array.from({ length: 30 }, (_, index) => ({
    templateId: `t${index}`,
    groupName: index < 2 ? 'Bends' : '',
    name: `<b>${index}</b>`,
    templateSvg: drawing(index === 2 ? 'newer' : `d${index}`),
  }))
  held = failure = undefined
  // Comes before the window is made, as its constructor already asks for the groups.
  vi.stubGlobal('fetch', answer)
  document.body.className = 'withEngine'
  document.body.innerHTML = '<div id="container"></div>'
  root = new TemplateManagerRoot(document.getElementById('container')!, () => fakeEditor)
  await part(0, 'img')
})

afterEach(() => vi.useRealTimers())

test('a new template needs a name and a diagram; saved in a new group, that group is shown', async () => {
  await button('Create New Template').click()
  await userEvent.fill(await part(0, '[name=name]'), '  ')
  await button('Save').click()
  // Spaces alone don't count as a name, so with the missing diagram there are two badges and
  // nothing is stored.
  expect([row(0).querySelectorAll('.required').length, templates.length, root.hasUnsavedChanges]).toEqual([
    2,
    30,
    true,
  ])
  await expect.element(button('Refresh')).toBeDisabled()
  await userEvent.fill(await part(0, '[name=name]'), ' Exit ')
  await userEvent.fill(await part(0, '[name=groupName]'), ' Ramps ')
  await draw(0, 'ramp')
  failure = 'The disk is full.'
  await button('Save').click()
  await button('Show Details').click()
  expect(banner()).toMatch(/Unable to create template\..*The disk is full\./s)
  failure = undefined
  await button('Save').click()
  // Ramps is new and so becomes the chosen group, with this one template in it.
  await soon(count).toBe(1)
  expect(templates.at(-1)).toMatchObject({
    name: ' Exit ',
    groupName: 'Ramps',
    templateSvg: drawing('ramp'),
    location: { latitude: 1 },
  })
  expect([
    document.querySelector<HTMLSelectElement>('#group')!.value,
    banner(),
    root.hasUnsavedChanges,
  ]).toEqual(['Ramps', undefined, false])
})

test('a drawing outlasts being scrolled out of sight; Cancel takes the saved one back', async () => {
  await draw(0, 'changed')
  // Row 0 leaves the screen but keeps its form, as it is in edit, so Save is still there.
  row(29).scrollIntoView()
  await part(29, 'img')
  await button('Save').click()
  await soon(() => templates.at(-1)).toMatchObject({ templateId: 't0', templateSvg: drawing('changed') })
  await draw(1, 'dropped')
  await userEvent.fill(await part(1, '[name=name]'), 'dropped')
  await button('Cancel').click()
  await soon(() => row(1).querySelector('img')?.src).toContain('d1')
  expect(await part(1, '[name=name]')).toHaveValue('<b>1</b>')
})

test('a drawing is taken once the user has dropped the measurements that cannot be recorded', async () => {
  // Answers true once, so Update leaves the editor open and the row unchanged until the function
  // that keepsOpenRows was given is called.
  const ask = vi.spyOn(fakeEditor, 'keepsOpenRows').mockReturnValueOnce(true)
  await draw(0, 'measured')
  expect([isEditorOpen(), row(0).querySelector('img')!.src]).toEqual([true, expect.stringContaining('d0')])
  ask.mock.calls[0]![0]()
  expect(isEditorOpen()).toBe(false)
  await soon(() => row(0).querySelector('img')?.src).toContain('measured')
})

test('the editor opens only with the diagram; Escape closes it unless the drawing has changed', async () => {
  // Holds t1 and also t10 to t19, whose addresses contain the same text.
  const release = hold('template/en/t1')
  await userEvent.click(await part(1, '.thumbnail'))
  expect(isEditorOpen()).toBe(false)
  await release()
  await soon(() => editor.diagram).toBe(drawing('d1'))
  editor.isDirty = true
  await userEvent.keyboard('{Escape}')
  expect([isEditorOpen(), root.hasUnsavedChanges]).toEqual([true, true])
  editor.isDirty = false
  await userEvent.keyboard('{Escape}')
  expect([isEditorOpen(), editor.diagram]).toEqual([false, ''])
  await userEvent.click(await part(2, '.thumbnail'))
  await soon(banner).toContain('Diagram load failed.')
  expect(isEditorOpen()).toBe(false)
})

test('a search whose time comes during an edit waits for its end', async () => {
  const name = await part(0, '[name=name]')
  // Fakes the timeouts alone, so the pause can be skipped while requests and frames go on as
  // usual.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  const typeInto = (input: Element, value: string) =>
    Object.assign(input, { value }).dispatchEvent(new Event('input'))
  typeInto(document.getElementById('search')!, '29')
  // Begins an edit before the pause is over; the search then marks the list as stale and leaves
  // the 30 rows alone.
  typeInto(name, 'mine')
  vi.advanceTimersByTime(1000)
  vi.useRealTimers()
  await hold('nothing')()
  expect([count(), name.isConnected]).toEqual([30, true])
  await button('Cancel').click()
  await soon(count).toBe(1)
})

test('an older answer does not replace a newer list', async () => {
  // Delays the answer to the first choice, which would bring 2 rows, beyond that to the second
  // with 28.
  const release = hold('Bends')
  await userEvent.selectOptions(document.getElementById('group')!, 'Bends')
  await userEvent.selectOptions(document.getElementById('group')!, '[Default]')
  await soon(count).toBe(28)
  await release()
  expect(count()).toBe(28)
})

test('deleting asks first, with the name as it was typed', async () => {
  await userEvent.click(await part(1, '.delete'))
  expect(document.querySelector('dialog p')!.textContent).toBe(
    'Do you want to delete the template "<b>1</b>"?',
  )
  await button('Cancel').click()
  await userEvent.click(await part(0, '.delete'))
  await button('Delete').click()
  await soon(count).toBe(29)
  expect(templates[0].templateId).toBe('t1')
})

test('what was drawn for a template that a colleague has redrawn becomes a new one, and both are shown', async () => {
  await draw(0, 'redrawn')
  const theirs = { ...templates[0]!, templateSvg: drawing('theirs') }
  templates[0] = theirs
  const number = count()
  await button('Save').click()
  await soon(banner).toContain('changed meanwhile')
  // The row has lost its id by now, so this adds a template; the list is loaded again and has 31
  // rows instead of 30.
  await button('Save').click()
  await soon(count).toBe(number + 1)
  expect([templates[0], templates.at(-1)]).toMatchObject([theirs, { templateSvg: drawing('redrawn') }])
})

test('what a colleague has redrawn stays, whether this user renames or deletes the older one that is shown', async () => {
  // The picture shows that the diagram has been read; the deletion sends it along for comparison.
  await soon(() => row(0)!.querySelector('img')).toBeTruthy()
  const old = templates[0]!
  const theirs = { ...old, templateSvg: drawing('theirs') }
  templates[0] = theirs
  await userEvent.click(await part(0, '.delete'))
  await button('Delete').click()
  await soon(banner).toContain('Unable to delete')
  await soon(() => row(0)!.querySelector('img')).toBeTruthy()
  // The window now shows the colleague's drawing and the store goes back to the older one, so what
  // was read differs from what is stored once more.
  templates[0] = old
  await userEvent.fill(await part(0, 'input'), 'Renamed')
  await button('Save').click()
  await soon(banner).toContain('changed meanwhile')
  await button('Save').click()
  await soon(() => templates.at(-1)).toMatchObject({ name: 'Renamed', templateSvg: drawing('theirs') })
  expect(templates[0]).toBe(old)
})

test('what was drawn for a template that a colleague has deleted becomes a new one', async () => {
  await draw(0, 'redrawn')
  // With its id gone from the store the first Save gets 409, and the second stores the template as
  // new.
  const [deleted] = templates.splice(0, 1)
  await button('Save').click()
  await soon(banner).toContain('deleted meanwhile')
  await button('Save').click()
  await soon(() => templates.at(-1)).toMatchObject({
    ...deleted,
    templateId: 'new',
    templateSvg: drawing('redrawn'),
  })
})

test('a window that comes back shows what was drawn, and a template that others have changed is not replaced', async () => {
  await userEvent.fill(await part(1, '[name=name]'), 'Bend')
  await userEvent.click(await part(1, '.thumbnail'))
  await vi.waitUntil(isEditorOpen)
  Object.assign(editor, { diagram: drawing('mine'), isDirty: true })
  // Turned into text and back, so the second window gets plain data and none of the first one's
  // objects.
  const left = JSON.parse(JSON.stringify(root.look()))
  Object.assign(editor, { diagram: '', isDirty: false })
  templates = templates.map((each) => (each.templateId === 't1' ? { ...each, name: 'Theirs' } : each))
  document.body.innerHTML = '<div id="container"></div>'
  root = new TemplateManagerRoot(document.getElementById('container')!, () => fakeEditor)
  await root.goOn(left)
  // Still 30, as the row that was left replaces the listed t1; saving it as a new one later makes
  // 31.
  expect([count(), root.hasUnsavedChanges]).toEqual([30, true])
  await button('Save').click()
  await soon(banner).toContain('changed meanwhile')
  await button('Save').click()
  await soon(() => templates.find(({ name }) => name === 'Bend')?.templateSvg).toContain('mine')
  expect(templates).toHaveLength(31)
})
