import type { GeomAlign } from '../utility/GeomAlign'
import { GeomPoint } from '../utility/GeomPoint'
import type { GeomRect } from '../utility/GeomRect'
import { cosDeg, sinDeg } from '../utility/UtilityMath'
import type { Way } from './joinStreets'
import { lengthOf, type Polyline, pathOf } from './polyline'

/** Fractions of a street at which its name may lie, the usual one first. */
const PLACES = [0.3, 0.7, 0.5, 0.4, 0.6, 0.2, 0.8, 0.1, 0.9, 0.35, 0.65, 0.45, 0.55]
/** Inches, as all lengths here: a letter of a name. Those of some languages are as wide as high. */
const LETTER = { height: 60, width: 30 }
const WIDE_LETTERS = /[\u1100-\uffff]/g
/** Half a crosswalk with its lines. */
const HALF_CROSSWALK = 40
/** From the middle of a name to what it must not touch. */
const ROOM = 45
/** Between a name and the lines beside its lane. */
const FROM_LINES = 12
/** A name comes again no sooner: of a road that runs through a junction one side is named. */
const APART = 4800

/** Where a name lies: points along its middle, from its beginning to its end. */
type Spot = Polyline

function spotAt({ line, name = '', width, effectiveLaneCount: lanes }: Way, place: number): Spot {
  const path = pathOf(line)
  // It lies in the lane whose middle is nearest to half the way from the axis to the left border.
  const lane = width / lanes
  const normal = lane * (Math.round(lanes / 4 + lanes / 2 - 0.5) + 0.5 - lanes / 2)
  const { ptAlign, rotateDeg } = path.getAlignmentAtLength(place * path.getLength(), normal) as GeomAlign
  const half = halfLengthOf(name)
  const count = Math.ceil(half / LETTER.height)
  return Array.from({ length: 2 * count + 1 }, (_, i) => {
    const along = (i / count - 1) * half
    return new GeomPoint(ptAlign.x + along * cosDeg(rotateDeg), ptAlign.y + along * sinDeg(rotateDeg))
  })
}

/** Where the road bends, a name would lie on an edge or a lane line: such places come last. */
function spotsOn(street: Way, places: readonly number[]): (readonly [number, Spot])[] {
  const path = pathOf(street.line)
  const room = (street.width / street.effectiveLaneCount - LETTER.height) / 2 - FROM_LINES
  const beyondLane = (spot: Spot) => {
    const aside = spot.map((point) => path.getPointClosest(point)!.distance(point))
    const middle = middleOf(aside)
    return Math.max(0, ...aside.map((one) => Math.abs(one - middle) - room))
  }
  return places
    .map((at) => ({ at, spot: spotAt(street, at) }))
    .map((one) => ({ ...one, beyond: beyondLane(one.spot) }))
    .sort((a, b) => a.beyond - b.beyond)
    .map(({ at, spot }) => [at, spot])
}

function halfLengthOf(name: string): number {
  return ((name.length + (name.match(WIDE_LETTERS)?.length ?? 0)) * LETTER.width) / 2
}

/** A line that names keep away from. */
interface Obstacle {
  line: Polyline
  box: GeomRect
  reach: number
}

const obstacle = (line: Polyline, reach: number): Obstacle => ({
  line,
  box: pathOf(line).getBoundingBox()!.clone().InflateRect(reach, reach),
  reach,
})

const isClear = (spot: Spot, obstacles: readonly Obstacle[]) =>
  obstacles.every(({ line, box, reach }) =>
    spot.every(
      (point) => !box.IsPtInside(point) || pathOf(line).getPointClosest(point)!.distance(point) > reach,
    ),
  )

/**
 * The fraction of each street at which its name lies, clear of junctions, crosswalks and other names. A
 * street has none where one of the same name is named nearby, or where there is no room.
 */
export function placeNames(streets: readonly Way[], crosswalks: readonly Polyline[]): Map<Way, number> {
  const places = new Map<Way, number>()
  const marks = crosswalks.map((line) => obstacle(line, HALF_CROSSWALK + ROOM))
  const roads = new Map(streets.map((street) => [street, obstacle(street.line, street.width / 2 + ROOM)]))
  const given: { name: string; spot: Spot }[] = []
  const longestFirst = streets.filter(({ name }) => name).sort((a, b) => lengthOf(b.line) - lengthOf(a.line))
  const place = (street: Way, spots: readonly (readonly [number, Spot])[], avoided: readonly Obstacle[]) => {
    const name = street.name!
    const isFar = (spot: Spot) =>
      given.every((one) => one.name !== name || middleOf(one.spot).distance(middleOf(spot)) > APART)
    const found = spots.find(([, spot]) => isFar(spot) && isClear(spot, avoided))
    if (!found) return
    places.set(street, found[0])
    given.push({ name, spot: found[1] })
    marks.push(obstacle(found[1], LETTER.height + ROOM / 2))
  }
  for (const street of longestFirst) {
    const [length, half] = [lengthOf(street.line), halfLengthOf(street.name!)]
    const fitting = PLACES.filter((at) => Math.min(at, 1 - at) * length > half)
    const others = streets.filter((other) => other !== street).map((other) => roads.get(other)!)
    place(street, spotsOn(street, fitting), [...marks, ...others])
  }
  // A short street would have no name at all: it may reach into a junction.
  for (const street of longestFirst)
    if (!given.some(({ name }) => name === street.name)) place(street, spotsOn(street, PLACES), marks)
  return places
}

const middleOf = <One>(all: readonly One[]) => all[(all.length - 1) / 2]
