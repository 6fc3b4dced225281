import { GeomLine } from '../../utility/GeomLine'
import { faceLength } from '../faces'
import { lineMoved, towards, withEnd } from '../lines'
import type { Plan, Wall } from '../Plan'
import { inLineWith } from './closing'
import type { PerimeterDrawData } from './record'

/** The corners of the closing wall change a little with its direction; so many rounds settle them. */
const MOST_ROUNDS = 12
/** Inches. Stored points are rounded, and a closing wall that is nearly level or upright is made so. */
const HAIR = 0.0002
const SLACK = 0.002

/**
 * Gives all walls of a closed outline their typed lengths at once. They keep their directions, and the
 * closing wall, whose length nobody has typed, joins what is left. Nothing when the walls aren't such a
 * ring, or can't have those lengths.
 */
export function fitRing(data: PerimeterDrawData): Plan | undefined {
  const { walls } = data.plan
  const isRing = walls.every(({ axis }, i) => axis.ptStart.isEqual(walls.at(i - 1)!.axis.ptStop))
  if (walls.length < 3 || !isRing || data.entryOf(walls.at(-1)!.key).typed) return undefined
  let { plan } = data
  const excessOf = (wall: Wall) => {
    const { typed } = data.entryOf(wall.key)
    const excess = typed ? faceLength(plan, wall, !typed.isExterior) - typed.length : 0
    return Math.abs(excess) < HAIR ? 0 : excess
  }
  for (let round = 0; round < MOST_ROUNDS; round++) {
    const excesses = plan.walls.map(excessOf)
    if (!excesses.some(Boolean)) return plan
    const axes = shortened(plan.walls, excesses)
    if (!axes) return undefined
    plan = walls.reduce((result, { key }, i) => result.withAxis(key, axes[i], true), plan).rejoined()
  }
  return plan.walls.every((wall) => Math.abs(excessOf(wall)) < SLACK) ? plan : undefined
}

/** The first corner stays: the first wall gives way at its start, the others take those after them along. */
function shortened(walls: readonly Wall[], excesses: readonly number[]): GeomLine[] | undefined {
  if (walls.some(({ axis }, i) => excesses[i] >= axis.getLength())) return undefined
  const first = walls[0].axis
  let corner = first.ptStop
  const between = walls.slice(1, -1).map(({ axis }, i) => {
    const { ptStart, ptStop } = lineMoved(axis, corner.subtract(axis.ptStart))
    const line = new GeomLine(corner, towards(ptStop, ptStart, excesses[i + 1]))
    corner = line.ptStop
    return line
  })
  const start = inLineWith(towards(first.ptStart, first.ptStop, excesses[0]), corner, first)
  if (start.distance(corner) < 1) return undefined
  return [withEnd(first, true, start), ...between, new GeomLine(corner, start)]
}
