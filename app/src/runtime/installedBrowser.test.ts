import { once } from 'node:events'
import { mkdtempSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Readable } from 'node:stream'
import { expect, onTestFinished, test } from 'vitest'
import { home } from '../../test/settings.testing'
import { InstalledBrowser } from './installedBrowser'

/**
 * Holds up the shell that stands between, which leads the group: all that it is told then comes at once. Before that
 * it must have let go of the pipes, which would never end.
 */
const HOLD_UP = `
  read -r _ _ _ _ leader _ </proc/$$/stat
  while [ -e "/proc/$leader/fd/4" ]; do sleep 0.01; done
  kill -s STOP "$leader"`

test.runIf(process.platform === 'linux').each([0, 1])(
  'on a busy machine, too, one hears whether a browser has ended without a fault (%i)',
  async (code) => {
    const program = join(mkdtempSync(join(home, 'leaving')), 'browser')
    writeFileSync(program, `#!/bin/sh${HOLD_UP}\nexit ${code}`, { mode: 0o700 })
    const options = { program, product: 'Test/1.5', profileName: 'draw-leaving', documents: home }
    const browser = new InstalledBrowser(
      { ...options, developerTools: false, onEnd() {} },
      () => new URL('http://localhost'),
    )
    onTestFinished(() => browser.stop())
    const leaving = browser.startWithPipes()
    const ended = once(leaving, 'exit')
    await once((leaving.stdio[4] as Readable).resume(), 'end')
    leaving.kill('SIGCONT')
    expect((await ended)[0] === 0).toBe(code === 0)
  },
)
