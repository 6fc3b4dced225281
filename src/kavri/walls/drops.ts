import { agentName } from '../tenum'
import { GeomLine } from '../utility/GeomLine'
import { GeomPoint } from '../utility/GeomPoint'
import { convertToStandardUnits, parseStored } from '../utility/Measurement'
import { isBetween, normalizeAngleDeg, round } from '../utility/UtilityMath'
import { type DoorOptions, initialDoorState, optionsOfCopy } from './doors'
import { guidesOf, snapLine, type UsedGuide } from './guides'
import { asStored, clamp, directionOf, lineTurned, towards } from './lines'
import { type Opening, openingKinds, positionLimits } from './openings'
import { DEFAULT_WALL_DEPTH, type Plan, type Wall } from './Plan'

/** What a dragged item says about the wall or the opening that it adds. It comes from files and hosts. */
export interface DropOptions extends DoorOptions {
  angle?: unknown
  /** Only of a copy: that of the building from which it comes, in whose frame the angle is. */
  rotation?: unknown
  depth?: unknown
  wallOpeningClass?: unknown
  openingLength?: unknown
  strokeColor?: unknown
}

/** Inches. */
const OPENING_LENGTH = 36
/** Of a dropped wall that finds no second wall to end on. */
const FREE_WALL_LENGTH = 120

/** Reads JSON that is written with single quotes; nothing when it can't. No text stands for a doorway. */
export function readDropOptions(text: unknown): DropOptions | undefined {
  if (!text) return { wallOpeningClass: agentName.structureWallOpening }
  try {
    const options: unknown = JSON.parse(String(text).replaceAll("'", '"'))
    return typeof options === 'object' && options && !Array.isArray(options) ? options : undefined
  } catch {
    return undefined
  }
}

const writeDropOptions = (options: DropOptions) => JSON.stringify(options).replaceAll('"', "'")

export function wallCopyOptions({ axis, depth, color }: Wall, rotation: number): string {
  return writeDropOptions({ angle: directionOf(axis), rotation, depth, strokeColor: color })
}

export function openingCopyOptions(opening: Opening, strokeColor: string | undefined): string {
  const openingLength = `${Number(opening.length.toFixed(4))} in`
  return writeDropOptions({
    wallOpeningClass: opening.kind,
    openingLength,
    strokeColor,
    ...optionsOfCopy(opening),
  })
}

/** Only a plain colour: other paints may name an address. */
export function droppedColor({ strokeColor }: DropOptions): string | undefined {
  const isPlain = typeof strokeColor === 'string' && /^(#?\w+|rgba?\([\d\s.,%]+\))$/.test(strokeColor)
  return isPlain ? strokeColor : undefined
}

export function droppedDepth({ depth }: DropOptions): number | undefined {
  const inches = numberIn(depth)
  return inches > 0 ? inches : undefined
}

/** 0 when it holds none. */
function numberIn(value: unknown): number {
  const number = typeof value === 'string' ? Number.parseFloat(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : 0
}

/** The opening that the options make in the wall, as near to the point as it fits; nothing when it doesn't. */
export function droppedOpening(
  plan: Plan,
  wall: Wall,
  point: GeomPoint,
  options: DropOptions,
  key: number,
): Opening | undefined {
  const kind = openingKinds.find((one) => one === options.wallOpeningClass)
  const length = convertToStandardUnits(parseStored(options.openingLength)) || OPENING_LENGTH
  const { min, max } = positionLimits(plan, wall, length)
  if (!kind || !(min < max)) return undefined
  const positionPct = clamp(wall.axis.getOffsetsToPoint(point).fromStartPercent, min, max)
  return { key, kind, parentWallKey: wall.key, positionPct, length, ...initialDoorState(kind, options, wall) }
}

/**
 * Where a dropped wall comes to stand: through the point, between the nearest walls on both sides.
 * `rotation` is that of the building.
 */
export function droppedWallAxis(
  plan: Plan,
  point: GeomPoint,
  options: DropOptions,
  rotation: number,
  proximity: number,
): { axis: GeomLine; guides: UsedGuide[] } | undefined {
  const span = spanBetweenWalls(plan, point, droppedDirection(options, rotation))
  if (!span) return undefined
  const guides: UsedGuide[] = []
  const axis = asStored(snapLine(span, guidesOf(plan), proximity, guides))
  const isTaken = axis.isDegenerate() || plan.walls.some((wall) => overlap(axis, wall.axis))
  return isTaken ? undefined : { axis, guides }
}

/** Copies keep their direction on the page. Those of the library are the more level or the more upright there. */
function droppedDirection(options: DropOptions, rotation: number): number {
  const angle = numberIn(options.angle)
  if (options.rotation !== undefined) return round(angle + numberIn(options.rotation) - rotation, 6)
  const asked = Math.trunc(angle)
  const standsOnEnd = isBetween(normalizeAngleDeg(rotation) % 180, 45, 135)
  return standsOnEnd ? (asked === 90 ? 0 : 90) : asked
}

function spanBetweenWalls(plan: Plan, point: GeomPoint, degrees: number): GeomLine | undefined {
  const { x, y } = point
  const far = plan.box?.getPerimeter() ?? 0
  const exact = lineTurned(new GeomLine({ x: x - far, y }, { x: x + far, y }), degrees, point)
  const whole = (value: number) => (degrees % 90 ? value : Math.round(value))
  const ends = [exact.ptStart, exact.ptStop].map(({ x, y }) => new GeomPoint(whole(x), whole(y)))
  const probe = new GeomLine(ends[0], ends[1])
  const met: (GeomPoint | undefined)[] = []
  for (const { axis } of plan.walls) {
    const crossing = probe.getPointIntersect(axis)
    if (!crossing) continue
    const half = crossing.distance(ends[0]) < crossing.distance(ends[1]) ? 0 : 1
    if (crossing.distance(point) < (met[half] ?? ends[half]).distance(point)) met[half] = crossing
  }
  const [start, stop] = met
  const free = (from: GeomPoint, to: GeomPoint) =>
    towards(from, to, Math.min(FREE_WALL_LENGTH, from.distance(to)))
  if (start) return new GeomLine(start, stop ?? free(start, ends[1]))
  return stop && new GeomLine(free(stop, ends[0]), stop)
}

/** Whether half of one runs along the other. */
function overlap(a: GeomLine, b: GeomLine): boolean {
  if ((a.isVertical() && b.isHorizontal()) || (a.isHorizontal() && b.isVertical())) return false
  const covers = (line: GeomLine, other: GeomLine) => {
    const isNear = (point: GeomPoint) => line.proximityTest(point, DEFAULT_WALL_DEPTH) !== undefined
    return isNear(other.getMidPoint()) && (isNear(other.ptStart) || isNear(other.ptStop))
  }
  return covers(a, b) || covers(b, a)
}
