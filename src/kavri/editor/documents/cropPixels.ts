import { CROPPED_PICTURE } from '../../shape/basic/image/parts'
import { readNumber, writeAttributes } from '../../shape/elements'
import { Namespace } from '../../tenum'
import { parseSvg } from '../../utility/parseSvg'
import { serializeSvg } from '../../utility/UtilitySvg'
import { load } from '../print/picture'

const CROPPED = `url(#${CROPPED_PICTURE}-`

/** The stored drawing for paper: whoever gets the file of a page could dig out what was cropped away. */
export async function cropPixels(text: string): Promise<string> {
  const drawing = text.includes(CROPPED) ? parseSvg(text) : null
  if (!drawing) return text
  await Promise.all(Array.from(drawing.querySelectorAll(`[clip-path^="${CROPPED}"] > svg`), crop))
  return serializeSvg(drawing)
}

async function crop(viewport: Element): Promise<void> {
  const image = viewport.querySelector('image')
  const address = image?.getAttributeNS(Namespace.xlink, 'href') ?? ''
  // A drawing has no pixels.
  if (!image || /^data:image\/svg/i.test(address)) return
  const picture = await load({ address }).catch(() => undefined)
  // Nothing of it is printed.
  if (!picture) return
  const pixels = [picture.naturalWidth, picture.naturalHeight]
  const lengths = ['width', 'height'].map((name) => readNumber(image, name))
  const pixel = Math.min(...lengths.map((length, side) => length / pixels[side]))
  const box = viewport.getAttribute('viewBox')!.split(' ').map(Number)
  const [across, down] = pixels.map((count, side) => {
    // The picture lies in the middle of its element.
    const start = (lengths[side] - count * pixel) / 2
    const first = Math.max(0, Math.floor((box[side] - start) / pixel))
    const end = Math.min(count, Math.ceil((box[side] + box[side + 2] - start) / pixel))
    return { first, count: Math.max(1, end - first), start: start + first * pixel }
  })
  const canvas = Object.assign(document.createElement('canvas'), { width: across.count, height: down.count })
  canvas.getContext('2d')!.drawImage(picture, -across.first, -down.first)
  const type = /^data:image\/jpe?g/i.test(address) ? 'image/jpeg' : 'image/png'
  image.setAttributeNS(Namespace.xlink, 'xlink:href', canvas.toDataURL(type, 1))
  writeAttributes(image, {
    x: across.start,
    y: down.start,
    width: across.count * pixel,
    height: down.count * pixel,
  })
}
