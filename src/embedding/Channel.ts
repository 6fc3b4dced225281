/** What travels between the two windows. The scope keeps several frames of a page apart. */
type Message = { scope: string } & (
  | { method: string; parameters: unknown; id?: number }
  | { id: number; result: unknown }
  | { id: number; error: { type: string; message: string } }
)

type Method = (parameters: never) => unknown

interface Waiting {
  resolve(result: unknown): void
  reject(error: Error): void
}

/** Calls methods of another window, and offers some to it. Only windows of the peer's origin take part. */
export class Channel {
  private readonly methods = new Map<string, Method>()
  private readonly waiting = new Map<number, Waiting>()
  private lastId = 0

  constructor(
    private readonly findPeer: () => Window | null,
    public peerOrigin: string,
    public scope: string,
  ) {
    window.addEventListener('message', (event: MessageEvent<Message | null>) => {
      const isPeer = event.source === findPeer() && event.origin === this.peerOrigin
      if (isPeer && event.data?.scope === this.scope) void this.receive(event.data)
    })
  }

  /** A method may answer with a promise. What it throws becomes the caller's error. */
  bind(name: string, method: Method): void {
    this.methods.set(name, method)
  }

  async call(method: string, parameters?: unknown): Promise<unknown> {
    if (!this.findPeer()) throw new Error('its frame is not in the page')
    const id = ++this.lastId
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { resolve, reject })
      this.send({ scope: this.scope, method, parameters, id })
    })
  }

  /** The peer's page has gone, and with it the answers to what it was asked. */
  giveUp(reason: string): void {
    for (const { reject } of this.waiting.values()) reject(new Error(reason))
    this.waiting.clear()
  }

  /** A call without an answer. */
  notify(method: string, parameters?: unknown): void {
    this.send({ scope: this.scope, method, parameters })
  }

  private send(message: Message): void {
    this.findPeer()?.postMessage(message, this.peerOrigin)
  }

  private async receive(message: Message): Promise<void> {
    if ('method' in message) await this.run(message.method, message.parameters, message.id)
    else {
      const caller = this.waiting.get(message.id)
      this.waiting.delete(message.id)
      if ('error' in message) caller?.reject(new Error(message.error.message))
      else caller?.resolve(message.result)
    }
  }

  private async run(name: string, parameters: unknown, id?: number): Promise<void> {
    const { scope } = this
    const method = this.methods.get(name)
    try {
      if (!method) throw new Error(`There is no method "${name}".`)
      const result = await method(parameters as never)
      if (id !== undefined) this.send({ scope, id, result })
    } catch (failure) {
      if (id === undefined) throw failure
      const { name: type, message } = failure instanceof Error ? failure : new Error(String(failure))
      this.send({ scope, id, error: { type, message } })
    }
  }
}
