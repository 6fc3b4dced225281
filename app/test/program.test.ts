import { spawn } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findBrowser } from '../../tools/browser.mjs'
import { buildOutdated } from '../../tools/build.mjs'
import { openDisplay } from './display'
import './settings'

const main = fileURLToPath(new URL('../dist/main.js', import.meta.url))
const display = findBrowser() === undefined ? undefined : await openDisplay()

beforeAll(buildOutdated, 120_000)
afterAll(() => {
  display?.kill()
})

/** @param onLine hears each line of the log and can end the program */
function run(args: string[], onLine = (_line: string, _end: () => void) => {}) {
  return new Promise<{ code: number | null; log: string }>((resolve) => {
    const program = spawn(process.execPath, [main, ...args])
    let log = ''
    program.stdout.setEncoding('utf8').on('data', (text: string) => {
      log += text
      for (const line of text.split('\n')) onLine(line, () => program.kill('SIGTERM'))
    })
    program.on('close', (code) => resolve({ code, log }))
  })
}

test.each([
  ['--API=7', 3, 'API version 7 is not supported.'],
  ['--API=abc', 5, 'Command line argument API must be a positive integer.'],
  ['--IPC=', 5, 'Command line argument IPC must have a value.'],
  ['--installcustomconfig', 0, 'Custom configuration file name is empty.'],
])('%s ends with %d', async (arg, code, message) => {
  const ended = await run([arg])
  expect(ended.code).toBe(code)
  expect(ended.log).toContain(message)
  expect(ended.log).toContain(`Exiting application with status ${code}.`)
})

test.skipIf(!display)(
  'the program opens the editor and ends with 0 when it is closed',
  async () => {
    const { code, log } = await run([], (line, end) => {
      if (line.includes('Editor window 1 ready.')) end()
    })
    expect(log).toContain('All editor windows closed.')
    expect(log).not.toContain(' error ')
    expect(code).toBe(0)
  },
  30_000,
)
