import { chmodSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { documents, isRefused, printDocuments } from './buildDocuments.mjs'

/** Prints a page when the test lets one through. As the real one, it calls it a success to be ended. */
const BROWSER = `#!/bin/sh
trap 'exit 0' TERM
for arg; do case $arg in --print-to-pdf=*) file=\${arg#*=};; esac; done
while [ -d "$ROOT" ] && ! rm "$ROOT/next" 2>/dev/null; do sleep 0.1; done
echo >"$file"`

const MINUTE = 60_000
let root: string
let made: string

beforeEach(() => {
  root = mkdtempSync(join(tmpdir(), 'guides-'))
  made = join(root, 'made')
  mkdirSync(made)
  writeFileSync(join(root, 'browser'), BROWSER)
  chmodSync(join(root, 'browser'), 0o755)
  vi.stubEnv('ROOT', root)
  vi.stubEnv('KAVRI_BROWSER', join(root, 'browser'))
  vi.spyOn(console, 'log').mockReturnValue()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
  vi.restoreAllMocks()
  rmSync(root, { recursive: true })
})

describe.skipIf(process.platform === 'win32')('a browser', () => {
  test('has time for the guides as long as one comes after the other', async () => {
    const printing = printDocuments(made)
    for (const count of [1, 2, 3, 4, 5, 6]) {
      vi.advanceTimersByTime(MINUTE)
      writeFileSync(join(root, 'next'), '')
      await vi.waitUntil(() => readdirSync(made).length === count)
    }
    await printing
  })

  test('that prints nothing is given up, named, and not tried again at the next start', async () => {
    expect(isRefused()).toBe(false)
    const refusal = expect(documents.build(made)).rejects.toThrow(`${root}/browser does not answer`)
    vi.advanceTimersByTime(2 * MINUTE)
    await refusal
    expect(isRefused()).toBe(true)
    vi.stubEnv('KAVRI_BROWSER', process.execPath)
    expect(isRefused()).toBe(false)
  })
})
