import { execFile } from 'node:child_process'
import { request } from 'node:http'
import { type ListenOptions, Server } from 'node:net'
import { promisify } from 'node:util'
import { expect, test, vi } from 'vitest'
import { PageServer } from './pageServer'

const server = await PageServer.open()
const { host, port } = new URL(server.add('window', { answer: async () => ({ body: 'secret' }) }))

/** What the server answers to whoever knows the address. */
function ask(headers: Record<string, string>): Promise<number | undefined> {
  return new Promise((resolve, reject) => {
    const asking = request({ host: '127.0.0.1', port, agent: false, headers: { host, ...headers } })
    asking.on('response', ({ statusCode }) => resolve(statusCode)).on('error', reject)
    asking.end()
  })
}

const NEW_WINDOW = { 'sec-fetch-mode': 'navigate', 'sec-fetch-dest': 'document' }

test.each<[string, Record<string, string>, number]>([
  ['its own page', { 'sec-fetch-site': 'same-origin' }, 200],
  ['the browser for a new window', { ...NEW_WINDOW, 'sec-fetch-site': 'cross-site' }, 200],
  ['a frame of another page', { 'sec-fetch-mode': 'navigate', 'sec-fetch-dest': 'iframe' }, 403],
  ['the program, for a page that wants to be another one', { 'sec-fetch-mode': 'cors' }, 403],
])('whoever knows the address: %s', async (_, headers, status) => {
  expect(await ask(headers)).toBe(status)
})

test('an address that others can see is opened by nobody but the starting browser', async () => {
  const exposed = new URL(server.add('start', { isExposed: true, answer: async () => ({}) })).host
  const open = (from: string) => ask({ ...NEW_WINDOW, host: exposed, 'sec-fetch-site': from })
  expect([await open('none'), await open('cross-site')]).toEqual([200, 403])
})

test('a machine that has only one kind of addresses is served at that', async () => {
  const { listen } = Server.prototype
  vi.spyOn(Server.prototype, 'listen').mockImplementation(function (this: Server, options: ListenOptions) {
    if (options.host !== '::1') return listen.call(this, options)
    setImmediate(() => this.emit('error', Object.assign(new Error('none'), { code: 'EADDRNOTAVAIL' })))
    return this
  } as typeof listen)
  const { doors } = await PageServer.open()
  vi.restoreAllMocks()
  expect(doors.map((door) => door.listening)).toEqual([true])
})

test.runIf(process.platform === 'linux' && process.getuid?.() === 0)(
  'another account of the machine gets no answer at all',
  async () => {
    const visit = `require('node:net').connect(${port}, '127.0.0.1')
      .on('error', () => {}).on('data', (data) => console.log(String(data)))
      .write('GET / HTTP/1.1\\r\\nHost: outside.localhost:${port}\\r\\n\\r\\n')`
    const seen = async (uid: number) =>
      (await promisify(execFile)(process.execPath, ['-e', visit], { uid, cwd: '/' })).stdout
    expect(await seen(0)).toContain('200 OK')
    expect(await seen(65534)).toBe('')
  },
)
