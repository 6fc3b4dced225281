import { CSS, id, kvrAttr, NoColor, svgAttr, TransparentColor } from '../tenum'

const FRAME: string[] = [
  id.svgroot,
  id.host,
  id.diagram,
  id.selMarksGroup,
  id.handlesGroup,
  id.canvasLimitsGroup,
]
const SHAPE = new RegExp(`^${id.shapeRoot}\\d+$`)

/** Whether the editor finds a shape, a layer or a part of its canvas by that id. */
export function isEditorId(name: string): boolean {
  return SHAPE.test(name) || name.startsWith(id.layerRoot) || FRAME.includes(name)
}

const DEFINITION = /^(clipPath|mask|filter|marker|pattern|symbol|linearGradient|radialGradient)$/

/** Others refer to it by its id, which therefore is stored. */
export function isDefinition(element: Element): boolean {
  return DEFINITION.test(element.localName) || element.parentElement?.closest('defs') != null
}

/**
 * In a shape from outside, the names by which the editor knows its own elements would have it taken for one of
 * them: shown otherwise than on paper, or left out of the file.
 */
export function removeEditorMarks(shape: Element): void {
  for (const part of shape.querySelectorAll('[id^="kvr-"], [id^="kavri"]')) {
    if (isEditorId(part.id) || !isDefinition(part)) part.removeAttribute('id')
  }
  const marked = `[${kvrAttr.serialize}], [${kvrAttr.damaged}], [class]`
  for (const part of [shape, ...shape.querySelectorAll(marked)]) {
    part.removeAttribute(kvrAttr.serialize)
    part.removeAttribute(kvrAttr.damaged)
    if (!keepsClass(part)) part.removeAttribute('class')
  }
}

/** The style sheet makes it as wide as the pointer needs it. Old lassos have a class that says nothing. */
function keepsClass(part: Element): boolean {
  const [name, stroke, opacity] = ['class', svgAttr.stroke, svgAttr.strokeOpacity].map((attribute) =>
    part.getAttribute(attribute),
  )
  const isUnseen = opacity === '0' || stroke === NoColor || stroke === TransparentColor
  return name === CSS.lassoLineClass || (name === CSS.selectionLineClass && isUnseen)
}
