import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import { EditorState } from '../EditorState'
import { click, drag, openTestEditor, reported, undoSteps } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { createImage } from '../shape/basic/image/create'
import { pictureIn } from '../shape/basic/image/role'
import type { LayerName } from '../tenum'

type At = [x: number, y: number]

const PIXEL = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

const drawStreet = async (...points: At[]) => {
  EditorState.executeCommand('draw_streetStraight')
  await drag(points)
}
const drawBuilding = async (from: At, to: At) => {
  EditorState.executeCommand('draw_structure')
  for (const corner of [from, [to[0], from[1]], to, [from[0], to[1]], from] as At[]) await click(corner)
}

/** What lies in the active layer, the lowest first. */
const pile = () =>
  Array.from(kavri.diagramManager.getActiveLayer()!.querySelectorAll(':scope > [id]'), (shape) => {
    const agent = agentOf(shape)
    return pictureIn(agent) ? 'photo' : agent.getAgentName()
  }).filter((name) => name === 'photo' || name === 'street' || name === 'structure')

beforeEach(async () => {
  await openTestEditor()
})

test.each<[LayerName, string, (from: At, to: At) => Promise<void>]>([
  ['structures', 'structure', drawBuilding],
  ['base', 'street', drawStreet],
])('in the layer %s, a %s is seen on the photo from which it is traced', async (layer, name, draw) => {
  kavri.transactor.changeLayer(layer)
  await draw([60, 60], [160, 160])
  // 400 by 200 pixels, in the middle of the drawing.
  kavri.transactor.shapeAddOrdered(createImage(PIXEL, 1000, 500))
  const [photo] = kavri.diagramManager.findImageShapes()
  agentOf(photo.parentElement!).centerShapeAt(kavri.diagramManager.getViewportCenter())
  await draw([620, 60], [760, 160])
  expect(pile()).toEqual([name, name, 'photo'])
  const [before, steps] = [storedText(), undoSteps()]
  await draw([250, 250], [400, 350])
  expect([pile(), undoSteps(), reported]).toEqual([['photo', name, name, name], steps + 1, []])
  const after = storedText()
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  kavri.transactor.transactionRedo()
  expect(storedText()).toBe(after)
})
