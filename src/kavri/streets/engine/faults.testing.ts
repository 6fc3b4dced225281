import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import { areaAt } from '../areas'
import type { IntersectionAreaRecord } from '../records'
import { crossingPoints } from './crossingPoints'
import { bordersOf, findStripe, type NetStreet, type NetStripe, type StreetNet } from './net'
import { isInStreet, isInside, readOutline } from './outline'
import { areOpposed } from './passing'
import { pointOnPath } from './paths'
import { withSlantedEnds } from './slantedEnds'

/** Inches between the points that are looked at. */
const STEP = 37

/** For tests: what must not be in joined streets without bridges. */
export function faultsOf(given: StreetNet): string[] {
  const net = withSlantedEnds(given)
  return [
    ...net.curbReturns.flatMap(({ key, stripes, curve }) => {
      const found = stripes.filter((one) => findStripe(net, one.keyStreet, one.keyStripe))
      const isWhole = new Set(found.map(({ keyStreet }) => keyStreet)).size === 2 && /^M[^N]+$/.test(curve)
      return isWhole ? [] : `corner ${key} is broken`
    }),
    ...net.streets.flatMap((street) =>
      streetFaults(net, street).map((one) => `street ${street.key}: ${one}`),
    ),
    ...crossedLines(net.streets),
  ]
}

/** No lane line runs across one of another street. */
function crossedLines(streets: readonly NetStreet[]): string[] {
  const lines = streets.flatMap((street) => street.stripes.slice(1, -1).map((stripe) => ({ street, stripe })))
  return lines.flatMap((a, i) =>
    lines.slice(i + 1).flatMap((b) => {
      if (a.street === b.street) return []
      const crossing = crossingPoints(a.stripe.path, b.stripe.path).find(
        ({ offset0, offset1 }) => isPainted(a.stripe, offset0) && isPainted(b.stripe, offset1),
      )
      return crossing
        ? `lane lines of streets ${a.street.key} and ${b.street.key} cross at ${crossing.pt}`
        : []
    }),
  )
}

function streetFaults(net: StreetNet, street: NetStreet): string[] {
  const hiding = street.areas.filter(({ suppressStripes }) => suppressStripes)
  const others = net.streets.filter((other) => other !== street)
  return street.stripes.flatMap((stripe) => {
    const ends = (stripe.record.hiddenSegments ?? []).flatMap((one) => [one.startOffset, one.stopOffset])
    if (![0, ...ends].every((at, i) => at <= (ends[i] ?? stripe.length))) return 'stretches out of order'
    const isBorder = bordersOf(street).includes(stripe)
    const wrong = paintedAlong(stripe).find((at) => {
      const beside = [-1, 1].map((toLeft) => pointOnPath(stripe.path, at, toLeft))
      return isBorder
        ? others.some((other) =>
            beside.every((point) => isInStreet(other, point) && !areOpposed(street, other, point)),
          )
        : hiding.some((area) => isWellInside(area, pointOnPath(stripe.path, at)))
    })
    if (wrong === undefined) return []
    return `${isBorder ? 'border' : 'lane line'} is painted at ${pointOnPath(stripe.path, wrong)}`
  })
}

function paintedAlong(stripe: NetStripe): number[] {
  return Array.from({ length: Math.floor(stripe.length / STEP) }, (_, i) => (i + 0.5) * STEP).filter((at) =>
    isPainted(stripe, at),
  )
}

function isPainted({ length, record: { hiddenSegments = [] } }: NetStripe, at: number): boolean {
  const isWithin = at > 1 && at < length - 1
  return (
    isWithin &&
    !hiddenSegments.some(({ startOffset, stopOffset }) => startOffset <= at && at < stopOffset + 1)
  )
}

function isWellInside(area: IntersectionAreaRecord, point: GeomPoint): boolean {
  const { border1, edgeStart, border2, edgeStop } = area
  return (
    !!areaAt([area], point) && !isInMargin(border1, edgeStart, point) && !isInMargin(border2, edgeStop, point)
  )
}

/** Lane lines end a setback before the edge, along themselves: in bends not all on the area's straight line. */
function isInMargin(line: string, edge: string | undefined, point: GeomPoint): boolean {
  const across = readPolyArc(line)
  const back = readPolyArc(edge ?? line).clone()
  back.reverse()
  const margin = readOutline(`${line} ${back.getSvgPathData().replace('M', 'L')} L${across.getPointStart()}`)
  return isInside(margin, point) || margin.sides.getPointClosest(point)!.distance(point) < 1
}
