import { sectionSpanAt } from '../../../streets/closest'
import { isPaintable } from '../../../streets/patternSections'
import type { StripeAtPoint } from '../../../streets/StreetLike'
import { agentName, CSS, customColor, svgAttr, TransparentColor } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

/**
 * A bar along a path, over a street while something is dragged there. The style sheet keeps it 5 pixels
 * wide at any zoom.
 */
export function highlightAlong(pathData: string, color: string = customColor.dropTarget): SVGElement {
  const path = createSvgElement('path', null, agentName.polyArc)
  writeAttributes(path, {
    class: CSS.stripeSelectionClass,
    d: pathData,
    fill: TransparentColor,
    stroke: color,
  })
  return path
}

export function highlightRegion(pathData: string): SVGElement {
  const path = highlightAlong(pathData, 'red')
  path.setAttribute(svgAttr.strokeLineCap, 'butt')
  return path
}

/** Along the section that was hit; nothing where it can't be painted. */
export function highlightSection({ stripe, part, fromStartPercent }: StripeAtPoint): SVGElement | undefined {
  const line = (part === 'axis' && stripe.axis) || stripe.primary
  const section = sectionSpanAt(line.patterns, fromStartPercent)
  if (!section || !isPaintable(section)) return undefined
  const path = readPolyArc(line.profile)
  const length = path.getLength()
  const stretch = path.stretch(section.startPct * length, section.stopPct * length)
  return stretch.arrSegments.length ? highlightAlong(stretch.getSvgPathData()) : undefined
}
