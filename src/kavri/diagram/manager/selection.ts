import type { DrawEvent } from '../../shape/types'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { GeomRect } from '../../utility/GeomRect'
import { agentOf, type ShapeAgent, shapesIn } from '../agents'
import { DiagramMarks } from './marks'

/** Answers the agent of a selected shape, or nothing once the shape is gone. */
export type ShapeGetter = () => ShapeAgent | undefined

/**
 * Which shapes are selected: ids in document order. Several selected shapes all lie in the active
 * layer; a single one may lie in any layer.
 */
export abstract class DiagramSelection extends DiagramMarks {
  areShapesSelected(): boolean {
    return this.idsSelectedShapes.length > 0
  }

  isShapeSelected(shapeId: string): boolean {
    return this.idsSelectedShapes.includes(shapeId)
  }

  shapeSelectById(shapeId: string): void {
    const shape = this.findById(shapeId)
    if (!shape || this.isShapeSelected(shapeId)) return
    for (const agent of this.getSelectedAgents()) agent.notifyMultiSelect()
    this.svgShapeSelectNoRefresh(shape)
    this.refreshSelectedShapes()
    this.publishSelectionChanged()
  }

  shapeSelectByIdNoRefresh(shapeId: string): void {
    const shape = this.findById(shapeId)
    if (shape) this.svgShapeSelectNoRefresh(shape)
  }

  svgShapeSelectNoRefresh(shape: SVGElement | null): void {
    if (!shape?.id || this.isShapeSelected(shape.id) || !agentOf(shape).isSelectable()) return
    this.idsSelectedShapes = this.areShapesSelected() ? this.selectionWith(shape.id) : [shape.id]
    if (this.isShapeSelected(shape.id)) agentOf(shape).notifySelected()
  }

  private selectionWith(shapeId: string): string[] {
    const layer = this.getActiveLayer()
    const wanted = new Set([...this.idsSelectedShapes, shapeId])
    return layer ? shapesIn(layer).flatMap((shape) => (wanted.has(shape.id) ? shape.id : [])) : []
  }

  /** Selects just these, as far as they can be selected together. Nobody is told yet. */
  shapesSelect(shapeIds: readonly string[]): void {
    const selectable = shapeIds.filter((shapeId) => {
      const shape = this.findById(shapeId)
      return shape && agentOf(shape).isSelectable()
    })
    const before = new Map(this.getSelectedAgents().map((agent) => [agent.getId(), agent]))
    this.idsSelectedShapes = selectable
    if (selectable.length > 1) this.idsSelectedShapes = this.selectionWith(selectable[0])
    for (const [shapeId, agent] of before) if (!this.isShapeSelected(shapeId)) hideSelection(agent)
    for (const agent of this.getSelectedAgents()) if (!before.has(agent.getId())) agent.notifySelected()
  }

  shapesSelectAll(): void {
    this.shapeSelectAllInRect(this.rCanvasLimits)
  }

  /** Selects what lies wholly inside the rectangle. */
  shapeSelectAllInRect(rect: GeomRect): void {
    this.shapesUnselectAll()
    const layer = this.getActiveLayer()
    const inside = (layer ? shapesIn(layer) : []).filter((shape) => {
      const agent = agentOf(shape)
      const box = shape.id && agent.isSelectable() && agent.getBoundingBox()
      return box && !box.IsRectEmpty() && rect.IsRectInside(box)
    })
    this.idsSelectedShapes = inside.map((shape) => shape.id)
    for (const shape of inside) agentOf(shape).notifySelected()
    this.refreshSelectedShapes()
    this.publishSelectionChanged()
  }

  shapeUnselectById(shapeId: string): void {
    const shape = this.findById(shapeId)
    if (!shape || !this.isShapeSelected(shapeId)) return
    this.idsSelectedShapes = this.idsSelectedShapes.filter((selected) => selected !== shapeId)
    hideSelection(agentOf(shape))
    this.publishSelectionChanged()
  }

  shapesUnselectAll(): void {
    if (!this.areShapesSelected()) return
    for (const agent of this.getSelectedAgents()) hideSelection(agent)
    this.idsSelectedShapes = []
    this.selectionMarksDeleteAll()
    this.dragHandlesDeleteAll()
    this.refreshActionButton()
    this.publishSelectionChanged()
  }

  shapesUnselectOthers(shapeId: string): void {
    for (const selected of this.idsSelectedShapes) {
      if (selected !== shapeId) this.shapeUnselectById(selected)
    }
  }

  /** Keeps the selection in document order after the shape has moved in its layer. */
  postArrangeReselectSvgShape(shape: SVGElement): void {
    if (!this.isShapeSelected(shape.id)) return
    const others = this.idsSelectedShapes.filter((selected) => selected !== shape.id)
    let above = shape.nextElementSibling
    while (above && !others.includes(above.id)) above = above.nextElementSibling
    this.idsSelectedShapes = others.toSpliced(above ? others.indexOf(above.id) : others.length, 0, shape.id)
  }

  getSelectedShapesBbox(): GeomRect {
    return this.getShapesBBox(this.getSelectedShapes())
  }

  getShapesBBox(shapes: readonly SVGElement[]): GeomRect {
    const boxes = shapes.flatMap((shape) => agentOf(shape).getBoundingBox() ?? [])
    const all = boxes[0]?.clone() ?? new GeomRect()
    for (const box of boxes) all.IncludeRect(box)
    return all
  }

  forceSelectionChange(): void {
    this.refreshSelectedShapes()
    this.publishSelectionChanged()
  }

  publishSelectionChanged(): void {
    const getters = this.idsSelectedShapes.map(
      (shapeId): ShapeGetter =>
        () => {
          const shape = this.findById(shapeId)
          return shape ? agentOf(shape) : undefined
        },
    )
    publish(Topic.selectionChanged, getters)
    this.enableShapeActions()
  }

  shapeNotifyMouseUp(event: Partial<DrawEvent>, shapeId: string): void {
    this.notifyPointer(shapeId, (agent) => agent.notifyMouseUp(event as DrawEvent))
  }

  shapeNotifyMouseDblClick(event: Partial<DrawEvent>, shapeId: string): void {
    this.notifyPointer(shapeId, (agent) => agent.notifyMouseDblClick(event as DrawEvent))
  }

  /** A shape that takes the click itself, as for one of its parts, stays selected alone. */
  private notifyPointer(shapeId: string, notify: (agent: ShapeAgent) => unknown): void {
    const shape = this.findById(shapeId)
    if (!shape || !this.isShapeSelected(shapeId) || !notify(agentOf(shape))) return
    if (this.idsSelectedShapes.length > 1) this.shapesUnselectOthers(shapeId)
    this.refreshSelectedShapes()
    publish(Topic.diagramUpdated)
  }
}

function hideSelection(agent: ShapeAgent): void {
  agent.notifyUnselected()
  agent.selectionMarksHide()
  agent.dragHandlesHide()
}
