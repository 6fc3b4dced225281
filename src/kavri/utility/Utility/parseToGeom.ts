/*
 * Turns texts into points and rectangles, and gives undefined rather than a partly read shape when
 * the text is empty, isn't a text or holds the wrong count of numbers.
 */
import { GeomPoint } from '../GeomPoint'
import { GeomRect } from '../GeomRect'
import { isNonEmptyString, parseToNumberArray } from './values'

/** Reads "12.5,-3"; what follows each number is ignored, as in "12.5in,3in". */
export function parseToGeomPoint(text: unknown): GeomPoint | undefined {
  if (!isNonEmptyString(text)) return undefined
  const parts = text.split(',')
  // `parseFloat` ignores the index that `map` passes along. With a single part `y` is undefined,
  // which the checks below refuse.
  const [x, y] = parts.map(Number.parseFloat) as [number, number]
  return parts.length === 2 && Number.isFinite(x) && Number.isFinite(y) ? new GeomPoint(x, y) : undefined
}

/** Reads two opposite corners, as in "-43.98,17.98,16.02,-17.98". */
export function parseToGeomRect(text: unknown): GeomRect | undefined {
  const numbers = isNonEmptyString(text) ? parseToNumberArray(text) : []
  if (numbers.length !== 4) return undefined
  const [x1, y1, x2, y2] = numbers as [number, number, number, number]
  return new GeomRect(new GeomPoint(x1, y1), new GeomPoint(x2, y2))
}
