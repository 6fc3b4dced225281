import {
  type Dirent,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  symlinkSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { home } from '../../test/settings.testing'
import { diskTasks } from './diskTasks'

/** Runs once, when the new content is on the disk and not yet in its place. */
const meanwhile = vi.hoisted(() => ({ run: () => {} }))
const isHomeShare = vi.hoisted(() => ({ value: false }))
/** Why permissions can't be set. */
const refusal = vi.hoisted(() => ({ code: '' }))

vi.mock('node:fs', async (load) => {
  const fs = await load<typeof import('node:fs')>()
  const fsyncSync = (file: number) => {
    fs.fsyncSync(file)
    meanwhile.run()
    meanwhile.run = () => {}
  }
  const fchmodSync = (file: number, mode: number) => {
    if (refusal.code) throw Object.assign(new Error(), refusal)
    fs.fchmodSync(file, mode)
  }
  /** As Node sees folders that Windows keeps in step with a server. */
  const asLink = (entry: string | Dirent) =>
    typeof entry === 'object' && entry.name === 'Synchronised'
      ? Object.assign(entry, { isDirectory: () => false, isSymbolicLink: () => true })
      : entry
  const readdirSync = (path: string, options: object) =>
    (fs.readdirSync(path, options) as (string | Dirent)[]).map(asLink)
  /** So Windows answers for home shares: their users may not see the folder above their own. */
  const realpathSync = (path: string) => {
    if (isHomeShare.value) throw Object.assign(new Error('EPERM'), { code: 'EPERM' })
    return fs.realpathSync(path)
  }
  return { ...fs, fsyncSync, fchmodSync, readdirSync, realpathSync }
})

vi.mock('node:fs/promises', async (load) => {
  const fs = await load<typeof import('node:fs/promises')>()
  const stat = (path: string) => (path === 'lost' ? new Promise(() => {}) : fs.stat(path))
  const opendir = (path: string) => (path.endsWith('lost') ? new Promise(() => {}) : fs.opendir(path))
  return { ...fs, stat, opendir }
})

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
  expect(await write('a.svg', 'other')).toEqual({ found: written, path: at('a.svg') })
  expect(readFileSync(at('a.svg'), 'utf8')).toBe('first')
  expect(await write('a.svg', 'second', written)).toHaveProperty('written')
  writeFileSync(at('a.svg'), 'of a colleague')
  expect(await write('a.svg', 'third', written)).toHaveProperty('found.size', 14)
  expect(readFileSync(at('a.svg'), 'utf8')).toBe('of a colleague')
})

test.each(['old', undefined])(
  'a file that a colleague saves meanwhile stays; before it was: %s',
  async (old) => {
    const first = old && (await write('a.svg', old))
    meanwhile.run = () => writeFileSync(at('a.svg'), 'of a colleague')
    const second = await write('a.svg', 'new', first ? (first as { written: never }).written : undefined)
    expect(second).toHaveProperty('found.size', 14)
    expect([readdirSync(folder), readFileSync(at('a.svg'), 'utf8')]).toEqual([['a.svg'], 'of a colleague'])
  },
)

test.each(['ENOTSUP', 'EPERM'])("a file is replaced where permissions can't be set: %s", async (code) => {
  refusal.code = code
  const { written } = (await write('a.svg', 'first')) as { written: { size: number; changed: number } }
  expect(await write('a.svg', 'second', written)).toHaveProperty('written.size', 6)
  refusal.code = ''
})

test('a file that has gone is not written anew unasked: its share may be unmounted', async () => {
  await expect(write('a.svg', 'new', { size: 3, changed: 1 })).rejects.toMatchObject({ code: 'GONE' })
  await expect(write('gone/a.svg', 'new', { size: 3, changed: 1 })).rejects.toMatchObject({ code: 'ENOENT' })
  expect(readdirSync(folder)).toEqual([])
})

test('a lost share is listed among the drives, and holds up none of them', async () => {
  expect(await diskTasks.findDrives([at('none'), 'lost', folder])).toEqual(['lost', folder])
})

test('synchronised folders are listed as folders', async () => {
  mkdirSync(at('Synchronised'))
  writeFileSync(at('a.svg'), '')
  expect(await diskTasks.listFolder(folder)).toMatchObject({ folders: ['Synchronised'], files: ['a.svg'] })
})

test.skipIf(process.platform === 'win32')(
  'linked folders are listed as folders, also one on a share that is lost',
  async () => {
    mkdirSync(at('share'))
    writeFileSync(at('a.svg'), '')
    for (const [link, target] of ['cases share', 'lost share', 'link.svg a.svg', 'gone.svg none'].map(
      (pair) => pair.split(' '),
    ))
      symlinkSync(at(target!), at(link!))
    expect(await diskTasks.listFolder(folder)).toEqual({
      path: folder,
      folders: ['cases', 'lost', 'share'],
      files: ['a.svg', 'gone.svg', 'link.svg'],
    })
  },
)

test('what begins with a dot is listed if a user may have named it so', async () => {
  for (const name of ['.case.svg', '._case.svg', 'case.svg']) writeFileSync(at(name), '')
  mkdirSync(at('.cache'))
  expect(await diskTasks.listFolder(folder)).toMatchObject({ folders: [], files: ['.case.svg', 'case.svg'] })
})

test('names are in the order in which people count', async () => {
  for (const name of ['Case 10.svg', 'case 2.svg', 'Case 1.svg']) writeFileSync(at(name), '')
  expect((await diskTasks.listFolder(folder)).files).toEqual(['Case 1.svg', 'case 2.svg', 'Case 10.svg'])
})

test('on a home share a file is saved again, and its case is known', async () => {
  isHomeShare.value = true
  onTestFinished(() => void (isHomeShare.value = false))
  const { written } = (await write('a.svg', 'first')) as { written: { size: number; changed: number } }
  expect(await write('a.svg', 'second', written)).toHaveProperty('written.size', 6)
  mkdirSync(at('Case 1'))
  expect(diskTasks.findCaseFolders(at('Case 1'), [folder])).toEqual(['Case 1'])
})

test('only diagrams and pictures are written', async () => {
  for (const name of ['a.bat', 'a.svg.exe', '.bashrc'])
    await expect(write(name, '')).rejects.toThrow('neither')
  for (const name of ['a.SVG', 'a.png', 'a.jpg', 'a.jpeg'])
    expect(await write(name, '')).toHaveProperty('written')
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

test.skipIf(process.platform === 'win32')(
  'what a given up write has left can be removed, also where a link leads elsewhere',
  async () => {
    mkdirSync(at('share'))
    writeFileSync(at('share/a.svg'), 'old')
    symlinkSync(at('share/a.svg'), at('a.svg'))
    const other = (await write('a.svg', 'new')) as { found: { size: number; changed: number }; path: string }
    expect(other.path).toBe(at('share/a.svg'))
    const seen: string[][] = []
    meanwhile.run = () => {
      seen.push(readdirSync(at('share')))
      diskTasks.removeTemporary(at('a.svg'), '1')
      seen.push(readdirSync(at('share')))
    }
    await expect(diskTasks.write(at('a.svg'), Buffer.from('new'), other.found, '1')).rejects.toThrow('ENOENT')
    expect(seen).toEqual([['a.svg', '~draw-1.tmp'], ['a.svg']])
  },
)
