import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'
import { cdp, userEvent } from 'vitest/browser'
import '../theme/kavri.css'
import { touch } from '../editor/editor.testing'
import { kavri } from '../kavri'
import { numberSigns, pageLocale } from '../nls'
import { Dialog, TextBox, type Widget } from '../ui'
import { ColorPalettePopup } from './ColorPalettePopup'
import { Grid } from './grid'
import { MeasurementSpinner } from './MeasurementSpinner'
import { NumberSpinner } from './NumberSpinner'

let widget: Widget
let onChange = vi.fn()
const place = <W extends Widget>(made: W): W => {
  widget = made.placeAt(document.body)
  return made
}

const makeGrid = () =>
  new Grid<{ id: number; x: string; name: string }>({
    columns: [
      { field: 'x', editor: { kind: 'text', selectOnEntry: true, isNumber: true } },
      { field: 'name', editor: { kind: 'text', selectOnEntry: true } },
    ],
    onChange: (_row, _field, value) => onChange(value),
  })

afterEach(() => {
  widget.destroy()
  onChange = vi.fn()
})

/**
 * What the browser tells a page when another window takes the focus, and when it comes back: nothing of a field from
 * which the focus has been moved meanwhile.
 */
function lookElsewhere(isMoved = false): void {
  const field = document.activeElement!
  const tell = (target: EventTarget, ...types: string[]) => {
    for (const type of types)
      target.dispatchEvent(new FocusEvent(type, { bubbles: !['blur', 'focus'].includes(type) }))
  }
  const hasFocus = vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  tell(field, 'change', 'blur', 'focusout')
  tell(window, 'blur')
  hasFocus.mockRestore()
  const focused = vi.spyOn(document, 'activeElement', 'get').mockReturnValue(isMoved ? document.body : field)
  tell(window, 'focus')
  focused.mockRestore()
  if (!isMoved) tell(field, 'focus', 'focusin')
}

test.each([
  ['a number', () => new NumberSpinner({ value: 1200, onChange })],
  ['a text', () => new TextBox({ value: '1200', onChange })],
  ['a cell', makeGrid],
])('a look into another window leaves %s as far as it is typed', async (_, make) => {
  const made = place(make())
  if (made instanceof Grid) made.rows = [{ id: 1, x: '1200', name: '' }]
  await userEvent.click(made.domNode.querySelector('input:not([readonly])')!)
  await userEvent.keyboard('{Control>}a{/Control}3')
  lookElsewhere()
  expect(onChange).not.toHaveBeenCalled()
  await userEvent.keyboard('80')
  lookElsewhere()
  await userEvent.tab()
  expect(onChange.mock.calls.map(([value]) => String(value))).toEqual(['380'])
})

test('what was typed counts when the focus is elsewhere as the user comes back', async () => {
  const spinner = place(new NumberSpinner({ value: 1200, onChange }))
  await userEvent.click(spinner.control)
  await userEvent.keyboard('900')
  lookElsewhere(true)
  expect(onChange.mock.calls).toEqual([[900]])
})

test('after a look into another window, the next fields are entered as ever', async () => {
  const grid = place(makeGrid())
  grid.rows = [{ id: 1, x: '12', name: 'Tyre' }]
  grid.focusCell(1, 'x')
  lookElsewhere()
  await userEvent.keyboard('{Tab}Mark{Shift>}{Tab}{/Shift}3{Tab}')
  expect(onChange.mock.calls).toEqual([['Mark'], ['3']])
})

test('a colour may be looked up while its digits are typed', async () => {
  const palette = place(new ColorPalettePopup({ value: '#FF0000', onChange }))
  palette.control.click()
  await userEvent.click(document.querySelector('.kvr-more-colors-btn button')!)
  const digits = document.querySelector<HTMLInputElement>('.kvr-color-picker .kvr-ui-text')!
  await userEvent.click(digits)
  await userEvent.keyboard('{Control>}a{/Control}#00')
  lookElsewhere()
  await userEvent.keyboard('8000{Enter}')
  expect(onChange.mock.calls).toEqual([['#008000']])
})

describe("the keypad's decimal key", () => {
  const signs = numberSigns[pageLocale]
  const ours = { ...signs }
  beforeEach(() => void Object.assign(signs, numberSigns['it-it']))
  afterEach(() => void Object.assign(signs, ours))

  /** On Italian keyboards, too, it has a point. */
  async function pressDecimal(key = '.'): Promise<void> {
    const session = cdp() as unknown as { send(method: string, parameters: object): Promise<void> }
    const text = key === '.' ? key : undefined
    const press = { key, text, code: 'NumpadDecimal', location: 3, windowsVirtualKeyCode: text ? 110 : 46 }
    await session.send('Input.dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', ...press })
    await session.send('Input.dispatchKeyEvent', { type: 'keyUp', ...press, text: undefined })
  }

  test('writes the decimal sign of the language where a number is typed, as a key does', async () => {
    const spinner = place(new MeasurementSpinner({ uom: 'meters', value: 5, onChange }))
    await userEvent.click(spinner.control)
    await pressDecimal()
    await userEvent.keyboard('25{ArrowLeft}')
    await pressDecimal('Delete')
    expect(spinner.control.value).toBe(',2')
    await userEvent.keyboard('{Control>}a{/Control}3')
    await pressDecimal()
    await userEvent.keyboard('850{Tab}')
    expect(onChange.mock.calls).toEqual([[3.85]])
  })

  test('keeps its point in a description', async () => {
    const grid = place(makeGrid())
    grid.rows = [{ id: 1, x: '12', name: 'Tyre' }]
    grid.focusCell(1, 'x')
    for (const end of ['5{Tab}', '5{Tab}']) {
      await userEvent.keyboard('8')
      await pressDecimal()
      await userEvent.keyboard(end)
    }
    expect(onChange.mock.calls).toEqual([['8,5'], ['8.5']])
  })
})

test('in touch mode a field opens to a finger, and to a keyboard also where nobody has touched it', async () => {
  kavri.config = { touchMode: true }
  onTestFinished(() => void (kavri.config = {}))
  const fields = [1, 2].map((value) => new NumberSpinner({ value, onChange }))
  const dialog = place(new Dialog())
  for (const field of fields) dialog.own(field).placeAt(dialog)
  await dialog.present()
  const areClosed = () => fields.map((field) => field.control.readOnly)
  expect(areClosed()).toEqual([true, true])
  await userEvent.keyboard('60{Tab}900{Tab}')
  expect(onChange.mock.calls).toEqual([[60], [900]])
  expect(areClosed()).toEqual([true, true])
  const { x, y } = fields[1]!.control.getBoundingClientRect()
  await touch('touchStart', [[x + 9, y + 9]])
  await touch('touchEnd', [])
  await expect.poll(() => document.activeElement).toBe(fields[1]!.control)
  expect(areClosed()).toEqual([true, false])
})
