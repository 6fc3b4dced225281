import { kavri } from '../../kavri/kavri'

const FRAMES = 60
const RUNS = 5

/** Milliseconds for each operation; a load counts until its first frame is painted. */
export type Figures = Record<string, number>

/** What a file of `scenes` exports by default: its measurements by title. */
export type Scenes = Record<string, () => Promise<Figures>>

export function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b)
  return sorted[sorted.length >> 1]!
}

export const nextFrame = () => new Promise((resolve) => requestAnimationFrame(resolve))

export const painted = () => nextFrame().then(() => new Promise((resolve) => setTimeout(resolve)))

export async function waitFor(isThere: () => unknown): Promise<void> {
  while (!isThere()) await nextFrame()
}

export interface FrameTimes {
  median: number
  slowest: number
}

/** The time from frame to frame while each one changes something. */
export async function frameTimes(change: (frame: number) => void): Promise<FrameTimes> {
  const times: number[] = []
  let last = performance.now()
  for (let frame = 0; frame < FRAMES; frame++) {
    change(frame)
    await nextFrame()
    const now = performance.now()
    times.push(now - last)
    last = now
  }
  return { median: median(times), slowest: Math.max(...times) }
}

export async function time(run: () => unknown, prepare: () => void = () => {}): Promise<number> {
  const times: number[] = []
  for (let i = 0; i < RUNS; i++) {
    prepare()
    await painted()
    const start = performance.now()
    await run()
    times.push(performance.now() - start)
  }
  return median(times)
}

export function pointer(
  type: string,
  x: number,
  y: number,
  target: Element = kavri.diagramManager.svgroot,
): void {
  const buttons = type === 'pointerup' ? 0 : 1
  target.dispatchEvent(
    new PointerEvent(type, { clientX: x, clientY: y, buttons, bubbles: true, cancelable: true }),
  )
}

export const settle = () => new Promise((resolve) => setTimeout(resolve, 400))

export async function dragFrames(target: Element, x: number, y: number): Promise<FrameTimes> {
  pointer('pointerdown', x, y, target)
  const times = await frameTimes((frame) => pointer('pointermove', x + 10 + 3 * frame, y + frame))
  pointer('pointerup', x + 10 + 3 * FRAMES, y + FRAMES)
  await settle()
  return times
}

export function centerOf(shape: Element): { x: number; y: number } {
  const { x, y, width, height } = shape.getBoundingClientRect()
  return { x: x + width / 2, y: y + height / 2 }
}
