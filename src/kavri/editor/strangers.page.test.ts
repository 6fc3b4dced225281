import { strToU8, zipSync } from 'fflate'
import { beforeEach, expect, test, vi } from 'vitest'
import type { DiagramEditorWeb } from '../DiagramEditorWeb'
import { storedText } from '../diagram/drawing.testing'
import { getDiagramVersion } from '../diagram/storedDiagram'
import { kavri } from '../kavri'
import { agentOf, shapesIn } from '../shape/agents'
import { asLabelled } from '../shape/roles'
import { samples } from '../shape/samples.testing'
import { Topic } from '../tenum'
import { subscribe } from '../topic'
import { GeomPoint } from '../utility/GeomPoint'
import { processImage } from '../utility/UtilityImage'
import { readEntry } from './files/archives'
import { startEditor } from './host.testing'

let editor: DiagramEditorWeb
let reports: string[]

beforeEach(() => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  editor = startEditor()
  reports = []
  editor.on('exception', (error: unknown) => void reports.push(String(error)))
  subscribe(Topic.showWarningMessage, (summary) => reports.push(summary))
})

const load = (text: string) => new Promise((resolve, reject) => editor.load(text, resolve, reject))
const shapes = () => shapesIn(kavri.diagramManager.getLayer('base')!)

function paste(content: string): SVGElement {
  const value = `<svg xmlns="http://www.w3.org/2000/svg"><g>${content}</g></svg>`
  kavri.transactor.pasteClipboardContent({ type: 'shapes', value }, 0)
  return shapes().at(-1)!
}

test.each([
  ['case#', 1, 'case#'],
  ['a:b', 'x', 'a:b'],
  ['1st', { a: 1 }, '1st'],
  ['units', [{ driver: { 'first name': 'Al' } }], 'first name'],
])('the metadata key %s is refused by name', (key, value, named) => {
  editor.setDiagramMetadata(key, value)
  expect(reports).toEqual([expect.stringContaining(`"${named}"`)])
  expect(editor.getDiagramMetadata(key)).toBeNull()
})

test.each(['script', 'object', 'frame', 'style', 'parsererror', 'Straße', '案件'])(
  'a record under %s comes back',
  async (key) => {
    editor.setDiagramMetadata(key, { '2nd': 'a\nb', list: [1, { on: true }] })
    await load(storedText())
    expect(editor.getDiagramMetadata(key)).toEqual({ '2nd': 'a\nb', list: [1, { on: true }] })
  },
)

test('a key with a colon in a file is dropped, and the rest loads again', async () => {
  editor.setDiagramMetadata('case', 'x')
  await load(storedText().replace('scase="x"', 'xmlns:sa="urn:a" sa:b="1" scase="x"'))
  await load(storedText())
  expect([editor.getDiagramMetadata('a:b'), editor.getDiagramMetadata('case')]).toEqual([null, 'x'])
})

test("a word processor's line break survives cut and paste", () => {
  const label = samples.label()
  asLabelled(label)!.setTextContent('one\vtwo\x01')
  kavri.diagramManager.shapeSelectById(label.id)
  editor.executeCommand('cut')
  editor.executeCommand('paste')
  expect(shapes().map((shape) => asLabelled(shape)!.getTextContent())).toEqual(['one\ntwo'])
})

test('a paste that is unreadable or shortened says so', () => {
  paste('<g>')
  kavri.transactor.pasteClipboardContent({ type: 'text', value: 'word '.repeat(500) }, 0)
  expect(reports).toEqual([expect.stringContaining('cannot be read'), expect.stringContaining('first 2000')])
})

test.each(['kvr-s-4', 'kvr-handles', 'kvr-layer-symbols'])('the id %s is taken out of shapes', async (id) => {
  const content = `<g><defs><rect id="own"/></defs><rect id="${id}" width="5" height="5"/></g>`
  const inner = () => Array.from(shapes().at(-1)!.querySelectorAll('[id]'), (part) => part.id)
  paste(content)
  expect(inner()).toEqual(['own'])
  await load(storedText().replace('<rect width="5"', `<rect id="${id}" width="5"`))
  expect(inner()).toEqual(['own'])
})

test.each([
  ['rotate', '15'],
  ['rotate', Number.NaN],
  ['move', 5, undefined],
  ['pan', 'abc', 1],
])('%s with %s fails with 1360 and changes nothing', (command, ...values) => {
  kavri.diagramManager.shapeSelectById(samples['tool rect']().id)
  const before = storedText()
  const onError = vi.fn(() => true)
  editor.executeCommandEx(command, () => {}, onError, ...values)
  expect(onError).toHaveBeenCalledWith(expect.objectContaining({ kavriErrNbr: 1360 }))
  expect(storedText()).toBe(before)
})

test('editing a text ends when its dialog closes', async () => {
  kavri.diagramManager.shapeSelectById(samples.label().id)
  const ended: unknown[] = []
  editor.on('commandEnd', (id: unknown) => void ended.push(id))
  editor.executeCommand('editText')
  expect(ended).toEqual([])
  kavri.diagramManager.shapesUnselectAll()
  await vi.waitFor(() => expect(ended).toEqual(['editText']))
})

test('an empty diagram, trimmed, gives a blank picture', async () => {
  const address = await new Promise<string>((resolve, reject) =>
    editor.exportImage({ width: 300, height: 200, trim: true, includePrefix: true }, resolve, reject),
  )
  expect(await processImage(address)).toMatchObject({ width: 300, height: 200 })
})

test.each([
  ['bezierQuadratic', 'M0,0 Q50,100 100,0', 50],
  ['polyArc', 'M0,0 C0,100 100,100 100,0', 75],
])('a line along a %s with curves has their box, and moves whole', (kind, d, height) => {
  const line = paste(`<g kvr-agent="axial"><path kvr-role="core" kvr-agent="${kind}" d="${d}"/></g>`)
  kavri.transactor.selectedShapesOffset(10, 20)
  agentOf(line).setPrimaryColor('#FF0000')
  expect(agentOf(line).buildContextMenu(new GeomPoint(10, 20))).not.toEqual([])
  const { left, bottom, right, top } = agentOf(line).getBoundingBox()!
  expect([left, bottom, right, top, reports]).toEqual([10, 20, 110, 20 + height, []])
  const seen = line.querySelector<SVGPathElement>('[kvr-role="visibleCore"]')!
  expect(seen.getBBox().height).toBeCloseTo(height, 0)
})

test.each([
  ['more than 150 MB', 151 * 1024 ** 2, '150'],
  ['less than it holds', 1000, ''],
])('an archive that claims %s is refused', (_, claimed, message) => {
  const archive = zipSync({ 'export.xml': strToU8(Array.from({ length: 300_000 }, (_, at) => at).join()) })
  const directory = archive.findLastIndex(
    (byte, at) => byte === 0x50 && archive[at + 1] === 0x4b && archive[at + 2] === 1,
  )
  new DataView(archive.buffer).setUint32(directory + 24, claimed, true)
  expect(() => readEntry(archive, () => true)).toThrow(message)
})

test('a TIFF file of a few bytes that claims 20,000 by 20,000 pixels is not decoded', async () => {
  const side = (tag: number) => [tag, 1, 3, 0, 1, 0, 0, 0, 0x20, 0x4e, 0, 0]
  const bytes = [0x49, 0x49, 42, 0, 8, 0, 0, 0, 2, 0, ...side(0), ...side(1), 0, 0, 0, 0]
  const address = `data:image/tiff;base64,${btoa(String.fromCharCode(...bytes))}`
  await expect(processImage(address)).rejects.toThrow('20000 by 20000')
})

/** Searched anew from each tag, it would outlast any test. */
test('the version is found behind millions of start tags on one line', () => {
  expect(getDiagramVersion(`${'<svg '.repeat(2_000_000)}\n<svg diagramVersion="7">`)).toBe(7)
})

test('zooming out makes the first text no larger than 30 in', () => {
  for (let step = 0; step < 10; step++) editor.executeCommand('zoomOut')
  kavri.diagramManager.ensureDefaultTextHeight()
  expect(kavri.diagramManager.getDefaultTextSize()).toBe(30)
})
