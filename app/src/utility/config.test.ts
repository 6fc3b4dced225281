/*
 * Checks how settings files are brought to the current version and how the stores on top of them
 * read, merge and write. Typically a case writes a file into a fresh folder, opens it through the
 * migration, and compares what the store answers with what lies on the disk. Several cases take
 * write permission away, because a change that can't reach the disk must stay in force in memory
 * and go out with a later write.
 */
import {
  chmodSync,
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import { beforeAll, expect, test, vi } from 'vitest'
import { asNobody, home } from '../../test/settings.testing'
import { upgradeUserConfigContents } from './config'
import { damagedFiles, initialize, migrateAndUpgradeConfigFile, parseContents } from './configFile'
import { appVersion } from './constants'
import { getUserDataPath } from './paths'
import { HeldStore, Store } from './store'

beforeAll(() => initialize({ error: vi.fn(), info: vi.fn() }))

const newFolder = () => mkdtempSync(join(home, 'case-'))
const read = (path: string) => JSON.parse(readFileSync(path, 'utf8'))

/**
 * Hands the store both the result of the first opening and the function itself, so the opening can
 * be repeated once the disk allows it. The upgrade step here deletes `old`, which shows whether it
 * has run.
 */
const openStore = (path: string, defaults = {}, priorPaths: string[] = []) => {
  const open = () =>
    migrateAndUpgradeConfigFile(path, appVersion, priorPaths, (_version, contents) => delete contents['old'])
  return new HeldStore(path, defaults, open(), open)
}

// The last column is 'same' where a backup with the original text must exist, and undefined where
// there must be none. Version 8.1.9 lies below 8.2 and loses `windows`; 8.2.0 keeps it and only
// gets the new version number.
test.each([
  ['missing', undefined, { version: '9.1.0' }, undefined],
  ['older', '{"version":"8.1.9","windows":1,"a":2}', { version: '9.1.0', a: 2 }, 'same'],
  [
    'newer than the change of its contents',
    '{"version":"8.2.0","windows":1}',
    { version: '9.1.0', windows: 1 },
    'same',
  ],
  ['current', '{"version":"9.1.0","windows":1}', { version: '9.1.0', windows: 1 }, undefined],
  ['without a version', '{"a":2}', { version: '9.1.0', a: 2 }, 'same'],
  ['null', 'null', { version: '9.1.0' }, 'same'],
])('a settings file that is %s', (_, text, expected, backup) => {
  const path = join(newFolder(), 'config.json')
  if (text !== undefined) writeFileSync(path, text)
  const opened = migrateAndUpgradeConfigFile(path, '9.1.0', [], upgradeUserConfigContents)
  expect([opened, read(path)]).toEqual([{ contents: expected }, expected])
  expect(existsSync(`${path}.backup`) ? readFileSync(`${path}.backup`, 'utf8') : undefined).toBe(
    backup && text,
  )
})

// JSON.parse can quote the text around an error in its message. The pattern is anchored at both
// ends, so nothing of the file may follow the single character.
test('the complaint about a broken file repeats no key', () => {
  expect(() => parseContents('{"options": {"key": secret-of-the-agency}}')).toThrow(/^Unexpected token 's'$/)
})

test('settings of an earlier installation are taken over', () => {
  const folder = newFolder()
  const prior = join(folder, 'prior.json')
  writeFileSync(prior, '{"version":"8.0.5","windows":{},"a":2}')
  const path = join(folder, 'new/config.json')
  // The first prior path doesn't exist and is passed over for the second. The folder `new` doesn't
  // exist either, so it has to be created for the file.
  migrateAndUpgradeConfigFile(path, '9.1.0', [join(folder, 'none.json'), prior], upgradeUserConfigContents)
  expect(read(path)).toEqual({ version: '9.1.0', a: 2 })
})

test('a file that can not be read stays as it is; settings last as long as the program', () => {
  const path = join(newFolder(), 'config.json')
  // A directory in place of the file makes reading fail whatever the permissions are.
  mkdirSync(path)
  const store = openStore(path, { a: 1 })
  store.set('b', 2)
  expect([store.get('a'), store.get('b'), readdirSync(path)]).toEqual([1, 2, []])
})

test.skipIf(process.platform === 'win32').each([
  ['is missing', '', '', undefined],
  ['is of an older version', 'config.json', '{"version":"8.0.5","old":1,"lane":"11ft"}', '11ft'],
  ['has no version', 'config.json', '{"old":1,"lane":"11ft"}', '11ft'],
  ['is of this version', 'config.json', `{"version":"${appVersion}","lane":"11ft"}`, '11ft'],
  ['comes from an earlier installation', 'prior.json', '{"version":"8.0.5","old":1,"lane":"11ft"}', '11ft'],
])(
  'settings that can not be written are in force, and changes wait for the disk: the file %s',
  async (_, name, text, lane) => {
    const folder = newFolder()
    const path = join(folder, 'config.json')
    if (name) writeFileSync(join(folder, name), text)
    // mkdtemp opens a folder to its owner alone. Mode 555 lets others enter and read it, but takes
    // away the write permission needed to create files there.
    for (const shared of [home, folder]) chmodSync(shared, 0o555)
    let store!: Store
    await asNobody(() => {
      store = openStore(path, { width: 3 }, [join(folder, 'prior.json')])
      store.set('street.uom', 'feet')
      // `old` is gone although nothing could be written: the upgrade is applied to the contents in
      // memory too.
      expect(['lane', 'old', 'width', 'street'].map((key) => store.get(key))).toEqual([
        lane,
        undefined,
        3,
        { uom: 'feet' },
      ])
      expect(store.problem).toContain(folder)
    })
    // No backup or half-written file may be left behind by the failed attempts.
    expect(readdirSync(folder)).toEqual(name ? [name] : [])

    for (const shared of [home, folder]) chmodSync(shared, 0o755)
    const colleague = openStore(path, {}, [join(folder, 'prior.json')])
    colleague.set('margin', 2)
    // The value comes from the colleague's file, before this store has written anything itself.
    expect(store.get('margin')).toBe(2)
    // This write also carries the waiting `street.uom` and keeps the colleague's `margin`. The
    // default width of 3 was never stored, so only the 4 shows up in the file.
    store.set('width', 4)
    expect([store.problem, read(path)]).toEqual([
      undefined,
      { version: appVersion, lane, street: { uom: 'feet' }, margin: 2, width: 4 },
    ])
  },
)

test.each([appVersion, '8.0.5'])(
  'a protected file of version %s stays, though its folder can be written',
  async (version) => {
    const path = join(newFolder(), 'config.json')
    const text = JSON.stringify({ version, lane: '11ft' })
    writeFileSync(path, text)
    // Renaming a new file over an old one needs write permission on the folder only, so the file's
    // own protection has to be respected separately.
    chmodSync(path, 0o444)
    const store = openStore(path)
    store.set('lane', '10ft')
    expect([store.get('lane'), store.problem]).toEqual(['10ft', expect.stringContaining(path)])
    expect([readFileSync(path, 'utf8'), statSync(path).mode & 0o777]).toEqual([text, 0o444])
  },
)

test('every damaged file is replaced, and its copy stays', () => {
  const path = join(newFolder(), 'config.json')
  // The second text is valid JSON but no object, and the third breaks off after a readable
  // version; both count as damaged.
  const damaged = ['{"a":', '[1]', '{"version":"9.1.0","keys":']
  for (const text of damaged) {
    writeFileSync(path, text)
    expect(migrateAndUpgradeConfigFile(path, '9.1.0', []).problem).toBeUndefined()
    expect(read(path)).toEqual({ version: '9.1.0' })
  }
  // Copies are numbered from the second on, so none overwrites an earlier one. The map holds one
  // entry for each path, the latest copy.
  const copies = ['', '-2', '-3'].map((end) => readFileSync(`${path}.damaged${end}`, 'utf8'))
  expect([copies, damagedFiles.get(path)]).toEqual([damaged, `${path}.damaged-3`])
})

// A name of 250 characters fits the usual limit of 255, but with `.damaged` it has 258 and the
// copy fails.
test('an invalid file whose backup fails is not replaced', () => {
  // With the ending of a copy it is too long.
  const path = join(newFolder(), `${'c'.repeat(250)}`)
  writeFileSync(path, '{"a":')
  expect(migrateAndUpgradeConfigFile(path, '9.1.0', []).isUnusable).toBe(true)
  const store = new Store(path)
  store.set('b', 2)
  expect([store.get('b'), store.problem]).toEqual([2, expect.stringContaining('was left as it is')])
  expect(readFileSync(path, 'utf8')).toBe('{"a":')
})

test('a store reads the file, then the defaults, then the given value', () => {
  const path = join(newFolder(), 'config.json')
  writeFileSync(path, '{"text":{"size":null}}')
  const store = new Store(path, { text: { size: 1, font: { name: 'Arial' } }, list: [1] })
  const list = store.get('list') as number[]
  // Changes only the caller's array: the default list must still read as [1] below.
  list.push(2)
  // A null in the file is a value and beats both the default 1 and the given 5. `text.font.name`
  // still comes from the defaults, since lookup goes by the full path and not by the top key.
  // `constructor` must not be found on the prototype.
  expect([
    store.get('text.size', 5),
    store.get('text.font.name'),
    store.get('none.size', 5),
    store.get('list'),
    store.has('text.font'),
    store.has('text.size.more'),
    store.get('constructor', 5),
  ]).toEqual([null, 'Arial', 5, [1], true, false, 5])
})

test('a store changes one value and sees what another program wrote', () => {
  const path = join(newFolder(), 'config.json')
  // Both stores are open before either writes, so the second write keeps `editor.1` only if it
  // starts from the file's current contents.
  const [one, other] = [new Store(path, { a: 0 }), new Store(path)]
  one.set('editor.1.maximized', true)
  other.set('editor.2', 'x')
  // Followed as an ordinary path, this key would lead to Object.prototype and show up on every
  // object.
  one.set('__proto__.polluted', true)
  expect(one.get('editor')).toEqual({ '1': { maximized: true }, '2': 'x' })
  expect(({} as { polluted?: boolean }).polluted).toBeUndefined()
  expect(readdirSync(join(path, '..'))).toEqual(['config.json'])
})

test.skipIf(process.platform === 'win32')(
  'where a file can no longer be written, as on a full disk, changes wait and are in force',
  async () => {
    const folder = newFolder()
    const path = join(folder, 'config.json')
    const store = new Store(path)
    store.set('a.b', 1)
    chmodSync(folder, 0o555)
    await asNobody(() => {
      store.set('a.b', 2)
      store.set('c', 3)
    })
    expect([store.get('a'), store.get('c'), store.problem, read(path)]).toEqual([
      { b: 2 },
      3,
      expect.stringContaining(folder),
      { a: { b: 1 } },
    ])
    // One write that succeeds brings both waiting changes to the disk along with its own.
    store.set('d', 4)
    expect([store.problem, read(path)]).toEqual([undefined, { a: { b: 2 }, c: 3, d: 4 }])
  },
)

test.skipIf(process.platform === 'win32')(
  "only their owner can read a user's settings and their backup",
  () => {
    const path = join(getUserDataPath(), 'config.json')
    mkdirSync(getUserDataPath(), { recursive: true })
    // The old version forces a rewrite and a backup; both must end up with mode 600 although the
    // original could be read by others.
    writeFileSync(path, '{"version":"1.0.0"}', { mode: 0o644 })
    migrateAndUpgradeConfigFile(path, '9.1.0', [])
    expect([path, `${path}.backup`].map((file) => statSync(file).mode & 0o777)).toEqual([0o600, 0o600])
  },
)
