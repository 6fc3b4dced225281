import { svgAttr } from '../../../tenum'
import { readNumber } from '../../elements'
import { createPictureFrame } from './create'

/** The first pictures held their image directly, without a frame to crop it. */
export function upgradePicture(picture: SVGElement): void {
  const image = picture.querySelector('image')
  if (!image) return
  const x = takeLength(image, svgAttr.x)
  const y = takeLength(image, svgAttr.y, -1)
  image.removeAttribute(svgAttr.transform)
  picture.append(
    createPictureFrame(image, readNumber(image, svgAttr.width), readNumber(image, svgAttr.height)),
  )
  if (x !== undefined && y !== undefined) picture.setAttribute(svgAttr.transform, `matrix(1,0,0,1,${x},${y})`)
}

/** Those with a unit were written by a page whose y axis pointed down. */
function takeLength(image: Element, name: string, signWithUnit = 1): number | undefined {
  const text = image.getAttribute(name)
  image.removeAttribute(name)
  if (text === null) return undefined
  return Number.parseFloat(text) * (/px/i.test(text) ? signWithUnit : 1)
}
