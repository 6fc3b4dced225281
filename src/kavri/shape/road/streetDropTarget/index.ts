/*
 * Takes pointer input and library drops on behalf of the streets of one surface type. Dragging
 * over its cover shows highlights, dropping publishes a command, and a click is passed on to the
 * street or corner it belongs to. Which street is meant is decided afresh for each point from the
 * street shapes in the same layer, by one ordering that highlights, drops and clicks share. The
 * cover holds copies of the surface's fills, so it has to follow the surface whenever the streets
 * change.
 */
import {
  agentName,
  kvrAttr,
  kvrMeta,
  role,
  type SurfaceType,
  shapeOrder,
  streetShapeOrderOffset,
  surfaceType,
  Topic,
} from '../../../tenum'
import { publish } from '../../../topic'
import { dragManager } from '../../../ui'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { ParentChildTarget } from '../../../utility/ParentChildTarget'
import { firstIfArrayOrValue } from '../../../utility/Utility'
import { childrenWith, createSvgElement } from '../../../utility/UtilitySvg'
import { agentOf, registerShape } from '../../agents'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { playing } from '../../roles'
import { _ShapeBase } from '../../ShapeBase'
import type { ClickTarget } from '../../types'
import { asStreetOrTransition } from '../roles'
import { copyOfFill, streetFillsOf } from './create'
import { dropHighlights, type HighlightedStreet } from './highlights'

/**
 * Types of library items taken on each surface. The items added for pavement concern dividers,
 * shoulders and stripes, of which unpaved roads draw nothing but the borders.
 */
const ANYWHERE = ['symbol', 'labelstreet', 'deleteRegionCmd', 'streetCmd']
const PAVED = [...ANYWHERE, 'dividerCmd', 'addShouldersCmd', 'addShoulderCmd', 'stripeCmd']

/** What a dragged item of the library does to a street. */
interface DroppedCommand {
  command?: string | string[]
  argument?: string | string[]
}

/**
 * Lies unseen over the streets of one surface type and takes pointer input and drops for them. It follows
 * whenever the streets are joined, and is never stored.
 */
export class StreetDropTarget extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1

  override initComplete(): boolean {
    const cover = this.getComponent(role.dropTarget)
    // Drop handling is set up when there is a cover and the drawing isn't being rasterized.
    if (cover && !kavri.config.rasterizerMode) this.takeDrops(cover)
    return true
  }
  private takeDrops(cover: SVGElement): void {
    const accept = this.getSurfaceType() === surfaceType.paved ? PAVED : ANYWHERE
    const target = new ParentChildTarget(cover, { accept })
    target.onDraggingOver = () => publish(Topic.activateDragDrop)
    target.onDraggingOut = () => {
      this.discardHighlights()
      publish(Topic.activateReady)
    }
    target.onDrop = (source, nodes, copy) => {
      // The highlights go first, so they are no longer among the shapes when the command changes
      // the drawing.
      this.discardHighlights()
      publish(Topic.onDropCommand, source, nodes, copy)
    }
    // The event gives window coordinates, while streets are tested in those of the drawing.
    target.onMouseMove = ({ clientX, clientY }) =>
      this.highlight(kavri.diagramManager.clientPtToUserPt({ x: clientX, y: clientY }))
  }

  /** Shows what dropping the dragged item at the point would change. */
  private highlight(point: GeomPoint): void {
    // Clearing comes before the early returns, so a move to a point that takes nothing leaves no
    // stale marks, and there is at most one group.
    this.discardHighlights()
    const drag = dragManager.dragging
    // Without a drag, or with an item the source doesn't know, the type stays undefined and
    // nothing is shown.
    const item = drag?.nodes[0] && drag.source.getItem(drag.nodes[0])
    const type = item?.type[0]
    if (!type) return
    const { command, argument } = (item.data ?? {}) as DroppedCommand
    const shown = dropHighlights({
      type,
      command: firstIfArrayOrValue(command) ?? '',
      argument: firstIfArrayOrValue(argument) ?? '',
      point,
      streets: this.getStreetAgentsAtPoint(point),
    })
    if (!shown.length) return
    const group = createSvgElement('g', role.streetHighlights)
    group.append(...shown)
    // Placed before the cover, the marks lie beneath it, and the cover goes on receiving the
    // pointer. Without a cover they are appended.
    this.node.insertBefore(group, this.getComponent(role.dropTarget) ?? null)
  }
  private discardHighlights(): void {
    // Does nothing when no highlights are shown, so it can be called at any time.
    this.getComponent(role.streetHighlights)?.remove()
  }

  /** Follows streets that have changed; false when some have come or gone. */
  follow(surface: SVGElement): boolean {
    const fills = streetFillsOf(surface)
    // Copied into an array because the children are a live collection, which changes as copies are
    // replaced below.
    const copies = [...(this.getComponent(role.dropTarget)?.children ?? [])]
    // Copies are paired with fills by position, which works only while their counts agree. On
    // false, nothing has been touched.
    if (fills.length !== copies.length) return false
    this.discardHighlights()
    // A copy equal to its fill stays in place; the others are made anew. Marks may be out of date
    // after such a change, so they are dropped beforehand.
    for (const [i, fill] of fills.entries())
      if (!fill.isEqualNode(copies[i])) copies[i].replaceWith(copyOfFill(fill))
    return true
  }

  getSurfaceType(): SurfaceType {
    // Without a stored type the surface counts as paved.
    return this.getMetadata<SurfaceType>(kvrMeta.surfaceType) || surfaceType.paved
  }
  override getOrderGroup(): number {
    // A surface type without an order of its own is placed like paved streets; the offset then
    // sets the target apart from them.
    const streets = shapeOrder.street[this.getSurfaceType()] ?? shapeOrder.street.paved
    return streets + streetShapeOrderOffset.dropTarget
  }
  _getStripeHitTestProximity(): number {
    // Reaches beyond the edge of a street by twice the width at which stripes are selected, so a
    // near miss still counts.
    return 2 * kavri.diagramManager.getStripeSelectionWidth()
  }

  private getStreets(): HighlightedStreet[] {
    const layer = this.node.parentElement
    // Looks among the siblings in the target's own layer, streets before transitions. Outside a
    // layer there are none.
    const shapes = [agentName.street, agentName.streetTransition].flatMap((name) =>
      layer ? childrenWith(layer, kvrAttr.agent, name) : [],
    )
    return playing(asStreetOrTransition, shapes).filter(
      (street) => street.getSurfaceType() === this.getSurfaceType(),
    )
  }
  /** Those that hold the point, then those that are only near it; of both the selected ones first. */
  private getStreetAgentsAtPoint(point: GeomPoint): HighlightedStreet[] {
    const reach = this._getStripeHitTestProximity()
    // The reach lets streets in that are merely near; they are moved to the end in the last step.
    const found = this.getStreets().filter((street) => street.isPointInShape(point, reach))
    // The shapes were gathered by kind, so this restores document order, which is also the order
    // of painting.
    found.sort((a, b) => (a.node.compareDocumentPosition(b.node) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1))
    const isSelected = ({ node }: HighlightedStreet) => kavri.diagramManager.isShapeSelected(node.id)
    // Selected streets come topmost first, the others in document order. With A, B, C and D in the
    // document and B and D selected, this gives D, B, A, C.
    const inOrder = [...found.filter(isSelected).reverse(), ...found.filter((street) => !isSelected(street))]
    const holds = (street: HighlightedStreet) => street.isPointInShape(point)
    // Filtering keeps the order within both groups. If the point lies in A and B alone, D, B, A, C
    // becomes B, A, D, C: holding the point outweighs being selected.
    return [...inOrder.filter(holds), ...inOrder.filter((street) => !holds(street))]
  }
  /** Streets and transitions, selected ones first. */
  getStreetsAtPoint(point: GeomPoint): SVGElement[] {
    return this.getStreetAgentsAtPoint(point).map(({ node }) => node)
  }
  getFirstStreetAtPoint(point: GeomPoint): SVGElement | undefined {
    // Undefined when no street is within reach.
    return this.getStreetsAtPoint(point)[0]
  }
  /** The street that takes the command at the point. */
  getDropTarget(command: string, argument: string, point: GeomPoint): SVGElement | undefined {
    // Goes on past streets that refuse the command, so the result need not be the first street at
    // the point.
    return this.getStreetAgentsAtPoint(point).find((street) => street.isDropTarget(command, argument, point))
      ?.node
  }

  /** Beside all streets, what the fill under the pointer belongs to. */
  override getClickTarget(hitElement: Element | null, ptClick: GeomPoint): ClickTarget {
    // Streets at the point win over the element that was hit. The fill's owner is asked when there
    // is no street within reach, and without an owner the id is null.
    const shape = this.getFirstStreetAtPoint(ptClick) ?? this.findOwner(hitElement)
    return {
      targetType: 'shape',
      idShape: shape?.id ?? null,
      idHandle: null,
      indexHandle: null,
      ptClick,
    }
  }
  private findOwner(fill: Element | null): SVGElement | undefined {
    // The copied fill still has the link id of its original; a missing or unreadable one becomes
    // 0.
    const key = Number(fill?.getAttribute(kvrAttr.linkId)) || 0
    const layer = this.node.parentElement
    const corners = layer ? childrenWith(layer, kvrAttr.agent, agentName.curbReturn) : []
    const corner = corners.find((one) => agentOf(one).getMetadata(kvrMeta.key) === key)
    // Corners are tried before streets, and a key of 0 is not looked up among the streets.
    return corner ?? (key ? this.getStreets().find((street) => street.getKey() === key)?.node : undefined)
  }
  /** For a click beside all streets. */
  override _getTopLevelShapeId(): string {
    // Any street of this surface will do here, so the first is taken; with none left the id is
    // empty.
    return this.getStreets()[0]?.node.id ?? ''
  }

  override isSelectable(): boolean {
    // The target stands in for streets, and a click selects what getClickTarget finds instead.
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
}

// Runs when the module is loaded, which ties the agent name on the created element to this class.
registerShape(agentName.streetDropTarget, StreetDropTarget)
