/*
 * Lays drop targets over the stripe of a shape so that stripe tools can be dropped on single
 * stretches. _createDropTargets prepares an empty group, and _createStripeTargets then fills it
 * with the stretches that a shape supplies, so they must be called in that order. Each stretch
 * lights up during a drag, and its drop is published as a topic for others to carry out. In
 * rasterizer mode no targets are made.
 */
import { CSS, customColor, kvrAttr, svgAttr, Topic, TransparentColor } from '../../tenum'
import { publish } from '../../topic'
import { dragManager } from '../../ui'
import { ParentChildTarget } from '../../utility/ParentChildTarget'
import { createSvgElement } from '../../utility/UtilitySvg'
import { writeAttributes } from '../elements'
import { kavri } from '../engine'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'

/** A shape with a stripe of its own, which takes the stripe tools of the library. */
export interface WithStripeTargets {
  /** The drag types that each stretch takes. */
  accept: readonly string[]
  /** The stretches of the stripe that take drops by themselves. */
  _createStripeTargetElements(): SVGElement[]
  /** Makes the group of the targets, or empties it. */
  _createDropTargets(): void
  _createStripeTargets(): void
  /** Copies of a shape lose their targets. */
  _deleteDropTargets(node: SVGElement): void
  _removeDropTargetHiglighting(): void
}

/**
 * Limited to direct children, so that groups belonging to shapes nested inside this one are left
 * alone.
 */
const GROUPS = `:scope > .${CSS.stripeDropTargetClass}`

export const _MixinStripeTargets = mixin<WithStripeTargets, _ShapeBase>([], (Base) => {
  abstract class StripeTargets extends Base implements WithStripeTargets {
    accept: readonly string[] = []

    _createStripeTargetElements(): SVGElement[] {
      return []
    }

    private get targets(): SVGElement | null {
      return this.node.querySelector<SVGElement>(GROUPS)
    }

    _createDropTargets() {
      if (kavri.config.rasterizerMode) return
      // An existing group is reused and emptied, so repeated calls do not pile up groups or leave
      // old stretches behind.
      const group = this.targets ?? this.node.appendChild(createSvgElement('g'))
      group.replaceChildren()
      writeAttributes(group, {
        [kvrAttr.serialize]: 'false',
        class: CSS.stripeDropTargetClass,
        [svgAttr.strokeWidth]: 2.5 * Number.parseFloat(this.getEffectiveAttribute(svgAttr.strokeWidth) ?? ''),
        fill: 'none',
      })
    }

    _createStripeTargets() {
      const group = this.targets
      // Without a group from _createDropTargets there is nowhere to put the stretches, and the
      // call does nothing.
      if (kavri.config.rasterizerMode || !group) return
      for (const element of this._createStripeTargetElements()) {
        paint(element, TransparentColor)
        group.append(element)
        this.takeDrops(element)
      }
    }

    /**
     * Searches the node it is given and not this.node, since a copy is a different element from
     * the shape's own.
     */
    _deleteDropTargets(node: SVGElement) {
      for (const group of node.querySelectorAll(GROUPS)) group.remove()
    }

    _removeDropTargetHiglighting() {
      // Without a group there is nothing to repaint, hence the empty list.
      for (const stretch of this.targets?.children ?? []) paint(stretch, TransparentColor)
    }

    private takeDrops(stretch: SVGElement) {
      const target = new ParentChildTarget(stretch, { accept: this.accept })
      target.onDraggingOver = () => {
        // Only a drag that carries a stripe command lights the stretch, but the topic is published
        // for the other accepted types too.
        if (dragManager.dragging?.types.includes('stripeCmd')) this.highlight(stretch, true)
        publish(Topic.activateDragDrop)
      }
      target.onDraggingOut = () => {
        this.highlight(stretch, false)
        publish(Topic.activateReady)
      }
      target.onDrop = (source, nodes, copy) => {
        // The highlight goes before the drop is published, so that subscribers find the stretch in
        // its normal look.
        this.highlight(stretch, false)
        publish(Topic.onDropCommand, source, nodes, copy)
      }
    }
    /** Selection marks would cover the highlight. */
    private highlight(stretch: SVGElement, isOver: boolean) {
      paint(stretch, isOver ? customColor.dropTarget : TransparentColor)
      // The marks come back only if the shape is still selected when the highlight ends; otherwise
      // a shape that was merely dragged over would appear selected.
      if (isOver) this.selectionMarksHide()
      else if (kavri.diagramManager.isShapeSelected(this.getId())) this.selectionMarksRefresh()
    }
  }
  return StripeTargets
})

const paint = (stretch: Element, color: string) => stretch.setAttribute(svgAttr.stroke, color)
