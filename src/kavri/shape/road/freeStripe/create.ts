import { agentName, role, svgAttr } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { UserSettings } from '../../../utility/UserSettings'
import { createSvgElement, setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { createLine } from '../../basic/polyArc/create'
import { writeAttributes } from '../../elements'

/** A road stripe along the line, on no street. Without a stop, it is still to be drawn. */
export function createFreeStripeShape(ptStart: PointLike, ptStop?: PointLike | null): SVGGElement {
  const stripe = createSvgElement('g', null, agentName.freeStripe)
  const path = createLine(ptStart, ptStop, role.core)
  setShapeStrokeSelectionLine(path)
  stripe.append(path)
  writeAttributes(stripe, {
    [svgAttr.strokeWidth]: UserSettings.getSettingInStdU('stripeWidth'),
    [svgAttr.strokeLineCap]: 'butt',
  })
  return stripe
}
