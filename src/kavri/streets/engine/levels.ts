import type { GeomPoint } from '../../utility/GeomPoint'
import { goesOn, type NetStreet, type StreetNet } from './net'
import { isInStreet } from './outline'
import { pointOnPath } from './paths'

/** How high map data have the street at the point: 0 on the ground, more on a bridge, less in a tunnel. */
export function levelAt({ axis, hints }: Pick<NetStreet, 'axis' | 'hints'>, point: GeomPoint): number {
  if (!hints?.bridgeSections.length && !hints?.tunnelSections.length) return 0
  const at = axis.getOffsetsToPoint(point)?.fromStart ?? Number.NaN
  const holds = ({ start, end }: { start: number; end: number }) => start <= at && at <= end
  const bridge = hints.bridgeSections.find(holds)
  if (bridge) return Math.max(1, bridge.layer ?? 1)
  return hints.tunnelSections.some(holds) ? -1 : 0
}

/** The street with its joints, and what they join it to. */
export function roadOf({ byKey }: Pick<StreetNet, 'byKey'>, street: NetStreet): NetStreet[] {
  const next = ({ connected }: NetStreet) => connected.flatMap(({ key }) => byKey.get(key) ?? [])
  const joints = next(street)
  return [...new Set([street, ...joints, ...joints.flatMap(next)])]
}

/** Whether the road of the street begins or ends in that of the other one. */
export function leaves(net: Pick<StreetNet, 'byKey'>, street: NetStreet, other: NetStreet): boolean {
  const [own, its] = [street, other].map((one) => roadOf(net, one))
  return own.some((part) => its.some((one) => !own.includes(one) && endsNear(part, one)))
}

/** Inches: a street that ends between two others belongs to both. */
const NEAR = 24

/** An end at a joint is none: the road goes on there. */
function endsNear(street: NetStreet, other: NetStreet): boolean {
  const { axis, isClosed } = street
  if (isClosed) return false
  const joints = goesOn(street)
  const ends = [0, axis.getLength()].filter((_, i) => !joints[i])
  return ends.some((end) => [NEAR, -NEAR].some((more) => isInStreet(other, pointOnPath(axis, end + more))))
}
