import { drawStreets, joinAll, moveStreet } from '../../../kavri/diagram/streets/layouts.testing'
import { kavri } from '../../../kavri/kavri'
import { layerName } from '../../../kavri/tenum'
import { editor } from '../../plainEditor'
import { dragFrames, type Scenes, time } from '../stopwatch'

/** Feet from one street to the next. */
const BLOCK = 200

/** Each street crosses half of all: 50 of them have 2,500 corners. */
function grid(count: number): string[] {
  const reach = (Math.ceil(count / 2) * BLOCK) / 2
  return Array.from({ length: count }, (_, i) => {
    const at = (Math.floor(i / 2) + 0.5) * BLOCK - reach
    return i % 2 ? `M${at},${-reach} L${at},${reach}` : `M${-reach},${at} L${reach},${at}`
  })
}

/** Milliseconds from the end of an edit until the drawing is written, and for a frame of a drag. */
async function measureStreets(count: number) {
  const { diagramManager, transactor } = kavri
  editor.eraseDiagram()
  diagramManager.setActiveLayer(layerName.base)
  const street = drawStreets(...grid(count))[2 * Math.floor(count / 4)]
  const id = street.getId()
  const axis = street.getAxisPath()
  const { x, y } = diagramManager.userPtToDevicePt(axis.getPointAtLength(axis.getLength() / 2 + 3 * BLOCK))
  const drag = await dragFrames(street.axis, x, y)
  diagramManager.shapesUnselectAll()
  const nudge = () => moveStreet(id, 12, 12)
  return {
    drag: drag.median,
    'one street moved': await time(nudge),
    'undo of that': await time(() => transactor.transactionUndo(), nudge),
    'all joined anew': await time(joinAll),
  }
}

export default Object.fromEntries(
  [10, 25, 50, 100].map((count) => [`${count} streets`, () => measureStreets(count)]),
) satisfies Scenes
