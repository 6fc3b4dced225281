import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { home } from '../../test/settings.testing'
import { readLastLines } from './logTail'

const lines = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => `line ${from + index} – ${'é'.repeat(40)}`)

test.each([
  ['long', lines(1, 5000).join('\n') + '\n', lines(4001, 5000)],
  ['short', lines(1, 10).join('\n') + '\n', lines(1, 10)],
  ['with Windows line ends', lines(1, 3).join('\r\n'), lines(1, 3)],
  ['empty', '', ['']],
])('the last 1000 lines of a file that is %s', (_, text, expected) => {
  const path = join(home, 'log')
  writeFileSync(path, text)
  expect(readLastLines(path, 1000).split('\n')).toEqual(expected)
})
