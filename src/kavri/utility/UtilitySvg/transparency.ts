import { kvrAttr, TransparentColor } from '../../tenum'
import { getEffectiveAttribute } from './elements'

/** Where the own opacity of an element is kept, empty when it has none. */
const PAINTS = [
  { color: 'fill', opacity: 'fill-opacity', own: kvrAttr.ownFillOpacity },
  { color: 'stroke', opacity: 'stroke-opacity', own: kvrAttr.ownStrokeOpacity },
]
/** Only these: the opacity of a group would also count for the coloured ones inside. */
const PAINTED = [
  'path',
  'rect',
  'circle',
  'ellipse',
  'line',
  'polyline',
  'polygon',
  'text:not(:has(*))',
  'tspan',
]
const PAINTED_PARTS = PAINTED.map((name) => `${name}:not(metadata *)`).join()

/**
 * Only browsers know the colour "transparent". Other programs paint with that of the group around it, and show
 * what isn't there: they are told by an opacity.
 */
export function addOpacities(drawing: ParentNode): void {
  for (const part of drawing.querySelectorAll(PAINTED_PARTS))
    for (const { color, opacity, own } of PAINTS) {
      const value = part.getAttribute(opacity)
      if (value === '0' || getEffectiveAttribute(part, color) !== TransparentColor) continue
      part.setAttribute(own, value ?? '')
      part.setAttribute(opacity, '0')
    }
}

export function takeBackOpacities(drawing: ParentNode): void {
  for (const { opacity, own } of PAINTS)
    for (const part of drawing.querySelectorAll(`[${own}]`)) {
      const value = part.getAttribute(own)
      part.removeAttribute(own)
      if (value) part.setAttribute(opacity, value)
      else part.removeAttribute(opacity)
    }
}
