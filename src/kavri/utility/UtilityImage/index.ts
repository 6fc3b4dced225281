import { kavri } from '../../kavri'
import { type Geography, readCameraPosition } from './geography'
import { checkPictureSize } from './size'
import { readDirectories, readTiff } from './tiff'

/** A picture that is about to be placed; sizes in pixels. */
export interface PictureInfo extends Geography {
  dataUrl: string
  width: number
  height: number
}

/** A new picture takes up to this share of what is visible. */
const VISIBLE_SHARE = 0.8
/** Characters of base64 text in which a JPEG file says where it was taken. */
const HEAD_LENGTH = 4 * 65536

/** Reads a picture given as a data address; rejects when it can't be shown. */
export async function processImage(dataUrl: string): Promise<PictureInfo> {
  const [, type, content] = /^data:image\/([^;,]+)[^,]*,(.*)$/s.exec(dataUrl) ?? []
  if (!type) throw new Error('This is no picture.')
  if (type === 'tiff') return readTiff(toBytes(atob(content)))
  const { naturalWidth: width, naturalHeight: height } = await decode(dataUrl)
  return { dataUrl, width, height, ...(type === 'jpeg' ? await findCameraPosition(content) : {}) }
}

const toBytes = (binary: string): ArrayBuffer => Uint8Array.from(binary, (char) => char.charCodeAt(0)).buffer

/** JPEG files keep a small TIFF file without a picture in one of their first segments. */
async function findCameraPosition(content: string): Promise<Geography> {
  const mark = 'Exif\0\0'
  try {
    const head = atob(content.slice(0, HEAD_LENGTH))
    const at = head.indexOf(mark)
    if (at < 0) return {}
    const [directory] = await readDirectories(toBytes(head.slice(at + mark.length)))
    return readCameraPosition(directory?.gpsiIFD)
  } catch {
    // The picture itself is sound.
    return {}
  }
}

async function decode(dataUrl: string): Promise<HTMLImageElement> {
  const image = new Image()
  await new Promise((resolve, reject) => {
    Object.assign(image, {
      onload: resolve,
      onerror: () => reject(new Error('This is no picture.')),
      src: dataUrl,
    })
  })
  checkPictureSize(image.naturalWidth, image.naturalHeight, dataUrl.length)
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
