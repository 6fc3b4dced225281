/** Hue in degrees; saturation and brightness from 0 to 1. */
export interface Hsv {
  hue: number
  saturation: number
  brightness: number
}

export function hexToHsv(hex: string): Hsv {
  const [red = 0, green = 0, blue = 0] = (hex.match(/[\da-f]{2}/gi) ?? []).map(
    (part) => parseInt(part, 16) / 255,
  )
  const brightness = Math.max(red, green, blue)
  const range = brightness - Math.min(red, green, blue)
  // A grey has no hue, and for black the division by `brightness` below would be 0 / 0.
  if (range === 0) return { hue: 0, saturation: 0, brightness }
  const sector =
    brightness === red
      ? (green - blue) / range
      : brightness === green
        ? 2 + (blue - red) / range
        : 4 + (red - green) / range
  // #FF00FF has sector -1, so -60 + 360 gives 300 degrees.
  return { hue: (sector * 60 + 360) % 360, saturation: range / brightness, brightness }
}

/** "#RRGGBB", in capitals. */
export function hsvToHex({ hue, saturation, brightness }: Hsv): string {
  const part = (offset: number) => {
    // For pure green, hue 120, the offsets 5, 3 and 1 give k = 1, 5 and 3 and so levels 0, 1 and
    // 0: #00FF00.
    const k = (offset + hue / 60) % 6
    const level = brightness * (1 - saturation * Math.max(0, Math.min(k, 4 - k, 1)))
    return Math.round(level * 255)
      .toString(16)
      .padStart(2, '0')
  }
  return `#${part(5)}${part(3)}${part(1)}`.toUpperCase()
}
