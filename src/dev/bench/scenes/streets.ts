/*
 * Times edits of streets in two kinds of drawing: a grid of long streets that cross, and a town of
 * short ones that join end to end. Both start from an erased diagram on the base layer, pick a
 * street near the middle and hand its id to `measureMove`, which times a move and its undo. The
 * time to join all streets anew follows last, and the grid adds a drag and a street that stands
 * alone.
 */
import { drawStreets, joinAll, moveStreet } from '../../../kavri/diagram/streets/layouts.testing'
import { kavri } from '../../../kavri/kavri'
import { layerName } from '../../../kavri/tenum'
import { editor } from '../../plainEditor'
import { dragFrames, type Scenes, time } from '../stopwatch'

/** Feet from one street to the next. */
const BLOCK = 200
export const TOWN_BLOCK = 320

/** Each street crosses half of all: 50 of them have 2,500 corners. */
function grid(count: number): string[] {
  // With 50 streets `reach` is 25 * 200 / 2 = 2500. The axes lie from -2400 to 2400, so each
  // street runs 100 past the last one it crosses.
  const reach = (Math.ceil(count / 2) * BLOCK) / 2
  return Array.from({ length: count }, (_, i) => {
    const at = (Math.floor(i / 2) + 0.5) * BLOCK - reach
    return i % 2 ? `M${at},${-reach} L${at},${reach}` : `M${-reach},${at} L${reach},${at}`
  })
}

/** Milliseconds from the end of an edit until the drawing is written, and for a frame of a drag. */
async function measureStreets(count: number) {
  const { diagramManager } = kavri
  editor.eraseDiagram()
  diagramManager.setActiveLayer(layerName.base)
  // The index is even, so the street is horizontal: number 24 of 50, where `at` is 12.5 * 200 -
  // 2500 = 0.
  const street = drawStreets(...grid(count))[2 * Math.floor(count / 4)]
  const id = street.getId()
  const axis = street.getAxisPath()
  const { x, y } = diagramManager.userPtToDevicePt(axis.getPointAtLength(axis.getLength() / 2 + 3 * BLOCK))
  const drag = await dragFrames(street.axis, x, y)
  diagramManager.shapesUnselectAll()
  const moved = await measureMove(id)
  // Even 100 streets reach only to 5000, so this one meets none of them.
  const [lone] = drawStreets('M6000,0 L6100,0')
  return {
    drag: drag.median,
    ...moved,
    ...(await measureMove(lone.getId(), 'a lone street')),
    'all joined anew': await time(joinAll),
  }
}

async function measureMove(id: string, name = 'one street') {
  // For the undo this runs before the clock starts, so that each run has a fresh move to take
  // back.
  const nudge = () => moveStreet(id, 12, 12)
  return {
    [`${name} moved`]: await time(nudge),
    [`${name}: undo`]: await time(() => kavri.transactor.transactionUndo(), nudge),
  }
}

/** Roads that cross each other, each a chain of streets that change their width by transitions. */
export function town(roads: number, streets: number): string[] {
  return Array.from({ length: roads * streets }, (_, n) => {
    // Street 4 of `town(7, 3)` has road 1 and i 1, which gives `M0,210 L0,430 | lanes 4 | joins
    // 4`. Between two streets of a road 100 feet stay free.
    const [road, i] = [Math.floor(n / streets), n % streets]
    const [from, to] = [i * TOWN_BLOCK - 110, i * TOWN_BLOCK + 110]
    const at = Math.floor(road / 2) * TOWN_BLOCK
    const axis = road % 2 ? `M${at},${from} L${at},${to}` : `M${from},${at} L${to},${at}`
    return `${axis} | lanes ${2 + 2 * (i % 2)}${i ? ` | joins ${n}` : ''}`
  })
}

async function measureTown(roads: number, streets: number) {
  editor.eraseDiagram()
  kavri.diagramManager.setActiveLayer(layerName.base)
  const middle = drawStreets(...town(roads, streets))[
    2 * Math.floor(roads / 4) * streets + Math.floor(streets / 2)
  ]
  return { ...(await measureMove(middle.getId())), 'all joined anew': await time(joinAll) }
}

export default {
  ...Object.fromEntries([10, 25, 50, 100].map((count) => [`${count} streets`, () => measureStreets(count)])),
  'town of 21 streets with transitions': () => measureTown(7, 3),
  'town of 200 streets with transitions': () => measureTown(20, 10),
} satisfies Scenes
