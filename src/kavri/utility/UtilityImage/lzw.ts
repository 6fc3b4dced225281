const [RESET, END, FIRST_WORD] = [256, 257, 258]
/** They have 12 bits at most. */
const MOST_CODES = 4096

/**
 * Unpacks a piece of a TIFF file. Codes from 258 on stand for what two codes before them gave: all of the first,
 * and a byte of the next. Throws when the piece is damaged.
 */
export function unpackLzw(packed: Uint8Array, length: number): Uint8Array {
  const bytes = new Uint8Array(length)
  /** Where the bytes of each code since the last reset begin. */
  const starts = new Uint32Array(MOST_CODES)
  let [count, end, size, next] = [0, 0, 9, 512]
  for (let bit = 0; end < length && bit + size <= 8 * packed.length; ) {
    const at = bit >> 3
    const three = (packed[at] << 16) | (packed[at + 1] << 8) | packed[at + 2]
    const code = (three >> (24 - (bit & 7) - size)) & (next - 1)
    bit += size
    if (code === END) break
    if (code === RESET) {
      ;[count, size, next] = [0, 9, 512]
      continue
    }
    starts[count++] = end
    if (code < RESET) bytes[end++] = code
    else {
      const known = code - FIRST_WORD
      if (known + 1 >= count) throw new Error('Unknown code')
      for (let from = starts[known], to = starts[known + 1]; from <= to; ) bytes[end++] = bytes[from++]
    }
    if (FIRST_WORD + count === next && size < 12) {
      size++
      next *= 2
    }
  }
  return bytes
}
