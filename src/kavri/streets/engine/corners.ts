import type { GeomPoint } from '../../utility/GeomPoint'
import type { CurbReturnStripeRecord } from '../records'
import { groupedBy } from './grouped'
import {
  type Crossing,
  type CrossingSide,
  type CurbReturn,
  type CurbReturnFit,
  type NetStreet,
  pointAlong,
} from './net'
import { streetKeysOf } from './scope'

/** How far to look along a border to see which way leads away from the other street. */
const LOOK_AHEAD = 60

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
    const directions = awayDirections(crossing)
    const candidates = byStripes.get(stripePairOf(crossing.sides.map(namesOf))) ?? []
    const match = nearest(
      candidates.filter((one) => free.has(one) && runsAway(one, crossing, directions)),
      crossing.pt,
    )
    if (match) free.delete(match)
    return fitTo(crossing, directions, defaultSetback, match)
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

/** Of both borders: whether the way forward leads away from the other street. */
function awayDirections({ pt, sides }: Crossing): [boolean, boolean] {
  const [a, b] = sides
  return [leadsAway(a, b.street, pt), leadsAway(b, a.street, pt)]
}

function leadsAway({ stripe, offset }: CrossingSide, other: NetStreet, pt: GeomPoint): boolean {
  const axisPoint = other.axis.getPointClosest(pt)
  if (!axisPoint) return true
  const distanceAt = (at: number) => pointAlong(stripe, at).distance(axisPoint)
  return distanceAt(offset + LOOK_AHEAD) > distanceAt(offset - LOOK_AHEAD)
}

/** Whether the curb return reaches the same way along both stripes. One without a reach does. */
function runsAway(curbReturn: CurbReturn, { sides }: Crossing, directions: readonly boolean[]): boolean {
  return sides.every(({ street }, i) => {
    const { apexOffset, setbackOffset } = recordOf(curbReturn, street)
    return apexOffset === setbackOffset || setbackOffset > apexOffset === directions[i]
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

function fitTo(
  { pt, sides }: Crossing,
  directions: readonly boolean[],
  defaultSetback: number,
  existing?: CurbReturn,
): CornerMatch {
  const passingOver = existing ? undefined : findOverpass({ pt, sides })
  const fits = sides.map((side, i): CurbReturnFit => {
    const record = existing && recordOf(existing, side.street)
    const setbackPref = record?.setbackPref ?? defaultSetback
    const reach = directions[i] ? Math.abs(setbackPref) : -Math.abs(setbackPref)
    return {
      apexOffset: side.offset,
      setbackOffset: withinReach(side, side.offset + reach, defaultSetback),
      setbackPref,
      isOverpass: record?.isOverpass ?? passingOver === side.street,
    }
  })
  const placed = sides.map((side, i) => ({ ...side, next: nextStripe(side, fits[i].setbackOffset) }))
  return {
    crossing: { pt, sides: [placed[0], placed[1]] },
    fits: [fits[0], fits[1]],
    existing,
  }
}

/** Where nothing goes on from a stripe's end, the curb return reaches beyond it by no more than a setback. */
function withinReach({ stripe }: CrossingSide, offset: number, defaultSetback: number): number {
  if (stripe.path.isClosed) return offset
  if (offset < 0 && !stripe.beforeStart) return Math.max(offset, -defaultSetback)
  if (offset > stripe.length && !stripe.afterStop) return Math.min(offset, stripe.length + defaultSetback)
  return offset
}

function nextStripe({ stripe }: CrossingSide, setbackOffset: number) {
  if (setbackOffset < 0) return stripe.beforeStart
  return setbackOffset > stripe.length ? stripe.afterStop : undefined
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

/** Curb returns between two of the streets: those that no crossing claims are gone. */
export function between(
  curbReturns: readonly CurbReturn[],
  touched: ReadonlySet<number>,
  exists: (key: number) => boolean,
): CurbReturn[] {
  return curbReturns.filter((one) => streetKeysOf(one).every((key) => touched.has(key) || !exists(key)))
}
