import { decode, decodeImage, type IFD, toRGBA8 } from 'utif2'
import { type Geography, readGroundPicture, type Tags } from './geography'

type Directory = IFD & { gpsiIFD?: Tags }

/** The pages of a TIFF file, by their tags. */
export function readDirectories(bytes: ArrayBuffer): Directory[] {
  const read = decode as (bytes: ArrayBuffer, options: object) => IFD[]
  // Notes of the camera's maker are often damaged.
  return read(bytes, { parseMN: false }) as Directory[]
}

/** Browsers don't show TIFF files: the first page becomes a PNG file. */
export function readTiff(bytes: ArrayBuffer): Geography & { dataUrl: string; width: number; height: number } {
  const [page] = readDirectories(bytes)
  decodeImage(bytes, page)
  const { width, height } = page
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const pixels = new ImageData(new Uint8ClampedArray(toRGBA8(page)), width, height)
  canvas.getContext('2d')!.putImageData(pixels, 0, 0)
  return { dataUrl: canvas.toDataURL(), width, height, ...readGroundPicture(page, width, height) }
}
