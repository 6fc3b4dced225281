import type { Frame } from '../print/frame'
import { BLACK_ON_WHITE, contrastAt, load, paint, toPicture } from '../print/picture'
import type { Place } from './places'

/** How long the edges are that are drawn at a place, in the pixels of the measured drawing. Faint ones count less. */
export type DrawnEdges = (place: Place) => number

/** So many pixels of the drawing are looked at, */
const SEEN_PIXELS = 800_000
/** by squares of so many pixels a side. */
const SQUARE = 2

/** Looks at a drawing as the eye does. `whole` is where it lies. */
export async function seeEdges(text: string, frame: Frame, { box: whole }: Place): Promise<DrawnEdges> {
  const picture = toPicture(text, frame)
  const image = await load(picture).finally(() => URL.revokeObjectURL(picture.address))
  const painting = paint(image, frame, frame, Math.sqrt(SEEN_PIXELS / frame.width / frame.height))
  const { width, height } = painting
  const across = Math.ceil(width / SQUARE)
  const squares = new Float32Array(across * Math.ceil(height / SQUARE))
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      squares[Math.floor(y / SQUARE) * across + Math.floor(x / SQUARE)] += contrastAt(painting, x, y)
  const size = (SQUARE * whole.Width()) / width
  return ({ corners: [corner, below, , beside] }) => {
    const sides = [below, beside].map(({ x, y }) => ({ x: x - corner.x, y: y - corner.y }))
    const [rows, columns] = sides.map(({ x, y }) => Math.ceil(Math.hypot(x, y) / size))
    const [down, along] = sides
    let sum = 0
    for (let row = 0.5; row < rows; row++)
      for (let column = 0.5; column < columns; column++) {
        const x = corner.x + (row / rows) * down.x + (column / columns) * along.x - whole.left
        const y = corner.y + (row / rows) * down.y + (column / columns) * along.y - whole.bottom
        // Beyond its frame nothing is drawn.
        sum += squares[Math.floor(y / size) * across + Math.floor(x / size)] || 0
      }
    return (sum * size) / SQUARE / BLACK_ON_WHITE
  }
}
