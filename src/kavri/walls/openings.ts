import { agentName } from '../tenum'
import { GeomLine } from '../utility/GeomLine'
import type { GeomPoint } from '../utility/GeomPoint'
import { clamp, moved, type Offset } from './lines'
import type { Plan, Wall } from './Plan'

export const openingKinds = [
  agentName.structureWallOpening,
  agentName.structureDoorStandard,
  agentName.structureDoorFrench,
  agentName.structureDoorPocket,
  agentName.structureDoorSliding,
  agentName.structureDoorGarage,
  agentName.structureWindowStandard,
] as const

export type OpeningKind = (typeof openingKinds)[number]

/** What only some doors have, under the names by which it is stored. */
export interface DoorState {
  /** Of a leaf. */
  depth?: number
  /** Degrees by which the leaves that are hinged at these ends stand open. */
  openAtStart?: number
  openAtStop?: number
  /** How far the panels have slid, in their own length. */
  pctOpenDoor1?: number
  pctOpenDoor2?: number
  /** Whether the pocket lies towards the stop of the wall. */
  wallOpeningAtStart?: boolean
  /** From 0, where the leaf of a pocket door covers the half at the start, to 1. */
  doorPositionPct?: number
  height?: number
  showOverhead?: boolean
}

/** A doorway, a door or a window. Inches. */
export interface Opening extends Readonly<DoorState> {
  readonly key: number
  readonly kind: OpeningKind
  readonly parentWallKey: number
  /** Its centre, as a part of the wall's length. */
  readonly positionPct: number
  /** A pocket door's includes the pocket. */
  readonly length: number
}

/** Inches from the start of a wall. */
export type Span = readonly [from: number, to: number]

const isPocketDoor = ({ kind }: Opening) => kind === agentName.structureDoorPocket

/** Where the opening lies, with its pocket. */
export function spanOf({ positionPct, length }: Opening, { axis }: Wall): Span {
  const center = positionPct * axis.getLength()
  return [center - length / 2, center + length / 2]
}

/** Where the wall is left out. */
export function gapOf(opening: Opening, wall: Wall): Span {
  const [from, to] = spanOf(opening, wall)
  if (!isPocketDoor(opening)) return [from, to]
  return opening.wallOpeningAtStart ? [from, (from + to) / 2] : [(from + to) / 2, to]
}

/** A stretch of the axis, moved to its left. */
export function pieceOf({ axis }: Wall, [from, to]: Span, left = 0): GeomLine {
  const pointAt = (along: number) => axis.pointOffsetNormal(axis.getPointAtLength(along), left)
  return new GeomLine(pointAt(from), pointAt(to))
}

/** Path data of the axis less the spans; empty when they leave nothing. */
export function wallPathData(wall: Wall, gaps: readonly Span[]): string {
  const length = wall.axis.getLength()
  const pieces: Span[] = []
  let reached = 0
  for (const [from, to] of [...gaps.toSorted((a, b) => a[0] - b[0]), [length, length]]) {
    const end = Math.min(from, length)
    if (end > reached + 1e-6) pieces.push([reached, end])
    reached = Math.max(reached, to)
  }
  return pieces.map((span) => pieceOf(wall, span).getSvgPathData()).join(' ')
}

/** What the deepest wall at each end takes of the wall's length. */
function takenAtEnds(plan: Plan, { key }: Wall): number[] {
  return [true, false].map((atStart) =>
    Math.max(0, ...plan.connectionsAt(key, atStart).map((other) => plan.wall(other.key)!.depth / 2)),
  )
}

/** Between which parts of the wall's length the centre of an opening may lie. It doesn't fit when they cross. */
export function positionLimits(plan: Plan, wall: Wall, length: number): { min: number; max: number } {
  const [atStart, atStop] = takenAtEnds(plan, wall).map(
    (taken) => (taken + length / 2) / wall.axis.getLength(),
  )
  return { min: Math.max(0, atStart), max: Math.min(1, 1 - atStop) }
}

function placedAt(plan: Plan, opening: Opening, positionPct: number): Opening {
  const { min, max } = positionLimits(plan, plan.wallOf(opening), opening.length)
  return { ...opening, positionPct: clamp(positionPct, min, max) }
}

/** After its wall has changed: as far from the end that stayed as it was on the former axis. */
export function keptAtFixedEnd(plan: Plan, opening: Opening, former: GeomLine): Opening {
  const { axis } = plan.wallOf(opening)
  const growth = axis.getLength() - former.getLength()
  const keepsStart = axis.ptStart.isEqual(former.ptStart)
  if (!growth || !opening.positionPct || !(keepsStart || axis.ptStop.isEqual(former.ptStop))) return opening
  const along = opening.positionPct * former.getLength() + (keepsStart ? 0 : growth)
  return placedAt(plan, opening, along / axis.getLength())
}

/** At the point of its wall that is nearest to this one. */
export function openingAt(plan: Plan, opening: Opening, point: GeomPoint): Opening {
  return placedAt(plan, opening, plan.wallOf(opening).axis.getOffsetsToPoint(point).fromStartPercent)
}

/** By the part of the offset that runs along its wall. */
export function movedOpening(plan: Plan, opening: Opening, offset: Offset): Opening {
  const { axis } = plan.wallOf(opening)
  const shift = axis.getOffsetsToPoint(moved(axis.ptStart, offset)).fromStartPercent
  return placedAt(plan, opening, opening.positionPct + shift)
}

/** As the user knows it: without the pocket. */
export function openingWidth(opening: Opening): number {
  return opening.length / (isPocketDoor(opening) ? 2 : 1)
}

/** One that fills its wall, or nearly so, is cut to fit and centred. */
export function withWidth(plan: Plan, opening: Opening, width: number): Opening {
  const wall = plan.wallOf(opening)
  const length = width * (isPocketDoor(opening) ? 2 : 1)
  const [atStart, atStop] = takenAtEnds(plan, wall)
  const free = Math.round(wall.axis.getLength()) - atStart - atStop
  if (free <= 0) return opening
  const { min, max } = positionLimits(plan, wall, length)
  const isTight = length > free || max - min < 0.01
  return placedAt(plan, { ...opening, length: Math.min(length, free) }, isTight ? 0.5 : opening.positionPct)
}
