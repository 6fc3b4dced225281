import { mkdirSync, mkdtempSync, symlinkSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { home } from '../../test/settings.testing'
import { findMount, refuseUnmounted } from './mounts'

test.skipIf(process.platform !== 'linux')('a folder where a share was mounted is no place for files', () => {
  const root = mkdtempSync(join(home, 'mounts'))
  const [left, link, beside] = ['left', 'link', 'left behind'].map((name) => join(root, name)) as [
    string,
    string,
    string,
  ]
  mkdirSync(left)
  mkdirSync(beside)
  symlinkSync(left, link)
  const mounts = [findMount('/proc/self/fd')!, findMount(root)!, left]
  expect(mounts[0]).toBe('/proc')
  for (const path of [left, join(left, 'new.svg'), join(link, 'new', 'new.svg')])
    expect(() => refuseUnmounted(path, mounts)).toThrow(expect.objectContaining({ code: 'ENOENT' }))
  for (const path of ['/proc/self', root, join(beside, 'new.svg')]) refuseUnmounted(path, mounts)
})
