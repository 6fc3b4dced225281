/*
 * Sends keys and wheel turns through the browser's DevTools protocol instead of dispatching events
 * in the page, and passes on the pointer functions of the editor's tests. Keys and wheel share one
 * sender, which puts the `Input.` domain before the method.
 */
import { cdp } from 'vitest/browser'
import { click, move, press, release } from '../../kavri/editor/editor.testing'

export { click, move, press, release }
export type Point = readonly [x: number, y: number]

const CODES: Readonly<Record<string, number>> = {
  Backspace: 8,
  Tab: 9,
  Enter: 13,
  Escape: 27,
  ArrowLeft: 37,
  ArrowUp: 38,
  ArrowRight: 39,
  ArrowDown: 40,
  Delete: 46,
  '+': 187,
  '-': 189,
  '<': 188,
  '>': 190,
  '[': 219,
  ']': 221,
}
const MODIFIERS: Readonly<Record<string, number>> = { alt: 1, ctrl: 2, shift: 8 }

async function send(method: string, parameters: object): Promise<void> {
  await (cdp() as unknown as { send(method: string, parameters: object): Promise<unknown> }).send(
    `Input.${method}`,
    parameters,
  )
}

/** Presses and releases a key, as "a", "Escape" or "ctrl+shift+]". */
export async function key(keys: string): Promise<void> {
  // For "ctrl+shift+]" held is "ctrl+shift+" and name is "]"; the modifiers come to 2 + 8 = 10, as
  // the empty piece after the last plus adds 0.
  const [, held = '', name = ''] = /^((?:\w+\+)*)(.+)$/.exec(keys)!
  const modifiers = held.split('+').reduce((sum, modifier) => sum + (MODIFIERS[modifier] ?? 0), 0)
  // With alt (1) or ctrl (2) held, a single character is sent without text, so it types nothing.
  const isText = name.length === 1 && !(modifiers & 3)
  const text = name === 'Enter' ? '\r' : isText ? name : undefined
  const code = CODES[name] ?? name.toUpperCase().charCodeAt(0)
  const event = { key: name, windowsVirtualKeyCode: code, modifiers }
  await send('dispatchKeyEvent', { type: text ? 'keyDown' : 'rawKeyDown', text, ...event })
  await send('dispatchKeyEvent', { type: 'keyUp', ...event })
}

/** Turns the wheel by so many notches; positive zooms in. */
export async function wheel([x, y]: Point, notches: number): Promise<void> {
  const { left, top, width } = window.frameElement!.getBoundingClientRect()
  // A frame shown 500 wide that has 1000 pixels inside gives 0.5, so x = 200 lands 100 from its
  // left edge.
  const scale = width / window.innerWidth
  const place = { x: left + x * scale, y: top + y * scale }
  await send('dispatchMouseEvent', { type: 'mouseWheel', ...place, deltaX: 0, deltaY: -100 * notches })
}
