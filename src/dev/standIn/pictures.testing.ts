import { PNG } from 'pngjs'
import type { OsmElement } from '../../kavri/mapping/osm'

/** Degrees between the red marks of every picture, both ways. */
const MARK_STEP = 0.001
const MARK_RADIUS = 4

type Pixel = [x: number, y: number]

/** The pixel of a world of that width, worked out apart from the editor's own arithmetic. */
export function toPixel(latitude: number, longitude: number, world: number): Pixel {
  const sine = Math.sin((latitude * Math.PI) / 180)
  return [(longitude / 360 + 0.5) * world, (0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)) * world]
}

export interface Frame {
  /** Pixels of the whole world's width. */
  world: number
  corner: Pixel
  width: number
  height: number
}

/** Green ground with the ways of the place in blue, and a red mark at each whole thousandth of a degree. */
export function drawPicture(
  { world, corner: [left, top], width, height }: Frame,
  place: readonly OsmElement[],
): Buffer {
  const png = new PNG({ width, height })
  png.data.fill(Buffer.from([170, 215, 170, 255]))
  const dot = ([centerX, centerY]: Pixel, radius: number, color: number[]) => {
    const [x0, y0] = [centerX - left - 0.5, centerY - top - 0.5]
    for (let y = Math.max(0, Math.ceil(y0 - radius)); y <= Math.min(height - 1, y0 + radius); y++)
      for (let x = Math.max(0, Math.ceil(x0 - radius)); x <= Math.min(width - 1, x0 + radius); x++)
        if (Math.hypot(x - x0, y - y0) <= radius) png.data.set(color, 4 * (y * width + x))
  }
  for (const { geometry = [] } of place) {
    const points = geometry.map((point) => toPixel(Number(point!.lat), Number(point!.lon), world))
    points.slice(1).forEach(([x, y], i) => {
      const [dx, dy] = [points[i][0] - x, points[i][1] - y]
      const steps = Math.min(Math.hypot(dx, dy), 10_000)
      for (let step = 0; step < steps; step++)
        dot([x + (dx * step) / steps, y + (dy * step) / steps], 1, [0, 60, 255])
    })
  }
  const latitudeAt = (y: number) =>
    (360 / Math.PI) * Math.atan(Math.exp(Math.PI * (1 - (2 * y) / world))) - 90
  const marks = (from: number, to: number) =>
    Array.from(
      { length: (to - from) / MARK_STEP + 3 },
      (_, i) => (Math.floor(from / MARK_STEP) + i) * MARK_STEP,
    )
  for (const latitude of marks(latitudeAt(top + height), latitudeAt(top)))
    for (const longitude of marks((left / world) * 360 - 180, ((left + width) / world) * 360 - 180))
      dot(toPixel(latitude, longitude, world), MARK_RADIUS, [255, 0, 0])
  return PNG.sync.write(png, { deflateLevel: 1, filterType: 0 })
}
