import { type _PosnBase, PosnCrosswalk } from '../../../position'
import { allCorners, type Band, type Corner, pointOn } from '../../../streets/crosswalk/band'
import { HandleBehavior, role } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { DragHandleDef } from '../../DragHandleDef'
import type { DragOptions } from '../../types'
import { MAX_LENGTH, MAX_WIDTH, MIN_WIDTH } from './limits'
import { CrosswalkStyling } from './style'

/** The handles besides the ends of the middle line: each is an end of one of the other lines. */
const ENDS: readonly EndHandle[] = [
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
  kind: string
  /** Only of handles that change the length of a stripe. */
  corner?: Corner
  /** Degrees from the direction of the crosswalk. */
  turn: number
  priority: number
}

/** Changing a crosswalk by its handles. */
export abstract class CrosswalkHandles extends CrosswalkStyling {
  /** The last change may have moved the crosswalk off its place on the street. */
  protected isSnapPending = false

  override setWidth(width: unknown): void {
    super.setWidth(width)
    this.isSnapPending = true
  }

  override getPosition(): PosnCrosswalk {
    const [core, coreWidth, coreTop, coreBottom] = LINES.map((name) => this.getLine(name)!.getPosition())
    return new PosnCrosswalk({ core, coreWidth, coreTop, coreBottom })
  }
  override setPosition(record: _PosnBase): void {
    for (const name of LINES) this.getLine(name)!.setPosition((record as PosnCrosswalk)[name])
    this.rebuild()
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const band = this.getBand()
    return [...this.coreAgent.getDragHandleDefs(), ...ENDS.map((end) => this.makeHandle(end, band))]
  }
  private makeHandle(end: EndHandle, band: Band): DragHandleDef {
    const line = this.getLine(end.line)!
    const idShape = this._getTopLevelShapeId()
    return new DragHandleDef({
      idShape,
      idHandle: `${idShape}-${end.kind}${end.index}`,
      index: end.index,
      componentKey: end.kind,
      behavior: HandleBehavior.offset,
      priority: end.priority,
      rotationDeg: end.turn - this.getRotation(),
      ptUser: end.index === 1 ? line.getPointStart() : line.getPointStop(),
      dragConstraintPathData: constraintOf(end, band),
    })
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    const position = (start as PosnCrosswalk | undefined) ?? this.getPosition()
    const end = ENDS.find(({ kind, index }) => kind === handle.componentKey && index === handle.index)
    const drag = (name: keyof PosnCrosswalk) =>
      this.getLine(name)!.dragHandle(position[name], handle, dx, dy, options)
    if (!end) {
      const isEven = isEvenlyLong(this.getBand())
      drag(role.core)
      this.isSnapPending = true
      this.rebuild(isEven ? { reach: allCorners(this.getLength() / 2) } : {})
      return
    }
    const band = this.getBand()
    drag(end.line)
    const line = this.getLine(end.line)!
    const dragged = end.index === 1 ? line.getPointStart() : line.getPointStop()
    this.dragEndTo(end, dragged, band)
  }
  private dragEndTo({ corner, line }: EndHandle, dragged: GeomPoint, band: Band): void {
    if (!corner) {
      this.setBandWidth(band, 2 * dragged.distance(pointOn(band, 0, 0)) + this.getOutsideStripeWidth())
      return
    }
    const middle = pointOn(band, 0, line === role.coreTop ? band.width / 2 : -band.width / 2)
    this.rebuild({ ...band, reach: { ...band.reach, [corner]: middle.distance(dragged) } })
  }
  private setBandWidth(band: Band, width: number): void {
    this.rebuild(band)
    this.setWidth(width)
  }
}

const LINES = [role.core, role.coreWidth, role.coreTop, role.coreBottom] as const

/** To the whole inch: then the stripes go with the middle line. */
function isEvenlyLong({ reach }: Band): boolean {
  const top = reach.topLeft + reach.topRight
  const bottom = reach.bottomLeft + reach.bottomRight
  return Math.floor(top) === Math.floor(bottom)
}

/** A handle moves outward from the middle. It can always stay where it is. */
function constraintOf({ corner, index, line }: EndHandle, band: Band): string {
  const side = index === 1 ? 1 : -1
  if (!corner) {
    const farthest = Math.max((MAX_WIDTH - band.width) / 2, band.width / 2)
    return pathBetween(pointOn(band, 0, (side * MIN_WIDTH) / 2), pointOn(band, 0, side * farthest))
  }
  const across = line === role.coreTop ? band.width / 2 : -band.width / 2
  const farthest = Math.max((MAX_LENGTH - band.line.getLength()) / 2, band.reach[corner])
  return pathBetween(pointOn(band, 0, across), pointOn(band, -side * farthest, across))
}

const pathBetween = (a: GeomPoint, b: GeomPoint) => `M${a.x},${a.y} L${b.x},${b.y}`
