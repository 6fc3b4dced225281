import { kavri } from '../kavri'
import { agentOf } from '../shape/agents'
import type { ClickTarget } from '../shape/types'
import { Topic } from '../tenum'
import { publish } from '../topic'
import { ctrlKeyOnly, type ModifierKeys, noModifierKey } from '../utility/UtilityKeys'
import type { ModeSwitcher } from './ModeSwitcher'

/** The pointer has moved away from what was pressed in the ready mode: another mode takes over. */
export function startDrag(switcher: ModeSwitcher, target: ClickTarget, keys: ModifierKeys): void {
  const { targetType, idShape } = target
  if (targetType === 'shape' && idShape && kavri.diagramManager.isShapeSelected(idShape)) {
    if (ctrlKeyOnly(keys)) dragCopies(switcher, target)
    else if (noModifierKey(keys)) dragShape(switcher, target, idShape)
    // The press has selected it, and no drag will show that.
    else kavri.diagramManager.refreshSelectedShapes()
  } else if (targetType === 'handle') {
    if (noModifierKey(keys) || ctrlKeyOnly(keys)) dragHandle(switcher, target)
  } else if (noModifierKey(keys)) {
    switcher.activate('pan')
    switcher.modes.pan.startPan(target.ptClick)
  }
}

function dragCopies(switcher: ModeSwitcher, target: ClickTarget): void {
  switcher.activate('dragClone')
  switcher.modes.dragClone.startCloneDragAllSelected(target)
}

/** Where the shape has a large handle, that is dragged instead. */
function dragShape(switcher: ModeSwitcher, target: ClickTarget, idShape: string): void {
  const shape = kavri.diagramManager.findById(idShape)
  const large = shape && agentOf(shape).getLargeHandleAtPoint(target.ptClick)
  if (!large) {
    switcher.activate('dragExisting')
    switcher.modes.dragExisting.startDragAllSelected(target)
    return
  }
  publish(Topic.selectedShapesChanging)
  const { idHandle = null, index: indexHandle = null } = large
  dragHandle(switcher, { ...target, targetType: 'handle', idHandle, indexHandle })
}

function dragHandle(switcher: ModeSwitcher, target: ClickTarget): void {
  switcher.activate('dragShapeHandle')
  switcher.modes.dragShapeHandle.startHandleDrag(target)
}
