/*
 * Times the drag of a long linear symbol's end over 5000 shapes, for three ways of repeating
 * figures along it, and then the undo of a move. Each symbol stays in the diagram when the next is
 * added.
 */
import { kavri } from '../../../kavri/kavri'
import { addLinear, cones, guardrail } from '../../../kavri/shape/symbol/linear/samples.testing'
import { type Figures, type Scenes, settle, time } from '../stopwatch'
import { dragHandle, fillView } from './shapes'

/** Bent, 1,000 ft long, and with its end in the middle of the view. */
function addLong(document: string): SVGElement {
  const { x, y } = kavri.diagramManager.getVisibleCanvasRect().Center()
  // The line is 5,900 in long and the arc about 6,117, which makes 12,017 in or some 1,001 ft.
  return addLinear(document, `M${x - 11900},${y}L${x - 6000},${y}A9000,9000 0 0 1 ${x},${y}`)
}

async function measure(): Promise<Figures> {
  await settle()
  fillView(5000)
  const figures = {
    'drag the end, a post every 75 in': await dragHandle(addLong(guardrail(75)), '2-2'),
    'the same, a figure every 10 in': await dragHandle(addLong(guardrail(10)), '2-2'),
    'the same, a whole shape every 75 in': await dragHandle(addLong(cones('nrepeatOffset="75"')), '2-2'),
  }
  // This moves the last symbol, which dragHandle left selected.
  const move = () => kavri.transactor.selectedShapesOffset(10, 10)
  return { ...figures, 'undo of a move': await time(() => kavri.transactor.transactionUndo(true), move) }
}

export default { 'a linear symbol of 1,000 ft among 5000 shapes': measure } satisfies Scenes
