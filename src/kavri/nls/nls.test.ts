/*
 * Checks the choice of locale, the filling of placeholders, run-time keys and point labels through
 * the exports of the index. The expected sentences are English, so the page must resolve to en-us.
 */
import { expect, test } from 'vitest'
import { findText, format, nls, pointLabel, toSupportedLocale } from '.'

// Order decides here: "es-mx" meets en-us before es-es, and "zh-cn" meets zz-zz before zh-tw.
test.each([
  ['it-IT', 'it-it'],
  ['ar', 'ar-eg'],
  ['es-mx', 'en-us'],
  ['zh-cn', 'zz-zz'],
  ['fr-fr', 'en-us'],
  ['', 'en-us'],
])('language "%s" gets the locale %s', (language, locale) => {
  expect(toSupportedLocale(language)).toBe(locale)
})

// "$&" must come out literally, and `{toString}` must not find the inherited method.
test.each([
  [
    nls.errorMessages.mustBeBetween,
    { name: 'latitude', min: -90, max: 90 },
    'latitude must be between -90 and 90',
  ],
  [nls.nlsPrintOptionsDialog.page, { pages: 1 }, '1 Page'],
  [nls.nlsNumberSpinner.rangeMessage, { min: 0, max: '1,000' }, 'Value must be between 0 and 1,000'],
  ['{a} and {b}', { a: '{b} $& $1', b: 'b' }, '{b} $& $1 and b'],
  ['{a}, {toString}', {}, '{a}, {toString}'],
  [
    nls.errorMessages.mustBeValidRectangle,
    { name: 'zoomTo', top: 1 },
    'zoomTo must be a rectangle of the form { top: <number>, left: <number>, width: <number>, height: <number> }',
  ],
])('fills "%s"', (text, values, filled) => {
  expect(format(text, values)).toBe(filled)
})

test('a key put together at run time finds its text only when the bundle has it', () => {
  expect(findText(nls.nlsColorPalette, 'darkRed')).toBe('Dark Red')
  expect(findText(nls.nlsColorPalette, 'constructor')).toBeUndefined()
})

// 702 is the first label of three letters: 702 % 26 = 0 gives "A", after the label of 702 / 26 - 1
// = 26, "AA".
test.each([
  [0, 'A'],
  [25, 'Z'],
  [26, 'AA'],
  [52, 'BA'],
  [701, 'ZZ'],
  [702, 'AAA'],
])('reference point %d is labelled %s', (index, label) => {
  expect(pointLabel(index, nls.nlsLetters)).toBe(label)
})
