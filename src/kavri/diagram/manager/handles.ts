import type { GeomPoint } from '../../utility/GeomPoint'

interface Handle {
  /** Smaller is more important. */
  priority?: number
  ptUser?: GeomPoint
}

/**
 * The handles of the first priority, and of each further one all or none: none when one of them lies
 * within `reach` of a handle that stays. In ascending priority, each in reverse order.
 */
export function thinOut<Def extends Handle>(handles: readonly Def[], reach: number): Def[] {
  const priorities = [...new Set(handles.map(priorityOf))].sort((a, b) => a - b)
  const kept: Def[] = []
  for (const priority of priorities) {
    const group = handles.filter((handle) => priorityOf(handle) === priority)
    const isClear = (handle: Def) => kept.every((other) => distanceSquared(handle, other) > reach * reach)
    if (group.every(isClear)) kept.push(...group.toReversed())
  }
  return kept
}

function priorityOf(handle: Handle): number {
  return handle.priority ?? 0
}

function distanceSquared(handle: Handle, other: Handle): number {
  return handle.ptUser && other.ptUser
    ? handle.ptUser.distanceSquared(other.ptUser)
    : Number.POSITIVE_INFINITY
}
