/*
 * Makes the drag handles for the width and the stripe ends of a crosswalk, and applies drags to
 * it, those of the middle line's ends included. A drag first moves one of the crosswalk's lines,
 * then reads the new end point and rebuilds the whole from a band with a changed reach or width.
 * The band is read before the line moves, so that the new value is put into the old shape.
 */
import type { _PosnBase, PosnCrosswalk } from '../../../position'
import type { Band, Corner } from '../../../streets/crosswalk/band'
import { allCorners, pointOn } from '../../../streets/crosswalk/band'
import { HandleBehavior, role } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { DragHandleDef } from '../../DragHandleDef'
import type { DragOptions } from '../../types'
import type { Crosswalk } from '.'
import { MAX_LENGTH, MAX_WIDTH, MIN_WIDTH } from './limits'

/** The handles besides the ends of the middle line: each is an end of one of the other lines. */
export const ENDS: readonly EndHandle[] = [
  { line: role.coreWidth, index: 1, kind: 'w', turn: 90, priority: 20 },
  { line: role.coreWidth, index: 2, kind: 'w', turn: -90, priority: 21 },
  { line: role.coreTop, index: 1, kind: 'tl', corner: 'topLeft', turn: 0, priority: 10 },
  { line: role.coreTop, index: 2, kind: 'tr', corner: 'topRight', turn: 180, priority: 10 },
  { line: role.coreBottom, index: 1, kind: 'bl', corner: 'bottomLeft', turn: 0, priority: 10 },
  { line: role.coreBottom, index: 2, kind: 'br', corner: 'bottomRight', turn: 180, priority: 10 },
]

interface EndHandle {
  line: 'coreWidth' | 'coreTop' | 'coreBottom'
  /** 1 for the start of the line, 2 for its stop. */
  index: 1 | 2
  /**
   * With the index it forms the handle's id and, as componentKey, leads a drag back to its entry
   * in ENDS.
   */
  kind: string
  /** Only of handles that change the length of a stripe. */
  corner?: Corner
  /** Degrees from the direction of the crosswalk. */
  turn: number
  priority: number
}

const pathBetween = (a: GeomPoint, b: GeomPoint) => `M${a.x},${a.y} L${b.x},${b.y}`

/**
 * The line must exist, and the band has to describe the crosswalk as it is now, since the limits
 * of the drag are measured from it.
 */
export function makeHandle(crosswalk: Crosswalk, end: EndHandle, band: Band): DragHandleDef {
  const line = crosswalk.getLine(end.line)!
  const idShape = crosswalk._getTopLevelShapeId()
  return new DragHandleDef({
    idShape,
    idHandle: `${idShape}-${end.kind}${end.index}`,
    index: end.index,
    componentKey: end.kind,
    behavior: HandleBehavior.offset,
    priority: end.priority,
    rotationDeg: end.turn - crosswalk.getRotation(),
    ptUser: end.index === 1 ? line.getPointStart() : line.getPointStop(),
    dragConstraintPathData: constraintOf(end, band),
  })
}

export function dragByHandle(
  crosswalk: Crosswalk,
  start: _PosnBase | undefined,
  handle: DragHandleDef,
  dx: number,
  dy: number,
  options: DragOptions,
): void {
  // Without a start position, the drag is applied to the present one.
  const position = (start as PosnCrosswalk | undefined) ?? crosswalk.getPosition()
  const end = ENDS.find(({ kind, index }) => kind === handle.componentKey && index === handle.index)
  const drag = (name: keyof PosnCrosswalk) =>
    crosswalk.getLine(name)!.dragHandle(position[name], handle, dx, dy, options)
  // No entry in ENDS means an end of the middle line.
  if (!end) {
    // This has to be read before the drag, while the stripes still match the old middle line.
    const isEven = isEvenlyLong(crosswalk.getBand())
    drag(role.core)
    crosswalk.isSnapPending = true
    // Even stripes follow the middle line: at a new length of 228, all four corners reach 114.
    // Stripes set by hand get no new reach here.
    crosswalk.rebuild(isEven ? { reach: allCorners(crosswalk.getLength() / 2) } : {})
    return
  }
  const band = crosswalk.getBand()
  drag(end.line)
  const line = crosswalk.getLine(end.line)!
  const dragged = end.index === 1 ? line.getPointStart() : line.getPointStop()
  dragEndTo(crosswalk, end, dragged, band)
}

function dragEndTo(crosswalk: Crosswalk, { corner, line }: EndHandle, dragged: GeomPoint, band: Band): void {
  if (!corner) {
    // The handle sits on the middle of a border, so twice its distance from the center lacks half
    // a border on each side: 2 * 52 + 8 = 112.
    setBandWidth(
      crosswalk,
      band,
      2 * dragged.distance(pointOn(band, 0, 0)) + crosswalk.getOutsideStripeWidth(),
    )
    return
  }
  // Reach is measured along the stripe from its own middle, half the width above or below the
  // center; only the dragged corner gets a new one.
  const middle = pointOn(band, 0, line === role.coreTop ? band.width / 2 : -band.width / 2)
  crosswalk.rebuild({ ...band, reach: { ...band.reach, [corner]: middle.distance(dragged) } })
}

function setBandWidth(crosswalk: Crosswalk, band: Band, width: number): void {
  // The old band is put in first, so that setWidth does not start from the line that was just
  // dragged.
  crosswalk.rebuild(band)
  crosswalk.setWidth(width)
}

/** To the whole inch: then the stripes go with the middle line. */
function isEvenlyLong({ reach }: Band): boolean {
  const top = reach.topLeft + reach.topRight
  const bottom = reach.bottomLeft + reach.bottomRight
  // Only the sums count, rounded down: 144 + 184 = 328 against 288 is uneven, but 184 + 104
  // against 288 passes as even.
  return Math.floor(top) === Math.floor(bottom)
}

/** A handle moves outward from the middle. It can always stay where it is. */
function constraintOf({ corner, index, line }: EndHandle, band: Band): string {
  const side = index === 1 ? 1 : -1
  if (!corner) {
    const farthest = Math.max((MAX_WIDTH - band.width) / 2, band.width / 2)
    // The path starts at half the least width, so the two sides cannot be dragged together.
    return pathBetween(pointOn(band, 0, (side * MIN_WIDTH) / 2), pointOn(band, 0, side * farthest))
  }
  const across = line === role.coreTop ? band.width / 2 : -band.width / 2
  const farthest = Math.max((MAX_LENGTH - band.line.getLength()) / 2, band.reach[corner])
  // The start lies on the negative side along the line, hence the minus sign. The path begins at
  // the stripe's middle, so an end can be pulled in to there but not past it.
  return pathBetween(pointOn(band, 0, across), pointOn(band, -side * farthest, across))
}
