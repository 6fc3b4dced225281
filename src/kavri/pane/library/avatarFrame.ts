import type { Point } from '../../ui'
import type { BoxLike } from '../../utility/GeomRect'

/** Pixels. */
const THINNEST = 2
const FINGER_GAP = 5
const FINGER_WIDTH = 60

/** The least and the most that the longer side of a picture of that type measures, in pixels. */
function limitsOf(type: string, isTouch: boolean): [least: number, most: number] {
  if (type === 'symbol') return [40, Number.POSITIVE_INFINITY]
  if (type === 'referencePoint') return [18, 18]
  return [50, type === 'command' && isTouch ? 100 : 50]
}

/** The box of a picture about its own origin, in pixels: true to the zoom as far as its type allows. */
export function pixelBox(box: BoxLike, pixelsPerUnit: number, type: string, isTouch: boolean): BoxLike {
  const [least, most] = limitsOf(type, isTouch)
  const [longer, shorter] = [Math.max(box.width, box.height), Math.min(box.width, box.height)]
  const limited = Math.min(Math.max(pixelsPerUnit, least / longer), most / longer)
  const scale = Math.max(limited, THINNEST / shorter)
  const [x, y, width, height] = [box.x, box.y, box.width, box.height].map((n) => Math.round(n * scale))
  return { x, y, width, height }
}

/** How far to the side a picture stays, so that the finger doesn't cover it. */
export function sideOffset({ width, height }: BoxLike): number {
  return height < 2 * FINGER_WIDTH ? Math.max(width / 2, FINGER_WIDTH) : width / 2
}

/** The places of the picture's top left corner, from the pointer. */
export const aboveFinger = ({ width, height }: BoxLike): Point => ({ x: -width / 2, y: -height - FINGER_GAP })

export const besideFinger = ({ width, height }: BoxLike, side: number): Point => ({
  x: -(width / 2 + side + FINGER_GAP),
  y: -height / 2,
})

export const centred = ({ width, height }: BoxLike): Point => ({ x: -width / 2, y: -height / 2 })
