/*
 * Tests how lengths are read, stored, shown, stepped and checked against their limits. Most tests
 * are tables whose rows give a text, a unit and the expected results. The last one compares two
 * validators, feeding what the options check lets through to the editor's `UserSettings.validate`.
 * The locale is shared between tests, so it is put back after each one.
 */
import { afterEach, expect, test } from 'vitest'
import { UserSettings } from '../../../../src/kavri/utility/UserSettings'
import { setLocale } from '../../utility/i18n'
import { readTextTable } from '../../utility/textTables'
import { validateMeasurementConstraints } from './checks'
import {
  formatMeasurement,
  parseMeasurementText,
  type StepKind,
  stepMeasurement,
  toStoredText,
  UOMS,
  type Uom,
} from './lengths'
import { lengthKeys, measurementSettingLimits } from './limits'
import { defaults } from './options'

// Without this reset, the tables below would run in the last locale set by the first one.
afterEach(() => setLocale('en-US', {}))

// The last column is the stored form, or undefined for text that can't be read. A bare number
// takes the unit in force, so `12.5` becomes `12.5'`, while a typed unit wins over it: feet typed
// in Italian stay feet under meters. The decimal comma depends on the locale: `3,5` is read in
// Italian, `3,5 m` is refused in English.
test.each<[string, Uom, string, string | undefined]>([
  ['en-US', 'feetAndInches', '12 Feet 6 Inches', `12' 6"`],
  ['en-US', 'feetAndInches', '12’ 6 1/2”', `12' 6.5"`],
  ['en-US', 'feetAndTenths', '12.5', "12.5'"],
  ['en-US', 'meters', '12', '12m'],
  ['en-US', 'meters', '1,200 cm', '1200cm'],
  ['en-US', 'meters', '3,5 m', undefined],
  ['en-US', 'meters', '3m 5cm', undefined],
  ['en-US', 'feetAndInches', `12'6"`, undefined],
  ['en-US', 'feetAndInches', '6 1/2', undefined],
  ['it', 'meters', '3,5 metri', '3.5m'],
  ['it-IT', 'meters', '3,5', '3.5m'],
  ['it', 'meters', '3.66m', '3.66m'],
  ['de-DE', 'meters', '3.456 m', '3.456m'],
  ['de-DE', 'meters', '1.234,5 cm', '1234.5cm'],
  ['it', 'meters', '12 piedi 6 pollici', `12' 6"`],
  ['ar', 'meters', '12 ق 6 ب', `12' 6"`],
  ['no such', 'meters', '3.5', '3.5m'],
])('in %s and %s, %s is stored as %s', (locale, uom, typed, stored) => {
  setLocale(locale, readTextTable(locale))
  const length = parseMeasurementText(typed, uom)
  expect(length && toStoredText(length)).toBe(stored)
})

// The columns after the text are feet and inches, tenths of feet, and meters. 30in is 2.5 feet or
// 76.2cm, given in centimeters because it is under a meter. 3.05m is about 120.08 inches, hence
// 10' 0.1". Unreadable text shows as nothing.
test.each([
  ['12ft', "12'", '12', '3.66m'],
  ['11ft', "11'", '11', '3.35m'],
  [`12' 6"`, `12' 6"`, '12.5', '3.81m'],
  ["12.99'", "13'", '12.99', '3.96m'],
  [`9' 10"`, `9' 10"`, '9.8', '3m'],
  ['30in', `2' 6"`, '2.5', '76.2cm'],
  ['0.1"', '0.1"', '0.1', '0.3cm'],
  ['3.05m', `10' 0.1"`, '10.0', '3.05m'],
  ['91.4cm', "3'", '3', '91.4cm'],
  ['0m', '0"', '0.1', '0m'],
  ['long', '', '', ''],
])('%s shows as %s, %s and %s', (text, ...expected) => {
  const uoms = ['feetAndInches', 'feetAndTenths', 'meters'] as const
  expect(uoms.map((uom) => formatMeasurement(parseMeasurementText(text), uom))).toEqual(expected)
})

// A major step moves by one foot or meter and drops the fraction: 12' 6" goes to 11' and 13'.
// Steps down stop at zero, as 0.5cm shows.
test.each<[string, Uom, StepKind, string, string]>([
  [`12' 6"`, 'feetAndInches', 'major', "11'", "13'"],
  ['3.66m', 'feetAndEighthInches', 'major', "11'", "13'"],
  ['11"', 'feetAndInches', 'minor', '10"', "1'"],
  ["1'", 'feetAndInches', 'minor', '11"', `1' 1"`],
  ['0.1"', 'feetAndInches', 'minor', '0"', '1"'],
  [`12' 6"`, 'feetAndTenths', 'minor', '12.4', '12.6'],
  ['12ft', 'feetAndTenths', 'major', '11', '13'],
  ['12ft', 'meters', 'major', '2m', '4m'],
  ['3m', 'meters', 'major', '2m', '4m'],
  ['305cm', 'meters', 'major', '2m', '4m'],
  ['91cm', 'meters', 'major', '0m', '1m'],
  ['5ft', 'meters', 'minor', '1.51m', '1.53m'],
  ['0.5cm', 'meters', 'minor', '0m', '1.5cm'],
])('%s in %s steps by %s to %s and %s', (text, uom, kind, ...expected) => {
  const steps = ([-1, 1] as const).map((direction) =>
    stepMeasurement(parseMeasurementText(text)!, uom, kind, direction),
  )
  expect(steps.map((length) => formatMeasurement(length, uom, kind))).toEqual(expected)
})

/**
 * The given object replaces `userSettings` whole, so keys it doesn't name are checked by their
 * defaults.
 */
const messagesFor = (userSettings: object, measurementSystem = 'standard') =>
  validateMeasurementConstraints({ ...defaults, userSettings, measurementSystem }).map(
    ({ message }) => message,
  )

test('the limits are named in the unit; what is empty has its default', () => {
  expect(messagesFor({ laneWidth: '', textSize: null, shoulderWidth: '30.5cm' })).toEqual([])
  // 91.4cm is the lower limit as the message below names it, and it has to pass when typed that
  // way.
  expect(messagesFor({ laneWidth: '91.4cm', strokeWidth: '15.24m' })).toEqual([])
  expect(messagesFor({ laneWidth: 'wide', uom: 'meters' }, 'metric')).toEqual([
    'The Travel Lane Width setting must be a value between 91.4cm and 15.24m. \n\rAlso, formatting is restricted: 305cm or 3.05m will work; 3m 5cm will not.',
  ])
})

test.each(UOMS)('in %s the editor takes whatever passes the check, around every limit', (uom) => {
  // Offsets from -0.1 to 0.1 inch in steps of 0.005, to catch differences in rounding.
  const nearby = Array.from({ length: 41 }, (_, index) => (index - 20) / 200)
  for (const key of lengthKeys) {
    const { min, max } = measurementSettingLimits[key]
    for (const limit of [min, max]) {
      // Turns the limit into inches; a part that is absent counts as 0, so this relies on limits
      // written in feet or inches.
      const { feet = 0, inches = 0 } = parseMeasurementText(limit)!
      // Each of the 41 offsets is written in four units, which makes 164 lengths. None goes below
      // zero.
      const lengths = nearby
        .map((offset) => Math.max(0, 12 * feet + inches + offset))
        .flatMap((all) => [
          { inches: all },
          { feet: all / 12 },
          { centimeters: all * 2.54 },
          { meters: all * 0.0254 },
        ])
      const passed = lengths
        .map(toStoredText)
        .filter((text) => messagesFor({ uom, [key]: text }).length === 0)
      // More than 60 but not all must pass, which proves that the samples straddle the limit and
      // that the loop below has something to test.
      expect(passed.length, `${key} at ${limit}`).toBeGreaterThan(60)
      expect(passed.length, `${key} at ${limit}`).toBeLessThan(lengths.length)
      for (const text of passed)
        expect(() => UserSettings.validate({ uom, [key]: text }), `${key} ${text}`).not.toThrow()
    }
  }
})
