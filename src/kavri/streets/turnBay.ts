import { Limits } from '../tenum'
import type { GeomSegment } from '../utility/GeomIntersect'
import { GeomOffsetArc } from '../utility/GeomOffsetArc'
import { readPolyArc } from '../utility/GeomPath'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { GeomStripe } from './GeomStripe'
import { type KeptEnds, placingOn } from './keptPlaces'
import { isPaintable } from './patternSections'
import { copyOf, type Editable, type StripeBays, type StripeRecord, type TurnBay } from './records'

/** The end of a stripe whose fields describe a turn bay. */
export type BayEnd = 'Start' | 'Stop'

const NAMES = ['arcOffset', 'stopOffset', 'trLen', 'trPct', 'trRadius'] as const

/** The fields of one end by their common names. */
export interface BayFields {
  /** Inches by which the end segment is moved to its left before the bay is drawn along it. */
  arcOffset?: number
  stopOffset?: number
  trLen?: number
  trPct?: number
  trRadius?: number
  trCurveOffset?: number
}

export function readBay(bay: Readonly<TurnBay>, end: BayEnd): BayFields {
  const fields: BayFields = { trCurveOffset: bay[`trCurve${end}Offset`] }
  for (const name of NAMES) fields[name] = bay[`${name}${end}`]
  return fields
}

/** Fields that are there are set; those that are undefined are removed. */
export function writeBay(bay: Editable<TurnBay>, end: BayEnd, fields: BayFields): void {
  const set = (name: keyof TurnBay, value: number | undefined) => {
    if (value === undefined) delete bay[name]
    else bay[name] = value
  }
  if ('trCurveOffset' in fields) set(`trCurve${end}Offset`, fields.trCurveOffset)
  for (const name of NAMES) if (name in fields) set(`${name}${end}`, fields[name])
}

/** What a bay loses when it goes; its radius stays for the next one. */
export const NO_BAY: BayFields = {
  arcOffset: undefined,
  stopOffset: undefined,
  trLen: undefined,
  trPct: undefined,
  trCurveOffset: undefined,
}

export const hasBay = (bay: Readonly<TurnBay>, end: BayEnd) => !!bay[`arcOffset${end}`]

/** On a single segment the bay of the stop end has the fields of the start, too. */
export const isStopBayInStartFields = (bay: Readonly<TurnBay>) =>
  hasBay(bay, 'Start') && bay.stopOffsetStart === bay.arcOffsetStart

/** Without bays to copy, the stripe has none afterwards. */
export function copyBays(to: Editable<StripeBays>, from: StripeBays = {}): Editable<StripeBays> {
  for (const end of ['Start', 'Stop'] as const) writeBay(to, end, readBay(from, end))
  if (from.axis) to.axis = copyOf(from.axis)
  else delete to.axis
  return to
}

/** Inches that the bays of the left and the right stripe need between them, at the end where they need most. */
export function roomForBays([left, right]: readonly StripeBays[]): number {
  return Math.max(...(['Start', 'Stop'] as const).map((end) => shiftAt(right, end) - shiftAt(left, end)))
}

/** Inches by which a bay moves that end of the stripe to the left. */
function shiftAt(bay: StripeBays, end: BayEnd): number {
  if (!isStopBayInStartFields(bay)) return 2 * (bay[`arcOffset${end}`] ?? 0)
  return end === 'Stop' ? 2 * bay.arcOffsetStart! : 0
}

/** What rounding leaves of a fraction: no path is that short. */
const NO_SHARE = 1e-9

/** A bay keeps its size on a street that gets much longer: it may have smaller fractions than drags allow. */
function smallestShare({ trPct = 0, trCurveOffset = 0 }: BayFields): number {
  const shares = [trPct - trCurveOffset, trCurveOffset, 1 - trPct - trCurveOffset]
  const usual = Limits.minOffsetArcCurveStartOffset
  return shares.every((share) => share > NO_SHARE) ? Math.min(usual, ...shares) : usual
}

/**
 * The bay's path along its segment of the undisplaced line. Where the segment is too short for the whole
 * offset, the bay gets narrower and still meets the line.
 */
export function bayPath(
  segment: GeomSegment,
  fields: BayFields,
  smallest = smallestShare(fields),
): GeomOffsetArc {
  const { arcOffset = 0, trRadius, trLen, trPct, stopOffset = 0, trCurveOffset } = fields
  const path = new GeomOffsetArc([segment], trRadius, trLen, trPct, stopOffset, trCurveOffset)
  path.smallestShare = smallest
  path.inflateAxis(arcOffset)
  path.calculateOffsetPath()
  const cut = stopOffset - path.stopOffset
  if (!cut) return path
  path.inflateAxis(arcOffset === stopOffset ? -cut : cut)
  path.calculateOffsetPath()
  return path
}

/** Inches of straight line that are left before the curve of a bay, and behind it. */
const EDGE = 12
/** Inches that are left for the curve and the line behind it when a street is cut off in a bay's storage. */
const SHORTEST = 0.1
const ROUNDING = 1e-9

/**
 * After an edit of the street's course: the curve of each bay stays where it is on the undisplaced line, for
 * which the record still has the old one. Where the street now ends within the curve, the rest has to do.
 */
export function keepBays(stripe: Editable<StripeRecord>, line: GeomPolyArc, kept: KeptEnds): void {
  if (!stripe.axis) return
  const before = new GeomPolyArc(readPolyArc(stripe.axis.profile).arrSegments, line.isClosed)
  const isBetween = kept.start && kept.stop
  for (const slot of ['Start', 'Stop'] as const) {
    const atEnd = slot === 'Stop' || isStopBayInStartFields(stripe)
    const place = placingOn(before, line, isBetween ? { start: !atEnd, stop: atEnd } : kept, [])
    const [old, now] = [before, line].map((path) => endSegment(path, atEnd))
    if (!hasBay(stripe, slot) || !old || !now) continue
    const bay = bayPath(old.segment, readBay(stripe, slot))
    const { transitionPercentFromStart: middle, curveStartOffset: half } = bay
    const ends = [middle - half, middle + half].map((at) => place(old.from + at * old.length) - now.from)
    const least = 2 * Math.abs(bay.stopOffset)
    const [from, to] = atEnd
      ? within(now.length, now.length - ends[1], now.length - ends[0], least)
          .map((at) => now.length - at)
          .reverse()
      : within(now.length, ends[0], ends[1], least)
    const [trPct, trCurveOffset] = [(from + to) / 2 / now.length, (to - from) / 2 / now.length]
    // An edit that comes back to where it began changes nothing.
    const hasMoved = Math.abs(trPct - middle) + Math.abs(trCurveOffset - half) > ROUNDING
    if (hasMoved) writeBay(stripe, slot, { trPct, trCurveOffset })
  }
}

/**
 * The curve on what is left of a line, from the bay's own end. The storage before it stays; the curve has at
 * least the given length if it had it, and there is room.
 */
function within(length: number, from: number, to: number, least: number): [number, number] {
  const edge = Math.min(EDGE, length / 25)
  const start = Math.min(Math.max(from, edge), length - SHORTEST)
  const end = Math.min(to, length - Math.min(edge, (length - start) / 2))
  return [start, Math.max(end, start + Math.min(least, to - from, length - edge - start))]
}

function endSegment(path: GeomPolyArc, atEnd: boolean) {
  const segment = path.arrSegments.at(atEnd ? -1 : 0)
  const length = segment?.getLength()
  if (!segment || !length) return undefined
  return { segment, length, from: atEnd ? path.getLength() - length : 0 }
}

/** Puts the fields where they belong on a line with that many segments, and forgets the bays that are gone. */
export function settleBays(stripe: Editable<StripeRecord>, segments: number): void {
  const [first, last] = [hasBay(stripe, 'Start'), hasBay(stripe, 'Stop')]
  if (segments > 1 && !last && isStopBayInStartFields(stripe)) moveBay(stripe, 'Start', 'Stop')
  if (segments === 1 && last) {
    if (first) writeBay(stripe, 'Stop', NO_BAY)
    else moveBay(stripe, 'Stop', 'Start')
  }
  forgetClosedBays(stripe)
}

/** The undisplaced line is painted beside a bay only, and there is none without bays. */
export function forgetClosedBays(stripe: Editable<StripeRecord>): void {
  const atStart = hasBay(stripe, 'Start') && !isStopBayInStartFields(stripe)
  const atStop = hasBay(stripe, 'Stop') || isStopBayInStartFields(stripe)
  if (!atStart && !atStop) delete stripe.axis
  const covered = stripe.axis?.patterns.findIndex((section) => !isPaintable(section)) ?? -1
  if (!stripe.axis || covered < 0) return
  const [first, ...others] = stripe.axis.patterns.slice(
    atStart ? 0 : covered,
    atStop ? undefined : covered + 1,
  )
  stripe.axis.patterns = [{ ...first, startPct: 0 }, ...others]
}

function moveBay(stripe: Editable<StripeRecord>, from: BayEnd, to: BayEnd): void {
  const { trRadius: _, ...fields } = readBay(stripe, from)
  writeBay(stripe, to, fields)
  writeBay(stripe, from, NO_BAY)
}

/** The stripe's own line: the undisplaced one with its bays. Both lists of sections follow. */
export function displacedLine(stripe: Editable<StripeRecord>, axis: GeomPolyArc): GeomPolyArc {
  const line = new GeomPolyArc(axis.arrSegments)
  const multiSegment = axis.arrSegments.length > 1
  for (const end of ['Start', 'Stop'] as const) {
    const segment = axis.arrSegments.at(end === 'Start' ? 0 : -1)
    if (!segment || !hasBay(stripe, end)) continue
    const path = bayPath(segment, readBay(stripe, end))
    const atEnd = end === 'Stop' || isStopBayInStartFields(stripe)
    refitSections(stripe, axis, path, { atEnd, multiSegment })
    line.arrSegments.splice(end === 'Start' ? 0 : -1, 1, ...path.getGeomPolyArc().arrSegments)
  }
  return line
}

interface BayPlace {
  atEnd: boolean
  multiSegment: boolean
}

/** Makes the sections of the undisplaced line part where the bay does. */
function refitSections(
  stripe: Editable<StripeRecord>,
  axis: GeomPolyArc,
  path: GeomOffsetArc,
  { atEnd, multiSegment }: BayPlace,
): void {
  if (!stripe.axis) return
  const { transitionPercentFromStart, stopOffset, transitionRadius, curveStartOffset } = path
  stripe.axis.patterns = new GeomStripe(axis, 0, stripe.axis.patterns, [], 0, {
    transitionPercentFromStart,
    stopOffset,
    transitionRadius,
    curveStartOffset,
    multiSegment,
    atEnd,
    curveStopOffset: curveStartOffset,
  }).arrPatterns
}
