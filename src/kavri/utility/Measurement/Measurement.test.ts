import { afterEach, describe, expect, test } from 'vitest'
import { Measurement, type Uom } from '.'

const { convertFromStandardUnits, format, parse, uoms } = Measurement

afterEach(() => Measurement.setCurrentUom('feetAndInches'))

describe('lengths as people write them', () => {
  test.each([
    ['12', 12],
    [' 12.5 ', 12.5],
    ['1,234.5', 1234.5],
    ['0,750', Number.NaN],
    ['12 ft', 12],
    ['12FEET', 12],
    ['5\' 6"', 5.5],
    ['5’ 6 1/2”', 5 + 6.5 / 12],
    ['5 ft 1/2 in', 5 + 0.5 / 12],
    ['5 ft 6.5 in', 5 + 6.5 / 12],
    ['6 1/2 inches', 6.5 / 12],
    ['3.5meters', 3.5 * 3.280839895013123],
    ['35 cm', 0.35 * 3.280839895013123],
  ])('%s', (text, feet) => {
    expect(parse(text, {}, false)).toBe(feet)
  })

  test.each([
    ['no blank before the inches', '5ft6in'],
    ['two blanks before the word', '12  ft'],
    ['a fraction of feet before inches', '5.5 ft 6 in'],
    ['a fraction of inches before a fraction', '5 ft 6.5 1/2 in'],
    ['a fraction of one or more', '3/2 in'],
    ['nothing below the line', '1/0 in'],
    ['a sign', '-5 ft'],
    ['a fraction without a unit', '1/2'],
    ['a comma that separates no thousands', '3,5 m'],
    ['two decimal signs', '1.2.3'],
    ['signs only', '.'],
    ['a metre and centimetres', '3m 5cm'],
    ['nothing', ''],
    ['a number', 12],
  ])('not a length: %s', (_, text) => {
    expect(parse(text)).toBeNaN()
  })

  test.each([
    [`12'6"`, 12.5],
    ['12ft06in', 12.5],
    [`12'11 1/2"`, 12 + 11.5 / 12],
    [`12'66"`, Number.NaN],
  ])('but users leave that blank out: %s', (text, feet) => {
    expect(Measurement.parseTyped(text, {}, false)).toBe(feet)
  })

  test('other locales have their own signs, and no slip makes a length ten times longer', () => {
    const read = (text: string) => parse(text, { uom: 'meters', locale: 'it-it' })
    expect([read('3,5 m'), read('1.234,5'), read('3.5 m')]).toEqual([3.5, 1234.5, Number.NaN])
  })

  test('what is stored has a decimal point everywhere', () => {
    expect(Measurement.parseStored('3.5 m', 'meters')).toBe(3.5)
    expect(Measurement.parseStored('1,234.5 m', 'meters')).toBe(1234.5)
  })
})

describe('what is written reads back to the same value', () => {
  test.each([
    ['feetAndInches', 5.5, '5 ft 6 in'],
    ['feetAndInches', 0.05, '0.6 in'],
    ['feetAndInches', 11.99, '12 ft'],
    ['feetAndInches', 0, '0 ft'],
    ['feetAndQuarterInches', 12 + 6.25 / 12, '12 ft 6 1/4 in'],
    ['feetAndEighthInches', 1 + 0.375 / 12, '1 ft 3/8 in'],
    ['feetAndEighthInches', 0.0625 / 12, '1/16 in'],
    ['feetAndTenths', 12.54, '12.5 ft'],
    ['feetAndTenths', 0.04, '0.04 ft'],
    ['meters', 3.504, '3.50 m'],
    ['meters', 16, '16.00 m'],
    ['meters', 1234.56, '1234.56 m'],
    ['meters', 0.004, '0.004 m'],
  ] as const)('%s: %d is %s', (uom, value, text) => {
    expect(format(value, { uom })).toBe(text)
  })

  test.each(Object.values(uoms))('every step in %s, in every locale', (uom: Uom) => {
    const steps = Array.from({ length: 3000 }, (_, i) =>
      Measurement.round(i * Measurement.getMinimumUnit(uom), uom),
    )
    const finer = Array.from({ length: 12 }, (_, i) =>
      Measurement.round(i * Measurement.getMinimum(uom), uom),
    )
    for (const locale of ['en-us', 'it-it']) {
      for (const value of [...steps, ...finer, ...steps.map((step) => Measurement.round(step + 5000, uom))])
        expect(parse(format(value, { uom, locale }), { uom, locale })).toBe(value)
    }
  })

  test.each([
    ['feetAndInches', 0.05 / 12, '0.05 in'],
    ['feetAndQuarterInches', 1 + 2.35 / 12, '1 ft 2.35 in'],
    ['feetAndTenths', 1.2345, '1.2345 ft'],
    ['meters', 0.013, '0.013 m'],
    ['meters', 4, '4 m'],
    ['meters', 0.5, '0.50 m'],
  ] as const)('finely, %s: %d is %s', (uom, value, text) => {
    expect(format(value, { uom, fine: true })).toBe(text)
    expect(parse(text, { uom }, false)).toBeCloseTo(value, 12)
  })
})

describe('conversion', () => {
  test.each([
    ['feetAndInches', 2.05, 25],
    ['feetAndInches', 0.05, 0.6],
    ['feetAndQuarterInches', 1 / 48, 0.25],
    ['feetAndTenths', 0.004, 0],
    ['feetAndTenths', 0.006, 0.12],
    ['meters', 3.048, 120.07874015748031],
  ] as const)('%s: %d in the display unit is %d inches', (uom, display, inches) => {
    expect(Measurement.convertToStandardUnits(display, uom)).toBeCloseTo(inches, 10)
  })

  test.each([
    ['feetAndQuarterInches', 12.875, '1 ft 1 in'],
    ['feetAndInches', 70.4999999999, '5 ft 11 in'],
    ['feetAndTenths', 302.9999999999, '25.3 ft'],
    ['feetAndTenths', -303, '-25.2 ft'],
  ] as const)('%s: a half goes up, %d inches are %s', (uom, inches, text) => {
    expect(format(convertFromStandardUnits(inches, uom), { uom })).toBe(text)
  })

  test('what isn’t there stays away, and what isn’t a number shows it', () => {
    const { convertToStandardUnits, convertMeasurementToStandardUnits } = Measurement
    expect([convertToStandardUnits(undefined), convertToStandardUnits(null)]).toEqual([undefined, null])
    expect([convertToStandardUnits('12 ft'), convertFromStandardUnits({})]).toEqual([Number.NaN, Number.NaN])
    expect([
      convertToStandardUnits('0'),
      convertMeasurementToStandardUnits('8.5in', 'meters', false),
    ]).toEqual([0, 8.5])
  })

  test('typed lengths change their unit', () => {
    expect(parse('10 ft', { uom: 'meters' })).toBeCloseTo(3.05, 12)
    expect(parse('1 m')).toBe(3.25)
  })
})

test('scene distances are numbers that a person would write down', () => {
  const { floorSceneDistance, roundSceneDistance, roundSceneDistanceSmall } = Measurement
  expect([30, 29].map(roundSceneDistance)).toEqual([36, 24])
  expect([35.9, 36 - 1e-12].map(floorSceneDistance)).toEqual([24, 36])
  expect(roundSceneDistanceSmall(10.4)).toBe(10)
  Measurement.setCurrentUom('meters')
  const inMeters = (inches: number) => Measurement.convertStandardUnitsToMeters(inches)
  const lengths = Array.from({ length: 500 }, (_, i) => i / 10)
  for (const length of lengths) {
    const inches = Measurement.convertToStandardUnits(length)
    expect(inMeters(floorSceneDistance(inches))).toBeCloseTo(length, 9)
    expect(inMeters(roundSceneDistance(inches + 1.9))).toBeCloseTo(length, 9)
  }
})
