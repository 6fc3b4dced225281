/*
 * Fills the view with simple shapes and times the editor's gestures, undo, storing and loading,
 * then the same work of the browser on a bare copy of the SVG. fillView, dragHandle and
 * measureEditor also serve other scenes. The steps of measureEditor build on each other: the shape
 * is chosen where pan and zoom have left it, and the text that is stored is the one loaded. The
 * copy is taken from the drawing after that load.
 */
import { kavri } from '../../../kavri/kavri'
import { agentOf } from '../../../kavri/shape/agents'
import { createEllipse, createRectangle } from '../../../kavri/shape/basic/closed/create'
import { createWrapper } from '../../../kavri/shape/symbol/cluster/create'
import { agentName, layerName, TransactionType } from '../../../kavri/tenum'
import { editor } from '../../plainEditor'
import {
  centerOf,
  dragFrames,
  type Figures,
  type FrameTimes,
  frameTimes,
  painted,
  type Scenes,
  settle,
  time,
  turnWheel,
} from '../stopwatch'

/** Fills the view, at the initial zoom, with shapes of several kinds; most of them are turned. */
export function fillView(count: number): void {
  editor.eraseDiagram()
  const layer = kavri.diagramManager.getLayer(layerName.base)!
  const view = kavri.diagramManager.getVisibleCanvasRect()
  // This makes the cells about square. For 5000 shapes in a view of 2000 by 1000 it gives 100
  // columns, so 50 rows of cells 20 wide.
  const columns = Math.ceil(Math.sqrt((count * view.Width()) / view.Height()))
  const size = view.Width() / columns
  for (let i = 0; i < count; i++) {
    const x = view.left + (i % columns) * size
    const y = view.bottom + Math.floor(i / columns) * size
    const create = i % 2 ? createEllipse : createRectangle
    const shape = createWrapper(create({ x, y }, 0.4 * size, 0.3 * size))
    shape.id = kavri.diagramManager.getNextShapeId()
    // The shapes go straight into the layer and not through the transactor, so adding them makes
    // no steps to undo.
    layer.append(shape)
    // Two of three are turned. Their angle is never 0, because 90 is a multiple of 3 and i is not.
    if (i % 3) agentOf(shape).rotate(i % 90)
  }
}

async function selectOnly(shape: SVGElement): Promise<void> {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(shape.id)
  await settle()
}

export async function dragHandle(shape: SVGElement, suffix: string): Promise<number> {
  await selectOnly(shape)
  // The handle is looked up after the selection, which is what brings it into the document.
  const handle = kavri.diagramManager.findById(`${shape.id}-h${suffix}`)!
  const { x, y } = centerOf(handle)
  return (await dragFrames(handle, x, y)).median
}

function findPlainShapeAt(x: number, y: number): SVGElement {
  const distance = (shape: Element) => Math.hypot(centerOf(shape).x - x, centerOf(shape).y - y)
  // The parts of trucks are clusters, too, but have no id.
  const shapes = kavri.diagramManager.findShapesByAgentName(agentName.cluster).filter(({ id }) => id)
  // Of two at the same distance the earlier one stays. There has to be at least one shape, as
  // reduce throws on an empty list without a start value.
  return shapes.reduce((nearest, shape) => (distance(shape) < distance(nearest) ? shape : nearest))
}

async function resizeFrames(shape: SVGElement): Promise<FrameTimes> {
  await selectOnly(shape)
  // The "-h" after the id keeps shape 1 from matching the handles of shape 12.
  const handles = Array.from(document.querySelectorAll(`[id^="${shape.id}-h"]`))
  const handle = handles.find(({ id }) => !id.endsWith('rot'))!
  const before = shape.getBoundingClientRect().width
  // The middle of a small shape's handle moves the shape.
  const times = await dragFrames(handle, handle.getBoundingClientRect().right - 1, centerOf(handle).y)
  // A drag that only moved the shape would leave its width alone, so the width has to double at
  // least.
  if (shape.getBoundingClientRect().width < 2 * before) throw new Error('The shape was not resized.')
  return times
}

function store(): string {
  let stored = ''
  const fail = (error: Error) => {
    throw error
  }
  // The text is returned at once, so the callback has to be called before editor.store returns.
  editor.store({}, (text = '') => (stored = text), fail)
  return stored
}

function moveShapes(count: number): void {
  const { diagramManager, transactor } = kavri
  // The first child of the layer is passed over: a count of 100 takes those at index 1 to 100.
  const shapes = Array.from(diagramManager.getLayer(layerName.base)!.children).slice(1, count + 1)
  // The copies are made before the offset, for they hold the state that an undo goes back to.
  const copies = new Map(shapes.map((shape) => [shape.id, agentOf(shape).cloneShape()]))
  for (const shape of shapes) agentOf(shape).offset(10, 10)
  transactor.shapesTransform(copies, new Map(), TransactionType.shapeDrag)
}

/** `furnish` may exchange some of the shapes first. */
export async function measureEditor(count: number, furnish?: () => void): Promise<Figures> {
  // The editor has to be back in its full size, for the shapes fill what it shows.
  await settle()
  fillView(count)
  furnish?.()
  await settle()
  const { diagramManager, transactor } = kavri
  const pan = await dragFrames(diagramManager.svgroot, 300, 300)
  const zoom = await frameTimes(turnWheel)
  await settle()
  // Chosen only now, since furnish may have exchanged shapes and the pan and the zoom have moved
  // them all.
  const shape = findPlainShapeAt(300, 300)
  const { x, y } = centerOf(shape)
  // The drag takes hold of the second child, or of the shape itself if it has only one.
  const drag = await dragFrames(shape.firstElementChild!.nextElementSibling ?? shape, x, y)
  const resize = await resizeFrames(shape)
  const figures: Figures = {
    pan: pan.median,
    zoom: zoom.median,
    drag: drag.median,
    resize: resize.median,
  }
  figures['pan: slowest frame'] = pan.slowest
  figures['zoom: slowest frame'] = zoom.slowest
  figures['drag: slowest frame'] = drag.slowest
  figures['resize: slowest frame'] = resize.slowest
  figures['hit test'] = await time(() => document.elementFromPoint(x, y))
  figures['undo of 1'] = await time(
    () => transactor.transactionUndo(),
    () => moveShapes(1),
  )
  figures['undo of 100'] = await time(
    () => transactor.transactionUndo(),
    () => moveShapes(100),
  )
  diagramManager.shapesUnselectAll()
  let text = ''
  // The text is kept for the load and the size below.
  figures.store = await time(() => (text = store()))
  figures.load = await time(() => {
    editor.load(text, () => {})
    return painted()
  })
  const megabytes = text.length / 1e6
  figures['size in MB'] = megabytes
  figures['store, for each MB'] = figures.store / megabytes
  figures['load, for each MB'] = figures.load / megabytes
  return figures
}

/** What the browser takes for the same shapes without an editor. */
async function measurePlain(): Promise<Figures> {
  const { svgroot } = kavri.diagramManager
  const text = new XMLSerializer().serializeToString(svgroot)
  const place = svgroot.parentElement!
  // The editor's drawing is hidden, so that the browser has only the copy to paint.
  place.style.display = 'none'
  const page = document.createElement('div')
  page.style.cssText = 'position:fixed;inset:0;overflow:hidden;background:#fff'
  document.body.append(page)
  const load = () => {
    page.replaceChildren(new DOMParser().parseFromString(text, 'image/svg+xml').documentElement)
    return painted()
  }
  const figures: Figures = { load: await time(load) }
  const plain = page.firstElementChild as SVGSVGElement
  const host = plain.querySelector('#kvr-host')!
  const shapes = plain.querySelectorAll('#kvr-layer-base > g')
  const pan = await frameTimes((frame) =>
    host.setAttribute('transform', `matrix(.4,0,0,-.4,${600 + 3 * frame},400)`),
  )
  const drag = await frameTimes((frame) =>
    shapes[shapes.length >> 1]!.setAttribute('transform', `translate(${3 * frame})`),
  )
  figures.pan = pan.median
  figures.drag = drag.median
  figures.store = await time(() => new XMLSerializer().serializeToString(plain))
  page.remove()
  // An empty value takes the inline style away, and the editor is in its full size again for the
  // next scene.
  place.style.display = ''
  return figures
}

async function measure(count: number): Promise<Figures> {
  const figures = await measureEditor(count)
  const plain = await measurePlain()
  // The suffix keeps these from overwriting the editor's figures of the same names.
  for (const [name, value] of Object.entries(plain)) figures[`${name} (plain SVG)`] = value
  return figures
}

/**
 * Each scene is a function, so nothing is drawn when the module is imported.
 */
export default Object.fromEntries(
  [1000, 5000, 10000].map((count) => [`${count} shapes`, () => measure(count)]),
) satisfies Scenes
