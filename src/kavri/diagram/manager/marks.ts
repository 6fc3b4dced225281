import { agentOf } from '../../shape/agents'
import type { DragHandleDef } from '../../shape/DragHandleDef'
import { writeAttributes } from '../../shape/elements'
import { id } from '../../tenum'
import { getHandleTouchRadius } from '../../utility/Utility'
import { createSvgElement } from '../../utility/UtilitySvg'
import type { DiagramManager } from '.'
import { findMiddle, MIDDLE, type Middle, thinOut } from './handles'

/** With more shapes selected, their handles would only slow the page down: nobody could tell them apart. */
const MAX_WITH_HANDLES = 50

/**
 * The marks around selected shapes, in the diagram's inches, and their drag handles, in device
 * pixels. Shapes draw both; here they are put into their groups and kept up to date.
 */
export const marks = {
  /** The flag tells the shapes' marks that a change is still going on. */
  refreshSelectedShapes(isChanging = false): void {
    const agents = this.getSelectedAgents()
    for (const agent of agents) agent.selectionMarksRefresh(isChanging)
    if (agents.length > MAX_WITH_HANDLES) this.dragHandlesDeleteAll()
    else for (const agent of agents) agent.dragHandlesRefresh()
    this.refreshActionButton()
  },

  /** Their id is that of the shape and a suffix: "kvr-s-12-sel". */
  shapeSelectionMarksAdd(marks: SVGElement): void {
    const shapeId = marks.id.slice(0, marks.id.lastIndexOf('-'))
    this.marks.set(shapeId, [...(this.marks.get(shapeId) ?? []), marks])
    this.findById(id.selMarksGroup)?.append(marks)
  },

  shapeSelectionMarksDelete(shape: SVGElement): void {
    this.selectionMarksDeleteByShapeId(shape.id)
  },

  selectionMarksDeleteByShapeId(shapeId: string): void {
    for (const marks of this.marks.get(shapeId) ?? []) marks.remove()
    this.marks.delete(shapeId)
    this.host.actionButton.hide()
    this.refreshActionButton()
  },

  selectionMarksDeleteAll(): void {
    this.marks.clear()
    this.findById(id.selMarksGroup)?.replaceChildren()
  },

  shapeDragHandlesRefresh(shape: SVGElement): void {
    const agent = agentOf(shape)
    const definitions = agent.getDragHandleDefs()
    this.discardOverlappingHandles(definitions)
    const middle = agent.supportsFullShapeEditorOps() && findMiddle(definitions)
    const handles = (this.handles.get(shape.id) ?? []).filter((handle) => {
      const match = definitions.findIndex((definition) => definition.isMatchingHandleShape(handle))
      if (match < 0) handle.remove()
      else definitions.splice(match, 1)[0].dragHandleRefresh(handle)
      return match >= 0
    })
    const added = definitions.flatMap((definition) => definition.dragHandleCreate() ?? [])
    this.findById(id.handlesGroup)?.append(...added)
    const shown = [...handles, ...added]
    this.handles.set(shape.id, shown)
    for (const handle of shown) handle.querySelector(`.${MIDDLE}`)?.remove()
    if (middle) shown.at(-1)?.append(...this.createMiddle(middle))
  },

  /** Handles cover a small shape, such as a cone in a street: above them, its middle stays free to move it. */
  createMiddle({ point, distance }: Middle): SVGElement[] {
    const [pixels, reach] = [distance * this.getPixelsPerUserUnit(), getHandleTouchRadius()]
    if (pixels >= 2 * reach) return []
    const { x, y } = this.userPtToDevicePt(point)
    const circle = createSvgElement('circle')
    const look = { class: MIDDLE, fill: 'transparent', stroke: 'none', cursor: 'move' }
    writeAttributes(circle, { ...look, cx: x, cy: y, r: Math.max(pixels / 2, 0.75 * reach) })
    return [circle]
  },

  shapeDragHandlesDelete(shapeId: string): void {
    for (const handle of this.handles.get(shapeId) ?? []) handle.remove()
    this.handles.delete(shapeId)
  },

  dragHandlesDeleteAll(): void {
    this.handles.clear()
    this.findById(id.handlesGroup)?.replaceChildren()
  },

  discardOverlappingHandles(definitions: DragHandleDef[]): void {
    const reach = this.getUserUnitsPerPixel() * getHandleTouchRadius() * 2
    definitions.splice(0, definitions.length, ...thinOut(definitions, reach))
  },

  refreshActionButton(): void {
    if (this.idsSelectedShapes.length > 0 && this.host.isReady()) this.host.actionButton.show()
    else this.host.actionButton.hide()
  },
} satisfies ThisType<DiagramManager>
