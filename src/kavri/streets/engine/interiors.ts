import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord, StripeSetback } from '../records'
import { endStretch, type Stretch, stretchBetween, withoutShortGaps } from './hidden'
import { bordersOf, type NetStreet, type NetStripe, type StreetNet } from './net'
import { boxesMeet, isInStreet, outlineOf } from './outline'
import { bridgeEnds, cornersAlong, coveredStretches, offsetsAt, passesOver } from './passing'
import { aheadOf, pointOnPath } from './paths'
import type { Surroundings } from './planStreet'
import type { SharedPavement } from './sharedPavement'

/** Decides where a lane line is painted. */
export class StreetInteriorStripe {
  constructor(
    private readonly street: NetStreet,
    private readonly stripe: NetStripe,
    private readonly shared: SharedPavement,
  ) {}

  /** It is hidden in the areas that say so, where such an area reaches over a joint, and under bridges. */
  computeVisibility(surroundings: Surroundings): Stretch[] {
    const { net, areasAlong } = surroundings
    const { street, stripe } = this
    const hiding = areasAlong(street).filter(({ suppressStripes }) => suppressStripes)
    const stretches = [
      ...hiding.map((area) => stretchIn(street, area, stripe)),
      ...fromJoints(net, street, stripe, areasAlong),
      ...underBridges(street, stripe, surroundings),
      ...this.shared.stretchesOf(stripe),
    ]
    return withoutShortGaps(stretches, net.settings.interiorStripeSegmentMin)
  }

  /** The line that a turn bay leaves keeps the stop setback on both sides of an area. */
  computeAxisVisibility(axis: GeomPolyArc, area: IntersectionAreaRecord): Stretch {
    const setback = area.stripeSetbacksStop?.find(({ key }) => key === this.stripe.key)?.offset ?? 0
    return stretchBetween(axis, area.edgeStart, area.edgeStop, area.isUnderpass ? 0 : setback)
  }
}

/** Where the lane line isn't painted because of the area; a loop's stretch may go on behind the path's end. */
export function stretchIn(
  street: NetStreet,
  area: IntersectionAreaRecord,
  { key, path, length }: NetStripe,
): Stretch {
  const from = endIn(area, area.stripeSetbacksStart, key, 1) ?? 0
  const stop = endIn(area, area.stripeSetbacksStop, key, -1) ?? length
  const to = path.isClosed ? aheadOf(path, from, stop, roundsOf(street, area)) : stop
  return { from: Math.min(from, to), to: Math.max(from, to) }
}

/** The part of a loop that the area takes up. */
function roundsOf(street: NetStreet, { edge1 = '', edge2 = '' }: IntersectionAreaRecord): number {
  const [first, last] = bordersOf(street)
  return (readPolyArc(edge1).getLength() + readPolyArc(edge2).getLength()) / (first.length + last.length)
}

/** Under a bridge the lines are hidden just as far as the bridge reaches. */
function endIn(
  { isUnderpass }: IntersectionAreaRecord,
  setbacks: readonly StripeSetback[] | undefined,
  key: number,
  direction: 1 | -1,
): number | undefined {
  const setback = setbacks?.find((one) => one.key === key)
  if (setback?.fromStart === undefined) return undefined
  return setback.fromStart + (isUnderpass ? direction * setback.offset : 0)
}

/** Mostly an area hides as much; not where bridges overlap, or one runs along the street. */
function underBridges(street: NetStreet, stripe: NetStripe, surroundings: Surroundings): Stretch[] {
  const bridges = surroundings.bridges.filter(
    (other) => other !== street && boxesMeet(outlineOf(other).box, stripe.box),
  )
  if (bridges.length === 0) return []
  const corners = cornersAlong(street, surroundings.places)
  const isUnder = (bridge: NetStreet, point: GeomPoint) =>
    passesOver(bridge, street, point, corners, surroundings) &&
    !passesOver(street, bridge, point, corners, surroundings)
  const coverAt = (at: number) => {
    const point = pointOnPath(stripe.path, at)
    return bridges.find((bridge) => isInStreet(bridge, point) && isUnder(bridge, point))
  }
  const ends = bridges.flatMap((bridge) => bridgeEnds(bridge, surroundings))
  return coveredStretches(stripe, bridges, coverAt, offsetsAt(stripe, ends)).map(({ from, to }) => ({
    from,
    to,
  }))
}

function fromJoints(
  { byKey }: StreetNet,
  { key, connected }: NetStreet,
  stripe: NetStripe,
  areasOf: (street: NetStreet) => readonly IntersectionAreaRecord[],
): Stretch[] {
  const areas = connected.flatMap((joint) => {
    const other = byKey.get(joint.key)
    return other ? areasOf(other).filter(({ suppressStripes }) => suppressStripes) : []
  })
  const setbacks = areas.flatMap((area) => [
    ...(area.stripeSetbacksStart ?? []),
    ...(area.stripeSetbacksStop ?? []),
  ])
  return setbacks.flatMap(({ extraOffset, otherStripe }): Stretch[] => {
    if (!extraOffset || otherStripe?.streetKey !== key || otherStripe.key !== stripe.key) return []
    return [endStretch(stripe, Math.abs(extraOffset), extraOffset < 0 === otherStripe.backwards)]
  })
}
