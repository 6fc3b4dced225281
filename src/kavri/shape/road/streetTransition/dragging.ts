/*
 * Turns the drag of a handle on a transition into changes of its connections or its axis.
 * dragByHandle picks the stripe as it was when the drag began and passes it on by the handle's
 * behaviour. Dragged stripe ends and new stripes show just a temporary line and change connections
 * at the final move, while breaks, crossings, curves, setbacks and the axis are changed and
 * redrawn at every move. Moves count from the start of the drag, so each step works from that
 * earlier state and not from the last one.
 */
import type { _PosnBase } from '../../../position/_PosnBase'
import type { Move } from '../../../streets/stripeDrag'
import { draggedBreak } from '../../../streets/stripeDrag'
import type { StripeEnd } from '../../../streets/transition/edits'
import { addConnection, moveConnection } from '../../../streets/transition/edits'
import { isTransitionStripe, sectionOf } from '../../../streets/transition/lookup'
import type { PathInfo, TransitionStripe } from '../../../streets/transition/records'
import { agentName, customColor, HandleBehavior, layerName, surfaceType, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { getHandleRadius, getHandleTouchRadius } from '../../../utility/Utility'
import { agentOf } from '../../agents'
import { PolyArc } from '../../basic/polyArc'
import type { DragHandleDef } from '../../DragHandleDef'
import { kavri } from '../../engine'
import { reconcileParts } from '../../parts'
import { playing } from '../../roles'
import type { DragOptions } from '../../types'
import type { StreetShape } from '../common'
import { px } from '../common'
import { dragSetback } from '../common/setbacks'
import { asStreetLayer, asStreetOrTransition, layerOf } from '../roles'
import type { StreetTransition } from '.'
import { TRANSITION_AREA } from './names'
import { PosnStreetTransition } from './position'

/** Which of the two curve handles it is. */
export const FIRST_CURVE = 1
/** Role of the line that shows where a dragged end of a stripe would go. */
const TEMP_STRIPE = 'tempStripe'

export function dragByHandle(
  transition: StreetTransition,
  start: _PosnBase | undefined,
  handle: DragHandleDef,
  dx: number,
  dy: number,
  options: DragOptions,
): void {
  // Without a starting position of the right kind, the present one serves as the base of the move.
  const before = start instanceof PosnStreetTransition ? start : transition.getPosition()
  const move = [dx, dy] as const
  const isLast = !!options.bFinal
  // Taken from the position before the drag: the present stripes already contain earlier moves,
  // and adding the whole move to them would count those twice.
  const stripe = sectionOf(before.stripes).find(({ key }) => key === handle.dragStripe)
  switch (handle.behavior) {
    case HandleBehavior.transitionStripeEndpoint:
      if (isTransitionStripe(stripe)) dragStripeEnd(transition, stripe, handle, move, isLast)
      // Returns past the redraw below, because nothing but the temporary line changes until the
      // drag ends; finishStripe then redraws if a connection was changed.
      return
    case HandleBehavior.segmentStretchStart:
    case HandleBehavior.segmentStretchStop:
      dragNewStripe(transition, handle, move, isLast)
      return
    case HandleBehavior.patternBreak:
      if (isTransitionStripe(stripe)) dragBreak(transition, stripe, handle, move, isLast)
      break
    case HandleBehavior.offsetArcPathTransition:
      if (isTransitionStripe(stripe)) dragCrossing(transition, stripe, move)
      break
    case HandleBehavior.offsetArcTransitionRadius:
      if (isTransitionStripe(stripe)) dragCurve(transition, stripe, handle, move)
      break
    case HandleBehavior.stripeSetback:
      dragSetback(transition, before.stripes, handle, move)
      break
    default:
      dragAxis(transition, before, handle, move, options)
  }
  transition.redraw()
}

/** Where a dragged end would be joined: at the stripe of that street that runs past the point. */
function findStripeEnd(transition: StreetTransition, index: 0 | 1, point: GeomPoint): StripeEnd | undefined {
  // Index 0 stands for the street at the start of the transition, 1 for that at the stop.
  const street = transition.getConnectedStreets()[index]
  const hit = street?.getStripeInProximity(point, px(getHandleTouchRadius()))
  const line = readPolyArc(hit?.stripe[hit.part]?.profile ?? '')
  // The end wanted is the one at the joint: if the street is joined at the start of its axis, that
  // is the start of the stripe's line, otherwise its stop.
  const atStart = transition.isAtStartOf(index === 0 ? 'streetStart' : 'streetStop')
  const end = (atStart ? line.getPointStart() : line.getPointStop()) ?? undefined
  // Shows the highlight or takes it away on each move, so it goes as soon as the pointer leaves a
  // stripe.
  layerOf(transition.node)?.showSnapHighlight(!!end, end)
  return hit && end ? { key: hit.stripe.key, point: end } : undefined
}

function showTemporaryStripe(transition: StreetTransition, from?: GeomPoint, to?: GeomPoint): void {
  const area = transition.getComponent(TRANSITION_AREA)
  const attributes = {
    d: `M${from} L${to}`,
    stroke: customColor.dragEffectHandle,
    [svgAttr.strokeLineCap]: 'butt',
    [svgAttr.strokeWidth]: 2 * px(getHandleRadius()),
  }
  // Without both points the part is undefined, which is how finishStripe asks for the line to go.
  const stripe = from && to && ({ tag: 'path', agent: agentName.polyArc, attributes } as const)
  if (area) reconcileParts(area, { [TEMP_STRIPE]: stripe })
}

/** The end of a drag that changes connections. One that leads nowhere leaves all as it was. */
function finishStripe(transition: StreetTransition, isJoined: boolean): void {
  showTemporaryStripe(transition)
  layerOf(transition.node)?.showSnapHighlight(false)
  if (isJoined) transition.redraw()
}

function dragStripeEnd(
  transition: StreetTransition,
  { key, primary }: TransitionStripe,
  handle: DragHandleDef,
  [dx, dy]: Move,
  isLast: boolean,
): void {
  // An index of 1 is the stop end; any other is taken as the start.
  const index = handle.index === 1 ? 1 : 0
  const path = readPolyArc(primary.profile)
  const ends = [path.getPointStart()!, path.getPointStop()!]
  ends[index].offset(dx, dy)
  const target = findStripeEnd(transition, index, ends[index])
  // Snaps to the joint, so the temporary line ends where the stripe would really be joined.
  if (target) ends[index] = target.point
  if (!isLast) {
    showTemporaryStripe(transition, ends[0], ends[1])
    return
  }
  const side = index === 0 ? 'start' : 'stop'
  // With no target the connections are not touched, and the stripe keeps its old end.
  const isMoved = !!target && transition.editConnections((one) => moveConnection(one, key, side, target))
  finishStripe(transition, isMoved)
}

function dragNewStripe(
  transition: StreetTransition,
  { index, dragStripe, ptUser }: DragHandleDef,
  [dx, dy]: Move,
  isLast: boolean,
): void {
  if (!ptUser || dragStripe === undefined) return
  // offset changes a point in place, so the handle's own point is copied first and stays the fixed
  // end of the line.
  const moved = ptUser.clone()
  moved.offset(dx, dy)
  // The new stripe starts at one street and looks for its other end at the opposite one: from a
  // handle with index 0 it searches the street at the stop.
  const target = findStripeEnd(transition, index === 0 ? 1 : 0, moved)
  if (!isLast) {
    showTemporaryStripe(transition, ptUser, target?.point ?? moved)
    return
  }
  const own = { key: dragStripe, point: ptUser }
  // addConnection gets the end at the start street first, whichever end was dragged. That is why
  // the two swap places with the index.
  const isAdded =
    !!target &&
    transition.editConnections((one) =>
      addConnection(one, index === 0 ? own : target, index === 0 ? target : own, () =>
        transition.getNextComponentKey(),
      ),
    )
  finishStripe(transition, isAdded)
}

function dragBreak(
  transition: StreetTransition,
  before: TransitionStripe,
  { dragIndex = 0 }: DragHandleDef,
  move: Move,
  isLast: boolean,
): void {
  transition.changeConnection(before.key, (connection) => {
    // Worked out from the stripe before the drag, so repeated moves don't add up.
    connection.patterns = draggedBreak(before, 'primary', dragIndex, move, isLast).primary.patterns
    connection.autoPattern = false
  })
}

function dragCrossing(transition: StreetTransition, { key, pathInfo }: TransitionStripe, move: Move): void {
  if (!pathInfo) return
  const middle = pathInfo.transitionPercentFromStart
  // The new fraction is counted from where the crossing was before the drag.
  changePathInfo(transition, key, { transitionPercentFromStart: fractionAfter(pathInfo, middle, move) })
}

/** Both ends of the curve keep the same distance from its middle. */
function dragCurve(
  transition: StreetTransition,
  { key, pathInfo }: TransitionStripe,
  { dragIndex }: DragHandleDef,
  move: Move,
): void {
  if (!pathInfo) return
  const { transitionPercentFromStart: middle, curveStartOffset: half } = pathInfo
  const sign = dragIndex === FIRST_CURVE ? -1 : 1
  // Say the middle is at 0.5 and the offset 0.2, so the first handle is at 0.3. Dragged to 0.25,
  // it gives -(0.25 - 0.5) = 0.25, and the curve runs from 0.25 to 0.75. The other handle dragged
  // from 0.7 to 0.75 gives the same.
  const curveStartOffset = sign * (fractionAfter(pathInfo, middle + sign * half, move) - middle)
  changePathInfo(transition, key, { curveStartOffset })
}

function changePathInfo(transition: StreetTransition, key: number, fields: Partial<PathInfo>): void {
  // The present section is read here, not the one before the drag: just the given fields change,
  // and the rest is kept as it is now.
  const stripe = transition.getSection().find((record) => record.key === key)
  const pathInfo = isTransitionStripe(stripe) && stripe.pathInfo
  if (!pathInfo) return
  transition.changeConnection(key, (connection) => {
    // The connection gets the whole record, including values that came from the layout.
    connection.pathInfo = { ...pathInfo, ...fields }
  })
}

/** An end that is dragged looks for a street, and is joined to it when it is let go. */
function dragAxis(
  transition: StreetTransition,
  before: PosnStreetTransition,
  handle: DragHandleDef,
  [dx, dy]: Move,
  options: DragOptions,
): void {
  // Puts the axis back to where the drag began, since the move is added to that state.
  if (before.core) transition.axisAgent.setPosition(before.core)
  // Bending the axis is left to its own handle code. All other handles that get here move an end:
  // index 0 the start, any other the stop.
  if (handle.index !== 0 && handle.behavior === HandleBehavior.arcCurve) {
    transition.axisAgent.dragHandle(before.core, handle, dx, dy, options)
    return
  }
  const isStart = handle.index === 0
  const axis = agentOf(transition.axis, PolyArc)
  const end = (isStart ? axis.getPointStart() : axis.getPointStop())!
  end.offset(dx, dy)
  // Works on the point itself, before it is written to the axis, so the end sits on a street's end
  // while still being dragged.
  kavri.diagramManager.snapToNearbyStreetEndPoint(end, surfaceType.paved)
  if (isStart) axis.setPointStart(end)
  else axis.setPointStop(end)
  // Until the last move the old joint stays in the metadata.
  if (options.bFinal) joinStreetAt(transition, end, isStart)
}

/** Never where its other end is joined: nothing would be left of it. */
function joinStreetAt(transition: StreetTransition, point: GeomPoint, isStart: boolean): void {
  const streets = asStreetLayer(kavri.diagramManager.getLayer(layerName.base))?.getStreetsAtPoint(point) ?? []
  const other = isStart ? 'streetStop' : 'streetStart'
  // The first paved street whose end is still free for this wins. If the other end is joined to
  // the start of street 7, the start of 7 is passed over, but its stop may be joined.
  const joint = playing(asStreetOrTransition, streets)
    .filter((street) => street.getSurfaceType() === surfaceType.paved)
    .map((street) => ({ key: street.getKey(), atStart: isNearerStart(street, point) }))
    .find(
      ({ key, atStart }) =>
        key !== transition.getMetadata(other) || atStart !== transition.isAtStartOf(other),
    )
  // With no street found, null frees this end, and with it the connections go.
  if (isStart) transition.connectStart(joint?.key ?? null, joint?.atStart)
  else transition.connectEnd(joint?.key ?? null, joint?.atStart)
}

function isNearerStart(street: StreetShape, point: GeomPoint): boolean {
  const axis = street.getAxisPath()
  // At equal distances the start wins.
  return point.distance(axis.getPointStop()!) >= point.distance(axis.getPointStart()!)
}

/** Where a point of the axis, given as a fraction, is after it was dragged along it. */
function fractionAfter({ axisPath }: PathInfo, fraction: number, [dx, dy]: Move): number {
  const axis = readPolyArc(axisPath)
  const point = axis.getPointAtLength(axis.getLength() * fraction)
  point.offset(dx, dy)
  // On a straight axis of length 200, a fraction of 0.5 is the point at 100. Dragged 20 along the
  // axis it lies at 120, which gives 0.6. If no offset is found, the fraction stays as it was.
  return axis.getOffsetsToPoint(point)?.fromStartPercent ?? fraction
}
