import { setTimeout as wait } from 'node:timers/promises'
import { XDisplay } from '../src/runtime/x11'

/** Where an American keyboard has its keys. */
const ROWS = { 10: '1234567890', 24: 'qwertyuiop', 38: 'asdfghjkl', 52: 'zxcvbnm' }
const NAMED: Record<string, number> = { Alt: 64, Control: 37, Enter: 36 }

function codeOf(key: string): number {
  const [first, keys] = Object.entries(ROWS).find(([, row]) => row.includes(key)) ?? []
  return NAMED[key] ?? Number(first) + keys!.indexOf(key)
}

const [KEY_DOWN, KEY_UP, BUTTON_DOWN, BUTTON_UP, MOVE] = [2, 3, 4, 5, 6]
const VIEWABLE = 2
/** Milliseconds between two movements of a hand. */
const MOMENT = 100

interface Place {
  x: number
  y: number
}

/** The keyboard and mouse of a user, for windows whose pages no script may drive. */
export class RealInput {
  private constructor(
    private readonly display: XDisplay,
    /** Of the display's extension for tests. */
    private readonly code: number,
  ) {}

  static async open(name = process.env['DISPLAY']!): Promise<RealInput> {
    const display = await XDisplay.open(name)
    const extension = Buffer.from('\x05\0\0\0XTEST\0\0\0', 'latin1')
    return new RealInput(display, (await display['ask'](98, 0, [], extension))![9]!)
  }

  /** The place of the window with this title; nothing as long as the user doesn't see it. */
  async find(title: string): Promise<Place | undefined> {
    const { display } = this
    for (const window of await display['getChildren'](display['root'])) {
      const name = await display['getProperty'](window, '_NET_WM_NAME')
      const state = await display['ask'](3, 0, [window])
      const place = await display['ask'](14, 0, [window])
      if (`${name}` === title && state?.[26] === VIEWABLE && place)
        return { x: place.readInt16LE(12), y: place.readInt16LE(14) }
    }
    return undefined
  }

  press(...keys: string[]): void {
    for (const key of keys) this.send(KEY_DOWN, codeOf(key))
    for (const key of keys.reverse()) this.send(KEY_UP, codeOf(key))
  }

  /** Without a window manager the window under the pointer has the keyboard. */
  point(place: Place): void {
    this.send(MOVE, 0, place)
  }

  /** Presses the button at the first place, and lets it go at the last one. */
  async drag(...places: Place[]): Promise<void> {
    for (const [index, place] of places.entries()) {
      this.point(place)
      await wait(MOMENT)
      if (index === 0) this.send(BUTTON_DOWN, 1)
    }
    await wait(MOMENT)
    this.send(BUTTON_UP, 1)
  }

  private send(type: number, detail: number, { x, y }: Place = { x: 0, y: 0 }): void {
    const [fakeInput, now, thisScreen] = [2, 0, 0]
    this.display['request'](this.code, fakeInput, [
      type | (detail << 8),
      now,
      thisScreen,
      0,
      0,
      x | (y << 16),
      0,
      0,
    ])
  }
}
