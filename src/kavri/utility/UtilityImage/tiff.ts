import { format, nls } from '../../nls'
import { readDataAddress } from '../dataAddress'
import { type Geography, readGroundPicture } from './geography'
import TiffWorker from './tiffWorker?worker&inline'
import { type Refusal, type UnpackedTiff, unpackTiff } from './unpackTiff'

type ConvertedPicture = Geography & { dataUrl: string; width: number; height: number }

/** Milliseconds. A picture that takes longer is damaged. */
const PATIENCE = 60_000

/**
 * Browsers don't show TIFF files: the first page becomes a PNG file.
 * @param content the file in base64
 */
export async function readTiff(content: string): Promise<ConvertedPicture> {
  const damaged: Refusal = { refusal: 'pictureDamaged' }
  const answer = await unpackAside(content).catch(() => damaged)
  if ('refusal' in answer) throw new Error(format(nls.errorMessages[answer.refusal], { ...answer }))
  const { picture, width, height, ground } = answer
  return {
    dataUrl: await readDataAddress(picture),
    width,
    height,
    ...readGroundPicture(ground, width, height),
  }
}

/** In a worker, unless the page's policy forbids workers. */
async function unpackAside(content: string): Promise<UnpackedTiff | Refusal> {
  const worker = new TiffWorker()
  try {
    const isAllowed = await answerOf(worker).catch(() => false)
    if (!isAllowed) return await unpackTiff(content)
    worker.postMessage(content)
    return (await answerOf(worker)) as UnpackedTiff | Refusal
  } finally {
    worker.terminate()
  }
}

function answerOf(worker: Worker): Promise<unknown> {
  return new Promise((resolve, reject) => {
    setTimeout(reject, PATIENCE)
    worker.onmessage = ({ data }) => resolve(data)
    worker.onerror = (event) => {
      event.preventDefault()
      reject()
    }
  })
}
