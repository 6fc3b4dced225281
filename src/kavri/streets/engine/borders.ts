import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord } from '../records'
import { commonPoints } from './crossingPoints'
import { endStretch, type Stretch, stretchBetween } from './hidden'
import {
  bordersOf,
  type CurbReturn,
  findStripe,
  type NetStreet,
  type NetStripe,
  type StreetNet,
  streetKeysOf,
} from './net'
import { boxesMeet, endLines, isInStreet, outlineOf, outwardOf } from './outline'
import { pointOnPath } from './paths'
import type { Place } from './places'
import type { Surroundings } from './planStreet'

/** How far beside a border to look for the pavement of other streets. */
const ASIDE = 0.05

/** Decides where the first or the last stripe of a street is painted. */
export class StreetBorder {
  constructor(
    private readonly street: NetStreet,
    private readonly stripe: NetStripe,
  ) {}

  /** It is hidden inside other streets and beside the curb returns that take its place. */
  computeVisibility(surroundings: Surroundings): Stretch[] {
    const { street, stripe } = this
    const { net, places, extended } = surroundings
    return [
      ...coveredStretches(street, stripe, surroundings),
      ...places.on(street.key, stripe.key).flatMap(roundedOff),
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

/** Two samples tell what covers a stretch: one of them may be where another street just touches it. */
function coveredStretches(street: NetStreet, stripe: NetStripe, { net, places }: Surroundings): Stretch[] {
  const near = net.streets.filter(
    (other) => other !== street && boxesMeet(outlineOf(other).box, stripe.box, ASIDE),
  )
  if (near.length === 0) return []
  const corners = bordersOf(street).flatMap(({ key }) => places.on(street.key, key))
  const hasBridges = corners.some(({ record }) => record.isOverpass)
  const outward = outwardOf(street, stripe.path) * ASIDE
  const coverAt = (at: number) => {
    const outside = pointOnPath(stripe.path, at, outward)
    return near.find(
      (other) =>
        isInStreet(other, outside) &&
        reaches(other, pointOnPath(stripe.path, at, -outward)) &&
        !(hasBridges && passesOver(corners, other, outside)),
    )
  }
  const cuts = cutsOf(stripe, near)
  return cuts.slice(1).flatMap((to, i) => {
    const from = cuts[i]
    const cover = to > from && (coverAt(from + (to - from) / 3) ?? coverAt(to - (to - from) / 3))
    return cover ? { from, to, streetKey: cover.key } : []
  })
}

/** A border changes between covered and free only where it meets a side of another street. Ascending. */
function cutsOf({ path, length }: NetStripe, near: readonly NetStreet[]): number[] {
  const offsets = near
    .flatMap((other) => commonPoints(path, outlineOf(other).sides))
    .map((one) => one.offset0)
  return [0, ...offsets.filter((at) => at > 0 && at < length), length].sort((a, b) => a - b)
}

/** The nearest of a street's corners with the other one knows; if a third street hides them all, any other. */
function passesOver(corners: readonly Place[], other: NetStreet, point: GeomPoint): boolean {
  const shared = corners.filter(({ curbReturn }) => streetKeysOf(curbReturn).includes(other.key))
  const distance = ({ curbReturn }: Place) => curbReturn.apex.distanceSquared(point)
  const nearest = (shared.length > 0 ? shared : corners).reduce((a, b) => (distance(b) < distance(a) ? b : a))
  return nearest.record.isOverpass
}

/** Whether the street comes across a border to the point just inside it, or ends on that border. */
function reaches(street: NetStreet, inside: GeomPoint): boolean {
  if (isInStreet(street, inside)) return true
  const ends = street.isClosed ? [] : endLines(street)
  return ends.some((line) => line.getPointClosest(inside).proximityTest(inside, 2 * ASIDE))
}

/** Between its apex and its setback a curb return takes the border's place. */
function roundedOff({ curbReturn, record }: Place): Stretch[] {
  const { stripes } = curbReturn
  if (stripes.some(({ isOverpass }) => isOverpass)) return []
  const { apexOffset, setbackOffset } = record
  const [from, to] = [Math.min(apexOffset, setbackOffset), Math.max(apexOffset, setbackOffset)]
  return [{ from, to, streetKey: stripes.find((other) => other !== record)?.keyStreet }]
}

/** The end of the stripe into which the setback of a curb return on a connected one reaches. */
function roundedOffFromJoint(
  net: StreetNet,
  { stripes }: CurbReturn,
  { key }: NetStreet,
  stripe: NetStripe,
): Stretch[] {
  if (stripes.some(({ isOverpass }) => isOverpass)) return []
  return stripes.flatMap(({ extendedInfo, keyStreet, keyStripe, setbackOffset }, i): Stretch[] => {
    if (extendedInfo?.streetKey !== key || extendedInfo.stripeKey !== stripe.key) return []
    const isBefore = setbackOffset < 0
    const length = findStripe(net, keyStreet, keyStripe)?.length ?? setbackOffset
    const reach = isBefore ? -setbackOffset : setbackOffset - length
    return [endStretch(stripe, reach, isBefore === extendedInfo.backwards, stripes[1 - i].keyStreet)]
  })
}
