import { execFileSync } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:http'
import { text } from 'node:stream/consumers'
import { expect, onTestFinished, test } from 'vitest'
import { WebSocketServer } from 'ws'
import { display, drawStreet, type run, runWithPages, until } from './program.testing'

/** As under Windows, where others get it at once when the program is killed. */
const stopKeepingPort = ({ child }: ReturnType<typeof run>) =>
  execFileSync('pkill', ['-P', `${child.pid}`, '-x', 'sh'])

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
    // A page that stands still doesn't hear that the program has ended.
    const askUser = `import('/app/dist/pages/application.js').then((page) => {
      const { user } = Object.values(page).find((one) => 'user' in Object(one))
      for (const end = performance.now() + 1500; performance.now() < end; );
      return [() => user.set('key', 'secret'), () => user.get('key')].map((ask) => {
        try {
          return ask()
        } catch {
          return 'no answer'
        }
      })
    })`
    const said = editor.evaluate(askUser)
    await editor.waitForTimeout(300)
    program.child.kill('SIGKILL')
    await program.code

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
    await once(server.listen(Number(new URL(editor.url()).port), '127.0.0.1'), 'listening')
    onTestFinished(() => void server.close())
    expect(await said).toEqual(['no answer', 'no answer'])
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
  await drawStreet(editor)
  await editor.keyboard.press('Control+a')
  await editor.keyboard.press('Control+c')
  await until(() => editor.getByRole('button', { name: 'Paste' }).isEnabled())
  for (let copies = 0; copies < 12; copies++) await editor.keyboard.press('Control+v')
  await until(async () => (await editor.locator('[kvr-agent="street"]').count()) > 12)
  const isLeaving = editor.evaluate(() => {
    for (const end = performance.now() + 1500; performance.now() < end; );
    return shellReceive('would-lose-diagram')
  })
  await editor.waitForTimeout(300)
  program.child.kill('SIGKILL')
  await program.code
  const heard: string[] = []
  const server = createServer(async (request) => heard.push(await text(request)))
  await once(server.listen(Number(new URL(editor.url()).port), '127.0.0.1'), 'listening')
  onTestFinished(() => void server.close())
  await isLeaving
  await until(() => heard.some(Boolean))
  expect(heard.join('')).not.toContain('street')
})
