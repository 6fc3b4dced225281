/*
 * Checks that queries and fragments vanish from addresses while line and column numbers survive,
 * and that stack frames are read in both common browser notations.
 */
import { expect, test } from 'vitest'
import { describeStack, withoutQueries } from './stackTrace'

// The second case has a colon inside the query: only the trailing ":12:5" counts as a position. A
// question mark outside an address stays.
test.each([
  ['https://host/a.js?t=secret:12:5', 'https://host/a.js:12:5'],
  ['(https://host/a.js?t=se:cret&u=7:12:5)', '(https://host/a.js:12:5)'],
  ['Failed: https://host/x?user=7, then stopped', 'Failed: https://host/x, then stopped'],
  ['https://host/#token=1', 'https://host/'],
  ['What is 5 ft? Nothing.', 'What is 5 ft? Nothing.'],
])('%s loses its query', (text, expected) => {
  expect(withoutQueries(text)).toBe(expected)
})

test.each([
  ['Error: no\n    at draw (https://h/a.js?t=1:12:5)\n    at https://h/b.js:3:4', 'draw'],
  ['draw@https://h/a.js?t=1:12:5\n@https://h/b.js:3:4', 'draw'],
])('frames of either form are read', (stack, name) => {
  const text = describeStack(Object.assign(new Error('no'), { stack }))
  expect(text).toBe(
    `  no\n  at ${name} line 12, column 5 https://h/a.js\n  at [anonymous] line 3, column 4 https://h/b.js\n`,
  )
})
