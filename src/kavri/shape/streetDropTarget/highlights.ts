import type { StripeRecord } from '../../streets/records'
import type { StreetLike, StripeAtPoint } from '../../streets/StreetLike'
import { agentName, Color, svgAttr } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { createSvgElement } from '../../utility/UtilitySvg'
import { writeAttributes } from '../elements'
import type { ShapeAgent } from '../types'

interface StripeHighlight {
  primary?: SVGElement
  axis?: SVGElement
}

/** What streets show of themselves while something is dragged over them; transitions only know stripes. */
interface Highlighting {
  _getStripeHitTestProximity(): number
  _getStripeHighlightSegmentElem(hit: StripeAtPoint): SVGElement | undefined
  _getPrimaryStripeHighlightElem(stripe: StripeRecord): SVGElement | undefined
  _getAxiStripeHighlightElem(stripe: StripeRecord): SVGElement | undefined
  _getDividerStripeHighlightElem(point: GeomPoint): SVGElement | undefined
  _getLaneHighlight(point: GeomPoint): SVGElement | undefined
  _getClosestShoulderHighlightElem(point: GeomPoint): StripeHighlight
  _getShoulderHighlightElems(): { first?: StripeHighlight; last?: StripeHighlight }
  getLaneCount(): number
  getRegionCount(): number
  getRegionClosest(point: GeomPoint): { __serializedType: string } | undefined
}

export type HighlightedStreet = ShapeAgent & StreetLike & Partial<Highlighting>

export interface DraggedCommand {
  /** The drag type of the library item. */
  type: string
  command: string
  argument: string
  point: GeomPoint
  /** At the point, in the order in which they are asked. */
  streets: readonly HighlightedStreet[]
  /** How near a stripe must be, in inches. */
  reach: number
}

/** What a drop at the point would change. */
export function dropHighlights(drag: DraggedCommand): SVGElement[] {
  const shown = makers[drag.type]?.(drag) ?? []
  return shown.filter((element) => !!element)
}

type Shown = (SVGElement | undefined)[]

const bothLines = ({ primary, axis }: StripeHighlight = {}): Shown => [primary, axis]

/** The first street at the point; transitions take neither lanes nor names. */
function firstStreet({ streets: [first] }: DraggedCommand): HighlightedStreet | undefined {
  return first?.getAgentName() === agentName.street ? first : undefined
}

const makers: Readonly<Record<string, (drag: DraggedCommand) => Shown>> = {
  stripeCmd({ streets, command, argument, point, reach }) {
    for (const street of streets) {
      const hit = street.getStripeInProximity(point, reach)
      const accepts = hit && street.isDropTarget(command, argument, point)
      const section = accepts && street._getStripeHighlightSegmentElem?.(hit)
      if (section) return [section]
    }
    return []
  },
  streetCmd({ streets, command, argument, point }) {
    const street = streets.find((one) => one.isDropTarget(command, argument, point))
    const reach = (street?.getStreetWidth() ?? 0) + (street?._getStripeHitTestProximity?.() ?? 0)
    const stripe = street?.getStripeInProximity(point, reach)?.stripe
    if (!street || !stripe) return []
    return [street._getPrimaryStripeHighlightElem?.(stripe), street._getAxiStripeHighlightElem?.(stripe)]
  },
  dividerCmd: (drag) => [firstStreet(drag)?._getDividerStripeHighlightElem?.(drag.point)],
  deleteRegionCmd(drag) {
    const street = firstStreet(drag)
    return street && canRemoveRegion(street, drag.point) ? [street._getLaneHighlight?.(drag.point)] : []
  },
  addShoulderCmd: (drag) => bothLines(firstStreet(drag)?._getClosestShoulderHighlightElem?.(drag.point)),
  addShouldersCmd(drag) {
    const { first, last } = firstStreet(drag)?._getShoulderHighlightElems?.() ?? {}
    return [...bothLines(first), ...bothLines(last)]
  },
  labelstreet(drag) {
    const street = firstStreet(drag)
    return street?.isDropTarget('addText', 'street', drag.point) ? [wholeStreet(street)] : []
  },
}

/** The only lane of a street stays. */
function canRemoveRegion(street: HighlightedStreet, point: GeomPoint): boolean {
  if ((street.getLaneCount?.() ?? 0) > 1) return true
  const hasOthers = (street.getRegionCount?.() ?? 0) > 1
  return hasOthers && street.getRegionClosest?.(point)?.__serializedType !== 'lane'
}

function wholeStreet(street: StreetLike): SVGElement {
  const path = createSvgElement('path', null, agentName.polyArc)
  writeAttributes(path, {
    d: street.getAxisPath().getSvgPathData(),
    fill: 'none',
    stroke: Color.gray,
    [svgAttr.strokeWidth]: street.getStreetWidth(),
    [svgAttr.strokeOpacity]: 0.25,
    [svgAttr.strokeLineCap]: 'butt',
  })
  return path
}
