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
  writeFileSync,
} from 'node:fs'
import { tmpdir } from 'node:os'
import { delimiter, join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest'

const TOOLS = fileURLToPath(new URL('.', import.meta.url))

/** As the real one, it clears what is there, fails when its files go, and writes its list last. */
const NPM = `#!/bin/sh
rm -rf node_modules
mkdir node_modules
touch node_modules/$$ "$ROOT/started-$$"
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

function install(uid?: number) {
  const PATH = at('bin') + delimiter + process.env['PATH']
  const env = { ...process.env, ROOT: root, PATH, KAVRI_BROWSER: process.execPath }
  const child = spawn(process.execPath, [at('tools/setup.mjs')], { env, uid, stdio: 'ignore' })
  onTestFinished(() => void child.kill('SIGKILL'))
  return { child, code: once(child, 'exit').then(([code]) => code) }
}

const countStarted = () => readdirSync(root).filter((name) => name.startsWith('started')).length
const readVersion = () =>
  JSON.parse(readFileSync(at('node_modules/.package-lock.json'), 'utf8')).packages['node_modules/a'].version

describe.skipIf(process.platform === 'win32')('an installation', () => {
  test('is whole for both who start the program at the same time', async () => {
    const starts = [install(), install()]
    await vi.waitUntil(() => countStarted() === 2)
    writeFileSync(at('network'), '')
    expect(await Promise.all(starts.map(({ code }) => code))).toEqual([0, 0])
    expect([readVersion(), readdirSync(at('.cache'))]).toEqual(['2.0.0', []])
  })

  test('that is killed leaves the former packages, and the next one clears up', async () => {
    mkdirSync(at('node_modules'))
    writeLock('node_modules/.package-lock.json', '1.0.0')
    const { child, code } = install()
    await vi.waitUntil(() => countStarted() === 1)
    child.kill('SIGKILL')
    await code
    expect(readVersion()).toBe('1.0.0')
    writeFileSync(at('network'), '')
    expect(await install().code).toBe(0)
    expect([readVersion(), readdirSync(at('.cache'))]).toEqual(['2.0.0', []])
  })

  test('counts also where the former packages can be moved, but not removed', async () => {
    mkdirSync(at('node_modules/a'), { recursive: true })
    writeLock('node_modules/.package-lock.json', '1.0.0')
    writeFileSync(at('node_modules/a/held.js'), '')
    writeFileSync(at('network'), '')
    chmodSync(at('node_modules/a'), 0o555)
    // An administrator could remove them.
    for (const folder of ['', 'node_modules']) chmodSync(at(folder), 0o777)
    expect(await install(process.getuid?.() === 0 ? 65534 : undefined).code).toBe(0)
    expect(readVersion()).toBe('2.0.0')
    for (const name of readdirSync(at('.cache'))) chmodSync(at(`.cache/${name}/former/a`), 0o777)
  })
})
