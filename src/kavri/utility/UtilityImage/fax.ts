/** The codes for runs of 0 to 63 pixels, of 64, 128, … 1728, and for both colors of 1792, 1856, … 2560. */
const WHITE = `00110101 000111 0111 1000 1011 1100 1110 1111 10011 10100 00111 01000 001000 000011 110100 110101
  101010 101011 0100111 0001100 0001000 0010111 0000011 0000100 0101000 0101011 0010011 0100100 0011000
  00000010 00000011 00011010 00011011 00010010 00010011 00010100 00010101 00010110 00010111 00101000 00101001
  00101010 00101011 00101100 00101101 00000100 00000101 00001010 00001011 01010010 01010011 01010100 01010101
  00100100 00100101 01011000 01011001 01011010 01011011 01001010 01001011 00110010 00110011 00110100
  11011 10010 010111 0110111 00110110 00110111 01100100 01100101 01101000 01100111 011001100 011001101
  011010010 011010011 011010100 011010101 011010110 011010111 011011000 011011001 011011010 011011011
  010011000 010011001 010011010 011000 010011011`
const BLACK = `0000110111 010 11 10 011 0011 0010 00011 000101 000100 0000100 0000101 0000111 00000100 00000111
  000011000 0000010111 0000011000 0000001000 00001100111 00001101000 00001101100 00000110111 00000101000
  00000010111 00000011000 000011001010 000011001011 000011001100 000011001101 000001101000 000001101001
  000001101010 000001101011 000011010010 000011010011 000011010100 000011010101 000011010110 000011010111
  000001101100 000001101101 000011011010 000011011011 000001010100 000001010101 000001010110 000001010111
  000001100100 000001100101 000001010010 000001010011 000000100100 000000110111 000000111000 000000100111
  000000101000 000001011000 000001011001 000000101011 000000101100 000001011010 000001100110 000001100111
  0000001111 000011001000 000011001001 000001011011 000000110011 000000110100 000000110101 0000001101100
  0000001101101 0000001001010 0000001001011 0000001001100 0000001001101 0000001110010 0000001110011
  0000001110100 0000001110101 0000001110110 0000001110111 0000001010010 0000001010011 0000001010100
  0000001010101 0000001011010 0000001011011 0000001100100 0000001100101`
const LONG = `00000001000 00000001100 00000001101 000000010010 000000010011 000000010100 000000010101 000000010110
  000000010111 000000011100 000000011101 000000011110 000000011111`

/** How an edge lies to that of the row above: so many pixels to its right, or one of these. */
const EDGES = '0000010 000010 010 1 011 000011 0000011 0001 001'
const [PASS, RUNS] = [4, 5]

/** No code has more bits. With a 1 before its bits it is its place in a table. */
const MOST_BITS = 13
const NONE = -9999

function tableOf(codes: string, toValue: (index: number) => number): Int16Array {
  const table = new Int16Array(2 ** (MOST_BITS + 1)).fill(NONE)
  for (const [index, code] of codes.split(/\s+/).entries())
    table[Number.parseInt(`1${code}`, 2)] = toValue(index)
  return table
}

const runTables = [WHITE, BLACK].map((codes) =>
  tableOf(`${codes} ${LONG}`, (index) => (index < 64 ? index : 64 * (index - 63))),
)
const edgeTable = tableOf(EDGES, (index) => index - 3)

/** A row that was sent begins with at least so many zeros, and a 1. */
const ZEROS = 11

class Codes {
  private at = 0
  private readonly end: number

  constructor(
    private readonly bytes: Uint8Array,
    private readonly isReversed: boolean,
  ) {
    this.end = 8 * bytes.length
  }

  readBit(): number {
    const place = this.at & 7
    const bit = this.bytes[this.at >> 3] >> (this.isReversed ? place : 7 - place)
    this.at++
    return bit & 1
  }

  private read(table: Int16Array): number {
    for (let code = 1; code < table.length / 2; ) {
      code = 2 * code + this.readBit()
      if (table[code] !== NONE) return table[code]
    }
    throw new Error('Unknown code')
  }

  readEdge(): number {
    return this.read(edgeTable)
  }

  readRun(color: number): number {
    let length = 0
    for (let part = 64; part >= 64; length += part) part = this.read(runTables[color])
    return length
  }

  /** Only zeros are left, which fill the last byte or more. */
  isOver(): boolean {
    const start = this.at
    while (this.at < this.end)
      if (this.readBit()) {
        this.at = start
        return false
      }
    return true
  }

  /** Whether there was one. */
  skipMark(): boolean {
    const start = this.at
    while (this.at < this.end && !this.readBit());
    if (this.at - start > ZEROS) return true
    this.at = start
    return false
  }

  /** Goes on behind the next one. False when there is none. */
  findMark(): boolean {
    for (; !this.isOver(); this.readBit()) if (this.skipMark()) return true
    return false
  }

  startByte(): void {
    this.at = 8 * Math.ceil(this.at / 8)
  }
}

/** The places at which a row turns black, white, black …; the last one is its end. */
type Edges = number[]

function add(edges: Edges, place: number, width: number): void {
  if (place > width) throw new Error('Too long')
  edges.push(place)
}

function readRuns(codes: Codes, width: number, edges: Edges): void {
  for (let [place, color] = [0, 0]; place < width; color = 1 - color) {
    place += codes.readRun(color)
    add(edges, place, width)
  }
}

function readEdges(codes: Codes, width: number, edges: Edges, above: Edges): void {
  let [place, color, next] = [-1, 0, 0]
  while (place < width) {
    while (above[next - 1] > place) next--
    while (above[next] <= place || next % 2 !== color) next++
    const edge = codes.readEdge()
    if (edge === PASS) place = above[next + 1] ?? width
    else if (edge === RUNS) {
      for (const one of [color, 1 - color]) {
        place = Math.max(0, place) + codes.readRun(one)
        add(edges, place, width)
      }
    } else {
      place = (above[next] ?? width) + edge
      add(edges, place, width)
      color = 1 - color
    }
  }
}

/** The ways of packing, by their numbers in TIFF files. */
const [RUNS_ONLY, SENT] = [2, 3]
export const FAX: readonly number[] = [RUNS_ONLY, SENT, 4]

export interface FaxKind {
  packing: number
  /** Of a page that was sent: not all rows are given by their runs. */
  hasEdges: boolean
  /** The first pixel is the lowest bit of its byte. */
  isReversed: boolean
}

/**
 * Unpacks a piece of a black and white page, of which each row begins with a byte of its own; black is 1. Rows that
 * are claimed and don't come stay white, as does what was lost of a row on its way. Otherwise throws when the piece is
 * damaged.
 */
export function unpackFax(packed: Uint8Array, width: number, rows: number, kind: FaxKind): Uint8Array {
  const { packing, hasEdges, isReversed } = kind
  const codes = new Codes(packed, isReversed)
  const rowLength = Math.ceil(width / 8)
  const bytes = new Uint8Array(rows * rowLength)
  let above: Edges = []
  for (let row = 0; row < rows && !codes.isOver(); row++) {
    codes.skipMark()
    const isByRuns = packing === RUNS_ONLY || (packing === SENT && (!hasEdges || codes.readBit() === 1))
    // Several marks end the page.
    if (codes.skipMark()) break
    const edges: Edges = []
    try {
      if (isByRuns) readRuns(codes, width, edges)
      else readEdges(codes, width, edges, above)
    } catch (error) {
      if (packing !== SENT || !codes.findMark()) throw error
    }
    if (packing === RUNS_ONLY) codes.startByte()
    for (let i = 1; i < edges.length; i += 2) blacken(bytes, 8 * row * rowLength, edges[i - 1], edges[i])
    above = edges
  }
  return bytes
}

/** Bits of the row that begins at that one. */
function blacken(bytes: Uint8Array, start: number, from: number, to: number): void {
  for (let at = start + from; at < start + to; at++) bytes[at >> 3] |= 128 >> (at & 7)
}
