import { streetIntersectionLocation } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomPolyArc } from '../../utility/GeomPolyArc'
import type { Editable, IntersectionAreaRecord } from '../records'
import type { AreaSpan } from './areaSpans'
import type { StreetBreakLine } from './breakLine'
import { commonPoints } from './crossingPoints'
import type { CornersByKey } from './crossingSpans'
import type { CurbReturn, NetStreet, StreetNet } from './net'
import { borderNear, endLines, isInStreet } from './outline'
import { pathOf, pieceBetween } from './paths'
import { setbacksAt } from './setbacks'
import { suppressesStripes } from './suppression'

/** How far a cross street's border may miss an apex and still be the edge of the area. */
const NEAR_APEX = 1

type Flags = Editable<
  Pick<
    IntersectionAreaRecord,
    'isOverpass' | 'isUnderpass' | 'suppressStripes' | 'stripeVisibilityAuto' | 'medianEndCapAuto'
  >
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
  const known = [...street.areas, ...(street.covered?.areas ?? [])]
  return spans.map((span) => {
    const corners = span.curbReturnKeys.flatMap((one) => curbReturns.get(one) ?? [])
    const area = areaOf(net, street, span, corners, known)
    return area.key ? area : { ...area, key: key++ }
  })
}

function areaOf(
  net: StreetNet,
  street: NetStreet,
  span: AreaSpan,
  corners: readonly CurbReturn[],
  known: readonly IntersectionAreaRecord[],
): IntersectionAreaRecord {
  const keys = keysOf(span)
  const last = known.find((area) => isSameArea(area, keys)) ?? turnedArea(known, keys)
  // Of a crossing that is cut in two each part keeps its own side.
  const lastStart = last ?? known.find((area) => haveCommon(startKeysOf(area), startKeysOf(keys)))
  const lastStop = last ?? known.find((area) => haveCommon(stopKeysOf(area), stopKeysOf(keys)))
  const [firstEnd, lastEnd] = endLines(street)
  const { location, start, stop } = span
  const lines = [start?.line ?? firstEnd, stop?.line ?? lastEnd] as const
  const edgeStart = start && apexEdge(net, street, start).getSvgPathData()
  const edgeStop = stop && apexEdge(net, street, stop).getSvgPathData()
  const flags = flagsOf(span, last ?? [lastStart, lastStop].find(isChosen))
  if (flags.stripeVisibilityAuto) {
    flags.suppressStripes = suppressesStripes(net, street, lines, corners)
  }
  const isAtEnd = location === streetStart || location === streetStop
  return {
    __serializedType: 'isectarea',
    key: last?.key ?? 0,
    ...keys,
    border1: lines[0].getSvgPathData(),
    border2: lines[1].getSvgPathData(),
    edge1: sideEdge(street, lines[0].ptStart, lines[1].ptStart),
    edge2: sideEdge(street, lines[0].ptStop, lines[1].ptStop),
    ...(edgeStart && { edgeStart }),
    ...(edgeStop && { edgeStop }),
    intLocation: location,
    ...flags,
    ...(isAtEnd && { isTeeOverpass: flags.isOverpass, isTeeUnderpass: flags.isUnderpass }),
    stripeSetbacksStart: setbacksAt(net, street, lastStart?.stripeSetbacksStart, edgeStart, -1),
    stripeSetbacksStop: setbacksAt(net, street, lastStop?.stripeSetbacksStop, edgeStop, 1),
  }
}

type AreaKeys = Pick<IntersectionAreaRecord, 'startB1key' | 'startB2key' | 'stopB1key' | 'stopB2key'>

function keysOf({ start, stop }: AreaSpan): AreaKeys {
  const [startB1key, startB2key] = start?.curbReturnKeys ?? [0, 0]
  const [stopB1key, stopB2key] = stop?.curbReturnKeys ?? [0, 0]
  return { startB1key, startB2key, stopB1key, stopB2key }
}

const startKeysOf = ({ startB1key, startB2key }: AreaKeys) => [startB1key, startB2key]
const stopKeysOf = ({ stopB1key, stopB2key }: AreaKeys) => [stopB1key, stopB2key]
const haveCommon = (a: readonly number[], b: readonly number[]) => a.some((key) => key && b.includes(key))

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
  curbReturns: CornersByKey,
): CurbReturn[] {
  const keys = new Set([startB1key, startB2key, stopB1key, stopB2key])
  return [...keys].flatMap((key) => curbReturns.get(key) ?? [])
}

/**
 * A street that was turned round comes into the area where it left it. Its lines keep their distances at both
 * sides, for they turned with it; where the street ends in the area there is one side only.
 */
function turnedArea(
  known: readonly IntersectionAreaRecord[],
  { startB1key, startB2key, stopB1key, stopB2key }: AreaKeys,
): IntersectionAreaRecord | undefined {
  const turned = {
    startB1key: stopB1key,
    startB2key: stopB2key,
    stopB1key: startB1key,
    stopB2key: startB2key,
  }
  const last = known.find((area) => isSameArea(area, turned))
  if (!last || (last.edgeStart && last.edgeStop)) return last
  const { stripeSetbacksStart, stripeSetbacksStop } = last
  return { ...last, stripeSetbacksStart: stripeSetbacksStop, stripeSetbacksStop: stripeSetbacksStart }
}

/** Whether the user has said what becomes of the lane lines. At an end of a street they are hidden anyway. */
function isChosen(area: IntersectionAreaRecord | undefined): boolean {
  if (!area || area.stripeVisibilityAuto || area.isOverpass || area.isUnderpass) return false
  const isAtEnd = area.intLocation === streetStart || area.intLocation === streetStop
  return !(isAtEnd && area.suppressStripes)
}

/** What the user chose for an area outlives a recompute; bridges are what the curb returns say. */
function flagsOf({ location, start, stop }: AreaSpan, last?: IntersectionAreaRecord): Flags {
  const isOverpass = Boolean(start?.isOverpass || stop?.isOverpass)
  const isUnderpass = Boolean(start?.isUnderpass || stop?.isUnderpass)
  const isBridge = isOverpass || isUnderpass
  const isAtEnd = location === streetStart || location === streetStop
  const isChosen = last && !last.stripeVisibilityAuto && !last.isOverpass && !last.isUnderpass
  return {
    isOverpass,
    isUnderpass,
    suppressStripes: isChosen && !isBridge ? last.suppressStripes : !isOverpass,
    stripeVisibilityAuto: !isBridge && !isAtEnd && !isChosen,
    medianEndCapAuto: last?.medianEndCapAuto ?? true,
  }
}

/** Along the cross street's border, where that runs from apex to apex; otherwise straight. */
function apexEdge(net: StreetNet, street: NetStreet, line: StreetBreakLine): GeomPolyArc {
  const { apexLine, crossStreetKeys } = line
  const { ptStart, ptStop } = apexLine
  const other = crossStreetKeys[0] === crossStreetKeys[1] && net.byKey.get(crossStreetKeys[0])
  if (!other) return pathOf(apexLine)
  const piece = borderNear(other, ptStart).cutBetweenPoints(ptStart, ptStop)
  if (!piece) return pathOf(apexLine)
  if (!isAt(piece.getPointStart(), ptStart)) piece.reverse()
  const joins = isAt(piece.getPointStart(), ptStart) && isAt(piece.getPointStop(), ptStop)
  return joins ? piece : (edgeToEnd(street, other, line) ?? pathOf(apexLine))
}

/**
 * A street that merges may begin half beside and half in the other one. Then there is one corner only, and
 * the edge runs from it along the other street's border to that end, and on to the border that lies within.
 */
function edgeToEnd(
  street: NetStreet,
  other: NetStreet,
  { apexLine, curbReturnKeys, closes }: StreetBreakLine,
): GeomPolyArc | undefined {
  if (street.isClosed || curbReturnKeys.every(Boolean)) return undefined
  const isFirst = curbReturnKeys[0] !== 0
  const [corner, end] = isFirst ? (['ptStart', 'ptStop'] as const) : (['ptStop', 'ptStart'] as const)
  const across = endLines(street)[closes ? 1 : 0]
  const border = borderNear(other, apexLine[corner])
  const [crossing] = commonPoints(pathOf(across), border)
  const edge = crossing && border.cutBetweenPoints(apexLine[corner], crossing.pt)
  const within = crossing && new GeomLine(crossing.pt, across[end])
  if (!edge || !isInStreet(other, within.getPointAtLength(1))) return undefined
  if (!isAt(edge.getPointStart(), apexLine[corner])) edge.reverse()
  edge.pushSegment(within)
  if (!isFirst) edge.reverse()
  return edge
}

function isAt(point: GeomPoint | null, apex: GeomPoint): boolean {
  return !!point?.proximityTest(apex, NEAR_APEX)
}

/** Along the street's own border. The points may lie beside a curved one, or beyond its end. */
function sideEdge(street: NetStreet, from: GeomPoint, to: GeomPoint): string {
  const piece = pieceBetween(borderNear(street, from), from, to)
  const [start, stop] = [piece?.getPointStart(), piece?.getPointStop()]
  if (!piece || !start || !stop) return `M${from} L${to}`
  if (String(start) !== String(from)) piece.unshiftSegment(new GeomLine(from, start))
  if (String(stop) !== String(to)) piece.pushSegment(new GeomLine(stop, to))
  return piece.getSvgPathData()
}
