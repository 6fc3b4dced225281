import type { OutputArea, ParsedOutputOptions } from '../../diagram/outputOptions'
import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { ComputeService } from '../../service/ComputeService'
import { load, toAddresses } from '../print/picture'
import { layOutPicture, type PictureLayout } from './pictureLayout'
import { withDensity } from './pixelDensity'

/** A data address, or its Base64 text alone when the options ask for no prefix. */
export interface Picture {
  image: string
  /** Unknown when the service made the picture. */
  actualImageSize?: { width: number; height: number }
}

const TIME_OUT_MS = 5000

/** Turns the text of a stored diagram into a picture. */
export function rasterize(text: string, area: OutputArea, options: ParsedOutputOptions): Promise<Picture> {
  return kavri.config.localRasterizerEnabled
    ? rasterizeInPage(text, area, options)
    : rasterizeByService(text, options)
}

function rasterizeByService(text: string, options: ParsedOutputOptions): Promise<Picture> {
  const { resolution: _resolution, pxPerPt: _pxPerPt, ...sent } = { ...options, encoding: 'base64' }
  return new Promise((resolve, reject) => {
    ComputeService.rasterizeDiagram(text, sent, (image) => resolve({ image }), reject)
  })
}

async function rasterizeInPage(
  text: string,
  area: OutputArea,
  options: ParsedOutputOptions,
): Promise<Picture> {
  const { width = 0, height = 0, format, imageQuality, resolution, captureDelay = 0 } = options
  const layout = layOutPicture({ ...options, width, height }, area)
  const canvas = draw(await loadDrawing(text, layout), layout)
  const address = withDensity(canvas.toDataURL(format, imageQuality), resolution)
  if (captureDelay > 0) await new Promise((resolve) => setTimeout(resolve, captureDelay))
  const image = options.includePrefix ? address : address.slice(address.indexOf(',') + 1)
  return { image, actualImageSize: { width: layout.width, height: layout.height } }
}

function draw(drawing: HTMLImageElement, { width, height, content }: PictureLayout): HTMLCanvasElement {
  const canvas = Object.assign(document.createElement('canvas'), { width, height })
  const context = canvas.getContext('2d')!
  context.fillStyle = '#FFFFFF'
  context.fillRect(0, 0, width, height)
  context.drawImage(drawing, content.x, content.y, content.width, content.height)
  return canvas
}

async function loadDrawing(text: string, { content }: PictureLayout): Promise<HTMLImageElement> {
  // Some browsers draw nothing when the drawing has no size of its own.
  const sized = text
    .replace('width="100%"', `width="${content.width}"`)
    .replace('height="100%"', `height="${content.height}"`)
  const addresses = toAddresses(sized)
  let timer: ReturnType<typeof setTimeout> | undefined
  const failure = new Error(nls.errorMessages.diagramExportFailed)
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(failure), TIME_OUT_MS)
  })
  try {
    return await Promise.race([load(addresses), tooLate])
  } catch {
    throw failure
  } finally {
    clearTimeout(timer)
    URL.revokeObjectURL(addresses.address)
  }
}
