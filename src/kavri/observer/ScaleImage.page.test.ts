import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { EditorMain } from '../EditorMain'
import { EditorState } from '../EditorState'
import { boxes, drag, openTestEditor, press, release, reported, undoSteps } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { nls } from '../nls'
import { agentOf } from '../shape/agents'
import { createImage } from '../shape/basic/image/create'
import { id, Topic } from '../tenum'
import { publish } from '../topic'
import { Measurement, type Uom } from '../utility/Measurement'

const PIXEL = 'data:image/gif;base64,R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'
let editor: EditorMain

/** A picture of 500 by 250 inches in the middle: 200 by 100 pixels. */
beforeEach(async () => {
  editor = await openTestEditor()
  const picture = createImage(PIXEL, 500, 250)
  kavri.transactor.shapeAddOrdered(picture, -250, 125)
  publish(Topic.shapeSelectById, picture.id)
  publish(Topic.cmdScaleImage, agentOf(picture))
})

/** Presses OK, and waits until the dialog no longer covers the drawing. */
async function agree(dialog: string): Promise<void> {
  const buttons = Array.from(document.getElementById(dialog)!.querySelectorAll('button'))
  buttons.find(({ textContent }) => textContent.trim() === nls.core.ok)!.click()
  await vi.waitUntil(() => kavri.diagramManager.svgroot.contains(document.elementFromPoint(400, 300)))
}

/** Draws a line of 10 feet on the picture, and says how long it is. */
async function scaleTo(feet: string): Promise<void> {
  await agree(id.scaleImageDialogInstructions)
  await drag([
    [352, 300],
    [380, 300],
    [400, 300],
  ])
  const field = document.getElementById(id.scaleImageDialogSize)!.querySelector('input')!
  field.value = feet
  field.dispatchEvent(new Event('input', { bubbles: true }))
  await agree(id.scaleImageDialogSize)
}

test('a line of 10 feet that is said to be 20 feet long doubles the picture about its middle', async () => {
  // A host may do so while the instructions are read.
  editor.store({}, vi.fn())
  await scaleTo('20')
  expect(boxes()).toEqual([[-500, -250, 1000, 500]])
  expect([editor.getActiveObserverName(), undoSteps(), reported]).toEqual(['ready', 2, []])
  publish(Topic.cmdScaleImage, kavri.diagramManager.getSelectedAgents()[0]!)
  await scaleTo('10000')
  expect([boxes(), undoSteps()], 'it would leave the canvas').toEqual([[[-500, -250, 1000, 500]], 2])

  onTestFinished(() => Measurement.setCurrentUom('feetAndInches'))
  const finer: [Uom, string, number][] = [
    ['feetAndInches', '10 ft 1/2 in', 120.5],
    ['feetAndQuarterInches', '9 ft 11 7/16 in', 119.4375],
    ['feetAndEighthInches', '10 ft 0.3 in', 120.3],
    ['feetAndTenths', '9.87', 118.44],
    ['meters', '3.057', 120.3543],
  ]
  let width = 1000
  for (const [uom, typed, inches] of finer) {
    Measurement.setCurrentUom(uom)
    publish(Topic.cmdScaleImage, kavri.diagramManager.getSelectedAgents()[0]!)
    await scaleTo(typed)
    width *= inches / 120
    expect(boxes()[0][2], `${typed} counts to the last digit`).toBeCloseTo(width, 2)
  }
})

test('a press beside the picture ends it without a change', async () => {
  await agree(id.scaleImageDialogInstructions)
  await press([100, 100])
  expect([editor.getActiveObserverName(), undoSteps()]).toEqual(['ready', 1])
  await release([100, 100])
})

test('the picture has its handles again, whatever ends it', () => {
  const countHandles = () => document.querySelectorAll('#kvr-handles > *').length
  kavri.diagramManager.getSelectedAgents()[0]!.dragHandlesHide()
  EditorState.executeCommand('zoomToFit')
  expect(countHandles(), 'a look ends nothing').toBe(0)
  EditorState.executeCommand('abortCurrentDraw')
  expect(countHandles()).toBe(9)
})
