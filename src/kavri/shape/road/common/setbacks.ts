/*
 * Lets the stripes' setbacks at an intersection be dragged and shows them. Handles and dimension
 * lines both take their positions from setbackPlaces, so they agree with each other. A handle
 * carries the side, the stripe key and the area key, and dragSetback reads these back to find the
 * entry that it must replace.
 */
import { cornersOf } from '../../../streets/areas'
import { areasOf, isArea } from '../../../streets/components'
import type { IntersectionAreaRecord, StreetComponent } from '../../../streets/records'
import type { AreaSide } from '../../../streets/setbacks'
import { draggedSetback, setbackPlaces } from '../../../streets/setbacks'
import type { Move } from '../../../streets/stripeDrag'
import { Color, HandleBehavior, svgAttr } from '../../../tenum'
import { roundSceneDistance } from '../../../utility/Measurement'
import { DragHandleDef } from '../../DragHandleDef'
import type { StreetCommon } from '.'
import { dimensionLineBeside } from './dimensionLine'
import { createPath } from './marks'

export function getStripeSetbackHandleDefs(
  street: StreetCommon,
  area: IntersectionAreaRecord,
  handles: DragHandleDef[],
): void {
  // There is one handle for each stripe and side; the id joins both, which keeps the two handles
  // of one stripe apart.
  for (const { side, stripeKey, crossing, end, rotation, reach } of setbackPlaces(street, area))
    handles.push(
      new DragHandleDef({
        idShape: street.getId(),
        idHandle: street._getHandleId(`sb-${stripeKey}-${side}`),
        index: side,
        behavior: HandleBehavior.stripeSetback,
        priority: 0,
        ptUser: end,
        dragStripe: stripeKey,
        dragIndex: area.key,
        roundingFunction: roundSceneDistance,
        ptRoundingRef: String(crossing),
        rotationDeg: rotation,
        dragConstraintPathData: reach.getSvgPathData(),
      }),
    )
}

/** `before` is the list of components as the drag found it. */
export function dragSetback(
  street: StreetCommon,
  before: readonly StreetComponent[],
  handle: DragHandleDef,
  move: Move,
): void {
  const { dragStripe, dragIndex, index } = handle
  // The area is looked up in the list from the start of the drag, because the move is applied to
  // the old setback; with the current record, repeated moves would add up.
  const areaBefore = areasOf(before).find(({ key }) => key === dragIndex)
  const side = index as AreaSide
  const dragged = areaBefore && draggedSetback(street, areaBefore, { side, stripeKey: dragStripe! }, move)
  // Nothing changes if the area was not there at the start or no setback results.
  if (!dragged) return
  street.changeRecord(dragIndex, isArea, ({ stripeSetbacksStart, stripeSetbacksStop }) => {
    // Side 0 is the start and any other side the stop. The fallback list is not stored in the
    // record, so an area without setbacks stays without them.
    const setbacks = (side === 0 ? stripeSetbacksStart : stripeSetbacksStop) ?? []
    const at = setbacks.findIndex(({ key }) => key === dragStripe)
    // Only an existing entry is replaced; a stripe without one is not added.
    if (at >= 0) setbacks[at] = dragged
  })
}

/** Shades a selected intersection, and says how far its stripes stand back. */
export function markArea(street: StreetCommon, marks: SVGElement, area: IntersectionAreaRecord): void {
  const corners = cornersOf(area)
  // An area whose corners cannot be found gets neither shade nor dimension lines.
  if (!corners) return
  const style = { fill: Color.gray, [svgAttr.fillOpacity]: 0.4, [svgAttr.strokeOpacity]: 0 }
  marks.append(createPath(`M${corners.join('L')}Z`, style))
  // Distances are drawn only while the stripes inside the area are suppressed.
  if (area.suppressStripes) appendStripeSetbackDimensionLines(street, marks, area)
}

function appendStripeSetbackDimensionLines(
  street: StreetCommon,
  container: SVGElement,
  area: IntersectionAreaRecord,
): void {
  for (const { crossing, end, line } of setbackPlaces(street, area)) {
    // A place may yield no dimension line, and is then skipped.
    const dimension = dimensionLineBeside(end, crossing, line.getMidPoint())
    if (dimension) container.append(dimension)
  }
}
