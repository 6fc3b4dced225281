/** Values of a TIFF directory by the number of their tag, as "t256". Fractions are pairs, a text is one value. */
export type Tags = Readonly<Record<string, readonly unknown[]>>

const TEXT = 2
const FRACTION = 5
const unsigned = { 1: 'getUint8', 2: 'getUint16', 4: 'getUint32' } as const

/** The bytes of a number, by the type of the value. */
const SIZES: Readonly<Record<number, 1 | 2 | 4 | 8>> = { 1: 1, 2: 1, 3: 2, 4: 4, 5: 4, 7: 1, 12: 8 }

/**
 * Reads the wanted tags of a directory: the first one, unless its place is given. Files are damaged, or claim
 * to hold more than they do: what isn't whole is left out.
 */
export function readTags(file: DataView, wanted: readonly number[], place?: number): Tags {
  const isLittle = file.byteLength > 1 && file.getUint16(0) === 0x4949
  const holds = (at: number, length: number) => at + length <= file.byteLength
  const read = (at: number, size: 1 | 2 | 4 | 8) =>
    size === 8 ? file.getFloat64(at, isLittle) : file[unsigned[size]](at, isLittle)

  function readValues(entry: number): unknown[] | undefined {
    const type = read(entry + 2, 2)
    const size = SIZES[type]
    const count = read(entry + 4, 4) * (type === FRACTION ? 2 : 1)
    const at = size * count > 4 ? read(entry + 8, 4) : entry + 8
    if (!size || !count || !holds(at, size * count)) return undefined
    const numbers = Array.from({ length: count }, (_, index) => read(at + index * size, size))
    if (type === TEXT) return [String.fromCharCode(...numbers)]
    return type === FRACTION ? pairsOf(numbers) : numbers
  }

  const tags: Record<string, unknown[]> = {}
  const start = place ?? (holds(4, 4) ? read(4, 4) : 0)
  const end = holds(start, 2) ? start + 2 + 12 * read(start, 2) : 0
  for (let entry = start + 2; entry < end && holds(entry, 12); entry += 12) {
    const tag = read(entry, 2)
    const values = wanted.includes(tag) && !tags[`t${tag}`] && readValues(entry)
    if (values) tags[`t${tag}`] = values
  }
  return tags
}

const pairsOf = (numbers: readonly number[]) =>
  numbers.flatMap((number, index) => (index % 2 ? [] : [[number, numbers[index + 1]]]))

/** @param binary a character for each byte */
export function toBytes(binary: string): Uint8Array<ArrayBuffer> {
  const bytes = new Uint8Array(binary.length)
  for (let at = 0; at < bytes.length; at++) bytes[at] = binary.charCodeAt(at)
  return bytes
}

/** @param content a file, or its base64 text */
export const readContent = async (content: string | Blob): Promise<Uint8Array<ArrayBuffer>> =>
  typeof content === 'string' ? toBytes(atob(content)) : new Uint8Array(await content.arrayBuffer())
