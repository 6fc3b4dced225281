import { EventEmitter } from 'node:events'
import type { Bounds, ShellWindow, WindowEvents, WindowOptions } from '../src/runtime/shellWindow'
import type { WindowMaker } from '../src/windows/window'

type Answer = (...data: unknown[]) => unknown

let lastId = 0

/** A window without a browser: its page answers what the test tells it to. */
export class FakeWindow implements ShellWindow {
  readonly id = `window-${++lastId}`
  readonly events = new EventEmitter()
  readonly sent: unknown[][] = []
  bounds: Bounds
  enabled = true
  focused = 0
  private destroyed = false

  constructor(
    readonly options: WindowOptions,
    readonly answers: Record<string, Answer> = {},
  ) {
    this.bounds = { x: 0, y: 0, ...options.bounds }
  }

  on<E extends keyof WindowEvents>(event: E, handler: (...values: WindowEvents[E]) => void): void {
    this.events.on(event, handler as Answer)
  }

  isDestroyed = () => this.destroyed
  isVisible = () => !this.destroyed
  show = async () => {}
  hide = async () => {}
  maximize = async () => {}
  setMinimumSize = () => {}
  getNativeWindowHandle = async () => Buffer.alloc(8)
  getBounds = async () => this.bounds

  async focus() {
    this.focused++
  }

  setEnabled(enabled: boolean) {
    this.enabled = enabled
  }

  async setBounds(bounds: Partial<Bounds>) {
    this.bounds = { ...this.bounds, ...bounds }
  }

  async close() {
    if (this.options.asksBeforeClosing) this.events.emit('closing')
    else await this.destroy()
  }

  async destroy() {
    if (this.destroyed) return
    this.destroyed = true
    this.events.emit('closed')
  }

  onBrowserEnded() {
    this.destroyed = true
    this.events.emit('crashed')
    this.events.emit('closed')
  }

  async send(message: string, ...data: unknown[]) {
    this.sent.push([message, ...data])
  }

  async call(name: string, ...data: unknown[]) {
    return this.answers[name]?.(...data)
  }
}

/** Opens fake windows on one display and keeps them in the order of their opening. */
export class FakeMaker implements WindowMaker {
  readonly opened: FakeWindow[] = []
  readonly clipboard = { writeText: async () => {} }

  constructor(
    private readonly displays: Bounds[] = [{ x: 0, y: 0, width: 1920, height: 1080 }],
    readonly answers: Record<string, Answer> = {},
  ) {}

  async openWindow(options: WindowOptions) {
    const window = new FakeWindow(options, this.answers)
    this.opened.push(window)
    return window
  }

  getDisplays = async () => this.displays
  getPointer = async () => undefined

  /** The window whose page has this name, once it is open. */
  async find(page: string): Promise<FakeWindow> {
    for (let turn = 0; turn < 100; turn++) {
      const window = this.opened.findLast(
        (opened) => !opened.isDestroyed() && opened.options.path.includes(page),
      )
      if (window) return window
      await new Promise(setImmediate)
    }
    throw new Error(`No window shows ${page}.`)
  }
}
