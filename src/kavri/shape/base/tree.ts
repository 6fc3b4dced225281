import { svgAttr } from '../../tenum'
import { Matrix } from '../../utility/Matrix'
import { isLayer } from '../../utility/UtilitySvg'

/** From the coordinates of the element to those of its layer; outside one, of the outermost group. */
export function matrixToLayer(element: Element): Matrix {
  const own = Matrix.parse(element.getAttribute(svgAttr.transform))
  const parent = element.parentElement
  const isOutermost = !parent || parent.localName === 'svg' || isLayer(parent)
  return isOutermost ? own : matrixToLayer(parent).multiply(own)
}
