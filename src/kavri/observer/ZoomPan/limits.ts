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
export function fitMatrix(
  rect: GeomRect,
  width: number,
  height: number,
  { left, top }: Pick<Sides, 'left' | 'top'> = { left: marginPixels, top: marginPixels },
): Matrix {
  const scale = Math.min(width / rect.Width(), height / rect.Height())
  const { x, y } = rect.Center()
  return Matrix.translation(left + width / 2, top + height / 2)
    .scale(scale, -scale)
    .translate(-x, -y)
}

/** Device pixels, y down: a box in the drawing area, or what is kept free at each of its edges. */
export interface Sides {
  left: number
  top: number
  right: number
  bottom: number
}

/** Pixels. */
export interface Size {
  width: number
  height: number
}

/** What is beside a fitted drawing keeps so far away from others: half a handle, and a little more. */
const GAP = 8

const scaleWithin = (drawing: Size, area: Size, free: Sides) =>
  Math.min(
    (area.width - free.left - free.right) / drawing.width,
    (area.height - free.top - free.bottom) / drawing.height,
  )

/**
 * What a fit keeps free around a drawing, of whose size only the proportions count: the margin, more where
 * marks reach beyond it, and the buttons where they would cover a corner of the drawing.
 */
export function chooseMargins(drawing: Size, area: Size, marks: Sides, buttons?: Sides): Sides {
  const beside = (pixels: number) => Math.max(marginPixels, pixels + GAP)
  const usual: Sides = {
    left: beside(marks.left),
    top: beside(marks.top),
    right: beside(marks.right),
    bottom: beside(marks.bottom),
  }
  if (!buttons) return usual
  const scale = scaleWithin(drawing, area, usual)
  const spare = (room: number, length: number) => (room - length * scale) / 2
  const across = spare(area.width - usual.left - usual.right, drawing.width)
  const down = spare(area.height - usual.top - usual.bottom, drawing.height)
  const isAtLeft = buttons.left + buttons.right < area.width
  const gapBeside = isAtLeft
    ? usual.left + across - marks.left - buttons.right
    : buttons.left - (area.width - usual.right - across + marks.right)
  const gapBelow = usual.top + down - marks.top - buttons.bottom
  if (Math.max(gapBeside, gapBelow) >= GAP) return usual
  const choices = [
    { ...usual, top: beside(buttons.bottom + marks.top) },
    isAtLeft
      ? { ...usual, left: beside(buttons.right + marks.left) }
      : { ...usual, right: beside(area.width - buttons.left + marks.right) },
  ]
  const [below, aside] = choices.map((free) => scaleWithin(drawing, area, free))
  return choices[below! >= aside! ? 0 : 1]!
}
