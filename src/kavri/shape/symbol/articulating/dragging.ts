import type { PosnArticulating } from '../../../position'
import { resizeHandleType, symbolAlignInfo } from '../../../tenum'
import type { GeomSize } from '../../../utility/GeomSize'
import { getHandleRadius } from '../../../utility/Utility'
import type { DragHandleDef } from '../../DragHandleDef'
import { kavri } from '../../engine'
import { movedBy } from '../../movedBy'
import { isUnit } from '../source'
import type { Articulating } from '.'

/** A drag that stays within so many pixels was a click. */
const SHAKE = 2
/** The most of a symbol's shorter side that the radius of a handle may be. */
const HANDLE_SHARE = 0.15
/** Where handles crowd, those that resize give way to all others. */
const RESIZING_PRIORITY = 1000

/** Moves the symbol from where it was at the press. The far end of a projection stays, unless that is held. */
export function dragBody(
  symbol: Articulating,
  total: GeomSize,
  start: PosnArticulating,
  isHeldByProjection: boolean,
): void {
  const { projection } = symbol
  const { cx, cy } = total
  symbol.setPosition(start)
  if (Math.max(Math.abs(cx), Math.abs(cy)) < SHAKE * kavri.diagramManager.getUserUnitsPerPixel()) return
  if (!projection || isHeldByProjection) {
    symbol.offset(cx, cy)
    return
  }
  const [pin, end] = [projection.getProjectionPinPt(), projection.getProjectionHandlePt()]
  const target = movedBy(pin, cx, cy)
  target.SnapPoint(end)
  symbol.offset(target.x - pin.x, target.y - pin.y)
  projection.setProjectionHandlePt(end)
}

export function getHandleDefs(symbol: Articulating): DragHandleDef[] {
  const { box, projection } = symbol
  const handles = symbol.dataCallout?.getDragHandleDefs() ?? []
  if (symbol.isComponentSelected()) return handles
  const radius = getHandleRadius() * kavri.diagramManager.getUserUnitsPerPixel()
  const isSmall = radius > HANDLE_SHARE * Math.min(box.getWidth(), box.getHeight())
  if (projection) projection.dragHandleDefsAdd(handles)
  else if (!isSmall) for (const part of symbol.content.getLinkedParts()) part.dragHandleDefsAdd(handles)

  const rect = box.getControllingRect()
  const side = rect.Height() > rect.Width() ? symbolAlignInfo.top : symbolAlignInfo.right
  box.rotationHandlePlacement = isUnit(symbol) && handles.length === 1 ? symbolAlignInfo.left : side
  box.dragHandleDefAddRotation(rect, handles)
  return isSmall || !symbol.getShowResizeHandles() ? handles : [...handles, ...getResizeHandleDefs(symbol)]
}

function getResizeHandleDefs(symbol: Articulating): DragHandleDef[] {
  const { box } = symbol
  const type = symbol.getResizeHandleType()
  const handles: DragHandleDef[] = []
  const rect = box.getControllingRect()
  if (type === resizeHandleType.all || type === resizeHandleType.proportional)
    box.dragHandleDefAddCorners(rect, handles)
  if (type === resizeHandleType.all) box.dragHandleDefAddMidLines(rect, handles)
  for (const handle of handles) handle.priority = (handle.priority ?? 0) + RESIZING_PRIORITY
  return handles
}
