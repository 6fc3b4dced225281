import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, test } from 'vitest'
import { home } from '../../test/settings.testing'
import { diskTasks } from './diskTasks'

let folder: string
const at = (name: string) => join(folder, name)
beforeEach(() => {
  folder = mkdtempSync(join(home, 'disk'))
})

const write = (name: string, text: string, known?: { size: number; changed: number }) =>
  diskTasks.write(at(name), Buffer.from(text), known)

test('a file is replaced only while it is as it was read or written', async () => {
  const first = await write('a.svg', 'first')
  expect(first).toEqual({ written: { size: 5, changed: expect.any(Number) } })
  const { written } = first as { written: { size: number; changed: number } }
  expect(await write('a.svg', 'other')).toEqual({ found: written })
  expect(readFileSync(at('a.svg'), 'utf8')).toBe('first')
  expect(await write('a.svg', 'second', written)).toHaveProperty('written')
  writeFileSync(at('a.svg'), 'of a colleague')
  expect(await write('a.svg', 'third', written)).toHaveProperty('found.size', 14)
  expect(readFileSync(at('a.svg'), 'utf8')).toBe('of a colleague')
})

test('a name may be as long as the disk allows', async () => {
  const name = `${'事'.repeat(83)}.svg`
  await write(name, 'text')
  expect(readdirSync(folder)).toEqual([name])
})

test.skipIf(process.platform === 'win32')(
  'nothing is written into another folder than the chosen one',
  async () => {
    symlinkSync(at('share/a.svg'), at('a.svg'))
    mkdirSync(at('b.svg'))
    await expect(write('gone/a.svg', '')).rejects.toMatchObject({ code: 'ENOENT' })
    await expect(write('a.svg', '')).rejects.toMatchObject({ code: 'ENOENT', path: at('share/a.svg') })
    await expect(write('b.svg', '')).rejects.toMatchObject({ code: 'EISDIR' })
    expect([readdirSync(folder), existsSync(at('a.svg'))]).toEqual([['a.svg', 'b.svg'], false])
  },
)
