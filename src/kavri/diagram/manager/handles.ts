import { HandleBehavior, type HandleBehaviorCode } from '../../tenum'
import { GeomPoint } from '../../utility/GeomPoint'

interface Handle {
  behavior?: HandleBehaviorCode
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

const { resizeProportional, resizeNonProportional, endPointDrag } = HandleBehavior
const RESIZES: readonly (HandleBehaviorCode | undefined)[] = [resizeProportional, resizeNonProportional]

/** The class of what lies above the handles and stands for their shape. */
export const MIDDLE = 'kvr-middle'

export interface Middle {
  point: GeomPoint
  /** To the nearest handle. */
  distance: number
}

/** Between the handles that resize a shape, or between its two ends. */
export function findMiddle(handles: readonly Handle[]): Middle | undefined {
  const pointsOf = (isMeant: (handle: Handle) => boolean) =>
    handles.filter(isMeant).flatMap(({ ptUser }) => ptUser ?? [])
  const around = pointsOf(({ behavior }) => RESIZES.includes(behavior))
  const ends = pointsOf(({ behavior }) => behavior === endPointDrag)
  const points = around.length === 0 && ends.length === 2 ? ends : around
  if (points.length < 2) return undefined
  const mean = (axis: 'x' | 'y') => points.reduce((sum, point) => sum + point[axis], 0) / points.length
  const point = new GeomPoint(mean('x'), mean('y'))
  return { point, distance: Math.min(...points.map((other) => other.distance(point))) }
}

function priorityOf(handle: Handle): number {
  return handle.priority ?? 0
}

function distanceSquared(handle: Handle, other: Handle): number {
  return handle.ptUser && other.ptUser
    ? handle.ptUser.distanceSquared(other.ptUser)
    : Number.POSITIVE_INFINITY
}
