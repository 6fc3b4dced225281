import type { DragHandleDef } from '../../shape/DragHandleDef'
import { id } from '../../tenum'
import { getHandleTouchRadius } from '../../utility/Utility'
import { agentOf } from '../agents'
import { DiagramEnabling } from './enabling'
import { thinOut } from './handles'

/** How a definition draws its handle. */
interface Drawable {
  isMatchingHandleShape(handle: SVGElement): boolean
  dragHandleRefresh(handle: SVGElement): void
  dragHandleCreate(): SVGElement | null | undefined
}

type HandleElement = SVGElement & { _kavriHandleDef?: DragHandleDef }

/**
 * The marks around selected shapes, in the diagram's inches, and their drag handles, in device
 * pixels. Shapes draw both; here they are put into their groups and kept up to date.
 */
export abstract class DiagramMarks extends DiagramEnabling {
  /** The flag tells the shapes' marks that a change is still going on. */
  refreshSelectedShapes(isChanging = false): void {
    for (const agent of this.getSelectedAgents()) {
      agent.selectionMarksRefresh(isChanging)
      agent.dragHandlesRefresh()
    }
    this.refreshActionButton()
  }

  shapeSelectionMarksAdd(marks: SVGElement): void {
    this.findById(id.selMarksGroup)?.append(marks)
  }

  shapeSelectionMarksDelete(shape: SVGElement): void {
    if (shape.id) this.selectionMarksDeleteByShapeId(shape.id)
  }

  selectionMarksDeleteByShapeId(shapeId: string): void {
    const marks = Array.from(this.findById(id.selMarksGroup)?.children ?? [])
    for (const mark of marks) if (mark.id.startsWith(shapeId + '-')) mark.remove()
    this.host.actionButton.hide()
    this.refreshActionButton()
  }

  selectionMarksDeleteAll(): void {
    this.findById(id.selMarksGroup)?.replaceChildren()
  }

  private handlesOf(shapeId: string): SVGElement[] {
    const handles = Array.from(this.findById(id.handlesGroup)?.children ?? []) as HandleElement[]
    return handles.filter((handle) => handle._kavriHandleDef?.idShape === shapeId)
  }

  shapeDragHandlesRefresh(shape: SVGElement): void {
    const definitions = agentOf(shape).getDragHandleDefs() as (DragHandleDef & Drawable)[]
    this.discardOverlappingHandles(definitions)
    for (const handle of this.handlesOf(shape.id)) {
      const match = definitions.findIndex((definition) => definition.isMatchingHandleShape(handle))
      if (match < 0) handle.remove()
      else definitions.splice(match, 1)[0].dragHandleRefresh(handle)
    }
    const added = definitions
      .map((definition) => definition.dragHandleCreate())
      .filter((handle) => handle != null)
    this.findById(id.handlesGroup)?.append(...added)
  }

  shapeDragHandlesDelete(shapeId: string): void {
    if (shapeId) for (const handle of this.handlesOf(shapeId)) handle.remove()
  }

  discardOverlappingHandles(definitions: DragHandleDef[]): void {
    const reach = this.getUserUnitsPerPixel() * getHandleTouchRadius() * 2
    definitions.splice(0, definitions.length, ...thinOut(definitions, reach))
  }

  refreshActionButton(): void {
    if (this.idsSelectedShapes.length > 0 && this.host.isReady()) this.host.actionButton.show()
    else this.host.actionButton.hide()
  }
}
