import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord, StripeSetback } from '../records'
import { crossingAt } from './crossingPoints'
import { endStretch, type Stretch, withoutShortGaps } from './hidden'
import { bordersOf, type NetStreet, type NetStripe, type StreetNet } from './net'
import { aheadOf } from './paths'

/** Where a lane line isn't painted: in the areas that hide it, and where such an area reaches over a joint. */
export function hiddenLaneLine(
  net: StreetNet,
  street: NetStreet,
  stripe: NetStripe,
  areasOf: (street: NetStreet) => readonly IntersectionAreaRecord[],
): Stretch[] {
  const hiding = areasOf(street).filter(({ suppressStripes }) => suppressStripes)
  const stretches = [
    ...hiding.map((area) => stretchIn(street, area, stripe)),
    ...fromJoints(net, street, stripe, areasOf),
  ]
  return withoutShortGaps(stretches, net.settings.interiorStripeSegmentMin)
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

/** Where the line that a turn bay leaves isn't painted: of a border as far as the area reaches. */
export function hiddenAxis(
  { settings }: StreetNet,
  { key, axis }: NetStripe,
  areas: readonly IntersectionAreaRecord[],
  isBorder: boolean,
): Stretch[] {
  if (!axis) return []
  const stretches = areas
    .filter(({ suppressStripes }) => suppressStripes)
    .map((area): Stretch => {
      const { edgeStart, edgeStop, border1, border2, isUnderpass, stripeSetbacksStop } = area
      const setback = stripeSetbacksStop?.find((one) => one.key === key)?.offset ?? 0
      const reach = isBorder || isUnderpass ? 0 : setback
      const start = edgeStart && (isBorder ? lengthened(border1) : readPolyArc(edgeStart))
      const stop = edgeStop && (isBorder ? lengthened(border2) : readPolyArc(edgeStop))
      return {
        from: start ? crossingAt(axis, start, -1) - reach : 0,
        to: stop ? crossingAt(axis, stop, 1) + reach : axis.getLength(),
      }
    })
  return withoutShortGaps(stretches, settings.interiorStripeSegmentMin)
}

/** The lines end on the displaced border, which may miss the axis by a little. */
function lengthened(pathData: string): GeomPolyArc {
  const line = readPolyArc(pathData).clone()
  line.inflate(line.getMidPoint(), 2)
  return line
}
