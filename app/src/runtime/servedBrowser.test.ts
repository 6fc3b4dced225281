import { spawnSync } from 'node:child_process'
import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { type IncomingMessage, request } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { setTimeout as wait } from 'node:timers/promises'
import { expect, onTestFinished, test, vi } from 'vitest'
import { home } from '../../test/settings.testing'
import { Routes } from './routes'
import { ServedBrowser } from './servedBrowser'

const PLACE = { bounds: { x: 0, y: 0, width: 700, height: 500 }, display: {}, frame: [0, 0] }

const FROM_WEB_PAGE = {
  'sec-fetch-site': 'cross-site',
  'sec-fetch-mode': 'navigate',
  'sec-fetch-dest': 'document',
}

/** What a window of the browser gets. */
async function ask(address: string, method = 'GET', body = '', about = {}): Promise<string> {
  const { host, port, pathname: path } = new URL(address)
  const headers = { host, 'sec-fetch-site': 'same-origin', ...about }
  const asking = request({ host: '127.0.0.1', port, path, method, headers }).end(body)
  const [answer] = (await once(asking, 'response')) as [IncomingMessage]
  return text(answer)
}

test.runIf(process.platform === 'linux')(
  'the address that everybody can read leads to a window only once, also when the browser has ended',
  async () => {
    const folder = mkdtempSync(join(home, 'once'))
    const [program, starts] = [join(folder, 'browser'), join(folder, 'starts')]
    // It shows nothing: the test asks in its place.
    writeFileSync(program, `#!/bin/sh\necho "$$ $@" >>"${starts}"\nexec sleep 600`, { mode: 0o700 })
    const options = { program, product: 'Test/1.5', profileName: 'draw-once', documents: home }
    const browser = await ServedBrowser.start(
      { ...options, developerTools: false, onEnd: () => {} },
      new Routes(() => {}),
    )
    onTestFinished(() => browser.stop())
    const findStarts = () => (existsSync(starts) ? readFileSync(starts, 'utf8').trim().split('\n') : [])
    const end = (start: number) => process.kill(Number.parseInt(findStarts()[start - 1]!, 10), 'SIGKILL')
    const open = async (count: number, onStart = async () => {}) => {
      const opening = browser.openWindow({ path: '/page', bounds: PLACE.bounds })
      await vi.waitUntil(() => findStarts().length === count)
      await onStart()
      const address = /--app=(\S+)/.exec(findStarts().at(-1)!)![1]!
      expect(await ask(address, 'GET', '', FROM_WEB_PAGE)).toBe('')
      const entrance = `${address}start.js`
      const [, page] = /location\.replace\('(http.*)page'\)/.exec(await ask(entrance))!
      expect(await ask(entrance)).toBe('close()')
      await ask(`${page}window/start`, 'POST', JSON.stringify(PLACE))
      await opening
    }
    await open(1)
    await open(2)
    end(1)
    await wait(1000)
    expect(findStarts()).toHaveLength(2)
    // The second goes on as the browser: whoever hands it an address may end before the window is there.
    await open(3, async () => {
      end(3)
      await wait(4500)
    })
    // Or with the browser that it was handed to: then the next one gets it.
    await open(4, async () => {
      end(4)
      end(2)
      await vi.waitUntil(() => findStarts().length === 5)
    })
  },
)

test.runIf(process.platform === 'linux').each([
  ['fails', '/bin/false', 'code 1'],
  ['is missing, as during an update', '/nothing', 'ENOENT'],
])(
  'a browser that %s says why, and leaves no process behind however often it is tried',
  async (_, program, reason) => {
    const profileName = 'draw-stopped'
    const browser = await ServedBrowser.start(
      { program, product: 'Test/1.5', profileName, documents: home, developerTools: false, onEnd: () => {} },
      new Routes(() => {}),
    )
    const findProcesses = () => `${spawnSync('pgrep', ['-f', `/${profileName}-`]).stdout}`
    expect(findProcesses()).not.toBe('')
    await expect(browser.openWindow({ path: '/page', bounds: PLACE.bounds })).rejects.toThrow(reason)
    browser.stop()
    await vi.waitUntil(() => findProcesses() === '')
  },
)
