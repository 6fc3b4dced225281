import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import type { EditorMain } from '../EditorMain'
import {
  boxes,
  drag,
  move,
  openTestEditor,
  press,
  release,
  reported,
  touch,
  undoSteps,
} from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { Articulating } from '../shape/symbol/articulating'
import { CAR, multiPart, part, placeSymbol } from '../shape/symbol/samples.testing'
import { dragManager, ItemSource } from '../ui'
import { convertSvgToSvgDataUri } from '../utility/UtilitySvg'
import { type LibraryItem, writeLibraryItem } from './libraryItem'

const SYMBOL = `<svg xmlns="http://www.w3.org/2000/svg"><g kvr-agent="layer"><metadata slayer="symbol"/>
  <g kvr-agent="cluster"><rect kvr-role="core" x="-50" y="-20" width="100" height="40"/></g></g></svg>`

let editor: EditorMain
let thumbnail: HTMLElement

/** A library of one item, to the right of the drawing. */
function offer(item: Partial<LibraryItem>, type: string, picture = ''): void {
  const library = document.createElement('div')
  library.style.cssText = 'position:fixed;left:850px;top:100px'
  thumbnail = document.createElement('div')
  thumbnail.style.cssText = 'width:50px;height:50px;background:#ddd;touch-action:none'
  thumbnail.innerHTML = `<img class="symbol-thumb-image" src="${picture}" alt="" draggable="false">`
  writeLibraryItem(thumbnail, item)
  library.append(thumbnail)
  document.body.append(library)
  const source = new ItemSource(library, (pressed) => pressed.closest('#test-library > div') ?? thumbnail)
  source.setItem(thumbnail, { type: [type] })
}

beforeEach(async () => {
  thumbnail?.parentElement?.remove()
  editor = await openTestEditor()
})

afterEach(() => void vi.useRealTimers())

const OVER_THE_DRAWING: [number, number][] = [
  [870, 120],
  [860, 130],
  [500, 250],
  [480, 240],
]

test.each(['mouse', 'pen'] as const)(
  'a %s brings a symbol to where it is dropped, selected, in one undo step',
  async (movesAs) => {
    offer({ type: 'symbol' }, 'symbol', convertSvgToSvgDataUri(SYMBOL))
    await press([870, 120])
    await move([860, 130], { movesAs })
    await move([480, 240], { movesAs })
    expect(editor.getActiveObserverName()).toBe('dragDrop')
    await release([480, 240])
    expect(boxes()).toEqual([[150, 130, 100, 40]])
    expect([kavri.diagramManager.idsSelectedShapes.length, undoSteps()]).toEqual([1, 1])
    expect([editor.getActiveObserverName(), reported]).toEqual(['ready', []])
    kavri.transactor.transactionUndo()
    expect(boxes()).toEqual([])
  },
)

test('a page that is longer than its window stays where it was when a symbol is dropped', async () => {
  document.getElementById('test-editor')!.style.cssText =
    'position:absolute;top:40px;width:800px;height:100vh'
  offer({ type: 'symbol' }, 'symbol', convertSvgToSvgDataUri(SYMBOL))
  await drag(OVER_THE_DRAWING)
  expect([boxes().length, window.scrollY]).toEqual([1, 0])
})

test('a finger that drags a symbol drops it where it lets go, whatever a palm on the drawing does', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  offer({ type: 'symbol' }, 'symbol', convertSvgToSvgDataUri(SYMBOL))
  const palm = [200, 500] as const
  await touch('touchStart', [palm])
  await touch('touchStart', [palm, [870, 120]])
  await touch('touchMove', [palm, [500, 250]])
  await touch('touchMove', [palm, [480, 240]])
  // Longer than a finger has to rest to open a menu.
  vi.advanceTimersByTime(1000)
  await touch('touchEnd', [palm])
  expect([boxes(), editor.getActiveObserverName()]).toEqual([[], 'dragDrop'])
  await touch('touchEnd', [])
  expect(boxes()).toEqual([[150, 130, 100, 40]])
  expect([undoSteps(), editor.getActiveObserverName(), reported]).toEqual([1, 'ready', []])
})

test('a label dropped where nothing takes it changes nothing', async () => {
  offer({ type: 'labelstreet', name: 'Elm Street' }, 'symbol')
  await drag(OVER_THE_DRAWING)
  expect([boxes(), undoSteps(), editor.getActiveObserverName()]).toEqual([[], 0, 'ready'])
})

test('a drag that leaves the drawing again drops nothing', async () => {
  offer({ type: 'symbol' }, 'symbol', convertSvgToSvgDataUri(SYMBOL))
  await drag([...OVER_THE_DRAWING, [900, 400]])
  expect([boxes(), editor.getActiveObserverName(), reported]).toEqual([[], 'ready', []])
})

const DATA = encodeURIComponent(JSON.stringify([{ name: 'Make', value: 'Norland', show: true }]))
const selected = () => agentOf<Articulating>(kavri.diagramManager.getSelectedShapes()[0])

test("a host's vehicle brings its name and its data, in one step", async () => {
  offer({ type: 'symbol', label: 'Unit 4', data: DATA }, 'symbol', convertSvgToSvgDataUri(CAR))
  await drag(OVER_THE_DRAWING)
  expect([selected().getTextContent(), selected().getData()[0].value, undoSteps()]).toEqual([
    'Unit 4',
    'Norland',
    1,
  ])
})

const PARKED = multiPart({ width: 200, height: 70, metadata: 'ssymbolClass="unit"' })
const LONG_TRUCK = multiPart({
  width: 800,
  height: 100,
  metadata: 'ssymbolClass="unit"',
  parts: part(1, 0, 400, '', 100) + part(2, -400, 20, 'nparentKey="1" sptPin="0,0" sptHandle="-350,0"', 100),
})

// A truck, and a car that stands where the trailer would be if the truck weren't jackknifed. Of a touch, the
// label is shown beside the finger.
test.each([
  ['mouse', 'car', [-250, 0], [0, 0]],
  ['mouse', 'truck', [0, -250], [0, 0]],
  ['finger', 'car', [-250, 0], [70, -90]],
  ['finger', 'truck', [0, -250], [70, -90]],
] as const)(
  'a label dropped by %s goes, with its data, to the %s that is marked',
  async (_, name, at, beside) => {
    const vehicles = { car: placeSymbol(PARKED, -250, 0), truck: placeSymbol(LONG_TRUCK) }
    const { car, truck } = vehicles
    truck.content.getPart(2)!.setTurn({ key: 2, rotation: 90, scale: 1 })
    truck.refreshNonCoreElements()
    for (const { node } of [car, truck]) {
      kavri.diagramManager.shapesSelect([node.id])
      kavri.transactor.selectedShapesUpdateText('Unit A')
    }
    kavri.diagramManager.shapesUnselectAll()
    const [before, ids, steps] = [storedText(), [car.getId(), truck.getId()], undoSteps()]
    const point = new DOMPoint(...at).matrixTransform(kavri.diagramManager.viewport.getScreenCTM()!)

    offer({ type: 'labelunit', name: 'Unit 4', data: DATA }, 'labelunit')
    await press([870, 120])
    await move([860, 130])
    dragManager.dropPointAdjustment = { x: beside[0], y: beside[1] }
    await move([point.x, point.y])
    expect(vehicles[name].getComponent('articulatingHightlights')).toBeDefined()
    await release([point.x, point.y])
    dragManager.dropPointAdjustment = undefined

    const labels = ids.map((id) => {
      const vehicle = agentOf<Articulating>(kavri.diagramManager.findById(id)!)
      return [vehicle.getTextContent(), vehicle.getData()[0].value]
    })
    const [given, other] = name === 'car' ? labels : labels.toReversed()
    expect([given, other, undoSteps()]).toEqual([['Unit 4', 'Norland'], ['Unit A', ''], steps + 1])
    kavri.transactor.transactionUndo()
    expect(storedText()).toBe(before)
  },
)
