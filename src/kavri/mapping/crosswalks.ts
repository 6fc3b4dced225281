import { levelAt } from '../streets/engine/levels'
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
  const levelOf = ({ line, sections }: Way) =>
    levelAt(
      { axis: pathOf(line), hints: { bridgeSections: sections.bridge, tunnelSections: sections.tunnel } },
      middle,
    )
  const level = Math.max(...own.map(levelOf))
  return (
    own.length > 0 &&
    streets.some(
      (way) =>
        pathOf(way.line).getPointClosest(middle)!.distance(middle) < way.width / 2 && levelOf(way) > level,
    )
  )
}
