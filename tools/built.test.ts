import { existsSync, mkdirSync, mkdtempSync, rmSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { isCurrent, make } from './built.mjs'

const LONG_AGO = new Date('2020-01-01')

async function buildSample() {
  const root = mkdtempSync(join(tmpdir(), 'built-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  const source = join(root, 'src/a.ts')
  mkdirSync(join(root, 'src/inner'), { recursive: true })
  writeFileSync(source, 'one')
  writeFileSync(join(root, 'src/inner/b.ts'), 'two')
  const part = { output: join(root, 'dist'), sources: [join(root, 'src')], build: async () => {} }
  await make(part)
  return { root, source, part }
}

test.each([
  ['holds while its sources stay', () => {}, true],
  ['holds in a copy, whose files are new', (file: string) => utimesSync(file, new Date(), new Date()), true],
  [
    'is out of date when a ZIP brings an older file of the same size',
    (file: string) => {
      writeFileSync(file, 'ONE')
      utimesSync(file, LONG_AGO, LONG_AGO)
    },
    false,
  ],
  ['is out of date when a file has gone', (file: string) => rmSync(file), false],
  ['has nothing of the tests', (file: string) => writeFileSync(file.replace('.ts', '.test.ts'), ''), true],
])('a build %s', async (_, change, expected) => {
  const { source, part } = await buildSample()
  change(source)
  expect(isCurrent(part)).toBe(expected)
})

test('a build that fails is made again, and one that can write nothing leaves the former one alone', async () => {
  const { root, part } = await buildSample()
  const build = () => Promise.reject(new Error('No room'))
  await expect(make({ ...part, build })).rejects.toThrow('No room')
  expect(isCurrent(part)).toBe(false)
  writeFileSync(join(root, 'file'), '')
  let isBegun = false
  const blocked = { ...part, output: join(root, 'file'), build: async () => void (isBegun = true) }
  await expect(make(blocked)).rejects.toThrow()
  expect([isBegun, existsSync(join(root, 'file'))]).toEqual([false, true])
})
