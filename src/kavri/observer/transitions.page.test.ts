import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/testDrawing'
import { EditorState } from '../EditorState'
import { drag, openTestEditor, reported, undoSteps } from '../editor/testEditor'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { StreetTransition } from '../shape/streetTransition'
import { agentName } from '../tenum'

/** The editor shows 2.5 inches in each pixel. */
type At = [x: number, y: number]

async function draw(...points: At[]): Promise<void> {
  EditorState.executeCommand('draw_streetStraight')
  await drag(points)
}

const transition = () =>
  agentOf<StreetTransition>(kavri.diagramManager.findShapesByAgentName(agentName.streetTransition)[0])

beforeEach(async () => {
  openTestEditor()
  await draw([50, 300], [300, 300])
  await draw([600, 300], [780, 300])
  kavri.diagramManager.shapesSelectAll()
  kavri.transactor.selectedStreetsConnect()
})

/** Of the transition and its streets, in whole inches. */
const places = () =>
  [transition(), ...transition().getConnectedStreets()].map((one) => {
    const { x, y } = one.getAxisPath().getPointStart()!
    return `${Math.round(x)},${Math.round(y) + 0}`
  })

test('a transition takes its streets along, in one undo step', async () => {
  const [steps, before] = [undoSteps(), storedText()]
  expect(places()).toEqual(['-475,0', '-875,0', '725,0'])
  kavri.diagramManager.shapesUnselectAll()
  await drag([
    [450, 290],
    [460, 260],
    [480, 200],
  ])
  expect([places(), undoSteps(), reported]).toEqual([['-400,225', '-800,225', '800,225'], steps + 1, []])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('one of its streets goes, and it is free until it finds another', async () => {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(transition().getConnectedStreets()[1].getId())
  kavri.transactor.selectedShapesDelete()
  expect(transition().getConnectedStreets()).toHaveLength(1)
  expect(transition().getStripes()).toEqual([])
  kavri.transactor.transactionUndo()
  expect(transition().getStripes()).toHaveLength(3)
})
