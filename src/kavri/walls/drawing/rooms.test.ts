import { expect, test } from 'vitest'
import { DrawStatus } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { faceLength } from '../faces'
import { directionOf, turned } from '../lines'
import { at } from '../plans.testing'
import { begin, ORIGIN, scale } from './pen.testing'

/** VITE_ROOMS=2000 makes a long run of it. */
const ROOMS = Number(import.meta.env.VITE_ROOMS ?? 100)

type Chance = (limit: number) => number

function chanceFrom(seed: number): Chance {
  let state = seed * 7919
  const next = () => (state = (state * 48271) % 2147483647) / 2147483647
  next()
  return (limit) => next() * limit
}

/** The corners of the measured faces, in inches. */
function randomCorners(upTo: Chance): [x: number, y: number][] {
  const [width, height] = [200 + upTo(350), 150 + upTo(300)]
  const [x, y] = [40 + upTo(width - 80), 40 + upTo(height - 80)]
  const arm = 40 + upTo(width / 2 - 60)
  const [right, left] = [width - arm, arm]
  const [cut, slope] = [20 + upTo(90), 0.5 + upTo(1)]
  const shapes: Record<string, [number, number][]> = {
    rectangle: [[width, height]],
    L: [
      [width, y],
      [x, y],
      [x, height],
    ],
    U: [
      [width, height],
      [right, height],
      [right, y],
      [left, y],
      [left, height],
    ],
    'cut corner': [
      [width, height - cut],
      [width - cut * slope, height],
    ],
    'slanted wall': [[right, height]],
    gable: [
      [width, height],
      [right, height + cut],
    ],
    bay: [
      [width, height],
      [width - arm / 2, height],
      [width - arm / 2 - 20, height + 20],
      [arm / 2 + 20, height + 20],
      [arm / 2, height],
    ],
    'slanted walls': [
      [width + height / 4, height - cut],
      [width, height],
    ],
  }
  const shape = Object.values(shapes)[Math.floor(upTo(Object.keys(shapes).length))]
  return [[0, 0], [width, 0], ...shape, [0, height]]
}

/** From any corner, either way round, in any of the directions to which the pointer snaps. */
function randomWalls(upTo: Chance): { degrees: number; length: number }[] {
  const corners = randomCorners(upTo)
  const [first, sense] = [Math.floor(upTo(corners.length)), upTo(2) < 1 ? 1 : -1]
  const corner = (i: number) => {
    const [x, y] = corners[(first + i) % corners.length]
    return at(x, sense * y)
  }
  const axes = corners.map((_, i) => new GeomLine(corner(i), corner(i + 1)))
  const turn = upTo(2) < 1 ? 0 : 5 * Math.floor(upTo(72)) - directionOf(axes[0])
  return axes.map((axis) => ({ degrees: directionOf(axis) + turn, length: axis.getLength() }))
}

/** Measured exactly or up to an inch off. All lengths are typed but the last: the closing click makes that wall. */
function drawRoom(seed: number) {
  const upTo = chanceFrom(seed)
  const walls = randomWalls(upTo)
  const error = upTo(2) < 1 ? 0 : 1
  const lengths = walls.slice(0, -1).map(({ length }) => length + upTo(2 * error) - error)
  const isExterior = upTo(2) < 1
  const pen = begin({ isMeasured: true })
  lengths.forEach((length, i) => {
    const aimFrom = ({ x, y }: GeomPoint) => turned(at(x + 0.9 * length, y), walls[i].degrees, at(x, y))
    const rough = aimFrom(i ? pen.last().ptStop : ORIGIN)
    pen.move(rough.x, rough.y)
    const aim = aimFrom(pen.last().ptStart)
    pen.click(aim.x, aim.y)
    pen.drawing.setLastWallLength(length, isExterior, scale)
  })
  const start = pen.shownStart()
  const status = pen.click(start.x, start.y)
  const plan = pen.finish()
  const ends = plan.walls.map(({ axis }) => String(axis.ptStop))
  return {
    lengths,
    isClosed:
      status === DrawStatus.COMPLETE &&
      plan.walls.every(({ axis }, i) => String(axis.ptStart) === ends.at(i - 1)),
    drawn: plan.walls.map((wall) => faceLength(plan, wall, !isExterior)),
  }
}

test('rooms keep the lengths that were typed, and close', () => {
  for (let seed = 1; seed <= ROOMS; seed++) {
    const { lengths, drawn, isClosed } = drawRoom(seed)
    const expected = [...lengths.map((length) => expect.closeTo(length, 2)), expect.any(Number)]
    expect({ isClosed, drawn }, `seed ${seed}`).toEqual({ isClosed: true, drawn: expected })
  }
})
