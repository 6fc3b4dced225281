import { autoTextSize, kvrMeta, svgAttr, type TxtRotRule } from '../../../tenum'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { Localization } from '../../../utility/Localization'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { normalizeAngleDeg } from '../../../utility/UtilityMath'
import { createSvgElement } from '../../../utility/UtilitySvg'
import {
  computeAutoSizeMatrix,
  getAutoWrappedLines,
  getComputedTextLength,
  getFontExtent,
  getMeasuredLines,
  nonBreakingSpace,
} from '../../../utility/UtilityText'
import { readNumber, writeAttributes } from '../../elements'
import { parseTransformItems } from '../../mixins/transformText'
import { getTextPlacementRectFunction } from '../../textRoles'
import { placeLines } from './placeLines'
import { StyledText } from './style'

/** Lays the text out, one element for each line, where the shape around it says. */
export abstract class LaidOutText extends StyledText {
  /** Writes only what differs, so a text that hasn't changed costs little. */
  override refresh(): void {
    const size = this.getTextSize()
    const layout = size > 0 && this.arrange(size)
    if (!layout) return
    const { placement, lines } = layout
    if (placement.matrix) this.setTransformMatrix(placement.matrix)
    else this.setTransformRotationValue(placement.rotateDeg)
    this.drawLines(lines, placement, size)
    this.sizeBackground()
  }
  override refreshTextPlacement(): void {
    this.refresh()
  }

  private arrange(size: number): { placement: GeomAlignRect; lines: readonly string[] } | undefined {
    const content = this.getTextContent()
    if (!this.getAutoWrap()) {
      const { lines, maxTextLength } = getMeasuredLines(content, this.node)
      const placement = this.getTextPlacementRect(size, maxTextLength)
      return placement && { placement, lines }
    }
    const placement = this.getTextPlacementRect(size, 0)
    if (!placement) return undefined
    const lines = [...getAutoWrappedLines(content, placement.rAlign, this.node)]
    if (this.getAutoTextSize()) {
      const grow = this.getAutoTextSizeRule() === autoTextSize.full
      computeAutoSizeMatrix(content, placement, size, lines, this.node, grow)
    }
    return { placement, lines }
  }
  /** `length` is that of the longest line, 0 for a text that is wrapped. */
  getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    return getTextPlacementRectFunction(this)?.(
      size,
      length,
      this.getMetadata<TxtRotRule>(kvrMeta.txtRotRule),
    )
  }

  private drawLines(lines: readonly string[], placement: GeomAlignRect, size: number): void {
    const elements = this.getLineElements()
    const isRTL = Localization.isRTL()
    const { point, anchor } = placeLines(placement, size, lines.length, isRTL)
    lines.forEach((line, i) => {
      const element = elements[i] ?? this.node.appendChild(createSvgElement('text'))
      writeAttributes(element, {
        x: point.x,
        y: -(point.y - i * size),
        [svgAttr.textAnchor]: anchor,
        // The anchor means the same in pictures, prints and other pages, and "49 ft 6 in" reads as such.
        [svgAttr.direction]: isRTL ? 'rtl' : null,
        'unicode-bidi': isRTL ? 'plaintext' : null,
        // An empty line keeps its height.
        fill: line ? null : 'none',
        [svgAttr.textLength]: null,
        [svgAttr.textDecoration]: this.node.getAttribute(svgAttr.textDecoration),
      })
      const shown = line || nonBreakingSpace
      if (element.textContent !== shown) element.textContent = shown
    })
    for (const element of elements.slice(lines.length)) element.remove()
  }

  private sizeBackground(): void {
    const background = this.getBackground()
    if (!background) return
    const { left, bottom, ...box } = this.getLinesBox()
    writeAttributes(background, { x: left, y: bottom, width: box.right - left, height: box.top - bottom })
  }

  /** Around the lines, in the flipped coordinates of their group; for an empty text the place of the first. */
  protected getLinesBox(): GeomRect {
    const size = this.getTextSize()
    const elements = this.getLineElements()
    const places = elements.map((line) => new GeomPoint(readNumber(line, 'x'), readNumber(line, 'y')))
    if (!places.length || !this.getTextContent() || !(size > 0)) return new GeomRect(places[0])
    const { ascent, descent } = getFontExtent(this.node)
    const rects = elements.map((line, i) => {
      const length = getComputedTextLength(line.textContent, this.node)
      const x = places[i].x - length * shareBefore(line)
      const height = (ascent + descent) * size
      return new GeomRect({ x, y: places[i].y - ascent * size, width: length, height })
    })
    return rects.reduce((box, rect) => box.IncludeRect(rect))
  }

  getTransformRotationValue(): number {
    const items = parseTransformItems(this.node.getAttribute(svgAttr.transform))
    return items.length === 2 ? normalizeAngleDeg(-items[1].values[0]) : 0
  }
  setTransformRotationValue(degrees: number): void {
    const angle = normalizeAngleDeg(degrees)
    writeAttributes(this.node, { transform: angle ? `scale(1, -1),rotate(${-angle})` : 'scale(1, -1)' })
  }
  /** From the coordinates of the shape, whose y axis points up, to where the text is drawn. */
  override setTransformMatrix(matrix: AffineMatrix): void {
    writeAttributes(this.node, { transform: Matrix.from(matrix).scale(1, -1).toString() })
  }
}

/** How much of a line lies to the left of its point. */
function shareBefore(line: SVGElement): number {
  const anchor = line.getAttribute(svgAttr.textAnchor)
  if (anchor !== 'start' && anchor !== 'end') return 0.5
  const direction = line.getAttribute(svgAttr.direction)
  const isRTL = direction ? direction === 'rtl' : Localization.isRTL()
  return (anchor === 'end') === isRTL ? 0 : 1
}
