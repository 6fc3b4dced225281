import type { Way } from './joinStreets'
import { lengthOf, type Polyline, pathOf } from './polyline'

/** Inches: a crosswalk and its street share a point of the map. */
const SHARED = 1

/** Whether a bridge hides the crosswalk of a street that runs beneath it. */
export function isBelowBridge(crosswalk: Polyline, streets: readonly Way[]): boolean {
  const middle = pathOf(crosswalk).getPointAtLength(lengthOf(crosswalk) / 2)
  const own = streets.filter(({ line }) =>
    line.some((point) => crosswalk.some((one) => one.distance(point) < SHARED)),
  )
  const levelAt = ({ line, sections }: Way) => {
    const at = pathOf(line).getOffsetsToPoint(middle)!.fromStart
    const bridge = sections.bridge.find(({ start, end }) => start <= at && at <= end)
    return bridge ? (bridge.layer ?? 1) : 0
  }
  const level = Math.max(...own.map(levelAt))
  return (
    own.length > 0 &&
    streets.some(
      (way) =>
        pathOf(way.line).getPointClosest(middle)!.distance(middle) < way.width / 2 && levelAt(way) > level,
    )
  )
}
