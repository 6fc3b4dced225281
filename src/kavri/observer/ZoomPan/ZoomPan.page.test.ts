/*
 * Drives zooming and panning through commands and bus topics in a test editor, and judges the
 * outcome by the scale, in diagram units per pixel, and by the diagram point in the middle of the
 * view. The cases cover the empty diagram, active views, fitting, resizing, the zoom limits,
 * invalid input and placement on whole pixels. Several tests change the editor element's size and
 * then call resize themselves to make the editor take it in.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EditorMain } from '../../EditorMain'
import { EditorState } from '../../EditorState'
import { drag, openTestEditor } from '../../editor/editor.testing'
import { kavri } from '../../kavri'
import { samples } from '../../shape/samples.testing'
import { Topic } from '../../tenum'
import { publish, subscribe } from '../../topic'

let editor: EditorMain
beforeEach(async () => {
  editor = await openTestEditor()
})

const unitsPerPixel = () => kavri.diagramManager.getUserUnitsPerPixel()
const center = () => {
  const { x, y } = kavri.diagramManager.getViewportCenter()
  // Rounding a tiny negative number gives -0, which toEqual tells apart from 0; adding 0 turns it
  // into plain 0.
  return [x, y].map((value) => Math.round(value * 1000) / 1000 + 0)
}

test('an empty diagram shows its origin in the middle, at the initial scale', () => {
  EditorState.executeCommand('zoomIn')
  publish(Topic.pan, 70, 30)
  EditorState.executeCommand('zoomToFit')
  expect([unitsPerPixel(), center()]).toEqual([2.5, [0, 0]])
})

test.each([
  ['alone', () => {}],
  ['with a shape that only it shows', () => void samples['tool rect']()],
  ['in a diagram that is measured', () => void kavri.diagramManager.setActiveLayer('measurement')],
])('a view that is left, %s, leaves the usual sight of an empty diagram', (_, add) => {
  // Scale and place are disturbed first, so the expected values cannot be just an untouched start.
  publish(Topic.zoom, 1, { x: 100, y: 100 })
  EditorState.executeCommand('addView')
  add()
  EditorState.executeCommand('deactivateView')
  expect([unitsPerPixel(), center()]).toEqual([2.5, [0, 0]])
})

test('whoever has looked closer comes back to the active view by choosing it again', () => {
  EditorState.executeCommand('addView')
  const seen = () => [kavri.diagramManager.getActiveViewKey(), unitsPerPixel(), center()]
  const before = seen()
  EditorState.executeCommand('zoomIn')
  expect(seen()).not.toEqual(before)
  EditorState.executeCommand('activateView', 1)
  expect(seen()).toEqual(before)
  // One undo removes the view itself, so neither the zoom nor choosing the view again has left an
  // undo step on top.
  EditorState.executeCommand('undo')
  expect(kavri.diagramManager.findViewShapes()).toEqual([])
})

test('a fit shows all that is drawn, and does so again when the room changes', async () => {
  EditorState.executeCommand('draw_rect')
  await drag([
    [300, 200],
    [400, 280],
  ])
  EditorState.executeCommand('zoomToFit')
  // At 2.5 units per pixel around pixel (400, 300), with y pointing up, the drag spans x from -250
  // to 0 and y from 50 to 250. Its middle is therefore (-125, 150).
  expect(center()).toEqual([-125, 150])
  const closeUp = unitsPerPixel()
  expect(closeUp).toBeLessThan(0.5)
  document.getElementById('test-editor')!.style.width = '400px'
  editor.resize()
  expect(center()).toEqual([-125, 150])
  // The narrower room forces a smaller picture, so each pixel covers more units than before.
  expect(unitsPerPixel()).toBeGreaterThan(closeUp)
})

test('when the room changes, the middle of the view stays where it is', () => {
  publish(Topic.pan, 70, 30)
  const before = center()
  document.getElementById('test-editor')!.style.height = '300px'
  editor.resize()
  expect(center()).toEqual(before)
})

function resize(width: number, height: number): void {
  const { style } = document.getElementById('test-editor')!
  Object.assign(style, { width: `${width}px`, height: `${height}px` })
  editor.resize()
}

test('a drawing area that gets its old size back shows what it showed, also after a look around', () => {
  resize(900, 600)
  publish(Topic.pan, 70, 30)
  EditorState.executeCommand('zoomIn')
  const before = [center(), unitsPerPixel()]
  // Sizes with a zero side are mixed in because they must neither change the scale nor count as a
  // size to come back from.
  for (const [width, height] of [
    [500, 600],
    [900, 600],
    [450, 300],
    [0, 600],
    [900, 0],
    [0, 0],
    [450, 600],
    [900, 600],
  ])
    resize(width, height)
  expect([center(), unitsPerPixel()]).toEqual([before[0], expect.closeTo(Number(before[1]), 9)])
  resize(450, 300)
  expect(unitsPerPixel(), 'half as large it shows as much').toBeGreaterThan(1.9 * Number(before[1]))
  resize(500, 600)
  EditorState.executeCommand('zoomOut')
  // The pan and the zoom out happen at the smaller size. The later zoom in cancels the zoom out,
  // so the scale must match the first one again.
  publish(Topic.pan, 40, 0)
  resize(900, 600)
  EditorState.executeCommand('zoomIn')
  expect(unitsPerPixel()).toBeCloseTo(Number(before[1]), 9)
})

test.each([
  ['closest', 'zoomIn', 'zoomOut', [450, 900]],
  ['farthest', 'zoomOut', 'zoomIn', [900, 450]],
])('at the %s zoom, too', (_, command, back, widths) => {
  resize(widths[0]!, 600)
  // Forty steps are enough to run into the limit, where further presses no longer change the
  // scale.
  for (let presses = 0; presses < 40; presses++) EditorState.executeCommand(command)
  const before = unitsPerPixel()
  for (const width of [...widths, ...widths]) {
    resize(width, 600)
    // A pan between two sizes must not discard the factor that the limit held back.
    publish(Topic.pan, 5, 0)
  }
  resize(widths[0]!, 600)
  expect(unitsPerPixel()).toBeCloseTo(before, 9)
  resize(widths[1]!, 600)
  // A zoom chosen by the user drops the withheld factor, so from here the sizes should cancel out
  // exactly.
  for (let presses = 0; presses < 4; presses++) EditorState.executeCommand(back)
  const farFromLimit = unitsPerPixel()
  for (const width of widths) resize(width, 600)
  // toBeCloseTo compares absolute differences; dividing first makes the tolerance relative,
  // whatever the size of the scale.
  expect(unitsPerPixel() / farFromLimit).toBeCloseTo(1, 9)
})

test('zooming out ends where the whole canvas is seen, and its command says so', () => {
  const states: [string, boolean][] = []
  subscribe(Topic.editorActionEnable, (command, isEnabled) => void states.push([String(command), isEnabled]))
  for (let i = 0; i < 20; i++) EditorState.executeCommand('zoomOut')
  const { left, right } = kavri.diagramManager.getVisibleCanvasRect()
  expect(right - left).toBeGreaterThan(2 * 190080)
  // The state is published again with each zoom, so only the last entry for a command counts.
  expect(states.findLast(([command]) => command === 'zoomOut')).toEqual(['zoomOut', false])
  expect(states.findLast(([command]) => command === 'zoomIn')).toEqual(['zoomIn', true])
})

test('a matrix that is no matrix is refused', () => {
  const before = kavri.diagramManager.viewportCTM
  expect(() => publish(Topic.pan, Number.NaN, 0)).toThrow('Attempt to set invalid zoom/pan transform matrix')
  // The same object is expected, not merely an equal one: the error must come before any new
  // transform is set.
  expect(kavri.diagramManager.viewportCTM).toBe(before)
})

test('beside an active view the drawing lies on whole pixels, or its lines would be soft', () => {
  EditorState.executeCommand('addView')
  for (const command of ['zoomToFit', 'zoomOut', 'zoomIn']) {
    EditorState.executeCommand(command)
    const { e, f } = kavri.diagramManager.viewportCTM
    // The remainder of a negative offset is negative or -0, and Math.abs removes both signs.
    expect([e % 1, f % 1].map(Math.abs)).toEqual([0, 0])
  }
})
