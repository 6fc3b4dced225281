import { readContent } from './tags'

/** What a picture becomes; type and quality as canvases take them. */
export interface Packing {
  width: number
  height: number
  type?: string
  quality?: number
}

const UPRIGHT: readonly number[] = [1, 0, 0, 1]

/** @param turn where columns and rows of the source lead on the picture */
export function drawAnew(source: CanvasImageSource, packing: Packing, turn = UPRIGHT): Promise<Blob> {
  const { width, height } = packing
  const [a, b, c, d] = turn
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.setTransform(a, b, c, d, a + c < 0 ? width : 0, b + d < 0 ? height : 0)
  context.drawImage(source, 0, 0, a ? width : height, a ? height : width)
  return canvas.convertToBlob(packing)
}

/** @param content the file, or its base64 text */
export async function resample(content: string | Blob, packing: Packing): Promise<Blob> {
  return drawAnew(await createImageBitmap(new Blob([await readContent(content)])), packing)
}
