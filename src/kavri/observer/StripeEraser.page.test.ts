/*
 * Checks the stripe eraser by pressing, moving and releasing the pointer in a test editor. One
 * test erases on a simplified street and replaces the transactor's paint call with a spy, so it
 * verifies the arguments handed over and not the painting. The other runs the same gesture on a
 * free stripe and expects its pattern to stay.
 */
import { expect, test, vi } from 'vitest'
import { EditorState } from '../EditorState'
import { move, openTestEditor, press, release, reported } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { agentOf, registerShape } from '../shape/agents'
import type { FreeStripe } from '../shape/road/freeStripe'
import { createFreeStripeShape } from '../shape/road/freeStripe/create'
import { _ShapeBase } from '../shape/ShapeBase'
import { createSvgElement } from '../utility/UtilitySvg'

/** A street with one stripe along its middle. */
class StripedStreet extends _ShapeBase {
  getStreetsAtPoint() {
    return [this.node]
  }
  getStripeInProximity({ y }: { y: number }, reach: number) {
    // Only the distance from the line y = 0 counts. With no hit the answer is undefined, which the
    // eraser takes as a miss.
    return Math.abs(y) <= reach ? { stripe: { key: 7 }, part: 'primary' } : undefined
  }
  hasClosedShapeProfile() {
    return false
  }
  getStripePathDataPrimary() {
    return 'M-500,0L500,0'
  }
  onOverpassToggle() {
    return []
  }
}
registerShape('testStreet', StripedStreet)

test('the stretch of the stripe between press and release is erased', async () => {
  const editor = await openTestEditor()
  const street = createSvgElement('g', null, 'testStreet')
  const surface = createSvgElement('rect')
  for (const [name, value] of Object.entries({ x: -500, y: -100, width: 1000, height: 200 }))
    surface.setAttribute(name, String(value))
  street.append(surface)
  kavri.transactor.shapeAddOrdered(street)
  const erase = vi.spyOn(kavri.transactor, 'stripePaintPartial').mockImplementation(() => {})

  EditorState.executeCommand('draw_stripeEraser')
  // This lies 30 pixels off the stripe, beyond its reach, so the press alone already ends the
  // tool.
  await press([400, 330])
  expect(editor.getActiveObserverName()).toBe('ready')
  await release([400, 330])

  EditorState.executeCommand('draw_stripeEraser')
  await press([360, 302])
  await move([400, 310])
  expect(street.querySelector('#stripeeraser')).not.toBeNull()
  await release([440, 290])
  // The empty default lets a missing call show up as a failed comparison instead of a
  // destructuring error.
  const [[, key, part, pattern, from, to] = []] = erase.mock.calls
  // The scale is 2.5 units per pixel with x = 0 at pixel 400, so 360 and 440 become -100 and 100.
  expect(
    [key, part, pattern, from?.x, to?.x].map((value) =>
      typeof value === 'number' ? Math.round(value) : value,
    ),
  ).toEqual([7, 'primary', 'invisible', -100, 100])
  expect([street.querySelector('#stripeeraser'), editor.getActiveObserverName(), reported]).toEqual([
    null,
    'ready',
    [],
  ])
})

test('a stripe that belongs to no street is left alone', async () => {
  await openTestEditor()
  const shape = createFreeStripeShape({ x: -500, y: 0 }, { x: 500, y: 0 })
  kavri.transactor.shapeAddOrdered(shape)
  EditorState.executeCommand('draw_stripeEraser')
  // Both points lie exactly on the stripe, so a missed hit cannot explain why nothing is erased.
  await press([360, 300])
  await release([440, 300])
  const stripe = agentOf<FreeStripe>(kavri.diagramManager.findById(shape.id)!)
  expect(stripe.getSections().map(({ pattern }) => pattern)).toEqual(['singlesolid'])
  expect(reported).toEqual([])
})
