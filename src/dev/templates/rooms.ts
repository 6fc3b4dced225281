import { GeomLine } from '../../kavri/utility/GeomLine'

const FOOT = 12
/** Half the depth of a wall, in feet. */
const HALF_WALL = 0.25

type Point = readonly number[]

/** A line on which a wall stands, level or upright; `at` is its distance from the other axis. */
interface Side {
  isLevel: boolean
  at: number
  from: number
  to: number
}

/**
 * The axes of the walls around rooms, in inches. A room is given by its corners inside, in feet and
 * counter-clockwise, as in "0,0 12,0 12,9 0,9"; two corners are opposite ones of a rectangle. Neighbours with
 * half a foot between them share a wall.
 */
export function wallsAround(rooms: readonly string[]): GeomLine[] {
  const lines = merged(rooms.flatMap((room) => sidesOf(cornersOf(room))))
  const level = lines.filter(({ isLevel }) => isLevel)
  return [...level, ...lines.filter(({ isLevel }) => !isLevel).flatMap((side) => cutAt(level, side))].map(
    ({ isLevel, at, from, to }) => {
      const point = (along: number) => (isLevel ? { x: along, y: at } : { x: at, y: along })
      return new GeomLine(inInches(point(from)), inInches(point(to)))
    },
  )
}

const inInches = ({ x, y }: { x: number; y: number }) => ({ x: FOOT * x, y: FOOT * y })

function cornersOf(room: string): Point[] {
  const corners = room.split(' ').map((corner) => corner.split(',').map(Number))
  if (corners.length > 2) return corners
  const [[left, bottom], [right, top]] = corners
  return [corners[0], [right, bottom], corners[1], [left, top]]
}

function sidesOf(corners: readonly Point[]): Side[] {
  const next = (i: number) => corners[(i + 1) % corners.length]
  const outward = corners.map(([x, y], i) => [Math.sign(next(i)[1] - y), Math.sign(x - next(i)[0])])
  const axes = corners.map((corner, i) =>
    corner.map((value, axis) => value + HALF_WALL * (outward[i][axis] + outward.at(i - 1)![axis])),
  )
  return axes.map(([x, y], i) => {
    const [nextX, nextY] = axes[(i + 1) % axes.length]
    const isLevel = y === nextY
    const ends = isLevel ? [x, nextX] : [y, nextY]
    return { isLevel, at: isLevel ? y : x, from: Math.min(...ends), to: Math.max(...ends) }
  })
}

/** What stands in line and without a gap is one wall. */
function merged(sides: readonly Side[]): Side[] {
  const walls: Side[] = []
  for (const side of sides.toSorted((a, b) => a.from - b.from)) {
    const before = walls.find(
      ({ isLevel, at, to }) => isLevel === side.isLevel && at === side.at && to >= side.from,
    )
    if (before) before.to = Math.max(before.to, side.to)
    else walls.push({ ...side })
  }
  return walls
}

/** Walls join where one of them ends. */
function cutAt(level: readonly Side[], side: Side): Side[] {
  const cuts = level
    .filter(({ at, from, to }) => at > side.from && at < side.to && from < side.at && side.at < to)
    .map(({ at }) => at)
    .sort((a, b) => a - b)
  return [side.from, ...cuts].map((from, i) => ({ ...side, from, to: cuts[i] ?? side.to }))
}
