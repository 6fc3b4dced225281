import type { GeomAlignRect } from '../GeomAlignRect'
import type { GeomPoint } from '../GeomPoint'
import { GeomRect } from '../GeomRect'
import { Matrix } from '../Matrix'
import { getAutoWrappedLines, getComputedTextLength, getMaxTextLength } from './measure'

/**
 * Scales the placement, and wraps the text anew, until the text fits the rectangle; with `grow` it also
 * fills it. The lines are those of the text now, and are replaced in place.
 */
export function computeAutoSizeMatrix(
  text: string,
  placement: GeomAlignRect,
  lineHeight: number,
  lines: string[],
  element: Element,
  grow: boolean,
): void {
  const { rAlign } = placement
  const ratio = rAlign.getAspectRatio()
  if (Number.isNaN(ratio)) return
  const longest = getMaxTextLength(lines, element)
  const fits = longest <= rAlign.Width() && lines.length * lineHeight <= rAlign.Height()
  if (fits && !grow) return

  const area = areaOf(getComputedTextLength(text, element), lineHeight, ratio).CenterAt(rAlign.Center())
  const wrapped = getAutoWrappedLines(text, area, element)
  const width = getMaxTextLength(wrapped, element)
  if (width <= 0) return
  const scale = Math.min(rAlign.Width() / width, rAlign.Height() / (wrapped.length * lineHeight))

  placement.matrix = scaledAbout(placement, grow ? scale : Math.min(1, scale))
  placement.rotateDeg = 0
  lines.splice(0, lines.length, ...wrapped)
}

/** A rectangle of those proportions that has room for the text. */
function areaOf(length: number, lineHeight: number, ratio: number): GeomRect {
  const height = Math.sqrt((length * lineHeight) / ratio)
  return new GeomRect({ x: 0, y: 0, width: ratio * height, height: height + lineHeight })
}

/** The text is scaled about the place that it is aligned to, and then turned with the rectangle. */
function scaledAbout(placement: GeomAlignRect, scale: number): Matrix {
  const { matrix, rotateDeg, rAlign } = placement
  const { x, y } = anchorOf(placement)
  return Matrix.from(matrix ?? Matrix.identity)
    .rotate(rotateDeg, rAlign.Center())
    .translate(x, y)
    .scale(scale)
    .translate(-x, -y)
}

function anchorOf({ rAlign, alignHorz, alignVert }: GeomAlignRect): GeomPoint {
  const anchor = rAlign.Center()
  if (alignHorz === 'left') anchor.x = rAlign.left
  if (alignHorz === 'right') anchor.x = rAlign.right
  if (alignVert === 'top') anchor.y = rAlign.top
  if (alignVert === 'bottom') anchor.y = rAlign.bottom
  return anchor
}
