import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { dragManager } from '../../ui'
import type { GeomPoint } from '../../utility/GeomPoint'
import { ParentChildTarget } from '../../utility/ParentChildTarget'
import { firstIfArrayOrValue } from '../../utility/Utility'
import { kavri } from '../engine'

/** An item of the library while it is dragged over a shape. */
export interface HeldItem {
  type: string
  command: string
  argument: string
  point: GeomPoint
}

export interface DropFeedback {
  /** Shows what a drop would do; true when that takes the place of the dragged picture. */
  show(item: HeldItem): boolean
  hide(): void
}

/** Lets the element take symbols, and the commands of that type. */
export function takeItemDrops(node: SVGElement, commandType: string, feedback: DropFeedback): void {
  if (kavri.config.rasterizerMode) return
  const target = new ParentChildTarget(node, { accept: [commandType, 'symbol'] })
  target.onDraggingOver = () => publish(Topic.activateDragDrop)
  target.onDraggingOut = () => {
    feedback.hide()
    hidePicture(false)
    publish(Topic.activateReady)
  }
  target.onDrop = (source, nodes, copy) => {
    feedback.hide()
    publish(Topic.onDropCommand, source, nodes, copy)
  }
  target.onMouseMove = (event) => {
    const item = heldAt(event)
    if (item?.type === commandType) hidePicture(feedback.show(item))
  }
}

function heldAt({ clientX: x, clientY: y }: PointerEvent): HeldItem | undefined {
  const drag = dragManager.dragging
  const item = drag?.nodes[0] && drag.source.getItem(drag.nodes[0])
  if (!item) return undefined
  const { command, argument } = (item.data ?? {}) as Record<string, string | string[] | undefined>
  return {
    type: item.type[0],
    command: firstIfArrayOrValue(command) ?? '',
    argument: firstIfArrayOrValue(argument) ?? '',
    point: kavri.diagramManager.clientPtToUserPt({ x, y }),
  }
}

function hidePicture(isHidden: boolean): void {
  if (isHidden) dragManager.avatar?.hide()
  else dragManager.avatar?.show()
}
