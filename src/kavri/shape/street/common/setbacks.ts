/*
 * Offers drag handles for the ends of stripes beside an intersection, and dimension lines that
 * show how far those ends lie from the crossing. Both methods take their places from setbackPlaces
 * for the same area, so a handle and its dimension line agree on the end point.
 */
import type { IntersectionAreaRecord } from '../../../streets/records'
import type { ConnectedStripe } from '../../../streets/StreetLike'
import { setbackPlaces } from '../../../streets/setbacks'
import { HandleBehavior } from '../../../tenum'
import { roundSceneDistance } from '../../../utility/Measurement'
import { DragHandleDef } from '../../DragHandleDef'
import { dimensionLineBeside } from './dimensionLine'
import { StreetPasses } from './passes'

/** Where the inner stripes end beside an intersection. */
export abstract class StreetSetbacks extends StreetPasses {
  abstract getConnectedStripeAtStart(stripeKey: number): ConnectedStripe | undefined
  abstract getConnectedStripeAtEnd(stripeKey: number): ConnectedStripe | undefined

  /**
   * Adds to the caller's list. The id joins stripe key and side, which keeps the handles of one
   * stripe on different sides apart. The drag is bound to the path of `reach`, and its rounding
   * refers to the crossing.
   */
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

  appendStripeSetbackDimensionLines(container: SVGElement, area: IntersectionAreaRecord): void {
    for (const { crossing, end, line } of setbackPlaces(this, area)) {
      const dimension = dimensionLineBeside(end, crossing, line.getMidPoint())
      // Some places may yield no dimension line, and these are skipped.
      if (dimension) container.append(dimension)
    }
  }
}
