import { type DrawResult, DrawStatus } from '../../tenum'
import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { lowest } from '../../utility/UtilityMath'
import { guidesOf, placeInLine, type UsedGuide } from '../guides'
import { lineMoved, type Offset, turned } from '../lines'
import type { Plan } from '../Plan'
import { axisAlignStructure, axisAlignUndo } from './alignment'
import { mergeCollinearWalls } from './merging'
import { type DrawingSettings, PerimeterDrawData } from './record'
import { type DrawingAids, type DrawingScale, StructureDrawEngine } from './StructureDrawEngine'
import { drawOnNudge, drawSnapBehaviors, type Outcome } from './snapping'
import {
  endOnMeasuredWall,
  enforceRequestedLengths,
  fixReferenceWall,
  setLastWallLength,
  withTypedEnds,
} from './typedLengths'

export type { DrawingAids, DrawingScale, DrawingSettings }

const { CONTINUE, COMPLETE, CANCEL } = DrawStatus

/** A typed length and the corner at its end depend on each other; so many rounds settle both. */
const MOST_ROUNDS = 8

/** Where a drawing goes on: at the end of a wall, on its axis, or anywhere. */
export interface ResumePoint {
  point: GeomPoint
  wallKey?: number
  isEnd?: boolean
  /** On which it lies because a corner is in line. */
  guide?: UsedGuide
}

/** The nearest place on a wall within the reach, ends before places in line with a corner; else the point itself. */
export function findResumePoint(plan: Plan, point: GeomPoint, reach: number): ResumePoint {
  const places = plan.walls.flatMap(({ key, axis }) => {
    const closest = axis.proximityTest(point, reach)?.ptClosest
    const end = [axis.ptStart, axis.ptStop].find((one) => one.distance(point) <= reach)
    if (!closest) return []
    const guide = end ? undefined : placeInLine(axis, closest, guidesOf(plan, [key]), reach / 2)
    return { point: end ?? guide?.point ?? closest, wallKey: key, isEnd: end !== undefined, guide }
  })
  return lowest(places, (place) => (place.isEnd ? -1 : place.point.distance(point))) ?? { point }
}

/**
 * Draws a building wall by wall: the last wall follows the pointer until a click fixes it, and the next
 * move begins another. Points are in the building's own frame, which a click may turn (`data.turn`).
 */
export class PerimeterDrawing {
  readonly data: PerimeterDrawData
  aids: DrawingAids = { guides: [], snapPoints: [] }
  private isFollowingPointer = false
  private ptMouseDown?: GeomPoint
  /** An arrow key has led the wall to where the drawing ends. */
  private arrowKeyTerminate = false
  private resumedAt?: ResumePoint
  /** A tap has shown where the drawing goes on, and nothing has moved since. */
  private isOnlyShown = false

  constructor(settings: DrawingSettings) {
    this.data = new PerimeterDrawData(settings)
  }

  resume(at: ResumePoint): void {
    const { point, wallKey } = at
    this.resumedAt = at
    this.data.resumeWallKey = this.beginWall(point, point)
    this.data.referenceWallKey = wallKey
  }

  private beginWall(from: GeomPoint, to: GeomPoint): number {
    this.isFollowingPointer = true
    return this.data.addWall(new GeomLine(from, to))
  }

  move(ptStart: GeomPoint, point: GeomPoint, scale: DrawingScale): DrawResult {
    this.isOnlyShown = false
    if (this.arrowKeyTerminate) return COMPLETE
    const stop = this.data.walls.at(-1)?.axis.ptStop
    if (!stop) this.beginWall(ptStart, point)
    else if (!this.isFollowingPointer) {
      if (stop.distance(point) < scale.wallLengthMin || this.isAtLastClick(point, scale)) return CONTINUE
      this.beginWall(stop, point)
    }
    this.moveTo(point, scale, false)
    return CONTINUE
  }

  private isAtLastClick(point: GeomPoint, { wallLengthMin }: DrawingScale): boolean {
    return this.ptMouseDown !== undefined && this.ptMouseDown.distance(point) <= wallLengthMin
  }

  private moveTo(point: GeomPoint, scale: DrawingScale, isFinal: boolean): Outcome {
    const { data } = this
    for (let round = 0; data.settings.isMeasured && round < MOST_ROUNDS; round++) {
      const { walls } = data
      this.step(new StructureDrawEngine(data, scale), point, false)
      if (data.walls === walls) break
    }
    const engine = new StructureDrawEngine(data, scale)
    const outcome = this.step(engine, point, isFinal)
    if (!isFinal || outcome !== 'placed') return outcome
    engine.keep(engine.wallDrawingNow)
    if (engine.connectedWallDraw) axisAlignStructure(data)
    return outcome
  }

  private step(engine: StructureDrawEngine, point: GeomPoint, isFinal: boolean): Outcome {
    fixReferenceWall(engine)
    const outcome = drawSnapBehaviors(engine, point, isFinal)
    engine.renderWalls()
    this.aids = engine.aids
    return outcome
  }

  /** With CONTINUE the wall in hand is fixed, when there is one. */
  click(point: GeomPoint, isLast: boolean, scale: DrawingScale): DrawResult {
    const { data } = this
    if (!data.walls.length || this.isOnlyShown) return CONTINUE
    const { turn: turnBefore, walls } = data
    const isAtStart = walls.length === 1 && walls[0].axis.ptStart.distance(point) < scale.wallLengthMin
    if (this.isFollowingPointer && isAtStart) return CANCEL
    const outcome = this.isFollowingPointer && this.moveTo(point, scale, true)
    const engine = new StructureDrawEngine(data, scale)
    const { wallDrawingNow: now } = engine
    if (engine.wallReference?.typed && outcome === 'closed') return COMPLETE
    if (!outcome && now.typed && (this.joinStart(engine, point) || this.joinWall(engine, point)))
      return COMPLETE
    const leadsBack = this.isFollowingPointer && this.isAtLastClick(point, scale)
    if (leadsBack || (now.axis.getLength() < scale.wallLengthMin && !now.typed)) {
      const result = this.endBefore(engine)
      if (result === COMPLETE) this.joinWall(new StructureDrawEngine(data, scale), point)
      return result
    }
    if (isLast || this.arrowKeyTerminate || this.isAtLastClick(point, scale)) return COMPLETE
    if (!outcome && now.typed) {
      // The corner has moved with the length, and a double click there ends the drawing as anywhere.
      this.ptMouseDown = point
      return CONTINUE
    }
    const closing = engine.drawStructureCloseTest(now.axis.ptStop)
    if (closing) return closing.status
    if (engine.touchesWallAt(now.axis.ptStop)) return COMPLETE
    if (!now.asDrawn) engine.keep(now)
    const turn = turnBefore ? undefined : data.turn
    this.ptMouseDown = turn ? turned(point, -turn.angleDeg, turn.ptPin) : point
    this.isFollowingPointer = false
    return CONTINUE
  }

  /**
   * As long as not all corners are known, walls of typed lengths end only near the start of their outline.
   * A click there joins the last one to it; answers whether it is there.
   */
  private joinStart(engine: StructureDrawEngine, point: GeomPoint): boolean {
    const { wallDrawnFirst: first, wallReference: reference, wallDrawingNow: now } = engine
    const places = [point, now.axis.ptStop]
    if (!places.some((place) => engine.drawStructureCloseTest(place)?.status === COMPLETE)) return false
    const start = first.axis.ptStart
    const axis = lineMoved(now.axis, start.subtract(now.axis.ptStop))
    engine.setWallDrawingNow(reference && engine.intersect(axis, reference.axis), start)
    engine.renderWalls()
    return true
  }

  /** The same for a wall that bounds the last one. */
  private joinWall(engine: StructureDrawEngine, point: GeomPoint): boolean {
    const { typed, axis } = engine.wallDrawingNow
    if (!typed) return false
    const clicked = axis.getPointAtLength(axis.getOffsetsToPoint(point).fromStart)
    return engine.endOnWall(clicked) || engine.endOnWall(axis.ptStop)
  }

  /** Ends the drawing without the wall in hand; the one before gets back the end that it was drawn with. */
  private endBefore({ wallReference: reference, connectedWallDraw }: StructureDrawEngine): DrawResult {
    if (this.data.walls.length === 1) return CANCEL
    if (connectedWallDraw && reference?.asDrawn) this.data.setAxis(reference.key, reference.asDrawn)
    this.data.deleteLastWall()
    return COMPLETE
  }

  /** A release at the start of the outline closes it. A finger that is lifted fixes its wall, as a click does. */
  release(point: GeomPoint, scale: DrawingScale, isLifted: boolean): DrawResult {
    if (!this.data.walls.length || !this.isFollowingPointer) return CONTINUE
    if (!isLifted)
      return new StructureDrawEngine(this.data, scale).drawStructureCloseTest(point)?.status ?? CONTINUE
    const { data } = this
    const inHand = data.walls.at(-1)!.key
    const result = this.click(point, false, scale)
    // The next wall starts with a press there.
    this.ptMouseDown = undefined
    // A tap only shows where the first wall begins, also one that slips.
    if (this.resumedAt && inHand === data.resumeWallKey && data.walls.at(-1)!.key !== inHand) {
      this.resume(this.resumedAt)
      this.isOnlyShown = true
    } else if (result !== CANCEL || data.walls.length > 1) return result
    else data.deleteLastWall()
    return CONTINUE
  }

  /** An arrow key, which also fixes the wall. Only the larger part of the direction counts. */
  nudge({ cx, cy }: Offset, scale: DrawingScale): void {
    if (!this.data.walls.length) return
    const engine = new StructureDrawEngine(this.data, scale)
    const direction =
      Math.abs(cx) > Math.abs(cy) ? { cx: Math.sign(cx), cy: 0 } : { cx: 0, cy: Math.sign(cy) }
    const hasEnded = drawOnNudge(engine, direction)
    if (hasEnded === undefined) return
    engine.renderWalls()
    engine.keep(engine.wallDrawingNow)
    this.arrowKeyTerminate = hasEnded
    this.isFollowingPointer = false
    this.aids = engine.aids
  }

  /** Whether there is a drawing left without the wall in hand. */
  get canDeleteWall(): boolean {
    const { walls, resumeWallKey } = this.data
    return walls.length > 1 && walls.at(-1)!.key !== resumeWallKey
  }

  deleteLastDrawnWall(): DrawResult {
    if (!this.canDeleteWall) return CANCEL
    const { data } = this
    if (data.walls.at(-1)!.key === data.axisAlignedWallKey) axisAlignUndo(data)
    data.deleteLastWall()
    this.isFollowingPointer = this.arrowKeyTerminate = false
    this.ptMouseDown = undefined
    this.aids = { guides: [], snapPoints: [] }
    return CONTINUE
  }

  /** The last wall that was fixed goes, and with it the one that follows the pointer from its end. */
  takeBackCorner(): DrawResult {
    if (this.isFollowingPointer) this.deleteLastDrawnWall()
    return this.deleteLastDrawnWall()
  }

  /** Leaves off the wall that follows the pointer. False, and no change, when no other was drawn. */
  dropLooseWall(scale: DrawingScale): boolean {
    const { data } = this
    if (!this.isFollowingPointer) return data.walls.length > 0
    return this.canDeleteWall && this.endBefore(new StructureDrawEngine(data, scale)) === COMPLETE
  }

  /** Whether the last wall has its typed length already. */
  get hasLength(): boolean {
    const last = this.data.walls.at(-1)
    return last !== undefined && this.data.entryOf(last.key).typed !== undefined
  }

  /** Whether the last wall stays on the canvas with that length and a corner behind it. Inches. */
  hasRoomFor(length: number, { onCanvas }: DrawingScale): boolean {
    const last = this.data.walls.at(-1)
    const end = last?.axis.getPointAtLength(length + 2 * last.depth)
    return !end || onCanvas(end).isEqual(end)
  }

  /** Inches. A wall that reaches another one with that length ends the drawing, as by a click. */
  setLastWallLength(length: number, isExterior: boolean, scale: DrawingScale): DrawResult {
    if (!this.data.walls.length) return CONTINUE
    const engine = new StructureDrawEngine(this.data, scale)
    setLastWallLength(engine, length, isExterior)
    this.isFollowingPointer = false
    this.aids = { guides: [], snapPoints: [] }
    return endOnMeasuredWall(engine) ? COMPLETE : CONTINUE
  }

  /** The building as it is shown. */
  get shownPlan(): Plan {
    return withTypedEnds(this.data)
  }

  /** The building as it is to stay. */
  finish(isAllowed: (plan: Plan) => boolean): Plan {
    this.data.meetCorners()
    const { walls } = this.data
    const [before, last] = walls.slice(-2).map(({ key }) => this.data.entryOf(key).typed)
    // A wall that only closes the outline may go almost straight on from one whose length was typed.
    const closing = before && !last ? walls.at(-1)!.key : undefined
    return mergeCollinearWalls(enforceRequestedLengths(this.data, isAllowed), closing)
  }
}
