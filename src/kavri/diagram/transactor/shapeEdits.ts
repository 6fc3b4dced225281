import type { _CommandBase } from '../../command/_CommandBase'
import { kavri } from '../../kavri'
import { Topic, type TransactionKind, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import type { PointLike } from '../../utility/GeomPoint'
import { agentOf, layerAgentOf, type ShapeAgent } from '../agents'
import { TransactorConverting } from './converting'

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
export abstract class TransactorShapeEdits extends TransactorConverting {
  private editShape(
    type: TransactionKind,
    shape: SVGElement,
    edit: (shape: EditedShape) => Commands,
  ): boolean {
    return this.run(type, () => edit(agentOf(shape)) ?? [])
  }
  /** Nothing when several shapes are selected. */
  private editSelected(type: TransactionKind, edit: (shape: EditedShape) => Commands): void {
    const shape = this.getOnlySelected()
    if (shape) this.editShape(type, shape.node, edit)
  }

  selectedShapeSetProfile(profile: string): void {
    this.editSelected(streetMod, (shape) => (shape.canSetProfile() ? shape.onProfileSet?.(profile) : []))
  }
  selectedStreetInnerStripeVisibilityToggle(arg?: unknown): void {
    this.editSelected(streetMod, (shape) => shape.onInnerStripeVisibilityToggle?.(arg))
  }
  selectedStreetOverpassToggle(arg?: unknown): void {
    this.editSelected(streetMod, (shape) => shape.onOverpassToggle?.(arg))
  }
  selectedStreetsInflate(amount: number): void {
    const streets = kavri.diagramManager.getSelectedShapes()
    this.run(streetMod, () =>
      streets.flatMap((street) => agentOf<EditedShape>(street).inflate?.(amount) ?? []),
    )
  }

  selectedShapeSegmentDelete(vertex: number): void {
    this.editSelected(shapeChange, (shape) => shape.deleteSegment?.(vertex))
  }
  selectedShapeSegmentMerge(vertex: number): void {
    this.editSelected(shapeChange, (shape) => shape.mergeSegment?.(vertex))
  }
  selectedShapeSegmentSplit(segment: number): void {
    this.editSelected(shapeChange, (shape) => shape.splitSegment?.(segment))
  }
  selectedStreetSplit(at: unknown): void {
    this.editSelected(shapeChange, (shape) => shape.splitStreet?.(at))
  }
  selectedShapeSmoothPath(): void {
    this.editSelected(shapeChange, (shape) => shape.smoothPath?.())
  }
  selectedShapeClosePath(): void {
    this.editSelected(shapeChange, (shape) => {
      const commands: _CommandBase[] = []
      shape.closePath?.(commands)
      return commands
    })
  }
  /** Joins two selected streets by a piece between them. */
  selectedStreetsConnect(): void {
    const [first, second, ...others] = kavri.diagramManager.getSelectedShapes()
    if (!second || others.length) return
    this.editShape(TransactionType.shapeAdd, first, (street) => street.connectWithStreet?.(second))
  }
  selectedShapeSelectedComponentDelete(): void {
    const idShape = this.getOnlySelected()?.getId()
    if (!idShape) return
    this.editSelected(shapeChange, (shape) => {
      const commands: _CommandBase[] = []
      shape.deleteSelectedComponent?.(commands, true)
      return commands
    })
    // Selected anew, the shape shows the marks of what is left.
    kavri.diagramManager.shapeUnselectById(idShape)
    kavri.diagramManager.shapeSelectById(idShape)
  }

  onLabelDropOnStreet(street: SVGElement, name: string, point: PointLike): void {
    this.editShape(streetMod, street, (agent) => agent.updateText?.(name, point))
    publish(`${Topic.cmdRoot}executed`)
  }
  onDropCommand(target: SVGElement, command: string, argument: unknown, point: PointLike): void {
    const edit = (shape: EditedShape) => shape.onDropCommand?.(command, argument, point)
    if (this.editShape(streetMod, target, edit)) {
      publish(`${Topic.cmdRoot}executed`)
      return
    }
    const layer = kavri.diagramManager.getActiveLayer()
    if (layer) layerAgentOf(layer).refreshStreetDropTargets?.()
  }
  /** Paints a stripe, or a part of a street's edge, between the two points. */
  stripePaintPartial(
    street: SVGElement,
    stripeKey: unknown,
    stripePart: string,
    pattern: string,
    from: PointLike,
    to: PointLike,
  ): void {
    this.editShape(streetMod, street, (agent) =>
      agent.onStripePaintPartial?.(stripeKey, stripePart, pattern, from, to),
    )
  }
}
