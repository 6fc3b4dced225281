import { readPolyArc } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import { isPaintable } from './patternSections'
import type { StripeRecord } from './records'

/**
 * Number of the section that a click on the stripe picks; the primary ones come first. None on a stripe
 * that is all of one piece.
 */
export function sectionNumberAt(stripe: StripeRecord, point: PointLike): number | undefined {
  const { primary, axis } = stripe
  if (primary.patterns.length === 1 && (axis?.patterns.length ?? 1) === 1) return undefined
  const onPrimary = readPolyArc(primary.profile).getOffsetsToPoint(point)
  const onAxis = axis && readPolyArc(axis.profile).getOffsetsToPoint(point)
  if (!onPrimary) return undefined
  const isNearerAxis = onAxis && Math.abs(onAxis.normal) < Math.abs(onPrimary.normal)
  const [line, { fromStartPercent }, first] = isNearerAxis
    ? [axis, onAxis, primary.patterns.length]
    : [primary, onPrimary, 0]
  const index = line.patterns.findLastIndex(
    (section) => isPaintable(section) && section.startPct < fromStartPercent,
  )
  return index < 0 ? undefined : first + index
}
