import { kavri } from '../kavri'
import { Topic } from '../tenum'
import { publish, subscribe } from '../topic'
import { type DragSource, type DragState, DropTarget, dragManager, type Widget } from '../ui'
import { getTopLevelShapeId } from '../utility/UtilitySvg'
import type { ModeSwitcher } from './ModeSwitcher'

/** Lets items of the symbol library be dropped on the drawing. */
export function takeLibraryDrops(editor: Widget, switcher: ModeSwitcher): void {
  const { dragDrop } = switcher.modes
  const drop = switcher.guard((source: DragSource, nodes: readonly Element[]) => {
    editor.domNode.focus({ preventScroll: true })
    dragDrop.onDrop(source, nodes)
  })
  const target = new DropTarget(editor.domNode, ['symbol'])
  target.onDraggingOver = () => switcher.activate('dragDrop')
  target.onDraggingOut = () => switcher.activate('ready')
  target.onDrop = drop
  subscribe(Topic.activateDragDrop, () => switcher.activate('dragDrop'))
  subscribe(Topic.onDropCommand, (source, nodes) => drop(source, nodes))

  const onStart = () => {
    publish(Topic.closePropertyUI)
    publish(Topic.terminateDraw)
  }
  editor.own(dragManager.started.add(onStart))
  editor.own(dragManager.cancelled.add(() => switcher.activate('ready')))
  editor.own(dragManager.dropping.add(tellDropPoint))
  editor.own({ remove: () => target.destroy() })

  /** A symbol comes to where it is shown beside the finger; a label goes to what is marked under it. */
  function tellDropPoint(event: PointerEvent, { types }: DragState): void {
    const isLabel = types[0]?.startsWith('label')
    const { x, y } = (!isLabel && dragManager.dropPointAdjustment) || { x: 0, y: 0 }
    const point = { x: event.clientX + x, y: event.clientY + y }
    const element = x || y ? document.elementFromPoint(point.x, point.y) : (event.target as Element | null)
    dragDrop.setDropTarget(
      element && getTopLevelShapeId(element),
      kavri.diagramManager.clientPtToUserPt(point),
    )
  }
}
