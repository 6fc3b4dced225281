/** The part of the diagram that a drawing shows. */
export interface Frame {
  left: number
  top: number
  width: number
  height: number
}

export function readFrame(drawing: SVGElement): Frame {
  const viewBox = drawing.getAttribute('viewBox') ?? ''
  const [left = 0, top = 0, width = 0, height = 0] = viewBox.split(' ').map(Number)
  return { left, top, width, height }
}

export const PIXELS_PER_INCH = 96

/** The browser lays out in these parts of a pixel: what it has to round would no longer be to scale. */
const PARTS = 64

/** The length, up to a part of a pixel longer, and its size on paper. */
export function fitToPixels(length: number, scaleFactor: number): { pixels: number; length: number } {
  const pixels = Math.ceil(length * scaleFactor * PIXELS_PER_INCH * PARTS) / PARTS
  return { pixels, length: pixels / PIXELS_PER_INCH / scaleFactor }
}
