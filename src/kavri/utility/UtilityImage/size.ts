/** More than any camera takes. */
const MOST_PIXELS = 210_000_000
/** No packing holds more in a byte; a picture of a modest size may claim what it likes. */
const MOST_PER_BYTE = 2000
const MODEST = 4_000_000

/** Before it is decoded: a few bytes can claim a picture that fills the memory. */
export function checkPictureSize(width: number, height: number, bytes: number): void {
  const limit = Math.min(MOST_PIXELS, MODEST + bytes * MOST_PER_BYTE)
  if (!(width * height <= limit)) throw new Error(`A picture of ${width} by ${height} pixels is too large.`)
}
