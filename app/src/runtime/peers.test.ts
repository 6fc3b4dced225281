import { type ChildProcessWithoutNullStreams, spawn } from 'node:child_process'
import { once } from 'node:events'
import { type AddressInfo, connect, createServer, type NetConnectOpts, type Socket } from 'node:net'
import { expect, onTestFinished, test, vi } from 'vitest'
import { chooseLeaving, isFromSameUser } from './peers'

/** The connections of the user's own programs, as the tool of macOS tells them. */
const LISTED = ['n127.0.0.1:5001->127.0.0.1:4001', 'n[::1]:5002->[::1]:4002']
const tools = vi.hoisted(() => ({ started: 0, running: 0, most: 0 }))

vi.mock('node:child_process', async (load) => ({
  ...(await load<object>()),
  execFile(_: string, options: string[], answer: (error: null, output: { stdout: string }) => void) {
    const [, port = ''] = /-iTCP(\S*)/.exec(options.join(' '))!
    tools.started++
    tools.most = Math.max(tools.most, ++tools.running)
    setTimeout(() => {
      tools.running--
      answer(null, { stdout: LISTED.filter((one) => one.includes(port)).join('\n') })
    }, 10)
  },
}))

const NOBODY = 65534

/** Another account connects. It tells when it has, and does more once it is told to. */
function intrude(options: NetConnectOpts, then = 'ref'): ChildProcessWithoutNullStreams {
  const script = `const socket = require('node:net').connect(${JSON.stringify(options)}, () => {
    socket.write('orders')
    process.stdout.write('connected')
    process.stdin.once('data', () => socket.${then}())
  })`
  const child = spawn(process.execPath, ['-e', script], { uid: NOBODY, cwd: '/' })
  onTestFinished(() => void child.kill())
  return child
}

test.runIf(process.platform === 'linux' && process.getuid?.() === 0)(
  'other accounts are known, also by a port that the user has, or gets when they have gone',
  async () => {
    const listen = async () => {
      const server = createServer({ pauseOnConnect: true, allowHalfOpen: true }).listen(0, '127.0.0.1')
      await once(server, 'listening')
      onTestFinished(() => void server.close())
      return { server, address: { host: '127.0.0.1', port: (server.address() as AddressInfo).port } }
    }
    const { server, address } = await listen()
    const sockets: Socket[] = []
    server.on('connection', (socket) => {
      sockets.push(socket)
      onTestFinished(() => void socket.destroy())
    })
    const visit = async (localPort?: number) => {
      const socket = connect({ ...address, localPort })
      onTestFinished(() => void socket.destroy())
      await once(socket, 'connect')
      return socket.localPort!
    }

    const port = await visit()
    await once(intrude({ ...address, localAddress: '127.0.0.2', localPort: port }).stdout, 'data')
    const leave = async (how: string, localPort?: number) => {
      const stranger = intrude({ ...address, localPort }, how)
      await once(stranger.stdout, 'data')
      stranger.stdin.end('now')
      await once(stranger, 'exit')
    }
    await leave('destroy')
    // The port of a server: those that connections get may be in use by others, too.
    const former = await listen()
    await once(former.server.close(), 'close')
    await leave('resetAndDestroy', former.address.port)
    await visit(former.address.port)
    await expect.poll(() => sockets.length).toBe(5)
    const [own, other, closed, reset, next] = sockets
    expect(chooseLeaving([own!, other!, closed!, reset!, next!], address.port)).toEqual([
      other,
      closed,
      reset,
    ])
  },
)

test('where a tool tells whose a connection is, who knocks at one port keeps nobody from another', async () => {
  vi.stubGlobal(
    'process',
    Object.create(process, { platform: { value: 'darwin' }, getuid: { value: () => 501 } }),
  )
  onTestFinished(() => void vi.unstubAllGlobals())
  const visit = (address: string, remotePort: number, localPort: number) =>
    isFromSameUser({ remoteAddress: address, remotePort, localAddress: address, localPort } as Socket)
  const visits = [visit('127.0.0.1', 6000, 4001), visit('127.0.0.1', 5001, 4001), visit('::1', 5002, 4002)]
  await new Promise(setImmediate)
  visits.push(visit('127.0.0.1', 5001, 4001), visit('127.0.0.1', 6000, 4001))
  expect(await Promise.all(visits)).toEqual([false, true, true, true, false])
  expect(tools, 'however many ask').toEqual({ started: 2, running: 0, most: 1 })
})
