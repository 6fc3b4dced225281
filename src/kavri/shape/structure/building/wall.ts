import wallPicture from '../../../resource/shapes/Add_Wall_Horizontal.svg?raw'
import { agentName, Color, kvrMeta, role, svgAttr } from '../../../tenum'
import { GeomLine } from '../../../utility/GeomLine'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { cornerFills } from '../../../walls/corners'
import { wallCopyOptions } from '../../../walls/drops'
import { faceLength } from '../../../walls/faces'
import { endOf, type Offset } from '../../../walls/lines'
import { gapOf, spanOf, wallPathData } from '../../../walls/openings'
import { DEFAULT_WALL_DEPTH, Plan, type Wall } from '../../../walls/Plan'
import { dragWall, dragWallEnd, type WallDrag, withFaceLength } from '../../../walls/wallDrags'
import { registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { reconcileParts } from '../../parts'
import type { HandleDrag } from '../../snapping'
import { ABSURD, ADD_WALL, StructureComponent } from './component'
import { angleIndicators, createPath } from './guides'
import { guideClipBox, pixels, shortestWall, wallSnapProximity } from './screen'

/** One straight wall: a thick line with gaps for its openings, and its share of the corners. */
export class StructureWall extends StructureComponent {
  override propertyUI = 'StructureWallPropertyUI'

  // ── The element.

  /** Nothing when it lacks a key or an axis. */
  read(): Wall | undefined {
    const key = this.readNumber(kvrMeta.key)
    const axis = GeomLine.createFromPathString(String(this.getMetadata(kvrMeta.profile)))
    const length = axis?.getLength() ?? 0
    if (key === undefined || !axis || !(length > 0 && length < ABSURD)) return undefined
    return { key, axis, depth: depthOf(this), color: this.getStrokeColor() ?? Color.black }
  }

  write(plan: Plan, wall: Wall): void {
    const { key, axis, depth, color } = wall
    if (depth !== depthOf(this))
      this.setShapeAttr(svgAttr.strokeWidth, depth === this.building.getWidth() ? undefined : depth)
    if (color !== (this.getStrokeColor() ?? Color.black)) this.setShapeAttr(svgAttr.stroke, color)
    const fills = cornerFills(plan, wall)
    this.store({
      [kvrMeta.key]: key,
      [kvrMeta.profile]: axis.getSvgPathData(),
      [kvrMeta.joinKeyStart]: fills[0]?.joinKey,
      [kvrMeta.joinKeyStop]: fills[1]?.joinKey,
    })
    const gaps = plan.openingsOf(key).map((opening) => gapOf(opening, wall))
    const corners = fills
      .flatMap((fill) => (fill?.points.length ? `M${fill.points.join(' L')} Z` : []))
      .join(' ')
    const join = { d: corners, fill: color, 'stroke-opacity': 0, 'stroke-width': 0 }
    reconcileParts(this.node, {
      [role.structureWall.render]: {
        tag: 'path',
        agent: agentName.polyArc,
        attributes: { d: wallPathData(wall, gaps) },
      },
      [role.structureWall.join]: corners ? { tag: 'path', attributes: join } : undefined,
    })
  }

  private get wall(): Wall {
    return this.plan.wall(this.getKey())!
  }

  // ── What its page shows. A setter that can't do as asked answers false.

  getWidth(): number {
    return this.wall.depth
  }
  setWidth(depth: number): boolean {
    return depth > 0 && this.change({ depth })
  }
  override setStrokeColor(color: string | undefined): void {
    if (color) this.change({ color })
  }
  private change(changes: Partial<Wall>): true {
    const { plan, wall } = this
    const walls = plan.walls.map((one) => (one === wall ? { ...wall, ...changes } : one))
    this.building.setPlan(new Plan(walls, plan.openings))
    return true
  }

  getInteriorLength(): number {
    return faceLength(this.plan, this.wall, true)
  }
  setInteriorLength(length: number): boolean {
    return this.setWallSurfaceLength(true, length)
  }
  getExteriorLength(): number {
    return faceLength(this.plan, this.wall, false)
  }
  setExteriorLength(length: number): boolean {
    return this.setWallSurfaceLength(false, length)
  }
  private setWallSurfaceLength(isInterior: boolean, length: number): boolean {
    const plan = withFaceLength(this.plan, this.wall, isInterior, length)
    if (plan) this.building.setPlan(plan)
    return plan !== undefined
  }

  // ── While it is selected.

  isHit(point: GeomPoint, tolerance: number): boolean {
    const { axis, depth } = this.wall
    const { normal, fromStartPercent } = axis.getOffsetsToPoint(point)
    return (
      Math.abs(normal) <= Math.max(tolerance, depth / 2) && fromStartPercent >= 0 && fromStartPercent <= 1
    )
  }
  getDimensionFocus() {
    return { focusKey: this.getKey(), focusOnly: false }
  }
  override getSelectionMarksShape(): SVGElement {
    const { plan, wall } = this
    const spans = plan.openingsOf(wall.key).map((opening) => spanOf(opening, wall))
    const look = {
      'stroke-width': Math.max(wall.depth / 2, pixels(2)),
      'stroke-linecap': 'butt',
      'stroke-dasharray': 'none',
    }
    const marks = createSvgElement('g')
    marks.append(
      createPath(wallPathData(wall, spans), look),
      ...angleIndicators(plan, wall, this.building.getRotation()),
    )
    return marks
  }
  protected getAnchors() {
    const { ptStart, ptStop } = this.wall.axis.cloneTransformed(this.building.getTransformMatrix())
    return { tr: ptStop, br: ptStart, center: ptStart.MidPoint(ptStop) }
  }
  override getDragHandleDefs(): DragHandleDef[] {
    const { ptStart, ptStop } = this.wall.axis
    return this.createHandles([ptStart, ptStop])
  }
  override getDragCloneItem(): string {
    const options = wallCopyOptions(this.wall, this.building.getRotation())
    return this.writeCloneItem(ADD_WALL, options, wallPicture)
  }

  draggedBy(start: Plan, offset: Offset): WallDrag | undefined {
    const drag = dragWall(start, start.wall(this.getKey())!, offset, wallSnapProximity())
    return drag && this.building.isOnCanvas(drag.plan) ? drag : undefined
  }
  handleDraggedBy(start: Plan, { handle, dx, dy, options }: HandleDrag): WallDrag {
    const wall = start.wall(this.getKey())!
    const atStart = handle.index === 1
    const target = handle.dragSnapCorresponding(endOf(wall.axis, atStart), dx, dy, endOf(wall.axis, !atStart))
    return dragWallEnd(start, wall, atStart, target, {
      proximity: wallSnapProximity(),
      shortest: shortestWall(this.building.getWidth()) / 2,
      clip: guideClipBox(start, target),
      isFree: Boolean(options.suppressHandleSnap),
      isFinal: Boolean(options.bFinal),
    })
  }
  nudgedBy(offset: Offset): Plan | undefined {
    return dragWall(this.plan, this.wall, offset, 0)?.plan
  }
}

/** Of a wall, or of all walls of a core that have none of their own. */
export function depthOf(shape: { getEffectiveAttribute(name: string): string | undefined }): number {
  const depth = Number.parseFloat(shape.getEffectiveAttribute(svgAttr.strokeWidth) ?? '')
  return depth >= 0 && depth < ABSURD ? depth : DEFAULT_WALL_DEPTH
}

registerShape(agentName.structureWall, StructureWall)
