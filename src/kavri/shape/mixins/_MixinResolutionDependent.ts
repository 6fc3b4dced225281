/*
 * Recalculates parts sized in points whenever the relation between user units and pixels matters:
 * once initialization has succeeded, on request, and before the shape is stored. Each time,
 * forceResolutionChange builds a pair of converters for one resolution and hands them to
 * onResolutionChange. A shape overrides that hook to resize its parts.
 */
import { displayPxPerPt } from '../../tenum'
import { convertPointsToUserUnits, convertUserUnitsToPoints } from '../../utility/Utility'
import { kavri } from '../engine'
import { mixin } from '../mixin'
import type { _ShapeBase, PointsToUnits, StoreArguments } from '../ShapeBase'
import type { WithLifeCycle } from './_MixinLifeCycle'

/** Parts of the shape have sizes in points: they keep them at every zoom and in every output. */
export interface WithResolutionDependent {
  onResolutionChange(toUserUnits: PointsToUnits, toPoints: (userUnits: number) => number): void
  forceResolutionChange(unitsPerPixel?: number, pixelsPerPoint?: number): void
  beforeStore(...output: StoreArguments): void
}

export const _MixinResolutionDependent = mixin<WithResolutionDependent, _ShapeBase & WithLifeCycle>(
  [],
  (Base) => {
    abstract class ResolutionDependent extends Base implements WithResolutionDependent {
      override onResolutionChange(_toUserUnits: PointsToUnits, _toPoints: (userUnits: number) => number) {}

      /**
       * An argument passed as undefined also takes its default, which is how beforeStore falls
       * back to the current zoom and the display's points.
       */
      forceResolutionChange(
        unitsPerPixel = kavri.diagramManager.getUserUnitsPerPixel(),
        pixelsPerPoint: number = displayPxPerPt,
      ) {
        this.onResolutionChange(
          (points, minimum) => convertPointsToUserUnits(points, unitsPerPixel, pixelsPerPoint, minimum),
          (userUnits) => convertUserUnitsToPoints(userUnits, unitsPerPixel, pixelsPerPoint),
        )
      }

      override initComplete() {
        const succeeded = super.initComplete()
        // Comes after the other completion steps, and only if they succeeded, so the hook finds a
        // finished shape.
        if (succeeded) this.forceResolutionChange()
        return succeeded
      }
      override isReadyToStore() {
        // The sizes fit the current zoom until beforeStore has recalculated them for the output.
        return false
      }
      override beforeStore(...output: StoreArguments) {
        super.beforeStore?.(...output)
        const [, , options, unitsPerPixel] = output
        this.forceResolutionChange(unitsPerPixel, options?.pxPerPt)
      }
    }
    return ResolutionDependent
  },
)
