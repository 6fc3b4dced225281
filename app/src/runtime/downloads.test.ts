import { expect, test } from 'vitest'
import { isCancelled } from './downloads'

test.each([
  ['"Cancel" in the dialog', [0, 1, 2, 2, 76, 2490], true],
  ['"Cancel" on a busy machine', [0, 40, 900, 2100, 5000], true],
  ['a folder that takes no file', [0, 1, 1, 90, 4260, 4273], false],
  ['a slow disk that runs full', [0, 1, 90, 6000, 6500, 8000], false],
])('a download that ends after %s was cancelled: %j', (_, reports, cancelled) => {
  expect(isCancelled(reports)).toBe(cancelled)
})
