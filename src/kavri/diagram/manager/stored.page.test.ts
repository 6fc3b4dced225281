import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { LoadDiagram } from '../../command/LoadDiagram'
import { kavri } from '../../kavri'
import { samples } from '../../shape/samples.testing'
import { Topic, TransactionType } from '../../tenum'
import { publish, subscribe } from '../../topic'
import { openTestDrawing, storedText } from '../drawing.testing'
import { testShapes } from '../shapes.testing'

beforeEach(() => {
  openTestDrawing()
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  kavri.diagramManager.setActiveLayer('symbols')
  kavri.transactor.shapeAddOrdered(testShapes.circle(300, 0))
})

const live = () => kavri.diagramManager.viewport.outerHTML
const empty = (agent: string, name: string, display = '') =>
  `<g kvr-agent="${agent}"${display}><metadata slayer="${name}" nversion="2"/></g>`
const cluster = (core: string) =>
  '<g kvr-agent="cluster"><metadata sstrokePattern="solid" bautoNumber="false" ' +
  `stextHorizontalAlign="center" stextVerticalAlign="middle" nversion="3"/>${core}</g>`

test('the stored text is what other versions of the editor read', () => {
  const lines = [
    '<?xml version="1.0" encoding="UTF-8"?>',
    '<!--Varnolt diagram-->',
    '<svg xmlns="http://www.w3.org/2000/svg" xmlns:xlink="http://www.w3.org/1999/xlink" width="100%"' +
      ' height="100%" overflow="hidden" diagramVersion="13" viewBox="0 -50 300 50">',
    '<defs><clipPath id="diagram-clipPath-#"><rect x="0" y="0" width="300" height="50"/></clipPath></defs>',
    '<g transform="matrix(1 0 0 1 0 0)">',
    '<g data-dojo-attach-point="viewport" fill="#FFFFFF" stroke="#000000" stroke-width="1"' +
      ' stroke-linecap="round" stroke-linejoin="round" text-anchor="middle" font-family="Arial"' +
      ' clip-path="url(#diagram-clipPath-#)" transform="matrix(1 0 0 -1 0 0)">' +
      '<metadata nversion="1" sstrokePattern="solid"/>' +
      empty('mapLayer', 'map') +
      '<g kvr-agent="layer"><metadata slayer="base" nversion="2"/>' +
      cluster('<rect x="0" y="0" rx="0" ry="0" width="100" height="50" kvr-role="core"/>') +
      '</g>' +
      empty('layer', 'structures') +
      '<g kvr-agent="layer"><metadata slayer="symbols" nversion="2"/>' +
      cluster('<circle kvr-agent="circle" cx="300" cy="0" r="50" kvr-role="core"/>') +
      '</g>' +
      empty('measurementLayer', 'measurement', ' display="none"') +
      empty('viewsLayer', 'views', ' display="none"') +
      '</g>',
    '</g>',
    '</svg>',
  ]
  const zoomTo = { left: 0, top: 50, width: 300, height: 50 }
  const text = storedText({ zoomTo })
    .replace(/>\s+</g, '>\n<')
    .replaceAll(/(clipPath-)\d+/g, '$1#')
  expect(text.split('\n')).toEqual(lines)
})

test("line width and text size are the file's, else the user's, never those of the drawing before", () => {
  const { diagramManager, userSettings } = kavri
  onTestFinished(() => void Object.assign(kavri, { userSettings }))
  const styles = () => ['stroke-width', 'font-size'].map((name) => diagramManager.viewport.getAttribute(name))
  const styled = storedText().replace(' stroke-width="1"', ' stroke-width="7" font-size="99"')
  const plain = styled.replace(' stroke-width="7" font-size="99"', '')
  const load = (text: string) => {
    diagramManager.diagramLoad(text)
    return styles()
  }
  expect([load(styled), load(plain)]).toEqual([
    ['7', '99'],
    ['1', null],
  ])
  kavri.userSettings = { strokeWidth: '3 in', textSize: '12 in' }
  expect([load(plain), load(styled)]).toEqual([
    ['3', '12'],
    ['7', '99'],
  ])
  diagramManager.eraseDiagram()
  expect(styles()).toEqual(['3', '12'])
})

test('a stored diagram loads into the same drawing', () => {
  const text = storedText()
  const drawing = live()
  expect(kavri.diagramManager.diagramLoad(text)).toBe(true)
  kavri.diagramManager.setActiveLayer('symbols')
  expect(live()).toBe(drawing)
  expect(storedText()).toBe(text)
  expect(kavri.diagramManager.isDiagramDirty()).toBe(false)
  expect(kavri.transactor.getEnableUndo()).toBe(false)
})

test.each([
  ['no version', '<svg width="1"/>', undefined, 1050],
  ['a version on a later line', '<svg \ndiagramVersion="13">', undefined, 1050],
  ['the first version', '<svg diagramVersion="1">', 1, 1030],
  ['the oldest that is read', `<svg diagramVersion='2'>`, 2, undefined],
  ['the current one', '<?xml?>\n<svg width="1" diagramVersion="13">', 13, undefined],
  ['a newer one', '<svg diagramVersion="14">', 14, 1040],
  ['a text that speaks of one', '<svg diagramVersion="12"><text>diagramVersion="99"</text>', 12, undefined],
])('version: %s', (_, text, version, errorNumber) => {
  const manager = kavri.diagramManager
  expect(manager.getDiagramVersion(text)).toBe(version)
  expect(manager.checkDiagramVersion(version)?.kavriErrNbr).toBe(errorNumber)
})

test.each([
  ['malformed', (text: string) => text.slice(0, -10)],
  ['no drawing', () => '<diagram diagramVersion="13"/>'],
  ['no viewport', (text: string) => text.replace('data-dojo-attach-point', 'id')],
  ['no layers', (text: string) => text.replaceAll('slayer=', 'sname=')],
  [
    'a failure halfway',
    (text: string) => {
      const failure = subscribe(Topic.showEmptyDiagramInfo, () => {
        failure.remove()
        throw new Error('broken')
      })
      return text
    },
  ],
])('a load that fails leaves everything as it was: %s', (_, spoil) => {
  const manager = kavri.diagramManager
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  manager.shapeSelectById('kvr-s-2')
  manager.setDiagramMetadata('case', '4711')
  const before = manager.svgroot.cloneNode(true)
  expect(manager.diagramLoad(spoil(storedText()))).toBe(false)
  expect(log).toHaveBeenCalledOnce()
  log.mockRestore()
  expect(manager.svgroot.isEqualNode(before)).toBe(true)
  expect([manager.idsSelectedShapes, manager.getActiveLayerName()]).toEqual([['kvr-s-2'], 'symbols'])
  expect(manager.isDiagramDirty()).toBe(true)
  kavri.transactor.transactionUndo()
  expect(manager.findById('kvr-s-2')).toBeNull()
})

test('of two layers with one name, none is left behind', () => {
  const text = storedText().replace('slayer="symbols"', 'slayer="base"')
  expect(kavri.diagramManager.diagramLoad(text)).toBe(true)
  const tags = Array.from(kavri.diagramManager.getLayer('base')!.children, ({ tagName }) => tagName)
  expect(tags).toEqual(['metadata', 'g', 'g'])
})

test('a shape beyond the canvas leaves the others as large as they are', () => {
  const text = storedText().replace('cx="300"', 'cx="3e9"')
  expect(kavri.diagramManager.diagramLoad(text)).toBe(true)
  expect(kavri.diagramManager.getDiagramBBox().right).toBeLessThan(200_000)
})

test('text with characters that XML forbids can be read again', () => {
  const [shape] = kavri.diagramManager.getLayer('base')!.querySelectorAll('rect')
  shape.setAttribute('data-note', 'a\u000bb\ud800c')
  const text = storedText()
  expect(kavri.diagramManager.diagramLoad(text)).toBe(true)
  expect(storedText()).toContain('data-note="a bc"')
})

test('starting over is undone whole, as often as one likes', () => {
  const manager = kavri.diagramManager
  manager.setDiagramMetadata('case', '4711')
  manager.setDefaultTextSize(24)
  const before = [live(), manager.svgroot.getAttribute('kvr-idshapenext'), manager.getActiveLayerName()]
  const state = () => [live(), manager.svgroot.getAttribute('kvr-idshapenext'), manager.getActiveLayerName()]
  publish(Topic.cmdEraseAndStartOver)
  const after = state()
  expect(manager.isDiagramEmpty()).toBe(true)
  expect(manager.getDiagramMetadata('case')).toBe('4711')
  for (let round = 0; round < 2; round++) {
    publish(Topic.cmdUndo)
    expect(state()).toEqual(before)
    publish(Topic.cmdRedo)
    expect(state()).toEqual(after)
  }
})

test('shapes that a redo brings back after starting over keep their ids to themselves', () => {
  publish(Topic.cmdEraseAndStartOver)
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  for (const step of [Topic.cmdUndo, Topic.cmdUndo, Topic.cmdRedo, Topic.cmdRedo]) publish(step)
  expect(kavri.diagramManager.findById(kavri.diagramManager.getNextShapeId())).toBeNull()
})

test("the undo of a load brings back the host's notes, the line width, and that the diagram was not stored", () => {
  kavri.diagramManager.setDiagramMetadata('case', '4711')
  const before = storedText()
  const command = new LoadDiagram()
  const load = (text: string, onLoaded: () => void) => kavri.diagramManager.diagramLoad(text) && onLoaded()
  const record = () => kavri.transactor.run(TransactionType.loadDiagram, () => [command])
  command.execute(
    load,
    before.replace('stroke-width="1"', 'stroke-width="3"').replace('4711', '4712'),
    record,
    () => {},
  )
  const loaded = storedText()
  expect(loaded).toMatch(/4712.*stroke-width="3"/s)
  for (let round = 0; round < 2; round++) {
    publish(Topic.cmdUndo)
    expect([storedText(), kavri.diagramManager.isDiagramDirty()]).toEqual([before, true])
    publish(Topic.cmdRedo)
    expect(storedText()).toBe(loaded)
  }
})

test('the stored diagram says where on earth its middle lies', () => {
  const location = { latitude: 60, longitude: 10, ptPin: { x: 0, y: 0 } }
  kavri.transactor.setLocation(location)
  // A thousandth of a degree along the equator.
  const side = 2 * 4382.657
  kavri.diagramManager.diagramLoad(storedText({ zoomTo: { left: 0, top: side, width: side, height: side } }))
  expect(kavri.diagramManager.getDiagramMetadata('location')).toMatchObject({
    latitude: expect.closeTo(60.001, 7),
    longitude: expect.closeTo(10.002, 7),
  })
})

test('a map that came with a file is stored, left out on request, and erased', () => {
  const map =
    '<metadata slayer="map" nversion="2"><mapConfiguration stype="aerial"/></metadata><g kvr-role="map"/>'
  kavri.diagramManager.diagramLoad(storedText().replace('<metadata slayer="map" nversion="2"/>', map))
  const hasMap = (text: string) => text.includes('kvr-role="map"')
  expect([storedText(), storedText({ suppressMap: true })].map(hasMap)).toEqual([true, false])
  publish(Topic.cmdEraseAndStartOver)
  expect(kavri.diagramManager.isDiagramEmpty()).toBe(true)
})

test('a hidden editor stores all of what was loaded since it was hidden', () => {
  const manager = kavri.diagramManager
  const text = storedText().replace('cx="300"', 'cx="3000"')
  manager.storeDiagramBBox()
  manager.hide()
  manager.svgroot.parentElement!.style.display = 'none'
  manager.diagramLoad(text)
  expect(manager.getDiagramOutputBBox({})!.right).toBeGreaterThan(3050)
  expect(manager.svgroot.parentElement!.id).toBe('kavri-editor-main')
})

test('a diagram of an older version loads upgraded, without its lassos', () => {
  samples.lasso()
  const text = storedText().replace('diagramVersion="13"', 'diagramVersion="12"')
  const lassos = () => kavri.diagramManager.svgroot.querySelectorAll('[kvr-agent="lasso"]').length
  expect([kavri.diagramManager.diagramLoad(text), lassos()]).toEqual([true, 1])
  expect([kavri.diagramManager.diagramLoad(text, true), lassos()]).toEqual([true, 0])
})

test('a watermark lies in the output, above the drawing, and never on the screen', () => {
  const before = live()
  const text = storedText({ watermarkText: 'Draft' })
  expect(text).toMatch(/<g kvr-agent="watermarkLayer">.*>Draft<\/text><\/defs><g><use /)
  expect(text.indexOf('watermarkLayer')).toBeGreaterThan(text.indexOf('viewsLayer'))
  expect(live()).toBe(before)
  expect(document.body.textContent).not.toContain('Draft')
})

test('storing leaves nothing behind in the page', () => {
  const page = document.body.outerHTML
  storedText()
  storedText({ image: true })
  expect(document.body.outerHTML).toBe(page)
})

test("a file can't use the editor's own marks: what is on the screen is on paper and in the file", () => {
  const { body } = document
  body.classList.add('kavriEditor')
  onTestFinished(() => body.classList.remove('kavriEditor'))
  const marks = [
    'class="hidden"',
    'data-kvr-serialize="false"',
    'class="kvr-selection-line"',
    'class="kavriDndTarget"',
  ]
  const shapes = marks.map((mark, i) => cluster(`<rect x="${i}" y="0" width="9" height="9" ${mark}/>`))
  const whole = `<g kvr-agent="cluster" data-kvr-serialize="false" class="hidden"><rect kvr-role="core" x="90" width="9" height="9"/></g>`
  const layer = '<g kvr-agent="layer"><metadata slayer="base" nversion="2"/>'
  const text = storedText().replace(layer, layer + shapes.join('') + whole)
  expect(kavri.diagramManager.diagramLoad(text)).toBe(true)
  expect(live()).not.toMatch(/class="(hidden|kavriDndTarget|kvr-selection-line)"/)
  expect(storedText().match(/width="9"/g)).toHaveLength(5)
})
