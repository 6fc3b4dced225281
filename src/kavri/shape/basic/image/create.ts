import { agentName, Namespace, role } from '../../../tenum'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { writeAttributes } from '../../elements'

/** A picture as the core of a cluster. The reference is its data or its address. */
export function createImage(reference: string, width: number, height: number): SVGElement {
  const cluster = createSvgElement('g', null, agentName.cluster)
  const picture = createSvgElement('g', role.core, agentName.image)
  const image = document.createElementNS(Namespace.svg, 'image')
  image.setAttributeNS(Namespace.xlink, 'xlink:href', reference)
  writeAttributes(image, { width, height })
  picture.append(createPictureFrame(image, width, height))
  cluster.append(picture)
  return cluster
}

/** Shows the picture upright in a diagram whose y axis points up, and cuts it to its view box. */
export function createPictureFrame(image: Element, width: number, height: number): SVGElement {
  const frame = createSvgElement('g')
  frame.setAttribute('transform', 'scale(1, -1) translate(0, 0)')
  const viewport = document.createElementNS(Namespace.svg, 'svg')
  writeAttributes(viewport, { width, height, viewBox: `0 0 ${width} ${height}` })
  viewport.append(image)
  frame.append(viewport)
  return frame
}
