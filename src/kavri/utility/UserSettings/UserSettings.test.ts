import { afterEach, expect, test, vi } from 'vitest'
import { kavri } from '../../kavri'
import { setCurrentUom } from '../Measurement'
import { UserSettings } from '.'
import { regionDefaults } from './items'

const { getSetting, getSettingInStdU, items, validate } = UserSettings

afterEach(() => {
  kavri.userSettings = kavri.userSettingDefaults = undefined
  setCurrentUom('feetAndInches')
})

test('the user comes before the host, and the host before the built-in defaults', () => {
  expect(getSettingInStdU(items.laneWidth)).toBe(144)
  kavri.userSettingDefaults = { laneWidth: '10 ft', dimInactiveLayer: true }
  expect(getSettingInStdU('laneWidth')).toBe(120)
  kavri.userSettings = { laneWidth: '11', dimInactiveLayer: false, textSize: null }
  expect(getSettingInStdU('laneWidth')).toBe(132)
  expect([getSetting('dimInactiveLayer'), getSetting(items.textSize)]).toEqual([false, null])
  kavri.userSettings = { laneWidth: 'wide' }
  expect(getSettingInStdU('laneWidth')).toBeUndefined()
})

test.each([
  ['it-it', 'meters', ['US', 'GB', 'TW', 'EG', 'MS-Imperial']],
  ['es-es', 'feetAndInches', ['GB', 'IT', 'TW', 'EG', 'MS-Metric']],
])('where the user lives: %s', (locale, uom, excludedSymbolRegions) => {
  expect(regionDefaults(locale)).toEqual({ uom, excludedSymbolRegions })
})

test.each([
  [null, 'Invalid user setting format.'],
  ['text', 'Invalid user setting format.'],
  [{ constructor: 1 }, 'Invalid user setting "constructor".'],
  [{ laneWidth: 12 }, 'Invalid user setting "laneWidth".'],
  [{ laneWidth: null }, 'Invalid user setting "laneWidth".'],
  [{ laneWidth: '0.5 ft' }, 'User setting "laneWidth" out of bounds.'],
  [{ laneWidth: '150 ft' }, 'User setting "laneWidth" out of bounds.'],
  [{ textSize: '600 ft' }, 'User setting "textSize" out of bounds.'],
  [{ uom: 'meters', laneWidth: '31' }, 'User setting "laneWidth" out of bounds.'],
  [{ exportOptions: { width: 1, depth: 2 } }, 'Invalid user setting "exportOptions.depth".'],
  [{ exportOptions: null }, 'Invalid user setting "exportOptions".'],
])('refused: %j', (settings, message) => {
  expect(() => validate(settings)).toThrow(message)
})

test.each([
  { laneWidth: '100 ft', stripeWidth: '0.1 in', textSize: '0.1 in' },
  { uom: 'meters', laneWidth: '30.48 m', curbReturnSetback_dirt: '0.3' },
  { textSize: null, strokeWidth: 'thin', exportOptions: { width: 1 } },
  { textSize: undefined },
])('accepted: %j', (settings) => {
  expect(() => validate(settings)).not.toThrow()
})

test('field measurements that are included go into prints and exports', () => {
  const settings = { includeFieldMeasurements: true }
  validate(settings)
  expect(settings).toEqual({
    includeFieldMeasurements: true,
    includeFieldMeasurementsExport: true,
    includeFieldMeasurementsPrint: true,
  })
})

test('a decimal point stays one on an Italian page, and a comma that its user wrote too', async () => {
  vi.resetModules()
  vi.stubGlobal('document', { querySelector: () => ({ getAttribute: () => 'it-it' }) })
  const italian = await import('.')
  vi.unstubAllGlobals()
  expect(kavri.userSettings).toEqual({ uom: 'meters' })
  const inMeters = (name: 'curbReturnSetback_dirt' | 'laneWidth') => italian.getSettingInStdU(name)! * 0.0254
  expect(inMeters('curbReturnSetback_dirt')).toBeCloseTo(0.76, 9)
  kavri.userSettings = { laneWidth: '3,5 m' }
  expect(inMeters('laneWidth')).toBeCloseTo(3.5, 9)
  expect(() => italian.validate({ laneWidth: '3,5', shoulderWidth: '3.66m' })).not.toThrow()
})
