import { pointOnPath } from '../../../streets/engine/paths'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { ShapeCommand } from '../../types'
import { asStreet, layerOf } from '../roles'
import type { Street } from '.'

/** Inches toward the side of a loop for each inch along a street: one with less runs along the loop. */
const LEAST_SLOPE = 0.3

/** Resizes a loop. The streets that end on it become longer or shorter, straight on, and still end there. */
export function resizeWithArms(loop: Street, resize: () => ShapeCommand[]): ShapeCommand[] {
  const streets = layerOf(loop.node)?.getStreetsBySurfaceType(loop.getSurfaceType()) ?? []
  const offsetAt = (path: GeomPolyArc, at: number) =>
    loop.getAxisPath().getOffsetsToPoint(pointOnPath(path, at))!.normal
  const arms = streets.flatMap((shape) => {
    const street = asStreet(shape)
    if (!street || street.hasClosedShapeProfile() || street.hasOffsetProfile()) return []
    return [true, false].flatMap((atStart) => {
      const path = street.getAxisPath()
      const offset = offsetAt(path, atStart ? 0 : path.getLength())
      return Math.abs(offset) < loop.getStreetWidth() / 2 ? [{ street, atStart, offset }] : []
    })
  })
  const commands = resize()
  if (commands.length === 0) return []
  for (const { street, atStart, offset } of arms) {
    const path = street.getAxisPath()
    const [end, inward] = atStart ? [0, 1] : [path.getLength(), -1]
    const now = offsetAt(path, end)
    const slope = offsetAt(path, end + inward) - now
    const less = (offset - now) / slope
    const isLeft = less < path.getLength() - 1
    if (Math.abs(slope) >= LEAST_SLOPE && isLeft) street.applyAxis(shortened(path, atStart, less), commands)
  }
  return commands
}

/** Less than nothing makes it longer. */
function shortened(path: GeomPolyArc, atStart: boolean, inches: number): GeomPolyArc {
  const [length, less] = [path.getLength(), Math.max(inches, 0)]
  const piece = atStart ? path.stretch(less, length) : path.stretch(0, length - less)
  if (inches < 0 && atStart) piece.arrSegments[0].ptStart = pointOnPath(path, inches)
  if (inches < 0 && !atStart) piece.arrSegments.at(-1)!.ptStop = pointOnPath(path, length - inches)
  return piece
}
