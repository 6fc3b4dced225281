import { kavri } from '../../kavri'
import { format, nls } from '../../nls'
import { readDataAddress } from '../dataAddress'
import { runAside } from './aside'
import { drawAnew } from './drawAnew'
import { type CameraNotes, HEAD_LENGTH, readCameraNotes } from './photograph'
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

/**
 * Reads a picture that the user has chosen: upright, and with no more pixels than the limit allows. A file of
 * 50 MB would keep the window busy for seconds if all of it became a text.
 */
export async function readPictureFile(file: Blob, limit = Number.POSITIVE_INFINITY): Promise<PictureInfo> {
  // Also tells why a file can't be read.
  const head = await readDataAddress(file.slice(0, HEAD_LENGTH))
  if (!file.type.startsWith('image/')) throw new Error(nls.errorMessages.pictureDamaged)
  if (file.type === 'image/tiff') return readTiff(file, limit)
  const address = URL.createObjectURL(file)
  try {
    const { naturalWidth: width, naturalHeight: height } = await decode(address, file.size)
    const isPhotograph = file.type === 'image/jpeg'
    const { isTurned, ...geography }: CameraNotes = isPhotograph ? readCameraNotes(contentOf(head)) : {}
    const size = sizeWithin(width, height, limit)
    const isFine = width * height <= limit && !isTurned
    const picture = isFine ? file : await redraw(file, address, size, isPhotograph)
    return { dataUrl: await readDataAddress(picture), ...size, ...geography }
  } finally {
    URL.revokeObjectURL(address)
  }
}

const contentOf = (dataUrl: string) => dataUrl.slice(dataUrl.indexOf(',') + 1)

async function decode(address: string, length = address.length): Promise<HTMLImageElement> {
  const image = new Image()
  await new Promise((resolve, reject) => {
    Object.assign(image, {
      onload: resolve,
      onerror: () => reject(new Error(nls.errorMessages.pictureDamaged)),
      src: address,
    })
  })
  const { naturalWidth: width, naturalHeight: height } = image
  if (isTooLarge(width, height, length))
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
  const drawn = await redraw(contentOf(dataUrl), dataUrl, size, dataUrl.startsWith('data:image/jpeg'))
  return { ...picture, ...size, dataUrl: await readDataAddress(drawn) }
}

/** @param content the file, or its base64 text */
async function redraw(
  content: string | Blob,
  address: string,
  size: Pick<PictureInfo, 'width' | 'height'>,
  isPhotograph: boolean,
): Promise<Blob> {
  // Other types may be transparent.
  const type = isPhotograph ? 'image/jpeg' : 'image/png'
  const packing = { ...size, type, quality: kavri.config.scaledJPEGImageQuality }
  const drawn = await runAside('resample', content, packing).catch(() => undefined)
  return drawn ?? drawAnew(await decode(address), packing)
}
