import { format, nls } from '../../nls'
import { GivenUp } from '../askWorker'
import { readDataAddress } from '../dataAddress'
import { runAside } from './aside'
import { type Geography, readGroundPicture } from './geography'
import { type Refusal, unpackTiff } from './unpackTiff'

type ConvertedPicture = Geography & { dataUrl: string; width: number; height: number }

/**
 * Browsers don't show TIFF files: the first page becomes a PNG file.
 * @param content the file, or its base64 text
 * @param limit the most pixels that are wanted
 */
export async function readTiff(content: string | Blob, limit: number): Promise<ConvertedPicture> {
  const unpack = async () => (await runAside('unpackTiff', content, limit)) ?? unpackTiff(content, limit)
  const answer = await unpack().catch(
    (error): Refusal => ({ refusal: error instanceof GivenUp ? 'pictureGivenUp' : 'pictureDamaged' }),
  )
  if ('refusal' in answer) throw new Error(format(nls.errorMessages[answer.refusal], { ...answer }))
  const { picture, width, height, ground, storedSize } = answer
  const geography = readGroundPicture(ground, ...storedSize)
  return { dataUrl: await readDataAddress(picture), width, height, ...geography }
}
