import type { Frame } from '../print/frame'
import { BLACK_ON_WHITE, contrastAt, load, paint, toPicture } from '../print/picture'
import type { Place } from './places'

/** How long the edges are that are drawn at a place, in the pixels of the measured drawing. Faint ones count less. */
export type DrawnEdges = (place: Place) => number

/** So many pixels of the drawing are looked at. */
const SEEN_PIXELS = 1_500_000

/** Looks at a drawing as the eye does. `whole` is where it lies. */
export async function seeEdges(text: string, frame: Frame, { box: whole }: Place): Promise<DrawnEdges> {
  const picture = toPicture(text, frame)
  const image = await load(picture).finally(() => URL.revokeObjectURL(picture.address))
  const painting = paint(image, frame, frame, Math.sqrt(SEEN_PIXELS / frame.width / frame.height))
  const { width, height } = painting
  const contrasts = new Float32Array(width * height)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) contrasts[y * width + x] = contrastAt(painting, x, y)
  const size = whole.Width() / width
  return ({ corners: [corner, below, , beside] }) => {
    const [down, across] = [below, beside].map(({ x, y }) => ({ x: x - corner.x, y: y - corner.y }))
    const [rows, columns] = [down, across].map(({ x, y }) => Math.ceil(Math.hypot(x, y) / size))
    let sum = 0
    // The first and last row are free of letters: a line may lie close below.
    for (let row = 1.5; row < rows - 1; row++)
      for (let column = 0.5; column < columns; column++) {
        const x = corner.x + (row / rows) * down.x + (column / columns) * across.x - whole.left
        const y = corner.y + (row / rows) * down.y + (column / columns) * across.y - whole.bottom
        // Beyond its frame nothing is drawn.
        sum += contrasts[Math.floor(y / size) * width + Math.floor(x / size)] || 0
      }
    return (sum * size) / BLACK_ON_WHITE
  }
}
