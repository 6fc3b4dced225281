import type { _CommandBase } from '../../command/_CommandBase'
import { kavri } from '../../kavri'
import { agentOf } from '../../shape/agents'
import type { Axial } from '../../shape/basic/axial'
import type { WithSegmentEdits } from '../../shape/mixins/_MixinSegmentEdits'
import { asStreet, asStreetOrTransition } from '../../shape/road/roles'
import type { Street } from '../../shape/road/street'
import { asLabelled, finder } from '../../shape/roles'
import type { ShapeCommand } from '../../shape/types'
import type { StripePart } from '../../streets/records'
import type { StripePattern } from '../../tenum'
import { Topic, type TransactionKind, TransactionType } from '../../tenum'
import { publish } from '../../topic'
import { GeomPoint, type PointLike } from '../../utility/GeomPoint'
import { asDrawingLayer } from '../layers'
import type { Transactor } from '.'

type Commands = ShapeCommand[] | null | undefined

const asProfiled = finder<Pick<Axial | Street, 'onProfileSet'>>('onProfileSet')
const asClosable = finder<Pick<Axial | Street, 'closePath'>>('closePath')
const asSegmented = finder<WithSegmentEdits>('smoothPath')
const asTakingDrops = finder<Pick<Street, 'onDropCommand'>>('onDropCommand')

const { shapeChange, streetMod } = TransactionType

/** Lets shapes change themselves, and take what is dropped on them. */
export const shapeEdits = {
  selectedShapeSetProfile(profile: string): void {
    editSelected(this, streetMod, (shape) =>
      agentOf(shape).canSetProfile() ? asProfiled(shape)?.onProfileSet(profile) : [],
    )
  },
  selectedStreetInnerStripeVisibilityToggle(point?: GeomPoint): void {
    editSelected(this, streetMod, (shape) =>
      asStreetOrTransition(shape)?.onInnerStripeVisibilityToggle(point),
    )
  },
  selectedStreetOverpassToggle(point?: GeomPoint): void {
    editSelected(this, streetMod, (shape) => asStreetOrTransition(shape)?.onOverpassToggle(point))
  },
  selectedStreetsInflate(amount: number): void {
    const streets = kavri.diagramManager.getSelectedShapes()
    this.run(
      streetMod,
      () => streets.flatMap((street) => asStreet(street)?.inflate(amount) ?? []) as _CommandBase[],
    )
  },

  selectedShapeSegmentDelete(vertex: number): void {
    editSelected(this, shapeChange, (shape) => asSegmented(shape)?.deleteSegment(vertex))
  },
  selectedShapeSegmentMerge(vertex: number): void {
    editSelected(this, shapeChange, (shape) => asSegmented(shape)?.mergeSegment(vertex))
  },
  selectedShapeSegmentSplit(segment: number): void {
    editSelected(this, shapeChange, (shape) => asSegmented(shape)?.splitSegment(segment))
  },
  selectedStreetSplit(at: GeomPoint): void {
    editSelected(this, shapeChange, (shape) => asStreet(shape)?.splitStreet(at))
  },
  selectedShapeSmoothPath(): void {
    editSelected(this, shapeChange, (shape) => asSegmented(shape)?.smoothPath())
  },
  selectedShapeClosePath(): void {
    editSelected(this, shapeChange, (shape) => {
      const commands: ShapeCommand[] = []
      asClosable(shape)?.closePath(commands)
      return commands
    })
  },
  /** Joins two selected streets by a piece between them. */
  selectedStreetsConnect(): void {
    const [first, second, ...others] = kavri.diagramManager.getSelectedShapes()
    if (!second || others.length) return
    editShape(this, TransactionType.shapeAdd, first, (street) => asStreet(street)?.connectWithStreet(second))
  },
  selectedShapeSelectedComponentDelete(): void {
    const idShape = this.getOnlySelected()?.getId()
    if (!idShape) return
    editSelected(this, shapeChange, (shape) => {
      const commands: ShapeCommand[] = []
      asStreet(shape)?.deleteSelectedComponent(commands, true)
      return commands
    })
    // Selected anew, the shape shows the marks of what is left.
    kavri.diagramManager.shapeUnselectById(idShape)
    kavri.diagramManager.shapeSelectById(idShape)
  },

  onLabelDropOnStreet(street: SVGElement, name: string, point: PointLike): void {
    editShape(this, streetMod, street, (shape) => asLabelled(shape)?.updateText(name, point))
    publish(`${Topic.cmdRoot}executed`)
  },
  onDropCommand(target: SVGElement, command: string, argument: unknown, { x, y }: PointLike): void {
    const edit = (shape: SVGElement) =>
      asTakingDrops(shape)?.onDropCommand(command, argument, new GeomPoint(x, y))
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
    stripeKey: number,
    stripePart: StripePart,
    pattern: StripePattern,
    from: PointLike,
    to: PointLike,
  ): void {
    editShape(this, streetMod, street, (shape) =>
      asStreetOrTransition(shape)?.onStripePaintPartial(stripeKey, stripePart, pattern, from, to),
    )
  },
} satisfies ThisType<Transactor>

function editShape(
  transactor: Transactor,
  type: TransactionKind,
  shape: SVGElement,
  edit: (shape: SVGElement) => Commands,
): boolean {
  return transactor.run(type, () => (edit(shape) ?? []) as _CommandBase[])
}

/** Nothing when several shapes are selected. */
function editSelected(
  transactor: Transactor,
  type: TransactionKind,
  edit: (shape: SVGElement) => Commands,
): void {
  const shape = transactor.getOnlySelected()
  if (shape) editShape(transactor, type, shape.node, edit)
}
