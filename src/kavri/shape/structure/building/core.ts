import { type _PosnBase, PosnStructure } from '../../../position'
import { agentName, Color, customColor, kvrMeta, role, svgAttr } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike } from '../../../utility/GeomRect'
import { GeomSize } from '../../../utility/GeomSize'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { areSameJoints, changesOf } from '../../../walls/changes'
import { extentOf, roleOfOpening } from '../../../walls/doors'
import type { Joint, JointMember } from '../../../walls/joints'
import { turned } from '../../../walls/lines'
import type { Opening } from '../../../walls/openings'
import { Plan, type Wall } from '../../../walls/Plan'
import { agentOf, childAgents, registerShape } from '../../agents'
import { toBox } from '../../base/box'
import { rotationDimension } from '../../dimensions'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinActionButtonRect } from '../../mixins/_MixinActionButtonRect'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinTransformTranslateRotate } from '../../mixins/_MixinTransformTranslateRotate'
import { _ShapeBase } from '../../ShapeBase'
import type { Dimensions } from '../../types'
import type { StructureComponent } from './component'
import { StructureWallOpening } from './opening'
import { depthOf, StructureWall } from './wall'

const Base = compose(_ShapeBase, _MixinLifeCycle, _MixinTransformTranslateRotate, _MixinActionButtonRect)

/** Inches by which the pin may miss the centre. */
const PIN_SLACK = 1e-6

/**
 * Holds the walls and then the openings of a building, and the transform that places it. It reads them
 * into a plan, and writes a changed plan back. Components that can't be read are in no plan, and stay as
 * they are.
 */
export class StructureCore extends Base {
  override version = 1
  private knownPlan?: Plan
  private readonly components = new Map<number, SVGElement>()

  // ── The plan.

  get plan(): Plan {
    return (this.knownPlan ??= this.readPlan())
  }

  private readPlan(): Plan {
    const agents = childAgents(this.node)
    this.components.clear()
    const take = <Entry extends Wall | Opening>(
      agent: StructureComponent,
      entry: Entry | undefined | false,
    ) => {
      if (!entry || this.components.has(entry.key)) return []
      this.components.set(entry.key, agent.node)
      return [entry]
    }
    const walls = agents.flatMap((agent) => (agent instanceof StructureWall ? take(agent, agent.read()) : []))
    const openings = agents.flatMap((agent) => {
      if (!(agent instanceof StructureWallOpening)) return []
      const opening = agent.read()
      return take(agent, walls.some(({ key }) => key === opening?.parentWallKey) && opening)
    })
    return new Plan(walls, openings, readJoints(this.getMetadata(kvrMeta.wallConnections)))
  }

  setPlan(plan: Plan): void {
    if (plan !== this.plan) this.write(plan, this.plan)
  }

  /** A file may come without joints. */
  completeJoints(): void {
    if (this.getMetadata(kvrMeta.wallConnections) === undefined && this.plan.joints.length)
      this.write(this.plan)
  }

  /** What looks as in the plan that is shown isn't written. */
  private write(plan: Plan, shown?: Plan): void {
    this.knownPlan = plan
    const keys = new Set([...plan.walls, ...plan.openings].map(({ key }) => key))
    for (const [key, element] of this.components) {
      if (keys.has(key)) continue
      element.remove()
      this.components.delete(key)
    }
    const { walls, openings } = shown ? changesOf(plan, shown) : plan
    for (const wall of walls)
      agentOf<StructureWall>(this.components.get(wall.key) ?? this.addWallElement(wall)).write(plan, wall)
    for (const opening of openings) {
      const element = this.components.get(opening.key) ?? this.addOpeningElement(opening)
      agentOf<StructureWallOpening>(element).write(plan, opening)
    }
    if (!shown || !areSameJoints(plan.joints, shown.joints))
      this.setMetadata(kvrMeta.wallConnections, plan.joints.length ? plan.joints : undefined)
    this.repin()
  }

  private addWallElement({ key }: Wall): SVGElement {
    const wall = createSvgElement('g', role.structureWall.wall, agentName.structureWall)
    const firstOpening = childAgents(this.node).find((agent) => !(agent instanceof StructureWall))
    return this.addComponent(key, wall, firstOpening?.node)
  }
  private addOpeningElement({ key, kind }: Opening): SVGElement {
    const opening = createSvgElement('g', roleOfOpening(kind), kind)
    if (kind !== agentName.structureWallOpening)
      opening.setAttribute(svgAttr.stroke, customColor.wallOpeningStroke)
    return this.addComponent(key, opening)
  }
  private addComponent(key: number, element: SVGElement, before?: SVGElement): SVGElement {
    this.setMetadata(kvrMeta.nextKey, Math.max(this.getNextKey(), key + 1))
    this.node.insertBefore(element, before ?? null)
    this.components.set(key, element)
    return element
  }

  /** Above all that are in use, or were. */
  getNextKey(): number {
    const used = childAgents(this.node).flatMap((agent) =>
      [kvrMeta.key, kvrMeta.parentWallKey].map((name) => Number(agent.getMetadata(name)) + 1),
    )
    const keys = [Number(this.getMetadata(kvrMeta.nextKey)), ...used]
    return keys.filter(Number.isSafeInteger).reduce((highest, key) => Math.max(highest, key), 1)
  }

  getComponentByKey(key: number | undefined): StructureComponent | undefined {
    const isThere = this.plan.wall(key) ?? this.plan.opening(key)
    return isThere && agentOf<StructureComponent>(this.components.get(isThere.key)!)
  }

  /** Openings come before the walls in which they sit. The point is in the core's frame. */
  getComponentAt(point: GeomPoint): StructureComponent | undefined {
    const tolerance = kavri.diagramManager.getSelectionLineWidth() / 2
    return [...this.plan.walls, ...this.plan.openings]
      .map(({ key }) => this.getComponentByKey(key)!)
      .findLast((component) => component.isHit(point, tolerance))
  }

  // ── What its walls take from it.

  getWidth(): number {
    return depthOf(this)
  }
  setWidth(width: number): void {
    this.setShapeAttr(svgAttr.strokeWidth, width)
    this.redraw()
  }
  getNewWallWidth(): number {
    const width = Number(this.getMetadata(kvrMeta.newWallWidth))
    return width > 0 && Number.isFinite(width) ? width : this.getWidth()
  }
  getNewWallColor(): string {
    return super.getStrokeColor() ?? Color.black
  }
  /** Nothing when the walls differ. */
  override getStrokeColor(): string | undefined {
    const [color = Color.black, another] = new Set(this.plan.walls.map((wall) => wall.color))
    return another ? undefined : color
  }
  override setStrokeColor(color: string | undefined): void {
    for (const { key } of this.plan.walls) this.components.get(key)!.removeAttribute(svgAttr.stroke)
    super.setStrokeColor(color)
    this.redraw()
  }
  private redraw(): void {
    this.knownPlan = undefined
    this.write(this.plan.rejoined())
  }

  // ── Where it is.

  /** With what doors and corners add to the walls. */
  override getUntransformedBoundingBox(): BoxLike | undefined {
    const extent = extentOf(this.plan)
    return extent && toBox(extent)
  }
  isOnCanvas(plan: Plan): boolean {
    const box = plan.box?.getTransformedBoundingBox(this.getTransformMatrix())
    return !box || kavri.diagramManager.isRectInCanvasLimits(box)
  }
  /** Whether a point of the diagram lies within the box of the walls, or no farther from it than the margin. */
  encloses(point: GeomPoint, margin = 0): boolean {
    return this.plan.box?.InflateRect(margin, margin).IsPtInside(this.getNormalizedPoint(point)) ?? false
  }
  override getNormalizedOffset(cx: number, cy: number): GeomSize {
    const { x, y } = turned(new GeomPoint(cx, cy), -this.getRotation(), { x: 0, y: 0 })
    return new GeomSize(x, y)
  }

  override getRotationPin(mapped: boolean): GeomPoint {
    const center = this.plan.box?.Center() ?? new GeomPoint(0, 0)
    return mapped ? this.getTransformMatrix().apply(center) : center
  }
  override getCenter(): GeomPoint {
    return this.getRotationPin(true)
  }
  /** Makes the centre of the walls the pin of the rotation; nothing moves. */
  repin(): void {
    const { angleDeg, ptPin } = this.getTransformValues()
    const box = angleDeg ? this.plan.box : undefined
    if (box && !ptPin?.proximityTest(box.Center(), PIN_SLACK)) this.refreshTransform(box, box, true)
  }

  override getDimensions(): Dimensions {
    return rotationDimension(this)
  }
  override getPosition(): PosnStructure {
    const { plan } = this
    return new PosnStructure({
      plan,
      rSource: plan.box,
      transform: this.node.getAttribute(svgAttr.transform),
    })
  }
  override setPosition(record: _PosnBase): void {
    const { plan, transform } = record as PosnStructure
    this.setPlan(plan)
    this.setShapeAttr(svgAttr.transform, transform)
  }
}

function readJoints(stored: unknown): Joint[] | undefined {
  if (!Array.isArray(stored)) return undefined
  const isMember = (member?: JointMember) =>
    typeof member?.at === 'number' && member.at >= 0 && member.at <= 1
  return stored
    .filter(Array.isArray)
    .map((joint) => joint.filter(isMember).map(({ key, at }) => ({ key, at })))
}

registerShape(agentName.structureCore, StructureCore)
