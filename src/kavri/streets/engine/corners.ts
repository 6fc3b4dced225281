import type { GeomPoint } from '../../utility/GeomPoint'
import { createCurbReturn, resetCurbReturn } from '../curbReturn/fit'
import type { CurbReturnStripeRecord } from '../records'
import { findCrossings } from './crossings'
import { groupedBy } from './grouped'
import { leaves, levelAt } from './levels'
import type { Crossing, CrossingSide, CurbReturn, CurbReturnFit, NetStreet, StreetNet } from './net'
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
    const free = new Set(existing)
    const byStripes = groupedBy(existing, ({ stripes }) => stripePairOf(stripes))
    let { nextKey } = net
    const fitted = this.crossings.map((crossing) => {
      const candidates = byStripes.get(stripePairOf(crossing.sides.map(namesOf))) ?? []
      const match = nearest(
        candidates.filter((one) => free.has(one) && runsAway(one, crossing)),
        crossing.pt,
      )
      if (!match) return { ...createCurbReturn(net, crossing, newFits(net, crossing)), key: nextKey++ }
      free.delete(match)
      return resetCurbReturn(
        net,
        match,
        crossing,
        crossing.sides.map(({ street }) => recordOf(match, street)),
      )
    })
    return { fitted, deleted: [...free] }
  }
}

type StripeNames = Pick<CurbReturnStripeRecord, 'keyStreet' | 'keyStripe'>

function namesOf({ street, stripe }: CrossingSide): StripeNames {
  return { keyStreet: street.key, keyStripe: stripe.key }
}

function stripePairOf(stripes: readonly StripeNames[]): string {
  return stripes
    .map(({ keyStreet, keyStripe }) => `${keyStreet}:${keyStripe}`)
    .sort()
    .join(' ')
}

/** Whether the curb return reaches the same way along both stripes. One without a reach does. */
function runsAway(curbReturn: CurbReturn, { sides }: Crossing): boolean {
  return sides.every(({ street, leadsAway }) => {
    const { apexOffset, setbackOffset } = recordOf(curbReturn, street)
    return apexOffset === setbackOffset || setbackOffset > apexOffset === leadsAway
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
