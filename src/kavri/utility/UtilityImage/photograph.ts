import { type Geography, readCameraPosition } from './geography'
import { readTags, toBytes } from './tags'

/** What the camera has written beside the picture. */
export interface CameraNotes extends Geography {
  /** It is stored on its side, upside down or mirrored, and not every program turns it back. */
  isTurned?: boolean
}

/** Characters of base64 text in which a JPEG file has them. */
export const HEAD_LENGTH = 4 * 65536
const MARK = 'Exif\0\0'

/** @param content the file, as a data address holds it */
export function readCameraNotes(content: string): CameraNotes {
  let head: string
  try {
    head = atob(content.slice(0, HEAD_LENGTH))
  } catch {
    // A host may have written the picture in another way. It is sound.
    return {}
  }
  const notes = findNotes(head)
  const { t274: orientation = [1], t34853: place = [] } = readTags(notes, [274, 34853])
  const gps = typeof place[0] === 'number' ? readTags(notes, [1, 2, 3, 4], place[0]) : undefined
  return { ...readCameraPosition(gps), isTurned: [2, 3, 4, 5, 6, 7, 8].includes(Number(orientation[0])) }
}

/** A small TIFF file without a picture, in a segment that begins with its length. */
function findNotes(head: string): DataView {
  const mark = head.indexOf(MARK)
  const length = 256 * head.charCodeAt(mark - 2) + head.charCodeAt(mark - 1)
  const notes = mark < 0 ? '' : head.slice(mark + MARK.length, mark - 2 + length)
  return new DataView(toBytes(notes).buffer)
}
