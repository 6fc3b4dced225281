/** What the numbers of a pixel stand for. */
export const meanings = { whiteIsZero: 0, blackIsZero: 1, color: 2, palette: 3, ink: 5, luminance: 6 }

/** How the pixels of a picture are stored. */
export interface PixelKind {
  meaning: number
  /** Of a number: 1, 2, 4, 8 or 16. */
  bits: number
  /** Numbers of a pixel. */
  samples: number
  /** The first number behind the color is one. */
  hasOpacity?: boolean
  /** The color was multiplied by it. */
  isFaded?: boolean
  /** All red, then all green, then all blue, in 16 bits. */
  palette?: readonly number[]
}

/** The numbers that a color takes. */
export const colorSize = (meaning: number) =>
  meaning === meanings.ink ? 4 : meaning === meanings.color || meaning === meanings.luminance ? 3 : 1

/** Red, green, blue and opacity of each pixel. Numbers of 16 bits begin with the lower byte. */
export function toPixels(data: Uint8Array, width: number, height: number, kind: PixelKind) {
  const { meaning, bits, samples, hasOpacity, isFaded } = kind
  const size = colorSize(meaning)
  const rowLength = Math.ceil((width * samples * bits) / 8)
  const highest = 2 ** bits - 1
  const read = (row: number, index: number) =>
    bits === 16
      ? data[row + 2 * index + 1]
      : (data[row + ((index * bits) >> 3)] >> (8 - bits - ((index * bits) & 7))) & highest
  const readColor = (row: number, index: number, opacity: number) =>
    isFaded && opacity ? Math.min(255, Math.round((255 * read(row, index)) / opacity)) : read(row, index)
  const shades = size === 1 ? shadesOf(kind) : []
  const pixels = new Uint8ClampedArray(4 * width * height)
  for (let at = 0; at < pixels.length; at += 4) {
    const column = (at / 4) % width
    const row = rowLength * ((at / 4 - column) / width)
    const index = column * samples
    const opacity = hasOpacity ? read(row, index + size) : 255
    const shade = size === 1 ? 3 * readColor(row, index, opacity) : 0
    const light = size === 4 ? 1 - readColor(row, index + 3, opacity) / 255 : 1
    for (let i = 0; i < 3; i++) {
      const value = size === 1 ? shades[shade + i] : readColor(row, index + i, opacity)
      pixels[at + i] = size === 4 ? (255 - value) * light : value
    }
    pixels[at + 3] = opacity
  }
  return pixels
}

/** Red, green and blue of each number. */
function shadesOf({ meaning, bits, palette = [] }: PixelKind): number[] {
  const count = 2 ** Math.min(bits, 8)
  return Array.from({ length: count }, (_, number) => {
    if (meaning === meanings.palette) return [0, 1, 2].map((color) => palette[color * count + number] >> 8)
    const gray = (255 * number) / (count - 1)
    return Array(3).fill(meaning === meanings.whiteIsZero ? 255 - gray : gray)
  }).flat()
}
