import { streetIntersectionLocation } from '../tenum'
import { GeomLine } from '../utility/GeomLine'
import { readPolyArc, readSegments } from '../utility/GeomPath'
import type { GeomPoint } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { lineBeside } from './lineBeside'
import type {
  HiddenSegment,
  IntersectionAreaRecord,
  RegionRecord,
  StripeRecord,
  StripeSetback,
} from './records'

/** A street or transition, as its lane fills need it. */
export interface FilledStreet {
  /** From left to right; region i lies between stripes i and i + 1. */
  stripes: readonly StripeRecord[]
  regions: readonly (RegionRecord | null)[]
  /** In the order of the street. */
  areas: readonly IntersectionAreaRecord[]
  start: Joint
  stop: Joint
}

/** What a shape that is joined at an end means for the fills there. */
export interface Joint {
  /** Of its area next to the joint: some may reach into this street. */
  setbacks?: readonly StripeSetback[]
  /** An area of it covers the joint, so that nothing is filled up to there. */
  isCovered?: boolean
}

export interface FillSettings {
  stripeWidth: number
  /** How far fills end before an intersection where no stripe says so. */
  setback: number
  /** Between two intersections, what is shorter is left out, as the lane lines are. */
  shortest: number
}

export interface LaneFill {
  d: string
  fill: string
  opacity: number
}

/** The stretch between two areas, or an area and an end of the street. */
interface Stretch {
  from?: IntersectionAreaRecord
  to?: IntersectionAreaRecord
}

const { streetStart, streetMid, streetBothEnds } = streetIntersectionLocation

/** The colours of the regions, outside the areas that hide lane lines. Dividers lie over lanes. */
export function laneFills(street: FilledStreet, settings: FillSettings): LaneFill[] {
  const lanes: LaneFill[] = []
  const dividers: LaneFill[] = []
  const stretches = stretchesOf(street)
  street.regions.forEach((region, i) => {
    if (!region?.fillColor) return
    const { fillColor: fill, opacity } = region
    const band = new Band(street, i, settings)
    for (const stretch of stretches) {
      const d = band.outline(stretch)
      const list = region.__serializedType === 'divider' ? dividers : lanes
      if (d) list.push({ d, fill, opacity: Number.isFinite(opacity) ? opacity! : 1 })
    }
  })
  return [...lanes, ...dividers]
}

function stretchesOf({ areas, start, stop }: FilledStreet): Stretch[] {
  const cuts = areas.filter(({ suppressStripes }) => suppressStripes)
  const last = cuts.at(-1)
  if (!last) return [{}]
  // On a loop, the area around its start also ends the last stretch.
  if (last.intLocation === streetBothEnds) cuts.unshift(last)
  const stretches: Stretch[] = cuts.slice(1).map((to, i) => ({ from: cuts[i], to }))
  const beginsCovered = cuts[0].intLocation === streetStart || cuts[0].intLocation === streetBothEnds
  if (!beginsCovered && !start.isCovered) stretches.unshift({ to: cuts[0] })
  const goesOn = last.intLocation === streetMid ? !stop.isCovered : last.intLocation === streetStart
  if (goesOn) stretches.push({ from: last })
  return stretches
}

interface Side {
  key: number
  path: GeomPolyArc
  length: number
  isBorder: boolean
  hidden: readonly HiddenSegment[]
}

/** Where a fill ends: a distance along each side, and the edge that it follows from one side to the other. */
interface End {
  at: [number, number]
  edge?: GeomPolyArc
}

/** A region from the outer edge of the stripe on its left to that of the one on its right. */
class Band {
  private readonly sides: readonly [Side, Side]
  private readonly joints: Record<'start' | 'stop', Joint>

  constructor(
    { stripes, start, stop }: FilledStreet,
    index: number,
    private readonly settings: FillSettings,
  ) {
    const half = settings.stripeWidth / 2
    this.joints = { start, stop }
    this.sides = [
      sideOf(stripes[index], half, index === 0),
      sideOf(stripes[index + 1], -half, index === stripes.length - 2),
    ]
  }

  /** Nothing when the fill is too short on one of its sides. */
  outline({ from, to }: Stretch): string | undefined {
    const start = hasEdges(from) ? this.endAt(from, 'start', false) : this.joined('start')
    const stop = hasEdges(to) ? this.endAt(to, 'stop', hasEdges(from)) : this.joined('stop')
    const shortest = hasEdges(from) && hasEdges(to) ? this.settings.shortest : 0
    if (!start.at.every((at, i) => at + shortest < stop.at[i])) return undefined
    const [left, right] = this.sides.map(({ path }, i) => path.stretch(start.at[i], stop.at[i]))
    const across = start.edge ?? straight(right.getPointStart(), left.getPointStart())
    const back = stop.edge ?? straight(left.getPointStop(), right.getPointStop())
    if (start.edge) across.reverse()
    right.reverse()
    const outline = new GeomPolyArc([], true)
    outline.append(across, left, back, right)
    return outline.getSvgPathData()
  }

  /** At an end of the street: whole, but for the setbacks of an area beyond the joint. */
  private joined(end: 'start' | 'stop'): End {
    const reach = this.sides.map(({ key }) => {
      const setback = this.joints[end].setbacks?.find(({ otherStripe }) => otherStripe?.key === key)
      return Math.abs(setback?.extraOffset ?? 0)
    })
    const [left, right] = this.sides
    // Border stripes have no setback: they go with the lane line.
    if (left.isBorder) reach[0] = reach[1]
    if (right.isBorder) reach[1] = reach[0]
    return { at: end === 'start' ? [reach[0], reach[1]] : [left.length - reach[0], right.length - reach[1]] }
  }

  /** `end` is that of the fill: it starts where an area stops. */
  private endAt(area: IntersectionAreaRecord, end: 'start' | 'stop', hasStart: boolean): End {
    const edge = this.edgeOf(area, end)
    const crossings = this.sides.map(({ path }) => path.getIntersection(edge)[0])
    const setbacks = this.setbacksAt(area, end)
    const [left, right] = this.sides.map((side, i) => {
      const crossing = crossings[i]
      if (crossing) return crossing.offset0 + (end === 'start' ? setbacks[i] : -setbacks[i])
      return lineEnd(area, end, side) ?? (isBeyond(area, end, hasStart) ? 0 : side.length)
    })
    if (isUnderBridgeEnd(area, end))
      return { at: [inSight(this.sides[0], left, end), inSight(this.sides[1], right, end)] }
    const [a, b] = crossings
    const follows = area.isUnderpass && a && b
    return { at: [left, right], edge: follows ? pieceBetween(edge, a.offset1, b.offset1) : undefined }
  }

  /** Long enough to cross both sides. */
  private edgeOf(area: IntersectionAreaRecord, end: 'start' | 'stop'): GeomPolyArc {
    const text = end === 'start' ? area.edgeStop || area.border2 : area.edgeStart || area.border1
    const edge = readPolyArc(text).clone()
    edge.inflate(edge.getMidPoint(), 3 * this.settings.stripeWidth)
    return edge
  }

  private setbacksAt(area: IntersectionAreaRecord, end: 'start' | 'stop'): [number, number] {
    if (area.isUnderpass) return [0, 0]
    const setbacks = end === 'start' ? area.stripeSetbacksStop : area.stripeSetbacksStart
    const [left, right] = this.sides.map((side) => setbacks?.find(({ key }) => key === side.key)?.offset)
    return [left ?? right ?? this.settings.setback, right ?? left ?? this.settings.setback]
  }
}

function sideOf({ key, primary, hiddenSegments }: StripeRecord, outward: number, isBorder: boolean): Side {
  const line = new GeomPolyArc(readSegments(primary.profile), /z\s*$/i.test(primary.profile))
  const path = lineBeside(line, outward)
  return { key, path, length: path.getLength(), isBorder, hidden: hiddenSegments ?? [] }
}

/** A bridge that ends on the street has corners on one border only, and may leave its area at a slant. */
function isUnderBridgeEnd(area: IntersectionAreaRecord, end: 'start' | 'stop'): boolean {
  const keys = end === 'start' ? [area.stopB1key, area.stopB2key] : [area.startB1key, area.startB2key]
  return !!area.isUnderpass && keys.filter(Boolean).length === 1
}

/** Where the stripe comes into sight, from that place on toward the middle of the fill. */
function inSight({ hidden, length }: Side, at: number, end: 'start' | 'stop'): number {
  const cover = hidden.find(
    ({ startPct, stopPct }) => startPct * length - 1 < at && at < stopPct * length + 1,
  )
  return cover ? length * (end === 'start' ? cover.stopPct : cover.startPct) : at
}

/** Where the lane line ends before an area whose edge lies beyond the end of the street. */
function lineEnd(
  area: IntersectionAreaRecord,
  end: 'start' | 'stop',
  { key, length }: Side,
): number | undefined {
  if (area.isUnderpass) return undefined
  const setbacks = end === 'start' ? area.stripeSetbacksStop : area.stripeSetbacksStart
  const at = setbacks?.find((setback) => setback.key === key)?.fromStart
  return at !== undefined && at > 0 && at < length ? at : undefined
}

/** An area that was not laid out doesn't end a fill. */
function hasEdges(area: IntersectionAreaRecord | undefined): area is IntersectionAreaRecord {
  return !!area?.edge1 && !!area.edge2
}

/** Whether a side that misses the area's edge lies before it, not behind it. */
function isBeyond({ intLocation }: IntersectionAreaRecord, end: 'start' | 'stop', hasStart: boolean) {
  if (end === 'start') return intLocation === streetStart
  return !hasStart && (intLocation === streetStart || intLocation === streetMid)
}

function pieceBetween(path: GeomPolyArc, from: number, to: number): GeomPolyArc {
  const piece = path.stretch(Math.min(from, to), Math.max(from, to))
  if (from > to) piece.reverse()
  return piece
}

function straight(from: GeomPoint | null, to: GeomPoint | null): GeomPolyArc {
  return new GeomPolyArc(from && to ? [new GeomLine(from, to)] : [])
}
