import { type DirectionOfTravel, directionOfTravel } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { normalizeAngleDeg, toDegrees } from '../../utility/UtilityMath'
import type { TransitionSection } from './layout'
import type { TransitionRegion, TransitionStripe } from './records'

type Section = readonly TransitionSection[]

export const isTransitionStripe = (record?: { __serializedType: string }): record is TransitionStripe =>
  record?.__serializedType === 'stripe'

export const isTransitionRegion = (record?: { __serializedType: string }): record is TransitionRegion =>
  record?.__serializedType === 'lane' || record?.__serializedType === 'divider'

/** Without the intersection areas. */
export const sectionOf = (records: readonly { __serializedType: string }[]): TransitionSection[] =>
  records.filter((record) => isTransitionStripe(record) || isTransitionRegion(record))

const stripesIn = (section: Section) => section.filter(isTransitionStripe)

const lineOf = (section: Section, key: number) =>
  readPolyArc(stripesIn(section).find((stripe) => stripe.key === key)?.primary.profile ?? '')

/** The last region that holds the point: where two overlap, it lies on top. */
export function regionAt(section: Section, point: PointLike): TransitionRegion | undefined {
  return section
    .filter(isTransitionRegion)
    .findLast(
      ({ path }) => path && new GeomPolyArc(readPolyArc(path).arrSegments, true).isPointInShape(point),
    )
}

/** The stripe nearest the point, of those within the proximity of it. */
export function stripeAt(section: Section, point: PointLike, proximity = Number.POSITIVE_INFINITY) {
  let best: { stripe: TransitionStripe; part: 'primary'; fromStartPercent: number } | undefined
  let least = Number.POSITIVE_INFINITY
  for (const stripe of stripesIn(section)) {
    const path = readPolyArc(stripe.primary.profile)
    const offsets = path.getOffsetsToPoint(point)
    if (!offsets) continue
    const { fromStart, fromStartPercent, normal } = offsets
    const isBeside = fromStart >= -proximity && fromStart <= path.getLength() + proximity
    const distance = Math.abs(normal)
    if (!isBeside || distance > proximity || distance >= least) continue
    least = distance
    best = { stripe, part: 'primary', fromStartPercent }
  }
  return best
}

/** The wider of its two ends. */
export function widthOfTransition(section: Section): number {
  const [first, last] = [0, -1].map((index) =>
    readPolyArc(stripesIn(section).at(index)?.primary.profile ?? ''),
  )
  const [a, b, c, d] = [
    first.getPointStart(),
    last.getPointStart(),
    first.getPointStop(),
    last.getPointStop(),
  ]
  return a && b && c && d ? Math.max(a.distance(b), c.distance(d)) : 0
}

/** Whether traffic runs from the start street to the stop street; nothing where there is no direction. */
function runsAlong(normal: number, direction: DirectionOfTravel | undefined): boolean | undefined {
  if (direction !== directionOfTravel.normal && direction !== directionOfTravel.notNormal) return undefined
  return normal <= 0 === (direction === directionOfTravel.normal)
}

/** Degrees: the direction of the lane at the point, between those of its two stripes. */
export function rotationAt(section: Section, point: GeomPoint, isBackwards: boolean): number {
  const stripes = stripesIn(section)
  if (stripes.length < 2) return 0
  const region = regionAt(section, point)
  const [top, bottom] = region
    ? [lineOf(section, region.stripe1), lineOf(section, region.stripe2)]
    : [stripes[0], stripes.at(-1)!].map(({ primary }) => readPolyArc(primary.profile))
  const [above, below] = [top.getPointClosest(point)!, bottom.getPointClosest(point)!]
  const fraction = new GeomLine(above, below).getOffsetsToPoint(point).fromStartPercent
  const share = fraction > 0.75 ? 1 : fraction < 0.25 ? 0 : fraction
  const across = (from: GeomPoint, to: GeomPoint) =>
    toDegrees((from.isEqual(to) ? above : from).AngleFromHorizontal(from.isEqual(to) ? below : to))
  const [first, second] = [across(above, point), across(point, below)]
  const turn = normalizeAngleDeg(second - first + 180) - 180
  const isAgainst = region ? runsWith(region) === false : false
  return normalizeAngleDeg(first + share * turn + 90 + (isBackwards ? 180 : 0) + (isAgainst ? 180 : 0))
}

/** Whether traffic in the region runs from the start street to the stop street. */
export function runsWith(region: TransitionRegion, standard?: DirectionOfTravel): boolean | undefined {
  const { laneTravelDirectionNormalValue: side, travelDir } = region
  return side === undefined ? undefined : runsAlong(side, travelDir || standard)
}

export function lineAcrossTransition(section: Section, point: GeomPoint): GeomLine | undefined {
  const stripes = stripesIn(section)
  return stripes.length > 1 ? lineBetween(section, stripes[0].key, stripes.at(-1)!.key, point) : undefined
}

/** Its direction follows that of travel. */
export function lineAcrossLane(
  section: Section,
  point: GeomPoint,
  isStopBackwards: boolean,
  standard: DirectionOfTravel,
): GeomLine | undefined {
  const region = regionAt(section, point)
  const line = region && lineBetween(section, region.stripe1, region.stripe2, point)
  if (line && (runsWith(region, standard) === true) !== isStopBackwards) line.reverse()
  return line
}

function lineBetween(section: Section, from: number, to: number, point: GeomPoint): GeomLine | undefined {
  const [start, stop] = [from, to].map((key) => lineOf(section, key).getPointClosest(point))
  return start && stop ? new GeomLine(start, stop) : undefined
}
