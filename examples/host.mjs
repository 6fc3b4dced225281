// A host program: it starts the editor, has a diagram made into a picture, and prints its measurements.
//   node examples/host.mjs diagram.svg picture.png [stored.svg]
import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join, resolve } from 'node:path'
import { fileURLToPath } from 'node:url'

const program = fileURLToPath(new URL('../tools/start.mjs', import.meta.url))

/** The host makes the pipes; the editor connects to them. */
async function makePipe(name) {
  const server = createServer().listen(
    process.platform === 'win32' ? `\\\\.\\pipe\\${name}` : join(tmpdir(), name),
  )
  await once(server, 'listening')
  const connected = once(server, 'connection').then(([socket]) => socket)
  return { connected, close: () => server.close() && connected.then((socket) => socket.end()) }
}

/** A frame is the endpoint's name, the length of the body in 16 digits, and the body. */
async function makeEndpoint(name) {
  const [requests, responses] = [await makePipe(`${name}-Request`), await makePipe(`${name}-Response`)]
  const waiting = []
  responses.connected.then(async (socket) => {
    let text = ''
    for await (const piece of socket.setEncoding('utf8')) {
      text += piece
      for (const start = name.length + 16; text.length >= start; ) {
        const end = start + Number(text.slice(name.length, start))
        if (text.length < end) break
        const reply = JSON.parse(text.slice(start, end))
        waiting[reply.id](reply)
        text = text.slice(end)
      }
    }
  })
  async function call(method, ...parms) {
    const body = JSON.stringify({ method, parms, id: waiting.length })
    const reply = new Promise((take) => waiting.push(take))
    ;(await requests.connected).write(name + String(body.length).padStart(16, '0') + body)
    const { result, error } = await reply
    if (error) throw new Error(`${method}: ${error.more?.message ?? error.message}`)
    return result
  }
  return { name, call, close: () => [requests, responses].forEach((pipe) => void pipe.close()) }
}

const [diagram, picture, stored] = process.argv.slice(2).map((path) => resolve(path))
const manager = await makeEndpoint(`manager-${process.pid}`)
const editor = await makeEndpoint(`editor-${process.pid}`)
let isDone = false
spawn(process.execPath, [program, '--API=4', `--IPC=${manager.name}`], { stdio: ['ignore', 2, 2] }).on(
  'exit',
  (code) => process.exit(isDone ? (code ?? 1) : 1),
)

try {
  await manager.call('NewEditor', editor.name)
  await editor.call('Startup', {})
  await editor.call('LoadFromFile', diagram)
  await editor.call('ExportToFile', picture, { width: 1600, height: 1200, includeFieldMeasurements: true })
  console.log(JSON.stringify(await editor.call('GetFieldMeasurements'), null, 2))
  if (stored) await editor.call('StoreToFile', stored, { includeFieldMeasurements: true })
  isDone = true
} catch (error) {
  console.error(error.message)
}
// The program ends when the manager's pipes close.
editor.close()
manager.close()
