/*
 * Exercises the palette popup with its picker, the looping buttons and the view marks in a browser
 * page, with simulated user input where focus or position matters. `place` puts a widget on the
 * page and remembers it for `afterEach` to destroy, so a test places one widget at most. Callbacks
 * push into arrays, which pin the order and number of the reports as well as their values.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import '../theme/kavri.css'
import type { Widget } from '../ui'
import { ColorPalettePopup } from './ColorPalettePopup'
import { hexToHsv, hsvToHex } from './color/hsv'
import { LoopingButton } from './LoopingButton'
import { LoopingComboButton } from './LoopingComboButton'
import { toggleMark, type ViewMark } from './VisibilitySelector'

let widget: Widget
const place = <Made extends Widget>(made: Made): Made => {
  widget = made.placeAt(document.body)
  return made
}
afterEach(() => widget?.destroy())

/**
 * Searches the whole document afresh at each call, so an empty list means that the popup is
 * closed.
 */
const swatches = () => [...document.querySelectorAll<HTMLElement>('.kavriColorPalettePopup td')]
const colors = () => swatches().map((cell) => cell.dataset.kvrColor)

test('a colour without a swatch takes the place of the one before it', async () => {
  const palette = place(new ColorPalettePopup({ excludedColors: '#FFFFFF, transparent' }))
  palette.value = '#123456'
  palette.value = '#ffffff'
  palette.value = '#ff0000'
  await userEvent.click(palette.control)
  // White is excluded, yet comes last as the newest colour without a swatch, having pushed out
  // #123456; red has a swatch of its own and displaces nothing.
  expect([colors().length, colors().at(-1), colors().includes('#123456')]).toEqual([34, '#FFFFFF', false])
  expect(swatches().filter((cell) => cell.ariaSelected === 'true')).toHaveLength(1)
  expect(document.activeElement).toBe(swatches().find((cell) => cell.title === 'Red'))
})

test('a swatch is chosen by keyboard, and the palette closes', async () => {
  const onChange = vi.fn()
  const palette = place(new ColorPalettePopup({ value: '#FFFFFF', onChange }))
  palette.focus()
  // Enter opens the palette on white, the arrows go to red, and the second Enter takes it.
  await userEvent.keyboard('{Enter}{ArrowRight}{ArrowDown}{Enter}')
  expect(onChange.mock.calls).toEqual([['#FF0000']])
  expect(swatches()).toEqual([])
  expect(document.activeElement).toBe(palette.control)
})

test('a drag in the picker reports every step, between a begin and an end', async () => {
  const heard: unknown[] = []
  const palette = place(new ColorPalettePopup({ value: '#FF0000', onChange: (color) => heard.push(color) }))
  palette.onDragging = (dragging) => heard.push(dragging)
  await userEvent.click(palette.control)
  await userEvent.click(document.querySelector('.kvr-more-colors-btn button')!)
  // At half saturation and half brightness, hue 0 gives 127.5 for red, which may round to 7F or
  // 80, and 63.75 for the others, which rounds to 64, or 40 in hex.
  await userEvent.click(document.querySelector('.kvr-color-shades')!, { position: { x: 75, y: 50 } })
  expect(heard).toEqual([true, expect.stringMatching(/^#(7F|80)4040$/), false])
})

// The greys take the branch without a hue; the others have red, green or blue as their largest
// part.
test.each(['#FF0000', '#123456', '#00FF7F', '#808080', '#000000', '#FFFFFF', '#B0C4DE'])(
  '%s survives the picker',
  (color) => expect(hsvToHex(hexToHsv(color))).toBe(color),
)

test('looping buttons go round, and from no value to the first', () => {
  const reported: unknown[] = []
  const button = place(new LoopingButton({ selections: [3, 1], onChange: (value) => reported.push(value) }))
  for (let click = 0; click < 3; click++) button.control.click()
  expect(reported).toEqual([3, 1, 3])
})

test('a combo button shows its choice, takes the next one, and reports no change to the same', async () => {
  const reported: unknown[] = []
  const selections = ['Box', 'Bare'].map((label) => ({ label, value: label }))
  const combo = place(new LoopingComboButton({ selections, onChange: (value) => reported.push(value) }))
  combo.value = 'Box'
  combo.value = 'Box'
  combo.control.click()
  await userEvent.click(combo.domNode.querySelector('.kvr-ui-combo-arrow')!)
  await userEvent.keyboard('{ArrowDown}{Enter}')
  expect([reported, combo.control.textContent?.trim()]).toEqual([['Box', 'Bare', 'Box'], 'Box'])
  // The height with a label is kept to compare: without one the button mustn't collapse.
  const { offsetHeight } = combo.control
  combo.set('value', null, false)
  expect([combo.control.textContent?.trim(), combo.control.offsetHeight]).toEqual(['', offsetHeight])
})

test.each<[ViewMark[], ViewMark, ViewMark[]]>([
  [['all'], 2, [2]],
  [[2], 0, [2, 0]],
  [[2, 0], 2, [0]],
  [[0], 0, ['all']],
  [['all'], 'all', [0]],
  [[1, 0], 'all', ['all']],
])('views %j, click on %s: %j', (marks, clicked, expected) => {
  expect(toggleMark(marks, clicked)).toEqual(expected)
})
