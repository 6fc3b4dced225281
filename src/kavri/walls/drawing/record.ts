import { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { cornerFills } from '../corners'
import { guidesOf, nearestGuide } from '../guides'
import { asStored } from '../lines'
import { keptAtFixedEnd } from '../openings'
import { Plan, type Wall } from '../Plan'
import type { Turn } from '../perimeter'
import { withFaceLength } from '../wallDrags'

/** Inches. */
const HAIR = 0.001

/** What is remembered of a wall while the drawing goes on. */
export interface DrawnWall {
  /** The axis when the wall was fixed; its corners may have moved since. */
  asDrawn?: GeomLine
  /** On the positive face, at the stop: the face of the next wall passes through it. */
  transition?: GeomPoint
  typed?: { length: number; isExterior: boolean }
}

export interface DrawingSettings {
  /** The building before the drawing; without walls for a new one. */
  plan: Plan
  /** Inches: the building's own depth, by which corners are placed, and what new walls get. */
  depth: number
  newWall: Pick<Wall, 'depth' | 'color'>
  nextKey: number
  isRotated: boolean
  /** The length of each wall is asked for. */
  isMeasured: boolean
}

/** The state of a building that is being drawn. The last wall is the one in hand; it may have no length yet. */
export class PerimeterDrawData {
  readonly drawResumed: boolean
  /** Of a building that was there before. */
  readonly structureIsClosed: boolean
  /** The wall with which the drawing was resumed, and the one on which that starts. */
  resumeWallKey?: number
  referenceWallKey?: number
  /** The wall at whose right angle the building got its own frame, and the turn that it took. */
  axisAlignedWallKey?: number
  turn?: Turn
  readonly entries = new Map<number, DrawnWall>()
  private current: readonly Wall[]
  private knownPlan?: Plan
  private nextKey: number

  constructor(readonly settings: DrawingSettings) {
    const { plan } = settings
    const [first, last] = [plan.walls[0], plan.walls.at(-1)]
    this.current = plan.walls
    this.nextKey = settings.nextKey
    this.drawResumed = first !== undefined
    this.structureIsClosed = this.drawResumed && cornerFills(plan, first)[0]?.joinKey !== undefined
    this.axisAlignedWallKey = plan.walls.find(({ axis }) => axis.isVerticalOrHorizontal())?.key
    for (const { key, axis } of plan.walls) this.entries.set(key, { asDrawn: axis })
    if (last && !this.structureIsClosed)
      this.entryOf(last.key).transition = last.axis.pointOffsetNormal(last.axis.ptStop, settings.depth / 2)
  }

  get walls(): readonly Wall[] {
    return this.current
  }
  set walls(walls: readonly Wall[]) {
    this.current = walls
    this.knownPlan = undefined
  }

  /** The building as it stands now. Openings keep their distance from the end of their wall that has stayed. */
  get plan(): Plan {
    if (this.knownPlan) return this.knownPlan
    const before = this.settings.plan
    const bare = new Plan(this.walls.filter(({ axis }) => !axis.isDegenerate()))
    const openings = before.openings.map((opening) =>
      keptAtFixedEnd(bare, opening, before.wallOf(opening).axis),
    )
    return (this.knownPlan = new Plan(bare.walls, openings, bare.joints))
  }

  entryOf(key: number): DrawnWall {
    return this.entries.get(key)!
  }

  /** Answers its key. */
  addWall(axis: GeomLine): number {
    const key = this.nextKey++
    this.walls = [...this.walls, { ...this.settings.newWall, key, axis: asStored(axis) }]
    this.entries.set(key, {})
    return key
  }

  /** The plan with the typed length of that wall. Nothing without one, or when it can't have it beside all the others. */
  withTypedLength(plan: Plan, key: number): Plan | undefined {
    const { typed } = this.entryOf(key)
    const exact = typed && withFaceLength(plan, plan.wall(key)!, !typed.isExterior, typed.length)
    return exact?.walls.length === plan.walls.length ? exact : undefined
  }

  setAxis(key: number, line: GeomLine): void {
    const axis = asStored(line)
    const index = this.walls.findIndex((wall) => wall.key === key)
    const wall = this.walls[index]
    if (axis.isNotEqual(wall.axis)) this.walls = this.walls.with(index, { ...wall, axis })
  }

  /** New walls that miss a corner of the building by a hair, for stored points are rounded, meet it. */
  meetCorners(): void {
    const guides = guidesOf(this.settings.plan)
    const exact = ({ x, y }: GeomPoint) => ({
      x: nearestGuide(x, guides.x, HAIR)?.value ?? x,
      y: nearestGuide(y, guides.y, HAIR)?.value ?? y,
    })
    for (const { key, axis } of this.walls)
      this.setAxis(key, new GeomLine(exact(axis.ptStart), exact(axis.ptStop)))
  }

  deleteLastWall(): void {
    this.entries.delete(this.walls.at(-1)!.key)
    this.walls = this.walls.slice(0, -1)
  }
}
