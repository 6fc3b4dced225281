/*
 * Checks how photos and drawn shapes are stacked in a layer: a photo sinks below what is traced on
 * it, and keeps its place when the new shape lies beside it. Photos are centred in the view and
 * told apart by their width, while buildings and streets are drawn with the pointer. The order is
 * then read from the children of the active layer, lowest first. Pixels are 2.5 inches here too,
 * so a photo 1000 inches wide covers 400 pixels.
 */
import { beforeEach, expect, test } from 'vitest'
import { storedText } from '../diagram/drawing.testing'
import { EditorState } from '../EditorState'
import { click, drag, openTestEditor, reported, undoSteps } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import { createImage } from '../shape/basic/image/create'
import { pictureIn } from '../shape/basic/image/role'
import { drawWith } from '../shape/samples.testing'
import type { LayerName } from '../tenum'

type At = [x: number, y: number]

const PIXEL = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'

const drawStreet = async (...points: At[]) => {
  EditorState.executeCommand('draw_streetStraight')
  await drag(points)
}
const drawBuilding = async (from: At, to: At) => {
  EditorState.executeCommand('draw_structure')
  // Goes round the rectangle and ends on the first corner again, which closes the outline.
  for (const corner of [from, [to[0], from[1]], to, [from[0], to[1]], from] as At[]) await click(corner)
}

/** In the middle of the drawing, so many inches wide. */
function addPhoto(width: number, height: number): void {
  kavri.transactor.shapeAddOrdered(createImage(PIXEL, width, height))
  // Centres every photo in the drawing, not just the new one, so a photo that had been moved would
  // be moved back by a later call.
  for (const { parentElement } of kavri.diagramManager.findImageShapes())
    agentOf(parentElement!).centerShapeAt(kavri.diagramManager.getViewportCenter())
}

/** What lies in the active layer, the lowest first; photos by their width. */
const pile = () =>
  Array.from(kavri.diagramManager.getActiveLayer()!.querySelectorAll(':scope > [id]'), (shape) => {
    const agent = agentOf(shape)
    // Other shapes, such as a carpet, get their agent's name here and are then dropped by the
    // filter.
    return pictureIn(agent) ? Math.round(agent.getBoundingBox()!.Width()) : agent.getAgentName()
  }).filter((name) => typeof name === 'number' || name === 'street' || name === 'structure')

beforeEach(async () => {
  await openTestEditor()
})

test.each<[LayerName, string, At, (from: At, to: At) => Promise<void>]>([
  ['structures', 'structure', [250, 250], drawBuilding],
  ['structures', 'structure across its edge', [180, 240], drawBuilding],
  ['base', 'street', [250, 250], drawStreet],
  ['base', 'street across it', [180, 240], drawStreet],
])('in the layer %s, a %s is seen on the photo from which it is traced', async (layer, title, from, draw) => {
  // The first word of the title is the agent name to expect in the pile; the rest only describes
  // the case.
  const [name] = title.split(' ')
  kavri.transactor.changeLayer(layer)
  addPhoto(1500, 1200)
  await draw([60, 60], [160, 160])
  // 400 by 200 pixels, above the larger one.
  addPhoto(1000, 500)
  await draw([620, 60], [760, 160])
  // The second shape begins at pixel 620, beyond the small photo, which ends at 600. It goes above
  // the large photo but stays below the small one.
  expect(pile()).toEqual([1500, name, name, 1000])
  const [before, steps] = [storedText(), undoSteps()]
  await draw(from, name === 'structure' ? [500, 350] : [640, 350])
  // The small photo sinks below all three shapes, even the two that do not touch it, yet stays
  // above the large photo. Drawing and sinking share one undo step.
  expect([pile(), undoSteps(), reported]).toEqual([[1500, 1000, name, name, name], steps + 1, []])
  const after = storedText()
  kavri.transactor.transactionUndo()
  expect(storedText()).toBe(before)
  kavri.transactor.transactionRedo()
  expect(storedText()).toBe(after)
})

test('a photo stays where it is when something is drawn beside it, near a turned corner', async () => {
  kavri.transactor.changeLayer('structures')
  await drawBuilding([20, 20], [60, 60])
  addPhoto(1000, 750)
  const [photo] = kavri.diagramManager.findImageShapes()
  kavri.diagramManager.shapesSelect([photo.parentElement!.id])
  kavri.transactor.selectedShapesRotate(45)
  // Turned by 45 degrees, the photo's box reaches from about pixel 152 to 648 across and 52 to 548
  // down. This building is inside that box but outside the turned photo, so the photo must not
  // sink.
  await drawBuilding([170, 70], [200, 100])
  expect(pile().slice(0, 2)).toEqual(['structure', 'structure'])
  await drawBuilding([380, 280], [420, 320])
  // Drawn on the middle of the photo, so now it sinks below all the buildings. The slice leaves
  // out the photo's own entry.
  expect(pile().slice(1)).toEqual(['structure', 'structure', 'structure'])
})

test('a picture stays on its carpet when walls are drawn around it', async () => {
  kavri.transactor.changeLayer('structures')
  drawWith('rect')
  addPhoto(200, 150)
  await drawBuilding([250, 200], [550, 400])
  // The walls enclose the photo, yet it stays on top of them, unlike a photo that is traced. The
  // carpet is not listed, because pile leaves it out.
  expect(pile()).toEqual(['structure', 200])
})
