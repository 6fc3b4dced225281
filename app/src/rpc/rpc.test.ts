import { once } from 'node:events'
import { chownSync } from 'node:fs'
import { createServer, type Socket } from 'node:net'
import { join } from 'node:path'
import { PassThrough } from 'node:stream'
import { beforeAll, expect, test, vi } from 'vitest'
import { home } from '../../test/settings.testing'
import { Refusal } from './errors'
import { IpcPipeTransport } from './ipcPipeTransport'
import { MessageBuilder } from './messageBuilder'
import { RpcRouter } from './rpcRouter'

beforeAll(() => void vi.spyOn(console, 'log').mockImplementation(() => {}))

const framed = (body: string, name = 'Pipe') => `${name}${`0000000000000000${body.length}`.slice(-16)}${body}`

/** The messages in the blocks, and "!" for each fault. */
function read(blocks: Iterable<Buffer | string>): string[] {
  const heard: string[] = []
  const builder = new MessageBuilder(
    'Pipe',
    (text) => heard.push(text),
    () => heard.push('!'),
  )
  for (const block of blocks) builder.onData(Buffer.from(block))
  return heard
}

test.each([
  ['two frames in one block', [framed('a') + framed('bc')], ['a', 'bc']],
  ['noise before a frame', [`0123456789${framed('a')}`], ['!', 'a']],
  ['noise that ends in a cut signature', [`${'x'.repeat(30)}Pip`, framed('a').slice(3)], ['!', 'a']],
  ['a length that is no number', [`Pipex000000000000001a${framed('lost')}`, framed('b')], ['!', 'b']],
  ['a negative length', ['Pipe-000000000000001a', framed('b')], ['!', 'b']],
  ['an empty frame', [framed('') + framed('a')], ['a']],
  ['a length in code units', ['Pipe0000000000000003🚗é'], ['🚗é']],
  ['a body beyond any text, which is passed over', ['Pipe0000000600000000', framed('inside')], ['!']],
])('%s', (_, blocks, heard) => {
  expect(read(blocks)).toEqual(heard)
})

test.each([1, 2, 3, 4, 5])('frames cut at random bytes all arrive: seed %i', (seed) => {
  const upTo = (limit: number) => (seed = (seed * 48271) % 2147483647) % limit
  const pieces = ['a', 'é', '案', '🚗', 'Pipe', '0']
  const bodies = Array.from({ length: 200 }, () =>
    Array.from({ length: 1 + upTo(40) }, () => pieces[upTo(6)]).join(''),
  )
  const bytes = Buffer.from(bodies.map((body) => framed(body)).join(''))
  const blocks: Buffer[] = []
  for (let at = 0; at < bytes.length; ) blocks.push(bytes.subarray(at, (at += 1 + upTo(50))))
  expect(read(blocks)).toEqual(bodies)
})

const fail = (failure: unknown) => () => Promise.reject(failure)
const methods = {
  Ping: () => true,
  Nothing: () => undefined,
  Numbered: fail(Object.assign(new Error('No.'), { code: 'ENOENT', kavriErrNbr: 1060 })),
  Text: fail('x'),
  Refused: fail(new Refusal()),
}

async function repliesTo(body: string): Promise<string[]> {
  const replies: string[] = []
  await new RpcRouter(methods, (text) => replies.push(text)).onReceiveRequest(body)
  return replies
}

const request = (method: string, more = {}) => JSON.stringify({ method, parms: [], id: 7, ...more })
const invalid = { code: -32600, message: 'Invalid Request' }
const unknown = (name: string) => ({
  code: -32601,
  message: 'Method Not Implemented',
  more: { message: `Method ${name} is not implemented in the target.`, logOnly: false },
})
const details = {
  code: 'ENOENT',
  message: 'No.',
  stack: expect.any(String),
  logOnly: false,
  kavriErrNbr: 1060,
}

test.each([
  ['{', [{ id: null, error: { code: -32700, message: 'Parse error' } }]],
  ['[]', [{ error: invalid }]],
  ['null', [{ error: invalid }]],
  ['{"id":3}', [{ id: 3, error: invalid }]],
  [request('constructor'), [{ id: 7, error: unknown('constructor') }]],
  [
    request('Ping', { acknowledge: 1 }),
    [
      { id: 7, result: 'ack' },
      { id: 7, result: true },
    ],
  ],
  [request('Nothing'), [{ id: 7 }]],
  [request('Numbered'), [{ id: 7, error: { code: -32001, message: 'Exception', more: details } }]],
  [request('Text'), [{ id: 7, error: { ...invalid, more: { message: 'x' } } }]],
  [request('Refused'), [{ id: 7, error: invalid }]],
])('the replies to %s', async (body, expected) => {
  const common = { jsonrpc: '2.0', time: expect.stringMatching(/^\d\d:\d\d:\d\d:\d{3}$/) }
  const replies = await repliesTo(body)
  expect(replies.map((text) => JSON.parse(text))).toEqual(expected.map((reply) => ({ ...common, ...reply })))
  for (const text of replies) expect(text).toMatch(/\} {20}$/)
})

function connect(platform: NodeJS.Platform) {
  const opened: object[] = []
  const [requests, responses] = [new PassThrough(), new PassThrough()]
  const written = vi.spyOn(responses, 'write').mockReturnValue(true)
  const onClose = vi.fn()
  const router = new RpcRouter(methods, (text) => transport.send(text))
  const transport: IpcPipeTransport = new IpcPipeTransport(
    'M',
    {
      onMessage: (text) => router.onReceiveRequest(text),
      onMessageBoundaryError: () => router.onMessageBoundaryError(),
      onClose,
    },
    {
      platform,
      connect: (options) => (opened.push(options) === 1 ? requests : responses) as object as Socket,
    },
  )
  const replies = async () => {
    await new Promise(setImmediate)
    return written.mock.calls.map(([text]) => String(text))
  }
  return { opened, requests, responses, replies, onClose }
}

const PING = 'M0000000000000035{"method":"Ping","parms":[],"id":1}'

test('a request waits for the response pipe, and gets one reply however it is cut', async () => {
  const { requests, responses, replies } = connect('linux')
  for (const character of PING) requests.write(character)
  expect(await replies()).toEqual([])
  responses.emit('connect')
  expect(await replies()).toEqual([expect.stringMatching(/^M0000000000000080.{80}$/)])
  requests.write('noise, noise, noise')
  expect((await replies())[1]).toMatch(/"id":0,.*"code":-32000/)
})

test.each([
  ['win32', 1],
  ['linux', 0],
] as const)(
  'on %s, after the response pipe has ended its reading side, %i reply goes out',
  async (platform, count) => {
    const { requests, responses, replies, onClose } = connect(platform)
    responses.emit('connect')
    responses.emit('end')
    requests.write(PING)
    expect(await replies()).toHaveLength(count)
    expect(onClose).not.toHaveBeenCalled()
    requests.emit('end')
    requests.emit('error', new Error('gone'))
    expect(onClose).toHaveBeenCalledOnce()
  },
)

test('on Windows the pipes lie among the named pipes, and the response pipe may be half open', () => {
  expect(connect('win32').opened).toEqual([
    { path: '\\\\.\\pipe\\M-Request', allowHalfOpen: false },
    { path: '\\\\.\\pipe\\M-Response', allowHalfOpen: true },
  ])
})

// Only an administrator can give a pipe to another user.
test.skipIf(process.getuid?.() !== 0)('pipes that another user has made are not obeyed', async () => {
  const name = join(home, 'foreign')
  const servers = ['Request', 'Response'].map((suffix) => createServer().listen(`${name}-${suffix}`))
  await Promise.all(servers.map((server) => once(server, 'listening')))
  const connected = vi.fn()
  for (const server of servers) server.on('connection', connected)
  chownSync(`${name}-Request`, 1234, 1234)
  const closed = new Promise<void>((onClose) => {
    new IpcPipeTransport(name, { onMessage() {}, onMessageBoundaryError() {}, onClose })
  })
  await closed
  expect(connected).not.toHaveBeenCalled()
  for (const server of servers) server.close()
})
