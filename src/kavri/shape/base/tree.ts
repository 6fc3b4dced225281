import { kvrMeta, svgAttr } from '../../tenum'
import { Matrix } from '../../utility/Matrix'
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

/** From the coordinates of the element to those of its layer; outside one, of the outermost group. */
export function matrixToLayer(element: Element): Matrix {
  let matrix = Matrix.identity
  for (
    let at: Element | null = element;
    at && at.localName !== 'svg' && !isLayer(at);
    at = at.parentElement
  ) {
    matrix = Matrix.parse(at.getAttribute(svgAttr.transform)).multiply(matrix)
  }
  return matrix
}
