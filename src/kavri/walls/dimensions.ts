import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { convertFromStandardUnits, format } from '../utility/Measurement'
import { lowest } from '../utility/UtilityMath'
import { type FacePoint, faceCrossings, interiorSide, mayCross } from './faces'
import { lineBeside } from './lines'
import { gapOf } from './openings'
import { faceOf, type Plan, type Wall } from './Plan'

/** A stretch of a face; the wall lies on its right. */
export interface FaceDimension {
  line: GeomLine
  measurement: string
  /** The same for equal lengths between the same two surfaces. */
  group: string
}

export interface DimensionChoice {
  /** Inches: how far from its wall a line stands. Lines are more than twice as long. */
  textSize: number
  /** Of lines that repeat each other, the one nearest to this point is kept. */
  corner: GeomPoint
  interior: boolean
  exterior: boolean
  /** Only the lines on this wall and up to it, inside or out. */
  focus?: Wall
  /** Only the lines on the wall in focus, divided by its openings. */
  focusOnly?: boolean
}

/** The lines that dimension the building, those that are told only once first. */
export function dimensionsOf(plan: Plan, choice: DimensionChoice): FaceDimension[] {
  const { textSize, corner, interior, exterior, focus, focusOnly = false } = choice
  if (!focus && !interior && !exterior) return []
  const walls = focus && focusOnly ? [focus] : plan.walls.filter((wall) => !focus || mayCross(wall, focus))
  const all = walls.flatMap((wall) =>
    [1, -1].flatMap((side) => {
      const hasOpenings = focusOnly && side === interiorSide(plan, wall)
      return faceDimensions(plan, wall, side, hasOpenings, focus)
    }),
  )
  const distance = ({ line }: FaceDimension) => line.getMidPoint().distanceSquared(corner)
  const byGroup = new Map<string, FaceDimension[]>()
  for (const one of all) byGroup.set(one.group, [...(byGroup.get(one.group) ?? []), one])
  const groups = [...byGroup]
  groups.sort(([a, ofA], [b, ofB]) => Number(ofA.length > 1) - Number(ofB.length > 1) || (a < b ? -1 : 1))
  return groups
    .map(([, equal]) => lowest(equal, distance) ?? equal[0])
    .map((dimension) => ({ ...dimension, line: lineBeside(dimension.line, textSize) }))
    .filter(({ line }) => line.getLength() > 2 * textSize && !liesOnWall(plan, line.getMidPoint()))
    .filter(({ line }) => focus || (interior && exterior) || isInterior(plan, line) === interior)
}

/** The stretches into which other walls, and openings, divide a face. */
export function faceDimensions(
  plan: Plan,
  wall: Wall,
  side: number,
  hasOpenings = false,
  focus?: Wall,
): FaceDimension[] {
  const points = faceCrossings(plan, wall, side)
  const isInFocus = (...ends: FacePoint[]) =>
    !focus || focus === wall || ends.some(({ key }) => key === focus.key)
  if (!isInFocus(...points)) return []
  const face = faceOf(wall, side)
  const pointAt = (along: number, key: number) => ({
    along,
    key,
    side: 0,
    point: face.getPointAtLength(along),
  })
  for (const opening of hasOpenings ? plan.openingsOf(wall.key) : []) {
    points.push(...gapOf(opening, wall).map((along) => pointAt(along, opening.key)))
  }
  points.sort((a, b) => a.along - b.along)
  if (!points.length || points[0].along > 0) points.unshift(pointAt(0, wall.key))
  if (points.at(-1)!.along < face.getLength()) points.push(pointAt(face.getLength(), wall.key))
  return points.slice(1).flatMap((to, i) => {
    const from = points[i]
    const isInsideWall = points.length > 2 && from.side !== 0 && from.key === to.key
    if (isInsideWall || !isInFocus(from, to)) return []
    const line = side > 0 ? new GeomLine(from.point, to.point) : new GeomLine(to.point, from.point)
    const measurement = format(convertFromStandardUnits(line.getLength()))
    const surfaces = (from.key < to.key ? [from, to] : [to, from]).map(nameOf)
    return { line, measurement, group: `${surfaces.join(' ')} ${measurement}` }
  })
}

function nameOf({ key, side }: FacePoint): string {
  return `${key}${side ? (side > 0 ? '+' : '-') : ''}`
}

function liesOnWall({ walls }: Plan, point: GeomPoint): boolean {
  return walls.some(({ axis, depth }) => axis.proximityTest(point, depth / 2))
}

/** Whether walls stand on both sides of its middle. */
function isInterior(plan: Plan, line: GeomLine): boolean {
  const middle = line.getMidPoint()
  const far = plan.box!.getPerimeter() + line.getLength() / 2
  return [far, -far].every((distance) => {
    const probe = new GeomLine(middle, line.pointOffsetNormal(middle, distance))
    return plan.walls.some(({ axis }) => probe.getPointIntersect(axis))
  })
}
