import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { measuredEnds } from './areas'
import { crossSectionOf, isDivider, isStripe, widthOf } from './components'
import { type KeptEnds, keptSections } from './keptPlaces'
import { lineBeside } from './lineBeside'
import type { Editable, StreetComponent, StripeRecord } from './records'
import { displacedLine, keepBays, settleBays } from './turnBay'

/** A stripe with the lines that it is drawn along. */
export interface PlacedStripe {
  record: StripeRecord
  primary: GeomPolyArc
  /** The undisplaced line of a stripe with a turn bay. */
  axis?: GeomPolyArc
}

export interface Layout {
  stripes: PlacedStripe[]
  /** Path data of the line that separates the directions of travel. */
  travelDirBorder: string
  /** Inches from the axis to that line, to the left. */
  travelBorderOffset: number
}

/**
 * Writes the line of every record of the cross-section, from half its width left of the axis to the right.
 * After an edit of the axis, with the one from before, sections and turn bays keep their places.
 */
export function layOut(
  components: readonly Editable<StreetComponent>[],
  axis: GeomPolyArc,
  before?: GeomPolyArc,
): Layout {
  const kept = before && measuredEnds(components, before, axis)
  const section = crossSectionOf(components)
  const stripes: PlacedStripe[] = []
  const beside = (offset: number) => lineBeside(axis, offset)
  let offset = widthOf(components) / 2
  let nearest = Number.POSITIVE_INFINITY
  let nearestLine = axis
  let divider: { path: string; offset: number } | undefined
  for (const [i, record] of section.entries()) {
    if (isStripe(record)) {
      const line = beside(offset)
      if (Math.abs(offset) < Math.abs(nearest)) {
        nearest = offset
        nearestLine = line
      }
      stripes.push(placeStripe(record, line, kept))
      continue
    }
    const far = offset - record.width
    const center = (offset + far) / 2
    record.profile = pathDataOf(beside(center))
    if (isDivider(record)) {
      const isFront = borderSide(center, section[i - 1], section[i + 1]) === 'front'
      const edge = isFront ? offset : far
      divider = { path: pathDataOf(beside(edge)), offset: edge }
    }
    offset = far
  }
  return {
    stripes,
    travelDirBorder: divider?.path || pathDataOf(nearestLine),
    travelBorderOffset: divider?.offset ?? nearest,
  }
}

/** The edge of the divider that is nearer the axis, or the one without a turn bay. */
function borderSide(center: number, front?: StreetComponent, back?: StreetComponent): 'front' | 'back' {
  const frontBay = isStripe(front) && !!front.axis
  const backBay = isStripe(back) && !!back.axis
  if (frontBay !== backBay) return frontBay ? 'back' : 'front'
  return center > 0 ? 'back' : 'front'
}

function placeStripe(record: Editable<StripeRecord>, line: GeomPolyArc, kept?: KeptEnds): PlacedStripe {
  if (record.axis && kept) {
    keepBays(record, line, kept)
    record.axis.patterns = keptSections(record.axis, line, kept)
  }
  if (record.axis) {
    settleBays(record, line.arrSegments.length)
    if (record.axis) record.axis.profile = pathDataOf(line)
  }
  const primary = record.axis ? displacedLine(record, line) : line
  if (kept) record.primary.patterns = keptSections(record.primary, primary, kept)
  record.primary.profile = record.axis ? primary.getSvgPathData() : pathDataOf(line)
  return { record, primary, ...(record.axis && { axis: line }) }
}

function pathDataOf(line: GeomPolyArc): string {
  const text = line.getSvgPathData()
  return line.isClosed && text ? text.replace(/\s*z?$/i, ' Z') : text
}
