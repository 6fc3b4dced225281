import type { _PosnBase } from '../../../position/_PosnBase'
import { endMove } from '../../../streets/axisEnds'
import { isStripe } from '../../../streets/components'
import { namePlaceOf } from '../../../streets/namePlace'
import type { StripeRecord } from '../../../streets/records'
import {
  draggedBreak,
  draggedCurve,
  draggedEnd,
  draggedTransition,
  type Move,
} from '../../../streets/stripeDrag'
import { HandleBehavior, kvrAttr, kvrMeta, role, svgAttr } from '../../../tenum'
import type { GeomSize } from '../../../utility/GeomSize'
import { agentOf } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import type { DragOptions } from '../../types'
import { type CurbReturnAgent, layerOf } from '../common/layer'
import { removeLaneFills } from '../streetFills'
import { StreetHandles } from './handles'
import { PosnStreet } from './position'

/** Moves the street, and whatever of it has a handle. */
export abstract class StreetDragging extends StreetHandles {
  override getPosition(): PosnStreet {
    return new PosnStreet({
      axis: this.axisAgent.getPosition(),
      axisStopOffset: this.getMetadata(kvrMeta.axisStopOffset),
      axisTransitionFactor: this.getMetadata(kvrMeta.axisTransitionFactor),
      axisTransitionPct: this.getMetadata(kvrMeta.axisTransitionPct),
      componentMetadata: structuredClone(this.getComponents()),
      text: this.getTextAgent()?.getPosition(),
      textPosnAxisPct: this.getMetadata(kvrMeta.txtPosnAxisPct),
      textPosnAxisNormal: this.getMetadata(kvrMeta.txtPosnAxisNorm),
    })
  }
  override setPosition(record: _PosnBase): void {
    const position = record as PosnStreet
    if (position.axis) this.axisAgent.setPosition(position.axis)
    this.beginMetaDataTransaction()
    this.setMetadata(kvrMeta.axisStopOffset, position.axisStopOffset)
    this.setMetadata(kvrMeta.axisTransitionFactor, position.axisTransitionFactor)
    this.setMetadata(kvrMeta.axisTransitionPct, position.axisTransitionPct)
    this.setComponents(structuredClone(position.componentMetadata))
    this.setMetadata(kvrMeta.txtPosnAxisPct, position.textPosnAxisPct)
    this.setMetadata(kvrMeta.txtPosnAxisNorm, position.textPosnAxisNormal)
    this.alignComponentsToStreetAxis()
    this.endMetaDataTransaction()
  }

  /** Until the streets are joined anew, nothing shows that depends on how they meet. */
  private hideJoints(): void {
    this.hideFillPath()
    this.showConnectedCurbReturns(false)
    this.removeConnectedMedianEndcaps()
    this.removeConnectedLaneFillShapes()
    this.discardIntersectionBoundaryLineMetadata()
  }
  private getFillPath(): SVGElement | null {
    const key = this.getKey()
    if (!key || !this.node.parentElement) return null
    return this.node.parentElement.querySelector(
      `path[${kvrAttr.linkId}="${key}"][${kvrAttr.role}="${role.fill.street}"]`,
    )
  }
  hideFillPath(): void {
    this.getFillPath()?.setAttribute(svgAttr.opacity, '0')
  }
  showConnectedCurbReturns(isShown: boolean): void {
    for (const one of this.getCurbReturnsForStreet()) agentOf<CurbReturnAgent>(one).show(isShown)
  }
  removeConnectedMedianEndcaps(): void {
    for (const cap of this.getMedianEndcapsForStreet()) cap.remove()
  }
  getMedianEndcapsForStreet(): SVGElement[] {
    return layerOf(this.node)?.getMedianEndcapsForStreet(this.getKey()) ?? []
  }
  abstract refreshLaneFillShapes(): void
  removeConnectedLaneFillShapes(): void {
    removeLaneFills(this.node)
  }
  override transactionAborted(): void {
    this.showJoints()
  }
  private showJoints(): void {
    this.getFillPath()?.removeAttribute(svgAttr.opacity)
    this.showConnectedCurbReturns(true)
  }
  /** Takes the street out of sight with all that belongs to it. */
  hide(): void {
    this.hideJoints()
    this.node.setAttribute(svgAttr.opacity, '0')
  }

  override dragShape(step: GeomSize): void {
    this.pick({})
    this.hideJoints()
    this.offset(step.cx, step.cy)
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    const before = (start as PosnStreet | undefined) ?? this.getPosition()
    const selected = this.idSelectedComponent
    this.pick({})
    if (handle.behavior === HandleBehavior.stripeSetback) {
      this.dragSetback(before.componentMetadata, handle, [dx, dy])
      this.pick({ idSelectedComponent: selected })
    } else if (handle.dragStripe !== undefined) this.dragStripe(before, handle, [dx, dy], !!options.bFinal)
    else if (handle.behavior === HandleBehavior.streetName) this.dragName(before, dx, dy)
    else this.dragAxis(before, handle, [dx, dy], options)
    if (options.bFinal) this.completeDrag()
  }
  private completeDrag(): void {
    this.endTransform()
    this.alignComponentsToStreetAxis()
    // A drag that ends where it began joins nothing anew.
    this.showJoints()
    if (this.isHidden()) this.node.setAttribute(svgAttr.opacity, '1')
  }

  private dragAxis(before: PosnStreet, handle: DragHandleDef, move: Move, options: DragOptions): void {
    if (before.axis) this.axisAgent.setPosition(before.axis)
    const [first, last] = this.getAxisEndIndexes()
    const isEnd =
      this.hasExtendedEnds() &&
      handle.behavior === HandleBehavior.endPointDrag &&
      (handle.index === first || handle.index === last)
    const [dx, dy] = isEnd
      ? endMove(this.getAxisPath(), handle.index === first, move, this.getEndExtension())
      : move
    this.hideJoints()
    this.axisAgent.dragHandle(before.axis, handle, dx, dy, options)
    this.beginMetaDataTransaction()
    this.setMetadata(kvrMeta.editorEvent, role.axis)
    this.alignComponentsToStreetAxis()
    this.endMetaDataTransaction()
  }

  private dragStripe(before: PosnStreet, handle: DragHandleDef, move: Move, final: boolean): void {
    const stripe = before.componentMetadata.find(({ key }) => key === handle.dragStripe)
    if (!isStripe(stripe)) return
    const dragged = draggedStripe(stripe, handle, move, final)
    const components = this.getComponents()
    const at = components.findIndex(({ key }) => key === stripe.key)
    if (at < 0) return
    components[at] = dragged
    this.alignStripe(dragged)
    if (handle.behavior !== HandleBehavior.patternBreak) this.refreshLaneFillShapes()
  }

  /** The name follows the pointer; its place is kept within reach of the street. */
  private dragName(before: PosnStreet, dx: number, dy: number): void {
    const text = this.getTextAgent()
    if (!text || !before.text) return
    text.setPosition(before.text)
    text.offset(dx, dy)
    const box = text.getBoundingBox()
    const bounds = {
      streetWidth: this.getStreetWidth(),
      laneWidth: this.getLaneWidthDefault(),
      textSize: text.getTextSize(),
    }
    const place = box && namePlaceOf(this.getAxisPath(), box, bounds)
    if (place) this.storeNamePlace(place)
  }
}

function draggedStripe(
  before: StripeRecord,
  { behavior, dragIndex, stripePart }: DragHandleDef,
  move: Move,
  final: boolean,
): StripeRecord {
  const slot = dragIndex === 2 ? 'Stop' : 'Start'
  switch (behavior) {
    case HandleBehavior.offsetArcPathStart:
      return draggedEnd(before, 'Start', move)
    case HandleBehavior.offsetArcPathStop:
      return draggedEnd(before, 'Stop', move)
    case HandleBehavior.offsetArcPathTransition:
      return draggedTransition(before, slot, move)
    case HandleBehavior.offsetArcTransitionRadius:
      return draggedCurve(before, slot, move)
    case HandleBehavior.patternBreak:
      return draggedBreak(before, stripePart === 'axis' ? 'axis' : 'primary', dragIndex ?? 0, move, final)
    default:
      return before
  }
}
