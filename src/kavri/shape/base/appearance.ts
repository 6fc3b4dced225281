import { kvrAttr, svgStyleAttr } from '../../tenum'
import type { AffineMatrix } from '../../utility/Matrix'
import { agentOf } from '../agents'
import type { ShapeAgent } from '../types'
import { Abilities } from './abilities'

/** Who the shape is, and its colours and lines. */
export abstract class Appearance extends Abilities {
  /** Name of the property pages that edit shapes of this class. */
  declare propertyUI?: string

  getPropertyUI(): string | undefined {
    return this.propertyUI
  }
  getId(): string {
    return this.node.id
  }
  getAgentName(): string | null {
    return this.node.getAttribute(kvrAttr.agent)
  }
  getRole(): string | null {
    return this.node.getAttribute(kvrAttr.role)
  }

  /** The child element of that role. */
  getComponent<Type extends SVGElement = SVGElement>(role: string): Type | undefined {
    for (let child = this.node.firstElementChild; child; child = child.nextElementSibling) {
      if (child.getAttribute(kvrAttr.role) === role) return child as Type
    }
    return undefined
  }
  getComponentAgent<Agent extends object = ShapeAgent>(role: string): Agent | undefined {
    const component = this.getComponent(role)
    return component && agentOf<Agent>(component)
  }

  /** Keeps the element out of stored, exported and printed diagrams. */
  excludeFromSerialization(): void {
    this.node.setAttribute(kvrAttr.serialize, 'false')
  }

  getPrimaryColor(): string | undefined {
    return this.getFillColor()
  }
  setPrimaryColor(color: string | undefined): void {
    this.setFillColor(color)
  }
  getFillColor(): string | undefined {
    return this.getEffectiveAttribute('fill')
  }
  setFillColor(color: string | undefined): void {
    this.setShapeAttr('fill', color)
  }
  getStrokeColor(): string | undefined {
    return this.getEffectiveAttribute('stroke')
  }
  setStrokeColor(color: string | undefined): void {
    this.setShapeAttr('stroke', color)
  }

  /** Without a value, removes the attribute. */
  setShapeAttr(name: string, value: string | number | null | undefined): void {
    if (value === undefined || value === null) this.node.removeAttribute(name)
    else this.node.setAttribute(name, String(value))
  }

  /** The attribute of the element or, when it has none, of the nearest element around it. */
  getEffectiveAttribute(name: string): string | undefined {
    for (let at: Element | null = this.node; at && at.localName !== 'svg'; at = at.parentElement) {
      const value = at.getAttribute(name)
      if (value) return value
    }
    return undefined
  }

  copyAttributeTo(target: SVGElement, name: string): boolean {
    const value = this.node.getAttribute(name)
    if (value) target.setAttribute(name, value)
    return !!value
  }
  copyStyleTo(target: SVGElement): void {
    for (const name of svgStyleAttr) this.copyAttributeTo(target, name)
  }
  /** Gives the target what it doesn't have yet. */
  applyStyleTo(target: SVGElement): void {
    for (const name of missingStyle(target)) this.copyAttributeTo(target, name)
  }
  moveStyleTo(target: SVGElement): void {
    for (const name of missingStyle(target)) {
      if (this.copyAttributeTo(target, name)) this.node.removeAttribute(name)
    }
  }

  removeStrokeAttributes(): void {
    for (const name of ['stroke', 'stroke-width', 'stroke-opacity', 'stroke-dasharray']) {
      this.node.removeAttribute(name)
    }
  }

  /** Keeps the line as thick as it looks under the transform. */
  transformStrokeWidth({ a, b, c, d }: AffineMatrix): void {
    const width = Number.parseFloat(this.node.getAttribute('stroke-width') ?? '')
    const scaled = width * Math.sqrt(Math.hypot(a, b) * Math.hypot(c, d))
    if (scaled > 0) this.node.setAttribute('stroke-width', String(scaled))
  }
}

function missingStyle(target: SVGElement): string[] {
  return svgStyleAttr.filter((name) => !target.hasAttribute(name))
}
