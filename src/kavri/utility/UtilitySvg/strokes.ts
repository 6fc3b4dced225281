import { CSS, strokePattern } from '../../tenum'

/** Dashes and gaps in stroke widths. */
const PATTERNS = new Map<unknown, number[]>([
  [strokePattern.dashes, [8, 2]],
  [strokePattern.dots, [2, 2]],
  [strokePattern.dashDot, [8, 2, 2, 2]],
  [strokePattern.dashDotDot, [8, 2, 2, 2, 2, 2]],
])

/** Dash array of the pattern for that stroke width; "none" for a solid line and unknown patterns. */
export function getStrokePattern(pattern: string | null | undefined, width: number): string {
  const lengths = PATTERNS.get(pattern)
  return lengths ? lengths.map((length) => length * width).join() : 'none'
}

/** The element then takes the stroke of what it stands in. */
export function removeShapeStrokeAttributes(element: Element): void {
  for (const suffix of ['', '-opacity', '-width', '-dasharray', '-linecap', '-linejoin', '-miterlimit'])
    element.removeAttribute(`stroke${suffix}`)
}

export function setShapeStrokeNone(element: Element): void {
  element.setAttribute('stroke-opacity', '0')
  element.setAttribute('stroke-width', '0')
}

/** An unseen line that is as wide as the pointer needs it: the style sheet sets its width. */
export function setShapeStrokeSelectionLine(element: Element): void {
  element.setAttribute('class', CSS.selectionLineClass)
  element.setAttribute('stroke-opacity', '0')
  element.setAttribute('stroke-dasharray', 'none')
  element.setAttribute('stroke-linecap', 'butt')
}
