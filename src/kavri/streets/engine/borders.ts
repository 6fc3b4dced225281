import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord } from '../records'
import { endStretch, type Stretch, stretchBetween } from './hidden'
import {
  type CurbReturn,
  findStripe,
  type NetStreet,
  type NetStripe,
  pavedBorderOf,
  type StreetNet,
} from './net'
import { boxesMeet, endLines, isInBox, isInStreet, outlineOf, outwardOf } from './outline'
import { areOpposed, bridgeEnds, cornersAlong, coveredStretches, passesOver } from './passing'
import { pointOnPath } from './paths'
import type { Place } from './places'
import type { Surroundings } from './planStreet'
import { isAtSeam, seamAt, stretchOfSeam } from './seams'

/** How far beside a border to look for the pavement of other streets. */
const ASIDE = 0.05
/** How far inside it to look for the street's own areas. */
const INSIDE = 1

/** Decides where the first or the last stripe of a street is painted. */
export class StreetBorder {
  constructor(
    private readonly street: NetStreet,
    private readonly stripe: NetStripe,
  ) {}

  /** It is hidden inside other streets and beside the curb returns that take its place. */
  computeVisibility(surroundings: Surroundings): Stretch[] {
    const { street, stripe } = this
    const { net, places, extended, areasAlong } = surroundings
    const besideCorner = (place: Place) => {
      const seam = isAtSeam(place.curbReturn) ? seamAt(net, place.curbReturn) : undefined
      return seam?.border === stripe ? stretchOfSeam(net, seam, areasAlong) : roundedOff(place)
    }
    return [
      ...unpaved(street, stripe),
      ...inOtherStreets(street, stripe, surroundings),
      ...places.on(street.key, stripe.key).flatMap(besideCorner),
      ...extended.flatMap((one) => roundedOffFromJoint(net, one, street, stripe)),
    ]
  }

  /** The line that a turn bay leaves is a lane line, hidden as far as an area reaches. */
  computeAxisVisibility(
    axis: GeomPolyArc,
    { edgeStart, edgeStop, border1, border2 }: IntersectionAreaRecord,
  ): Stretch {
    return stretchBetween(axis, edgeStart && border1, edgeStop && border2, 0)
  }
}

/** What a street that ends at a slant has beyond the street that it ends in. */
function unpaved(street: NetStreet, stripe: NetStripe): Stretch[] {
  const { from, to } = pavedBorderOf(street, stripe)
  return [
    { from: 0, to: from },
    { from: to, to: stripe.length },
  ].filter((stretch) => stretch.from < stretch.to)
}

function inOtherStreets(street: NetStreet, stripe: NetStripe, surroundings: Surroundings): Stretch[] {
  const { net, places } = surroundings
  const near = net.streets.filter(
    (other) => other !== street && boxesMeet(outlineOf(other).box, stripe.box, ASIDE),
  )
  const corners = cornersAlong(street, places)
  const isBridge = surroundings.bridges.includes(street)
  const outward = outwardOf(street, stripe.path)
  const isOver = (other: NetStreet, at: number) =>
    passesOver(street, other, pointOnPath(stripe.path, at, -outward * INSIDE), corners, surroundings)
  const boxes = near.map((other) => outlineOf(other).box)
  const coverAt = (at: number) => {
    const outside = pointOnPath(stripe.path, at, outward * ASIDE)
    return near.find(
      (other, i) =>
        isInBox(boxes[i], outside) &&
        isInStreet(other, outside) &&
        !areOpposed(street, other, outside) &&
        reaches(other, pointOnPath(stripe.path, at, -outward * ASIDE)) &&
        !(isBridge && isOver(other, at)),
    )
  }
  const ends = bridgeEnds(street, surroundings).flatMap(({ arrSegments }) =>
    arrSegments.flatMap(({ ptStart, ptStop }) => [ptStart, ptStop]),
  )
  const cuts = ends.flatMap((end) => {
    const offsets = stripe.path.getOffsetsToPoint(end)
    return offsets && Math.abs(offsets.normal) < street.width / 2 ? offsets.fromStart : []
  })
  // Behind a bend a lane may turn off across the other direction.
  const bends = street.oneWay
    ? street.axis.arrSegments.map(({ ptStart }) => stripe.path.getOffsetsToPoint(ptStart)!.fromStart)
    : []
  // Beyond its pavement the border is hidden anyway, whatever lies there.
  const paved = pavedBorderOf(street, stripe)
  return coveredStretches(stripe, near, coverAt, [...cuts, ...bends, paved.from, paved.to]).filter(
    ({ from, to }) => from >= paved.from && to <= paved.to,
  )
}

/** Whether the street comes across a border to the point just inside it, or ends on that border. */
function reaches(street: NetStreet, inside: GeomPoint): boolean {
  if (isInStreet(street, inside)) return true
  const ends = street.isClosed ? [] : endLines(street)
  return ends.some((line) => line.getPointClosest(inside).proximityTest(inside, 2 * ASIDE))
}

/** Between its apex and its setback a curb return takes the border's place, unless the user has hidden it. */
function roundedOff({ curbReturn, record }: Place): Stretch[] {
  const { stripes, isHidden } = curbReturn
  if (isHidden || stripes.some(({ isOverpass }) => isOverpass)) return []
  const { apexOffset, setbackOffset } = record
  const [from, to] = [Math.min(apexOffset, setbackOffset), Math.max(apexOffset, setbackOffset)]
  return [{ from, to, streetKey: stripes.find((other) => other !== record)?.keyStreet }]
}

/** The end of the stripe into which the setback of a curb return on a connected one reaches. */
function roundedOffFromJoint(
  net: StreetNet,
  { stripes, isHidden }: CurbReturn,
  { key }: NetStreet,
  stripe: NetStripe,
): Stretch[] {
  if (isHidden || stripes.some(({ isOverpass }) => isOverpass)) return []
  return stripes.flatMap(({ extendedInfo, keyStreet, keyStripe, setbackOffset }, i): Stretch[] => {
    if (extendedInfo?.streetKey !== key || extendedInfo.stripeKey !== stripe.key) return []
    const isBefore = setbackOffset < 0
    const length = findStripe(net, keyStreet, keyStripe)?.length ?? setbackOffset
    const reach = isBefore ? -setbackOffset : setbackOffset - length
    return [endStretch(stripe, reach, isBefore === extendedInfo.backwards, stripes[1 - i].keyStreet)]
  })
}
