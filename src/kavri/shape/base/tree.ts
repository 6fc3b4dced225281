import { kvrMeta } from '../../tenum'
import { deserializeMetadata } from '../../utility/UtilitySerialize'

export function isLayer(element: Element | null): boolean {
  return !!element?.id.startsWith('kvr-layer-')
}

/** The shape, directly in a layer, that the element is part of; a handle belongs to the shape that shows it. */
export function topLevelShape(element: Element): SVGElement | undefined {
  for (let at: Element | null = element; at; at = at.parentElement) {
    if (isLayer(at.parentElement)) return at as SVGElement
    if (at.parentElement?.id === 'kvr-handles') {
      const owner = deserializeMetadata(at)?.[kvrMeta.ownerShapeId]
      return (at.ownerDocument.getElementById(String(owner)) as SVGElement | null) ?? undefined
    }
  }
  return undefined
}
