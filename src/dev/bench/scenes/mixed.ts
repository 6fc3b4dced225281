/*
 * Draws one large scene of all kinds and times gestures, an undo, storing and loading in it. Each
 * gesture starts from the whole scene in view and is measured until its frames are on the screen.
 * Two more figures change only the transform of the drawing, to tell the browser's share from the
 * editor's. The gestures come before the undo, which needs the selection that they leave.
 */
import { drawStreets } from '../../../kavri/diagram/streets/layouts.testing'
import { symbolAddress } from '../../../kavri/diagram/symbolAddress'
import { EditorState } from '../../../kavri/EditorState'
import { kavri } from '../../../kavri/kavri'
import { agentOf } from '../../../kavri/shape/agents'
import { addXY, change } from '../../../kavri/shape/measurement/samples.testing'
import { addBuilding, openingItem } from '../../../kavri/shape/structure/samples.testing'
import { placeSymbol } from '../../../kavri/shape/symbol/samples.testing'
import { agentName, id, layerName, Topic } from '../../../kavri/tenum'
import { subscribe } from '../../../kavri/topic'
import { GeomPoint } from '../../../kavri/utility/GeomPoint'
import { get } from '../../../kavri/utility/UtilityXhr'
import { openingKinds } from '../../../kavri/walls/openings'
import { editor } from '../../plainEditor'
import {
  centerOf,
  type Figures,
  type Gesture,
  median,
  onScreen,
  type Scenes,
  settle,
  startDrag,
  time,
  timeToScreen,
  turnWheel,
} from '../stopwatch'
import { showMap } from './maps'
import { TOWN_BLOCK, town } from './streets'

/** Inches. */
const BLOCK = 12 * TOWN_BLOCK
const SYMBOLS = ['Large_Sedan', 'Pickup', 'Semi', 'Police', 'Motorcycle', 'Sign_Stop', 'Tree_Small', 'SUV']

/** Of three rooms, with a door or a window in each piece of its front and back. */
function addHouse(x: number, y: number): void {
  // The outline runs round 1,080 by 600 in and ends where it began: only the third and fourth
  // corners are at the back.
  const corners = [0, 1080, 1080, 0, 0].map((dx, i) => `${x + dx},${y + (i === 2 || i === 3 ? 600 : 0)}`)
  const house = addBuilding(corners.join(' '))
  // Walls at 360 and 720 make three rooms of equal width.
  for (const dx of [360, 720])
    house.onDropCommand('addWall', "{'angle': 90, 'depth': 4.5}", new GeomPoint(x + dx, y + 300))
  for (let i = 0; i < 6; i++) {
    // The openings are in the middle of each room's front and back. For i = 4 that is x + 540, y +
    // 600. The first six kinds are used, one for each place.
    const at = new GeomPoint(x + 180 + 360 * (i % 3), y + (i < 3 ? 0 : 600))
    house.onDropCommand('addWallOpening', openingItem(openingKinds[i]), at)
  }
}

async function addSymbols(): Promise<void> {
  // The texts keep the order of the names, whichever arrives first.
  const texts = await Promise.all(SYMBOLS.map((name) => get(symbolAddress(name))))
  for (let i = 0; i < 200; i++) {
    // Five symbols to a block, in rows of 40: number 83 is the fourth in the third row.
    const [x, y] = [(i % 40) * (BLOCK / 5) + 300, Math.floor(i / 40) * BLOCK - 72]
    const symbol = placeSymbol(texts[i % texts.length], x, y)
    // The list of names is 8 long, so the 50 texts go to the sedans and the motorcycles.
    if (i % 4 === 0) symbol.setTextContent(`${i}`)
  }
}

function addPoints(): void {
  // In 20 columns and 10 rows, 400 apart: point 22 is at 400, 400.
  const markers = Array.from({ length: 200 }, (_, i) => ({
    markerId: String(i + 1),
    description: `Glass fragment ${i + 1}`,
    x: (i % 20) * 400,
    y: Math.floor(i / 20) * 400,
  }))
  change(addXY(BLOCK, BLOCK), 'Markers', { markers })
}

async function drawScene(): Promise<void> {
  const { diagramManager } = kavri
  kavri.baseUrl = new URL('../../../editor/', location.href).href
  diagramManager.setActiveLayer(layerName.base)
  drawStreets(...town(10, 10))
  diagramManager.setActiveLayer(layerName.structures)
  // Five houses to a row, each 600 in from its block's corner in both directions.
  for (let i = 0; i < 10; i++) addHouse((i % 5) * BLOCK + 600, Math.floor(i / 5) * BLOCK + 600)
  diagramManager.setActiveLayer(layerName.measurement)
  addPoints()
  diagramManager.setActiveLayer(layerName.symbols)
  await addSymbols()
  diagramManager.shapesUnselectAll()
  const counts = [agentName.street, agentName.structure].map(
    (name) => diagramManager.findShapesByAgentName(name).length,
  )
  // An array in a template is joined by commas, so one comparison covers both counts.
  if (`${counts}` !== '100,10') throw new Error(`Another scene was drawn: ${counts}`)
  await showMap()
}

/** The new picture of the map comes when the view has rested. */
async function showAll(): Promise<void> {
  EditorState.executeCommand('zoomToFit')
  await new Promise((resolve) => {
    // Listening starts in the same turn as the command, in time for an update that ends later. The
    // listener removes itself at the first one, so the runs don't pile up listeners.
    const listening = subscribe(Topic.endMapUpdate, () => resolve(listening.remove()))
  })
  await settle()
}

async function measureGesture(name: string, begin: () => Gesture): Promise<Figures> {
  const runs: Awaited<ReturnType<typeof timeToScreen>>[] = []
  for (let i = 0; i < 3; i++) {
    await showAll()
    // The gesture is begun only now, because it may read positions on the screen, which showAll
    // has changed.
    runs.push(await timeToScreen(begin()))
  }
  return {
    [name]: median(runs.map((run) => run.median)),
    [`${name}: slowest frame`]: median(runs.map((run) => run.slowest)),
    [`${name}: slowest afterwards`]: median(runs.map((run) => run.afterwards)),
  }
}

/** It ends at another scale than it began with: labels and lines get new sizes then. */
const zoomIn = (): Gesture => ({ step: (frame) => turnWheel(frame < 55 ? frame : 0) })

/** What the browser takes to draw the scene anew, with no work of the editor. */
async function measureRepaint(change: (amount: number) => string): Promise<number> {
  await showAll()
  const host = kavri.diagramManager.findById(id.host)!
  const view = host.getAttribute('transform')!
  const times: number[] = []
  for (let i = 1; i <= 5; i++) {
    await settle()
    const start = performance.now()
    // The change stands before the view, so it applies to the finished picture. Each one starts
    // from the original view: the third scale is 1.03, not a product of the three.
    host.setAttribute('transform', `${change(i)} ${view}`)
    times.push((await onScreen()) - start)
  }
  host.setAttribute('transform', view)
  return median(times)
}

async function measureGestures(): Promise<Figures> {
  const { diagramManager } = kavri
  // At least 81 such shapes have to be in the scene.
  const car = diagramManager.findShapesByAgentName(agentName.articulating)[80]
  const before = agentOf(car).getCenter()
  const dragCar = () => {
    const { x, y } = agentOf(car).getCenter()
    // This takes back the last drag, so that each run starts at the same place. A car that went
    // from 100, 100 to 130, 90 is offset by -30, 10.
    agentOf(car).offset(before.x - x, before.y - y)
    return startDrag(car.querySelector('path')!, centerOf(car).x, centerOf(car).y)
  }
  // The properties are worked out in this order, one after the other. The gesture that does
  // nothing shows what a frame takes by itself.
  const figures = {
    ...(await measureGesture('nothing', () => ({ step() {} }))),
    ...(await measureGesture('pan', () => startDrag(diagramManager.svgroot, 20, 20))),
    ...(await measureGesture('zoom', zoomIn)),
    ...(await measureGesture('drag', dragCar)),
    'plain SVG, moved': await measureRepaint((amount) => `translate(${amount})`),
    'plain SVG, scaled': await measureRepaint((amount) => `scale(${1 + amount / 100})`),
  }
  // The last drag is not taken back, so a distance of 0 means that none of it reached the vehicle.
  if (!agentOf(car).getCenter().distance(before)) throw new Error('The vehicle was not dragged.')
  return figures
}

const store = (options: Record<string, unknown>) =>
  new Promise<string>((resolve, reject) => editor.store(options, (text = '') => resolve(text), reject))

async function measure(): Promise<Figures> {
  await settle()
  await drawScene()
  const figures = await measureGestures()
  const { diagramManager, transactor } = kavri
  figures["undo of a vehicle's move"] = await time(
    () => transactor.transactionUndo(),
    () => transactor.selectedShapesOffset(10, 10),
  )
  // Only after the undo, since the move before it acts on the selection.
  diagramManager.shapesUnselectAll()
  let text = ''
  figures['store with the picture at hand'] = await time(() => store({ keepMap: true }))
  // The text of this store is the one loaded below.
  figures['store with a new picture of the map'] = await time(async () => (text = await store({})))
  figures.load = await time(() => new Promise((resolve) => editor.load(text, resolve)).then(onScreen))
  figures['size in MB'] = text.length / 1e6
  return figures
}

export default {
  'a map, 100 streets, 10 buildings, 200 symbols, 200 measured points': measure,
} satisfies Scenes
