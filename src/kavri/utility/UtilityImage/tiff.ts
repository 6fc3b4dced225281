import { inflateSync } from 'fflate'
import type * as Utif from 'utif2'
import { type Geography, readGroundPicture, type Tags } from './geography'
import { checkPictureSize } from './size'

type Directory = Utif.IFD & { gpsiIFD?: Tags }

/** The decoder takes what it unpacks with from the page when it is loaded. */
async function loadDecoder(): Promise<typeof Utif> {
  const scope = globalThis as { pako?: object }
  const { pako } = scope
  scope.pako = { inflateRaw: inflateSync }
  try {
    return await import('utif2')
  } finally {
    if (pako) scope.pako = pako
    else delete scope.pako
  }
}

/** The pages of a TIFF file, by their tags. */
export async function readDirectories(bytes: ArrayBuffer): Promise<Directory[]> {
  const { decode } = await loadDecoder()
  const read = decode as (bytes: ArrayBuffer, options: object) => Utif.IFD[]
  // Notes of the camera's maker are often damaged.
  return read(bytes, { parseMN: false }) as Directory[]
}

const sideOf = (tag: unknown) => Number(Array.isArray(tag) ? tag[0] : tag)

type ConvertedPicture = Geography & { dataUrl: string; width: number; height: number }

/** Browsers don't show TIFF files: the first page becomes a PNG file. */
export async function readTiff(bytes: ArrayBuffer): Promise<ConvertedPicture> {
  const { decodeImage, toRGBA8 } = await loadDecoder()
  const [page] = await readDirectories(bytes)
  checkPictureSize(sideOf(page.t256), sideOf(page.t257), bytes.byteLength)
  decodeImage(bytes, page)
  const { width, height } = page
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pixels = new ImageData(new Uint8ClampedArray(toRGBA8(page)), width, height)
  canvas.getContext('2d')!.putImageData(pixels, 0, 0)
  return { dataUrl: canvas.toDataURL(), width, height, ...readGroundPicture(page, width, height) }
}
