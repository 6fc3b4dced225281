import type { GeomRect } from '../utility/GeomRect'
import type { ParsedOutputOptions } from './outputOptions'

type Size = Pick<ParsedOutputOptions, 'width' | 'height' | 'margin' | 'resolution'>

/** Without a size, outputs are so many inches long on their longer side. */
const DEFAULT_INCHES = 10
const MAX_BORDER = 60

/** Diagram inches for each output pixel. */
export function displayResolution(rect: GeomRect, { width, height, margin = 0, resolution }: Size): number {
  if (!width || !height) return Math.max(rect.Width(), rect.Height()) / (DEFAULT_INCHES * resolution)
  return width / height > rect.Width() / rect.Height()
    ? rect.Height() / (height - 2 * margin)
    : rect.Width() / (width - 2 * margin)
}

/** A border that suits the size of the drawing; a lone straight line would have no room without one. */
export function addBorder(rect: GeomRect): void {
  const side = Math.sqrt(rect.Width() * rect.Height()) || Math.max(rect.Width(), rect.Height())
  const border = (Math.min(MAX_BORDER, 0.025 * side) + 0.01 * side) / 2
  rect.InflateRect(border, border)
}

/** Widens or heightens the rectangle to the proportions of the output inside its margins. */
export function matchOutput(rect: GeomRect, { width = 0, height = 0, margin = 0 }: Size): void {
  if (width > 2 * margin && height > 2 * margin) {
    rect.matchAspectRatio((width - 2 * margin) / (height - 2 * margin), true)
  }
}

/** Grows the rectangle about its centre, each way only as far as it is too small. */
export function growToMinimum(rect: GeomRect, minWidth: number, minHeight: number): void {
  rect.InflateRect(Math.max(0, minWidth - rect.Width()) / 2, Math.max(0, minHeight - rect.Height()) / 2)
}
