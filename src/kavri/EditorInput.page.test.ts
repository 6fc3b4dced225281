/*
 * Drives the editor's file commands and load methods in a real page, from an in-memory file to the
 * shapes, dialogs and events that come of it. The helpers build diagram texts and zipped
 * casebooks, and read the result back from the viewport of the shared kavri object, so a test has
 * to start its editor before it asks for shapes or colours. Reading and converting run
 * asynchronously, hence nearly every check waits for a visible result. Where two loads or imports
 * overlap, the test itself decides which one finishes first.
 */
import { strToU8, zipSync } from 'fflate'
import { expect, test, vi } from 'vitest'
import { startEditor } from './editor/host.testing'
import { kavri } from './kavri'
import { Topic } from './tenum'
import { subscribe } from './topic'

/** A diagram with one rectangle, whose colour tells it from others. */
function diagram(color: string, more = ''): string {
  // The layer name "base" has to match the selector in shapes(), and the text "13" is what the
  // version tests swap for "14". The extra text goes into the rect tag unescaped, so it can carry
  // whole attributes.
  return `<svg xmlns="http://www.w3.org/2000/svg" diagramVersion="13" viewBox="0 0 9 9">
  <g><g data-dojo-attach-point="viewport"><g kvr-agent="layer"><metadata slayer="base" nversion="2"/>
  <rect x="0" y="0" width="90" height="90" fill="${color}" ${more}/></g></g></g></svg>`
}

/**
 * zipSync wants bytes for each entry, so the texts are encoded first. The outer Uint8Array copies
 * the result into a plain ArrayBuffer, which the return type promises and the File constructor
 * accepts.
 */
function archive(entries: Record<string, string>): Uint8Array<ArrayBuffer> {
  return new Uint8Array(zipSync(Object.fromEntries(Object.entries(entries).map(([k, v]) => [k, strToU8(v)]))))
}

/**
 * The text is put in as it stands: a diagram has to come escaped or in a CDATA section, or its
 * tags would become elements of the casebook.
 */
const casebook = (text: string) => `<casebook><a><diagramSvg>${text}</diagramSvg></a></casebook>`
/**
 * The ampersand has to go first. In the other order "<" would turn into "&lt;" and then into
 * "&amp;lt;".
 */
const escaped = (text: string) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;')
/**
 * Only direct children of the base layer count, so a rect nested deeper or drawn elsewhere in the
 * viewport does not disturb the colours.
 */
const shapes = () => kavri.diagramManager.viewport.querySelectorAll<SVGElement>('#kvr-layer-base > rect')
const colors = () => Array.from(shapes(), (shape) => shape.getAttribute('fill'))
/**
 * Runs of white space shrink to one blank, so line breaks in a dialog's markup do not matter.
 * Without such a dialog the result is undefined, which the test of slow files relies on.
 */
const dialogText = (id: string) => document.getElementById(id)?.textContent.replace(/\s+/g, ' ')

const red = diagram('red')
/**
 * Two diagrams of different colours show which one is opened: the first in the manifest, 7, which
 * is red.
 */
const workbook = {
  'manifest.json': '{"Diagrams":["7","8"]}',
  'diagrams/7/diagram.svg': red,
  'diagrams/8/diagram.svg': diagram('blue'),
}

// The names cover an extension in capitals, no extension and one that does not tell the content,
// so the last three rows need the content itself to be recognised. The casebooks hold their
// diagram once escaped and once as CDATA.
test.each([
  ['Plan.SVG', red],
  ['plan.svg', diagram('red', 'onload="alert(1)" style="fill:url(http://example.org/x)"')],
  ['scene.ruvm', archive({ 'export.xml': casebook(escaped(red)) })],
  ['scene.pxam', archive({ 'export.xml': casebook(`<![CDATA[${red}]]>`) })],
  ['book.ujbx', archive(workbook)],
  ['no extension', red],
  ['scene.zip', archive({ 'export.xml': casebook(escaped(red)) })],
  ['scene', archive(workbook)],
])('%s is opened as one step', async (name, content) => {
  const editor = startEditor()
  editor.executeCommand('loadDiagramFile', new File([content], name))
  await vi.waitFor(() => expect(colors()).toEqual(['red']))
  expect(shapes()[0]!.getAttributeNames()).not.toContain('onload')
  expect(shapes()[0]!.getAttributeNames()).not.toContain('style')
  // A single undo has to empty the layer again; a load that took two steps would leave something
  // of it behind.
  editor.executeCommand('undo')
  expect(colors()).toEqual([])
})

const corrupt = 'This casebook is invalid or corrupt and cannot be loaded.'

// Each message is only a part of the dialog's text. In the last row the file name contains a tag:
// it shows up in textContent only if the dialog treats the name as text and not as markup.
test.each([
  ['plan.svg', '<svg diagramVersion="13">', 'Diagram load failed. The diagram is invalid.'],
  ['plan.svg', red.replace('"13"', '"14"'), 'created by a newer version of the editor.'],
  ['plan', red.replace('"13"', '"14"'), 'created by a newer version of the editor.'],
  ['broken.ruvm', 'PK no archive', 'broken.ruvm could not be loaded.'],
  ['empty.ruvm', archive({ 'export.xml': '<a/>' }), 'This mobile casebook does not contain a diagram.'],
  ['book.ujbx', archive({ 'manifest.json': '{}' }), corrupt],
  ['map.KMZ', 'no archive', 'The file is damaged, or no map file.'],
  ['map.kml', '<kml><NetworkLink/></kml>', 'The file only links to places'],
  ['map.KMZ', archive({ 'DOC.TXT': '<kml/>' }), 'The file is damaged, or no map file.'],
  ['<b>map.kml', '<kml>', '<b>map.kml could not be loaded.'],
])('%s that holds %s is refused, and the diagram stays', async (name, content, message) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const editor = startEditor()
  // Green is in no file of the table, so finding it at the end proves that the refused file
  // replaced nothing.
  editor.load(diagram('green'), () => {}, console.error)
  // The extension picks the command, whatever its case: map.KMZ goes to the map import,
  // broken.ruvm to the diagram loader.
  const isMap = /\.km[lz]$/i.test(name)
  editor.executeCommand(isMap ? 'importKMLFile' : 'loadDiagramFile', new File([content], name))
  await vi.waitFor(() => expect(dialogText('kvr-load-failure-dialog')).toContain(message))
  expect(colors()).toEqual(['green'])
})

test('a casebook that is no XML is reported to the log', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const editor = startEditor()
  const reports: unknown[] = []
  // The listener keeps the second and the fifth argument of the event. As both go into one flat
  // list, the comparison below also fails if the exception is reported twice.
  editor.on(
    'exception',
    (_error: Error, number: number, ...rest: unknown[]) => void reports.push(number, rest[2]),
  )
  editor.executeCommand('loadDiagramFile', new File([archive({ 'export.xml': '<a>' })], 'scene.wytm'))
  await vi.waitFor(() => expect(dialogText('kvr-invalid-casebook-dialog')).toContain(corrupt))
  expect(reports).toEqual([1350, true])
})

/**
 * An own size property hides the real one, so no large file has to be made. 150 * 1024 * 1024 is
 * 157286400, and one byte more is the smallest size that must be refused.
 */
const largeFile = (name: string) => Object.defineProperty(new File([red], name), 'size', { value: 157286401 })

test.each([
  ['loadDiagramFile', ['large.svg']],
  ['importImageFile', ['one.png', 'two.jpg']],
  ['importKMLFile', ['large.kml']],
])('%s reads no file above 150 MB, and names all', async (id, names) => {
  const editor = startEditor()
  // All files go into one command, and one message has to name them together, as in "one.png,
  // two.jpg could not be loaded."
  editor.executeCommand(id, ...names.map(largeFile))
  const message = `${names.join(', ')} could not be loaded. Diagram files larger than 150 megabytes cannot be loaded.`
  await vi.waitFor(() => expect(dialogText('kvr-load-failure-dialog')).toContain(message))
})

test.each(['scene.ruv', 'scene.xyz'])('%s is converted by the host', async (name) => {
  const editor = startEditor()
  const given: unknown[] = []
  // What the handler resolves to is loaded as the diagram, so the red rectangle proves that the
  // answer was used.
  editor.on('convertLegacyDiagram', async (content: unknown) => {
    given.push(content)
    return red
  })
  editor.executeCommand('loadDiagramFile', new File(['older'], name))
  await vi.waitFor(() => expect(colors()).toEqual(['red']))
  // The host gets the bytes as a base64 data URL, not as text. The file has no type, hence the
  // general application/octet-stream.
  expect(given).toEqual([`data:application/octet-stream;base64,${btoa('older')}`])
})

test.each([
  ['converted', 'scene.ruv'],
  ['read', 'scene.svg'],
])('a file that is slowly %s takes no newer diagram away, and nobody is told', async (_, name) => {
  const editor = startEditor()
  const reported = vi.fn()
  editor.on('exception', reported)
  let go = () => {}
  const slow = new Promise<void>((resolve) => (go = resolve))
  // One function stands in for both slow ways: as the host's converter for scene.ruv, and as the
  // file's own text method for scene.svg. Both wait until go() is called.
  const readSlowly = vi.fn(() => slow.then(() => diagram('green')))
  editor.on('convertLegacyDiagram', readSlowly)
  const file = Object.assign(new File(['older'], name), { text: readSlowly })
  editor.executeCommand('loadDiagramFile', file)
  // The older load has to be under way before the newer one starts; otherwise the two would not
  // overlap.
  await vi.waitFor(() => expect(readSlowly).toHaveBeenCalled())
  editor.executeCommand('loadDiagramFile', new File([red], 'newer.svg'))
  await vi.waitFor(() => expect(colors()).toEqual(['red']))
  go()
  // A timer runs after the promise callbacks that are already queued, so the late green diagram
  // has had its chance to appear before the check.
  await new Promise((resolve) => setTimeout(resolve))
  expect([colors(), dialogText('kvr-load-failure-dialog'), reported.mock.calls]).toEqual([
    ['red'],
    undefined,
    [],
  ])
})

// Here the answers come in the order of the requests: green shows for a while, then red replaces
// it, and neither load fails.
test('the diagram that was asked for last stays, also when an older one is converted before it', async () => {
  const editor = startEditor()
  const answers: ((text: string) => void)[] = []
  editor.on('convertLegacyDiagram', () => new Promise((resolve) => answers.push(resolve)))
  const fail = vi.fn()
  for (const name of ['first', 'second']) editor.load(`data:,${name}`, () => {}, fail)
  for (const [index, color] of ['green', 'red'].entries()) {
    // The answers are collected in the order in which the host was asked, so index 0 belongs to
    // "first".
    answers[index]!(diagram(color))
    await vi.waitFor(() => expect(colors()).toEqual([color]))
  }
  expect(fail).not.toHaveBeenCalled()
})

test('a host that loads again before an older diagram is converted hears what became of both', async () => {
  const editor = startEditor()
  const [reported, loaded, failed] = [vi.fn(), vi.fn(), vi.fn()]
  editor.on('exception', reported)
  const answers: ((text: string) => void)[] = []
  editor.on('convertLegacyDiagram', () => new Promise((resolve) => answers.push(resolve)))
  for (const name of ['first', 'second'])
    editor.load(
      `data:,${name}`,
      () => loaded(name),
      ({ message }) => void failed(name, message),
    )
  // The second request is answered first. The late answer to the first must then leave red alone
  // and reach only the error callback of its own load, not the exception event.
  answers[1]!(red)
  await vi.waitFor(() => expect(loaded).toHaveBeenCalled())
  answers[0]!(diagram('green'))
  await vi.waitFor(() => expect(failed).toHaveBeenCalled())
  expect([colors(), loaded.mock.calls, reported.mock.calls]).toEqual([['red'], [['second']], []])
  expect(failed.mock.calls).toEqual([['first', 'Another diagram was asked for before this one was there.']])
})

test('a casebook given as bytes is loaded, or its failure answered', async () => {
  const editor = startEditor()
  // Success and failure both resolve the promise, so one expectation can compare either the value
  // given to the success callback or the error's message.
  const load = (bytes: Uint8Array) =>
    new Promise((resolve) => editor.loadMobileCasebook(bytes, resolve, ({ message }) => resolve(message)))
  expect(await load(archive({ 'export.xml': casebook(escaped(red)) }))).toBe(13)
  expect(await load(archive({ 'export.xml': '<a>' }))).toBe(corrupt)
})

test.each([
  ['importImageFile', 'scene.png', 'image/png'],
  ['importKMLFile', 'scene.kml', ''],
])('%s makes the diagram unsaved as long as it reads', async (command, name, type) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const editor = startEditor()
  editor.executeCommand(command, new File(['broken'], name, { type }))
  // Checked directly after the command, with nothing awaited in between: the diagram must count as
  // unsaved before the file is read. As the content is broken, nothing is added and the mark goes
  // away again.
  expect(editor.isDiagramDirty()).toBe(true)
  await vi.waitFor(() => expect(editor.isDiagramDirty()).toBe(false))
})

test('pictures given together stand side by side in their order, as one undo step; one that is broken is named', async () => {
  const editor = startEditor()
  const reported = vi.fn()
  subscribe(Topic.exceptionOccurred, reported)
  // The first takes longest.
  const sizes = [
    [900, 600],
    [30, 60],
    [0, 0],
    [40, 20],
    [900, 600],
    [50, 50],
  ] as const
  // The pair [0, 0] makes the broken file: its width is falsy, so the text "broken" is stored
  // under the type of a PNG.
  const files = sizes.map(async ([width, height], index) => {
    const canvas = Object.assign(document.createElement('canvas'), { width, height })
    const picture = width ? await (await fetch(canvas.toDataURL())).blob() : 'broken'
    return new File([picture], `${index}.png`, { type: 'image/png' })
  })
  // Promise.all keeps the order of the sizes, however long each canvas takes to encode.
  editor.executeCommand('importImageFile', ...(await Promise.all(files)))
  await vi.waitFor(() => expect(reported).toHaveBeenCalled())
  // The first argument, the error, is cut off. The number in the file name is the index in sizes,
  // so 2.png is the broken one.
  expect(reported.mock.lastCall!.slice(1)).toEqual([
    1240,
    'Image import failed.',
    '2.png: The file is damaged, or no picture.',
  ])
  const { diagramManager, transactor } = kavri
  const boxes = diagramManager.getSelectedAgents().map((agent) => agent.getBoundingBox()!)
  // Proportions identify the pictures whatever scale they were given: 900 by 600 gives 1.5, 30 by
  // 60 gives 0.5. Five values in the order of the files show that the broken one left no gap.
  const aspects = boxes.map((box) => Math.round((box.Width() / box.Height()) * 10) / 10)
  expect(aspects).toEqual([1.5, 0.5, 2, 1.5, 1])
  // Three in the first row, two in the second.
  const [a, b, c, d, e] = boxes.map((box) => box.Center())
  // User coordinates grow upwards, so the second row has the smaller y.
  expect([a!.x < b!.x, b!.x < c!.x, d!.x < e!.x, d!.y < a!.y]).toEqual([true, true, true, true])
  const visible = diagramManager.getVisibleCanvasRect()
  for (const [index, box] of boxes.entries()) {
    expect(visible.IsRectInside(box)).toBe(true)
    // Each box is compared with the later ones only, which covers every pair once.
    expect(boxes.slice(index + 1).some((other) => other.DoesIntersect(box))).toBe(false)
  }
  expect(transactor.transactionHistory.transactions).toHaveLength(1)
  editor.executeCommand('undo')
  expect(editor.isDiagramEmpty()).toBe(true)
})

test('a small photograph that the camera stored on its side is kept upright', async () => {
  const editor = startEditor()
  const canvas = Object.assign(document.createElement('canvas'), { width: 50, height: 20 })
  const photograph = await (await fetch(canvas.toDataURL('image/jpeg'))).blob()
  const orientation = [0x12, 1, 3, 0, 1, 0, 0, 0, 6, 0, 0, 0]
  const notes = [
    0x45,
    0x78,
    0x69,
    0x66,
    0,
    0,
    0x49,
    0x49,
    42,
    0,
    8,
    0,
    0,
    0,
    1,
    0,
    ...orientation,
    0,
    0,
    0,
    0,
  ]
  // The length byte counts the two length bytes too, but not the two marker bytes before them: 32
  // bytes of notes give 34. As the upper byte is fixed at 0, the notes must stay below 254 bytes.
  const segment = new Uint8Array([0xff, 0xe1, 0, notes.length + 2, ...notes])
  // The segment goes in directly after the two bytes that start a JPEG; the rest of the photograph
  // follows unchanged.
  const parts = [photograph.slice(0, 2), segment, photograph.slice(2)]
  editor.executeCommand('importImageFile', new File(parts, 'scene.jpg', { type: 'image/jpeg' }))
  const image = await vi.waitUntil(() => kavri.diagramManager.viewport.querySelector('image'))
  const stored = await (await fetch(image.href.baseVal)).blob()
  // With "none" the browser ignores any orientation note, so 20 by 50 means that the stored pixels
  // themselves were turned from 50 by 20.
  const { width, height } = await createImageBitmap(stored, { imageOrientation: 'none' })
  expect([width, height]).toEqual([20, 50])
})

test('of a large picture, only what is wanted of it becomes a text: the rest would keep the window busy', async () => {
  const editor = startEditor()
  const noise = new ImageData(1600, 1000)
  // Noise hardly compresses, which keeps the PNG large. The state stays within 32 bits and its top
  // byte becomes the colour; every fourth byte is alpha and set to 255, so all pixels are opaque.
  for (let at = 0, value = 1; at < noise.data.length; at++) {
    value = (Math.imul(value, 1664525) + 1013904223) >>> 0
    noise.data[at] = at % 4 === 3 ? 255 : value >>> 24
  }
  const canvas = new OffscreenCanvas(noise.width, noise.height)
  canvas.getContext('2d')!.putImageData(noise, 0, 0)
  const file = new File([await canvas.convertToBlob()], 'scene.png', { type: 'image/png' })
  // The spy still calls the real method and only records the blobs, whose sizes are compared with
  // the file's below.
  const read = vi.spyOn(FileReader.prototype, 'readAsDataURL')
  editor.executeCommand('importImageFile', file)
  const image = await vi.waitUntil(() => kavri.diagramManager.viewport.querySelector('image'))
  const sizes = read.mock.calls.map(([{ size }]) => size)
  read.mockRestore()
  expect(Math.max(...sizes)).toBeLessThan(file.size)
  expect(image.width.baseVal.value * image.height.baseVal.value).toBeLessThanOrEqual(1_000_000)
})

test('a picture that is still being read when another diagram is loaded is dropped', async () => {
  const editor = startEditor()
  const warned = vi.fn()
  subscribe(Topic.showWarningMessage, warned)
  const picture = await fetch(
    Object.assign(document.createElement('canvas'), { width: 40, height: 20 }).toDataURL(),
  )
  editor.executeCommand(
    'importImageFile',
    new File([await picture.blob()], 'scene.png', { type: 'image/png' }),
  )
  // The load starts while the picture is still being read, as nothing waits for the import. The
  // warning then tells that the picture has been dropped.
  await new Promise<unknown>((done, failed) => editor.load(red, done, failed as () => boolean))
  await vi.waitFor(() => expect(warned).toHaveBeenCalled())
  expect([colors(), kavri.diagramManager.viewport.querySelector('image')]).toEqual([['red'], null])
})
