import { expect, test } from 'vitest'
import { whyUnwritten } from './downloads'

test.each([
  ['"Cancel" in the dialog', [0, 1, 2, 2, 76, 2490], 'cancelled'],
  ['"Cancel" on a busy machine', [0, 40, 900, 2100, 5000], 'cancelled'],
  ['a folder that takes no file', [0, 1, 1, 90, 4260, 4273], 'failed'],
  ['a slow disk that runs full', [0, 1, 90, 6000, 6500, 8000], 'failed'],
])('a download that ends after %s', (_, reports, outcome) => {
  expect(whyUnwritten(reports)).toBe(outcome)
})
