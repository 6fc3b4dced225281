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

/** What a window of the browser gets. */
async function ask(address: string, method = 'GET', body = ''): Promise<string> {
  const { host, port, pathname: path } = new URL(address)
  const headers = { host, 'sec-fetch-site': 'same-origin' }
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
    writeFileSync(program, `#!/bin/sh\necho "$$ $@" >>"${starts}"\nexec sleep 60`, { mode: 0o700 })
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
      const entrance = `${/--app=(\S+)/.exec(findStarts().at(-1)!)![1]}start.js`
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
  },
)

test.runIf(process.platform === 'linux')(
  'a browser that is tried again and again leaves no process behind each time',
  async () => {
    const profileName = 'draw-stopped'
    const options = { program: '/bin/false', product: 'Test/1.5', profileName, documents: home }
    const browser = await ServedBrowser.start(
      { ...options, developerTools: false, onEnd: () => {} },
      new Routes(() => {}),
    )
    const findProcesses = () => `${spawnSync('pgrep', ['-f', `/${profileName}-`]).stdout}`
    expect(findProcesses()).not.toBe('')
    browser.stop()
    await vi.waitUntil(() => findProcesses() === '')
  },
)
