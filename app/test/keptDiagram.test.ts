import { execFileSync } from 'node:child_process'
import { join } from 'node:path'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { XDisplay } from '../src/runtime/x11'
import {
  display,
  drawStreet,
  example,
  isServed,
  listenFor,
  runWithPages,
  typePoint,
  until,
} from './program.testing'
import { home } from './settings.testing'

/** Ends the page once the program has this text from it, and answers where its user goes on. */
async function crashWith(text: string, work: (editor: Page) => Promise<unknown>) {
  const { program, context, editor, answer } = await runWithPages()
  const isKept = await listenFor(editor, text)
  await work(editor)
  await isKept()
  const session = await context.newCDPSession(editor)
  session.send('Page.crash').catch(() => {})
  await answer('Open Again')
  const isNext = (page: Page) => page !== editor && page.url().includes('editor')
  return { program, answer, next: await until(() => context.pages().find(isNext)) }
}

const findSeenWidth = (page: Page): Promise<number> =>
  page.evaluate(() => Reflect.get(globalThis, 'kavri').diagramManager.getVisibleCanvasRect().Width())

test.skipIf(!display)('whose editor has crashed goes on with his diagram', async () => {
  let seen = 0
  const { program, answer, next } = await crashWith('street', async (editor) => {
    await drawStreet(editor)
    seen = await findSeenWidth(editor)
  })
  await next.locator('[kvr-agent="street"]').waitFor({ state: 'attached' })
  await until(async () => expect((await findSeenWidth(next)) / seen).toBeCloseTo(1, 2))
  // It takes no part in the steps before.
  await next.keyboard.press('Control+z')
  expect(await next.locator('[kvr-agent="street"]').count()).toBe(1)
  await next.close({ runBeforeUnload: true })
  await answer("Don't Save")
  expect(await program.code).toBe(0)
})

test.skipIf(!display || isServed)('measured points that could not be recorded are typed again', async () => {
  const { next } = await crashWith('10 feat', async (editor) => {
    await editor.locator('input[type=file]').first().setInputFiles(example('collision'))
    await typePoint(editor, 'hub cap', '10 feat')
  })
  const texts = () =>
    next
      .locator('.kavriMeasurementGrid input')
      .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value))
  await until(async () => (await texts()).includes('10 feat'))
  expect(await texts()).toContain('hub cap')
})

async function addMeasurement(editor: Page) {
  await editor.getByText('Start a New Diagram').waitFor()
  await editor.getByText('Measurements', { exact: true }).click()
  await editor.getByText('X-Y Measurement').click()
  await editor.locator('#kavri-symbol-image-X_Y_Measurement [role=button]').press('Enter')
}

/** What stands in the fields of a measurement. */
const findMeasured = (editor: Page) =>
  editor
    .locator('.kavriXYMeasurementPropertyUI input')
    .evaluateAll((fields) => fields.map((field) => (field as HTMLInputElement).value))

test.skipIf(!display)('they are typed again in a measurement that was in no file yet, too', async () => {
  const { next } = await crashWith('10 feat', async (editor) => {
    await addMeasurement(editor)
    await typePoint(editor, 'hub cap', '10 feat')
  })
  await until(async () => (await findMeasured(next)).includes('10 feat'))
})

/** What can be taken along from a question about a diagram when the program has ended. */
async function findDownload(question: Page): Promise<string> {
  await until(() => question.evaluate(() => shellReceive('program-gone') === true))
  const address = await question.getByText('Download', { exact: true }).getAttribute('href')
  return question.evaluate(async (blob) => (await fetch(blob!)).text(), address)
}

/** On a busy computer, what a page that ends sends on its connection may end with it. */
const loseLastNews = (editor: Page) =>
  editor.evaluate(() => {
    WebSocket.prototype.send = () => {}
  })

test.skipIf(!display || !isServed)(
  'who closes his window in an office while he draws hands over what is finished',
  async () => {
    const { program, editor, reconnect } = await runWithPages()
    await editor.getByText('Start a New Diagram').waitFor()
    await editor.evaluate(`kavri.diagramManager.host.executeCommand('draw_streetCurved')`)
    for (const x of [200, 350, 500]) await editor.mouse.click(x, 400)
    await editor.mouse.move(550, 300)
    await loseLastNews(editor)
    await editor.close({ runBeforeUnload: true })
    await until(() => program.log.includes('messageBox.page.html starting'))
    const question = (await reconnect()).pages().find((page) => page.url().includes('messageBox'))!
    await question.getByRole('button').first().waitFor()
    expect(await findDownload(question)).toContain('kvr-agent="street"')
  },
)

/** As a window manager does when the user presses the X. */
async function pressX(browser: number): Promise<void> {
  const screen = await XDisplay.open(process.env['DISPLAY']!)
  const [window] = await screen.findWindows(browser, ['window', 'lintrova'])
  const [protocols, deletion] = await Promise.all(
    ['WM_PROTOCOLS', 'WM_DELETE_WINDOW'].map((name) => screen['getAtom'](name)),
  )
  const [sendEvent, message, format] = [25, 33, 32 << 8]
  screen['request'](sendEvent, 0, [window!, 0, message | format, window!, protocols!, deletion!, 0, 0, 0, 0])
}

/** The program has nothing of it until the page ends. */
async function drawLarge(editor: Page): Promise<void> {
  await editor.evaluate(() => {
    const ask = window.fetch
    window.fetch = (path, options) => (path === '/kept' ? new Promise(() => {}) : ask(path, options))
  })
  await drawStreet(editor)
  await editor
    .locator('[kvr-agent="street"]')
    .evaluate((street) => street.setAttribute('data-note', 'x'.repeat(9e6)))
}

test.runIf(display && isServed)(
  'a slow computer has the time to hand over all of a large diagram when its window is closed',
  async () => {
    const { program, context, editor, reconnect } = await runWithPages()
    await drawLarge(editor)
    await editor.evaluate(() => {
      const receive = shellReceive
      globalThis.shellReceive = (name, ...data) => {
        for (
          const end = performance.now() + 3000;
          name === 'would-lose-diagram' && performance.now() < end;
        );
        return receive(name, ...data)
      }
    })
    const browser = context.browser()!
    const session = await browser.newBrowserCDPSession()
    const { processInfo } = await session.send('SystemInfo.getProcessInfo')
    // For a page that is being tested the browser would always wait.
    await browser.close()
    await pressX(processInfo.find(({ type }) => type === 'browser')!.id)
    await until(() => /messageBox.page.html starting|ended unexpectedly/.test(program.log))
    expect(program.log).not.toContain('ended unexpectedly')
    const question = (await reconnect()).pages().find((page) => page.url().includes('messageBox'))!
    await question.getByRole('button').first().waitFor()
    expect(await question.locator('body').innerText()).not.toContain('missing')
  },
)

test.runIf(display && isServed)(
  'where an office forbids cookies, a large diagram is handed over while the browser asks',
  async () => {
    const { editor } = await runWithPages()
    await drawLarge(editor)
    const arriving = editor.waitForResponse((response) => response.url().endsWith('/kept'))
    const [mustAsk, took] = await editor.evaluate(() => {
      Object.defineProperty(document, 'cookie', { get: () => '', set() {} })
      const begin = performance.now()
      return [shellReceive('would-lose-diagram'), performance.now() - begin]
    })
    expect([mustAsk, (await arriving).status()]).toEqual([true, 200])
    // So long it waits for cookies.
    expect(took).toBeLessThan(30_000)
  },
)

test.runIf(display && isServed)(
  'who closes the window while a photograph is still being read hears that it is missing',
  async () => {
    const { program, editor, reconnect, openFile } = await runWithPages()
    await editor.getByText('Start a New Diagram').waitFor()
    // Like a share that is slow to answer.
    const photograph = join(home, 'slow.jpg')
    execFileSync('mkfifo', [photograph])
    await openFile(photograph, 'imageImport')
    await until(() =>
      editor.evaluate(() => Reflect.get(globalThis, 'kavri').diagramManager.fileRecord.arriving),
    )
    await editor.close({ runBeforeUnload: true })
    await until(() => program.log.includes('messageBox.page.html starting'))
    const question = (await reconnect()).pages().find((page) => page.url().includes('messageBox'))!
    await question.getByText('Your last changes are missing').waitFor()
  },
)

test.runIf(display && isServed)(
  'a point of which only half is typed is kept when its user leaves',
  async () => {
    const { program, editor, reconnect } = await runWithPages()
    await addMeasurement(editor)
    await editor.locator('[kvr-agent=xyMeasurement]').waitFor({ state: 'attached' })
    await editor.evaluate(() =>
      Reflect.get(globalThis, 'kavri').diagramManager.host.executeCommand('editProperties'),
    )
    await editor.getByRole('gridcell').nth(1).click()
    // What the program gets while its user rests is not all.
    await editor.waitForTimeout(2000)
    await editor.keyboard.type('hub cap')
    await editor.keyboard.press('Tab')
    await editor.keyboard.type('7')
    const isMarked = await editor.evaluate(() => {
      dispatchEvent(new Event('beforeunload', { cancelable: true }))
      return document.querySelector('.kavriMarkerGridInvalidCellValue') !== null
    })
    expect(isMarked).toBe(true)
    await editor.close({ runBeforeUnload: true })
    await until(() => program.log.split('Editor window 1 ready.').length === 3)
    const next = (await reconnect()).pages().find((page) => page.url().includes('editor'))!
    await until(async () => (await findMeasured(next)).join().includes('hub cap,7'))
  },
)

test.runIf(display && isServed)(
  'a row of measured points that is marked, but holds nothing, brings back no window',
  async () => {
    const { program, editor, openFile } = await runWithPages()
    await openFile(example('collision'))
    await typePoint(editor, '', '5')
    await editor.keyboard.press('Backspace')
    await editor.locator('.kavriMarkerGridInvalidCellValue').first().waitFor()
    await loseLastNews(editor)
    await editor.close({ runBeforeUnload: true })
    expect(await program.code).toBe(0)
  },
)

test.runIf(display && isServed)(
  'whose program ends, too, while it asks about his diagram, can still take that along',
  async () => {
    const { context, editor, findPage } = await runWithPages()
    const isKept = await listenFor(editor, 'street')
    await drawStreet(editor)
    await isKept()
    const session = await context.newCDPSession(editor)
    session.send('Page.crash').catch(() => {})
    const box = await findPage('messageBox')
    await box.getByRole('button').first().waitFor()
    expect(await findDownload(box)).toContain('kvr-agent="street"')
  },
)

test.skipIf(!display)('whose whole browser has ended is offered his diagram in a new one', async () => {
  const { program, context, editor } = await runWithPages()
  const isKept = await listenFor(editor, 'street')
  await drawStreet(editor)
  await isKept()
  const session = await context.browser()!.newBrowserCDPSession()
  session.send('Browser.crash').catch(() => {})
  await until(() => program.log.includes('messageBox.page.html starting'))
})

test.skipIf(!display).each([
  ['is asked about a street that is in no file', true],
  ['is not asked about an empty drawing', false],
])('who ends the program together with its browser %s', async (_, isDrawn) => {
  const { program, context, editor } = await runWithPages()
  if (isDrawn) {
    const isKept = await listenFor(editor, 'street')
    await drawStreet(editor)
    await isKept()
  }
  const session = await context.browser()!.newBrowserCDPSession()
  const { processInfo } = await session.send('SystemInfo.getProcessInfo')
  program.child.kill('SIGTERM')
  process.kill(processInfo.find(({ type }) => type === 'browser')!.id, 'SIGTERM')
  if (isDrawn) await until(() => program.log.includes('messageBox.page.html starting'))
  else expect(await program.code).toBe(0)
})

async function openTemplates(editor: Page) {
  const message = JSON.stringify(['show-template-management', {}, {}, {}])
  await editor.evaluate((body) => fetch('/message', { method: 'POST', body }).then(() => {}), message)
}

test.skipIf(!display || isServed)(
  'a program that is asked to end asks about an open template, and then closes the editor under it',
  async () => {
    const { program, editor, findPage, answer } = await runWithPages()
    await openTemplates(editor)
    await (await findPage('templateManagement')).getByText('Create New Template').click()
    program.child.kill('SIGTERM')
    await answer('Yes')
    expect(await program.code).toBe(0)
  },
)

test.skipIf(!display || isServed)(
  'a program that is asked to end while a window opens waits for that, and closes it first',
  async () => {
    const { program, editor } = await runWithPages()
    await openTemplates(editor)
    program.child.kill('SIGTERM')
    // A page that has only just opened on a slow computer can't tell yet that it holds nothing.
    const isAsked = () => program.log.includes('messageBox.page.html starting')
    await until(() => program.child.exitCode === 0 || isAsked())
  },
)
