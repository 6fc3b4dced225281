import type { Frame } from './frame'
import type { Picture } from './storedForPrint'

/**
 * The area in which the least is drawn, the first one of equals. It looks at the picture as the eye does: a lone
 * colour shows nothing, a line or an edge does.
 */
export async function findEmptiestArea<Area extends Frame>(
  picture: Picture,
  areas: readonly Area[],
  pixelsPerUnit: number,
): Promise<{ area: Area; isEmpty: boolean }> {
  const image = Object.assign(new Image(), { src: picture.address })
  await image.decode()
  const rated = areas.map((area) => ({
    area,
    contrast: contrastOf(paint(image, picture, area, pixelsPerUnit)),
  }))
  const { area, contrast } = rated.reduce((best, other) => (other.contrast < best.contrast ? other : best))
  return { area, isEmpty: !contrast }
}

function paint(image: HTMLImageElement, whole: Frame, area: Frame, scale: number): ImageData {
  const [width, height] = [area.width, area.height].map((length) => Math.ceil(length * scale))
  const context = new OffscreenCanvas(width, height).getContext('2d', { willReadFrequently: true })!
  context.fillStyle = 'white'
  context.fillRect(0, 0, width, height)
  const [left, top] = [(whole.left - area.left) * scale, (whole.top - area.top) * scale]
  context.drawImage(image, left, top, whole.width * scale, whole.height * scale)
  return context.getImageData(0, 0, width, height)
}

/** How much neighbouring pixels differ; squared, for letters count more than the grain of an aerial view. */
function contrastOf({ data, width }: ImageData): number {
  const row = 4 * width
  return data.reduce((sum, value, i) => {
    const right = (i + 4) % row < 4 ? value : data[i + 4]
    const below = data[i + row] ?? value
    return sum + (value - right) ** 2 + (value - below) ** 2
  }, 0)
}
