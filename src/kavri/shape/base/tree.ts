import { svgAttr } from '../../tenum'
import { Matrix } from '../../utility/Matrix'
import { getTopLevelShape, isLayer } from '../../utility/UtilitySvg'

export const topLevelShape = (element: Element) => getTopLevelShape(element) ?? undefined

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
