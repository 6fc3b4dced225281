import { streetIntersectionLocation } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { IntersectionAreaRecord } from '../records'
import { cornersOf } from './areas'
import type { StreetBreakLine } from './breakLine'
import { leaves } from './levels'
import { type CurbReturn, goesOn, type NetStreet, type StreetNet } from './net'
import { borderNear, endLines, isInStreet, outwardOf } from './outline'
import { pointOnPath } from './paths'
import { isSquare } from './suppression'

export type CornersByKey = Pick<ReadonlyMap<number, CurbReturn>, 'get'>

const { streetStart, streetStop } = streetIntersectionLocation

/** How far beside a border to look for other streets. */
const OUTSIDE = 1

/** Where one other street takes up a street, or two that meet; without a line it reaches the street's end. */
export interface Span {
  start?: StreetBreakLine
  stop?: StreetBreakLine
  /** It runs over the start of a loop. */
  isOverSeam?: boolean
  /** Of the other street, when it is one. */
  crossStreetKey?: number
}

/** Finds for each line that begins a crossing the one that ends it. */
export function findCrossingSpans(
  net: StreetNet,
  street: NetStreet,
  lines: readonly StreetBreakLine[],
  corners: CornersByKey,
  settled: readonly IntersectionAreaRecord[],
): Span[] {
  const keys = new Set(lines.flatMap(({ crossStreetKeys }) => crossStreetKeys))
  const spans = [...keys].flatMap((key) =>
    pairUp(
      lines.filter(({ crossStreetKeys }) => crossStreetKeys.includes(key)),
      (start, stop) => isTakenUp(crossStreets(net, start, stop), street, start, stop) ?? true,
    ).map((span) => ({ ...span, crossStreetKey: key })),
  )
  const rest = without(lines, spans)
  if (street.isClosed) return [...spans, ...overSeam(rest)]
  // Two streets that meet beside this one have only one corner with it each; one between them has none.
  const others = rest.length > 1 ? net.streets.filter((other) => other !== street) : []
  const shared = pairUp(rest, (start, stop) => isTakenUp(others, street, start, stop) ?? false)
  const last = withoutForks(net, street, without(rest, shared), corners, settled)
  return [...spans, ...shared, ...atEnds(net, street, last)]
}

function crossStreets({ byKey }: StreetNet, ...lines: StreetBreakLine[]): NetStreet[] {
  return lines.flatMap(({ crossStreetKeys }) => crossStreetKeys).flatMap((key) => byKey.get(key) ?? [])
}

function without(lines: readonly StreetBreakLine[], spans: readonly Span[]): StreetBreakLine[] {
  const found = new Set(spans.flatMap(({ start, stop }) => [start, stop]))
  return lines.filter((line) => !found.has(line))
}

/** Crossings lie beside each other or one in the other. */
function pairUp(
  lines: readonly StreetBreakLine[],
  belong: (start: StreetBreakLine, stop: StreetBreakLine) => boolean,
): Span[] {
  const begun: StreetBreakLine[] = []
  return lines.flatMap((stop): Span[] => {
    if (!stop.closes) {
      begun.push(stop)
      return []
    }
    const start = begun.findLast((line) => belong(line, stop))
    if (!start) return []
    begun.splice(begun.indexOf(start), 1)
    return [{ start, stop }]
  })
}

/**
 * Whether the other streets come up to this one all the way between the lines. Without two
 * corners on one border there is no telling.
 */
function isTakenUp(
  others: readonly NetStreet[],
  street: NetStreet,
  start: StreetBreakLine,
  stop: StreetBreakLine,
): boolean | undefined {
  const ends = (['ptStart', 'ptStop'] as const).filter(
    (_, i) => start.curbReturnKeys[i] && stop.curbReturnKeys[i],
  )
  if (ends.length === 0) return undefined
  return ends.some((end) =>
    pointsBeside(street, start.apexLine[end], stop.apexLine[end]).every((point) =>
      others.some((other) => isInStreet(other, point)),
    ),
  )
}

/** Some points just outside the border between two points of it. */
function pointsBeside(street: NetStreet, from: GeomPoint, to: GeomPoint): GeomPoint[] {
  const path = borderNear(street, from)
  const toLeft = outwardOf(street, path) * OUTSIDE
  const [a, b] = [from, to].map((point) => path.getOffsetsToPoint(point)?.fromStart ?? 0)
  return [0.25, 0.5, 0.75].map((part) => pointOnPath(path, a + part * (b - a), toLeft))
}

function overSeam(lines: readonly StreetBreakLine[]): Span[] {
  const starts = lines.filter(({ closes }) => !closes)
  return lines.flatMap((stop): Span[] => {
    const start =
      stop.closes && starts.find((line) => line.axisOffset > stop.axisOffset && shareStreet(line, stop))
    return start ? [{ start, stop, isOverSeam: true }] : []
  })
}

/**
 * Beside a branch the lane lines go on: up to the junction behind the fork, or to the end of the street when
 * the branch begins beside it.
 */
function withoutForks(
  net: StreetNet,
  street: NetStreet,
  lines: readonly StreetBreakLine[],
  corners: CornersByKey,
  settled: readonly IntersectionAreaRecord[],
): StreetBreakLine[] {
  const isFork = ({ curbReturnKeys }: StreetBreakLine) =>
    !curbReturnKeys.some((key) => isSquare(corners.get(key)))
  const isBranch = (other: NetStreet) => leaves(net, other, street) || leaves(net, street, other)
  const toEnd = (line: StreetBreakLine) => Math.abs(endBeyond(street, line) - line.axisOffset)
  const leadsToJunction = (line: StreetBreakLine) =>
    lines.some((other) => other.closes === line.closes && !isFork(other) && toEnd(other) < toEnd(line)) ||
    settled.some(
      (area) =>
        area.intLocation === (line.closes ? streetStart : streetStop) &&
        cornersOf(area, corners).some(isSquare),
    )
  const endsBeside = (line: StreetBreakLine) => {
    const across = endLines(street)[line.closes ? 0 : 1]
    const places = [0.1, 0.5, 0.9].map((part) => across.getPointAtLength(part * across.getLength()))
    return !crossStreets(net, line).some((other) => places.some((place) => isInStreet(other, place)))
  }
  const joints = goesOn(street)
  return lines.filter((line) => {
    if (!isFork(line)) return true
    const leadsOn = joints[line.closes ? 0 : 1] || leadsToJunction(line)
    return leadsOn ? !crossStreets(net, line).every(isBranch) : !endsBeside(line)
  })
}

/** Where the street itself ends in another one. Where one just touches it, the lane lines go on. */
function atEnds(net: StreetNet, street: NetStreet, lines: readonly StreetBreakLine[]): Span[] {
  const reach = street.width + 2 * net.settings.interiorStripeSetback
  const near = lines.filter((line) => Math.abs(endBeyond(street, line) - line.axisOffset) <= reach)
  const cornersAt = ({ closes }: StreetBreakLine) =>
    lines
      .filter((line) => line.closes === closes)
      .flatMap(({ curbReturnKeys }) => curbReturnKeys.filter(Boolean))
  const isJunction = (line: StreetBreakLine) =>
    near.some(({ closes }) => closes === line.closes) || new Set(cornersAt(line)).size > 1
  return lines
    .filter((line) => near.includes(line) || endsIn(net, street, line, isJunction(line)))
    .map((line) => (line.closes ? { stop: line } : { start: line }))
}

function shareStreet(a: StreetBreakLine, b: StreetBreakLine): boolean {
  return a.crossStreetKeys.some((key) => b.crossStreetKeys.includes(key))
}

/** The end of the street on the side of the line's area. */
function endBeyond({ axis }: NetStreet, { closes }: StreetBreakLine): number {
  return closes ? 0 : axis.getLength()
}

/**
 * Whether the street begins or ends in the one that it meets at the line. Of two that run into each other,
 * the lane lines of the older one go on, unless it ends at a junction anyway.
 */
function endsIn(net: StreetNet, street: NetStreet, line: StreetBreakLine, isJunction: boolean): boolean {
  const end = endBeyond(street, line)
  const others = crossStreets(net, line)
  const all = net.streets.filter((other) => other !== street)
  const isCovered = [0.01, 0.2].every((part) => {
    const isTaken = (by: readonly NetStreet[], toLeft: number) => {
      const at = street.axis.getAlignmentAtLength(end - part * (end - line.axisOffset), toLeft)
      return at !== undefined && by.some((other) => isInStreet(other, at.ptAlign))
    }
    // Streets that come from both sides may end just on the axis.
    const sides = [OUTSIDE, -OUTSIDE]
    return isTaken(others, 0) || sides.some((side) => isTaken(others, side) && isTaken(all, -side))
  })
  return (
    isCovered && (isJunction || !others.some((other) => other.key > street.key && hasEndIn(other, street)))
  )
}

/** An end at a joint is none: the road goes on there. */
function hasEndIn(street: NetStreet, other: NetStreet): boolean {
  const { axis } = street
  const joints = goesOn(street)
  const ends = [1, axis.getLength() - 1].filter((_, i) => !joints[i])
  return ends.some((at) => isInStreet(other, axis.getPointAtLength(at)))
}
