import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { afterAll, beforeAll, describe, expect, test, vi } from 'vitest'
import { findBrowser } from '../../../tools/browser.mjs'
import { buildDesktop, desktopIsCurrent } from '../../../tools/buildDesktop.mjs'
import { openDisplay } from '../../test/display'
import { home } from '../../test/settings'
import { Browser } from './browser'
import type { BrowserWindow } from './browserWindow'
import type { WindowOptions } from './shellWindow'

const program = findBrowser()
const display = program === undefined ? undefined : await openDisplay()
const bounds = { x: 120, y: 80, width: 700, height: 500 }
const start = { locale: 'en-US', texts: {} }
const dist = fileURLToPath(new URL('../../dist/', import.meta.url))

async function startBrowser(firstWindow: WindowOptions): Promise<[Browser, BrowserWindow]> {
  const options = { program: program!, product: 'Test/1.5', profileName: 'draw-browser', documents: home }
  const browser = await Browser.start({ ...options, developerTools: false, firstWindow, onEnd: () => {} })
  browser.routes.add('page', () => ({
    type: 'text/html',
    body: '<!doctype html><title>Page</title><script type="module" src="/script/notice.js"></script>',
  }))
  browser.routes.add('script', ({ url }) => ({
    type: 'text/javascript',
    body: readFileSync(`${dist}pages/${url.pathname.split('/')[2]}`),
  }))
  const window = (await browser.openWindow(firstWindow)) as BrowserWindow
  await loaded(window)
  return [browser, window]
}

/** The page's own script has run. */
const loaded = (window: BrowserWindow) =>
  vi.waitFor(async () => {
    const state = await window.evaluate('typeof shellReceive + document.readyState')
    if (state !== 'functioncomplete') throw new Error(`The page is at ${state}.`)
  }, 10_000)

describe.skipIf(!display)('a real browser', { timeout: 30_000 }, () => {
  let browser: Browser
  let window: BrowserWindow

  beforeAll(async () => {
    if (!desktopIsCurrent()) await buildDesktop()
    ;[browser, window] = await startBrowser({ path: '/page', bounds, asksBeforeClosing: true, start })
  }, 60_000)

  afterAll(() => {
    browser?.stop()
    display?.kill()
  })

  test('opens windows in their place', async () => {
    const second = { x: 300, y: 200, width: 400, height: 300 }
    const other = (await browser.openWindow({ path: '/page?2', bounds: second, start })) as BrowserWindow
    await loaded(other)
    expect(await window.getBounds()).toEqual(bounds)
    expect(await other.getBounds()).toEqual(second)
    expect(await other.evaluate('navigator.userAgent')).toMatch(/ Test\/1\.5$/)
    await other.destroy()
    expect(await browser.getDisplays()).toEqual([{ x: 0, y: 0, width: 1280, height: 1024 }])
  })

  test('a page reaches the template service under its own address', async () => {
    browser.routes.add('service', ({ url }) => ({ body: url.pathname + url.search }))
    const answer = await window.evaluate(
      "fetch('service:/templates/a%2Fb?x=1').then((reply) => reply.text())",
    )
    expect(answer).toBe('/service/templates/a%2Fb?x=1')
  })

  test('a page that asks before closing stays until it is destroyed', async () => {
    const closing = new Promise<void>((resolve) => window.on('closing', resolve))
    await window.session.send('Page.close')
    await closing
    expect(await window.evaluate('document.title')).toBe('Page')
  })

  test('a hidden window goes on drawing', async () => {
    await window.hide()
    expect(window.isVisible()).toBe(false)
    const frames = `new Promise((done) => {
      let count = 0
      const next = () => (++count === 20 ? done(count) : requestAnimationFrame(next))
      next()
    })`
    expect(await window.evaluate(frames)).toBe(20)
    await window.show()
    expect(window.isVisible()).toBe(true)
  })

  test.each([
    ['another address', "location.href = 'https://example.com/'"],
    ['a reload', 'location.reload()'],
    ['a new window', "open('https://example.com/')"],
    ['a script in the page', 'document.body.innerHTML = \'<img src=x onerror="document.title = 1">\''],
  ])('the page is not replaced by %s', async (_, script) => {
    await window.evaluate(`${script}, 0`)
    await new Promise((resolve) => setTimeout(resolve, 300))
    expect(await window.evaluate('document.title + location.pathname')).toBe('Page/page')
  })

  test('shapes and pictures reach another running program as they were', async () => {
    const [other] = await startBrowser({ path: '/page', bounds, start })
    const shapes = '<svg clipboard-diagram-version="13"><g><metadata sName="A" nVersion="1"/></g></svg>'
    await browser.clipboard.writeHtml(shapes)
    expect(await other.clipboard.readHtml()).toBe(shapes)

    const picture = "Object.assign(document.createElement('canvas'), { width: 40, height: 20 }).toDataURL()"
    await other.clipboard.writeImage((await window.evaluate(picture)) as string)
    const half = await browser.clipboard.readImage(({ width, height }) => ({
      width: width / 2,
      height: height / 2,
    }))
    expect(half).toMatchObject({ width: 20, height: 10, dataUrl: expect.stringMatching(/^data:image\/png/) })
    other.stop()
  })
})
