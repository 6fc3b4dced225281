/*
 * Exercises the piece that joins two streets of different position: how it moves them, redraws
 * during a drag, carries a crosswalk, and survives deletion and undo. The setup draws two streets
 * on one line with a gap, selects both and connects them, so every test begins with a transition
 * and its two streets. Most checks compare the stored text before a change with the text after an
 * undo, which covers the whole drawing and not just the transition.
 */
import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import { EditorState } from '../EditorState'
import {
  click,
  drag,
  move,
  openTestEditor,
  press,
  release,
  reported,
  undoSteps,
} from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { Crosswalk } from '../shape/road/crosswalk'
import type { StreetTransition } from '../shape/road/streetTransition'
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
  // Connecting works on the selection, so both streets have to be selected first. They stay
  // selected afterwards, which is why the tests clear the selection before they pick a shape.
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
  // The streets were drawn with a gap from -250 to 500. Connecting takes 225 inches from each of
  // them, so the transition runs from -475 to 725, where the second street now starts.
  expect(places()).toEqual(['-475,0', '-875,0', '725,0'])
  kavri.diagramManager.shapesUnselectAll()
  await drag([
    [450, 290],
    [460, 260],
    [480, 200],
  ])
  // The drag is 30 pixels right and 90 up, which is 75 and 225 inches, and all three starting
  // points move by exactly that.
  expect([places(), undoSteps(), reported]).toEqual([['-400,225', '-800,225', '800,225'], steps + 1, []])
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('one of its streets goes, and it is free until it finds another', async () => {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(transition().getConnectedStreets()[1].getId())
  kavri.transactor.selectedShapesDelete()
  expect(transition().getConnectedStreets()).toHaveLength(1)
  // With one street left the transition still exists but has no stripes, so code that reads them
  // must cope with an empty list.
  expect(transition().getStripes()).toEqual([])
  kavri.transactor.transactionUndo()
  expect(transition().getStripes()).toHaveLength(3)
})

test('while it is dragged, it keeps up with its streets', async () => {
  const middle = (shape: { getComponentByKey(key: number): SVGElement | null }) =>
    shape.getComponentByKey(3)!.getBoundingClientRect().top
  kavri.diagramManager.shapesUnselectAll()
  await press([450, 290])
  await move([450, 260])
  await move([450, 200])
  // Compared before the release, so the streets have to be redrawn during the drag and not just at
  // its end.
  expect(middle(transition())).toBeCloseTo(middle(transition().getConnectedStreets()[0]))
  const hidden = () => document.querySelectorAll('[kvr-agent=streetSurface] > [opacity="0"]').length
  expect(hidden()).toBe(3)
  await release([450, 200])
  // The hidden parts come back some time after the release, so this waits for them instead of
  // checking once.
  await expect.poll(hidden).toBe(0)
  expect(middle(transition())).toBeCloseTo(middle(transition().getConnectedStreets()[0]))
})

test('a crosswalk on it follows it, and comes back with an undo', async () => {
  EditorState.executeCommand('draw_crosswalk')
  await drag([
    [450, 270],
    [450, 330],
  ])
  const length = () =>
    agentOf<Crosswalk>(kavri.diagramManager.findShapesByAgentName(agentName.crosswalk)[0]).getLength()
  const before = storedText()
  // The pointer covers just 60 pixels, or 150 inches, but the crosswalk takes the full width of
  // two lanes, 2 * 144 = 288.
  expect(length()).toBeCloseTo(288)
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(transition().getConnectedStreets()[1].getId())
  kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'LaneCount', value: 4 })
  // The crosswalk stands at x = 125, halfway along the transition. Between 288 inches at one end
  // and 576 at the other, the width there is about 432.
  expect(length()).toBeGreaterThan(400)
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})

test('when its selected stripe is deleted, it is selected as a whole', async () => {
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(transition().getId())
  // The transition is already selected as a whole, so this click goes one level deeper and picks
  // its middle stripe.
  await click([380, 300])
  expect(transition().getPropertyUI()).toBe('StripePropertyUI')
  kavri.transactor.selectedShapesDelete()
  expect(transition().getStripes()).toHaveLength(2)
  expect(transition().getPropertyUI()).toBe('StreetTransitionPropertyUI')
})

test('deleted and brought back, it has the gaps of a crossing street', async () => {
  // Crosses the transition at x = 125. The stored text is taken after this, so the undo must
  // restore the gaps at the crossing as well as the transition.
  await draw([450, 100], [450, 500])
  const before = storedText()
  kavri.diagramManager.shapesUnselectAll()
  kavri.diagramManager.shapeSelectById(transition().getId())
  kavri.transactor.selectedShapesDelete()
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
})
