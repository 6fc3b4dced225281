/** Milliseconds after which a request without an answer no longer holds up the next. */
const PATIENCE = 60_000

/** Hands what is to be done with the answer to `finish`, which does it only while that is still wanted. */
export type QueuedRequest = (finish: (useAnswer: () => void) => void) => void

export interface QueueListener {
  onBegin(): void
  /** Once for each begin. */
  onEnd(): void
}

/** Keeps the requests for pictures few while the view changes: one at a time, and only the newest counts. */
export class RequestQueue {
  /** Milliseconds for which the view must rest. */
  static rest = 750
  private newest: QueuedRequest | undefined
  private running: QueuedRequest | undefined
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(private readonly listener: QueueListener) {}

  get isRunning(): boolean {
    return this.running !== undefined
  }

  add(request: QueuedRequest): void {
    this.newest = request
    if (!this.running) this.wait(RequestQueue.rest, () => this.run(request))
  }

  /** The answer to a request that is under way will be of no effect. */
  cancel(): void {
    this.newest = undefined
    clearTimeout(this.timer)
    if (this.running) this.end(this.running)
  }

  private wait(milliseconds: number, then: () => void): void {
    clearTimeout(this.timer)
    this.timer = setTimeout(then, milliseconds)
  }

  private run(request: QueuedRequest): void {
    this.running = request
    this.wait(PATIENCE, () => this.end(request))
    this.listener.onBegin()
    request((useAnswer) => {
      try {
        if (request === this.newest) useAnswer()
      } finally {
        this.end(request)
      }
    })
  }

  private end(request: QueuedRequest): void {
    if (request !== this.running) return
    clearTimeout(this.timer)
    this.running = undefined
    this.listener.onEnd()
    if (this.newest && this.newest !== request) this.run(this.newest)
  }
}
