import type { GeomLine } from '../../utility/GeomLine'
import type { GeomPoint } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'

/** Where along its line a label is tried. */
const SPOTS = [0.5, 0.33, 0.66]
/** Sine of the slope up to which a line counts as level. */
const LEVEL = 0.035

export interface LabelPlace {
  /** The middle of the text's base line. */
  anchor: GeomPoint
  /** What other labels keep clear of. */
  room: GeomRect
}

/** The first free place on the left of the line for an upright text; nothing when all are taken. */
export function placeLabel(
  line: GeomLine,
  textLength: number,
  height: number,
  taken: readonly GeomRect[],
): LabelPlace | undefined {
  const width = textLength + height / 2
  const { cx, cy } = line.ptStop.subtract(line.ptStart)
  const isLevel = Math.abs(cy) <= LEVEL * line.getLength()
  const sideways = isLevel ? 0 : cy < 0 ? width / 2 : -width / 2
  const upward = cx > 0 ? height / 4 : -height / 4 - height
  for (const spot of SPOTS) {
    const anchor = spot === 0.5 ? line.getMidPoint() : line.getPointAtPercent(spot)
    anchor.offset(sideways, upward)
    const room = new GeomRect({ x: anchor.x - width / 2, y: anchor.y, width, height })
    room.InflateRect(height / 10, height / 10)
    if (!taken.some((box) => box.DoesIntersect(room))) return { anchor, room }
  }
  return undefined
}
