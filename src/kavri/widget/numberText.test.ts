import { expect, onTestFinished, test, vi } from 'vitest'
import { convertMeasurementToStandardUnits } from '../utility/Measurement'
import { parseNumber } from './numberText'

vi.mock('../nls/locale', async (original) => ({ ...(await original()), findPageLocale: () => 'it-it' }))

test.each([
  ['3,5', true, 3.5],
  ['-1.200,5', true, -1200.5],
  ['1.200', false, 1200],
  ['3.5', true, Number.NaN],
  ['22.5', false, Number.NaN],
  ['3,5', false, Number.NaN],
  ['-', true, Number.NaN],
])('in Italian "%s", with decimals %s, is %d', (text, decimals, number) => {
  expect(parseNumber(text, decimals)).toBe(number)
})

test.each([
  ['8.5in', 8.5],
  ['8.500 in', 8.5],
  ['2.54 meters', 100],
  ['8,5 pollici', 8.5],
])('in Italian a host\'s "%s" is %d in', (text, inches) => {
  expect(convertMeasurementToStandardUnits(text, 'feetAndInches', false)).toBeCloseTo(inches, 6)
})

test('with Italian texts in a country that writes a decimal point, "3.456" is unsure', () => {
  vi.stubGlobal('document', { documentElement: { lang: 'it-IT' } })
  vi.stubGlobal('navigator', { language: 'es-MX' })
  onTestFinished(() => void vi.unstubAllGlobals())
  expect([parseNumber('3.456'), parseNumber('3,456')]).toEqual([Number.NaN, 3.456])
})
