import { existsSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { findBrowser } from '../../tools/browser.mjs'
import { display, run, until } from './program.testing'
import { RealInput } from './realInput.testing'
import { home } from './settings.testing'

/** Milliseconds in which a page has heard of what its user did. */
const GLANCE = 1000

test.skipIf(!display)(
  'where an office forbids to drive the browser, a user draws, copies, saves and ends the program',
  async () => {
    const managed = join(home, 'browser')
    const refuse = 'case "$*" in *--remote-debugging-pipe*) exit 1;; esac'
    writeFileSync(managed, `#!/bin/sh\n${refuse}\nexec "${findBrowser()}" "$@"`, { mode: 0o700 })
    const program = run([], { KAVRI_BROWSER: managed })
    await until(() => program.log.includes('Editor window 1 ready.'))
    const user = await RealInput.open()
    const { x, y } = (await until(() => user.find('Lintrova Draw NET')))!
    const at = (right: number, down: number) => ({ x: x + right, y: y + down })
    const file = join(home, 'case.svg')
    const draw = async () => {
      await user.drag(at(100, 500))
      user.press('Alt', 's')
      await wait(GLANCE)
      await user.drag(at(60, 580), at(200, 580), at(500, 580))
      for (const key of ['c', 'v']) {
        await wait(GLANCE)
        user.press('Control', key)
      }
      await wait(GLANCE)
    }
    const save = async () => {
      await user.drag(at(242, 50))
      if (existsSync(file)) return wait(GLANCE)
      const dialog = (await until(() => user.find('Save')))!
      user.point({ x: dialog.x + 300, y: dialog.y + 10 })
      await wait(GLANCE)
      for (const key of ['c', 'a', 's', 'e', 'Enter']) user.press(key)
      await until(() => existsSync(file))
    }
    // Nothing tells when the editor takes input: a busy computer may miss some of it.
    await until(async () => {
      await draw()
      await save()
      return readFileSync(file, 'utf8').split('kvr-agent="street"').length > 2
    })
    program.child.kill('SIGTERM')
    expect(await program.code).toBe(0)
  },
)
