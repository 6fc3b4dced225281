import type { GeomPolyArc } from '../utility/GeomPolyArc'
import type { Move } from './stripeDrag'

/**
 * The move of an end of the axis whose handle, which stands off by the extension, was dragged. The end
 * stays that far behind its handle.
 */
export function endMove(axis: GeomPolyArc, isStart: boolean, [dx, dy]: Move, extension: number): Move {
  const segment = axis.arrSegments.at(isStart ? 0 : -1)?.clone()
  if (!segment) return [dx, dy]
  const end = isStart ? segment.getPointStart() : segment.getPointStop()
  const along = isStart ? -extension : segment.getLength() + extension
  const handle = segment.getAlignmentAtLength(along).ptAlign
  handle.offset(dx, dy)
  if (segment.declaredClass === 'kavri.GeomLine') {
    handle.offsetToward(isStart ? segment.ptStop : segment.ptStart, extension)
    return [handle.x - end.x, handle.y - end.y]
  }
  if (isStart) segment.setStart(handle)
  else segment.setStop(handle)
  const moved = segment.getPointAtLength(isStart ? extension : segment.getLength() - extension)
  return [moved.x - end.x, moved.y - end.y]
}
