import { kavri } from '../../../kavri'
import type { _PosnBase } from '../../../position/_PosnBase'
import { draggedBreak, type Move } from '../../../streets/stripeDrag'
import { addConnection, moveConnection, type StripeEnd } from '../../../streets/transition/edits'
import { isTransitionStripe, sectionOf } from '../../../streets/transition/lookup'
import type { PathInfo, TransitionStripe } from '../../../streets/transition/records'
import {
  agentName,
  customColor,
  HandleBehavior,
  kvrAttr,
  layerName,
  surfaceType,
  svgAttr,
  type TransformType,
  transformType,
} from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomSize } from '../../../utility/GeomSize'
import { getHandleRadius, getHandleTouchRadius } from '../../../utility/Utility'
import { agentOf } from '../../agents'
import type { PolyArc } from '../../basic/polyArc'
import type { DragHandleDef } from '../../DragHandleDef'
import { reconcileParts } from '../../parts'
import type { DragOptions } from '../../types'
import { px, type StreetShape } from '../common'
import { META, TRANSITION_AREA } from './base'
import { FIRST_CURVE, TransitionHandles } from './handles'
import { PosnStreetTransition } from './position'

/** Role of the line that shows where a dragged end of a stripe would go. */
const TEMP_STRIPE = 'tempStripe'

interface SnapLayer {
  showSnapHighlight?(isShown: boolean, point?: GeomPoint): void
  getStreetsAtPoint?(point: GeomPoint): SVGElement[]
}

/** Moves the transition, and whatever of it has a handle. */
export abstract class TransitionDragging extends TransitionHandles {
  override getPosition(): PosnStreetTransition {
    return new PosnStreetTransition({
      startStreet: this.getMetadata(META.streetStart),
      startStreetEnd: this.getMetadata(META.streetStartEnd),
      core: this.axisAgent.getPosition(),
      stopStreet: this.getMetadata(META.streetStop),
      stopStreetEnd: this.getMetadata(META.streetStopEnd),
      stripeConnections: structuredClone(this.getConnections()),
      stripes: structuredClone(this.getComponents()),
      stripeStatus: this.getStatus(),
      transitionType: this.getMetadata(META.transitionType),
    })
  }
  override setPosition(record: _PosnBase): void {
    const position = record as PosnStreetTransition
    if (position.core) this.axisAgent.setPosition(position.core)
    this.beginMetaDataTransaction()
    this.setMetadata(META.streetStart, position.startStreet)
    this.setMetadata(META.streetStartEnd, position.startStreetEnd)
    this.setMetadata(META.streetStop, position.stopStreet)
    this.setMetadata(META.streetStopEnd, position.stopStreetEnd)
    this.setMetadata(META.transitionType, position.transitionType)
    this.storeConnections(structuredClone(position.stripeConnections), position.stripeStatus)
    this.setComponents(structuredClone(position.stripes))
    this.redraw()
    this.endMetaDataTransaction()
  }
  /** The ends stay with the streets that they are joined to. */
  override offset(dx: number, dy: number): void {
    this.axisAgent.offset(dx, dy)
    this.updateStripeConnections()
    this.redraw()
  }
  /** Its streets are dragged too, but after it: until they are joined anew, only its picture moves. */
  override dragShape(step: GeomSize, { cx, cy }: GeomSize, _start: unknown, isFinal: boolean): void {
    this.pick({})
    const pavement = `[${kvrAttr.agent}="${agentName.streetSurface}"] > [${kvrAttr.linkId}="${this.getKey()}"]`
    this.node.parentElement?.querySelector(pavement)?.setAttribute(svgAttr.opacity, '0')
    this.axisAgent.offset(step.cx, step.cy)
    this.getComponent(TRANSITION_AREA)?.setAttribute(svgAttr.transform, `translate(${cx},${cy})`)
    if (isFinal) this.refreshNonCoreElements()
  }
  override rotate(angleDeg: number, ptPivot: GeomPoint = this.getCenter()): void {
    this.axisAgent.rotate(angleDeg, ptPivot)
    this.refreshNonCoreElements()
  }
  /** The streets that it joins, and the crosswalks on all of them. Its handles leave them where they are. */
  override startTransform(kind: TransformType): SVGElement[] {
    if (kind === transformType.dragHandle) return []
    const streets = this.getConnectedStreets().flatMap((street) => [
      street.node,
      ...(street.startTransform(kind) ?? []),
    ])
    return [...streets, ...this.findParticipatingCrosswalks()]
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    const before = start instanceof PosnStreetTransition ? start : this.getPosition()
    const move = [dx, dy] as const
    const isLast = !!options.bFinal
    const stripe = sectionOf(before.stripes).find(({ key }) => key === handle.dragStripe)
    switch (handle.behavior) {
      case HandleBehavior.transitionStripeEndpoint:
        if (isTransitionStripe(stripe)) this.dragStripeEnd(stripe, handle, move, isLast)
        return
      case HandleBehavior.segmentStretchStart:
      case HandleBehavior.segmentStretchStop:
        this.dragNewStripe(handle, move, isLast)
        return
      case HandleBehavior.patternBreak:
        if (isTransitionStripe(stripe)) this.dragBreak(stripe, handle, move, isLast)
        break
      case HandleBehavior.offsetArcPathTransition:
        if (isTransitionStripe(stripe)) this.dragCrossing(stripe, move)
        break
      case HandleBehavior.offsetArcTransitionRadius:
        if (isTransitionStripe(stripe)) this.dragCurve(stripe, handle, move)
        break
      case HandleBehavior.stripeSetback:
        this.dragSetback(before.stripes, handle, move)
        break
      default:
        this.dragAxis(before, handle, move, options)
    }
    this.redraw()
  }

  /** Where a dragged end would be joined: at the stripe of that street that runs past the point. */
  private findStripeEnd(index: 0 | 1, point: GeomPoint): StripeEnd | undefined {
    const street = this.getConnectedStreets()[index]
    const hit = street?.getStripeInProximity(point, px(getHandleTouchRadius()))
    const line = readPolyArc(hit?.stripe[hit.part]?.profile ?? '')
    const atStart = this.isAtStartOf(index === 0 ? 'streetStart' : 'streetStop')
    const end = (atStart ? line.getPointStart() : line.getPointStop()) ?? undefined
    this.getSnapLayer()?.showSnapHighlight?.(!!end, end)
    return hit && end ? { key: hit.stripe.key, point: end } : undefined
  }
  private getSnapLayer(name?: string): SnapLayer | undefined {
    const { diagramManager } = kavri
    const layer = name ? diagramManager.getLayer(name) : diagramManager.getActiveLayer()
    return layer ? agentOf<SnapLayer>(layer) : undefined
  }
  private showTemporaryStripe(from?: GeomPoint, to?: GeomPoint): void {
    const area = this.getComponent(TRANSITION_AREA)
    const attributes = {
      d: `M${from} L${to}`,
      stroke: customColor.dragEffectHandle,
      [svgAttr.strokeLineCap]: 'butt',
      [svgAttr.strokeWidth]: 2 * px(getHandleRadius()),
    }
    const stripe = from && to && ({ tag: 'path', agent: agentName.polyArc, attributes } as const)
    if (area) reconcileParts(area, { [TEMP_STRIPE]: stripe })
  }
  /** The end of a drag that changes connections. One that leads nowhere leaves all as it was. */
  private finishStripe(isJoined: boolean): void {
    this.showTemporaryStripe()
    this.getSnapLayer()?.showSnapHighlight?.(false)
    if (isJoined) this.redraw()
  }

  private dragStripeEnd(
    { key, primary }: TransitionStripe,
    handle: DragHandleDef,
    [dx, dy]: Move,
    isLast: boolean,
  ): void {
    const index = handle.index === 1 ? 1 : 0
    const path = readPolyArc(primary.profile)
    const ends = [path.getPointStart()!, path.getPointStop()!]
    ends[index].offset(dx, dy)
    const target = this.findStripeEnd(index, ends[index])
    if (target) ends[index] = target.point
    if (!isLast) {
      this.showTemporaryStripe(ends[0], ends[1])
      return
    }
    const side = index === 0 ? 'start' : 'stop'
    const isMoved = !!target && this.editConnections((one) => moveConnection(one, key, side, target))
    this.finishStripe(isMoved)
  }
  private dragNewStripe({ index, dragStripe, ptUser }: DragHandleDef, [dx, dy]: Move, isLast: boolean): void {
    if (!ptUser || dragStripe === undefined) return
    const moved = ptUser.clone()
    moved.offset(dx, dy)
    const target = this.findStripeEnd(index === 0 ? 1 : 0, moved)
    if (!isLast) {
      this.showTemporaryStripe(ptUser, target?.point ?? moved)
      return
    }
    const own = { key: dragStripe, point: ptUser }
    const isAdded =
      !!target &&
      this.editConnections((one) =>
        addConnection(one, index === 0 ? own : target, index === 0 ? target : own, () =>
          this.getNextComponentKey(),
        ),
      )
    this.finishStripe(isAdded)
  }

  private dragBreak(
    before: TransitionStripe,
    { dragIndex = 0 }: DragHandleDef,
    move: Move,
    isLast: boolean,
  ): void {
    const connection = this.findConnection(before.key)
    if (!connection) return
    connection.patterns = draggedBreak(before, 'primary', dragIndex, move, isLast).primary.patterns
    connection.autoPattern = false
  }

  private dragCrossing({ key, pathInfo }: TransitionStripe, move: Move): void {
    if (!pathInfo) return
    const middle = pathInfo.transitionPercentFromStart
    this.changePathInfo(key, { transitionPercentFromStart: fractionAfter(pathInfo, middle, move) })
  }
  /** Both ends of the curve keep the same distance from its middle. */
  private dragCurve({ key, pathInfo }: TransitionStripe, { dragIndex }: DragHandleDef, move: Move): void {
    if (!pathInfo) return
    const { transitionPercentFromStart: middle, curveStartOffset: half } = pathInfo
    const sign = dragIndex === FIRST_CURVE ? -1 : 1
    const curveStartOffset = sign * (fractionAfter(pathInfo, middle + sign * half, move) - middle)
    this.changePathInfo(key, { curveStartOffset })
  }
  private changePathInfo(key: number, fields: Partial<PathInfo>): void {
    const stripe = this.getSection().find((record) => record.key === key)
    const connection = this.findConnection(key)
    if (connection && isTransitionStripe(stripe) && stripe.pathInfo)
      connection.pathInfo = { ...stripe.pathInfo, ...fields }
  }

  /** An end that is dragged looks for a street, and is joined to it when it is let go. */
  private dragAxis(
    before: PosnStreetTransition,
    handle: DragHandleDef,
    [dx, dy]: Move,
    options: DragOptions,
  ): void {
    if (before.core) this.axisAgent.setPosition(before.core)
    if (handle.index !== 0 && handle.behavior === HandleBehavior.arcCurve) {
      this.axisAgent.dragHandle(before.core, handle, dx, dy, options)
      return
    }
    const isStart = handle.index === 0
    const axis = this.axisAgent as object as PolyArc
    const end = (isStart ? axis.getPointStart() : axis.getPointStop())!
    end.offset(dx, dy)
    kavri.diagramManager.snapToNearbyStreetEndPoint(end, surfaceType.paved)
    if (isStart) axis.setPointStart(end)
    else axis.setPointStop(end)
    if (options.bFinal) this.joinStreetAt(end, isStart)
  }
  /** Never where its other end is joined: nothing would be left of it. */
  private joinStreetAt(point: GeomPoint, isStart: boolean): void {
    const streets = this.getSnapLayer(layerName.base)?.getStreetsAtPoint?.(point) ?? []
    const other = isStart ? 'streetStop' : 'streetStart'
    const joint = streets
      .map((one) => agentOf<StreetShape>(one))
      .filter((street) => street.getSurfaceType() === surfaceType.paved)
      .map((street) => ({ key: street.getKey(), atStart: isNearerStart(street, point) }))
      .find(({ key, atStart }) => key !== this.getMetadata(other) || atStart !== this.isAtStartOf(other))
    if (isStart) this.connectStart(joint?.key ?? null, joint?.atStart)
    else this.connectEnd(joint?.key ?? null, joint?.atStart)
  }
}

function isNearerStart(street: StreetShape, point: GeomPoint): boolean {
  const axis = street.getAxisPath()
  return point.distance(axis.getPointStop()!) >= point.distance(axis.getPointStart()!)
}

/** Where a point of the axis, given as a fraction, is after it was dragged along it. */
function fractionAfter({ axisPath }: PathInfo, fraction: number, [dx, dy]: Move): number {
  const axis = readPolyArc(axisPath)
  const point = axis.getPointAtLength(axis.getLength() * fraction)
  point.offset(dx, dy)
  return axis.getOffsetsToPoint(point)?.fromStartPercent ?? fraction
}
