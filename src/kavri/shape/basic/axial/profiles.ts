import { role } from '../../../tenum'
import { GeomArc } from '../../../utility/GeomArc'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { PathCore } from '../../pathCore'
import { createOffsetArc } from '../offsetArc/create'
import { createPolyArcOf, createPolyLine } from '../polyArc/create'

/** The forms that a line can take between its ends, as the menu names them. */
const PROFILES = {
  line: ({ start, stop }: Course) => createPolyLine([start, stop], role.core),
  /** Still straight, to be bent by its handle. */
  arc: ({ start, stop }: Course) => createPolyLine([start, stop], role.core),
  doublearc: ({ start, at, stop }: Course) => createPolyLine([start, at(1 / 2), stop], role.core),
  triplearc: ({ start, at, stop }: Course) => createPolyLine([start, at(1 / 3), at(2 / 3), stop], role.core),
  offsetarc: ({ start, stop }: Course) => createOffsetArc(start, stop, role.core),
  closedpathcircle: createCirclePath,
}

export type Profile = keyof typeof PROFILES

/** Where the old path ran; `at` answers the point at a fraction of its length. */
interface Course {
  start: GeomPoint
  stop: GeomPoint
  center: GeomPoint
  at(fraction: number): GeomPoint
  lineWidth: number
}

/** A path of that form along the one given; nothing for an unknown form. */
export function createProfile(profile: string, path: PathCore, lineWidth: number): SVGElement | undefined {
  const [start, stop] = [path.getPointStart(), path.getPointStop()]
  if (!Object.hasOwn(PROFILES, profile) || !start || !stop) return undefined
  const center = path.getCenter()
  const at = (fraction: number) => path.getPointAtLength(fraction * path.getLength())
  const course = { start, stop, center, at, lineWidth }
  const isNearlyClosed = start.distance(stop) < start.distance(center) / 2
  return PROFILES[profile as Profile](isNearlyClosed ? acrossFrom(course) : course)
}

/** What nearly closes becomes as long as it is wide: straight through its centre. */
function acrossFrom(course: Course): Course {
  const { start, center } = course
  const stop = start.clone()
  stop.offsetToward(center, 2 * start.distance(center))
  const at = (fraction: number) => {
    const point = start.clone()
    point.offsetToward(stop, fraction * start.distance(stop))
    return point
  }
  return { ...course, stop, at }
}

/** Counter-clockwise from the start of the path, and never smaller than its line. */
function createCirclePath({ start, center, lineWidth }: Course): SVGElement {
  const first = start.clone()
  const r = Math.max(center.distance(first), lineWidth)
  if (center.distance(first) < r) first.setXY(center.x - r, center.y)
  const points = [0, 90, 180, 270, 0].map((degrees) => {
    const point = first.clone()
    if (degrees) point.rotateDeg(degrees, center)
    return point
  })
  const arcs = points
    .slice(1)
    .map((ptStop, i) => new GeomArc({ ptStart: points[i], ptStop, r, largeArcFlag: false, sweepFlag: true }))
  return createPolyArcOf(arcs, role.core)
}
