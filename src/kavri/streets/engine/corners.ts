import type { GeomPoint } from '../../utility/GeomPoint'
import { parseToGeomPoint } from '../../utility/Utility'
import { createCurbReturn, resetCurbReturn } from '../curbReturn/fit'
import type { CurbReturnStripeRecord } from '../records'
import { SAME_POINT } from './crossingPoints'
import { findCrossings } from './crossings'
import { groupedBy } from './grouped'
import { leaves, levelAt } from './levels'
import {
  type Crossing,
  type CrossingSide,
  type CurbReturn,
  type CurbReturnFit,
  type NetStreet,
  type StreetNet,
  streetKeysOf,
} from './net'
import { pointOnPath } from './paths'
import { findRingEnds } from './ringEnds'

/** Finds where the borders of some streets cross, and gives each crossing its curb return. */
export class StreetBorderIsectTracker {
  private readonly crossings: Crossing[]

  constructor(
    private readonly net: StreetNet,
    touched: ReadonlySet<number>,
  ) {
    const streets = net.streets.filter(({ key }) => touched.has(key))
    this.crossings = [
      ...findCrossings(streets, net.streets),
      ...findRingEnds(streets, net.settings.curbReturnSetback[net.surface]),
    ]
  }

  /** A crossing keeps the curb return that it had, with what the user made of it; unclaimed ones are deleted. */
  createCurbReturns(existing: readonly CurbReturn[]): { fitted: CurbReturn[]; deleted: CurbReturn[] } {
    const { net } = this
    const { claimed, free } = this.claim(existing)
    let { nextKey } = net
    const fitted = this.crossings.map((crossing) => {
      const match = claimed.get(crossing)
      if (!match) return { ...createCurbReturn(net, crossing, newFits(net, crossing)), key: nextKey++ }
      return resetCurbReturn(
        net,
        match,
        crossing,
        crossing.sides.map(({ street }) => recordOf(match, street)),
      )
    })
    return { fitted, deleted: [...free] }
  }

  /** What lies where it lay goes first, then what lies between the same stripes. */
  private claim(existing: readonly CurbReturn[]) {
    const claimed = new Map<Crossing, CurbReturn>()
    const free = new Set(existing)
    const byStreets = groupedBy(existing, (one) => pairOf(streetKeysOf(one)))
    for (const belongs of [isInPlace, isBetweenSameStripes, opensAlike]) {
      for (const crossing of this.crossings) {
        if (free.size === 0) break
        if (claimed.has(crossing)) continue
        const candidates = byStreets.get(pairOf(crossing.sides.map(({ street }) => street.key))) ?? []
        const match = nearest(
          candidates.filter((one) => free.has(one) && belongs(one, crossing)),
          crossing.pt,
        )
        if (!match) continue
        claimed.set(crossing, match)
        free.delete(match)
      }
    }
    return { claimed, free }
  }
}

function pairOf([a, b]: readonly number[]): string {
  return a < b ? `${a} ${b}` : `${b} ${a}`
}

/** One of the streets has stayed; the other may have been turned round. */
function isInPlace(corner: CurbReturn, crossing: Crossing): boolean {
  const hasStayed = ({ street, stripe, offset }: CrossingSide) => {
    const { keyStripe, apexOffset } = recordOf(corner, street)
    return keyStripe === stripe.key && Math.abs(apexOffset - offset) < SAME_POINT
  }
  return (
    corner.apex.proximityTest(crossing.pt, SAME_POINT) &&
    crossing.sides.some(hasStayed) &&
    (isBetweenSameStripes(corner, crossing) || opensAlike(corner, crossing))
  )
}

/** It also reaches the same way along both. One without a reach does. */
function isBetweenSameStripes(corner: CurbReturn, { sides }: Crossing): boolean {
  return sides.every(({ street, stripe, leadsAway }) => {
    const { keyStripe, apexOffset, setbackOffset } = recordOf(corner, street)
    const isAlike = apexOffset === setbackOffset || setbackOffset > apexOffset === leadsAway
    return keyStripe === stripe.key && isAlike
  })
}

/** On the paper the corner lies between the same arms of the two streets, whichever way these run. */
function opensAlike(corner: CurbReturn, { sides }: Crossing): boolean {
  return sides.every(({ street, stripe, offset, leadsAway }) => {
    const before = parseToGeomPoint(recordOf(corner, street).ptSetback)
    const [from, to] = [offset, offset + (leadsAway ? 1 : -1)].map((at) => pointOnPath(stripe.path, at))
    return !!before && corner.apex.getVector(before).dot(from.getVector(to)) > 0
  })
}

function recordOf({ stripes }: CurbReturn, { key }: NetStreet): CurbReturnStripeRecord {
  return stripes.find(({ keyStreet }) => keyStreet === key)!
}

function nearest(curbReturns: readonly CurbReturn[], point: GeomPoint): CurbReturn | undefined {
  const distance = ({ apex }: CurbReturn) => apex.distanceSquared(point)
  return curbReturns.reduce<CurbReturn | undefined>(
    (best, one) => (best && distance(best) <= distance(one) ? best : one),
    undefined,
  )
}

function newFits(net: StreetNet, crossing: Crossing): CurbReturnFit[] {
  const passingOver = findOverpass(crossing, net)
  const setbackPref = net.settings.curbReturnSetback[net.surface]
  return crossing.sides.map(({ street }) => ({ setbackPref, isOverpass: street === passingOver }))
}

/**
 * The street that passes over the other one, where map data know of a bridge or a tunnel. One that leaves
 * another on the same bridge doesn't.
 */
function findOverpass({ pt, sides: [a, b] }: Crossing, net: StreetNet): NetStreet | undefined {
  const [one, other] = [levelAt(a.street, pt), levelAt(b.street, pt)]
  if (one !== other) return one > other ? a.street : b.street
  const isApart = one !== 0 && !leaves(net, a.street, b.street) && !leaves(net, b.street, a.street)
  return isApart ? b.street : undefined
}
