const [RESET, END, FIRST_WORD] = [256, 257, 258]

/**
 * Unpacks a piece of a TIFF file. Codes from 258 on stand for what two codes before them gave: all of the first,
 * and a byte of the next. Throws when the piece is damaged.
 */
export function unpackLzw(packed: Uint8Array, length: number): Uint8Array {
  const bytes = new Uint8Array(length)
  /** Where the bytes of each code since the last reset begin. */
  const starts: number[] = []
  let end = 0
  let size = 9
  for (let bit = 0; end < length && bit + size <= 8 * packed.length; ) {
    const at = bit >> 3
    const next = (packed[at] << 16) | (packed[at + 1] << 8) | packed[at + 2]
    const code = (next >> (24 - (bit & 7) - size)) & (2 ** size - 1)
    bit += size
    if (code === END) break
    if (code === RESET) {
      starts.length = 0
      size = 9
      continue
    }
    starts.push(end)
    if (code < RESET) bytes[end++] = code
    else {
      const [from, to] = [starts[code - FIRST_WORD], starts[code - FIRST_WORD + 1]]
      if (to === undefined) throw new Error('Unknown code')
      for (let i = from; i <= to; i++) bytes[end++] = bytes[i]
    }
    if (FIRST_WORD + starts.length === 2 ** size && size < 12) size++
  }
  return bytes
}
