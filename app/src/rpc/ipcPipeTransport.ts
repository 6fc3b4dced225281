import { lstatSync, statSync } from 'node:fs'
import { connect, Socket } from 'node:net'
import { tmpdir } from 'node:os'
import { resolve } from 'node:path'
import { log } from '../utility/log'
import { frame, MessageBuilder } from './messageBuilder'

/** Who takes what comes over the pipes. */
export interface Receiver {
  onMessage(text: string): void
  onMessageBoundaryError(): void
  /** The pipes are lost, or could not be had. Called once. */
  onClose(): void
}

/** What differs between the systems. */
export interface PipeSystem {
  platform: NodeJS.Platform
  connect(options: { path: string; allowHalfOpen: boolean }): Socket
}

const thisSystem: PipeSystem = { platform: process.platform, connect }

/** Connects to the two pipes that the host has made: requests come on one, replies go on the other. */
export class IpcPipeTransport {
  private readonly response: Socket
  private readonly request: Socket
  private state: 'initialized' | 'connected' | 'closed' = 'initialized'
  private isLost = false

  /** @param pipeNameRoot names the pipes, and opens every frame */
  constructor(
    private readonly pipeNameRoot: string,
    private readonly receiver: Receiver,
    private readonly system = thisSystem,
  ) {
    this.request = this.open('Request')
    this.response = this.open('Response')
    this.request.on('end', () => {
      log.debug(`${pipeNameRoot} request pipe closed.`)
      this.lose()
    })
    this.response.on('connect', () => {
      if (this.state === 'initialized') this.state = 'connected'
      // Not before: a reply would have nowhere to go.
      this.readRequests()
    })
    // On Windows the direction that a one-way pipe lacks ends at once, and that says nothing of the host.
    if (system.platform !== 'win32') this.response.resume().on('end', () => this.endResponses())
  }

  /** A reply that has no pipe to go on is dropped. */
  send(responseData: string): void {
    if (this.state === 'connected') this.response.write(frame(this.pipeNameRoot, responseData))
  }

  /** What has been sent still reaches the host. */
  close(): void {
    this.state = 'closed'
    this.response.end()
    this.request.destroy()
  }

  private open(suffix: 'Request' | 'Response'): Socket {
    const name = `${this.pipeNameRoot}-${suffix}`
    const path = this.system.platform === 'win32' ? `\\\\.\\pipe\\${name}` : resolve(tmpdir(), name)
    const pipe = `${this.pipeNameRoot} ${suffix.toLowerCase()} pipe`
    const isForeign = this.system.platform !== 'win32' && belongsToOther(path)
    const socket = isForeign
      ? new Socket().destroy(new Error(`${path} belongs to another user.`))
      : this.system.connect({ path, allowHalfOpen: suffix === 'Response' })
    log.debug(`${pipe} created.`)
    return socket
      .on('connect', () => log.debug(`${pipe} connected.`))
      .on('error', (error) => this.fail(error))
  }

  private readRequests(): void {
    const { receiver } = this
    const builder = new MessageBuilder(
      this.pipeNameRoot,
      (text) => receiver.onMessage(text),
      () => receiver.onMessageBoundaryError(),
    )
    this.request.on('data', (data: Buffer) => {
      try {
        builder.onData(data)
      } catch (error) {
        this.fail(error as Error)
      }
    })
  }

  private endResponses(): void {
    log.debug(`${this.pipeNameRoot} response pipe closed.`)
    this.state = 'closed'
  }

  private fail(error: Error): void {
    log.error(`Pipe connection failure: ${error.message}`)
    this.lose()
  }

  private lose(): void {
    if (this.isLost) return
    this.isLost = true
    this.close()
    this.receiver.onClose()
  }
}

/** Everybody may make pipes in the temporary folder, and whoever has made them is obeyed. */
function belongsToOther(path: string): boolean {
  const options = { throwIfNoEntry: false } as const
  return [lstatSync(path, options), statSync(path, options)].some(
    (pipe) => pipe && pipe.uid !== process.getuid?.(),
  )
}
