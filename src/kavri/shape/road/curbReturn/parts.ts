import { agentName, NoColor, role, svgAttr } from '../../../tenum'
import { createSvgElement, getComponent, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

/** A stretch of border that a curb return paints over. Without a width it is as wide as the curb line. */
export interface StripeSpan {
  pathData: string
  stroke: string
  strokeWidth?: number
}

const SPAN_ROLES = [role.stripeSpan0, role.stripeSpan1] as const

/** The line by which the shape is picked, and the one that is seen. */
export function createCurveParts(): SVGElement[] {
  const core = createSvgElement('path', role.core, agentName.polyArc)
  setShapeStrokeSelectionLine(core)
  const visibleCore = createSvgElement('path', role.visibleCore, agentName.polyArc)
  for (const path of [core, visibleCore]) path.setAttribute(svgAttr.fill, NoColor)
  return [core, visibleCore]
}

export function readSpans(shape: SVGElement): (StripeSpan | undefined)[] {
  return SPAN_ROLES.map((spanRole) => {
    const path = getComponent(shape, spanRole)
    if (!path) return undefined
    const strokeWidth = path.getAttribute(svgAttr.strokeWidth)
    return {
      pathData: path.getAttribute(svgAttr.d) ?? '',
      stroke: path.getAttribute(svgAttr.stroke) ?? '',
      strokeWidth: strokeWidth === null ? undefined : Number(strokeWidth),
    }
  })
}

/** Spans lie under the line by which the shape is picked, and are seen beside a hidden corner too. */
export function writeSpans(shape: SVGElement, spans: readonly (StripeSpan | undefined)[]): void {
  SPAN_ROLES.forEach((spanRole, i) => {
    const span = spans[i]
    const existing = getComponent(shape, spanRole)
    if (!span) {
      existing?.remove()
      return
    }
    const path = existing ?? createSvgElement('path', spanRole, agentName.polyArc)
    const { pathData: d, stroke, strokeWidth } = span
    writeAttributes(path, { fill: NoColor, d, stroke, 'stroke-width': strokeWidth, 'stroke-opacity': 1 })
    if (!existing) shape.insertBefore(path, getComponent(shape, role.core) ?? null)
  })
}
