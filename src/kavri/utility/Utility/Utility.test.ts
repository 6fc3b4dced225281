/*
 * Pins down how loosely typed input is read, how errors are reported and which addresses receive
 * the session token. The helpers take configuration and base address from the shared `kavri`
 * object, so tests that set them must put them back.
 */
import { afterEach, expect, test } from 'vitest'
import { kavri } from '../../kavri'
import { Topic } from '../../tenum'
import { releaseAll, subscribe } from '../../topic'
import * as Utility from '.'

afterEach(() => {
  releaseAll()
  kavri.config = {}
})

// `Number` decides for texts: a blank gives 0 and " 0x1F " gives 31, both whole. Infinity is
// numeric but not whole.
test.each([
  [' ', true, true],
  ['', false, false],
  ['4', true, true],
  [' 0x1F ', true, true],
  ['12 ft', false, false],
  ['False', false, false],
  [Number.POSITIVE_INFINITY, true, false],
  [Number.NaN, false, false],
  [2.5, true, false],
  [null, false, false],
  [undefined, false, false],
])('%j: numeric %s, whole %s', (value, numeric, whole) => {
  expect(Utility.isNumeric(value)).toBe(numeric)
  expect(Utility.isInteger(value)).toBe(whole)
})

// "yes" isn't a number and isn't "false", so it is true. Blanks and null become 0, while undefined
// becomes NaN and fails as no text.
test.each([
  ['yes', true],
  ['no', true],
  ['1', true],
  [2, true],
  ['False', false],
  ['0', false],
  ['  ', false],
  [null, false],
  [undefined, false],
])('the flag %j reads as %s', (flag, expected) => {
  expect(Utility.parseBoolean(flag)).toBe(expected)
})

// A sign starts a new number even without a comma, and the exponent belongs to its number: "-1e-2"
// is -0.01.
test('numbers are read in order, whatever separates them', () => {
  expect(Utility.parseToNumberArray('-43.98, 17.98,16.02 -1e-2,.5')).toEqual([
    -43.98, 17.98, 16.02, -0.01, 0.5,
  ])
})

// The 200,000 texts form about 2e10 pairs. With 32 bits some 4.7 of them would be expected to
// collide; with 53 bits a collision is very unlikely.
test('hashes of many similar texts differ', () => {
  const texts = Array.from(
    { length: 200_000 },
    (_, i) => `<rect x="${i % 1000}" y="${Math.floor(i / 1000)}"/>`,
  )
  expect(new Set(texts.map(Utility.hashCode)).size).toBe(texts.length)
})

test('a report without an error carries the message in a new one', () => {
  const reports: unknown[][] = []
  subscribe(Topic.exceptionOccurred, (...report) => reports.push(report))
  const error = new Error('broken')
  Utility.raiseException(1320, 'Exception in event handler.', error)
  Utility.raiseException(1300, 'Invalid')
  // The second report has just two parts, as its message already sits in the new error.
  expect(reports).toEqual([
    [error, 1320, 'Exception in event handler.'],
    [new Error('Invalid'), 1300],
  ])
})

test('the session token goes to the engine and its services only', () => {
  kavri.baseUrl = 'https://editor.example/app/'
  expect(Utility.toUrlWithSessionToken('kavri/a b.css')).toBe('https://editor.example/app/kavri/a%20b.css')
  kavri.config = {
    sessionToken: 's&t',
    serviceUrl: 'service:',
    templateServiceUrl: 'https://store.example/v1',
  }
  expect(Utility.toUrlWithSessionToken('kavri/a.css')).toBe('https://editor.example/app/kavri/a.css?t=s%26t')
  // Scheme, host and port must all agree: another port, plain http or a longer host name makes a
  // different origin. A scheme without a host, as in "service:", matches by the scheme alone.
  expect(
    [
      'service:/templates/groups',
      'https://store.example/v1/x',
      'https://store.example:8443/',
      'http://store.example/',
      'https://store.example.evil.example/',
      'https://tiles.example/1/2/3.png',
    ].map(Utility.sessionTokenFor),
  ).toEqual(['s&t', 's&t', undefined, undefined, undefined, undefined])
  // `afterEach` resets just the configuration, so the base address is cleared here.
  kavri.baseUrl = undefined
})

// "1e999" overflows to Infinity and is refused like a text that holds no number.
test.each([
  ['100,5', '100,5'],
  ['1e2, 5 ', '100,5'],
  ['12.5in,-3in', '12.5,-3'],
  ['1,2,3', undefined],
  ['a,2', undefined],
  ['1e999,2', undefined],
  ['', undefined],
])('the point %j is %s', (text, expected) => {
  expect(Utility.parseToGeomPoint(text)?.toString()).toBe(expected)
})

test('rectangles are read from their texts', () => {
  const sides = { left: -43, top: 18, right: 16, bottom: -17 }
  // The corners come in the opposite order here, and the sides still sort themselves out; top is
  // the larger y.
  expect(Utility.parseToGeomRect('16,-17,-43,18')).toMatchObject(sides)
  expect(Utility.parseToGeomRect('1,2,3')).toBeUndefined()
})
