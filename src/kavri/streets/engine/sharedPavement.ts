import type { GeomPoint } from '../../utility/GeomPoint'
import { areaAt, curbReturnKeys } from '../areas'
import type { IntersectionAreaRecord } from '../records'
import { crossingPoints } from './crossingPoints'
import { groupedBy } from './grouped'
import { type Stretch, stretchBetween } from './hidden'
import { leaves, roadOf } from './levels'
import { areJoined, type CurbReturn, type NetStreet, type NetStripe, streetKeysOf } from './net'
import { boxesMeet, isInStreet, outlineOf } from './outline'
import { bridgeEnds, cornersAlong, coveredStretches, offsetsAt, passesOver, runAlong } from './passing'
import { pointOnPath } from './paths'
import type { Place } from './places'
import type { Surroundings } from './planStreet'

/** Degrees: where directions differ by less, the lanes of two streets lie beside each other. */
const BESIDE = 3

/**
 * In the middle of a large junction, where no area reaches, and where roads fork, streets lie in one another.
 * There the lane lines of one of them, or of both, give way.
 */
export class SharedPavement {
  private readonly corners: readonly Place[]
  private readonly byKey: ReadonlyMap<number, CurbReturn>
  /** By the key of the other street. */
  private readonly cornersWith: ReadonlyMap<number, readonly Place[]>
  private readonly areas: readonly IntersectionAreaRecord[]
  /** By the keys of its corners. */
  private readonly areaWith: ReadonlyMap<number, IntersectionAreaRecord>
  /** Those to which the street gives way. */
  private readonly others: readonly NetStreet[]

  constructor(
    private readonly street: NetStreet,
    private readonly surroundings: Surroundings,
  ) {
    const { net, areasAlong, places } = surroundings
    this.corners = cornersAlong(street, places)
    this.byKey = new Map(this.corners.map(({ curbReturn }) => [curbReturn.key, curbReturn]))
    this.cornersWith = groupedBy(this.corners, ({ curbReturn }) => {
      const [one, other] = streetKeysOf(curbReturn)
      return one === street.key ? other : one
    })
    this.areas = areasAlong(street)
    this.areaWith = new Map(this.areas.flatMap((area) => curbReturnKeys(area).map((key) => [key, area])))
    const { box } = outlineOf(street)
    this.others = net.streets.filter(
      (other) =>
        other !== street &&
        boxesMeet(outlineOf(other).box, box) &&
        !areJoined(street, other) &&
        !this.isSettled(other) &&
        this.givesWay(other),
    )
  }

  /** Where the lane line isn't painted. */
  stretchesOf(stripe: NetStripe): Stretch[] {
    const { street, surroundings, areas, corners, others } = this
    if (others.length === 0) return []
    const { net } = surroundings
    const setback = net.settings.interiorStripeSetback
    const at = street.stripes.indexOf(stripe)
    // Medians and lanes with a colour go on, so their edges do.
    if ([at - 1, at].some((i) => street.regions[i]?.fillColor)) return []
    const coverAt = (at: number) => {
      const point = pointOnPath(stripe.path, at)
      const area = areaAt(areas, point)
      return others.find(
        (other) =>
          isInStreet(other, point) &&
          !(area && this.decides(area, other)) &&
          !passesOver(street, other, point, corners, surroundings) &&
          !passesOver(other, street, point, corners, surroundings) &&
          !this.isBridgeAt(other, point) &&
          !partsLanes(street, other, point),
      )
    }
    const ends = [street, ...others].flatMap((one) => bridgeEnds(one, surroundings))
    const covered = coveredStretches(stripe, others, coverAt, offsetsAt(stripe, ends)).map(
      ({ from, to, streetKey }) => {
        const other = net.byKey.get(streetKey!)!
        if (leaves(net, street, other) || leaves(net, other, street)) return { from, to }
        return { from: from - setback, to: to + setback, least: street.width }
      },
    )
    return areas
      .filter(tellsEnds)
      .map(({ edgeStart, edgeStop }) => stretchBetween(stripe.path, edgeStart, edgeStop, setback))
      .reduce(without, covered)
  }

  /** Whether the area tells what becomes of the lane lines in the other street, which has corners on both its sides. */
  private decides(area: IntersectionAreaRecord, other: NetStreet): boolean {
    const { suppressStripes, stripeVisibilityAuto, startB1key, startB2key, stopB1key, stopB2key } = area
    if (!suppressStripes && stripeVisibilityAuto) return false
    const meets = (keys: number[], { key }: NetStreet) =>
      keys.some((one) => this.byKey.has(one) && streetKeysOf(this.byKey.get(one)!).includes(key))
    const sides = [
      [startB1key, stopB1key],
      [startB2key, stopB2key],
    ]
    return (
      sides.every((keys) => meets(keys, other)) ||
      sides.every((keys) => roadOf(this.surroundings.net, other).some((part) => meets(keys, part)))
    )
  }

  /** Whether they meet in such an area and nowhere else. */
  private isSettled(other: NetStreet): boolean {
    const shared = this.cornersWith.get(other.key)
    const area = shared && this.areaWith.get(shared[0].curbReturn.key)
    return !!area && isWithin(shared, area) && this.decides(area, other)
  }

  /** Of two that cross both do, of a street and its branch the branch, and of others the narrower or the later one. */
  private givesWay(other: NetStreet): boolean {
    const { street } = this
    const { net } = this.surroundings
    const [leavesOther, isLeft] = [leaves(net, street, other), leaves(net, other, street)]
    if (leavesOther !== isLeft) return leavesOther
    if (!leavesOther && crossingPoints(street.axis, other.axis).length > 0) return true
    return street.stripes.length === other.stripes.length
      ? street.key > other.key
      : street.stripes.length < other.stripes.length
  }

  /** Whether a bridge leads over the other street beside the point: then this one is a part of it. */
  private isBridgeAt(other: NetStreet, point: GeomPoint): boolean {
    const { street, surroundings } = this
    if (surroundings.bridges.length === 0) return false
    const { axis, width } = street
    const at = axis.getOffsetsToPoint(point)?.fromStart ?? 0
    const points = [-0.4, -0.2, 0, 0.2, 0.4].map((part) => pointOnPath(axis, at, part * width))
    const corners = cornersAlong(other, surroundings.placesOf(other))
    return surroundings.bridges.some(
      (bridge) =>
        bridge !== other &&
        points.some(
          (one) => isInStreet(bridge, one) && passesOver(bridge, other, one, corners, surroundings),
        ),
    )
  }
}

/** Beside a street that was widened with another one, the line between their lanes is that of the added street. */
function partsLanes(street: NetStreet, other: NetStreet, point: GeomPoint): boolean {
  const isFree = ({ path }: NetStripe) =>
    path.getPointClosest(point)!.distance(point) > street.laneWidthDefault / 2
  return runAlong(street, other, point, BESIDE) && other.stripes.slice(1, -1).every(isFree)
}

function isWithin(corners: readonly Place[], area: IntersectionAreaRecord): boolean {
  const keys = curbReturnKeys(area)
  return corners.every(({ curbReturn }) => keys.includes(curbReturn.key))
}

/** Whether the lane lines end in the area where its setbacks say, or go on because the user wants it. */
function tellsEnds(area: IntersectionAreaRecord): boolean {
  const { suppressStripes, stripeVisibilityAuto, isOverpass, isUnderpass } = area
  return !isOverpass && !isUnderpass && (suppressStripes || !stripeVisibilityAuto)
}

/** What lies of the stretches outside the given one, which may run over the start of a loop. */
function without(stretches: readonly Stretch[], { from, to }: Stretch): Stretch[] {
  const outside =
    from <= to
      ? [
          [Number.NEGATIVE_INFINITY, from],
          [to, Number.POSITIVE_INFINITY],
        ]
      : [[to, from]]
  return stretches
    .flatMap((one) =>
      outside.map(([a, b]) => ({ ...one, from: Math.max(one.from, a), to: Math.min(one.to, b) })),
    )
    .filter((one) => one.from < one.to)
}
