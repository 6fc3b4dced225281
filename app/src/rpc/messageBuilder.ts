import { StringDecoder } from 'node:string_decoder'
import { log } from '../utility/log'

const LENGTH_DIGITS = 16
/** Of damaged data the log shows so many characters. */
const SHOWN = 120
/** A longer body couldn't be held as one text. It is passed over, as a fault. */
const LONGEST = 500_000_000

/** The signature, the body's length in UTF-16 code units, and the body. */
export function frame(signature: string, body: string): string {
  return signature + String(body.length).padStart(LENGTH_DIGITS, '0') + body
}

/** Makes whole messages of the bytes of a pipe, which arrive cut at any point. */
export class MessageBuilder {
  private readonly decoder = new StringDecoder('utf8')
  /** Received and not yet delivered; joined only when a header or a whole body is there. */
  private parts: string[] = []
  private lengthReceived = 0
  /** Of the body that is being collected; nothing while a header is awaited. */
  private messageLength?: number
  private toPassOver = 0

  constructor(
    private readonly signature: string,
    private readonly onMessage: (text: string) => void,
    private readonly onMessageBoundaryError: () => void,
  ) {}

  private get headerSize(): number {
    return this.signature.length + LENGTH_DIGITS
  }

  onData(data: Buffer): void {
    this.append(this.decoder.write(data))
    while (this.lengthReceived >= (this.messageLength ?? this.headerSize)) {
      if (this.messageLength === undefined) this.processHeader()
      else this.deliver(this.messageLength)
    }
  }

  private append(text: string): void {
    const kept = text.slice(this.toPassOver)
    this.toPassOver -= text.length - kept.length
    this.parts.push(kept)
    this.lengthReceived += kept.length
  }

  private reset(content = ''): void {
    this.parts = []
    this.lengthReceived = 0
    this.messageLength = undefined
    this.append(content)
  }

  private deliver(length: number): void {
    const queue = this.parts.join('')
    if (queue.length > length) log.debug('RPC message queue contains multiple messages.')
    this.reset(queue.slice(length))
    this.onMessage(queue.slice(0, length))
  }

  private processHeader(): void {
    const queue = this.parts.join('')
    if (!queue.startsWith(this.signature)) {
      this.fault(`header signature not found: ${queue.slice(0, SHOWN)}`)
      this.repair(queue)
      return
    }
    const field = queue.slice(this.signature.length, this.headerSize)
    const length = Number.parseInt(field, 10)
    if (!(length >= 0)) {
      this.reset()
      this.fault(`message length parse failure, source data: ${field}`)
      return
    }
    if (length > LONGEST) this.toPassOver = length
    this.reset(queue.slice(this.headerSize))
    if (length > LONGEST) this.fault(`a message of ${length} characters is too long.`)
    else if (length > 0) this.messageLength = length
  }

  /** Drops what lies before the next signature; the beginning of one may stand at the very end. */
  private repair(queue: string): void {
    const found = queue.indexOf(this.signature)
    const kept = found >= 0 ? found : queue.length - this.signature.length + 1
    log.debug(
      `messageBuilder: discarding malformed message content: ${queue.slice(0, Math.min(kept, SHOWN))}`,
    )
    this.reset(queue.slice(kept))
  }

  private fault(text: string): void {
    log.error(`messageBuilder: ${text}`)
    this.onMessageBoundaryError()
  }
}
