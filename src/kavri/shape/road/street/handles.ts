import { isBorder } from '../../../streets/components'
import type { StripeRecord } from '../../../streets/records'
import type { StripeHandle } from '../../../streets/stripeHandles'
import { stripeHandles } from '../../../streets/stripeHandles'
import { DividerType, HandleBehavior, HandleIndex, surfaceType } from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { readPolyArc } from '../../../utility/GeomPath'
import { roundSceneDistance } from '../../../utility/Measurement'
import { DragHandleDef } from '../../DragHandleDef'
import type { ActionButtonDefs } from '../../types'
import { getStripeSetbackHandleDefs } from '../common/setbacks'
import type { Street } from '.'

const { arcCurve, offsetArcPathTransition, offsetArcPathStart, offsetArcPathStop, patternBreak } =
  HandleBehavior
/** Where handles overlap, those with the lower number stay: these give way to all others. */
const LAST = 1000
/** Inches between the border and the place of the button beside it. */
const BESIDE = 60
export const isEnd = (behavior: StripeHandle['behavior']) =>
  behavior === offsetArcPathStart || behavior === offsetArcPathStop

export function handlesOf(street: Street): DragHandleDef[] {
  const handles = getAxisHandles(street)
  if (street.isAxisDragged()) return handles
  if (street.getSurfaceType() === surfaceType.paved) handles.push(...getStripeHandles(street))
  const name = getNameHandle(street)
  if (name) handles.push(name)
  const area = street.findArea(street.idSelectedComponent)
  if (area?.suppressStripes) getStripeSetbackHandleDefs(street, area, handles)
  return handles
}

function getAxisHandles(street: Street): DragHandleDef[] {
  const handles = street.axisAgent
    .getDragHandleDefs()
    .filter(({ behavior }) => behavior !== HandleBehavior.rotate)
  handles.forEach((handle, i) => {
    handle.idShape = street.getId()
    handle.priority =
      handle.behavior === offsetArcPathTransition ? 9 : handle.behavior === arcCurve ? LAST + i : 10 + i
  })
  if (street.hasExtendedEnds()) street._extendAxisEndpointHandleDefs(handles)
  return handles
}

function getStripeHandles(street: Street): DragHandleDef[] {
  const laneWidth = street.getLaneWidthDefault()
  const handles: DragHandleDef[] = []
  for (const stripe of street.getStripes())
    for (const handle of stripeHandles(stripe, laneWidth))
      if (offersHandle(street, stripe, handle))
        handles.push(createStripeHandle(street, stripe, handle, handles.length))
  return handles
}

/** Nobody opens a turn bay in the middle of a simple road, or in a loop. */
function offersHandle(street: Street, stripe: StripeRecord, { behavior }: StripeHandle): boolean {
  if (behavior === patternBreak) return true
  if (isEnd(behavior) && street.hasClosedShapeProfile()) return false
  const isSimple = street.getLaneCount() === 2 && street.getDividerType() === DividerType.noDivider
  return !isSimple || !!stripe.axis || isBorder(street.getComponents(), stripe.key)
}

function createStripeHandle(
  street: Street,
  { key }: StripeRecord,
  handle: StripeHandle,
  count: number,
): DragHandleDef {
  const { behavior, point, axisEnd } = handle
  const isBreak = behavior === patternBreak
  const suffix = isBreak ? (handle.part === 'axis' ? '-ba' : '-b') : ''
  const ptHandle = String(point)
  const ptAxisRef = axisEnd && String(axisEnd)
  const isPulled = !!ptAxisRef && ptAxisRef !== ptHandle
  return new DragHandleDef({
    idShape: street.getId(),
    idHandle: `${street.getId()}-${key}-${behavior}-${count}-h${suffix}`,
    index: isBreak ? handle.index : 0,
    behavior,
    priority: stripePriority(behavior, isPulled, count),
    ptUser: point,
    rotationDeg: handle.rotation,
    dragConstraintPathData: handle.constraint,
    dragStripe: key,
    dragIndex: handle.index,
    stripePart: handle.part,
    ptHandle,
    ...(axisEnd && { ptAxisRef, roundingFunction: roundSceneDistance, ptRoundingRef: ptAxisRef }),
  })
}

function getNameHandle(street: Street): DragHandleDef | undefined {
  const box = street.hasTextContent() && street.getTextAgent()?.getBoundingBox()
  if (!box) return undefined
  return new DragHandleDef({
    idShape: street.getId(),
    idHandle: `${street.getId()}-ht`,
    index: HandleIndex.streetName,
    behavior: HandleBehavior.streetName,
    priority: 0,
    ptUser: box.Center(),
    largeHandleAlign: new GeomAlignRect({ rAlign: box }),
  })
}

/** The button that opens the properties stands beside the street or at its corners. */
export function actionButtonsOf(street: Street): ActionButtonDefs | undefined {
  if (street.isAxisDragged()) return undefined
  const stripes = street.getStripes()
  if (stripes.length < 2) return {}
  const [first, last] = [stripes[0], stripes.at(-1)!].map(({ primary }) => readPolyArc(primary.profile))
  const left = first.getAlignmentAtLength(first.getLength() / 2, BESIDE)
  const right = last.getAlignmentAtLength(last.getLength() / 2, -BESIDE)
  const [start, stop] = [first.getPointStart(), first.getPointStop()]
  const [lastStart, lastStop] = [last.getPointStart(), last.getPointStop()]
  if (!left || !right || !start || !stop || !lastStart || !lastStop) return {}
  return left.rotateDeg > 180 || right.rotateDeg > 180
    ? { mr: left.ptAlign, ml: right.ptAlign, tr: start, br: stop, tl: lastStart, bl: lastStop }
    : { mr: right.ptAlign, ml: left.ptAlign, tr: lastStop, br: lastStart, tl: stop, bl: start }
}

/** Breaks and the bays that are there come before the ends that could open one. */
function stripePriority(behavior: StripeHandle['behavior'], isPulled: boolean, count: number): number {
  if (behavior === patternBreak) return 0
  if (behavior === offsetArcPathTransition) return 9
  if (!isEnd(behavior)) return LAST + count
  return (isPulled ? 100 : LAST + 100) + count
}
