import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import { EditorState } from '../EditorState'
import { click, drag, openTestEditor, reported, undoSteps } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { CurbReturnShape } from '../shape/road/curbReturn'
import { agentName } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'

/** The editor shows 2.5 inches in each pixel. */
type At = [x: number, y: number]

async function draw(...points: At[]): Promise<void> {
  EditorState.executeCommand('draw_streetStraight')
  await drag(points)
}

const corners = () =>
  kavri.diagramManager
    .findShapesByAgentName(agentName.curbReturn)
    .map((shape) => agentOf<CurbReturnShape>(shape))
const selected = () => corners().find((one) => kavri.diagramManager.isShapeSelected(one.getId()))!
const feet = () =>
  selected()
    .getStripeRecords()
    .map(({ setbackPref }) => setbackPref / 12)

const onScreen = (point: GeomPoint): At => {
  const { x, y } = kavri.diagramManager.userPtToDevicePt(point)
  const { left, top } = kavri.diagramManager.svgroot.getBoundingClientRect()
  return [x + left, y + top]
}

/** Drags an end of the selected corner away from the apex. */
async function pull(index: number, inches: number): Promise<void> {
  const from = selected().getDragHandleDefs()[index].ptUser!
  const points = [0, 0.3, 0.6, 1].map((part) => {
    const point = from.clone()
    point.offsetToward(selected().getPointApex()!, -part * inches)
    return onScreen(point)
  })
  await drag(points)
}

beforeEach(async () => {
  openTestEditor()
  await draw([200, 300], [600, 300])
  await draw([400, 150], [400, 450])
  kavri.diagramManager.shapesUnselectAll()
  const [start, stop] = [corners()[0].getPointStart()!, corners()[0].getPointStop()!]
  const middle = start.MidPoint(stop)
  middle.offsetToward(corners()[0].getPointApex()!, 0.414 * 0.5 * start.distance(stop))
  await click(onScreen(middle))
})

test('setbacks follow the pointer to whole feet, no nearer than one, each in one undo step', async () => {
  const [steps, before] = [undoSteps(), storedText()]
  expect(feet()).toEqual([5, 5])
  await pull(0, 58)
  expect([feet(), undoSteps(), reported]).toEqual([[10, 5], steps + 1, []])
  await pull(1, -200)
  expect([feet(), undoSteps()]).toEqual([[10, 1], steps + 2])
  const after = storedText()
  kavri.transactor.transactionUndo()
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  kavri.transactor.transactionRedo()
  kavri.transactor.transactionRedo()
  expect(storedText()).toBe(after)
})

test('a corner that is dragged as a copy stays alone, and shows that it is selected', async () => {
  const [before, [corner]] = [storedText(), corners()]
  const [x, y] = onScreen(readPolyArc(corner.getCurve()).getMidPoint())
  await drag(
    [
      [x, y],
      [x + 10, y],
      [x + 30, y],
    ],
    { keys: ['ctrl'] },
  )
  expect(document.getElementById(`${corner.getId()}-sel`)).not.toBeNull()
  expect(storedText()).toBe(before)
})
