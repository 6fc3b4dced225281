import { readPolyArc } from '../../utility/GeomPath'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomPolyArc } from '../../utility/GeomPolyArc'
import { parseToGeomPoint } from '../../utility/Utility'
import { type CurbReturn, findStripe, type StreetNet } from '../engine/net'
import { pieceOf, pointOnPath } from '../engine/paths'
import type { CurbReturnStripeRecord } from '../records'

/** A curb return with the paths that its records measure. */
export interface Corner {
  apex: GeomPoint
  sides: [Side, Side]
  /** Of the curb line. */
  strokeWidth: number
}

/** One of the two border stripes that the curb line joins. */
export interface Side {
  record: CurbReturnStripeRecord
  /** The stripe; a loop when its street is one. */
  path: GeomPolyArc
}

/** Nothing when one of the streets or stripes is missing. */
export function cornerOf(net: StreetNet, { apex, stripes }: CurbReturn): Corner | undefined {
  const [one, other] = stripes.map((record) => sideOf(net, record))
  if (!one || !other) return undefined
  const { keyStreet, keyStripe } = one.record
  return { apex, sides: [one, other], strokeWidth: findStripe(net, keyStreet, keyStripe)!.strokeWidth }
}

export function sideOf(net: StreetNet, record: CurbReturnStripeRecord): Side | undefined {
  const stripe = findStripe(net, record.keyStreet, record.keyStripe)
  return stripe && { record, path: stripe.path }
}

/** The point with the digits that documents keep, so that a stored corner is fitted like a new one. */
export function storedPoint(point: GeomPoint): GeomPoint {
  return parseToGeomPoint(String(point)) ?? point
}

/** Left of a setback that has no room, so that its side of the apex can still be told. */
export const SMALLEST_SETBACK = 0.1

/** Whether the curb line meets the stripe beyond the apex; otherwise before it. */
export function isBeyondApex({ apexOffset, setbackOffset }: CurbReturnStripeRecord): boolean {
  return setbackOffset > apexOffset
}

/** Whether the apex lies beside the ring, not on its stripe: the other street ends there. */
export function isApart(path: GeomPolyArc, apexOffset: number, apex: GeomPoint): boolean {
  return path.isClosed && !pointOnPath(path, apexOffset).proximityTest(apex, 1)
}

/** A stripe with what its setback may run on to. */
export interface Track {
  path: GeomPolyArc
  /** Distance of the stripe's own start from that of the path. */
  before: number
}

/**
 * The stripe, and on the side of the setback what goes on from its end: the connected stripe or the loop's
 * next round. Else it goes on as it was, as far as the corner reaches.
 */
export function trackOf({ path, record }: Side): Track {
  const next = record.extendedInfo ? connectedStripe(record.extendedInfo) : path.isClosed && path
  if (!next) return lengthened(path, record)
  const isBeyond = isBeyondApex(record)
  const [first, second] = isBeyond ? [path, next] : [next, path]
  const track = new GeomPolyArc([...first.arrSegments, ...second.arrSegments])
  return { path: track, before: isBeyond ? 0 : next.getLength() }
}

/** First and last distance along the stripe that its track reaches. */
export function limitsOf(side: Side): [start: number, stop: number] {
  const { path, before } = trackOf(side)
  return [-before, path.getLength() - before]
}

/** The piece between two distances along the stripe, in any order. */
export function stretchOf(side: Side, a: number, b: number): GeomPolyArc {
  const { path, before } = trackOf(side)
  return path.stretch(before + Math.min(a, b), before + Math.max(a, b))
}

function lengthened(path: GeomPolyArc, record: CurbReturnStripeRecord): Track {
  const { apexOffset, setbackOffset, setbackPreDrag = setbackOffset } = record
  const places = [0, path.getLength(), apexOffset, setbackOffset, setbackPreDrag]
  const [from, to] = [Math.min(...places), Math.max(...places)]
  return from < 0 || to > places[1] ? { path: pieceOf(path, from, to), before: -from } : { path, before: 0 }
}

/** The stripe of a connected transition, in the direction of the stripe that it continues. */
function connectedStripe({ stripePath, backwards }: NonNullable<CurbReturnStripeRecord['extendedInfo']>) {
  if (!backwards) return readPolyArc(stripePath)
  const path = readPolyArc(stripePath).clone()
  path.reverse()
  return path
}

/** Lets the curb line meet the stripe at the distance from the apex, on the side where it does. */
export function moveSetback(side: Side, distance: number): void {
  const { record } = side
  const reach = Math.max(distance, SMALLEST_SETBACK)
  record.setbackOffset = record.apexOffset + (isBeyondApex(record) ? reach : -reach)
  record.ptSetback = String(setbackPoint(side))
}

/** Where the curb line meets the stripe, or the stripe that goes on from it. */
export function setbackPoint(side: Side): GeomPoint {
  return besideSetback(side, 0)
}

/** The point to the left of the setback point, at right angles to the stripe. */
export function besideSetback(side: Side, toLeft: number): GeomPoint {
  const { record, path } = side
  const at = record.setbackOffset
  if (!record.extendedInfo || (at >= 0 && at <= path.getLength())) return pointOnPath(path, at, toLeft)
  const track = trackOf(side)
  return pointOnPath(track.path, at + track.before, toLeft)
}
