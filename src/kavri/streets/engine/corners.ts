import type { GeomPoint } from '../../utility/GeomPoint'
import type { CurbReturnStripeRecord } from '../records'
import { groupedBy } from './grouped'
import type { Crossing, CrossingSide, CurbReturn, CurbReturnFit, NetStreet } from './net'

/** A corner as its crossing wants it, and the curb return that is there already. */
export interface CornerMatch {
  crossing: Crossing
  fits: [CurbReturnFit, CurbReturnFit]
  existing?: CurbReturn
}

/** Finds for every crossing the curb return that it had, which keeps what the user made of it. */
export function matchCorners(
  crossings: readonly Crossing[],
  existing: readonly CurbReturn[],
  defaultSetback: number,
): CornerMatch[] {
  const free = new Set(existing)
  const byStripes = groupedBy(existing, ({ stripes }) => stripePairOf(stripes))
  return crossings.map((crossing) => {
    const candidates = byStripes.get(stripePairOf(crossing.sides.map(namesOf))) ?? []
    const match = nearest(
      candidates.filter((one) => free.has(one) && runsAway(one, crossing)),
      crossing.pt,
    )
    if (match) free.delete(match)
    return fitTo(crossing, defaultSetback, match)
  })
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

function fitTo(crossing: Crossing, defaultSetback: number, existing?: CurbReturn): CornerMatch {
  const passingOver = existing ? undefined : findOverpass(crossing)
  const [one, other] = crossing.sides.map(({ street }): CurbReturnFit => {
    if (!existing) return { setbackPref: defaultSetback, isOverpass: passingOver === street }
    const { setbackPref, isOverpass } = recordOf(existing, street)
    return { setbackPref, isOverpass }
  })
  return { crossing, fits: [one, other], existing }
}

/** The street that passes over the other one, where map data know of a bridge or a tunnel. */
function findOverpass({ pt, sides: [a, b] }: Crossing): NetStreet | undefined {
  if (isInSection(b.street, 'bridgeSections', pt) || isInSection(a.street, 'tunnelSections', pt)) {
    return b.street
  }
  const isOver = isInSection(a.street, 'bridgeSections', pt) || isInSection(b.street, 'tunnelSections', pt)
  return isOver ? a.street : undefined
}

function isInSection(
  { axis, hints }: NetStreet,
  kind: 'bridgeSections' | 'tunnelSections',
  point: GeomPoint,
): boolean {
  const sections = hints?.[kind] ?? []
  if (sections.length === 0) return false
  const at = axis.getOffsetsToPoint(point)?.fromStart ?? Number.NaN
  return sections.some(({ start, end }) => start <= at && at <= end)
}
