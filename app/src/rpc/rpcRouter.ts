import { log } from '../utility/log'
import { forLog, jsonRpcErr, type RpcError, toRpcError } from './errors'
import { IpcPipeTransport } from './ipcPipeTransport'

/** All that a host can call, by name. A method answers its result, now or later, or throws. */
export type HostMethods = Readonly<Record<string, (...parms: unknown[]) => unknown>>

interface Request {
  method: string
  parms: unknown[]
  id?: unknown
  acknowledge?: unknown
}

const PADDING = ' '.repeat(20)

/** Answers every request once, after an acknowledgement where one is asked for. */
export class RpcRouter {
  constructor(
    private readonly methods: HostMethods,
    private readonly send: (text: string) => void,
  ) {}

  async onReceiveRequest(requestData: string): Promise<void> {
    const request = this.parseRequest(requestData)
    if (!request) return
    const { id, method, parms, acknowledge } = request
    if (acknowledge) this.sendReply(id, { result: 'ack' })
    try {
      this.sendReply(id, { result: await this.methods[method]!(...parms) })
    } catch (failure) {
      const error = toRpcError(failure)
      this.sendReply(id, { error })
      const { message } = Object(error.more)
      log.error(`${message ? `Returning RPC Error: ${message}\r\n` : ''}${forLog(error)}`)
    }
  }

  onMessageBoundaryError(): void {
    this.refuse(0, jsonRpcErr.boundary, 'Message boundary error occurred.')
  }

  private parseRequest(requestData: string): Request | undefined {
    let request: Partial<Request>
    try {
      request = Object(JSON.parse(requestData))
    } catch {
      return this.refuse(null, jsonRpcErr.parse, 'json-rpc parse exception.')
    }
    const { id, method, parms } = request
    if (!Array.isArray(parms))
      return this.refuse(id, jsonRpcErr.parms, "Request's parms property must be an array.")
    if (typeof method === 'string' && Object.hasOwn(this.methods, method))
      return { ...request, method, parms }
    const name = typeof method === 'string' ? method : JSON.stringify(method)
    const message = `Method ${name} is not implemented in the target.`
    return this.refuse(id, { ...jsonRpcErr.method, more: { message, logOnly: false } }, message)
  }

  private refuse(id: unknown, error: RpcError, reason: string): undefined {
    log.error(reason)
    this.sendReply(id, { error })
  }

  private sendReply(id: unknown, body: { result: unknown } | { error: RpcError }): void {
    this.send(JSON.stringify({ jsonrpc: '2.0', id, time: timeText(new Date()), ...body }) + PADDING)
  }
}

/** Offers the methods on the pipes of that name. */
export function serve(pipeNameRoot: string, methods: HostMethods, onClose: () => void): IpcPipeTransport {
  const router = new RpcRouter(methods, (text) => transport.send(text))
  const transport: IpcPipeTransport = new IpcPipeTransport(pipeNameRoot, {
    onMessage: (text) => void router.onReceiveRequest(text).catch(log.error),
    onMessageBoundaryError: () => router.onMessageBoundaryError(),
    onClose,
  })
  return transport
}

function timeText(time: Date): string {
  const clock = [time.getHours(), time.getMinutes(), time.getSeconds()].map((part) =>
    `${part}`.padStart(2, '0'),
  )
  return [...clock, `${time.getMilliseconds()}`.padStart(3, '0')].join(':')
}
