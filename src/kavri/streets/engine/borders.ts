import type { GeomPoint } from '../../utility/GeomPoint'
import { areaAt } from '../areas'
import { commonPoints } from './crossingPoints'
import { endStretch, type Stretch } from './hidden'
import { bordersOf, type CurbReturn, findStripe, type NetStreet, type NetStripe, type StreetNet } from './net'
import { boxesMeet, boxOfLine, endLines, isInStreet, outlineOf } from './outline'
import { pathOf, pointOnPath } from './paths'
import type { Place } from './places'
import type { Surroundings } from './planStreet'

/** How far beside a border to look for the pavement of other streets. */
const ASIDE = 0.05

/** Where a border isn't painted: inside other streets and beside the curb returns that take its place. */
export function hiddenBorder(street: NetStreet, stripe: NetStripe, surroundings: Surroundings): Stretch[] {
  const places = surroundings.places.on(street.key, stripe.key)
  return [
    ...coveredStretches(street, stripe, places, surroundings),
    ...places.flatMap(roundedOff),
    ...surroundings.extended.flatMap((one) => roundedOffFromJoint(surroundings.net, one, street, stripe)),
  ]
}

/** Two samples tell what covers a stretch: one of them may be where another street just touches it. */
function coveredStretches(
  street: NetStreet,
  stripe: NetStripe,
  places: readonly Place[],
  { net, areasAlong }: Surroundings,
): Stretch[] {
  const near = net.streets.filter(
    (other) => other !== street && boxesMeet(outlineOf(other).box, stripe.box, ASIDE),
  )
  if (near.length === 0) return []
  const bridges = areasAlong(street).filter(({ isOverpass }) => isOverpass)
  const outward = stripe === street.stripes[0] ? ASIDE : -ASIDE
  const coverAt = (at: number) => {
    const outside = pointOnPath(stripe.path, at, outward)
    const inside = () => pointOnPath(stripe.path, at, -outward)
    const isBelow = (other: NetStreet) =>
      bridges.length > 0 && areaAt(bridges, inside()) && areaAt(areasAlong(other), inside())?.isUnderpass
    return near.find((other) => isInStreet(other, outside) && reaches(other, inside()) && !isBelow(other))
  }
  const cuts = cutsOf(stripe, places, near)
  return cuts.slice(1).flatMap((to, i) => {
    const from = cuts[i]
    const cover = to > from && (coverAt(from + (to - from) / 3) ?? coverAt(to - (to - from) / 3))
    return cover ? { from, to, streetKey: cover.key } : []
  })
}

/**
 * Where the border may change between covered and free, ascending: at corners, at the ends of other streets,
 * and at bends, where borders that lay on each other part.
 */
function cutsOf({ path, length, box }: NetStripe, places: readonly Place[], near: readonly NetStreet[]) {
  const ends = near.flatMap((other) => (other.isClosed ? [] : endLines(other)))
  const bent = near.flatMap(bordersOf).filter((border) => !path.isStraight() || !border.path.isStraight())
  const lines = [
    ...ends.filter((line) => boxesMeet(boxOfLine(line), box, ASIDE)).map(pathOf),
    ...bent.map((border) => border.path),
  ]
  const offsets = [
    ...places.map(({ record }) => record.apexOffset),
    ...lines.flatMap((line) => commonPoints(path, line)).map(({ offset0 }) => offset0),
  ]
  return [0, ...offsets.filter((at) => at > 0 && at < length), length].sort((a, b) => a - b)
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
