import '../../shape/allShapes'
import '../../theme/kavri.css'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { openTestDrawing } from '../../diagram/drawing.testing'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { SymbolLinear } from '../../shape/symbol/linear'
import { addLinear, guardrail } from '../../shape/symbol/linear/samples.testing'
import { ShapePropertyDialog } from '../ShapePropertyDialog'

let dialog: ShapePropertyDialog

beforeEach(() => {
  openTestDrawing()
  dialog = new ShapePropertyDialog({ duration: 1 })
  dialog.startup()
})
afterEach(() => dialog.destroy())

async function openSize(pathData: string): Promise<() => SymbolLinear> {
  const { id } = addLinear(guardrail(1000), pathData)
  kavri.diagramManager.shapeSelectById(id)
  kavri.diagramManager.publishSelectionChanged()
  dialog.show()
  await page.getByRole('tab', { name: 'Size' }).click()
  return () => agentOf<SymbolLinear>(kavri.diagramManager.findById(id)!)
}

test.each([
  ['M0,0L100,0', ['Width', 'Length']],
  ['M0,0A90,90 0 0 1 100,0', ['Width', 'Chord', 'Ordinate', 'Radius']],
  ['M0,0L100,0L100,50', ['Width']],
])('the size of a linear symbol along %s is its %j', async (pathData, expected) => {
  await openSize(pathData)
  const labels = [...dialog.domNode.querySelectorAll('label')].filter((label) => label.checkVisibility())
  expect(labels.map((label) => label.textContent.trim())).toEqual(expected)
})

test('its length can be typed, and steps no further than 5,000 feet', async () => {
  const symbol = await openSize('M0,0L100,0')
  await page.getByLabelText('Length', { exact: true }).fill('4999 ft 6 in')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => symbol().getLength()).toBeCloseTo(59994)
  await userEvent.keyboard('{ArrowUp}{ArrowUp}')
  await expect.poll(() => symbol().getLength()).toBeCloseTo(60000)
})
