import { kvrAttr, svgAttr } from '../../../tenum'
import { Matrix } from '../../../utility/Matrix'
import { isLayer } from '../../../utility/UtilitySvg'

/** How the groups and other shapes around the element place it; nothing when they leave it where it is. */
export function findPlacement(element: Element): Matrix | undefined {
  let matrix = Matrix.identity
  let placement = matrix
  for (let around = element.parentElement; around && !isLayer(around); around = around.parentElement) {
    matrix = Matrix.parse(around.getAttribute(svgAttr.transform)).multiply(matrix)
    // What lies around the outermost shape is the page.
    if (around.hasAttribute(kvrAttr.agent)) placement = matrix
  }
  return placement.isEqual(Matrix.identity) ? undefined : placement
}
