/** Bytes at the start of each kind of picture. As they are threes, they end where a group of Base64 letters does. */
const [PNG_START, JPEG_START] = [33, 18]
/** Of the density in a JPEG, which is given for each inch. */
const [UNIT, INCH] = [13, 1]
const METERS_PER_INCH = 0.0254

/** Notes in a picture how many of its pixels make an inch, so that other programs insert it at that size. */
export function withDensity(address: string, pixelsPerInch: number): string {
  const [, prefix, type] = /^(data:image\/(\w+);base64,)/.exec(address) ?? []
  if (!prefix) return address
  const length = ((type === 'png' ? PNG_START : JPEG_START) / 3) * 4
  const start = atob(address.slice(prefix.length, prefix.length + length))
  const noted = type === 'png' ? start + pngDensity(pixelsPerInch) : jpegStart(start, pixelsPerInch)
  return prefix + btoa(noted) + address.slice(prefix.length + length)
}

function jpegStart(start: string, pixelsPerInch: number): string {
  const density = toText([pixelsPerInch >> 8, pixelsPerInch & 255])
  return start.slice(0, UNIT) + toText([INCH]) + density + density
}

/** A chunk with its length, name, content and checksum. */
function pngDensity(pixelsPerInch: number): string {
  const density = toText(bytesOf(Math.round(pixelsPerInch / METERS_PER_INCH)))
  const content = `pHYs${density}${density}${toText([1])}`
  return toText(bytesOf(content.length - 4)) + content + toText(bytesOf(checksum(content)))
}

const toText = (bytes: readonly number[]) => String.fromCharCode(...bytes)
const bytesOf = (value: number) => [24, 16, 8, 0].map((shift) => (value >>> shift) & 255)

/** CRC-32 */
function checksum(text: string): number {
  let sum = -1
  for (const letter of text) {
    sum ^= letter.charCodeAt(0)
    for (let bit = 0; bit < 8; bit++) sum = (sum >>> 1) ^ (sum & 1 && 0xedb88320)
  }
  return ~sum
}
