import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import { readDataAddress } from '../dataAddress'
import { runAside } from './aside'
import { drawAnew } from './drawAnew'
import { type CameraNotes, readCameraNotes } from './photograph'
import { isTooLarge, sizeWithin } from './size'
import { readTiff } from './tiff'

/** A picture that is about to be placed; sizes in pixels. */
export interface PictureInfo extends CameraNotes {
  dataUrl: string
  width: number
  height: number
}

/** A new picture takes up to this share of what is visible. */
const VISIBLE_SHARE = 0.8

/**
 * Reads a picture given as a data address; rejects when it can't be shown.
 * @param limit of a TIFF file, the most pixels that are wanted
 */
export async function processImage(dataUrl: string, limit = Number.POSITIVE_INFINITY): Promise<PictureInfo> {
  const [, type, content] = /^data:image\/([^;,]+)[^,]*,(.*)$/s.exec(dataUrl) ?? []
  if (!type) throw new Error(nls.errorMessages.pictureDamaged)
  if (type === 'tiff') return readTiff(content, limit)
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
  const { dataUrl } = picture
  const size = sizeWithin(picture.width, picture.height, limit)
  // Other types may be transparent.
  const type = dataUrl.startsWith('data:image/jpeg') ? 'image/jpeg' : 'image/png'
  const packing = { ...size, type, quality: kavri.config.scaledJPEGImageQuality }
  const content = dataUrl.slice(dataUrl.indexOf(',') + 1)
  const drawn = await runAside('resample', content, packing).catch(() => undefined)
  return {
    ...picture,
    ...size,
    dataUrl: await readDataAddress(drawn ?? (await drawAnew(await decode(dataUrl), packing))),
  }
}
