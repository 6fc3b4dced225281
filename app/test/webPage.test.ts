import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { type Browser, chromium, type Page, type Route } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, onTestFinished, test, vi } from 'vitest'
import { answer } from '../../examples/server.mjs'
import { buildOutdated } from '../../tools/build.mjs'
import { launchOptions } from '../../tools/testBrowser.mjs'
import type { Editor } from '../src/windows/editorApi'

// The built engine in a host's page, which has no security policy to stop anything.

declare const editor: Editor

const PAGE = `<!doctype html>
  <style>html, body, #editor { height: 100%; margin: 0 }</style>
  <script src="/editor/DiagramEditor.js"></script>
  <div id="editor" is="diagram-editor" data-diagram-editor-user-id="a" data-diagram-editor-service="/service"></div>`

const TYPES: Record<string, string> = { html: 'text/html', css: 'text/css', svg: 'image/svg+xml' }
/** What was asked for that is neither the page's nor the editor's. */
const strays: string[] = []

function contentOf(path: string): Promise<Buffer> | string | undefined {
  if (path === '/page.html') return PAGE
  if (path === '/service/info') return '{"productVersion":"25.0"}'
  if (path.startsWith('/editor/'))
    return readFile(new URL(`../resources/editor/dist${path.slice(7)}`, import.meta.url))
  if (path !== '/favicon.ico' && !path.startsWith('/service/')) strays.push(path)
  return undefined
}

const server = createServer(async ({ url = '' }, response) => {
  const path = url.replace(/\?.*/, '')
  const content = await Promise.resolve(contentOf(path)).catch(() => undefined)
  const type = TYPES[path.replace(/.*\./, '')] ?? 'text/plain'
  response.writeHead(content ? 200 : 404, { 'Content-Type': `${type}; charset=utf-8` }).end(content)
})
const origin = () => `http://127.0.0.1:${(server.address() as AddressInfo).port}`
let browser: Browser

beforeAll(async () => {
  await Promise.all([buildOutdated(), once(server.listen(0, '127.0.0.1'), 'listening')])
  browser = await chromium.launch(launchOptions)
})

afterAll(async () => {
  await browser.close()
  server.close()
})

async function openPage(locale: string) {
  const page = await browser.newPage({ locale })
  page.setDefaultTimeout(inject('patience').test)
  await page.addInitScript('print = () => { top.printed = document.body.innerHTML }')
  await page.goto(`${origin()}/page.html`)
  await page.waitForFunction('typeof editor.editor === "object"')
  await page.evaluate('void (editor = editor.editor)')
  return page
}

test('a hostile file asks for nothing, whether it is loaded, clicked, printed or exported', async () => {
  const at = (name: string) => `${origin()}/${name}`
  const file = `<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" diagramVersion="13">
    <style>@import url(${at('import')});</style><g data-dojo-attach-point="viewport"><g kvr-agent="layer">
    <metadata nversion="2" slayer="base" style="display:block;cursor:url(${at('cursor')}),auto" fill="url(${at('paint')}#a)">
      <rect width="9" height="9" style="background:url(${at('inside')})" mask="url(${at('mask')}#a)"/></metadata>
    <a href="${at('link')}" ping="${at('ping')}" target="_blank">
      <rect width="900" height="900" fill="red" filter="u\\72l(${at('escaped')}#a)" onclick="fetch('${at('click')}')"/></a>
    <image width="9" height="9" xlink:href="${at('picture')}"><set attributeName="href" to="${at('set')}"/></image>
    <use href="${at('use')}#a"/><filter id="f"><feImage href="${at('filter')}"/></filter>
    <rect width="9" height="9" filter="url(#f)" style="mask-image:image-set('${at('set-of-images')}' 1x)"/>
    <foreignObject><img xmlns="http://www.w3.org/1999/xhtml" src="${at('foreign')}"/></foreignObject>
    </g></g></svg>`
  const page = await openPage('en-US')
  await page.evaluate((text) => new Promise((done, failed) => editor.load(text, done, failed)), file)
  await page.locator('#kavriContent rect[fill="red"]').click()
  await page.evaluate(() => new Promise((done, failed) => editor.exportImage({}, done, failed)))
  await page.getByRole('button', { name: 'Print' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Print' }).click()
  expect(await (await page.waitForFunction('window.printed')).jsonValue()).toContain('<image')
  await page.evaluate((address) => fetch(address).then(() => {}), at('last'))
  expect([strays.splice(0), page.context().pages().length]).toEqual([['/last'], 1])
})

test.each([
  ['it-IT', 'Salva', 'diagramma.svg', ['12 piedi 6 pollici', '3,81 m']],
  ['es-ES', 'Guardar', 'diagrama.svg', ['12 pies 6 pulgadas', '3,81 metros']],
  ['zh-TW', '儲存', '圖表.svg', ['12呎 6英寸', '12腳 6英寸', '381厘米']],
  ['ar-EG', 'حفظ', 'مخطط.svg', ['12 ق 6 ب', '3.81 م']],
  ['es-MX', 'Save', 'diagram.svg', ['12 ft 6 in']],
])('in %s "%s" offers %s, and %j are 150 in', async (locale, save, name, typed) => {
  const page = await openPage(locale)
  const download = page.waitForEvent('download')
  await page.getByRole('button', { name: save }).click()
  expect((await download).suggestedFilename()).toBe(name)
  const feet = (read: string, text: string) => page.evaluate(`kavri.Measurement.${read.replace('%', text)}`)
  for (const text of typed) expect(await feet(`parse('%', { uom: 'feetAndInches' })`, text)).toBe(12.5)
  expect(await feet(`parseStored('%', 'feetAndInches')`, '3.81 meters')).toBe(12.5)
})

test('a label stands on the same side of its point in a right-to-left page', async () => {
  const file = `<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="13"><g data-dojo-attach-point="viewport">
    <g kvr-agent="layer"><metadata nversion="2" slayer="base"/><text x="10" text-anchor="start">12</text></g></g></svg>`
  const page = await openPage('ar-EG')
  await page.evaluate('document.dir = "rtl"')
  await page.evaluate((text) => new Promise((done, failed) => editor.load(text, done, failed)), file)
  const label = page.locator('#kavriContent text[x="10"]')
  expect(await label.evaluate((text: SVGTextElement) => text.getBBox().x)).toBeCloseTo(10, 0)
})

test("an editor that is destroyed while a handle is dragged leaves nothing over the host's page", async () => {
  const page = await openPage('en-US')
  const dragTo = async (x: number, y: number) => {
    await page.mouse.down()
    await page.mouse.move(x, y, { steps: 3 })
  }
  await page.locator('#kavri-overlay').waitFor({ state: 'hidden' })
  await page.evaluate('editor.executeCommand("draw_rect")')
  await page.mouse.move(300, 300)
  await dragTo(500, 450)
  await page.mouse.up()
  await page.waitForFunction('kavri.diagramManager.areShapesSelected()')
  await dragTo(560, 500)
  expect(await page.evaluate('editor.destroy(), document.elementFromPoint(560, 500).localName')).toBe('body')
})

async function drawIn(page: Page) {
  await page.getByRole('tab', { name: 'Draw' }).click()
  for (const id of ['shapeMenu', 'rect']) await page.click(`#kvr-tbar-${id}`)
  await page.mouse.move(200, 500)
  await page.mouse.down()
  await page.mouse.move(300, 600, { steps: 3 })
  await page.mouse.up()
}

async function openExample(example: string) {
  const page = await browser.newPage()
  await page.goto(example)
  await page.locator('#kavri-overlay').waitFor({ state: 'hidden' })
  await page.getByText('Harbor Road', { exact: true }).waitFor()
  const save = page.getByRole('button', { name: 'Save to the record' })
  return { page, draw: () => drawIn(page), save, state: page.getByRole('status') }
}

async function serveExample() {
  const example = createServer(answer)
  await once(example.listen(0, '127.0.0.1'), 'listening')
  onTestFinished(() => void example.close())
  return `http://127.0.0.1:${(example.address() as AddressInfo).port}/`
}

test('the example: a diagram is unsaved until its record has it, and nobody replaces a newer one', async () => {
  const example = await serveExample()
  const [mine, other] = [await openExample(example), await openExample(example)]
  await mine.draw()
  const stop = (route: Route) => (route.request().method() === 'PUT' ? route.abort() : route.continue())
  await mine.page.route('**/records/*', stop)
  await mine.save.click()
  await mine.state.getByText('Failed to fetch').waitFor()
  const question = mine.page.waitForEvent('dialog')
  mine.page.reload().catch(() => {})
  expect((await question).type()).toBe('beforeunload')
  await (await question).dismiss()
  await mine.page.unroute('**/records/*', stop)
  await mine.save.click()
  await vi.waitUntil(() => mine.save.isDisabled())

  // Who has drawn the very same isn't bothered.
  for (const _ of [1, 2]) await other.draw()
  await other.save.click()
  await other.state.getByText('Somebody else').waitFor()
  expect(await other.save.isEnabled()).toBe(true)
})

const RECORD = '**/records/1'

test.each<[string, string, (route: Route) => Promise<void>]>([
  ['is lost on its way', 'Failed to fetch', (route) => route.fetch().then(() => route.abort())],
  ['is a page to sign in', 'signed out', (route) => route.fulfill({ body: '<form>' })],
  [
    'comes from elsewhere',
    'signed out',
    (route) => route.fulfill({ status: 303, headers: { Location: '/records/2' } }),
  ],
])(
  'the example: when the answer %s, the diagram stays unsaved, and is saved the next time',
  async (_, message, reply) => {
    const { page, draw, save, state } = await openExample(await serveExample())
    await draw()
    await page.route(RECORD, reply)
    await save.click()
    await state.getByText(message).waitFor()
    await page.unroute(RECORD)
    await draw()
    await save.click()
    await vi.waitUntil(() => save.isDisabled())
  },
)

test('the example: a new diagram can start with a template', async () => {
  const { page } = await openExample(await serveExample())
  await page.getByRole('button', { name: 'Erase' }).click()
  await page.getByText('Start with a template').click()
  await page.getByPlaceholder('Search').first().fill('runway')
  await page.getByText('Airfield', { exact: true }).waitFor()
  await page.getByText('School', { exact: true }).waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'Select', exact: true }).click()
  await page.getByText('Start with a template').waitFor({ state: 'hidden' })
})

const TABS = `<!doctype html>
  <script defer src="/editor/_DiagramEditor.js"></script>
  <div id="tab" style="height: 90vh"></div>
  <script type="module">
    import { openDiagram } from '/openDiagram.js'
    window.show = (address) => { window.diagram = openDiagram(tab, address) }
  </script>`

test('the example: what was left unsaved is saved with its record, even before its tab is opened', async () => {
  const page = await browser.newPage()
  const address = await serveExample()
  await page.route(address, (route) => route.fulfill({ body: TABS, contentType: 'text/html' }))
  await page.goto(address)
  const sent: string[] = []
  page.on('request', (request) => request.method() === 'PUT' && sent.push(new URL(request.url()).pathname))
  await page.evaluate('show("/records/tabs")')
  await page.waitForFunction('diagram.editor')
  await page.locator('#kavri-overlay').waitFor({ state: 'hidden' })
  await page.evaluate('diagram.save()')
  await drawIn(page)
  // Many pages replace their content and tell nobody.
  await page.evaluate('tab.replaceChildren(); tab.hidden = true; show("/records/other")')
  await page.evaluate('diagram.save()')
  expect(sent).toEqual([])
  await page.evaluate('diagram.close(); show("/records/tabs")')
  expect(await page.evaluate('diagram.save().then(() => diagram.isUnsaved())')).toBe(false)
  expect(sent).toEqual(['/records/tabs'])
})

test("in Windows' high contrast the chosen tab and section stand out, and pictures have a light ground", async () => {
  const page = await openPage('en-US')
  await page.locator('#kavri-overlay').waitFor({ state: 'hidden' })
  await page.emulateMedia({ forcedColors: 'active', colorScheme: 'dark' })
  const grounds = (selector: string) =>
    page.locator(selector).evaluateAll((all) => all.map((one) => getComputedStyle(one).backgroundColor))
  // The browser changes to these colors by and by.
  await vi.waitFor(async () => {
    const [tab, other] = await grounds('#kavriHeader [role=tab]')
    expect(await grounds('.navElem')).toEqual([tab, other, other, other])
    expect(tab).not.toBe(other)
    expect(new Set(await grounds('[id^="kvr-tbar-btn-"]'))).toEqual(new Set(['rgb(255, 255, 255)']))
  })
})
