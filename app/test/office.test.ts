import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { findBrowser } from '../../tools/browser.mjs'
import { display, drawStreet, runWithPages, until } from './program.testing'
import { home } from './settings.testing'

test.skipIf(!display)(
  'where an office forbids to drive the browser, a user draws, copies, saves and ends the program',
  async () => {
    const managed = join(home, 'browser')
    const refuse = 'case "$*" in *--remote-debugging-pipe*) exit 0;; esac'
    writeFileSync(managed, `#!/bin/sh\n${refuse}\nexec "${findBrowser()}" "$@"`, { mode: 0o700 })
    process.env['KAVRI_BROWSER'] = managed
    const { program, editor, findPage } = await runWithPages()
    await drawStreet(editor)
    await editor.keyboard.press('Control+c')
    await until(() => editor.getByRole('button', { name: 'Paste' }).isEnabled())
    await editor.keyboard.press('Control+v')
    await until(async () => (await editor.locator('[kvr-agent="street"]').count()) === 2)

    await editor.getByRole('button', { name: 'Save', exact: true }).click()
    const chooser = await findPage('folderChooser')
    await chooser.locator('#folders li').first().waitFor()
    const name = chooser.getByLabel('File name')
    await name.fill('case')
    // Sooner nobody has seen the dialog.
    await chooser.waitForTimeout(400)
    await name.press('Enter').catch(() => {})
    await until(() => chooser.isClosed())
    expect(readFileSync(join(home, 'case.svg'), 'utf8').split('kvr-agent="street"').length).toBeGreaterThan(2)
    program.child.kill('SIGTERM')
    expect(await program.code).toBe(0)
  },
)

test.skipIf(!display)('what the browser has no room for fails, instead of coming for ever', async () => {
  process.env['KAVRI_SERVED'] = '1'
  const { editor } = await runWithPages()
  const outcome = editor.evaluate(() => {
    Response.prototype.blob = () => Promise.reject(new Error('The disk is full.'))
    return fetch('/app/resources/editor/dist/_DiagramEditor.js').then(
      () => 'came',
      () => 'failed',
    )
  })
  expect(await outcome).toBe('failed')
})
