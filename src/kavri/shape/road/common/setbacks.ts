import { cornersOf } from '../../../streets/areas'
import { areasOf } from '../../../streets/components'
import type { IntersectionAreaRecord, StreetComponent } from '../../../streets/records'
import type { ConnectedStripe } from '../../../streets/StreetLike'
import { type AreaSide, draggedSetback, setbackPlaces } from '../../../streets/setbacks'
import type { Move } from '../../../streets/stripeDrag'
import { Color, HandleBehavior, svgAttr } from '../../../tenum'
import { roundSceneDistance } from '../../../utility/Measurement'
import { DragHandleDef } from '../../DragHandleDef'
import { dimensionLineBeside } from './dimensionLine'
import { createPath } from './marks'
import { StreetPasses } from './passes'

/** Where the inner stripes end beside an intersection. */
export abstract class StreetSetbacks extends StreetPasses {
  abstract getConnectedStripeAtStart(stripeKey: number): ConnectedStripe | undefined
  abstract getConnectedStripeAtEnd(stripeKey: number): ConnectedStripe | undefined

  getStripeSetbackHandleDefs(area: IntersectionAreaRecord, handles: DragHandleDef[]): void {
    for (const { side, stripeKey, crossing, end, rotation, reach } of setbackPlaces(this, area))
      handles.push(
        new DragHandleDef({
          idShape: this.getId(),
          idHandle: this._getHandleId(`sb-${stripeKey}-${side}`),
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
  protected dragSetback(before: readonly StreetComponent[], handle: DragHandleDef, move: Move): void {
    const { dragStripe, dragIndex, index } = handle
    const areaBefore = areasOf(before).find(({ key }) => key === dragIndex)
    const area = this.findArea(dragIndex)
    const side = index as AreaSide
    const dragged = areaBefore && draggedSetback(this, areaBefore, { side, stripeKey: dragStripe! }, move)
    const setbacks = side === 0 ? area?.stripeSetbacksStart : area?.stripeSetbacksStop
    const at = setbacks?.findIndex(({ key }) => key === dragStripe) ?? -1
    if (!dragged || !setbacks || at < 0) return
    setbacks[at] = dragged
    this.setComponents(this.getComponents())
  }

  /** Shades a selected intersection, and says how far its stripes stand back. */
  protected markArea(marks: SVGElement, area: IntersectionAreaRecord): void {
    const corners = cornersOf(area)
    if (!corners) return
    const style = { fill: Color.gray, [svgAttr.fillOpacity]: 0.4, [svgAttr.strokeOpacity]: 0 }
    marks.append(createPath(`M${corners.join('L')}Z`, style))
    if (area.suppressStripes) this.appendStripeSetbackDimensionLines(marks, area)
  }
  appendStripeSetbackDimensionLines(container: SVGElement, area: IntersectionAreaRecord): void {
    for (const { crossing, end, line } of setbackPlaces(this, area)) {
      const dimension = dimensionLineBeside(end, crossing, line.getMidPoint())
      if (dimension) container.append(dimension)
    }
  }
}
