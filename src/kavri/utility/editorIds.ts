import { id } from '../tenum'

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

/** Others refer to it by its id, which therefore is stored. */
export function isDefinition(element: Element): boolean {
  return element.localName === 'clipPath' || element.parentElement?.closest('defs') != null
}

/** In a shape from outside, such an id would be taken for that of the editor's own element. */
export function removeEditorIds(shape: Element): void {
  for (const part of shape.querySelectorAll('[id^="kvr-"], [id^="kavri"]')) {
    if (isEditorId(part.id) || !isDefinition(part)) part.removeAttribute('id')
  }
}
