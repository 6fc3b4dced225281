import { kavri } from '../../kavri'
import { HandleBehavior } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { createSvgElement, getTopLevelShape } from '../../utility/UtilitySvg'
import { DragHandleDef, type DragHandleFields } from '../DragHandleDef'
import type { ActionButtonDefs, ClickTarget } from '../types'
import { Aligning } from './alignment'

/** What shows that the shape is selected: the marks on it and the handles by which it is changed. */
export abstract class Marks extends Aligning {
  _getTopLevelShapeId(): string {
    return getTopLevelShape(this.node)?.id ?? ''
  }
  /** The suffix is what the shape tells its handles apart by. */
  _getHandleId(suffix: string | number): string {
    return `${this._getTopLevelShapeId()}-h${suffix}`
  }

  /** A handle of this shape, or of the one that it is a part of. */
  createHandleDef(suffix: string | number, fields: DragHandleFields): DragHandleDef {
    const ids = { idShape: this._getTopLevelShapeId(), idHandle: this._getHandleId(suffix) }
    return new DragHandleDef({ ...ids, priority: 0, ...fields })
  }

  getSelectionMarksShape(_arg?: unknown): SVGElement | undefined {
    return this.getRectSelectionMarksShape()
  }
  getDragMarksShape(): SVGElement | undefined {
    return undefined
  }
  getRectSelectionMarksShape(): SVGElement | undefined {
    const rect = new GeomRect(this.getUntransformedBoundingBox())
    if (rect.IsRectEmpty()) return undefined
    const marks = createSvgElement('path')
    marks.setAttribute('d', `M${rect.getTransformedVertices(this.getTransformMatrix()).join('L')}Z`)
    return marks
  }
  selectionMarksRefresh(arg?: unknown): void {
    this.showMarks(this.getSelectionMarksShape(arg))
  }
  dragMarksRefresh(): void {
    this.showMarks(this.getDragMarksShape())
  }
  private showMarks(marks: SVGElement | undefined): void {
    this.selectionMarksHide()
    if (!marks) return
    marks.id = `${this._getTopLevelShapeId()}-sel`
    kavri.diagramManager.shapeSelectionMarksAdd(marks)
  }
  selectionMarksHide(): void {
    kavri.diagramManager.shapeSelectionMarksDelete(this.node)
  }

  getDragHandleDefs(): DragHandleDef[] {
    return []
  }
  dragHandlesRefresh(): void {
    const shape = getTopLevelShape(this.node)
    if (shape) kavri.diagramManager.shapeDragHandlesRefresh(shape)
  }
  dragHandlesHide(): void {
    kavri.diagramManager.shapeDragHandlesDelete(this._getTopLevelShapeId())
  }
  /** The invisible outline at the point by which the shape, or its name, is dragged. */
  getLargeHandleAtPoint(pt: GeomPoint): DragHandleDef | undefined {
    const large: (number | undefined)[] = [HandleBehavior.shapeDrag, HandleBehavior.streetName]
    return this.getDragHandleDefs().find(
      (def) => large.includes(def.behavior) && def.largeHandleAlign?.isPointInside(pt),
    )
  }

  getActionButtonDefs(): ActionButtonDefs | undefined {
    return undefined
  }

  getClickTarget(_hitElement: Element, ptUser: GeomPoint): ClickTarget {
    return {
      targetType: 'shape',
      idShape: this.getId(),
      idHandle: null,
      indexHandle: null,
      ptClick: ptUser,
    }
  }
}
