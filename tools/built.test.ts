import { mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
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

test('the former build stays until the new one is whole, also where that fails', async () => {
  const { source, part } = await buildSample()
  const listOutput = () => readdirSync(part.output).sort()
  const write = (folder: string, name: string) => writeFileSync(join(folder, name), '')
  await make({
    ...part,
    build: async (folder) => {
      write(folder, 'main.js')
      write(folder, 'old.js')
    },
  })
  writeFileSync(source, 'changed')
  const seen: string[][] = []
  const build = async (folder: string) => {
    write(folder, 'main.js')
    seen.push(listOutput())
    if (seen.length === 1) throw new Error('No room')
  }
  await expect(make({ ...part, build })).rejects.toThrow('No room')
  expect(isCurrent(part)).toBe(false)
  await make({ ...part, build })
  expect(isCurrent(part)).toBe(true)
  // Versions that compare times build anew after a return to them.
  expect(statSync(join(part.output, 'main.js')).mtime).toEqual(LONG_AGO)
  const former = ['main.js', 'old.js', 'sources.json']
  expect([...seen, listOutput()]).toEqual([former, former, ['main.js', 'sources.json']])
})

test('who starts the program twice gets a whole one from both builds', async () => {
  const { part } = await buildSample()
  const build = async (folder: string) => {
    writeFileSync(join(folder, 'first.js'), '')
    await setTimeout(50)
    writeFileSync(join(folder, 'last.js'), '')
  }
  const first = make({ ...part, build })
  await setTimeout(25)
  await Promise.all([first, make({ ...part, build })])
  expect(readdirSync(part.output).sort()).toEqual(['first.js', 'last.js', 'sources.json'])
})
