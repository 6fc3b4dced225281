import type { _PosnBase } from '../../../position/_PosnBase'
import { endMove } from '../../../streets/axisEnds'
import { isStripe, stripesOf } from '../../../streets/components'
import { layOut } from '../../../streets/layout'
import { namePlaceOf } from '../../../streets/namePlace'
import { copyOf, type Editable, type StripeRecord } from '../../../streets/records'
import type { Move } from '../../../streets/stripeDrag'
import { draggedBreak, draggedCurve, draggedEnd, draggedTransition } from '../../../streets/stripeDrag'
import { HandleBehavior, kvrMeta, role, svgAttr } from '../../../tenum'
import { agentOf } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import type { DragOptions } from '../../types'
import { dragSetback } from '../common/setbacks'
import { Stripe } from '../stripe'
import type { Street } from '.'
import type { PosnStreet } from './position'

export function dragByHandle(
  street: Street,
  start: _PosnBase | undefined,
  handle: DragHandleDef,
  dx: number,
  dy: number,
  options: DragOptions,
): void {
  const before = (start as PosnStreet | undefined) ?? street.getPosition()
  const selected = street.idSelectedComponent
  street.pick({})
  if (handle.behavior === HandleBehavior.stripeSetback) {
    dragSetback(street, before.componentMetadata, handle, [dx, dy])
    street.pick({ idSelectedComponent: selected })
  } else if (handle.dragStripe !== undefined) dragStripe(street, before, handle, [dx, dy], !!options.bFinal)
  else if (handle.behavior === HandleBehavior.streetName) dragName(street, before, dx, dy)
  else dragAxis(street, before, handle, [dx, dy], options)
  if (options.bFinal) completeDrag(street)
}

function completeDrag(street: Street): void {
  street.endAxisDrag()
  street.alignComponentsToStreetAxis()
  // A drag that ends where it began joins nothing anew.
  street.showJoints()
  if (street.isHidden()) street.node.setAttribute(svgAttr.opacity, '1')
}

function dragAxis(
  street: Street,
  before: PosnStreet,
  handle: DragHandleDef,
  move: Move,
  options: DragOptions,
): void {
  street.beginMetaDataTransaction()
  if (before.axis) street.axisAgent.setPosition(before.axis)
  restoreStripes(street, before)
  const axis = street.getAxisPath()
  const [first, last] = street.getAxisEndIndexes()
  const isEnd =
    street.hasExtendedEnds() &&
    handle.behavior === HandleBehavior.endPointDrag &&
    (handle.index === first || handle.index === last)
  const [dx, dy] = isEnd ? endMove(axis, handle.index === first, move, street.getEndExtension()) : move
  street.hideJoints()
  street.axisAgent.dragHandle(before.axis, handle, dx, dy, options)
  street.setMetadata(kvrMeta.editorEvent, role.axis)
  if (options.bFinal) street.keepLevels(axis)
  street.alignComponentsToStreetAxis(axis)
  street.endMetaDataTransaction()
}

/** Each step begins with what was set by hand along the stripes before the drag. */
function restoreStripes(street: Street, { componentMetadata }: PosnStreet): void {
  street.changeComponents((components) => {
    for (const stripe of stripesOf(componentMetadata)) {
      const at = components.findIndex(({ key }) => key === stripe.key)
      if (at >= 0) components[at] = copyOf(stripe)
    }
  })
}

/** The other stripes stay as they are, and so does what intersections hide of this one. */
function dragStripe(
  street: Street,
  before: PosnStreet,
  handle: DragHandleDef,
  move: Move,
  final: boolean,
): void {
  const stripe = before.componentMetadata.find(({ key }) => key === handle.dragStripe)
  if (!isStripe(stripe)) return
  const dragged = draggedStripe(stripe, handle, move, final)
  const placed = street.changeComponents((components) => {
    const at = components.findIndex(({ key }) => key === stripe.key)
    if (at < 0) return undefined
    components[at] = dragged
    return layOut(components, street.getAxisPath()).stripes.find(({ record }) => record === dragged)
  })
  if (!placed) return
  const element = street.getComponentByKey(stripe.key)
  const parts = { hidden: dragged.hiddenSegments }
  if (element) agentOf(element, Stripe).alignToAxis(placed.primary, placed.axis, dragged, undefined, parts)
  if (handle.behavior !== HandleBehavior.patternBreak) street.refreshLaneFillShapes()
}

/** The name follows the pointer; its place is kept within reach of the street. */
function dragName(street: Street, before: PosnStreet, dx: number, dy: number): void {
  const text = street.getTextAgent()
  if (!text || !before.text) return
  text.setPosition(before.text)
  text.offset(dx, dy)
  const box = text.getBoundingBox()
  const bounds = {
    streetWidth: street.getStreetWidth(),
    laneWidth: street.getLaneWidthDefault(),
    textSize: text.getTextSize(),
  }
  const place = box && namePlaceOf(street.getAxisPath(), box, bounds)
  if (place) street.storeNamePlace(place)
}

function draggedStripe(
  before: StripeRecord,
  { behavior, dragIndex, stripePart }: DragHandleDef,
  move: Move,
  final: boolean,
): Editable<StripeRecord> {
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
      return copyOf(before)
  }
}
