import type { GeomPoint } from '../utility/GeomPoint'
import { Matrix } from '../utility/Matrix'
import { normalizeAngleDeg, toDegrees } from '../utility/UtilityMath'

// A part of a multi-part symbol receives a frame: that of the symbol's box, or the one that its parent
// hands on. Its own points are in the coordinates in which the whole symbol was drawn.

export interface Joint {
  /** The part turns about it, and hangs from its parent there. */
  pin?: GeomPoint
  /** Where it is dragged, and where its children hang. */
  handle?: GeomPoint
  /** How far it reaches beyond each of the two; stretching doesn't change that. */
  edgeToPin: number
  edgeToHandle: number
  /** Degrees, counter-clockwise in the frame. */
  rotation: number
  /** Along the line from pin to handle. */
  scale: number
}

type Hinged = Joint & { pin: GeomPoint; handle: GeomPoint }

export const isHinged = (joint: Joint): joint is Hinged => !!joint.pin && !!joint.handle

/** From the coordinates of the part to those of the symbol. */
export function placeJoint(frame: Matrix, joint: Joint): Matrix {
  if (!isHinged(joint) || (joint.rotation === 0 && joint.scale === 1)) return frame
  const turn = frame.determinant < 0 ? -joint.rotation : joint.rotation
  return Matrix.rotation(turn, frame.apply(joint.pin)).multiply(stretch(frame, joint)).multiply(frame)
}

/** About the near end of the part, which so stays as far from the pin as it was. */
function stretch(frame: Matrix, joint: Hinged): Matrix {
  if (joint.scale === 1) return Matrix.identity
  const axis = toDegrees(frame.apply(joint.pin).AngleFromHorizontal(frame.apply(joint.handle)))
  const { x, y } = frame.apply(beyond(joint.pin, joint.handle, joint.edgeToPin))
  return Matrix.translation(x, y).rotate(axis).scale(joint.scale, 1).rotate(-axis).translate(-x, -y)
}

function beyond(end: GeomPoint, otherEnd: GeomPoint, distance: number): GeomPoint {
  const point = end.clone()
  point.offsetToward(otherEnd, -distance)
  return point
}

/** Where the handle of the placed part is. */
export function handlePoint(placement: Matrix, joint: Joint): GeomPoint | undefined {
  if (!isHinged(joint)) return joint.handle && placement.apply(joint.handle)
  return placement.apply(beyond(joint.handle, joint.pin, joint.edgeToHandle * (1 - 1 / joint.scale)))
}

/** Children follow the turn of their parent and hang at its handle, but aren't stretched with it. */
export function frameForChildren(frame: Matrix, joint: Joint): Matrix {
  const turned = placeJoint(frame, { ...joint, scale: 1 })
  if (!isHinged(joint) || joint.scale === 1) return turned
  const { cx, cy } = handlePoint(placeJoint(frame, joint), joint)!.subtract(turned.apply(joint.handle))
  return Matrix.translation(cx, cy).multiply(turned)
}

export interface JointDrag {
  /** The rotation with which the part points at the dragged handle. */
  rotation: number
  /** The scale with which it reaches it; nothing when none does. */
  scale: number | undefined
  /** The dragged handle, in the coordinates of the symbol. */
  target: GeomPoint
}

/** What it takes for the handle of the part to follow a move. */
export function dragJoint(frame: Matrix, joint: Hinged, dx: number, dy: number): JointDrag {
  const placement = placeJoint(frame, joint)
  const pin = frame.apply(joint.pin)
  const start = handlePoint(placement, joint)!
  const target = Matrix.translation(dx, dy).apply(start)
  const swept = pin.AngleFromHorizontal(target) - pin.AngleFromHorizontal(frame.apply(joint.handle))
  const turn = normalizeAngleDeg(toDegrees(swept))
  const length = placement
    .apply(beyond(joint.pin, joint.handle, joint.edgeToPin))
    .distance(placement.apply(beyond(joint.handle, joint.pin, joint.edgeToHandle)))
  const scale = (joint.scale / length) * (length + pin.distance(target) - pin.distance(start))
  return {
    rotation: turn && frame.determinant < 0 ? -turn : turn,
    scale: scale > 0 && Number.isFinite(scale) ? scale : undefined,
    target,
  }
}

/** The keys of the parts that have no parent, or that are their own ancestors. */
export function findRoots(parentKeys: ReadonlyMap<number, number | undefined>): number[] {
  return [...parentKeys.keys()].filter((key) => {
    let ancestor = parentKeys.get(key)
    if (ancestor === undefined) return true
    for (let steps = parentKeys.size; steps > 0 && ancestor !== undefined && ancestor !== key; steps--) {
      ancestor = parentKeys.get(ancestor)
    }
    return ancestor === key
  })
}
