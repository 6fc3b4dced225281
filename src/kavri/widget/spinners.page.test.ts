import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { userEvent } from 'vitest/browser'
import '../theme/kavri.css'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { Measurement } from '../utility/Measurement'
import { DegreeSpinner } from './DegreeSpinner'
import { MeasurementSpinner } from './MeasurementSpinner'
import type { NumberField } from './NumberField'
import { NumberSpinner } from './NumberSpinner'

let field: NumberField
const place = <Field extends NumberField>(made: Field): Field => {
  field = made.placeAt(document.body)
  return made
}

beforeEach(() => Measurement.setCurrentUom('feetAndInches'))
afterEach(() => field.destroy())

const inches = (feet: number) => Math.round(feet * 120) / 10

test.each([
  ['feetAndInches', 'minor', 0.6, 1, 0.7],
  ['feetAndInches', 'minor', 0.6, -1, 0.5],
  ['feetAndInches', 'minor', 6, 12, 7],
  ['feetAndInches', 'major', 124, 12, 132],
  ['feetAndInches', 'major', 124, -12, 120],
  ['feetAndInches', 'major', 120, 12, 132],
  ['feetAndInches', 'major', 120, -12, 108],
] as const)('%s, %s: %s in steps by %s to %s in', (uom, delta, from, step, to) => {
  Measurement.setCurrentUom(uom)
  const spinner = place(new MeasurementSpinner({ delta }))
  expect(inches(spinner.adjust(from / 12, step / 12))).toBe(to)
})

test.each([
  [358, 5, 5],
  [47, 5, 50],
  [2, -5, 355],
  [355, 5, 0],
])('degrees go round: %s by %s to %s', (from, step, to) => {
  expect(place(new DegreeSpinner({ delta: 'major' })).adjust(from, step)).toBe(to)
})

test('limits and steps follow the unit of measure', () => {
  const spinner = place(new MeasurementSpinner({ limits: { max: 600 } }))
  expect([spinner.constraints.max, inches(spinner.smallDelta)]).toEqual([50, 1])
  Measurement.setCurrentUom('meters')
  publish(Topic.uomChange)
  expect([spinner.constraints.max, spinner.smallDelta]).toEqual([15.24, 0.01])
})

test('typing is taken over once, on leaving; what is wrong never is', async () => {
  const onChange = vi.fn()
  const spinner = place(new NumberSpinner({ value: 5, constraints: { max: 9 }, onChange }))
  await userEvent.click(spinner.control)
  await userEvent.tab()
  expect(onChange).not.toHaveBeenCalled()
  await userEvent.fill(spinner.control, '7')
  await userEvent.tab()
  expect(onChange.mock.calls).toEqual([[7]])
  for (const wrong of ['12', 'seven']) {
    await userEvent.fill(spinner.control, wrong)
    await userEvent.tab()
    expect([spinner.state, spinner.control.value]).toEqual(['Error', wrong])
  }
  expect(onChange.mock.calls.filter(([value]) => value !== null)).toEqual([[7]])
  expect(spinner.getRangeMessage()).toBe('Value must be between 0 and 9')
})

test('a click into a field that has the focus already selects all, and the next one places the caret', async () => {
  const spinner = place(new MeasurementSpinner({ value: 6 }))
  spinner.focus()
  await userEvent.click(spinner.control)
  await userEvent.keyboard('10')
  expect(spinner.control.value).toBe('10')
  await userEvent.click(spinner.control)
  await userEvent.keyboard('0')
  expect(spinner.control.value).toBe('100')
})

test('arrows, keys and wheel step, from what was typed', async () => {
  const spinner = place(new NumberSpinner({ value: 5, constraints: { max: 100 } }))
  await userEvent.fill(spinner.control, '20')
  await userEvent.keyboard('{ArrowUp}{PageDown}')
  expect(spinner.value).toBe(11)
  spinner.control.dispatchEvent(new WheelEvent('wheel', { deltaY: -1, cancelable: true }))
  expect(spinner.value).toBe(12)
  await userEvent.click(spinner.domNode.querySelector('.kavriDownArrowButton')!)
  expect(spinner.value).toBe(11)
})

test('what is typed after a step, or after another value has come, takes the place of the number', async () => {
  const spinner = place(new MeasurementSpinner({ value: 5 }))
  await userEvent.click(spinner.domNode.querySelector('.kavriUpArrowButton')!)
  await userEvent.keyboard('7{ArrowUp}9')
  expect(spinner.control.value).toBe('9')
  spinner.value = 4
  await userEvent.keyboard('2{Enter}')
  expect([spinner.value, spinner.control.value]).toEqual([2, '2 ft'])
})
