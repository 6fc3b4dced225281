import { kvrAttr, TransparentColor } from '../../tenum'

/** Where the own opacity of an element is kept, empty when it has none. */
const PAINTS = [
  { color: 'fill', opacity: 'fill-opacity', own: kvrAttr.ownFillOpacity },
  { color: 'stroke', opacity: 'stroke-opacity', own: kvrAttr.ownStrokeOpacity },
]
/** Only these: the opacity of a group would also count for the coloured ones inside. */
const PAINTED = new Set(['path', 'rect', 'circle', 'ellipse', 'line', 'polyline', 'polygon', 'text', 'tspan'])
/** What is inside doesn't take the colours around it. */
const CLOSED = new Set(['svg', 'metadata'])

/** LibreOffice counts the opacity of a group once more for all inside that has none: a pale map would vanish. */
export const PALE_GROUP = 'g[opacity]:not([opacity="0"], [opacity="1"])'
/** As a style, for MuPDF would take an attribute for that of the whole. */
const OPAQUE = 'opacity:1'

/**
 * Only browsers know the colour "transparent". Other programs paint with that of the group around it, and show
 * what isn't there: they are told by an opacity.
 */
export function addOpacities(drawing: ParentNode): void {
  for (const paint of PAINTS) {
    const transparent = `[${paint.color}="${TransparentColor}"]:not(svg, metadata *)`
    for (const owner of drawing.querySelectorAll(transparent)) hide(owner, paint)
  }
  for (const part of drawing.querySelectorAll(`${PALE_GROUP} > :not(metadata, [opacity], [style])`))
    part.setAttribute('style', OPAQUE)
}

/** The element and all inside that has no colour of its own. */
function hide(element: Element, paint: (typeof PAINTS)[number]): void {
  const { color, opacity, own } = paint
  const { localName, children } = element
  const value = element.getAttribute(opacity)
  // The lines of a text are painted, and not what holds them.
  const isPainted = PAINTED.has(localName) && !(localName === 'text' && children.length > 0)
  if (isPainted && value !== '0') {
    element.setAttribute(own, value ?? '')
    element.setAttribute(opacity, '0')
  }
  for (const child of children)
    if (!CLOSED.has(child.localName) && !child.getAttribute(color)) hide(child, paint)
}

export function takeBackOpacities(drawing: ParentNode): void {
  for (const { opacity, own } of PAINTS)
    for (const part of drawing.querySelectorAll(`[${own}]`)) {
      const value = part.getAttribute(own)
      part.removeAttribute(own)
      if (value) part.setAttribute(opacity, value)
      else part.removeAttribute(opacity)
    }
  for (const part of drawing.querySelectorAll(`${PALE_GROUP} > [style="${OPAQUE}"]`))
    part.removeAttribute('style')
}
