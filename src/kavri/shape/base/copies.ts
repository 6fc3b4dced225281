import { NoColor, TransparentColor } from '../../tenum'
import type { AffineMatrix } from '../../utility/Matrix'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { Placement } from './placement'

/** Copies of a shape, and a part of it as a shape of its own. */
export abstract class Copies extends Placement {
  /** Puts the whole placement into one matrix; only shapes that are placed so have it. */
  setTransformMatrix?(matrix: AffineMatrix): void
  /** Makes a bare geometry element the core of a new top-level shape, and returns that. */
  wrap?(): SVGElement | undefined

  /** A deep copy, id included. */
  cloneShape(): SVGElement {
    this.saveMetadata()
    return this.node.cloneNode(true) as SVGElement
  }
  clone(): SVGElement {
    const copy = this.cloneShape()
    copy.removeAttribute('id')
    return copy
  }

  cloneTransformed(matrix: AffineMatrix): SVGElement | undefined {
    const group = createSvgElement('g')
    group.append(this.clone())
    agentOf(group).setTransformMatrix?.(matrix)
    return group
  }

  /** A stand-alone shape made from this part, for taking groups apart; nothing for an invisible path. */
  cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    if (this.node.localName === 'path' && this.isInvisible()) return undefined
    const copy = this.cloneTransformed(matrix)
    if (!copy) return undefined
    const agent = agentOf(copy)
    if (this.node.localName === 'g' && agent.getAgentName()) return copy
    const shape = agent.wrap?.()
    if (shape) this.dress(shape, matrix)
    return shape
  }

  private isInvisible(): boolean {
    return (
      this.getEffectiveAttribute('fill') === NoColor &&
      this.getEffectiveAttribute('stroke') === TransparentColor
    )
  }

  private dress(shape: SVGElement, matrix: AffineMatrix): void {
    this.applyStyleTo(shape)
    const width = this.getEffectiveAttribute('stroke-width')
    if (width && !shape.hasAttribute('stroke-width')) shape.setAttribute('stroke-width', width)
    agentOf(shape).transformStrokeWidth(matrix)
  }
}
