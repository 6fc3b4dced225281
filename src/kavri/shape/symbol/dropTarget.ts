import { agentName, Color, CSS, customColor, kvrAttr, role, Topic } from '../../tenum'
import { publish } from '../../topic'
import { dragManager } from '../../ui'
import { Matrix } from '../../utility/Matrix'
import { ParentChildTarget } from '../../utility/ParentChildTarget'
import { createSvgElement, getComponent } from '../../utility/UtilitySvg'
import { agentOf, registerShape } from '../agents'
import { writeAttributes } from '../elements'
import { kavri } from '../engine'
import { compose } from '../mixin'
import { _MixinLifeCycle } from '../mixins/_MixinLifeCycle'
import { reconcileParts } from '../parts'
import { _ShapeBase } from '../ShapeBase'
import type { ShapeAgent } from '../types'

const ACCEPTED = ['symbol', 'labelunit']
const HIGHLIGHT_PIXELS = 5
const TARGET = 'targetRect'

/** For each kind of target, the role of the outline that its symbol shows, and the items that bring it up. */
const KINDS = {
  [agentName.articulatingDropTarget]: { highlights: role.articulatingHighlights, shownFor: ['labelunit'] },
  [agentName.clusterDropTarget]: { highlights: role.clusterHighlights, shownFor: ACCEPTED },
}
type Kind = keyof typeof KINDS

/** Lies unseen over the body of a symbol and takes what is dragged there from the library. Never stored. */
export class SymbolDropTarget extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1

  override initComplete(): boolean {
    const target = new ParentChildTarget(this.node, { accept: ACCEPTED })
    target.onDraggingOver = () => {
      publish(Topic.activateDragDrop)
      if (this.kind.shownFor.includes(dragManager.dragging?.types[0] ?? '')) this.showHighlights()
    }
    target.onDraggingOut = () => {
      this.discardHighlights()
      publish(Topic.activateReady)
    }
    target.onDrop = (source, nodes, copy) => {
      this.discardHighlights()
      publish(Topic.onDropCommand, source, nodes, copy)
    }
    return true
  }

  private get kind() {
    return KINDS[this.getAgentName() as Kind]
  }

  private showHighlights(): void {
    this.discardHighlights()
    const target = this.getComponent(TARGET)
    const outline =
      target?.localName === 'path' ? (target.cloneNode() as SVGElement) : this.getRectSelectionMarksShape()
    if (!outline) return
    const highlights = createSvgElement('g', this.kind.highlights)
    writeAttributes(highlights, {
      [kvrAttr.serialize]: 'false',
      fill: 'none',
      stroke: customColor.dropTarget,
      'stroke-width': HIGHLIGHT_PIXELS * kavri.diagramManager.getUserUnitsPerPixel(),
      'stroke-opacity': 1,
      'stroke-dasharray': 'none',
      // Under the pointer it would count as having left the target.
      'pointer-events': 'none',
    })
    highlights.append(outline)
    this.node.after(highlights)
  }
  private discardHighlights(): void {
    const symbol = this.node.parentElement
    if (symbol) getComponent(symbol, this.kind.highlights)?.remove()
  }
}

/**
 * Lays the symbol's drop target over its body; without a body, takes it away. A body that lies in several
 * places comes with the path around them, in the coordinates of the symbol.
 */
export function refreshDropTarget(
  symbol: ShapeAgent,
  agent: Kind,
  body: ShapeAgent | undefined,
  outline?: string,
): void {
  const box = !kavri.config.rasterizerMode && body?.getUntransformedBoundingBox()
  if (!body || !box) {
    getComponent(symbol.node, role.dropTarget)?.remove()
    return
  }
  const attributes = {
    class: CSS.dropTargetClass,
    transform: outline ? String(Matrix.identity) : body.node.getAttribute('transform') || null,
    fill: Color.white,
    'fill-opacity': 0,
    'stroke-opacity': 0,
    'stroke-width': 0,
    [kvrAttr.serialize]: 'false',
  }
  const { dropTarget } = reconcileParts(symbol.node, {
    [role.dropTarget]: { tag: 'g', agent, attributes },
  })
  if (!dropTarget) return
  const { x, y, width, height } = box
  reconcileParts(dropTarget, {
    [TARGET]: outline
      ? { tag: 'path', attributes: { d: outline, 'fill-rule': 'nonzero' } }
      : { tag: 'rect', attributes: { x, y, width, height } },
  })
  agentOf(dropTarget)
}

for (const name of Object.keys(KINDS)) registerShape(name, SymbolDropTarget)
