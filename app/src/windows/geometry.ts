import type { Bounds } from '../runtime/shellWindow'

/** Size, place and state of a window as the settings keep them. */
export interface WindowState {
  bounds?: Partial<Bounds>
  maximized?: boolean
}

/** No window is made smaller: its user could not take hold of it. */
const SMALLEST = 100
/** Some systems put it above the bounds, others inside. */
const TITLE_BAR = 40

export function isComplete(bounds: Partial<Bounds>): bounds is Bounds {
  return [bounds.x, bounds.y, bounds.width, bounds.height].every(Number.isFinite)
}

/** The bounds that a settings file holds, in whole units; nothing for those that no window can have. */
export function readBounds(saved: unknown): Bounds | undefined {
  const read = (name: keyof Bounds) => Math.round(Number.parseFloat(Object(saved)[name]))
  const bounds = { x: read('x'), y: read('y'), width: read('width'), height: read('height') }
  const isPossible = Object.values(bounds).every((value) => Math.abs(value) < 2 ** 24)
  return isPossible && bounds.width >= SMALLEST && bounds.height >= SMALLEST ? bounds : undefined
}

/** Where a window of this size stands in the middle of the bounds. */
export function centreOn(bounds: Bounds, { width, height }: { width: number; height: number }): Bounds {
  return {
    x: Math.round(bounds.x + bounds.width / 2 - width / 2),
    y: Math.round(bounds.y + bounds.height / 2 - height / 2),
    width,
    height,
  }
}

/** The bounds if one display shows them whole; else the window in the middle of the display that fits best. */
export function bringOntoDisplay(bounds: Bounds, displays: Bounds[]): Bounds {
  const display = nearestDisplay(bounds, displays)
  if (!display || contains(display, bounds)) return bounds
  const tooLarge = bounds.width > display.width || bounds.height > display.height
  const size = { width: Math.round(display.width * 0.8), height: Math.round(display.height * 0.8) }
  return centreOn(display, tooLarge ? size : bounds)
}

/** The bounds, moved and made smaller until the display shows them with their title bar. */
export function fitOnto(bounds: Bounds, displays: Bounds[]): Bounds {
  const display = nearestDisplay(bounds, displays)
  if (!display) return bounds
  const width = Math.min(bounds.width, display.width)
  const height = Math.min(bounds.height, display.height - TITLE_BAR)
  const within = (start: number, least: number, most: number) => Math.max(least, Math.min(start, most))
  return {
    x: within(bounds.x, display.x, display.x + display.width - width),
    y: within(bounds.y, display.y + TITLE_BAR, display.y + display.height - height),
    width,
    height,
  }
}

/** The display that the bounds overlap most; when they overlap none, the one closest to them. */
export function nearestDisplay(bounds: Bounds, displays: Bounds[]): Bounds | undefined {
  const rank = (display: Bounds) => overlap(bounds, display) || -distance(bounds, display)
  return displays.reduce<Bounds | undefined>(
    (best, display) => (best === undefined || rank(display) > rank(best) ? display : best),
    undefined,
  )
}

function contains(outer: Bounds, inner: Bounds): boolean {
  return (
    inner.x >= outer.x &&
    inner.y >= outer.y &&
    inner.x + inner.width <= outer.x + outer.width &&
    inner.y + inner.height <= outer.y + outer.height
  )
}

/** Gap between two stretches of a line; below 0 when they overlap. */
const gap = (start: number, length: number, otherStart: number, otherLength: number) =>
  Math.max(start - otherStart - otherLength, otherStart - start - length)

function overlap(a: Bounds, b: Bounds): number {
  const width = -gap(a.x, a.width, b.x, b.width)
  const height = -gap(a.y, a.height, b.y, b.height)
  return width > 0 && height > 0 ? width * height : 0
}

function distance(a: Bounds, b: Bounds): number {
  return Math.hypot(
    Math.max(0, gap(a.x, a.width, b.x, b.width)),
    Math.max(0, gap(a.y, a.height, b.y, b.height)),
  )
}
