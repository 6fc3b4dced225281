import { kavri } from '../../../kavri'
import { type _PosnBase, PosnFreeStripe } from '../../../position'
import type { BreakHandle } from '../../../streets/breakHandles'
import { GeomStripe } from '../../../streets/GeomStripe'
import { patternIsDouble } from '../../../streets/patternSections'
import {
  agentName,
  HandleBehavior,
  HandleIndex,
  kvrMeta,
  role,
  type StripePattern,
  stripePattern,
  svgAttr,
  Topic,
} from '../../../tenum'
import { publish } from '../../../topic'
import type { GeomPoint, PointLike } from '../../../utility/GeomPoint'
import { ParentChildTarget } from '../../../utility/ParentChildTarget'
import { parseToGeomPoint } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { registerShape } from '../../agents'
import { changeShape } from '../../changeShape'
import { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import type { DragOptions, DrawEvent, ShapeCommand, ShapeState } from '../../types'
import { bandWidthUnder, createSectionBand } from '../common/marks'
import { StripeSections } from './sections'

/** A road stripe on its own, along any open path. */
export class FreeStripe extends StripeSections {
  override version = 2

  override upgrade(storedVersion: number): boolean {
    if (storedVersion < 2) this.node.setAttribute(svgAttr.strokeLineCap, 'butt')
    return true
  }
  override initComplete(): boolean {
    if (kavri.config.rasterizerMode) return true
    const target = new ParentChildTarget(this.node, { accept: this.accept })
    target.onDrop = (source, nodes, copy) => publish(Topic.onDropCommand, source, nodes, copy)
    target.onDraggingOver = () => publish(Topic.activateDragDrop)
    this._createDropTargets()
    this._createStripeTargets()
    return true
  }
  override clone(): SVGElement {
    const copy = super.clone()
    this._deleteDropTargets(copy)
    return copy
  }

  override getPropertyUI(): string {
    if (this.selectedSection) return 'FreeStripeSectionPropertyUI'
    const several = this.path.getGeomPolyArc().arrSegments.length > 1
    return several ? 'FreeStripeMultiSegmentPropertyUI' : 'FreeStripePropertyUI'
  }
  override isGroupable(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
  override canAttachText(): boolean {
    return false
  }
  override hasViewVisibility(): boolean {
    return false
  }
  override canSetClosedPathProfile(): boolean {
    return false
  }
  override closePath(): void {}

  override getPosition(): PosnFreeStripe {
    return new PosnFreeStripe({
      core: this.path.getPosition()!,
      patterns: this.getSections(),
      handles: this.getMetadata<BreakHandle[]>(kvrMeta.handles) ?? [],
    })
  }
  override setPosition(record: _PosnBase): void {
    const { core, patterns, handles } = record as PosnFreeStripe
    this.path.setPosition(core)
    this.setMetadata(kvrMeta.patterns, patterns)
    this.setMetadata(kvrMeta.handles, handles)
    this.refreshStripe()
  }
  override getState(): ShapeState {
    return { idSelectedComponent: this.idSelectedComponent }
  }
  override setState(state: { idSelectedComponent?: number } | undefined): void {
    const selected = state?.idSelectedComponent
    this.idSelectedComponent = selected !== undefined && this.getSections()[selected] ? selected : undefined
  }

  override notifySelected(): void {
    this.idSelectedComponent = undefined
    super.notifySelected()
  }
  override notifyUnselected(): void {
    this.idSelectedComponent = undefined
    super.notifyUnselected()
  }
  /** Clicks go between the section under the pointer and the whole stripe. */
  override notifyMouseUp(event: DrawEvent): boolean {
    super.notifyMouseUp(event)
    const sections = this.getSections()
    const fraction = this.fractionAt(event.kavriUserPt)
    const section = sections.findLastIndex(({ startPct }) => startPct < fraction)
    if (this.idSelectedComponent !== undefined || sections.length === 1) this.idSelectedComponent = undefined
    else if (section >= 0) this.idSelectedComponent = section
    kavri.diagramManager.publishSelectionChanged()
    return true
  }

  /** A band under the stripe or the selected section, and the stripe on it. */
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    const stripe = this.getComponent(role.visibleCore)?.cloneNode(true) as SVGElement | undefined
    if (!stripe) return marks
    const line = { profile: this.getStripePathDataPrimary(), patterns: this.getSections() }
    const band = createSectionBand(line, this.idSelectedComponent, this.getStripeSelectionMarkWidth())
    writeAttributes(stripe, {
      [svgAttr.strokeDashArray]: 'none',
      [svgAttr.strokeWidth]: this.getLineWidth(),
      [svgAttr.strokeOpacity]: 1,
      [svgAttr.stroke]: this.getPrimaryColor(),
    })
    marks.append(band, stripe)
    return marks
  }
  getStripeSelectionMarkWidth(): number {
    const isDouble = this.getSections().some(({ pattern }) => patternIsDouble(pattern))
    return bandWidthUnder((isDouble ? 2.5 : 1) * this.getLineWidth())
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const ofPath = this.path.getDragHandleDefs()
    for (const [i, handle] of ofPath.entries())
      handle.priority = handle.behavior === HandleBehavior.offsetArcPathTransition ? 2 : i + 10
    const breaks = this.getMetadata<BreakHandle[]>(kvrMeta.handles) ?? []
    return [...ofPath, ...breaks.flatMap((record, i) => this.makeBreakHandle(record, i) ?? [])]
  }
  private makeBreakHandle(record: BreakHandle, handleDefIndex: number): DragHandleDef | undefined {
    const ptUser = parseToGeomPoint(record.ptHandle)
    if (!ptUser) return undefined
    return new DragHandleDef({
      handleDefIndex,
      idShape: this.getId(),
      idHandle: `${this.getId()}${handleDefIndex}-h`,
      index: HandleIndex.patternBreak,
      behavior: HandleBehavior.patternBreak,
      priority: 1,
      ptUser,
      rotationDeg: (record.handleRotation ?? 0) - record.tangent,
      dragConstraintPathData: record.pathConstraint,
    })
  }
  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    const position = (start as PosnFreeStripe | undefined) ?? this.getPosition()
    if (handle.index !== HandleIndex.patternBreak || handle.handleDefIndex === undefined) {
      super.dragHandle(position.core, handle, dx, dy, options)
      return
    }
    const { index } = position.handles[handle.handleDefIndex]
    const path = this.path.getGeomPolyArc()
    const point = path.getPointAtLength(position.patterns[index].startPct * path.getLength())
    point.offset(dx, dy)
    const stripe = new GeomStripe(path, 0, position.patterns, [], this.getLineWidth())
    stripe.applyPatternBreakUpdate(index, this.fractionAt(point), !!options.bFinal)
    if (stripe.hasVisiblePattern()) this.setMetadata(kvrMeta.patterns, stripe.arrPatterns)
    this.refreshStripe()
    if (options.bFinal) this.createPatternSplitHandles()
  }

  override isDropTarget(command: string): boolean {
    return command === 'patternset'
  }
  /** At least one section stays visible. */
  onDropCommand(command: string, argument: unknown, point?: GeomPoint): ShapeCommand[] {
    if (command !== 'patternset' || !point) return []
    this.selectAlone()
    this._removeDropTargetHiglighting()
    const visible = this.getSections().filter(({ pattern }) => pattern !== stripePattern.invisible)
    if (argument === stripePattern.invisible && visible.length < 2) return []
    return changeShape<FreeStripe>(this, (stripe) =>
      argument === 'split'
        ? stripe.splitPatternAtPoint(point)
        : stripe.setPatternAtPoint(String(argument) as StripePattern, point),
    )
  }
  private selectAlone(): void {
    if (kavri.diagramManager.isShapeSelected(this.getId())) return
    kavri.diagramManager.shapesUnselectAll()
    kavri.diagramManager.shapeSelectById(this.getId())
  }

  /** The stripe eraser takes it like a stripe of a street. */
  getStripeInProximity(point: PointLike, reach: number) {
    const closest = this.path.getPointClosest(point)
    return closest?.proximityTest(point, reach) ? { stripe: { key: 0 }, part: 'primary' } : undefined
  }
  getStripePathDataPrimary(): string {
    return this.path.getGeomPolyArc().getSvgPathData()
  }
  onStripePaintPartial(
    _key: unknown,
    _part: string,
    pattern: StripePattern,
    from: PointLike,
    to: PointLike,
  ): ShapeCommand[] {
    this.selectAlone()
    return changeShape<FreeStripe>(this, (stripe) => {
      stripe.paintBetween(from, to, pattern)
      return stripe.getSections().some((section) => section.pattern !== stripePattern.invisible)
    })
  }
}

registerShape(agentName.freeStripe, FreeStripe)
