import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { Street } from '../shape/road/street'
import { agentName } from '../tenum'
import type { GeomAlign } from '../utility/GeomAlign'
import { GeomPoint } from '../utility/GeomPoint'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { createGeomPolyArcFromPoints } from '../utility/UtilityGeom'
import { cosDeg, sinDeg } from '../utility/UtilityMath'

const FOOT = 12
/** Inches from where another street meets a lane: nearer the pavement is that street's, farther no car turns. */
const TURNING = [15, 20, 25, 30].map((feet) => feet * FOOT)
/** Inches to both sides in which a lane has its line of the map. */
const ASIDE = 60 * FOOT
/** Inches: carriageways with less between them lie side by side. */
const GAP = 3 * FOOT
/** Streets that meet at fewer degrees fork, or go on. */
const FORK_DEGREES = 35

/** A way of the map, or a drawn street. */
interface Line {
  axis: GeomPolyArc
}

export interface MapWay extends Line {
  name?: string
  isOneWay: boolean
}

function headingAt({ axis }: Line, point: GeomPoint): number {
  return axis.getAlignmentAtLength(axis.getOffsetsToPoint(point)!.fromStart)!.rotateDeg
}

const distanceTo = ({ axis }: Line, point: GeomPoint) => axis.getPointClosest(point)!.distance(point)

/** Where other streets meet the way. */
function junctionsOf(way: MapWay, ways: readonly MapWay[]): GeomAlign[] {
  return ways
    .filter(({ name }) => name !== way.name)
    .flatMap((other) =>
      other.axis.arrSegments
        .flatMap(({ ptStart, ptStop }) => [ptStart, ptStop])
        .filter((point) => distanceTo(way, point) < 1)
        .map((ptAlign) => ({
          ptAlign,
          rotateDeg: headingAt(way, ptAlign),
          other: headingAt(other, ptAlign),
        })),
    )
    .filter(({ rotateDeg, other }) => Math.abs(sinDeg(other - rotateDeg)) > sinDeg(FORK_DEGREES))
}

/** The lines beside the place, by how many inches to its left they lie, the nearest first. */
function linesBeside({ ptAlign: { x, y }, rotateDeg }: GeomAlign, lines: readonly Line[]) {
  const ends = [-ASIDE, ASIDE].map(
    (toLeft) => new GeomPoint(x - toLeft * sinDeg(rotateDeg), y + toLeft * cosDeg(rotateDeg)),
  )
  const across = createGeomPolyArcFromPoints(ends)
  return lines
    .flatMap((line) => across.getIntersection(line.axis).map(({ pt, offset0 }) => ({ line, pt, offset0 })))
    .map(({ line, pt, offset0 }) => ({
      pt,
      toLeft: offset0 - ASIDE,
      along: cosDeg(headingAt(line, pt) - rotateDeg),
    }))
    .sort((a, b) => Math.abs(a.toLeft) - Math.abs(b.toLeft))
}

/**
 * For tests: where cars turn, the one-way lanes that lie more than a foot beside their line of the map and
 * farther than they must so that opposing lanes don't overlap, for which both give way alike. Each is told by
 * how many feet its line lies to its left, how many that may be, and the place in feet.
 */
export function strayLanes(ways: readonly MapWay[]): string[] {
  const lines = ways.filter(({ isOneWay }) => isOneWay)
  const junctions = lines.flatMap((way) => junctionsOf(way, ways))
  const lanes = kavri.diagramManager
    .findShapesByAgentName(agentName.street)
    .map((shape) => agentOf<Street>(shape))
    .filter((street) => street.getHints()?.oneway)
    .map((street) => ({ axis: street.getAxisPath(), width: street.getStreetWidth() }))
  const strayAt = (width: number, place: GeomAlign) => {
    const beside = linesBeside(place, lines)
    const own = beside.find(({ along }) => along > 0.7)
    // The map ends here.
    if (!own) return []
    const opposing = beside.find(({ along }) => along < -0.7)
    const [opposite] = opposing
      ? lanes
          .filter((lane) => cosDeg(headingAt(lane, opposing.pt) - place.rotateDeg) < -0.7)
          .sort((a, b) => distanceTo(a, opposing.pt) - distanceTo(b, opposing.pt))
      : []
    const apart = opposite ? opposing!.toLeft - own.toLeft : 0
    const room = Math.abs(apart) - (opposite ? (width + opposite.width) / 2 : -GAP)
    const aside = room < GAP ? (-room / 2) * Math.sign(apart) : 0
    if (Math.min(0, aside) - FOOT < own.toLeft && own.toLeft < Math.max(0, aside) + FOOT) return []
    const [is, may] = [own.toLeft, aside].map((inches) => (inches / FOOT).toFixed(1))
    const { x, y } = place.ptAlign
    return `${is} beside, not ${may}, at ${Math.round(x / FOOT)},${Math.round(y / FOOT)}`
  }
  return lanes.flatMap((lane) =>
    junctions
      .filter(({ ptAlign }) => distanceTo(lane, ptAlign) < ASIDE)
      .filter(({ ptAlign, rotateDeg }) => cosDeg(headingAt(lane, ptAlign) - rotateDeg) > 0.7)
      .map(({ ptAlign }) => lane.axis.getOffsetsToPoint(ptAlign)!.fromStart)
      .flatMap((at) => TURNING.flatMap((distance) => [at - distance, at + distance]))
      .filter((at) => 0 < at && at < lane.axis.getLength())
      .flatMap((at) => strayAt(lane.width, lane.axis.getAlignmentAtLength(at)!)),
  )
}
