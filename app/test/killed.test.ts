import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { createServer, type Server } from 'node:http'
import { text } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocketServer } from 'ws'
import { box, diagramOf, display, type run, runWithPages, until } from './program.testing'

/** As under Windows, where others get it at once when the program is killed. */
const stopKeepingPort = ({ child }: ReturnType<typeof run>) =>
  execFileSync('pkill', ['-P', `${child.pid}`, '-x', 'sh'])

/**
 * Runs a script in a page. From its `debugger` on the page stands still, and hears of nothing, until the server has the
 * killed program's port.
 */
async function runAsPortChangesHands(
  { child, code }: ReturnType<typeof run>,
  page: Page,
  server: Server,
  script: string,
) {
  const session = await page.context().newCDPSession(page)
  const standsStill = new Promise((resolve) => session.once('Debugger.paused', resolve))
  await session.send('Debugger.enable')
  const result = page.evaluate(script)
  await standsStill
  child.kill('SIGKILL')
  await code
  await once(server.listen(Number(new URL(page.url()).port), '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  await session.detach()
  return result
}

test.skipIf(!display)(
  'nobody gets the port of a killed program as long as its windows are there',
  async () => {
    process.env['KAVRI_SERVED'] = '1'
    const { program, editor, context } = await runWithPages()
    await editor.getByText('Start a New Diagram').waitFor()
    const port = Number(new URL(editor.url()).port)
    const isFree = async () => {
      const server = createServer().listen(port, '127.0.0.1')
      const isListening = await once(server, 'listening').then(Boolean, () => false)
      server.close()
      return isListening
    }
    program.child.kill('SIGKILL')
    await program.code
    expect(await isFree()).toBe(false)
    const ask = () => {
      const request = new XMLHttpRequest()
      request.open('POST', '/window/proof', false)
      request.send()
    }
    await expect(editor.evaluate(ask), 'no page waits for ever').rejects.toThrow('NetworkError')
    const browser = await context.browser()!.newBrowserCDPSession()
    await browser.send('Browser.close').catch(() => {})
    await until(isFree)
  },
)

test.skipIf(!display)(
  'whoever has the port of a killed program gets nothing, and is not believed',
  async () => {
    process.env['KAVRI_SERVED'] = '1'
    const { program, editor } = await runWithPages()
    stopKeepingPort(program)
    await editor.getByText('Start a New Diagram').waitFor()
    const askUser = `import('/app/dist/pages/application.js').then((page) => {
      const { user } = Object.values(page).find((one) => 'user' in Object(one))
      debugger
      return [() => user.set('key', 'secret'), () => user.get('key')].map((ask) => {
        try {
          return ask()
        } catch {
          return 'no answer'
        }
      })
    })`
    const errors: unknown[] = []
    editor.on('pageerror', (error) => errors.push(error))
    const heard: string[] = []
    let isSilent = false
    const server = createServer(async (request, response) => {
      heard.push(await text(request))
      if (!isSilent) response.end('"believed"')
    })
    const connections = new WebSocketServer({ server })
    connections.on('connection', (connection) => {
      connection.on('message', (message) => heard.push(`${message}`))
      connection.send('no order')
      connection.send(JSON.stringify({ id: 1e6, name: 'window-close', data: [], oldest: 0 }))
    })
    expect(await runAsPortChangesHands(program, editor, server, askUser)).toEqual(['no answer', 'no answer'])
    await until(() => connections.clients.size > 0)
    // Nor does a page stand still that waits for him.
    isSilent = true
    expect(await editor.evaluate(askUser)).toEqual(['no answer', 'no answer'])
    await editor.locator('#kvr-tbar-zoomOut').click()
    expect(heard.join('')).toBe('')
    expect(errors).toEqual([])
  },
)

test.skipIf(!display)('nor does he read what a page sends last that closes just then', async () => {
  process.env['KAVRI_SERVED'] = '1'
  const { program, editor } = await runWithPages()
  stopKeepingPort(program)
  await editor.getByText('Start a New Diagram').waitFor()
  const heard: string[] = []
  const server = createServer(async (request) => heard.push(await text(request)))
  // What was handed over while its user rested isn't sent again.
  const drawn = diagramOf(Array.from({ length: 2000 }, (_, width) => box(width)).join(''))
  const draw = `kavri.transactor.templateSelect(${JSON.stringify(drawn)})`
  const leave = "shellReceive('would-lose-diagram')"
  await runAsPortChangesHands(program, editor, server, `debugger; ${draw}; ${leave}`)
  await until(() => heard.some(Boolean))
  expect(heard.join('')).not.toContain('rect')
})
