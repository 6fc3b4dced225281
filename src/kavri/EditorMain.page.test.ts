/*
 * Plays pointer and keyboard input against a whole editor in the page and compares the shapes'
 * boxes, the selection, the active mode and the number of undo steps. Input is given in client
 * pixels, boxes come back in inches as x, y, width and height. A fresh editor is opened before
 * each test, and the larger group then draws a rectangle in it, so its counts start at one undo
 * step.
 */
import { beforeEach, describe, expect, onTestFinished, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import type { EditorMain } from './EditorMain'
import { EditorState } from './EditorState'
import {
  boxes,
  click,
  drag,
  move,
  openTestEditor,
  press,
  release,
  reported,
  undoSteps,
} from './editor/editor.testing'
import { kavri } from './kavri'
import { Topic } from './tenum'
import { type Channel, publish, subscribe } from './topic'

let editor: EditorMain
beforeEach(async () => {
  editor = await openTestEditor()
})

const selection = () => kavri.diagramManager.idsSelectedShapes

/** At the initial zoom a pixel shows 2.5 inches; the middle of the view is the origin. */
async function drawRectangle(): Promise<void> {
  // The middle of the view is at pixel (400, 300) and y grows upwards. The corners (300, 200) and
  // (400, 280) therefore give x = -100 * 2.5 = -250, y = 20 * 2.5 = 50, width 250 and height 200.
  EditorState.executeCommand('draw_rect')
  await drag([
    [300, 200],
    [360, 250],
    [400, 280],
  ])
}

/**
 * Starts in the middle of the drawn rectangle and ends 40 pixels further right, which is 100
 * inches.
 */
const TO_THE_RIGHT: [number, number][] = [
  [350, 240],
  [370, 240],
  [390, 240],
]

test('start-up goes from the diagram over the modes to the layers, the view and the active layer', async () => {
  const steps: unknown[][] = []
  const layers = () => kavri.diagramManager.viewport.querySelectorAll(':scope > g').length
  // The callback gets the editor while it starts, so the listeners are in place before the first
  // topic is published.
  await openTestEditor((starting) => {
    const note = (topic: Channel, name: string) =>
      subscribe(topic, () => steps.push([name, starting.getActiveObserverName(), layers()]))
    note(Topic.refreshActionButton, 'mode')
    note(Topic.isDirty, 'diagram')
    note(Topic.zoomPan, 'view')
    note(Topic.setDefaultLayer, 'active layer')
  })
  // Topics may be published repeatedly; only the first entry of each name is kept. The list stays
  // in order of time, so it shows the sequence of the start-up together with the layers present at
  // each point.
  const firsts = steps.filter(([name], at) => at === steps.findIndex(([other]) => other === name))
  expect(firsts).toEqual([
    ['mode', 'ready', 0],
    ['diagram', 'ready', 8],
    ['view', 'ready', 8],
    ['active layer', 'ready', 8],
  ])
})

test('a rectangle is drawn, and undone in one step', async () => {
  await drawRectangle()
  expect(boxes()).toEqual([[-250, 50, 250, 200]])
  expect(selection()).toEqual(['kvr-s-1'])
  expect([editor.getActiveObserverName(), undoSteps()]).toEqual(['ready', 1])
  EditorState.executeCommand('undo')
  expect(boxes()).toEqual([])
  expect(reported).toEqual([])
})

test('an editor that follows another one in the page offers no undo', async () => {
  await drawRectangle()
  await openTestEditor()
  let canUndo: boolean | undefined
  // The listener has to be there before the states are sent out on the next line. If undo were not
  // mentioned at all, canUndo would stay undefined and the test would fail.
  EditorState.on('commandEnable', (id, state) => id === 'undo' && (canUndo = state))
  EditorState.initializeCommandEnabledState()
  expect(canUndo).toBe(false)
})

const RECTANGLE = [-250, 50, 250, 200]
const MOVED = [-150, 50, 250, 200]

describe('with a rectangle drawn', () => {
  // Runs after the outer beforeEach, so the rectangle lands in the new editor. It is kvr-s-1 and
  // still selected when a test begins.
  beforeEach(drawRectangle)

  // Two pixels would be 5 inches; such a small movement counts as a click and not as a drag.
  test('a press that moves 2 pixels changes nothing', async () => {
    await drag([
      [350, 240],
      [352, 240],
    ])
    expect([boxes(), undoSteps()]).toEqual([[RECTANGLE], 1])
  })

  test('40 pixels at the initial zoom are 100 inches and one undo step', async () => {
    await drag(TO_THE_RIGHT)
    expect([boxes(), undoSteps()]).toEqual([[MOVED], 2])
    EditorState.executeCommand('undo')
    expect(boxes()).toEqual([RECTANGLE])
  })

  test('a drag that is broken off is one undo step', async () => {
    await press(TO_THE_RIGHT[0]!)
    for (const point of TO_THE_RIGHT) await move(point)
    // Ends the drag while the button is still down. The shape keeps the place of the last move
    // before, and the move to (500, 500) no longer reaches it.
    publish(Topic.terminateDraw)
    await move([500, 500])
    await release([500, 500])
    expect([boxes(), undoSteps()]).toEqual([[MOVED], 2])
  })

  test('undo in the middle of a drag takes the drag back, and redo repeats it', async () => {
    await press(TO_THE_RIGHT[0]!)
    for (const point of TO_THE_RIGHT) await move(point)
    EditorState.executeCommand('undo')
    await move([500, 500])
    await release([500, 500])
    expect(boxes()).toEqual([RECTANGLE])
    // Redo brings back the drag as far as it had come at the undo, 100 inches, and nothing of the
    // later moves.
    EditorState.executeCommand('redo')
    expect([boxes(), reported]).toEqual([[MOVED], []])
  })

  test('a drawing that another tool interrupts leaves neither shape nor undo step', async () => {
    EditorState.executeCommand('draw_ellipse')
    await press([500, 300])
    await move([560, 350])
    // The unfinished ellipse is already a shape in the diagram, so the change of tool has to
    // remove it again.
    expect(boxes()).toHaveLength(2)
    EditorState.executeCommand('draw_line')
    expect([boxes(), undoSteps(), editor.getActiveObserverName()]).toEqual([[RECTANGLE], 1, 'preDraw'])
    await release([560, 350])
  })

  test('a click with a tool draws nothing', async () => {
    EditorState.executeCommand('draw_ellipse')
    await click([500, 300])
    expect([boxes(), undoSteps(), editor.getActiveObserverName()]).toEqual([[RECTANGLE], 1, 'ready'])
  })

  test('undo in the middle of a drawing takes back the drawing and nothing else', async () => {
    EditorState.executeCommand('draw_ellipse')
    await press([500, 300])
    await move([560, 350])
    EditorState.executeCommand('undo')
    await release([560, 350])
    expect([boxes(), reported]).toEqual([[RECTANGLE], []])
  })

  test('a handle resizes in one step; pressed alone it changes nothing', async () => {
    // The handle in the middle of the right edge: x is 400, and y is halfway between 200 and 280.
    await click([400, 240])
    expect([boxes(), undoSteps()]).toEqual([[RECTANGLE], 1])
    await drag([
      [400, 240],
      [420, 240],
      [440, 240],
    ])
    // The handle moved 40 pixels, so the width grows by 100 to 350 while the left edge stays.
    expect([boxes(), undoSteps()]).toEqual([[[-250, 50, 350, 200]], 2])
  })

  test('a handle that comes back to where it was leaves no undo step', async () => {
    EditorState.executeCommand('draw_line')
    await drag([
      [500, 400],
      [600, 400],
    ])
    // Goes away and returns to the same pixel. The two steps counted below are the rectangle and
    // the line.
    await drag([
      [600, 400],
      [640, 450],
      [600, 400],
    ])
    expect(undoSteps()).toBe(2)
  })

  test('a diagram that is loaded in the middle of a drag stays as it comes', async () => {
    const text = await new Promise<string | undefined>((resolve) => editor.store({}, resolve))
    await press([350, 240])
    await move([390, 240])
    // Loaded while the button is down: the later moves must not shift the new shapes, and the undo
    // history starts empty.
    editor.load(text!, () => {})
    await move([450, 300])
    await release([450, 300])
    expect([boxes(), undoSteps()]).toEqual([[[-250, 50, 250, 200]], 0])
  })

  test('a drag with Ctrl moves a copy', async () => {
    await drag(TO_THE_RIGHT, { keys: ['ctrl'] })
    // The original keeps its place and the copy is selected instead. Copying and moving share one
    // step, so a single undo removes the copy.
    expect([boxes(), selection(), undoSteps()]).toEqual([[RECTANGLE, MOVED], ['kvr-s-2'], 2])
    EditorState.executeCommand('undo')
    expect(boxes()).toEqual([RECTANGLE])
  })

  test('clicks select; Shift adds and takes away', async () => {
    EditorState.executeCommand('draw_rect')
    await drag([
      [500, 200],
      [560, 260],
    ])
    expect(selection()).toEqual(['kvr-s-2'])
    await click([350, 240], { keys: ['shift'] })
    // Shape 1 was added last and yet is named first: the list does not follow the order of the
    // clicks.
    expect(selection()).toEqual(['kvr-s-1', 'kvr-s-2'])
    await click([530, 230], { keys: ['shift'] })
    expect(selection()).toEqual(['kvr-s-1'])
    await click([600, 500])
    expect(selection()).toEqual([])
    // Starts on the empty canvas and spans both rectangles, so the frame selects them together.
    await drag(
      [
        [250, 150],
        [600, 300],
      ],
      { keys: ['ctrl', 'shift'] },
    )
    expect(selection()).toEqual(['kvr-s-1', 'kvr-s-2'])
  })

  test('a drag of the canvas keeps the grabbed point under the pointer', async () => {
    const grabbed = kavri.diagramManager.clientPtToUserPt({ x: 600, y: 500 })
    await drag([
      [600, 500],
      [500, 400],
      [200, 300],
    ])
    // The user point that was under (600, 500) must now be under (200, 300). The tolerance allows
    // for rounding; panning changes only the view, hence no further undo step.
    const now = kavri.diagramManager.clientPtToUserPt({ x: 200, y: 300 })
    expect(now.distance(grabbed)).toBeLessThan(0.01)
    expect([boxes(), editor.getActiveObserverName(), undoSteps()]).toEqual([[RECTANGLE], 'ready', 1])
  })

  test('a secondary press selects the shape and opens its menu', async () => {
    // Clears the selection first, so that the secondary press alone has to select the shape.
    await click([600, 500])
    await click([350, 240], { button: 'right' })
    expect(selection()).toEqual(['kvr-s-1'])
    expect(document.querySelector('#kavriContextMenu [role=menuitem]')).not.toBeNull()
    expect(editor.getActiveObserverName()).toBe('ready')
  })

  test.each([
    ['the selected shape, whatever covers it', true],
    ['what lies in the middle', false],
  ])('the menu key opens the menu of %s', async (_, isSelected) => {
    const [below] = selection()
    EditorState.executeCommand('draw_rect')
    await drag([
      [320, 220],
      [500, 400],
    ])
    // A newly drawn shape is selected, so the selection is cleared before the case is set up. The
    // second rectangle covers the centre of the first, but only the second reaches the middle of
    // the view.
    kavri.diagramManager.shapesUnselectAll()
    if (isSelected) kavri.diagramManager.shapeSelectById(below!)
    await userEvent.keyboard('{Shift>}{F10}{/Shift}')
    expect(selection()).toEqual([isSelected ? below : 'kvr-s-2'])
    const menu = document.querySelector('#kavriContextMenu')!
    expect(document.activeElement).toBe(menu.querySelector('[role=menuitem]'))
    const { x, y } = menu.getBoundingClientRect()
    // The menu opens 2 pixels below its point: the centre of the selected shape, (350, 240), or
    // the middle of the view, (400, 300).
    expect([x, y].map(Math.round)).toEqual(isSelected ? [350, 242] : [400, 302])
  })

  test('Escape leaves the selected shapes, and then is for the page', async () => {
    const heard: boolean[] = []
    const hear = ({ defaultPrevented }: Event) => heard.push(defaultPrevented)
    document.addEventListener('keydown', hear)
    onTestFinished(() => document.removeEventListener('keydown', hear))
    await userEvent.keyboard('{Escape}')
    // The first Escape is used up by the editor and does not even reach the listener on the
    // document. The second arrives there with its default action intact.
    expect([selection(), heard]).toEqual([[], []])
    await userEvent.keyboard('{Escape}')
    expect(heard).toEqual([false])
  })

  test('a mode that fails is reported and left', async () => {
    const { diagramManager } = kavri
    // The override makes the drag throw inside the editor. The error must be reported once, the
    // shape stay where it was and the mode return to "ready".
    diagramManager.getShapesBBox = () => {
      throw new Error('broken')
    }
    await drag(TO_THE_RIGHT)
    expect(reported).toEqual([new Error('broken')])
    expect([boxes(), editor.getActiveObserverName()]).toEqual([[RECTANGLE], 'ready'])
  })
})
