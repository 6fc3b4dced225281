/*
 * Runs in a real browser with forced colors and a dark scheme emulated, and reads computed styles
 * to see that pictures, color choices and the focus mark survive. The emulation goes through the
 * DevTools protocol and is set before each test and cleared after it.
 */
import './kavri.css'
import { tabbable } from 'tabbable'
import { afterEach, beforeEach, expect, test } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import { startEditor } from '../editor/host.testing'
import { DropDownButton, openPopup } from '../ui'
import { ColorPicker } from '../widget/color/ColorPicker'

const setContrast = (features: { name: string; value: string }[]) =>
  (cdp() as unknown as { send(method: string, parameters: object): Promise<void> }).send(
    'Emulation.setEmulatedMedia',
    { features },
  )
const styleOf = (selector: string) => getComputedStyle(document.querySelector(selector)!)

beforeEach(() =>
  setContrast([
    { name: 'forced-colors', value: 'active' },
    { name: 'prefers-color-scheme', value: 'dark' },
  ]),
)
// An empty list lifts the emulation, which would otherwise outlast the test.
afterEach(() => setContrast([]))

test('pictures in menus have a light ground, and the colors to choose from stay', async () => {
  const shapes = new DropDownButton({ label: 'Shapes', dropDown: [{ label: 'Line', iconClass: 'line' }] })
  shapes.placeAt(document.body)
  await userEvent.click(shapes.domNode)
  await expect.poll(() => styleOf('.kvr-ui-menu-icon').backgroundColor).toBe('rgb(255, 255, 255)')
  shapes.destroy()
  const picker = new ColorPicker(() => {})
  const popup = openPopup({ node: picker.domNode, anchor: document.body, place: 'below' })
  await expect.poll(() => styleOf('input[type=range]').backgroundImage).toContain('gradient')
  popup.remove()
  picker.destroy()
})

test('the place of the keyboard is seen on every control', async () => {
  startEditor()
  // Thumbnails arrive after the start; collecting the controls earlier would leave them out.
  await expect.poll(() => document.querySelectorAll('.symbol-thumb').length).toBeGreaterThan(0)
  // After a key press, browsers treat focus set by script as keyboard focus too, so
  // `:focus-visible` styles apply in the loop below.
  await userEvent.keyboard('{Tab}')
  const controls = tabbable(document.querySelector('.kavriEditor')!)
  const unseen = controls.filter((control) => {
    control.focus()
    return getComputedStyle(control).outlineStyle === 'none'
  })
  // The count keeps the test from passing on an editor with hardly any controls.
  expect([unseen, controls.length > 20]).toEqual([[], true])
})
