import type { PartTurn } from '../../../symbols/aspects'
import { findRoots } from '../../../symbols/joints'
import { agentName, kvrMeta } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { GeomRect } from '../../../utility/GeomRect'
import { Matrix } from '../../../utility/Matrix'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { childAgents, registerShape } from '../../agents'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../../ShapeBase'
import type { ShapeAgent } from '../../types'
import { Cluster } from '../cluster'
import { Group } from '../group'
import { JointedPart } from './part'

/** Holds the parts of a multi-part symbol side by side, the lowest first, and knows which hangs from which. */
export class PartsContainer extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1
  selectedComponentKey: number | undefined
  private roots: JointedPart[] = []

  getParts(): JointedPart[] {
    return childAgents(this.node).filter((part) => part instanceof JointedPart)
  }
  getPart(key: number | undefined): JointedPart | undefined {
    return key ? this.getParts().find((part) => part.getKey() === key) : undefined
  }
  /** The shapes that the user has grouped. */
  getMembers(): ShapeAgent[] {
    const groups = this.getParts().flatMap(({ coreAgent: cluster }) =>
      cluster instanceof Cluster && cluster.coreAgent instanceof Group ? cluster.coreAgent : [],
    )
    return groups.flatMap(({ node }) => childAgents(node)).filter(({ node }) => node.localName === 'g')
  }
  getSelectedPart(): JointedPart | undefined {
    return this.getPart(this.selectedComponentKey)
  }

  /** A part whose parent is missing stays out of the tree: it only moves with the symbol. */
  registerLogicalChildren(): void {
    const keyed = new Map<number, JointedPart>()
    for (const part of this.getParts()) {
      part.logicalParent = undefined
      part.logicalChildren = []
      if (part.getKey() && !keyed.has(part.getKey())) keyed.set(part.getKey(), part)
    }
    const rootKeys = findRoots(new Map(Array.from(keyed, ([key, part]) => [key, part.getParentKey()])))
    this.roots = rootKeys.map((key) => keyed.get(key)!)
    for (const part of keyed.values()) {
      if (this.roots.includes(part)) continue
      part.logicalParent = keyed.get(part.getParentKey()!)
      part.logicalParent?.logicalChildren.push(part)
    }
  }
  isRoot(part: JointedPart): boolean {
    return this.roots.includes(part)
  }
  /** Each is followed by those that hang from it. */
  getLinkedParts(): JointedPart[] {
    return this.roots.flatMap((root) => root.withDescendants())
  }
  /** `box` is the transform of the controlling box. */
  refreshPlacement(box: Matrix): void {
    for (const part of this.getLinkedParts()) part.refreshPlacement(box)
  }

  /** Of the parts that aren't as they were drawn. */
  getTurns(): PartTurn[] {
    const hinged = this.getLinkedParts().filter((part) => part.logicalParent)
    return hinged.map((part) => part.getTurn()).filter(({ rotation, scale }) => rotation !== 0 || scale !== 1)
  }
  isBent(): boolean {
    return this.getTurns().some(({ rotation }) => rotation !== 0)
  }
  isStretched(): boolean {
    return this.getTurns().some(({ scale }) => scale !== 1)
  }

  /** Where a point of the straight symbol is, now that the part under or next to it may have been turned. */
  followParts(point: GeomPoint, box: Matrix): GeomPoint {
    if (!box.determinant || !this.isBent()) return point
    const straight = box.inverse().apply(point)
    const places = this.getLinkedParts().map((part) => {
      const drawn = part.computeStraightMatrix().inverse().apply(straight)
      const nearest = drawn.clone()
      part.getDrawnRect().constrainPtToRect(nearest)
      return { part, drawn, distance: drawn.distance(nearest) }
    })
    const closest = Math.min(...places.map(({ distance }) => distance))
    const near = places.filter(({ distance }) => distance === closest)
    const found = near.find(({ part }) => part.logicalParent) ?? near[0]
    return found ? found.part.computeTransformMatrix(box).apply(found.drawn) : point
  }
  /** The corners of each part where it lies. */
  getOutlines(box: Matrix): GeomPoint[][] {
    return this.getParts().map((part) =>
      part.getDrawnRect().getTransformedVertices(part.computeTransformMatrix(box)),
    )
  }

  /** Around the parts as they were drawn, without those that may reach out of the box. */
  getBoundingRect(): GeomRect {
    return this.getRectAround((part) => part.getDrawnRect())
  }
  /** The same with the parts as long as they are now, laid straight. */
  getStraightRect(): GeomRect {
    return this.getRectAround((part) =>
      part.getDrawnRect().getTransformedBoundingBox(part.computeStraightMatrix()),
    )
  }
  private getRectAround(find: (part: JointedPart) => GeomRect): GeomRect {
    return this.getParts()
      .filter((part) => !part.getMetadata(kvrMeta.excludeFromControlRect))
      .reduce((all, part) => all.AccumRect(find(part)), new GeomRect())
  }

  /** What is marked and arranged with the part, in drawing order: a root goes alone. */
  private getBranch(part: JointedPart | undefined): JointedPart[] {
    if (!part) return []
    const branch = this.isRoot(part) ? [part] : part.withDescendants()
    return this.getParts().filter((one) => branch.includes(one))
  }
  override getSelectionMarksShape(): SVGElement {
    const marks = createSvgElement('g')
    marks.append(
      ...this.getBranch(this.getSelectedPart()).flatMap((part) => part.getSelectionMarksShape() ?? []),
    )
    return marks
  }
  componentBringToFront(key: number | undefined): void {
    this.node.append(...this.getBranch(this.getPart(key)).map(({ node }) => node))
  }
  componentSendToBack(key: number | undefined): void {
    this.getParts()[0]?.node.before(...this.getBranch(this.getPart(key)).map(({ node }) => node))
  }
  /** With all that hangs from it. */
  deleteComponent(key: number): void {
    for (const part of this.getPart(key)?.withDescendants() ?? []) part.node.remove()
    if (!this.getSelectedPart()) this.selectedComponentKey = undefined
    this.registerLogicalChildren()
  }

  /** The parts as shapes of their own; an only part is taken apart itself. */
  unGroup(box: Matrix): SVGElement[] {
    const parts = this.getParts()
    const cluster = parts.length === 1 ? parts[0].coreAgent : undefined
    if (cluster instanceof Cluster && cluster.coreAgent instanceof Group) {
      return cluster.clonePieces(parts[0].computeTransformMatrix(box))
    }
    return parts.flatMap((part) => part.cloneAsTopLevelShape(Matrix.identity) ?? [])
  }
}

registerShape(agentName.articulatingContent, PartsContainer)
