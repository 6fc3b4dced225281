/*
 * Turns the outline and style of a median cap into an SVG group, and stores in its metadata the
 * keys of the cap and of the street that owns it. The paths in the group share one outline, and
 * the order in which they are appended decides which lies on top.
 */
import type { MedianCap } from '../../../streets/medianCaps'
import { agentName, Color, kvrMeta, role, stripePattern, svgAttr } from '../../../tenum'
import { serializeMetadata } from '../../../utility/UtilitySerialize'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

export const SEPARATOR = 'separator'
export const OWNER_KEY = 'keyStreet'

/**
 * The rounded end of a median. A double stripe is a wide line with a narrow one on it, which has the colour
 * of the median or else of the pavement.
 */
export function createMedianEndcap(
  cap: MedianCap,
  ownerKey?: number,
  strokeWidth = 0,
  pavement: string = Color.white,
): SVGGElement {
  const { d, key, pattern, fillColor, opacity } = cap
  // A missing or NaN opacity becomes 1, while 0 is kept.
  const look = Number.isFinite(opacity) ? opacity : 1
  const element = createSvgElement('g', null, agentName.medianEndcap)
  const curve = (partRole: string, attributes: Parameters<typeof writeAttributes>[1]) => {
    const path = createSvgElement('path', partRole)
    writeAttributes(path, { d, ...attributes })
    element.append(path)
  }
  const isDouble = pattern === stripePattern.doubleSolid && strokeWidth > 0
  curve(role.visibleCore, {
    fill: fillColor ?? 'none',
    'fill-opacity': look,
    ...(isDouble && { [svgAttr.strokeWidth]: 2.5 * strokeWidth, [svgAttr.strokeLineCap]: 'butt' }),
  })
  // For a stroke width of 4 the wide line is 10, the white one 2 and the last one 2.1. The white
  // line keeps the wide one from showing through a translucent colour, and the last is slightly
  // wider to cover its edges.
  if (isDouble) {
    const line = (width: number, stroke: string, opacity: number | undefined) =>
      curve(SEPARATOR, { [svgAttr.strokeWidth]: width, stroke, opacity, fill: 'none' })
    line(strokeWidth / 2, Color.white, 1)
    line(strokeWidth / 2 + 0.1, fillColor ?? pavement, look)
  }
  const numbers = { [kvrMeta.key]: key, [OWNER_KEY]: ownerKey }
  // An undefined key is left out of the metadata altogether, but a key of 0 is kept.
  const known = Object.entries(numbers).filter(([, value]) => typeof value === 'number')
  serializeMetadata(element, { ...Object.fromEntries(known), [kvrMeta.version]: 1 })
  return element
}
