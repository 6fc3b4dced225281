import { streetIntersectionLocation } from '../../tenum'
import type { GeomLine } from '../../utility/GeomLine'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { IntersectionAreaRecord } from '../records'
import type { AreaSpan } from './areaSpans'
import type { BreakLine } from './breakLine'
import type { CurbReturn, NetStreet, StreetNet } from './net'
import { endLines } from './outline'
import { pathOf, pieceBetween } from './paths'
import { setbacksAt } from './setbacks'
import { suppressesStripes } from './suppression'

/** How far a cross street's border may miss an apex and still be the edge of the area. */
const NEAR_APEX = 1

type Flags = Pick<
  IntersectionAreaRecord,
  'isOverpass' | 'isUnderpass' | 'suppressStripes' | 'stripeVisibilityAuto' | 'medianEndCapAuto'
>

const { streetStart, streetStop } = streetIntersectionLocation

/** The areas of the spans, with the keys that they had or new ones. `curbReturns` are found by their keys. */
export function areasOf(
  net: StreetNet,
  street: NetStreet,
  spans: readonly AreaSpan[],
  curbReturns: ReadonlyMap<number, CurbReturn>,
): IntersectionAreaRecord[] {
  let key = street.nextComponentKey
  const areas = spans.map((span) => {
    const keys = keysOf(span)
    const last = street.areas.find((area) => isSameArea(area, keys))
    return areaOf(net, street, span, cornersOf(keys, curbReturns), last)
  })
  for (const area of areas) area.key ||= key++
  return areas
}

function areaOf(
  net: StreetNet,
  street: NetStreet,
  span: AreaSpan,
  corners: readonly CurbReturn[],
  last?: IntersectionAreaRecord,
): IntersectionAreaRecord {
  const [firstEnd, lastEnd] = endLines(street)
  const { location, start, stop } = span
  const lines = [start?.line ?? firstEnd, stop?.line ?? lastEnd] as const
  const edgeStart = start && apexEdge(net, start).getSvgPathData()
  const edgeStop = stop && apexEdge(net, stop).getSvgPathData()
  const flags = flagsOf(span, last)
  if (flags.stripeVisibilityAuto) {
    flags.suppressStripes = suppressesStripes(net, street, span, lines, corners)
  }
  const isAtEnd = location === streetStart || location === streetStop
  return {
    __serializedType: 'isectarea',
    key: last?.key ?? 0,
    ...keysOf(span),
    border1: lines[0].getSvgPathData(),
    border2: lines[1].getSvgPathData(),
    edge1: sideEdge(street, lines[0].ptStart, lines[1].ptStart),
    edge2: sideEdge(street, lines[0].ptStop, lines[1].ptStop),
    ...(edgeStart && { edgeStart }),
    ...(edgeStop && { edgeStop }),
    intLocation: location,
    ...flags,
    ...(isAtEnd && { isTeeOverpass: flags.isOverpass, isTeeUnderpass: flags.isUnderpass }),
    stripeSetbacksStart: setbacksAt(net, street, last?.stripeSetbacksStart, edgeStart, -1),
    stripeSetbacksStop: setbacksAt(net, street, last?.stripeSetbacksStop, edgeStop, 1),
  }
}

type AreaKeys = Pick<IntersectionAreaRecord, 'startB1key' | 'startB2key' | 'stopB1key' | 'stopB2key'>

function keysOf({ start, stop }: AreaSpan): AreaKeys {
  const [startB1key, startB2key] = start?.curbReturnKeys ?? [0, 0]
  const [stopB1key, stopB2key] = stop?.curbReturnKeys ?? [0, 0]
  return { startB1key, startB2key, stopB1key, stopB2key }
}

/** Areas are the same as long as the same curb returns bound them. */
export function isSameArea(a: AreaKeys, b: AreaKeys): boolean {
  const areSame = (a1: number, a2: number, b1: number, b2: number) =>
    Math.min(a1, a2) === Math.min(b1, b2) && Math.max(a1, a2) === Math.max(b1, b2)
  return (
    areSame(a.startB1key, a.startB2key, b.startB1key, b.startB2key) &&
    areSame(a.stopB1key, a.stopB2key, b.stopB1key, b.stopB2key)
  )
}

/** The curb returns at the corners of the area. */
export function cornersOf(
  { startB1key, startB2key, stopB1key, stopB2key }: AreaKeys,
  curbReturns: ReadonlyMap<number, CurbReturn>,
): CurbReturn[] {
  const keys = new Set([startB1key, startB2key, stopB1key, stopB2key])
  return [...keys].flatMap((key) => curbReturns.get(key) ?? [])
}

/** What the user chose for an area outlives a recompute; bridges are what the curb returns say. */
function flagsOf({ location, start, stop }: AreaSpan, last?: IntersectionAreaRecord): Flags {
  const isOverpass = Boolean(start?.isOverpass || stop?.isOverpass)
  const isUnderpass = Boolean(start?.isUnderpass || stop?.isUnderpass)
  const isBridge = isOverpass || isUnderpass
  const isAtEnd = location === streetStart || location === streetStop
  return {
    isOverpass,
    isUnderpass,
    suppressStripes: isBridge ? !isOverpass : (last?.suppressStripes ?? true),
    stripeVisibilityAuto: !isBridge && (last?.stripeVisibilityAuto ?? !isAtEnd),
    medianEndCapAuto: last?.medianEndCapAuto ?? true,
  }
}

/** Along the cross street's border, where that runs from apex to apex; otherwise straight. */
function apexEdge({ byKey }: StreetNet, { apexLine, crossStreetKeys: [a, b] }: BreakLine): GeomPolyArc {
  const straight = pathOf(apexLine)
  const stripes = a === b ? (byKey.get(a)?.stripes ?? []) : []
  const borders = stripes.length > 1 ? [stripes[0], stripes.at(-1)!] : []
  const pieces = borders.flatMap(({ path }) => path.cutBetweenPoints(apexLine.ptStart, apexLine.ptStop) ?? [])
  return pieces.find((piece) => joins(piece, apexLine)) ?? straight
}

function joins(piece: GeomPolyArc, { ptStart, ptStop }: GeomLine): boolean {
  const isNear =
    piece.getPointStart()?.proximityTest(ptStart, NEAR_APEX) &&
    piece.getPointStop()?.proximityTest(ptStop, NEAR_APEX)
  return isNear ?? false
}

/** Along the street's own border on which both points lie. */
function sideEdge({ stripes }: NetStreet, from: GeomLine['ptStart'], to: GeomLine['ptStop']): string {
  const distance = (path: GeomPolyArc) => path.getPointClosest(from)?.distance(from) ?? 0
  const [first, last] = [stripes[0].path, stripes.at(-1)!.path]
  const piece = pieceBetween(distance(first) <= distance(last) ? first : last, from, to)
  return piece?.getSvgPathData() || `M${from} L${to}`
}
