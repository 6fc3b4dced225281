/** The water about what floats or stands in it. */
import { blob, curve, filled, type Pen, spread } from '../figures'
import type { Corner } from '../outline'

export const WATER = filled('#9CCBE6')
export const FOAM = filled('#CDE6F5')
export const CREST: Pen = { stroke: '#3E86BD' }

/** Crests of that length about the point. */
export const ripple = (x: number, y: number, length: number) => {
  const [l, h] = [length / 2, length / 10]
  return curve(`${x - l},${y} ${x - l / 2},${y + h} ${x},${y - h} ${x + l / 2},${y + h} ${x + l},${y}`, CREST)
}

/** In front of the foot of what is that wide, seen from the side. */
export function afloat(width: number, depth = width * 0.16) {
  const h = width * 0.62
  const surface = spread(0, 8, 9, (i): Corner => [-h + (i * h) / 4, i % 2 ? depth : depth * 0.2])
  return blob([...surface, [h * 0.8, -depth], [-h * 0.8, -depth]], WATER)
}
