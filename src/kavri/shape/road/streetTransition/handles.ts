import { breakHandles } from '../../../streets/breakHandles'
import { freeEnds } from '../../../streets/transition/edits'
import { isTransitionStripe } from '../../../streets/transition/lookup'
import type { TransitionStripe } from '../../../streets/transition/records'
import { HandleBehavior } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { parseToGeomPoint } from '../../../utility/Utility'
import { DragHandleDef, type DragHandleFields } from '../../DragHandleDef'
import type { ActionButtonDefs } from '../../types'
import { TransitionEditing } from './editing'

const {
  offsetArcPathTransition,
  offsetArcTransitionRadius,
  patternBreak,
  segmentStretchStart,
  segmentStretchStop,
  transitionStripeEndpoint,
} = HandleBehavior

/** Which of the two curve handles it is. */
export const FIRST_CURVE = 1
export const SECOND_CURVE = 2

/** By which handles the transition, its stripes and its joints are changed. */
export abstract class TransitionHandles extends TransitionEditing {
  override getDragHandleDefs(): DragHandleDef[] {
    const handles = this.idSelectedComponent === undefined ? this.axisAgent.getDragHandleDefs() : []
    const add = (suffix: string, fields: DragHandleFields) =>
      handles.push(
        new DragHandleDef({ idShape: this._getTopLevelShapeId(), idHandle: suffix, priority: 0, ...fields }),
      )
    for (const stripe of this.getSection().filter(isTransitionStripe)) {
      if (stripe.key === this.idSelectedComponent)
        for (const [suffix, fields] of handlesOfStripe(stripe)) add(this._getHandleId(suffix), fields)
      for (const fields of breaksOf(stripe)) {
        const id = `${this.getId()}-${stripe.key}-${patternBreak}-${handles.length}-h`
        add(id, fields)
      }
    }
    for (const fields of this.getFreeEndHandles()) add(this._getHandleId(`2-h${handles.length}`), fields)
    if (this.getConnectedStreets().length === 2) this._extendAxisEndpointHandleDefs(handles)
    const area = this.findArea(this.idSelectedComponent)
    if (area?.suppressStripes) this.getStripeSetbackHandleDefs(area, handles)
    return handles
  }

  override getActionButtonDefs(): ActionButtonDefs | undefined {
    return this.axisAgent.getActionButtonDefs()
  }

  /** One at each stripe of both streets that goes no further. */
  private getFreeEndHandles(): DragHandleFields[] {
    const streets = this.getJoinedStreets()
    if (!streets) return []
    const free = freeEnds(streets, this.getConnections())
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
}

function handlesOfStripe({ key, primary, pathInfo }: TransitionStripe): [string, DragHandleFields][] {
  const path = readPolyArc(primary.profile)
  const ends = [path.getPointStart()!, path.getPointStop()!].map(
    (ptUser, index): [string, DragHandleFields] => [
      `${index}-h`,
      { index, behavior: transitionStripeEndpoint, dragStripe: key, ptUser, ptHandle: String(ptUser) },
    ],
  )
  if (!pathInfo) return ends
  const { axisPath, transitionPercentFromStart: middle, curveStartOffset: half, stopOffset } = pathInfo
  const axis = readPolyArc(axisPath)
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
  return [['3-h', curve(FIRST_CURVE, -1)], ['4-h', curve(SECOND_CURVE, 1)], ['2-h', crossing], ...ends]
}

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
