import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import { type CameraNotes, readCameraNotes } from './photograph'
import { isTooLarge } from './size'
import { readTiff } from './tiff'

/** A picture that is about to be placed; sizes in pixels. */
export interface PictureInfo extends CameraNotes {
  dataUrl: string
  width: number
  height: number
}

/** A new picture takes up to this share of what is visible. */
const VISIBLE_SHARE = 0.8

/** Reads a picture given as a data address; rejects when it can't be shown. */
export async function processImage(dataUrl: string): Promise<PictureInfo> {
  const [, type, content] = /^data:image\/([^;,]+)[^,]*,(.*)$/s.exec(dataUrl) ?? []
  if (!type) throw new Error(nls.errorMessages.pictureDamaged)
  if (type === 'tiff') return readTiff(content)
  const { naturalWidth: width, naturalHeight: height } = await decode(dataUrl)
  return { dataUrl, width, height, ...(type === 'jpeg' ? readCameraNotes(content) : {}) }
}

async function decode(dataUrl: string): Promise<HTMLImageElement> {
  const image = new Image()
  await new Promise((resolve, reject) => {
    Object.assign(image, {
      onload: resolve,
      onerror: () => reject(new Error(nls.errorMessages.pictureDamaged)),
      src: dataUrl,
    })
  })
  const { naturalWidth: width, naturalHeight: height } = image
  if (isTooLarge(width, height, dataUrl.length))
    throw new Error(format(nls.errorMessages.pictureTooLarge, { width, height }))
  await image.decode()
  return image
}

/** So that a pixel of the picture is one of the screen, or less when it wouldn't fit. */
export function calculateInitialScaleFactor(width: number, height: number): number {
  const { diagramManager } = kavri
  const visible = diagramManager.getVisibleCanvasRect()
  const fitting = VISIBLE_SHARE * Math.min(visible.Width() / width, visible.Height() / height)
  return Math.min(diagramManager.getUserUnitsPerPixel(), fitting)
}

/** Draws the picture anew: upright, and with no more pixels than the limit allows. */
export async function createResampledImage(
  picture: PictureInfo,
  limit = Number.POSITIVE_INFINITY,
): Promise<PictureInfo> {
  const factor = Math.min(1, Math.sqrt(limit / (picture.width * picture.height)))
  const canvas = document.createElement('canvas')
  canvas.width = Math.max(1, Math.floor(picture.width * factor))
  canvas.height = Math.max(1, Math.floor(picture.height * factor))
  const context = canvas.getContext('2d')!
  context.imageSmoothingQuality = 'high'
  context.drawImage(await decode(picture.dataUrl), 0, 0, canvas.width, canvas.height)
  // Other types may be transparent.
  const type = picture.dataUrl.startsWith('data:image/jpeg') ? 'image/jpeg' : 'image/png'
  return {
    ...picture,
    dataUrl: canvas.toDataURL(type, kavri.config.scaledJPEGImageQuality),
    width: canvas.width,
    height: canvas.height,
  }
}
