import { once } from 'node:events'
import { existsSync, mkdtempSync, readFileSync, writeFileSync } from 'node:fs'
import { get, type IncomingMessage } from 'node:http'
import { join } from 'node:path'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test, vi } from 'vitest'
import { home } from '../../test/settings.testing'
import { Routes } from './routes'
import { ServedBrowser } from './servedBrowser'

test.runIf(process.platform === 'linux')(
  'the address that everybody can read leads to a new window only once',
  async () => {
    const folder = mkdtempSync(join(home, 'once'))
    const [program, words] = [join(folder, 'browser'), join(folder, 'words')]
    writeFileSync(program, `#!/bin/sh\necho "$@" >"${words}"\nexec sleep 60`, { mode: 0o700 })
    const options = { program, product: 'Test/1.5', profileName: 'draw-once', documents: home }
    const browser = await ServedBrowser.start(
      { ...options, developerTools: false, onEnd: () => {} },
      new Routes(() => {}),
    )
    onTestFinished(() => browser.stop())
    browser.openWindow({ path: '/page', bounds: { width: 700, height: 500 } }).catch(() => {})
    const readAddress = () => existsSync(words) && /--app=(\S+)/.exec(readFileSync(words, 'utf8'))?.[1]
    const { host, port } = new URL(await vi.waitUntil(readAddress))
    const knock = async () => {
      const headers = { host, 'sec-fetch-site': 'same-origin' }
      const request = get({ host: '127.0.0.1', port, path: '/start.js', headers })
      const [answer] = (await once(request, 'response')) as [IncomingMessage]
      return text(answer)
    }
    expect(await knock()).toMatch(/location\.replace\('http.*\/page'\)/)
    expect(await knock()).toBe('close()')
  },
)
