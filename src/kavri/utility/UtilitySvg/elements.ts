import { agentName, id as ids, kvrAttr, kvrMeta, Namespace, role as roles } from '../../tenum'
import { deserializeMetadata } from '../UtilitySerialize'

/** The element types that shapes are made of; metadata, masks and the like have no agent. */
const SHAPE_TYPES = new Set('g path line image circle rect ellipse text tspan defs pattern'.split(' '))

export function isShapeElement(node: Node | null | undefined): node is SVGElement {
  return node instanceof SVGElement && SHAPE_TYPES.has(node.localName)
}

export function createSvgElement<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  role?: string | null,
  agent?: string | null,
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS(Namespace.svg, tag)
  if (role) element.setAttribute(kvrAttr.role, role)
  if (agent) element.setAttribute(kvrAttr.agent, agent)
  return element
}

export function queryFor(id: string | null | undefined, root?: ParentNode | null): SVGElement | null {
  return (id && root?.querySelector<SVGElement>(`#${CSS.escape(id)}`)) || null
}

/** The first direct child with that role. */
export function getComponent(shape: Element, role: string): SVGElement | null {
  for (let child = shape.firstElementChild; child; child = child.nextElementSibling) {
    if (child.getAttribute(kvrAttr.role) === role) return child as SVGElement
  }
  return null
}

/** The children whose attribute has that value. A selector would search all that lies in them, too. */
export function childrenWith(parent: Element, attribute: string, value: string): SVGElement[] {
  const found: SVGElement[] = []
  for (let child = parent.firstElementChild; child; child = child.nextElementSibling) {
    if (child.getAttribute(attribute) === value) found.push(child as SVGElement)
  }
  return found
}

export function getLayerID(name: string): string {
  return ids.layerRoot + name
}

export function getLayerName(id: string): string | undefined {
  return isLayerID(id) ? id.slice(ids.layerRoot.length) : undefined
}

export function getLayer(name: string, root?: ParentNode | null): SVGElement | null {
  return queryFor(getLayerID(name), root)
}

export function isLayerID(id: string): boolean {
  return id.startsWith(ids.layerRoot)
}

export function isLayer(element: Element): boolean {
  return element.localName === 'g' && isLayerID(element.id)
}

/** The shape in a layer that the element belongs to; for a part of a drag handle, the handle's owner. */
export function getTopLevelShape(element: Element): SVGElement | null {
  for (let shape: Element = element; shape.parentElement; shape = shape.parentElement) {
    if (isLayer(shape.parentElement)) return shape as SVGElement
    if (shape.parentElement.id === ids.handlesGroup) {
      const owner = deserializeMetadata(shape)?.[kvrMeta.ownerShapeId]
      return queryFor(String(owner ?? ''), shape.ownerDocument)
    }
  }
  return null
}

/** The same without the owners of handles. */
export function getTopLevelShapeId(element: Element): string | null {
  for (let shape: Element = element; shape.parentElement; shape = shape.parentElement) {
    if (isLayer(shape.parentElement)) return shape.id
  }
  return null
}

/** The first non-empty value on the element or what it stands in, short of the drawing's root. */
export function getEffectiveAttribute(element: Element, name: string): string | null {
  for (let owner: Element | null = element; owner && owner.localName !== 'svg'; owner = owner.parentElement) {
    const value = owner.getAttribute(name)
    if (value) return value
  }
  return null
}

export function diagramHasMap(root: ParentNode): boolean {
  const map = `g[${kvrAttr.agent}="${agentName.mapLayer}"] > g[${kvrAttr.role}="${roles.map}"]`
  return root.querySelector(map) !== null
}
