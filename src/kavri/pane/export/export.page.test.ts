/*
 * Checks what the export dialog answers after it has been configured, edited, cancelled or filled
 * in wrongly. The callback puts its arguments into `answers`, which is emptied before each test
 * because the tests share it.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { registry } from '../../ui'
import '../../theme/kavri.css'
import { ExportImageOptionsDialog } from '.'

const answers: unknown[][] = []
let dialog: ExportImageOptionsDialog

const field = (id: string) => (registry.byId(id) as unknown as { control: HTMLInputElement }).control
const show = () => dialog.show((...answer) => answers.push(answer))

beforeEach(() => {
  answers.length = 0
  dialog = new ExportImageOptionsDialog({ duration: 0 })
})

afterEach(() => dialog.destroy())

test('answers with what stands in the fields; the clipboard takes PNG only, without a resolution', async () => {
  // Height and margin aren't named and keep their defaults, 1200 and 10. `x` belongs to no control
  // and is passed over.
  dialog.configure('file', {
    width: 800,
    format: 'image/jpeg',
    resolution: 75,
    includeMeasurements: true,
    x: 1,
  })
  await show()
  dialog.okButton.domNode.click()
  const options = {
    width: 800,
    height: 1200,
    margin: 10,
    resolutionPixels: 75,
    format: 'image/jpeg',
    includeFieldMeasurements: true,
  }
  expect(answers.pop()).toEqual([true, options])
  await dialog.hide()
  // The dialog keeps the earlier values, so the format alone differs in the second answer; the
  // hidden resolution is still passed on as 75.
  dialog.configure('clipboard', { title: 'Copy' })
  await show()
  for (const row of ['kvr-imageFormatRow', 'kvr-imageResolutionRow'])
    expect(document.getElementById(row)).not.toBeVisible()
  dialog.okButton.domNode.click()
  expect(answers.pop()).toEqual([true, { ...options, format: 'image/png' }])
})

test('margins leave something of the drawing', async () => {
  dialog.configure('file', { margin: 30 })
  await show()
  await userEvent.fill(field('kvr-heightSpinner'), '40')
  // Leaving the field makes the new height count. The shorter side is now 40, so the margin of 30
  // is cut to 20.
  await userEvent.tab()
  expect(field('kvr-marginSpinner').value).toBe('20')
  await userEvent.keyboard('{Escape}')
  expect(answers).toEqual([[false]])
})

test('a width that is no number is reported, and nothing is exported', async () => {
  await show()
  await userEvent.fill(field('kvr-widthSpinner'), '8 in')
  await userEvent.click(dialog.okButton.domNode)
  // The refused field gets the focus, and the callback isn't called.
  expect([answers, document.activeElement]).toEqual([[], field('kvr-widthSpinner')])
  expect(document.body.textContent).toContain('Value must be between 10 and')
})
