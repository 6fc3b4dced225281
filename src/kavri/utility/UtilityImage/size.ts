/** More than any camera takes. */
const MOST_PIXELS = 210_000_000
/** Of a picture that isn't empty. */
const MOST_PER_BYTE = 2000
/** Of an empty one, such as a white page from a scanner, which takes a few bytes. */
const MOST_OF_EMPTY = 40_000_000

/** To be asked before it is decoded: a few bytes can claim a picture that fills the memory. */
export function isTooLarge(width: number, height: number, bytes: number): boolean {
  const limit = Math.min(MOST_PIXELS, MOST_OF_EMPTY + bytes * MOST_PER_BYTE)
  return !(width * height <= limit)
}

/** The size in whole pixels that the limit allows. */
export function sizeWithin(width: number, height: number, limit: number): { width: number; height: number } {
  const factor = Math.min(1, Math.sqrt(limit / (width * height)))
  return { width: Math.max(1, Math.floor(width * factor)), height: Math.max(1, Math.floor(height * factor)) }
}
