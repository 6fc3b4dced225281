import { kavri } from '../../kavri/kavri'

const FRAMES = 60
const RUNS = 5
/** Milliseconds after a gesture in which the drawing is painted anew, and a map gets its new picture. */
const REST = 1500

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

/** The inputs of a gesture, one for each frame, and what ends it. */
export interface Gesture {
  step(frame: number): void
  end?(): void
}

/** Presses at once. */
export function startDrag(target: Element, x: number, y: number): Required<Gesture> {
  pointer('pointerdown', x, y, target)
  return {
    step: (frame) => pointer('pointermove', x + 10 + 3 * frame, y + frame),
    end: () => pointer('pointerup', x + 10 + 3 * FRAMES, y + FRAMES),
  }
}

/** In and out again, ten notches each. */
export function turnWheel(frame: number): void {
  const turn = { deltaY: frame % 20 < 10 ? -1 : 1, clientX: 500, clientY: 400, cancelable: true }
  kavri.diagramManager.svgroot.dispatchEvent(new WheelEvent('wheel', turn))
}

export async function dragFrames(target: Element, x: number, y: number): Promise<FrameTimes> {
  const drag = startDrag(target, x, y)
  const times = await frameTimes(drag.step)
  drag.end()
  await settle()
  return times
}

/**
 * When the next frame is on the screen, rastered and composed; a few milliseconds coarse. The browser tells
 * that only of new texts, so the frame gets one.
 */
export function onScreen(): Promise<number> {
  const mark = document.body.appendChild(document.createElement('div'))
  mark.style.cssText = 'position:fixed;left:0;top:0;z-index:9999;will-change:transform;pointer-events:none'
  mark.setAttribute('elementtiming', 'frame')
  mark.textContent = '.'
  return new Promise((resolve) =>
    new PerformanceObserver((entries, observer) => {
      observer.disconnect()
      mark.remove()
      resolve(entries.getEntries()[0]!.startTime)
    }).observe({ type: 'element' }),
  )
}

/** From each input to the frame that shows it; then from frame to frame, while the drawing comes to rest. */
export async function timeToScreen({ step, end }: Gesture): Promise<FrameTimes & { afterwards: number }> {
  const times: number[] = []
  for (let frame = 0; frame < FRAMES; frame++) {
    const start = performance.now()
    step(frame)
    times.push((await onScreen()) - start)
  }
  const shown = [performance.now()]
  end?.()
  while (shown.at(-1)! - shown[0]! < REST) shown.push(await onScreen())
  const afterwards = Math.max(...shown.slice(1).map((at, index) => at - shown[index]!))
  return { median: median(times), slowest: Math.max(...times), afterwards }
}

export function centerOf(shape: Element): { x: number; y: number } {
  const { x, y, width, height } = shape.getBoundingClientRect()
  return { x: x + width / 2, y: y + height / 2 }
}
