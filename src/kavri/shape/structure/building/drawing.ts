import { customColor, DrawStatus, Topic } from '../../../tenum'
import { publish } from '../../../topic'
import { Compatibility } from '../../../utility/Compatibility'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { ctrlKeyOnly } from '../../../utility/UtilityKeys'
import {
  type DrawingScale,
  findResumePoint,
  PerimeterDrawing,
  type ResumePoint,
} from '../../../walls/drawing'
import { faceLength } from '../../../walls/faces'
import { DEFAULT_WALL_DEPTH } from '../../../walls/Plan'
import type { Turn } from '../../../walls/perimeter'
import { DimensionLineGroup } from '../../dimensionLines'
import { kavri } from '../../engine'
import type { TransformValues } from '../../mixins/pinnedTransform'
import type { ClientArea, DrawEvent, DrawResult } from '../../types'
import type { Structure } from '.'
import type { StructureCore } from './core'
import { debugAids } from './debugAids'
import { angleIndicators, createGuide, createPath, guideLines, showGuides, snapRing } from './guides'
import { combineMarks, outlineBox, screenDimensionLines } from './marks'
import { guideClipBox, shortestWall, snapDistance } from './screen'

/** Asks for the length of a wall that has just been drawn. Inches. */
export interface WallQuestion {
  getLength(isExterior: boolean): number
  getDialogPosition(area: ClientArea, width: number, height: number): GeomPoint | undefined
  /** False when the wall would leave the diagram. */
  setLength(length: number, isExterior: boolean): boolean
  /** Takes the wall back; missing where it has to stay. */
  redraw?(): void
  /** Ends the drawing with the wall as it was drawn. */
  stop(): void
}

const RIGHT_BUTTON = 2

/** Where a press at the point of the diagram continues the building; nothing when it is too far away. */
export function resumePointAt(core: StructureCore, at: GeomPoint): ResumePoint | undefined {
  const reach = 2 * Math.max(DEFAULT_WALL_DEPTH / 2, snapDistance())
  const point = core.getNormalizedPoint(at)
  const isNear = core.plan.box?.InflateRect(reach, reach).IsPtInside(point)
  return isNear ? findResumePoint(core.plan, point, reach) : undefined
}

/** Shows that a press would continue the building, and where. */
export function resumeHint(core: StructureCore, { point, wallKey, isEnd, guide }: ResumePoint): SVGElement {
  const outline = createPath(`M${outlineBox(core)!.getVertices().join(' L')} Z`)
  const guides = guideLines(guide ? [guide] : [], guideClipBox(core.plan))
  return combineMarks(core, wallKey === undefined ? [outline] : [...guides, snapRing(point, isEnd), outline])!
}

/** Hands the events of a drawing to the walls' arithmetic, and shows what comes of them. */
export class BuildingDrawing {
  private readonly drawing: PerimeterDrawing
  private readonly transformBefore: TransformValues
  private readonly dimensions = new DimensionLineGroup()
  private shownTurn?: Turn
  private isOver = false

  constructor(
    private readonly structure: Structure,
    private readonly isMeasured: boolean,
    resumeAt?: ResumePoint,
  ) {
    const { core } = this
    this.transformBefore = core.getTransformValues()
    this.drawing = new PerimeterDrawing({
      plan: core.plan,
      depth: core.getWidth(),
      newWall: { depth: core.getNewWallWidth(), color: core.getNewWallColor() },
      nextKey: core.getNextKey(),
      isRotated: core.getRotation() !== 0,
      isMeasured,
    })
    if (resumeAt) this.drawing.resume(resumeAt)
  }

  private get core(): StructureCore {
    return this.structure.coreOfWalls
  }

  private getScale(event?: DrawEvent): DrawingScale {
    const { core } = this
    return {
      snapProximity: snapDistance(),
      wallLengthMin: shortestWall(core.getWidth()),
      snapAngleDeg: event && ctrlKeyOnly(event) ? 0.1 : 5,
      onCanvas(local) {
        const point = core.getTransformMatrix().apply(local)
        if (kavri.diagramManager.isPtInCanvasLimits(point)) return local
        kavri.diagramManager.constrainPtToCanvasLimits(point)
        return core.getNormalizedPoint(point)
      },
    }
  }

  // ── Events.

  move(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    // The button may still be held from the press that has fixed the wall.
    if (kavri.diagramManager.host.wallLengthDialog.isOpen()) return DrawStatus.CONTINUE
    const [start, point] = [ptStart, event.kavriUserPt].map((at) => this.core.getNormalizedPoint(at))
    return this.follow(this.drawing.move(start, point, this.getScale(event)))
  }

  press(event: DrawEvent): DrawResult {
    const point = this.core.getNormalizedPoint(event.kavriUserPt)
    const result = this.follow(this.drawing.click(point, event.button === RIGHT_BUTTON, this.getScale(event)))
    if (result === DrawStatus.CONTINUE && !kavri.config.touchMode) this.askForLength()
    return result
  }

  release(event: DrawEvent): DrawResult {
    const isLifted = Compatibility.isTouch(event)
    const point = this.core.getNormalizedPoint(event.kavriUserPt)
    const result = this.drawing.release(point, this.getScale(event), isLifted)
    if (isLifted || result !== DrawStatus.CONTINUE) this.follow(result)
    if (result === DrawStatus.CONTINUE && (isLifted || kavri.config.touchMode)) this.askForLength()
    return result
  }

  nudge(signX: number, signY: number): void {
    this.drawing.nudge(this.core.getNormalizedOffset(signX, signY), this.getScale())
    this.show()
  }

  deleteWall(): DrawResult {
    return this.follow(this.drawing.deleteLastDrawnWall())
  }

  takeBackCorner(): DrawResult {
    return this.follow(this.drawing.takeBackCorner())
  }

  /** Ends with the walls that are fixed. False, and it goes on, when there are none. */
  finishFixed(): boolean {
    const hasFixed = this.drawing.dropLooseWall(this.getScale())
    if (hasFixed) this.finish()
    return hasFixed
  }

  private follow(result: DrawResult): DrawResult {
    if (result === DrawStatus.COMPLETE) this.finish()
    if (result === DrawStatus.CONTINUE) this.show()
    return result
  }

  /** Leaves the building as it is to stay. */
  finish(): void {
    if (this.isOver) return
    // It may still give a typed length to the last wall.
    kavri.diagramManager.host.wallLengthDialog.hide()
    this.turnCore()
    this.structure.placeWalls(this.drawing.finish((plan) => this.core.isOnCanvas(plan)))
    this.abandon()
  }

  abandon(): void {
    this.isOver = true
    // Nobody would take the length that it asks for.
    kavri.diagramManager.host.wallLengthDialog.hide()
    showGuides()
  }

  // ── What is shown.

  show(...more: SVGElement[]): void {
    const { core } = this
    const { data, aids, shownPlan } = this.drawing
    this.turnCore()
    this.structure.placeWalls(shownPlan)
    const rotation = core.getRotation()
    const wall = shownPlan.wall(data.walls.at(-1)?.key)
    const clip = guideClipBox(shownPlan)
    const transitions = [...data.entries.values()].flatMap(({ transition }) => transition ?? [])
    const debug = debugAids(shownPlan, rotation, transitions)
    if (debug.length) debug.push(createGuide(`M${clip.getVertices().join(' L')} Z`))
    const local = [
      ...guideLines(aids.guides, clip),
      ...aids.snapPoints.map((point) => snapRing(point)),
      ...(wall ? angleIndicators(shownPlan, wall, rotation) : []),
      ...more,
      ...debug,
    ]
    showGuides(combineMarks(core, local), screenDimensionLines(core, { group: this.dimensions }))
  }

  private turnCore(): void {
    const { turn } = this.drawing.data
    if (turn !== this.shownTurn) this.core.setTransformValues({ ...this.transformBefore, ...turn })
    this.shownTurn = turn
  }

  // ── Typed lengths.

  private askForLength(): void {
    const { drawing, core } = this
    const { plan, walls } = drawing.data
    const wall = plan.wall(walls.at(-1)?.key)
    if (!this.isMeasured || !wall || drawing.hasLength) return
    this.show(
      createPath(wall.axis.getSvgPathData(), {
        stroke: customColor.defaultSelectionMarks,
        'stroke-width': 1,
      }),
    )
    const component = core.getComponentByKey(wall.key)!
    kavri.diagramManager.host.wallLengthDialog.show({
      getLength: (isExterior) => faceLength(plan, wall, !isExterior),
      getDialogPosition: (...room) => component.getPropertyDialogPosition(...room),
      setLength: (length, isExterior) => {
        const scale = this.getScale()
        if (!drawing.hasRoomFor(length, scale)) return false
        if (this.isOver) return true
        const result = drawing.setLastWallLength(length, isExterior, scale)
        this.show()
        if (result === DrawStatus.COMPLETE) publish(Topic.drawComplete)
        return true
      },
      redraw: drawing.canDeleteWall ? () => this.isOver || this.deleteWall() : undefined,
      stop: () => {
        if (this.isOver) return
        this.finish()
        publish(Topic.drawComplete)
      },
    })
  }
}
