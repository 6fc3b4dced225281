import { once } from 'node:events'
import { createServer, type Socket } from 'node:net'
import { frame, MessageBuilder } from '../src/rpc/messageBuilder'

export interface Reply {
  id?: unknown
  result?: unknown
  error?: { code: number; more?: Record<string, unknown> }
}

const pipeFolder = process.platform === 'win32' ? '\\\\.\\pipe\\' : ''

/** A host's side of one pair of pipes; `name` is a path, but for Windows. */
export async function makeEndpoint(name: string) {
  const servers = ['Request', 'Response'].map((suffix) =>
    createServer().listen(`${pipeFolder}${name}-${suffix}`).unref(),
  )
  await Promise.all(servers.map((server) => once(server, 'listening')))
  const [requests, responses] = servers.map(async (server) => (await once(server, 'connection'))[0] as Socket)
  const waiting: ((reply: Reply) => void)[] = []
  const take = (text: string) => {
    const reply = JSON.parse(text)
    waiting[reply.id]?.(reply)
  }
  const builder = new MessageBuilder(name, take, () => {})
  const closed = responses.then((socket) =>
    once(
      socket.on('data', (data) => builder.onData(data)),
      'close',
    ),
  )
  const ask = (method: string, ...parms: unknown[]) =>
    new Promise<Reply>((resolve) => {
      const body = JSON.stringify({ method, parms, id: waiting.push(resolve) - 1 })
      void requests.then((socket) => socket.write(frame(name, body)))
    })
  return {
    name,
    /** The program has closed its end. */
    closed,
    ask,
    /** The result; an error is thrown. */
    async call<Result = unknown>(method: string, ...parms: unknown[]): Promise<Result> {
      const { result, error } = await ask(method, ...parms)
      if (error) throw new Error(JSON.stringify(error))
      return result as Result
    },
    async close() {
      for (const socket of await Promise.all([requests, responses])) socket.end()
      for (const server of servers) server.close()
    },
  }
}

export type Endpoint = Awaited<ReturnType<typeof makeEndpoint>>
