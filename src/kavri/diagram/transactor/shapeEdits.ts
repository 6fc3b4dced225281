import type { _CommandBase } from '../../command/_CommandBase'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { ShapeAgent } from '../../shape/types'
import { Topic, type TransactionKind, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import type { PointLike } from '../../utility/GeomPoint'
import { asDrawingLayer } from '../layers'
import type { Transactor } from '.'

type Commands = _CommandBase[] | null | undefined

/** What paths, streets and structures change in themselves. They answer the commands that they have run. */
interface OwnEdits {
  onProfileSet(profile: string): Commands
  onInnerStripeVisibilityToggle(arg?: unknown): Commands
  onOverpassToggle(arg?: unknown): Commands
  inflate(amount: number): Commands
  deleteSegment(vertex: number): Commands
  mergeSegment(vertex: number): Commands
  splitSegment(segment: number): Commands
  smoothPath(): Commands
  closePath(commands: _CommandBase[]): void
  splitStreet(at: unknown): Commands
  connectWithStreet(other: SVGElement): Commands
  deleteSelectedComponent(commands: _CommandBase[], execute: boolean): void
  onDropCommand(command: string, argument: unknown, point: PointLike): Commands
  onStripePaintPartial(
    stripeKey: unknown,
    stripePart: string,
    pattern: string,
    from: PointLike,
    to: PointLike,
  ): Commands
}

type EditedShape = Omit<ShapeAgent, 'updateText'> &
  Partial<OwnEdits> & { updateText?(text: string, point: PointLike): Commands }

const { shapeChange, streetMod } = TransactionType

/** Lets shapes change themselves, and take what is dropped on them. */
export const shapeEdits = {
  selectedShapeSetProfile(profile: string): void {
    editSelected(this, streetMod, (shape) => (shape.canSetProfile() ? shape.onProfileSet?.(profile) : []))
  },
  selectedStreetInnerStripeVisibilityToggle(arg?: unknown): void {
    editSelected(this, streetMod, (shape) => shape.onInnerStripeVisibilityToggle?.(arg))
  },
  selectedStreetOverpassToggle(arg?: unknown): void {
    editSelected(this, streetMod, (shape) => shape.onOverpassToggle?.(arg))
  },
  selectedStreetsInflate(amount: number): void {
    const streets = kavri.diagramManager.getSelectedShapes()
    this.run(streetMod, () =>
      streets.flatMap((street) => agentOf<EditedShape>(street).inflate?.(amount) ?? []),
    )
  },

  selectedShapeSegmentDelete(vertex: number): void {
    editSelected(this, shapeChange, (shape) => shape.deleteSegment?.(vertex))
  },
  selectedShapeSegmentMerge(vertex: number): void {
    editSelected(this, shapeChange, (shape) => shape.mergeSegment?.(vertex))
  },
  selectedShapeSegmentSplit(segment: number): void {
    editSelected(this, shapeChange, (shape) => shape.splitSegment?.(segment))
  },
  selectedStreetSplit(at: unknown): void {
    editSelected(this, shapeChange, (shape) => shape.splitStreet?.(at))
  },
  selectedShapeSmoothPath(): void {
    editSelected(this, shapeChange, (shape) => shape.smoothPath?.())
  },
  selectedShapeClosePath(): void {
    editSelected(this, shapeChange, (shape) => {
      const commands: _CommandBase[] = []
      shape.closePath?.(commands)
      return commands
    })
  },
  /** Joins two selected streets by a piece between them. */
  selectedStreetsConnect(): void {
    const [first, second, ...others] = kavri.diagramManager.getSelectedShapes()
    if (!second || others.length) return
    editShape(this, TransactionType.shapeAdd, first, (street) => street.connectWithStreet?.(second))
  },
  selectedShapeSelectedComponentDelete(): void {
    const idShape = this.getOnlySelected()?.getId()
    if (!idShape) return
    editSelected(this, shapeChange, (shape) => {
      const commands: _CommandBase[] = []
      shape.deleteSelectedComponent?.(commands, true)
      return commands
    })
    // Selected anew, the shape shows the marks of what is left.
    kavri.diagramManager.shapeUnselectById(idShape)
    kavri.diagramManager.shapeSelectById(idShape)
  },

  onLabelDropOnStreet(street: SVGElement, name: string, point: PointLike): void {
    editShape(this, streetMod, street, (agent) => agent.updateText?.(name, point))
    publish(`${Topic.cmdRoot}executed`)
  },
  onDropCommand(target: SVGElement, command: string, argument: unknown, point: PointLike): void {
    const edit = (shape: EditedShape) => shape.onDropCommand?.(command, argument, point)
    if (editShape(this, streetMod, target, edit)) {
      publish(`${Topic.cmdRoot}executed`)
      return
    }
    const layer = kavri.diagramManager.getActiveLayer()
    if (layer) asDrawingLayer(layer)?.refreshStreetDropTargets()
  },
  /** Paints a stripe, or a part of a street's edge, between the two points. */
  stripePaintPartial(
    street: SVGElement,
    stripeKey: unknown,
    stripePart: string,
    pattern: string,
    from: PointLike,
    to: PointLike,
  ): void {
    editShape(this, streetMod, street, (agent) =>
      agent.onStripePaintPartial?.(stripeKey, stripePart, pattern, from, to),
    )
  },
} satisfies ThisType<Transactor>

function editShape(
  transactor: Transactor,
  type: TransactionKind,
  shape: SVGElement,
  edit: (shape: EditedShape) => Commands,
): boolean {
  return transactor.run(type, () => edit(agentOf(shape)) ?? [])
}

/** Nothing when several shapes are selected. */
function editSelected(
  transactor: Transactor,
  type: TransactionKind,
  edit: (shape: EditedShape) => Commands,
): void {
  const shape = transactor.getOnlySelected()
  if (shape) editShape(transactor, type, shape.node, edit)
}
