import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { findBrowser } from '../../tools/browser.mjs'
import { display, run, until } from './program.testing'
import { RealInput } from './realInput.testing'
import { home } from './settings.testing'

/** Milliseconds in which a page has heard of what its user did. */
const GLANCE = 500

test.skipIf(!display)(
  'where an office forbids to drive the browser, a user draws, copies, saves and ends the program',
  async () => {
    const managed = join(home, 'browser')
    const refuse = 'case "$*" in *--remote-debugging-pipe*) exit 1;; esac'
    writeFileSync(managed, `#!/bin/sh\n${refuse}\nexec "${findBrowser()}" "$@"`, { mode: 0o700 })
    const program = run([], { KAVRI_BROWSER: managed })
    await until(() => program.log.includes('Editor window 1 ready.'))
    const user = await RealInput.open()
    const editor = await until(() => user.find('Lintrova Draw NET'))
    const at = (x: number, y: number) => ({ x: editor!.x + x, y: editor!.y + y })
    const file = join(home, 'case.svg')
    const countStreets = () =>
      existsSync(file) ? readFileSync(file, 'utf8').split('kvr-agent="street"').length - 1 : 0
    // Nothing tells a test when the editor takes input.
    await until(async () => {
      user.drag(at(100, 500))
      await wait(GLANCE)
      user.press('Alt', 's')
      await wait(GLANCE)
      user.drag(at(60, 580), at(200, 580), at(500, 580))
      await wait(GLANCE)
      user.press('Control', 'c')
      await wait(GLANCE)
      user.press('Control', 'v')
      await wait(2 * GLANCE)
      user.drag(at(242, 50))
      await wait(4 * GLANCE)
      const dialog = await user.find('Save')
      if (dialog) for (const key of ['c', 'a', 's', 'e', 'Enter']) user.press(key)
      await wait(GLANCE)
      return countStreets() > 1
    })
    program.child.kill('SIGTERM')
    expect(await program.code).toBe(0)
  },
)
