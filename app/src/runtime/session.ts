import { EventEmitter } from 'node:events'
import type { Readable, Writable } from 'node:stream'
import type { ProtocolMapping } from 'devtools-protocol/types/protocol-mapping.js'

type Commands = ProtocolMapping.Commands
type Events = ProtocolMapping.Events

interface Incoming {
  id?: number
  method?: keyof Events
  params?: unknown
  result?: unknown
  error?: { message: string }
  sessionId?: string
}

interface Pending {
  method: string
  sessionId?: string
  resolve(result: unknown): void
  reject(error: Error): void
}

/** One conversation of the DevTools protocol: with the browser itself or with one of its pages. */
export class Session {
  private readonly events = new EventEmitter()

  constructor(
    private readonly connection: Connection,
    private readonly id?: string,
  ) {
    this.events.setMaxListeners(0)
  }

  send<M extends keyof Commands>(
    method: M,
    ...params: Commands[M]['paramsType']
  ): Promise<Commands[M]['returnType']> {
    return this.connection.send(method, params[0], this.id)
  }

  /** Runs a script in the page as if the user had started it. */
  async evaluate(expression: string): Promise<unknown> {
    const how = { userGesture: true, awaitPromise: true, returnByValue: true }
    const { result, exceptionDetails } = await this.send('Runtime.evaluate', { expression, ...how })
    if (!exceptionDetails) return result.value
    throw new Error(exceptionDetails.exception?.description?.split('\n')[0] ?? exceptionDetails.text)
  }

  on<E extends keyof Events>(event: E, handler: (params: Events[E][0]) => void): void {
    this.events.on(event, handler)
  }

  deliver(event: string, params: unknown): void {
    this.events.emit(event, params)
  }
}

/** The DevTools protocol over a pair of pipes: JSON texts, each ended by a zero byte. */
export class Connection {
  readonly browser = new Session(this)
  private readonly sessions = new Map<string, Session>()
  private readonly pending = new Map<number, Pending>()
  private lastId = 0
  private chunks: Buffer[] = []
  private closed = false

  constructor(
    private readonly output: Writable,
    input: Readable,
    onClose: () => void,
  ) {
    input.on('data', (chunk: Buffer) => this.read(chunk))
    input.on('close', () => {
      this.close()
      onClose()
    })
    for (const stream of [output, input]) stream.on('error', () => this.close())
    this.browser.on('Target.detachedFromTarget', ({ sessionId }) => this.endSession(sessionId))
  }

  send<M extends keyof Commands>(
    method: M,
    params: unknown,
    sessionId?: string,
  ): Promise<Commands[M]['returnType']> {
    return new Promise((resolve, reject) => {
      if (this.closed) return reject(new Error(`${method}: the browser has ended.`))
      const id = ++this.lastId
      this.pending.set(id, { method, sessionId, resolve, reject })
      this.output.write(`${JSON.stringify({ id, method, params, sessionId })}\0`)
    })
  }

  /** Begins the conversation with a page. */
  async attach(targetId: string): Promise<Session> {
    const { sessionId: id } = await this.browser.send('Target.attachToTarget', { targetId, flatten: true })
    const session = new Session(this, id)
    this.sessions.set(id, session)
    return session
  }

  private read(chunk: Buffer): void {
    let start = 0
    for (let end = chunk.indexOf(0); end >= 0; end = chunk.indexOf(0, start)) {
      this.chunks.push(chunk.subarray(start, end))
      const text = Buffer.concat(this.chunks).toString()
      this.chunks = []
      start = end + 1
      this.receive(JSON.parse(text))
    }
    if (start < chunk.length) this.chunks.push(chunk.subarray(start))
  }

  private receive(message: Incoming): void {
    if (message.id === undefined) {
      const session = message.sessionId === undefined ? this.browser : this.sessions.get(message.sessionId)
      session?.deliver(message.method!, message.params)
      return
    }
    const call = this.pending.get(message.id)
    this.pending.delete(message.id)
    if (message.error) call?.reject(new Error(`${call.method}: ${message.error.message}`))
    else call?.resolve(message.result)
  }

  /** A page that is gone answers nothing any more. */
  private endSession(sessionId: string): void {
    this.sessions.delete(sessionId)
    for (const [id, call] of this.pending) {
      if (call.sessionId !== sessionId) continue
      this.pending.delete(id)
      call.reject(new Error(`${call.method}: the page has ended.`))
    }
  }

  private close(): void {
    if (this.closed) return
    this.closed = true
    for (const call of this.pending.values()) call.reject(new Error(`${call.method}: the browser has ended.`))
    this.pending.clear()
  }
}
