import type { GeomRect } from '../utility/GeomRect'

/** Degrees by which the text falls to the right. */
export const TILT = 15

export interface WatermarkTiles {
  fontSize: number
  /** Of one tile. */
  width: number
  height: number
  columns: number
  rows: number
}

/** How a text of so many characters covers the rectangle. */
export function layOutTiles(rect: GeomRect, characters: number, fontSize: number): WatermarkTiles {
  const width = (characters * fontSize) / 2 + 1.5 * fontSize
  const height = fontSize + Math.tan((TILT * Math.PI) / 180) * width + 1.5 * fontSize
  return {
    fontSize,
    width,
    height,
    columns: Math.ceil(rect.Width() / width),
    rows: Math.ceil(rect.Height() / height),
  }
}
