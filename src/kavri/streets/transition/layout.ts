import { directionOfTravel, type TransitionType, TransparentColor, transitionType } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import { offsetPath, type StripeEnd, twoArcs } from './curves'
import { type JoinedStreet, stripeWithKey } from './joinedStreet'
import {
  type ConnectionItem,
  connectionsOf,
  regionsBetween,
  type StripeConnection,
  type TransitionRegion,
  type TransitionStripe,
} from './records'

/** The stripes of a transition from left to right, and a region between any two. */
export type TransitionSection = TransitionStripe | TransitionRegion

export function layOutTransition(
  items: readonly ConnectionItem[],
  start: JoinedStreet,
  stop: JoinedStreet,
  core: GeomPolyArc,
  type: TransitionType,
  newKey: () => number,
): TransitionSection[] {
  const links = connectionsOf(items).flatMap((connection): Link[] => {
    const from = endOf(start, connection.stripeStartKey)
    const to = endOf(stop, connection.stripeStopKey)
    return from && to ? [{ connection, from, to }] : []
  })
  const stripes = links.map(({ connection, from, to }) => {
    if (type !== transitionType.offsetArc) return stripeOf(connection, twoArcs(from, to), null)
    const { path, pathInfo } = offsetPath(core, from, to, connection.pathInfo)
    return stripeOf(connection, path, pathInfo)
  })
  const regions = regionsBetween(items)
  return stripes.flatMap((stripe, i): TransitionSection[] => {
    if (i === 0) return [stripe]
    const before = stripes[i - 1]
    const region = regions.find(({ stripe1, stripe2 }) => stripe1 === before.key && stripe2 === stripe.key)
    return [regionBetween(before, stripe, region ?? emptyRegion(before, stripe, newKey())), stripe]
  })
}

/** A connection with the two stripes that it joins. */
interface Link {
  connection: StripeConnection
  from: StripeEnd
  to: StripeEnd
}

function endOf(street: JoinedStreet, key: number): StripeEnd | undefined {
  const profile = stripeWithKey(street, key)?.primary.profile
  const segment = readPolyArc(profile ?? '').arrSegments.at(street.atStart ? 0 : -1)
  return segment && { segment, atStart: street.atStart }
}

function stripeOf(
  { key, divider, patterns, width, color }: StripeConnection,
  path: GeomPolyArc,
  pathInfo: TransitionStripe['pathInfo'],
): TransitionStripe {
  const primary = { profile: path.getSvgPathData(), patterns: structuredClone(patterns) }
  return { __serializedType: 'stripe', key, divider, primary, pathInfo, width, color }
}

function emptyRegion({ key: stripe1 }: TransitionStripe, { key: stripe2 }: TransitionStripe, key: number) {
  const travelDir = directionOfTravel.normal
  return { key, travelDir, stripe1, stripe2, color: TransparentColor, opacity: 1 }
}

/** A divider where both stripes are those of one. */
function regionBetween(
  before: TransitionStripe,
  after: TransitionStripe,
  region: Omit<TransitionRegion, '__serializedType'>,
): TransitionRegion {
  const path = outlineBetween(before.primary.profile, after.primary.profile)
  return before.divider && after.divider
    ? { ...region, __serializedType: 'divider', path, divider: before.divider }
    : { ...region, __serializedType: 'lane', path, divider: undefined }
}

/** Path data: along the one stripe and back along the other. */
export function outlineBetween(first: string, second: string): string {
  const [there, back] = [readPolyArc(first), readPolyArc(second).clone()]
  back.reverse()
  const texts = back.arrSegments.map((segment) => segment.getSegmentPathData())
  const across = (from: GeomPolyArc, to: GeomPolyArc) => {
    const [stop, start] = [from.getPointStop(), to.getPointStart()]
    return !stop || !start || stop.isEqual(start) ? '' : `L${start}`
  }
  const parts = [there.getSvgPathData(), across(there, back), ...texts, across(back, there)]
  return parts.filter(Boolean).join(' ') + 'Z'
}
