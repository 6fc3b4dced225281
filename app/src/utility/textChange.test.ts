import { expect, test } from 'vitest'
import { applyChange, findChange } from './textChange'

test.each([
  ['', 'street', 'street'],
  ['street', 'street', ''],
  ['a street', 'a wide street', 'wide '],
  ['a wide street', 'a street', ''],
  ['car car', 'car', ''],
  ['car', 'car car', ' car'],
  ['street', '', ''],
  ['tree 🌲', 'tree 🌳', '\udf33'],
])('"%s" becomes "%s"', (before, after, text) => {
  const change = findChange(before, after)
  expect(change.text).toBe(text)
  expect(applyChange(before, JSON.parse(JSON.stringify(change)))).toBe(after)
})
