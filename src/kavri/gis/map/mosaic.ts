import { askWorker } from '../../utility/askWorker'
import { readDataAddress } from '../../utility/dataAddress'

/** Square pictures, each with its place; later ones lie on top. In pixels. */
export interface Mosaic {
  pieces: { picture: ImageBitmap; left: number; top: number }[]
  pieceSize: number
  width: number
  height: number
  type: string
  quality: number
}

/** A worker runs its text: it can use nothing else of this program. */
function paint({ pieces, pieceSize, width, height, type, quality }: Mosaic): Promise<Blob> {
  const canvas = new OffscreenCanvas(width, height)
  const context = canvas.getContext('2d', { willReadFrequently: true })!
  // JPEG knows no transparency, and would show black where there is nothing.
  if (type === 'image/jpeg') {
    context.fillStyle = 'white'
    context.fillRect(0, 0, width, height)
  }
  for (const { picture, left, top } of pieces) {
    context.drawImage(picture, left, top, pieceSize, pieceSize)
    picture.close()
  }
  return canvas.convertToBlob({ type, quality })
}

const SCRIPT = `
  const read = (file) => new FileReaderSync().readAsDataURL(file)
  onmessage = ({ data }) => Promise.resolve(data).then(${paint}).then(read).then(postMessage).catch(reportError)
  postMessage('')`

/**
 * The one picture, as a data address. To pack it takes several frames, so a worker does that, unless the
 * page's policy forbids workers.
 */
export async function packMosaic(mosaic: Mosaic): Promise<string> {
  const pictures = mosaic.pieces.map(({ picture }) => picture)
  const address = URL.createObjectURL(new Blob([SCRIPT], { type: 'text/javascript' }))
  try {
    const packed = await askWorker<string>(() => new Worker(address), mosaic, pictures)
    return packed ?? readDataAddress(await paint(mosaic))
  } finally {
    URL.revokeObjectURL(address)
  }
}
