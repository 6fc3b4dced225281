import { isClockwise } from '../../utility/UtilityMath'
import { cornerTurn } from '../corners'
import { faceLength } from '../faces'
import { lineMoved, moved, towards, withEnd } from '../lines'
import type { Plan, Wall } from '../Plan'
import { ROUNDING, withFaceLength } from '../wallDrags'
import type { PerimeterDrawData } from './record'
import { closedByLengths, fitRing } from './ring'
import type { StructureDrawEngine, WallInHand } from './StructureDrawEngine'

// A typed length is that of a face, which depends on corners that aren't drawn yet. The wall gets an axis
// that suits square corners, is corrected while the next one is drawn, and becomes exact at the end.

/** In inches: so far may a room be from what was read on the tape. */
const MISREAD = 1

/** Takes a typed length for the wall that has just been fixed. */
export function setLastWallLength(engine: StructureDrawEngine, length: number, isExterior: boolean): void {
  const { data, wallDrawingNow: now } = engine
  const allowance = prepareCorner(engine, isExterior) * engine.wallHalfDepth
  setAxisLength(engine, now, length + allowance > 0 ? length + allowance : length)
  engine.renderWalls()
  now.transition = engine.computeSurfaceTransitionPoint()
  engine.keep(now)
  data.entryOf(now.key).typed = { length, isExterior }
}

/**
 * A wall that was measured up to one of the building ends on it: there it has its length, but for an inch.
 * Answers whether there is one.
 */
export function endOnMeasuredWall(engine: StructureDrawEngine): boolean {
  const { data, wallDrawingNow: now } = engine
  const { axis, key } = now
  const { depth } = data.settings
  const { typed } = data.entryOf(key)
  if (!data.drawResumed || !typed || !engine.endOnWall(axis.ptStop, 3 * depth)) return false
  const missesBy = (plan: Plan) => {
    const wall = plan.wall(key)
    return wall ? Math.abs(faceLength(plan, wall, !typed.isExterior) - typed.length) - ROUNDING : Infinity
  }
  // The corner where it begins may still move by the depth of an outer wall.
  const exact = () => enforceRequestedLengths(data, () => true)
  if (missesBy(data.plan) < depth && missesBy(exact()) <= MISREAD) return true
  data.setAxis(key, axis)
  return false
}

/** Corrects the wall before. Answers by how many half depths the axis is to be longer than the face. */
function prepareCorner(engine: StructureDrawEngine, isExterior: boolean): number {
  const { data, wallDrawingNow: now, wallReference: reference } = engine
  if (!reference) return 0
  const turnsRight = isClockwise(reference.axis.ptStart, reference.axis.ptStop, now.axis.ptStop)
  const turn = turnsRight ? 1 : -1
  // Corners are placed by the positive faces.
  const isNegativeFace = turnsRight !== isExterior
  if (data.walls.length === 2 && !data.drawResumed) growFirstWall(engine, isNegativeFace ? 2 * turn : 0)
  else if (squareReference(engine, reference)) return -turn
  return isNegativeFace ? 3 * turn : -turn
}

function growFirstWall(engine: StructureDrawEngine, halfDepths: number): void {
  const { data, wallDrawnFirst: first } = engine
  const growth = halfDepths * engine.wallHalfDepth
  const { ptStart, ptStop } = first.axis
  const shift = data.firstWallGrowth - growth
  if (shift >= first.axis.getLength()) return
  data.firstWallGrowth = growth
  first.axis = withEnd(first.axis, true, engine.scale.onCanvas(towards(ptStart, ptStop, shift)))
  engine.keep(first)
}

/** Between corners that turn opposite ways, both faces of a wall are as long as its axis. */
function squareReference(engine: StructureDrawEngine, reference: WallInHand): boolean {
  const { plan } = engine.data
  const wall = plan.wall(reference.key)
  if (!wall || !reference.typed || cornerTurn(plan, wall, true) === cornerTurn(plan, wall, false))
    return false
  moveCorner(engine, reference, reference.typed.length)
  return true
}

/** Gives the wall before the one being drawn its typed length, for the corner as it stands now. */
export function fixReferenceWall(engine: StructureDrawEngine): void {
  const { data, wallReference: reference } = engine
  const wall = data.plan.wall(reference?.key)
  if (data.walls.length < 3 || !wall || !reference?.typed) return
  const excess = faceLength(data.plan, wall, !reference.typed.isExterior) - reference.typed.length
  const length = reference.axis.getLength() - excess
  if (length <= 0 || Math.abs(excess) < 1e-4) return
  moveCorner(engine, reference, length)
  engine.renderWalls()
}

/** The wall being drawn moves along. */
function moveCorner(engine: StructureDrawEngine, reference: WallInHand, length: number): void {
  const { wallDrawingNow: now } = engine
  setAxisLength(engine, reference, length)
  const shift = reference.axis.ptStop.subtract(now.axis.ptStart)
  reference.transition &&= moved(reference.transition, shift)
  reference.asDrawn = reference.axis
  engine.keep(reference)
  now.axis = withEnd(lineMoved(now.axis, shift), true, reference.axis.ptStop)
}

function setAxisLength({ scale }: StructureDrawEngine, wall: WallInHand, length: number): void {
  wall.axis = withEnd(wall.axis, false, scale.onCanvas(wall.axis.getPointAtLength(length)))
}

/** The building as it is shown meanwhile: free ends lie where their walls have the typed lengths. */
export function withTypedEnds(data: PerimeterDrawData, plan = data.plan): Plan {
  const { entries } = data
  const closed = closedByLengths(data, plan)
  if (closed) return closed
  return plan.walls.reduce((result, { key }) => {
    const typed = entries.get(key)?.typed
    const isFree = [true, false].some((atStart) => !result.connectionsAt(key, atStart).length)
    const isShown = typed && isFree
    return (isShown && withFaceLength(result, result.wall(key)!, !typed.isExterior, typed.length)) || result
  }, plan)
}

/**
 * Those of a ring together; otherwise each once, in the order of the walls. What isn't allowed is left out, and so
 * is what would move a wall that was there before, or change a length that was typed before.
 */
export function enforceRequestedLengths(data: PerimeterDrawData, isAllowed: (plan: Plan) => boolean): Plan {
  const ring = fitRing(data)
  if (ring && isAllowed(ring)) return ring
  const { plan, settings } = data
  const isMoved = (result: Plan, { key, axis }: Wall) => !result.wall(key)!.axis.isEqual(axis)
  const lengthIn = (result: Plan, { key }: Wall) =>
    faceLength(result, result.wall(key)!, !data.entryOf(key).typed!.isExterior)
  return plan.walls.reduce((result, wall, i) => {
    const { typed } = data.entryOf(wall.key)
    const exact = typed && withFaceLength(result, result.wall(wall.key)!, !typed.isExterior, typed.length)
    if (!exact || settings.plan.walls.some(({ key }) => isMoved(exact, plan.wall(key)!))) return result
    const typedBefore = plan.walls.slice(0, i).filter(({ key }) => data.entryOf(key).typed)
    const isKept = (one: Wall) => Math.abs(lengthIn(exact, one) - lengthIn(result, one)) < ROUNDING
    return typedBefore.every(isKept) && isAllowed(exact) ? exact : result
  }, plan)
}
