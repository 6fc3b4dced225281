import { inflateSync } from 'fflate'
import type * as Utif from 'utif2'
import { drawAnew } from './drawAnew'
import { FAX, unpackFax } from './fax'
import { unpackLzw } from './lzw'
import { isTooLarge, sizeWithin } from './size'
import { readContent, readTags, type Tags } from './tags'
import { colorSize, meanings, type PixelKind, toPixels } from './tiffPixels'

export interface UnpackedTiff {
  /** The first page, upright, as a PNG file. */
  picture: Blob
  width: number
  height: number
  storedSize: [width: number, height: number]
  /** What the file says of the ground that the picture shows. */
  ground: Tags
}

/** The key of the text that says why there is no picture, and the size that the file claims. */
export interface Refusal {
  refusal: 'pictureDamaged' | 'pictureTooLarge' | 'pictureGivenUp' | 'tiffKindUnknown'
  width?: number
  height?: number
}

const GROUND_TAGS = [33550, 33922, 34735, 34736, 34737]
const PAGE_TAGS = [
  256, 257, 258, 259, 262, 266, 273, 274, 277, 278, 279, 282, 283, 284, 292, 317, 320, 322, 323, 324, 325,
  338, 339, 347,
]

const HEAD_LENGTH = 8
const LZW = 5
const JPEG = 7
/** The ways of packing that the decoder knows. */
const PACKINGS = [1, ...FAX, LZW, JPEG, 8, 32773, 32946]

/** Pictures from satellites have more than three colors. */
const MOST_SAMPLES = 16

/** What the first number behind the color is: the opacity, by which the color may have been multiplied. */
const [FADED, OPACITY] = [1, 2]

/** Numbers that aren't shades counted from 0. */
const [SIGNED, FRACTION] = [2, 3]

/** The bits that a number may have, by its meaning. */
const BITS: Readonly<Record<number, readonly number[]>> = {
  [meanings.whiteIsZero]: [1, 2, 4, 8, 16],
  [meanings.blackIsZero]: [1, 2, 4, 8, 16],
  [meanings.color]: [8, 16],
  [meanings.palette]: [1, 2, 4, 8],
  [meanings.ink]: [8, 16],
}

/** The beginning of a JPEG file whose colors are red, green and blue. */
const PLAIN_COLORS = [0xff, 0xd8, 0xff, 0xee, 0, 14, 0x41, 0x64, 0x6f, 0x62, 0x65, 0, 100, 0, 0, 0, 0, 0]

/** Where columns and rows of the stored picture lead on the upright one, by the number of its orientation. */
const TURNS: Readonly<Record<number, readonly number[]>> = {
  2: [-1, 0, 0, 1],
  3: [-1, 0, 0, -1],
  4: [1, 0, 0, -1],
  5: [0, 1, 1, 0],
  6: [0, 1, -1, 0],
  7: [0, -1, -1, 0],
  8: [0, -1, 1, 0],
}

const numberOf = (tags: Tags, tag: number, missing: number) => Number(tags[`t${tag}`]?.[0] ?? missing)

/**
 * Takes seconds for large pictures, and may never end for damaged ones. Fails for some of these.
 * @param content the file, or its base64 text
 * @param limit the most pixels that are wanted
 */
export async function unpackTiff(content: string | Blob, limit: number): Promise<UnpackedTiff | Refusal> {
  const bytes = await readContent(content)
  const file = new DataView(bytes.buffer)
  const tags = readTags(file, PAGE_TAGS)
  const [width, height] = [numberOf(tags, 256, 0), numberOf(tags, 257, 0)]
  if (isTooLarge(width, height, bytes.length)) return { refusal: 'pictureTooLarge', width, height }
  const kind = kindOf(tags)
  if (!kind) return { refusal: 'tiffKindUnknown' }
  if (!isWhole(tags, bytes.length)) return { refusal: 'pictureDamaged' }
  const pixels = toPixels(await decode(bytes.buffer, tags), width, height, kind)
  const stored = await createImageBitmap(new ImageData(pixels, width, height))
  const turn = TURNS[numberOf(tags, 274, 1)]
  const [across, down] = shownSize(tags, width, height)
  const size = turn?.[0] === 0 ? sizeWithin(down, across, limit) : sizeWithin(across, down, limit)
  const picture = await drawAnew(stored, size, turn)
  const ground = turn ? {} : readTags(file, GROUND_TAGS)
  return { picture, ...size, storedSize: [width, height], ground }
}

/** Faxes have up to four times as many columns in an inch as lines. Else the two are equal, but for rounding. */
function shownSize({ t282, t283 }: Tags, width: number, height: number): [across: number, down: number] {
  const [columns, lines] = [t282, t283].map((values) => {
    const [numerator, denominator] = (values?.[0] ?? []) as number[]
    return numerator / denominator
  })
  const ratio = columns / lines
  return ratio > 1.02 && ratio < 5 ? [width, height * ratio] : [width, height]
}

/** Nothing for a kind that the decoder takes for another one. */
function kindOf(tags: Tags): PixelKind | undefined {
  const [packing, meaning, bits] = [numberOf(tags, 259, 1), numberOf(tags, 262, -1), numberOf(tags, 258, 1)]
  const [samples, bitOrder, layout] = [numberOf(tags, 277, 1), numberOf(tags, 266, 1), numberOf(tags, 284, 1)]
  const isFax = FAX.includes(packing)
  const isCounted = ![SIGNED, FRACTION].includes(numberOf(tags, 339, 1))
  const isInOrder = (layout === 1 || samples === 1) && (bitOrder === 1 || isFax)
  if (!PACKINGS.includes(packing) || !isInOrder || !isCounted) return undefined
  if (packing === JPEG) {
    const isKnown =
      samples === 1 ? meaning === meanings.blackIsZero : samples === 3 && colorSize(meaning) === 3
    return isKnown ? { meaning: meanings.color, bits: 8, samples: 3 } : undefined
  }
  const isKnown =
    BITS[meaning]?.includes(bits) &&
    samples >= colorSize(meaning) &&
    samples <= MOST_SAMPLES &&
    (bits === 1 || !isFax)
  const further = samples > colorSize(meaning) ? numberOf(tags, 338, 0) : 0
  const opacity = { hasOpacity: [FADED, OPACITY].includes(further), isFaded: further === FADED }
  return isKnown ? { meaning, bits, samples, ...opacity, palette: tags.t320 as readonly number[] } : undefined
}

/** Whether all pieces of the picture lie within the file. */
function isWhole({ t273, t279, t324 = t273, t325 = t279 }: Tags, length: number): boolean {
  return Boolean(t324?.every((place, index) => Number(place) + Number(t325?.[index] ?? 0) <= length))
}

/** The numbers of the pixels, row by row. Those of a JPEG picture are always red, green and blue. */
async function decode(bytes: ArrayBuffer, tags: Tags): Promise<Uint8Array> {
  const height = numberOf(tags, 257, 0)
  const rows = Math.min(numberOf(tags, 278, height) || height, height)
  // Some programs fill the last strip, and the decoder drops what finds no room.
  const page: Record<string, unknown> = { ...tags, t257: [Math.ceil(height / rows) * rows] }
  if (numberOf(tags, 259, 1) === JPEG) {
    const isPlain = numberOf(tags, 262, 0) === meanings.color
    const tables = isPlain ? [...PLAIN_COLORS, ...(tags.t347?.slice(2) ?? [0xff, 0xd9])] : tags.t347
    Object.assign(page, { t258: [8, 8, 8], t262: [meanings.color], t277: [3], t347: tables })
  }
  const { decodeImage } = await loadDecoder()
  const isOurs = [LZW, ...FAX].includes(numberOf(tags, 259, 1))
  const file = isOurs ? unpackPieces(bytes, tags, rows, page) : bytes
  decodeImage(file, page as Utif.IFD)
  return page.data as Uint8Array
}

/** The decoder's own ways take minutes, or never end. Writes into the page where its pieces are now. */
function unpackPieces(
  file: ArrayBuffer,
  tags: Tags,
  rows: number,
  page: Record<string, unknown>,
): ArrayBuffer {
  const isTiled = Boolean(tags.t322)
  const [places, sizes] = isTiled ? ['t324', 't325'] : ['t273', 't279']
  const width = numberOf(tags, isTiled ? 322 : 256, 0)
  const bits = width * numberOf(tags, 277, 1) * numberOf(tags, 258, 1)
  const height = isTiled ? numberOf(tags, 323, 0) : rows
  const length = Math.ceil(bits / 8) * height
  const packing = numberOf(tags, 259, 1)
  const fax = {
    packing,
    hasEdges: numberOf(tags, 292, 0) % 2 === 1,
    isReversed: numberOf(tags, 266, 1) === 2,
  }
  const pieces = tags[places]!.map((place, index) => {
    const packed = new Uint8Array(file, Number(place), Number(tags[sizes]![index]))
    if (packing === LZW) return unpackLzw(packed, length)
    const left = isTiled ? height : numberOf(tags, 257, 0) - index * height
    return unpackFax(packed, width, Math.min(height, left), fax)
  })
  // The head tells the order of bytes.
  const at = pieces.map((_, index) => HEAD_LENGTH + index * length)
  const unpacked = new Uint8Array(HEAD_LENGTH + length * pieces.length)
  unpacked.set(new Uint8Array(file, 0, HEAD_LENGTH))
  for (const [index, piece] of pieces.entries()) unpacked.set(piece, at[index])
  Object.assign(page, { t259: [1], [places]: at, [sizes]: pieces.map(() => length) })
  return unpacked.buffer
}

/** The decoder takes what it unpacks with from the page when it is loaded. */
async function loadDecoder(): Promise<typeof Utif> {
  const scope = globalThis as { pako?: object }
  const { pako } = scope
  scope.pako = { inflateRaw: inflateSync }
  try {
    return await import('utif2')
  } finally {
    if (pako) scope.pako = pako
    else delete scope.pako
  }
}
