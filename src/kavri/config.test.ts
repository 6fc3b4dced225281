/*
 * Checks which values setConfigProperty converts, keeps or refuses, both before and after the
 * start of the editor.
 */
import { beforeEach, expect, test } from 'vitest'
import { type ConfigProperty, setConfigProperty } from './config'
import { kavri } from './kavri'

beforeEach(() => {
  // A new object for each test, with touch mode on, so that switching it off can be seen.
  kavri.config = { touchMode: true }
})

// The flag turns 1 into true, while viewAreasEnabled is kept as it was given, so its 0 stays a
// number.
test.each<[ConfigProperty, unknown, unknown]>([
  ['requestTimeout', '500', 500],
  ['maxLogExceptions', 0, 0],
  ['maxImportedImageSize', '99.7', 99],
  ['maxImportedImageSize', null, undefined],
  ['readOnlyMode', 1, true],
  ['viewAreasEnabled', 0, 0],
])('%s set to %o is kept as %o', (name, value, kept) => {
  setConfigProperty(name, value, false)
  expect(kavri.config[name]).toBe(kept)
})

test.each<[ConfigProperty, unknown, boolean, string]>([
  ['requestTimeout', 1.5, false, 'Must be an integer > 0.'],
  ['maxLogExceptions', -1, false, 'Must be a positive integer.'],
  ['requestTimeoutExtendFactor', 0.02, false, 'Must be: 0 <= value <= 0.01'],
  ['scaledJPEGImageQuality', 0, false, 'Value must be > 0 and <= 1.0.'],
  ['templateLibraryUrl', '', false, 'Must be a non-empty string, null, or undefined.'],
  ['pointerDevice', 'pen', false, 'Must be a string value of (touch|mouse|auto)'],
  ['beginZIndex', 10, true, 'Property cannot be set after startup.'],
  ['maxImportedImageSize', 0, true, 'Image import cannot be enabled or disabled after startup.'],
])('%s set to %o, started: %o, is refused', (name, value, isStarted, message) => {
  expect(() => setConfigProperty(name, value, isStarted)).toThrow(message)
  // The whole configuration is compared, so a refused value may leave no trace under its own key
  // nor under another one.
  expect(kavri.config).toEqual({ touchMode: true })
})

test('the pointer device decides about touch mode, unless it is found out', () => {
  // With auto the value from the set-up stays, and mouse replaces it.
  setConfigProperty('pointerDevice', 'auto', false)
  expect(kavri.config.touchMode).toBe(true)
  setConfigProperty('pointerDevice', 'mouse', false)
  expect(kavri.config.touchMode).toBe(false)
})
