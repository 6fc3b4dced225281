import { guideSize } from '../../../tenum'
import type { PointLike } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { getSnapPixels } from '../../../utility/GeomScreen'
import {
  currentUom,
  oneCentimeter,
  oneFoot,
  oneMeter,
  oneTenthFoot,
  uoms,
} from '../../../utility/Measurement'
import type { Offset } from '../../../walls/lines'
import type { Plan } from '../../../walls/Plan'
import { kavri } from '../../engine'

// What depends on the zoom, in inches.

export const pixels = (count: number) => count * kavri.diagramManager.getUserUnitsPerPixel()

export const snapDistance = () => pixels(getSnapPixels())

/** Within which walls that are dragged or dropped snap. */
export const wallSnapProximity = () => 2 * snapDistance()

export const shortestWall = (depth: number) => Math.max(1.1 * depth, pixels(12))

/** How far guide lines reach: a little beyond the walls and the point. */
export function guideClipBox({ box }: Plan, point?: PointLike): GeomRect {
  const clip = box ?? new GeomRect(point)
  const margin = pixels(guideSize.guidelineBoxInflatePixels)
  return (point ? clip.IncludePoint(point) : clip).InflateRect(margin, margin)
}

/** An arrow key moves a part of a building by a small step of the unit, with the Shift key by a foot or a metre. */
export function toMeasurementIncrement({ cx, cy }: Offset): Offset {
  const isMetric = currentUom === uoms.meters
  const small = isMetric ? oneCentimeter : currentUom === uoms.feetAndTenths ? oneTenthFoot : 1
  const steps = [0, small, isMetric ? oneMeter : oneFoot]
  const step = (move: number) => Math.sign(move) * steps[Math.min(2, Math.round(Math.abs(move) / pixels(1)))]
  return { cx: step(cx), cy: step(cy) }
}
