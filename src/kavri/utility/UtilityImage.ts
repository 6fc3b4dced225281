import { kavri } from '../kavri'
import './config'

/** A picture that is about to be placed; sizes in pixels. */
export interface PictureInfo {
  dataUrl: string
  width: number
  height: number
  /** What the file says of the real size and of the place on earth. */
  scaleInfo?: object
  locationInfo?: object
}

/** A new picture takes up to this share of what is visible. */
const VISIBLE_SHARE = 0.8

/** Reads a picture given as a data address; rejects when it can't be shown. */
export async function processImage(dataUrl: string): Promise<PictureInfo> {
  const { naturalWidth: width, naturalHeight: height } = await decode(dataUrl)
  return { dataUrl, width, height }
}

async function decode(dataUrl: string): Promise<HTMLImageElement> {
  if (!dataUrl.startsWith('data:image/')) throw new Error('This is no picture.')
  const image = new Image()
  image.src = dataUrl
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

/** Makes the picture small enough for the configured limit. */
export async function createResampledImage(picture: PictureInfo): Promise<PictureInfo> {
  const { maxImportedImageSize: limit = Number.POSITIVE_INFINITY, scaledJPEGImageQuality } = kavri.config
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
    dataUrl: canvas.toDataURL(type, scaledJPEGImageQuality),
    width: canvas.width,
    height: canvas.height,
  }
}
