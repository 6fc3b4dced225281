/*
 * Works out the drag handles that a transition offers for its present selection. The axis has
 * handles only while no part is selected, and a selected stripe brings those for its ends and its
 * curve. Pattern breaks and free stripe ends get theirs whatever is selected. All go into one
 * list, whose growing length is part of some ids, so the order of the steps affects these ids. The
 * behavior, dragIndex and dragStripe of a handle tell what a drag of it changes.
 */
import { breakHandles } from '../../../streets/breakHandles'
import { freeEnds } from '../../../streets/transition/edits'
import { isTransitionStripe } from '../../../streets/transition/lookup'
import type { TransitionStripe } from '../../../streets/transition/records'
import { HandleBehavior } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { parseToGeomPoint } from '../../../utility/Utility'
import type { DragHandleFields } from '../../DragHandleDef'
import { DragHandleDef } from '../../DragHandleDef'
import { getStripeSetbackHandleDefs } from '../common/setbacks'
import type { StreetTransition } from '.'
import { FIRST_CURVE } from './dragging'

const {
  offsetArcPathTransition,
  offsetArcTransitionRadius,
  patternBreak,
  segmentStretchStart,
  segmentStretchStop,
  transitionStripeEndpoint,
} = HandleBehavior
/**
 * The dragIndex of the curve behind the middle of the crossing; FIRST_CURVE is the one before it.
 */
export const SECOND_CURVE = 2

export function handlesOf(transition: StreetTransition): DragHandleDef[] {
  const handles = transition.idSelectedComponent === undefined ? transition.axisAgent.getDragHandleDefs() : []
  // The fields are spread last, so a priority of their own, such as 10 for a curve, replaces the
  // 0.
  const add = (suffix: string, fields: DragHandleFields) =>
    handles.push(
      new DragHandleDef({
        idShape: transition._getTopLevelShapeId(),
        idHandle: suffix,
        priority: 0,
        ...fields,
      }),
    )
  for (const stripe of transition.getSection().filter(isTransitionStripe)) {
    if (stripe.key === transition.idSelectedComponent)
      for (const [suffix, fields] of handlesOfStripe(stripe)) add(transition._getHandleId(suffix), fields)
    for (const fields of breaksOf(stripe)) {
      // The stripe key and the number of handles so far keep the ids of the breaks apart.
      const id = `${transition.getId()}-${stripe.key}-${patternBreak}-${handles.length}-h`
      add(id, fields)
    }
  }
  // The length is read anew for each handle: after five handles the suffixes are 2-h5, 2-h6 and so
  // on.
  for (const fields of getFreeEndHandles(transition))
    add(transition._getHandleId(`2-h${handles.length}`), fields)
  if (transition.getConnectedStreets().length === 2) transition._extendAxisEndpointHandleDefs(handles)
  const area = transition.findArea(transition.idSelectedComponent)
  if (area?.suppressStripes) getStripeSetbackHandleDefs(transition, area, handles)
  return handles
}

/** One at each stripe of both streets that goes no further. */
function getFreeEndHandles(transition: StreetTransition): DragHandleFields[] {
  const streets = transition.getJoinedStreets()
  if (!streets) return []
  const free = freeEnds(streets, transition.getConnections())
  // Index 0 stands for the street at the start and 1 for that at the stop, which also decides the
  // behaviour.
  return free.flatMap((ends, index) =>
    ends.map(({ key, point }) => ({
      index,
      behavior: index === 0 ? segmentStretchStart : segmentStretchStop,
      dragIndex: index,
      dragStripe: key,
      ptUser: point,
      ptHandle: String(point),
    })),
  )
}

function handlesOfStripe({ key, primary, pathInfo }: TransitionStripe): [string, DragHandleFields][] {
  const path = readPolyArc(primary.profile)
  const ends = [path.getPointStart()!, path.getPointStop()!].map(
    (ptUser, index): [string, DragHandleFields] => [
      `${index}-h`,
      { index, behavior: transitionStripeEndpoint, dragStripe: key, ptUser, ptHandle: String(ptUser) },
    ],
  )
  // Without pathInfo there is no curve to shape, so the stripe has only its two end handles.
  if (!pathInfo) return ends
  const { axisPath, transitionPercentFromStart: middle, curveStartOffset: half, stopOffset } = pathInfo
  const axis = readPolyArc(axisPath)
  // Fractions are of the axis length. On an axis of 200 with a middle of 0.5 and a half of 0.1,
  // the crossing lies at 100 and the curve handles at 80 and 120, set aside by stopOffset to
  // opposite sides.
  const at = (fraction: number, aside = 0) => axis.getAlignmentAtLength(axis.getLength() * fraction, aside)!
  const curve = (dragIndex: number, sign: 1 | -1): DragHandleFields => ({
    index: 0,
    behavior: offsetArcTransitionRadius,
    dragIndex,
    dragStripe: key,
    priority: 10,
    ptUser: at(middle + sign * half, sign * stopOffset).ptAlign,
    dragConstraintPathData: primary.profile,
  })
  const crossing: DragHandleFields = {
    index: 0,
    behavior: offsetArcPathTransition,
    dragStripe: key,
    ptUser: at(middle).ptAlign,
    rotationDeg: -at(middle).rotateDeg,
    dragConstraintPathData: axisPath,
  }
  // The ends already use 0-h and 1-h, so these suffixes start at 2. The crossing slides along the
  // axis, the curve handles along the stripe itself.
  return [['3-h', curve(FIRST_CURVE, -1)], ['4-h', curve(SECOND_CURVE, 1)], ['2-h', crossing], ...ends]
}

/**
 * Both index and dragIndex hold the number of the break. A point that can't be parsed leaves
 * ptUser undefined, while ptHandle keeps the text.
 */
function breaksOf({ key, primary }: TransitionStripe): DragHandleFields[] {
  return breakHandles(primary.patterns, readPolyArc(primary.profile)).map(({ index, ptHandle, tangent }) => ({
    index,
    behavior: patternBreak,
    dragIndex: index,
    dragStripe: key,
    stripePart: 'primary',
    priority: 1,
    ptUser: parseToGeomPoint(ptHandle) ?? undefined,
    ptHandle,
    rotationDeg: -tangent,
    dragConstraintPathData: primary.profile,
  }))
}
