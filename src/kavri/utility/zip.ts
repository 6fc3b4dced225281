import { Unzip, type UnzipFileInfo, UnzipInflate, unzipSync } from 'fflate'

/** Packed bytes; they unpack to a thousand times as many at most. */
const PIECE = 16_384

/** Throws when it is no archive. Nothing is unpacked. */
export function listEntries(bytes: Uint8Array): UnzipFileInfo[] {
  const entries: UnzipFileInfo[] = []
  unzipSync(bytes, { filter: (entry) => !entries.push(entry) })
  return entries
}

/** Piece by piece: it fails as soon as there is more than the archive has claimed. */
export function unpack(bytes: Uint8Array, { name, originalSize }: UnzipFileInfo): Uint8Array {
  const content = new Uint8Array(originalSize)
  let length = 0
  let isComplete = false
  const reader = new Unzip((file) => {
    if (file.name !== name) return
    file.ondata = (error, piece, isLast) => {
      if (error) throw error
      content.set(piece, length)
      length += piece.length
      isComplete = isLast
    }
    file.start()
  })
  reader.register(UnzipInflate)
  for (let at = 0; !isComplete && at < bytes.length; at += PIECE) {
    reader.push(bytes.subarray(at, at + PIECE), at + PIECE >= bytes.length)
  }
  if (length !== originalSize) throw new Error(`${name} is cut off.`)
  return content
}
