import { Limits, zoomPan } from '../../tenum'
import type { GeomRect } from '../../utility/GeomRect'
import { Matrix } from '../../utility/Matrix'

const { marginPixels, minUserUnitsPerPixel } = zoomPan

/** What is visible of the diagram, in inches, and how many inches a pixel shows. */
export interface View {
  visible: GeomRect
  unitsPerPixel: number
}

/** Inches from the origin beyond which nothing is shown. */
const edgeOf = ({ unitsPerPixel }: View) => Limits.maxDiagramCoordinate + marginPixels * unitsPerPixel

export const canZoomIn = ({ unitsPerPixel }: View) => unitsPerPixel > minUserUnitsPerPixel

/** The canvas with its margin; a fitted one may miss the edge by a rounding error. */
const canvasSize = (view: View) => 2 * edgeOf(view) * (1 - 1e-9)

/** Until the canvas is wholly visible. */
export function canZoomOut(view: View): boolean {
  const size = canvasSize(view)
  return view.visible.Width() < size || view.visible.Height() < size
}

export function isSmallerThanCanvas(view: View): boolean {
  const size = canvasSize(view)
  return view.visible.Width() < size && view.visible.Height() < size
}

/** Device pixels by which the drawing must move for the view to lie on the canvas again. */
export function correction(view: View): { x: number; y: number } {
  const { left, right, top, bottom } = view.visible
  const edge = edgeOf(view)
  const x = left < -edge ? left + edge : right > edge ? right - edge : 0
  const y = top > edge ? edge - top : bottom < -edge ? -edge - bottom : 0
  return { x: x / view.unitsPerPixel, y: y / view.unitsPerPixel }
}

/** Shortens a move of the drawing, in device pixels, so that the view doesn't leave the canvas. */
export function constrainPan(view: View, dx: number, dy: number): { x: number; y: number } {
  const { left, right, top, bottom } = view.visible
  const edge = edgeOf(view)
  const pixels = (inches: number) => Math.max(0, inches) / view.unitsPerPixel
  return {
    x: dx > 0 ? Math.min(dx, pixels(left + edge)) : Math.max(dx, -pixels(edge - right)),
    y: dy > 0 ? Math.min(dy, pixels(edge - top)) : Math.max(dy, -pixels(bottom + edge)),
  }
}

/** How a step of the wheel, of two fingers or of a command changes the scale. */
export function zoomFactor(percent: number): number {
  const step = 1 + Math.min(Math.abs(percent), 5)
  return percent >= 0 ? step : 1 / step
}

/** Puts the rectangle into the middle of an area of that size inside the margin, as large as it fits. */
export function fitMatrix(rect: GeomRect, width: number, height: number): Matrix {
  const scale = Math.min(width / rect.Width(), height / rect.Height())
  const { x, y } = rect.Center()
  return Matrix.translation(marginPixels + width / 2, marginPixels + height / 2)
    .scale(scale, -scale)
    .translate(-x, -y)
}
