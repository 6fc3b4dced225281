import { spawn } from 'node:child_process'
import { once } from 'node:events'
import {
  chmodSync,
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'

const TOOLS = fileURLToPath(new URL('.', import.meta.url))

/** As the real one, it clears what is there, fails when its files go, and writes its list last. */
const NPM = `#!/bin/sh
rm -rf node_modules
mkdir node_modules
touch node_modules/$$ "$ROOT/started-$$"
[ -e "$ROOT/offline" ] && exit 1
while [ -d "$ROOT" ] && [ ! -e "$ROOT/network" ]; do sleep 0.1; done
[ -e node_modules/$$ ] && cp package-lock.json node_modules/.package-lock.json`

let root: string
const at = (path: string) => join(root, path)
const writeLock = (file: string, version: string) =>
  writeFileSync(at(file), JSON.stringify({ packages: { 'node_modules/a': { version } } }))

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'setup-'))
  onTestFinished(() => rmSync(root, { recursive: true }))
  cpSync(TOOLS, at('tools'), { recursive: true, filter: (path) => path === TOOLS || path.endsWith('.mjs') })
  writeFileSync(at('package.json'), '{}')
  writeFileSync(at('.npmrc'), '')
  writeLock('package-lock.json', '2.0.0')
  mkdirSync(at('bin'))
  writeFileSync(at('bin/npm'), NPM)
  chmodSync(at('bin/npm'), 0o755)
})

interface Start {
  uid?: number | undefined
  umask?: string
  /** For Node. */
  args?: string[]
}

function install({ uid, umask = '022', args = [at('tools/setup.mjs')] }: Start = {}) {
  const PATH = at('bin') + delimiter + process.env['PATH']
  const env = { ...process.env, ROOT: root, PATH, KAVRI_BROWSER: process.execPath }
  const command = `umask ${umask}; exec "$0" "$@"`
  const child = spawn('/bin/sh', ['-c', command, process.execPath, ...args], {
    env,
    uid,
    stdio: 'ignore',
  })
  onTestFinished(() => void child.kill('SIGKILL'))
  return { child, code: once(child, 'exit').then(([code]) => code) }
}

const countStarted = () => readdirSync(root).filter((name) => name.startsWith('started')).length
const readVersion = () =>
  JSON.parse(readFileSync(at('node_modules/.package-lock.json'), 'utf8')).packages['node_modules/a'].version

describe.skipIf(process.platform === 'win32')('an installation', () => {
  test('is made by one of two who start the program at the same time, and the other one waits', async () => {
    const starts = [install(), install()]
    await vi.waitUntil(() => countStarted() === 1)
    // The second one has come by now.
    await setTimeout(1000)
    writeFileSync(at('network'), '')
    expect(await Promise.all(starts.map(({ code }) => code))).toEqual([0, 0])
    expect([countStarted(), readVersion(), readdirSync(at('.cache'))]).toEqual([1, '2.0.0', []])
  })

  test('that is killed leaves the former packages, and the next one clears up', async () => {
    mkdirSync(at('node_modules'))
    writeLock('node_modules/.package-lock.json', '1.0.0')
    const { child, code } = install()
    await vi.waitUntil(() => countStarted() === 1)
    // As former versions named what they left.
    mkdirSync(at('.cache/123-abc'))
    child.kill('SIGKILL')
    await code
    expect(readVersion()).toBe('1.0.0')
    writeFileSync(at('network'), '')
    expect(await install().code).toBe(0)
    expect([readVersion(), readdirSync(at('.cache'))]).toEqual(['2.0.0', []])
  })

  test('that was ended between the two moves brings the former packages back, also without a network', async () => {
    for (const [name, version] of [
      ['former-1', '0.9.0'],
      ['former-2', '1.0.0'],
    ] as const) {
      mkdirSync(at(`.cache/${name}`), { recursive: true })
      writeLock(`.cache/${name}/.package-lock.json`, version)
    }
    writeFileSync(at('offline'), '')
    expect([await install().code, readVersion()]).toEqual([1, '1.0.0'])
  })

  test.each([
    ['everybody', 0o755],
    ['a group', 0o750],
    ['nobody else', 0o700],
  ])('can be used by %s who could read the program, though its account closes its files', async (_, mode) => {
    chmodSync(at('tools'), mode)
    writeFileSync(at('network'), '')
    expect(await install({ umask: '077' }).code).toBe(0)
    const modes = ['', '.package-lock.json'].map((name) => statSync(at(`node_modules/${name}`)).mode & 0o777)
    expect(modes).toEqual([mode, mode & 0o644])
  })

  test('can be used by others, too, where folders are new and somebody has closed one', async () => {
    const part = { output: at('app/new/dist'), sources: [] }
    const run = (code: string, start: Start = {}) => {
      const tools = `import { make, share } from '${pathToFileURL(at('tools/built.mjs'))}'`
      writeFileSync(at('tools/run.mjs'), `${tools}; ${code}`)
      return install({ umask: '077', ...start, args: [at('tools/run.mjs')] }).code
    }
    mkdirSync(at('app'))
    expect(await run(`await make({ ...${JSON.stringify(part)}, build: async () => {} })`)).toBe(0)
    expect(statSync(at('app/new')).mode & 0o777).toBe(0o755)
    mkdirSync(at('app/closed'), { mode: 0 })
    for (const folder of ['', 'app']) chmodSync(at(folder), 0o755)
    // An administrator could read it.
    const uid = process.getuid?.() === 0 ? 65534 : undefined
    expect(await run(`share('${at('gone')}', '${at('app')}')`, { uid })).toBe(0)
    chmodSync(at('app/closed'), 0o700)
  })

  test('leaves hidden settings closed, which may hold keys, and is made without those of another account', async () => {
    const files = ['app/.env', 'app/main.js', 'node_modules/.package-lock.json']
    for (const folder of ['app', 'node_modules']) mkdirSync(at(folder))
    for (const file of files) writeFileSync(at(file), '', { mode: 0o600 })
    const code = `import { share } from '${pathToFileURL(at('tools/built.mjs'))}'; share('${at('app')}', '${at('node_modules')}')`
    expect(await install({ umask: '077', args: ['--input-type=module', '--eval', code] }).code).toBe(0)
    expect(files.map((file) => statSync(at(file)).mode & 0o777)).toEqual([0o600, 0o644, 0o644])

    chmodSync(at('.npmrc'), 0)
    writeLock('node_modules/.package-lock.json', '1.0.0')
    writeFileSync(at('network'), '')
    for (const folder of ['', 'node_modules']) chmodSync(at(folder), 0o777)
    // An administrator could read them.
    expect(await install({ uid: process.getuid?.() === 0 ? 65534 : undefined }).code).toBe(0)
    expect(readVersion()).toBe('2.0.0')
  })

  test('counts also where the former packages can be moved, but not removed', async () => {
    mkdirSync(at('node_modules/a'), { recursive: true })
    writeLock('node_modules/.package-lock.json', '1.0.0')
    writeFileSync(at('node_modules/a/held.js'), '')
    writeFileSync(at('network'), '')
    chmodSync(at('node_modules/a'), 0o555)
    // An administrator could remove them.
    for (const folder of ['', 'node_modules']) chmodSync(at(folder), 0o777)
    expect(await install({ uid: process.getuid?.() === 0 ? 65534 : undefined }).code).toBe(0)
    expect(readVersion()).toBe('2.0.0')
    for (const name of readdirSync(at('.cache'))) chmodSync(at(`.cache/${name}/a`), 0o777)
  })
})
