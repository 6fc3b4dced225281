import { pointOnPath } from '../../../streets/engine/paths'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import type { ShapeCommand } from '../../types'
import { followByCommands, followersOf } from '../common/followers'
import { asStreet } from '../roles'
import type { Street } from '.'

/** Inches toward the side of a loop for each inch along a street: one with less runs along the loop. */
const LEAST_SLOPE = 0.3

/**
 * The streets that end on a loop before an edit of its axis. What is answered is called afterwards: they become
 * longer or shorter, straight on, and still end there.
 */
export function armsOf(loop: Street): () => ShapeCommand[] {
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
      const [end, beyond] = atStart ? [0, -1] : [path.getLength(), path.getLength() + 1]
      if (!isOnLoop(pointOnPath(path, end))) return []
      const offset = offsetAt(path, end)
      return Math.abs(offsetAt(path, beyond) - offset) < LEAST_SLOPE ? [] : [{ street, atStart, offset }]
    })
  })
  return () => {
    const commands: ShapeCommand[] = []
    for (const { street, atStart, offset } of arms) {
      const path = street.getAxisPath()
      const [end, inward] = atStart ? [0, 1] : [path.getLength(), -1]
      const now = offsetAt(path, end)
      const slope = offsetAt(path, end + inward) - now
      const less = (offset - now) / slope
      const isLeft = less < path.getLength() - 1
      if (now === offset || Math.abs(slope) < LEAST_SLOPE || !isLeft) continue
      const miss = offsetAt(path, end + inward * less) - offset
      if (Math.abs(miss) > loop.getStreetWidth() / 2) continue
      const crosswalks = followersOf(street)
      street.applyAxis(shortened(path, atStart, less), commands)
      // Before their street: the record of a drag fits them to it again, and an undo takes that back first.
      commands.unshift(...followByCommands(crosswalks()))
    }
    return commands
  }
}

/** Less than nothing makes it longer. */
function shortened(path: GeomPolyArc, atStart: boolean, inches: number): GeomPolyArc {
  const [length, less] = [path.getLength(), Math.max(inches, 0)]
  const piece = atStart ? path.stretch(less, length) : path.stretch(0, length - less)
  if (inches < 0 && atStart) piece.arrSegments[0].ptStart = pointOnPath(path, inches)
  if (inches < 0 && !atStart) piece.arrSegments.at(-1)!.ptStop = pointOnPath(path, length - inches)
  return piece
}
