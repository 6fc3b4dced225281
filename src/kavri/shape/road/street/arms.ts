import { pointOnPath } from '../../../streets/engine/paths'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { ShapeCommand } from '../../types'
import { followByCommands, followersOf } from '../common/followers'
import { asStreet } from '../roles'
import type { Street } from '.'

/** Inches toward the side of a loop for each inch along a street: one with less runs along the loop. */
const LEAST_SLOPE = 0.3

/** Resizes a loop. The streets that end on it become longer or shorter, straight on, and still end there. */
export function resizeWithArms(loop: Street, resize: () => ShapeCommand[]): ShapeCommand[] {
  const isOnLoop = (point: GeomPoint) =>
    loop
      .getAxisPath()
      .getPointClosest(point)!
      .proximityTest(point, loop.getStreetWidth() / 2)
  const offsetAt = (path: GeomPolyArc, at: number) =>
    loop.getAxisPath().getOffsetsToPoint(pointOnPath(path, at))!.normal
  const arms = Array.from(loop.node.parentElement?.children ?? []).flatMap((shape) => {
    const street = asStreet(shape)
    if (!street || street.hasClosedShapeProfile() || street.hasOffsetProfile()) return []
    return [true, false].flatMap((atStart) => {
      const path = street.getAxisPath()
      const end = atStart ? 0 : path.getLength()
      return isOnLoop(pointOnPath(path, end)) ? [{ street, atStart, offset: offsetAt(path, end) }] : []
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
    if (Math.abs(slope) < LEAST_SLOPE || !isLeft) continue
    const crosswalks = followersOf(street)
    street.applyAxis(shortened(path, atStart, less), commands)
    commands.push(...followByCommands(crosswalks()))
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
