import { execFileSync, spawn } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { appName, appVersion } from '../src/utility/constants'
import { getUserDataPath } from '../src/utility/paths'
import {
  apart,
  box,
  diagramOf,
  display,
  drawStreet,
  example,
  hasScreen,
  isServed,
  returnTo,
  run,
  runWithPages,
  typePoint,
  until,
} from './program.testing'
import { home } from './settings.testing'

test.skipIf(isServed).each([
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

const load = (script: string) => `--import=data:text/javascript,${encodeURIComponent(script)}`

/** For a program in whose place others have each port of one address. */
const withoutPorts = `
  import { Server } from 'node:net'
  const { listen } = Server.prototype
  Server.prototype.listen = function (options, ...rest) {
    if (options.host !== '::1') return listen.call(this, options, ...rest)
    setImmediate(() => this.emit('error', Object.assign(new Error('taken'), { code: 'EADDRINUSE' })))
  }`

test.runIf(process.platform === 'linux').each([
  ['a browser that shows windows', { KAVRI_BROWSER: '/bin/false' }, 'Install Google Chrome'],
  ['a free port', { KAVRI_SERVED: '1', NODE_OPTIONS: load(withoutPorts) }, 'holds all ports'],
])('without %s, the user reads outside of any window what to do', async (_, settings, advice) => {
  const folder = mkdtempSync(join(home, 'message'))
  const output = join(folder, 'output')
  writeFileSync(join(folder, 'zenity'), `#!/bin/sh\necho "$@" >"${output}"`, { mode: 0o700 })
  const program = run([], { ...settings, PATH: `${folder}:${process.env['PATH']}` })
  expect(await program.code).toBe(200)
  await until(() => existsSync(output) && readFileSync(output, 'utf8').includes(advice))
})

test.skipIf(!hasScreen)('the program opens the editor and ends with 0 when it is closed', async () => {
  const program = run([])
  await until(() => program.log.includes('Editor window 1 ready.'))
  program.child.kill('SIGTERM')
  expect(await program.code).toBe(0)
  expect(program.log).toContain('All editor windows closed.')
  expect(program.log).not.toContain(' error ')
})

test.skipIf(!display).each([
  ['with the option', { maximizeOnStartup: true }],
  ['maximized the last time', { editor: { 1: { maximized: true } } }],
])('%s, the editor starts maximized', async (_, settings) => {
  mkdirSync(getUserDataPath(), { recursive: true })
  const file = join(getUserDataPath(), 'window-config.json')
  writeFileSync(file, JSON.stringify({ version: appVersion, ...settings }))
  onTestFinished(() => rmSync(file))
  const { editor, context } = await runWithPages()
  const browser = await context.newCDPSession(editor)
  // No window manager runs here: the browser reads the state where one would.
  const readState = async () => (await browser.send('Browser.getWindowForTarget')).bounds.windowState
  await expect.poll(readState).toBe('maximized')
})

test.skipIf(!hasScreen)(
  'a street that is in no file keeps the program from ending without a question, also while it is being saved',
  async () => {
    const { program, editor, answer, findPage } = await runWithPages()
    await drawStreet(editor)
    await editor.getByRole('button', { name: 'Save', exact: true }).click()
    await (await findPage('folderChooser')).getByRole('button', { name: 'Cancel' }).waitFor()
    program.child.kill('SIGTERM')
    await answer("Don't Save")
    expect(await program.code).toBe(0)
  },
)

test.skipIf(!display)('unsaved work and existing files are replaced only after a question', async () => {
  const { program, editor, context, answer, findPage, openFile } = await runWithPages()
  const files = mkdtempSync(join(home, 'cases'))
  const isDrawn = () => editor.locator('[kvr-agent="street"]').isVisible()
  const save = async (name?: string) => {
    const chooser = await findPage('folderChooser')
    const field = chooser.getByLabel('File name')
    const offered = await until(() => field.inputValue())
    if (name) await field.fill(name)
    await returnTo(chooser)
    await field.press('Enter').catch(() => {})
    return { offered, isSaved: () => until(() => chooser.isClosed()) }
  }
  const street = join(files, 'Case 12.svg')
  writeFileSync(join(files, 'other.svg'), diagramOf(box(100)))
  await drawStreet(editor)

  await openFile(join(files, 'other.svg'))
  await answer('Cancel')
  expect(await isDrawn()).toBe(true)
  await openFile(join(files, 'other.svg'))
  await answer('Save')
  expect((await save(join(files, 'Case 12'))).offered).toBe('diagram.svg')
  await until(async () => !(await isDrawn()))
  const stored = readFileSync(street, 'utf8')
  expect(stored).toContain('kvr-agent="street"')

  await editor.getByRole('button', { name: 'Save', exact: true }).dblclick()
  expect((await save('Case 12')).offered).toBe('other.svg')
  await answer('Cancel')
  const { offered, isSaved } = await save()
  expect([offered, readFileSync(street, 'utf8')]).toEqual(['Case 12', stored])
  await answer('Replace')
  await isSaved()
  expect(readFileSync(street, 'utf8')).not.toBe(stored)
  expect(context.pages()).toEqual([editor])
  program.child.kill('SIGTERM')
  expect(await program.code).toBe(0)
})

test.skipIf(!display || isServed)('two fingers enlarge the drawing, and never the window', async () => {
  const { editor, context } = await runWithPages()
  const browser = await context.newCDPSession(editor)
  await browser.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  const pinch = async (selector: string) => {
    const { x, y, width, height } = (await editor.locator(selector).boundingBox())!
    const fingers = (apart: number) =>
      [-apart, apart].map((dx, id) => ({ id, x: x + width / 2 + dx, y: y + height / 2 }))
    await browser.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: fingers(60) })
    for (const apart of [100, 150, 200])
      await browser.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints: fingers(apart) })
    await browser.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  const scales = () =>
    editor.evaluate(() => [
      visualViewport!.scale,
      Reflect.get(globalThis, 'kavri').diagramManager.viewportCTM.a as number,
    ])
  const [, before] = await scales()
  await pinch('#kvr-tbar-zoomIn')
  expect(await scales()).toEqual([1, before])
  await pinch('#kvr-svgroot')
  const [window, drawing] = await scales()
  expect([window, drawing! > 2 * before!]).toEqual([1, true])
})

test.skipIf(!hasScreen)('a street that is being drawn is unsaved, and goes on after "Cancel"', async () => {
  const { program, editor, answer } = await runWithPages()
  await drawStreet(editor, async () => {
    program.child.kill('SIGTERM')
    await answer('Cancel')
  })
})

// In offices the window may close at once, and the program opens another one with the rows.
test.skipIf(!display || isServed)(
  'measured points that cannot be recorded are asked about before the window closes',
  async () => {
    const { program, editor, answer, openFile, closeWindow } = await runWithPages()
    await openFile(example('collision'))
    const { question, drop } = await typePoint(editor, 'hub cap', '10 feat')
    await closeWindow()
    await question.getByText('13 hub cap').waitFor()
    await editor.keyboard.press('Escape')
    await question.waitFor({ state: 'hidden' })
    for (const key of ['1', 'Tab', '5', 'Tab', 'Tab', '?']) await editor.keyboard.press(key)
    await closeWindow()
    await question.getByText('14 ?').waitFor()
    await drop()
    // The first point has been recorded.
    await answer("Don't Save")
    expect(await program.code).toBe(0)
  },
)

test.skipIf(!display || isServed).each(['collision', 'crime-scene'])(
  'the example %s, opened and left as it is, closes without a question',
  async (name) => {
    const { program, editor, context, openFile } = await runWithPages()
    await openFile(example(name))
    await until(() => editor.evaluate('!kavri.diagramManager.isDiagramEmpty()'))
    const asked = new Promise((resolve) => context.on('page', () => resolve('asked')))
    program.child.kill('SIGTERM')
    expect(await Promise.race([program.code, asked])).toBe(0)
  },
)

test.skipIf(!display || isServed)(
  'a template that never answers, as on a share that has gone, holds nothing up',
  async () => {
    const settings = mkdtempSync(join(home, 'shared'))
    const location = join(settings, 'templates')
    mkdirSync(location)
    execFileSync('mkfifo', [join(location, 'hangs.json')])
    mkdirSync(join(settings, appName))
    writeFileSync(
      join(settings, appName, 'config.json'),
      JSON.stringify({ version: appVersion, templates: { custom: true, location } }),
    )
    const program = run([], { XDG_CONFIG_HOME: settings })
    await until(() => program.log.includes('Editor window 1 ready.'))
    expect(program.log).toContain(`Using templates in ${location}`)
    program.child.kill('SIGTERM')
    expect(await program.code).toBe(0)
  },
)

test.skipIf(!hasScreen || isServed)('a console that has gone is ignored', async () => {
  const settings = mkdtempSync(join(home, 'quiet'))
  const program = run([], { XDG_CONFIG_HOME: settings, APPDATA: settings })
  program.child.stdout.destroy()
  const file = join(settings, appName, 'logs/VovuvoVadeva.log')
  await until(() => existsSync(file) && readFileSync(file, 'utf8').includes('Editor window 1 ready.'))
  program.child.kill('SIGTERM')
  expect(await program.code).toBe(0)
  expect(readFileSync(file, 'utf8')).not.toContain(' error ')
})

// Nobody may make a folder there.
test.skipIf(!display || isServed || process.platform !== 'linux')(
  'settings that can not be written hold nothing up',
  async () => {
    const program = run([], { XDG_CONFIG_HOME: '/sys', XDG_DATA_HOME: '/sys' })
    await until(() => program.log.includes('Editor window 1 ready.'))
    program.child.kill('SIGTERM')
    expect(await program.code).toBe(0)
  },
)

test.skipIf(!display || isServed).each([
  ['gets Ctrl+C', 'SIGINT'],
  ['is closed', 'SIGKILL'],
] as const)(
  'started as on Windows, the program can still ask and end when its console %s',
  async (_, signal) => {
    const settings = mkdtempSync(join(home, 'console'))
    const env = { ...process.env, XDG_CONFIG_HOME: settings }
    const starter = spawn(process.execPath, [apart], { env, stdio: ['ignore', 'pipe', 'pipe'] })
    const ended = once(starter, 'close')
    const file = join(settings, appName, 'logs/VovuvoVadeva.log')
    const readLog = () => (existsSync(file) ? readFileSync(file, 'utf8') : '')
    await until(() => readLog().includes('Editor window 1 ready.'))
    starter.kill(signal)
    const [code] = await ended
    if (signal === 'SIGINT') expect(code).toBe(0)
    else process.kill(Number(/\d+/.exec(readLog())), 'SIGTERM')
    await until(() => readLog().includes('Exiting application with status 0.'))
    expect(readLog()).toContain('All editor windows closed.')
  },
)

test.skipIf(!display || isServed)(
  'started as on Windows, the program ends with Ctrl+C before its browser answers',
  async () => {
    const browser = join(home, 'silent')
    writeFileSync(browser, '#!/bin/sh\nexec cat <&3', { mode: 0o700 })
    const env = { ...process.env, KAVRI_BROWSER: browser }
    const starter = spawn(process.execPath, [apart], { env, stdio: ['ignore', 'pipe', 'ignore'] })
    await once(starter.stdout, 'data')
    starter.kill('SIGINT')
    expect(await once(starter, 'close')).toEqual([130, null])
  },
)
