import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { chromium, type Page } from 'playwright-core'
import { afterAll, beforeAll, expect, onTestFinished, test, vi } from 'vitest'
import { findBrowser } from '../../tools/browser.mjs'
import { buildOutdated } from '../../tools/build.mjs'
import { openDisplay } from './display.testing'
import { home } from './settings.testing'

const main = fileURLToPath(new URL('../dist/main.js', import.meta.url))
const display = findBrowser() === undefined ? undefined : await openDisplay()

/** Only what hangs takes this long. */
const PATIENCE = 120_000
const until = <T>(look: () => T | Promise<T>) => vi.waitUntil(look, PATIENCE)

beforeAll(buildOutdated, 5 * PATIENCE)
afterAll(() => {
  display?.kill()
})

function run(args: string[], settings = {}) {
  const child = spawn(process.execPath, [main, ...args], { env: { ...process.env, ...settings } })
  const program = { child, log: '', code: once(child, 'close').then(([code]) => code) }
  child.stdout.setEncoding('utf8').on('data', (text: string) => (program.log += text))
  onTestFinished(() => void child.kill('SIGKILL'))
  return program
}

/** Starts the program with a browser that lets the test work its pages too. */
async function runWithPages() {
  const folder = mkdtempSync(join(home, 'run'))
  const [starter, output] = [join(folder, 'browser'), join(folder, 'output')]
  const script = `#!/bin/sh\nexec "${findBrowser()}" --remote-debugging-port=0 "$@" 2>>"${output}"`
  writeFileSync(starter, script, { mode: 0o700 })
  const program = run([], { KAVRI_BROWSER: starter })
  await until(() => program.log.includes('Editor window 1 ready.'))
  const [address] = /ws:\S+/.exec(readFileSync(output, 'utf8'))!
  const [context] = (await chromium.connectOverCDP(address, { timeout: PATIENCE })).contexts()
  context!.setDefaultTimeout(PATIENCE)
  const findPage = (name: string) => until(() => context!.pages().find((page) => page.url().includes(name)))
  const answer = async (name: string) => {
    const box = await findPage('messageBox')
    await box.getByRole('button', { name, exact: true }).evaluate((button: HTMLElement) => {
      setTimeout(() => button.click())
    })
    await until(() => box.isClosed())
  }
  return { program, editor: await findPage('editor'), answer }
}

const streetsOf = (editor: Page) => editor.locator('[kvr-agent="street"]')

test.each([
  ['--API=7', 3, 'API version 7 is not supported.'],
  ['--API=abc', 5, 'Command line argument API must be a positive integer.'],
  ['--IPC=', 5, 'Command line argument IPC must have a value.'],
  ['--installcustomconfig', 0, 'Custom configuration file name is empty.'],
])('%s ends with %d', async (arg, code, message) => {
  const program = run([arg])
  expect(await program.code).toBe(code)
  expect(program.log).toContain(message)
  expect(program.log).toContain(`Exiting application with status ${code}.`)
})

test.skipIf(!display)(
  'the program opens the editor and ends with 0 when it is closed',
  { timeout: PATIENCE },
  async () => {
    const program = run([])
    await until(() => program.log.includes('Editor window 1 ready.'))
    program.child.kill('SIGTERM')
    expect(await program.code).toBe(0)
    expect(program.log).toContain('All editor windows closed.')
    expect(program.log).not.toContain(' error ')
  },
)

test.skipIf(!display)(
  'a street that is in no file keeps the program from ending without a question',
  { timeout: 3 * PATIENCE },
  async () => {
    const { program, editor, answer } = await runWithPages()
    const { keyboard, mouse } = editor
    await editor.getByText('Start a New Diagram').waitFor()
    await mouse.click(200, 300)
    await keyboard.press('Alt+s')
    await mouse.move(200, 400)
    await mouse.down()
    await mouse.move(700, 400, { steps: 3 })
    await mouse.up()
    await streetsOf(editor).waitFor({ state: 'attached' })
    program.child.kill('SIGTERM')
    await answer("Don't Save")
    expect(await program.code).toBe(0)
  },
)
