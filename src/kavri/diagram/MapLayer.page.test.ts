import { beforeEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import {
  here,
  mapImage,
  showMap,
  sourceOf,
  startMapEditor,
  until,
  useStandIn,
} from '../../dev/standIn/page.testing'
import { toLegible } from '../editor/documents/legible'
import { storeForPrint } from '../editor/print/storedForPrint'
import { kavri } from '../kavri'
import type { MapRequest } from '../mapping/services'
import { offsetPosition } from '../mapping/UtilityGis'
import { agentOf } from '../shape/agents'
import { createRectangle } from '../shape/basic/closed/create'
import { kvrMeta, Topic } from '../tenum'
import { publish, subscribe } from '../topic'
import { GeomRect } from '../utility/GeomRect'
import { Matrix } from '../utility/Matrix'
import { parseSvg } from '../utility/parseSvg'
import { testShapes } from './shapes.testing'

let standIn: ReturnType<typeof useStandIn>
beforeEach(() => {
  standIn = useStandIn()
})

const map = () => kavri.diagramManager.getMapLayer()
const shownError = () => document.getElementById('kvr-tbar-error-msg')!.textContent

test('location and points', () => {
  const { editor } = startMapEditor()
  // A host's own value under that name is no turn.
  const others = { rotation: 'clockwise' }
  editor.set('diagramLocation', {
    latitude: 45.5,
    longitude: -122.25,
    ptPin: { x: 1.23456, y: 2 },
    ...others,
  })
  expect(map().getLocation()?.description).toBe('[45.5, -122.25]')
  expect(map().getDiagramPoint(45.5, -122.25)).toMatchObject({ x: 1.2346, y: 2 })
  expect(map().getMapPosition({ x: 1.2346, y: 4384.7 })).toEqual({
    latitude: expect.closeTo(45.501, 7),
    longitude: -122.25,
  })
  editor.executeCommand('getMap')
  map().setLocation({ latitude: 1 } as never)
  expect([map().hasLocation(), map().hasMapDefinition()]).toEqual([false, false])
})

test('a template that lies nowhere leaves the diagram its place', async () => {
  const { editor, store } = startMapEditor()
  const template = await store()
  editor.set('diagramLocation', { ...here, ptPin: { x: 7, y: 8 } })
  editor.executeCommand('applyTemplate', template, 0)
  expect([kavri.transactor.getEnableUndo(), map().getDiagramPoint(45, -90)]).toMatchObject([
    true,
    { x: 7, y: 8 },
  ])
})

test('on paper and in pictures nothing covers the line that names the source', async () => {
  const { editor, store } = await showMap()
  editor.executeCommand('setMapOpacity', 0.2)
  kavri.transactor.shapeAddOrdered(testShapes.rect(0, 0))
  const stored = await store()
  const drawing = parseSvg(await toLegible(stored, false, 1))!
  const line = drawing.querySelector('[kvr-role=attributionText]')!
  expect([line.textContent, line.getAttribute('opacity')]).toEqual([expect.stringContaining('Esri'), null])
  const covers = (shape: Element) =>
    line.compareDocumentPosition(shape) & Node.DOCUMENT_POSITION_FOLLOWING && !line.contains(shape)
  expect([...drawing.querySelectorAll('rect, path, image')].filter(covers)).toEqual([])
  expect(await store()).toBe(stored)
})

test('a map is fetched, faded, changed and removed in steps that can be undone', async () => {
  const { editor } = await showMap()
  const state = () => [map().getMapOpacity(), map().getMapConfiguration()?.type]
  // The slider of a host page sends text.
  for (const opacity of [1.234, 0.6, '0.448']) editor.executeCommand('setMapOpacity', opacity)
  expect(map().getComponent('attributionText')!.getAttribute('opacity')).toBe('0.225')
  publish(Topic.cmdSetMapServiceConfig, undefined, { type: 'Streets', format: 'png' })
  editor.executeCommand('removeMap')
  const states = [state()]
  while (kavri.transactor.getEnableUndo()) {
    editor.executeCommand('undo')
    states.push(state())
  }
  expect(states.map(String)).toEqual([',', '0.45,Streets', '0.45,Imagery', '0.8,Imagery', ','])
  for (let i = 0; i < 3; i++) editor.executeCommand('redo')
  expect(state()).toEqual([0.45, 'Streets'])
  await until(async () => expect((await standIn.heard()).at(-1)?.url).toContain('World_Street_Map'))
})

test.each(['OSM', 'Tiled'])(
  'a loaded map of %s follows the view and leaves the diagram clean',
  async (schemeId) => {
    const { editor, store, load, nextMapUpdate } = await showMap(sourceOf(standIn, schemeId))
    const stored = await store()
    const update = nextMapUpdate()
    await load(stored)
    const before = mapImage()
    expect(await update).toBeUndefined()
    expect([mapImage() === before, editor.isDiagramDirty(), kavri.transactor.getEnableUndo()]).toEqual([
      false,
      false,
      false,
    ])
    expect((await store()) === stored).toBe(true)
    expect(await store({ suppressMap: true })).not.toContain('<image')
  },
)

test('without its source the map stays as it is, and says so', async () => {
  const { editor, store } = await showMap()
  const picture = mapImage()!
  editor.set('gisConfiguration', { mapSchemes: [{ schemeId: 'OSM' }] })
  expect(shownError()).toContain('map source (ESRI Base Layer) which is not available')
  expect([mapImage(), (await store()).includes(picture.getAttribute('xlink:href')!)]).toEqual([picture, true])
})

test.each([
  ['Bing', 'refuse', 'Unable to get map. HTTP error 504 occurred'],
  ['Bing', 'drop', 'Unable to get map. No response from the server.'],
  ['Bing', 'stall', 'Unable to get map. No response from the server.'],
  ['Bing', 'rubbish', 'Error in map source.'],
  ['Bing', 'fake picture', 'Error in map source.'],
  ['OSM', 'stall', 'Unable to get map from server.'],
  ['OSM', 'rubbish', 'Unable to get map from server.'],
] as const)(
  '%s: "%s" is told; the old picture stays and is saved; Try Again works',
  async (schemeId, mode, message) => {
    const { editor, store, nextMapUpdate } = await showMap(sourceOf(standIn, schemeId))
    const picture = mapImage()!
    await standIn.behave({ mode })
    editor.set('requestTimeout', mode === 'stall' ? 700 : 30_000)
    editor.executeCommand('pan', 3000, 0)
    await nextMapUpdate()
    expect(shownError()).toContain(message)
    expect([mapImage(), document.getElementById('kavri-overlay')!.checkVisibility()]).toEqual([
      picture,
      false,
    ])

    await expect(store()).rejects.toThrow(message)
    const saving = vi.spyOn(URL, 'createObjectURL').mockReturnValue('#')
    vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(() => {})
    editor.executeCommand('saveDiagram', {})
    const file = await until(() => saving.mock.calls[0][0] as Blob)
    vi.restoreAllMocks()
    expect((await file.text()).includes(picture.getAttribute('xlink:href')!)).toBe(true)

    // The message has made the drawing smaller, which asks again.
    editor.executeCommand('refreshMap')
    await nextMapUpdate()
    await standIn.behave({ mode: 'work' })
    editor.set('requestTimeout', 30_000)
    await page.getByRole('button', { name: 'Try Again' }).click()
    await until(() => expect([mapImage() === picture, shownError()]).toEqual([false, '']))
  },
)

test('a diagram that waits for its map is saved as itself, whatever is open by then', async () => {
  const { editor } = await showMap(sourceOf(standIn, 'OSM'))
  const record = editor.getFileRecord()
  await standIn.behave({ mode: 'stall' })
  editor.set('requestTimeout', 700)
  const given = new Promise((resolve) =>
    vi
      .spyOn(HTMLAnchorElement.prototype, 'click')
      .mockImplementationOnce(() => resolve(editor.getFileRecord())),
  )
  editor.executeCommand('saveDiagram', {})
  editor.executeCommand('eraseAndStartOver')
  expect(editor.getFileRecord()).not.toBe(record)
  expect(await given).toBe(record)
})

test('without a network, paper and pictures show the last map and name its source; without one they say what to do', async () => {
  const { editor, errors, nextMapUpdate } = await showMap(sourceOf(standIn, 'OSM'))
  const picture = mapImage()!.getAttribute('xlink:href')!
  publish(Topic.zoomToFit, new GeomRect({ x: 0, y: 0 }, { x: 900, y: 900 }))
  await nextMapUpdate()
  await standIn.behave({ mode: 'drop' })
  const area = { left: -3000, top: 2000, width: 5000, height: 4000 }
  const { text } = await storeForPrint({ zoomTo: area })
  expect(text.includes(mapImage()!.getAttribute('xlink:href')!) && !text.includes(picture)).toBe(true)
  document.body.insertAdjacentHTML('beforeend', text.slice(text.indexOf('<svg')))
  const paper = document.body.lastElementChild!
  const [sheet, source] = [paper, paper.querySelector('[kvr-role=attributionText] text')!].map((node) =>
    node.getBoundingClientRect(),
  )
  paper.remove()
  expect(source!.width).toBeGreaterThan(20)
  expect(sheet!.right - source!.right).toBeGreaterThan(0)
  expect(sheet!.bottom - source!.bottom).toBeGreaterThan(0)
  expect(sheet!.right - source!.right).toBeLessThan(0.1 * sheet!.width)
  const exportImage = () =>
    new Promise((resolve, reject) => editor.exportImage({}, resolve, (error: Error) => !reject(error)!))
  expect(await exportImage()).toMatch(/^data:image/)

  map().deleteMap()
  const advice = 'Select another map source or remove the map.'
  await expect(exportImage()).rejects.toThrow(advice)
  await expect(storeForPrint({})).rejects.toThrow(advice)
  expect(errors).toEqual([])
})

test('a view without the map hides it in the file, which keeps it for the others, and leaves it out on paper', async () => {
  const { editor, store, load } = await showMap()
  const picture = mapImage()!.getAttribute('xlink:href')!
  editor.executeCommand('addView')
  editor.executeCommand('setViewSuppressMap', 1, true)
  editor.executeCommand('setPrimaryView', 1)
  const warn = vi.fn()
  subscribe(Topic.showWarningMessage, warn)
  const file = await store()
  const image = (text: string) =>
    [...parseSvg(text)!.querySelectorAll('image')].find((each) => each.getAttribute('xlink:href') === picture)
  expect(image(file)?.closest('[display=none]')).not.toBeNull()
  expect([
    image(await store({ suppressMap: true })),
    image((await storeForPrint({})).text),
    warn.mock.calls,
  ]).toEqual([undefined, undefined, []])
  editor.set('gisConfiguration', { mapSchemes: [] })
  await load(file)
  expect([mapImage()!.getAttribute('xlink:href') === picture, mapImage()!.closest('[display]')]).toEqual([
    true,
    null,
  ])
})

test('while a server is slow, the old picture and a spinner are seen, and clicks reach the drawing', async () => {
  const { editor } = await showMap(sourceOf(standIn, 'OSM'))
  const picture = mapImage()!
  await standIn.behave({ mode: 'stall' })
  editor.executeCommand('pan', 3000, 0)
  const overlay = document.getElementById('kavri-overlay')!
  await until(() => expect(overlay.checkVisibility()).toBe(true))
  const { x, y, width, height } = kavri.diagramManager.viewport.ownerSVGElement!.getBoundingClientRect()
  expect(overlay.contains(document.elementFromPoint(x + width / 2, y + height / 2))).toBe(false)
  expect([mapImage(), getComputedStyle(overlay).backgroundColor]).toEqual([picture, 'rgba(0, 0, 0, 0)'])
})

test("a host's scheme: an answer that comes after an erase is void, an attribution is text, a throw is told", async () => {
  const { editor, errors, nextMapUpdate } = startMapEditor([])
  const updateMap = vi.fn<(...request: MapRequest) => void>()
  editor.declareMapScheme('Mine', { updateMap })
  kavri.gis.createMapService('Mine')
  const getMap = async () => {
    editor.executeCommand('getMap', here)
    const [, , , , , onImage] = await until(() => updateMap.mock.calls.splice(0)[0].slice() as MapRequest)
    return (text: string) => onImage('data:image/png;base64,', 10, 10, 0, 0, 1, text)
  }
  const late = await getMap()
  editor.eraseDiagram()
  const inTime = await getMap()
  inTime('<b>Mine</b>')
  late('Late')
  const attribution = () => map().node.querySelector('text')?.textContent
  await until(() => expect(attribution()).toBe('<b>Mine</b>'))
  updateMap.mockImplementation(() => {
    throw new Error('Broken')
  })
  editor.executeCommand('refreshMap')
  expect([await nextMapUpdate(), errors]).toEqual(['Error in map source.', ['Broken']])
  expect(attribution()).toBe('<b>Mine</b>')
})

test('the picture of a turned map lies as the map does, and fills the view', async () => {
  const { editor } = startMapEditor([])
  const updateMap = vi.fn<(...request: MapRequest) => void>()
  editor.declareMapScheme('Turned', { updateMap })
  kavri.gis.createMapService('Turned')
  editor.set('diagramLocation', { ...here, rotation: 30 })
  editor.executeCommand('getMap')
  const request = await until(() => updateMap.mock.calls[0].slice() as MapRequest)
  const [latitude, longitude, width, height, pixel, onImage] = request
  onImage('data:image/png;base64,', width / pixel, height / pixel, 0, 0, 1)
  const placement = Matrix.parse((await until(() => mapImage()!.getAttribute('transform')))!)
  const corner = offsetPosition(latitude, longitude, height / 2, -width / 2)
  const { x, y } = map().getDiagramPoint(corner.latitude, corner.longitude)!
  expect(placement.apply({ x: 0, y: 0 })).toMatchObject({ x: expect.closeTo(x, 1), y: expect.closeTo(y, 1) })
  const view = kavri.diagramManager.getConstrainedVisibleCanvasRect()
  const seen = view.getTransformedBoundingBox(placement.inverse())
  expect([seen.left, seen.bottom, seen.right, seen.top].map(Math.round)).toEqual(
    [0, 0, width / pixel, height / pixel].map(Math.round),
  )
})

test('after "Erase and start over" north is up; undone, the map lies turned again', async () => {
  const { editor } = startMapEditor([])
  const location = { ...here, ptPin: { x: 7, y: 8 }, rotation: 30 }
  editor.set('diagramLocation', location)
  kavri.transactor.shapeAddOrdered(createRectangle({ x: 0, y: 0 }, 100, 100))
  const [north] = [map().getDiagramPoint(45.001, -90)!]
  editor.executeCommand('eraseAndStartOver')
  expect(map().getDiagramPoint(45.001, -90)).toMatchObject({ x: 7, y: expect.closeTo(4390.7, 1) })
  editor.executeCommand('undo')
  expect(map().getDiagramPoint(45.001, -90)).toEqual(north)
})

test('a picture with a location aligns to the map, and the map to it', async () => {
  const { editor } = startMapEditor([])
  editor.set('diagramLocation', here)
  kavri.transactor.imageImport(
    Object.assign(document.createElement('canvas'), { width: 40, height: 20 }).toDataURL(),
  )
  const picture = await until(() => agentOf(kavri.diagramManager.findImageShapes()[0]))
  picture.setMetadata(kvrMeta.locationInfo, { latitude: 45.001, longitude: -90 })
  const center = () => kavri.diagramManager.getSelectedAgents()[0].getBoundingBox()!.Center()
  kavri.transactor.selectedShapeAlignToMap()
  expect(center()).toMatchObject({ x: expect.closeTo(0, 1), y: expect.closeTo(4382.7, 1) })
  kavri.transactor.selectedShapesOffset(500, 0)
  kavri.transactor.alignMapToSelectedShape()
  expect(map().getDiagramPoint(45, -90)).toMatchObject({ x: expect.closeTo(500, 1), y: expect.closeTo(0, 1) })
})
