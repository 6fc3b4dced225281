/** What lies about, never twice the same and always as it was. */
import { type Drawing, dice, moved, polar, times, turned } from '../figures'
import { type Corner, readCorners } from '../outline'

/** An uneven ring of corners, `flatness` times as high as wide. */
export function ragged(radius: number, corners: number, seed: number, least = 0.6, flatness = 1): Corner[] {
  const between = dice(seed)
  return times(corners, (i) => {
    const [x, y] = polar(radius * between(least, 1), ((i + between(-0.25, 0.25)) * 360) / corners)
    return [x, y * flatness]
  })
}

/** A copy at each place, "x,y" or "x,y,degrees". */
export const at = (places: string, ...drawing: Drawing[]) =>
  readCorners(places).map(([x, y, degrees = 0]) => moved(turned(drawing, degrees), x, y))

/** Pieces strewn over an oval, evenly as the seeds of a sunflower; `piece` gets each one's seed. */
export function strewn(count: number, length: number, width: number, piece: (seed: number) => Drawing) {
  const between = dice(count)
  return times(count, (i) => {
    const [x, y] = polar(Math.sqrt((i + 0.5) / count), i * 137.5 + between(-9, 9))
    return moved(turned(piece(i + 1), between(0, 360)), (x * length) / 2, (y * width) / 2)
  })
}
