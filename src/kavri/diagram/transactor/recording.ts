import type { _CommandBase } from '../../command/_CommandBase'
import { ShapeAdd } from '../../command/ShapeAdd'
import { ShapeChange, type ShapeChangeOptions } from '../../command/ShapeChange'
import { ShapeTransform } from '../../command/ShapeTransform'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import { shapeOrder, type TransactionKind, TransactionType } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import { asDrawingLayer } from '../layers'
import type { Transactor } from '.'
import { uncover } from './arrange'

/** Records what shapes, panes and interaction modes have done. */
export const recording = {
  /** Adds the shape in stacking order, moved by (x, y) inches. */
  shapeAddOrdered(shape: SVGElement, x?: number, y?: number): void {
    this.run(TransactionType.shapeAdd, () => {
      shape.id = kavri.diagramManager.getNextShapeId()
      kavri.diagramManager.shapeAddOrdered(shape, x, y)
      return additionOf(shape)
    })
  },

  /** As long as it is drawn, no photo hides it. */
  shapeDrawStart(shape: SVGElement): void {
    this.run(TransactionType.shapeDrawStart, () => {
      shape.id = kavri.diagramManager.getNextShapeId()
      kavri.diagramManager.shapeAddOrdered(shape)
      if (liesBelowPhotos(shape)) shape.parentElement?.append(shape)
      return additionOf(shape)
    })
  },

  /** One undo step together with the start of the drawing, which was at the point. */
  shapeDrawComplete(shape: SVGElement, ...start: readonly GeomPoint[]): void {
    this.run(TransactionType.shapeDrawComplete, () => {
      const layer = asDrawingLayer(shape.parentElement)
      if (!layer || !liesBelowPhotos(shape)) return additionOf(shape)
      shape.remove()
      layer.shapeAddOrdered(shape)
      const corners = agentOf(shape).getBoundingBox()?.getVertices() ?? []
      return [...additionOf(shape), ...uncover(shape, ...corners, ...start)]
    })
  },

  shapeDrawResumeComplete(commands: readonly _CommandBase[]): void {
    this.run(TransactionType.shapeDrawResume, () => commands)
  },

  /** Records changes of geometry from copies of the elements and agent states from before them. */
  shapesTransform(
    copies: ReadonlyMap<string, SVGElement>,
    states: ReadonlyMap<string, unknown>,
    type: TransactionKind,
  ): void {
    this.run(type, () =>
      Array.from(
        copies,
        ([idShape, preTransformShape]) =>
          new ShapeTransform({ idShape, preTransformShape, preTransformState: states.get(idShape) }),
      ),
    )
  },

  _changeShape(type: TransactionKind, change: ShapeChangeOptions): void {
    this.run(type, () => {
      const command = new ShapeChange(change)
      command.execute()
      return [command]
    })
  },
} satisfies ThisType<Transactor>

/** Streets and buildings do. */
const liesBelowPhotos = (shape: SVGElement) => agentOf(shape).getOrderGroup() < shapeOrder.defaultOrder

/** Records a shape that has been added; nothing when there was no layer for it. */
export function additionOf(shape: SVGElement): ShapeAdd[] {
  if (!shape.parentNode) return []
  return [new ShapeAdd({ idShape: shape.id, layerName: agentOf(shape).getParentLayerName() })]
}
