import { type _PosnBase, PosnCallout } from '../../../position'
import { type Outline, reachOf } from '../../../symbols/reach'
import type { DataRow } from '../../../symbols/rows'
import { initialTableTextSize } from '../../../symbols/table'
import {
  agentName,
  calloutBoxType,
  HandleBehavior,
  kvrMeta,
  role,
  strokePattern,
  svgAttr,
  terminatorStyle,
  terminatorType,
} from '../../../tenum'
import { GeomAlignRect } from '../../../utility/GeomAlignRect'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import type { Matrix } from '../../../utility/Matrix'
import { agentOf, registerShape } from '../../agents'
import { Rect } from '../../basic/closed/rect'
import { Line } from '../../basic/line'
import { constrainTextSize, scaleTextSize } from '../../basic/text/sizes'
import type { DragHandleDef } from '../../DragHandleDef'
import { readNumber } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinCore } from '../../mixins/_MixinCore'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { rotationHandleDef } from '../../mixins/rotationHandle'
import { movedBy } from '../../movedBy'
import { boxAround } from '../../partBoxes'
import { _ShapeBase } from '../../ShapeBase'
import type { DragOptions } from '../../types'
import { getViewFontSize } from '../../viewFontSize'
import { drawTable } from './draw'

/** Index of the handle that moves the table; that of the one that turns it is -1. */
const MOVE = 2
const HANDLE_MARK = '-grid-'

/** Set until the user moves or turns the table. */
const SELF_PLACED = 'selfPlaced'
/** The text size of the diagram when the table was made, until the user chooses one for the table. */
const USUAL_SIZE = 'usualTextSize'
const UP = { x: 0, y: 1 }

interface Surroundings {
  /** What the table must not cover. */
  outlines: readonly Outline[]
  /** The least distance of its middle from the start of the line. */
  distance: number
}

/** The data of a symbol as a table of names and values, with a line to the symbol's centre. */
export class GridCallout extends compose(_ShapeBase, _MixinCore, _MixinLifeCycle, _MixinLineStyle) {
  override version = 1
  /** The symbol hands them over with every refresh. */
  private rows: readonly DataRow[] = []

  private get leader(): Line {
    return agentOf(this.core, Line)
  }
  private get background(): Rect | undefined {
    const rect = this.getComponentAgent(role.calloutRect)
    return rect instanceof Rect ? rect : undefined
  }

  override initStart(): boolean {
    return this.initCoreMixin() && this.coreAgent instanceof Line
  }
  override initNew(): boolean {
    this.setMetadata(SELF_PLACED, true)
    this.setMetadata(kvrMeta.strokePattern, strokePattern.solid)
    this.setMetadata(kvrMeta.terminatorType, terminatorType.startOnly)
    this.setMetadata(kvrMeta.terminatorStyle, terminatorStyle.none)
    this.setMetadata(kvrMeta.calloutBoxType, calloutBoxType.box)
    return true
  }

  /** Until the user chooses them, its place and the size of its text follow from what it shows, and where. */
  show(rows: readonly DataRow[], ptStart: GeomPoint, findSurroundings: () => Surroundings): void {
    this.rows = rows
    this.leader.setPointStart(ptStart)
    if (!(this.getTextSize() > 0)) this.setMetadata(USUAL_SIZE, usualSize())
    const usual = this.getMetadata<number>(USUAL_SIZE)
    if (usual !== undefined) this.setShapeAttr(svgAttr.fontSize, initialTableTextSize(usual, rows.length))
    this.refreshNonCoreElements()
    if (this.isSelfPlaced()) this.keepClear(ptStart, findSurroundings())
  }
  private keepClear(start: GeomPoint, { outlines, distance }: Surroundings): void {
    const { width, height } = this.background!.getBox()
    const reach = reachOf(outlines, start, UP, width) + this.getTextSize() / 2
    const stop = movedBy(start, 0, Math.max(distance, reach + height / 2))
    if (this.getPointStop().isEqual(stop)) return
    this.leader.setPointStop(stop)
    this.refreshNonCoreElements()
  }
  /** From now on it keeps its place and its size. */
  settle(): void {
    this.setSelfPlaced(false)
    if (this.getMetadata(USUAL_SIZE)) this.removeMetadata(USUAL_SIZE)
  }
  private isSelfPlaced(): boolean {
    return this.getMetadata(SELF_PLACED) === true
  }
  private setSelfPlaced(isSelfPlaced: boolean): void {
    if (isSelfPlaced !== this.isSelfPlaced()) this.setMetadata(SELF_PLACED, isSelfPlaced)
  }
  override refreshNonCoreElements(): void {
    if (!this.rows.length) return
    drawTable(this.node, {
      rows: this.rows,
      leader: this.leader.getPosition(),
      rotation: this.getRotation(),
      size: this.getTextSize(),
      lineWidth: this.getLineWidth(),
    })
  }

  getTextSize(): number {
    return readNumber(this.node, svgAttr.fontSize)
  }
  setTextSize(size: number): void {
    if (this.getMetadata(USUAL_SIZE)) this.removeMetadata(USUAL_SIZE)
    this.setShapeAttr(svgAttr.fontSize, constrainTextSize(size))
    this.refreshNonCoreElements()
  }
  /** As far as the canvas allows. */
  adjustTextSize(factor: number): void {
    const size = this.getTextSize()
    this.setTextSize(scaleTextSize(size, factor))
    if (!this.checkConstraints()) this.setTextSize(size)
  }

  // ── Where it stands. After a change, the symbol has it drawn anew.

  getPointStop(): GeomPoint {
    return this.leader.getPointStop()
  }
  /** Takes the middle of the table along with a transform of the symbol. */
  follow(matrix: Matrix): void {
    this.leader.setPointStop(matrix.apply(this.getPointStop()))
  }
  /** Only the table turns. */
  override getRotation(): number {
    return this.background?.getRotation() ?? 0
  }
  setRotation(degrees: number): void {
    this.background?.setRotation(degrees)
  }
  override getUntransformedBoundingBox(): BoxLike | undefined {
    return boxAround([this.leader.getBoundingBox(), this.background?.getBoundingBox()])
  }
  override getPosition(): PosnCallout {
    return new PosnCallout({
      core: this.leader.getPosition(),
      rectangle: this.background?.getPosition(),
      isSelfPlaced: this.isSelfPlaced(),
    })
  }
  override setPosition(record: _PosnBase): void {
    const { core, rectangle, isSelfPlaced = false } = record as PosnCallout
    this.setSelfPlaced(isSelfPlaced)
    this.leader.setPosition(core)
    if (rectangle) this.background?.setPosition(rectangle)
  }

  /** The whole table is a handle. */
  override getDragHandleDefs(): DragHandleDef[] {
    const turning = this.background?.getDragHandleDefs().at(-1)?.ptUser
    if (!turning) return []
    const ptUser = this.getPointStop()
    const rAlign = new GeomRect(this.background?.getBox()).CenterAt(ptUser)
    const largeHandleAlign = new GeomAlignRect({ rAlign, rotateDeg: this.getRotation() })
    const behavior = HandleBehavior.shapeDrag
    return [
      this.createHandleDef(`${HANDLE_MARK}2`, { index: MOVE, behavior, ptUser, largeHandleAlign }),
      rotationHandleDef(this, turning, `${HANDLE_MARK}1`),
    ]
  }
  ownsHandle({ idHandle }: DragHandleDef): boolean {
    return idHandle?.includes(HANDLE_MARK) ?? false
  }
  followHandle({ index }: DragHandleDef, dx: number, dy: number, options: DragOptions): void {
    this.setSelfPlaced(false)
    if (index !== MOVE) {
      this.background?.dragHandleRotation(undefined, dx, dy, options)
      return
    }
    const stop = movedBy(this.getPointStop(), dx, dy)
    if (!options.suppressHandleSnap) stop.SnapPoint(this.leader.getPointStart())
    this.leader.setPointStop(stop)
  }
}

function usualSize(): number {
  kavri.diagramManager.ensureDefaultTextHeight()
  return getViewFontSize() ?? kavri.diagramManager.getDefaultTextSize() ?? 0
}

registerShape(agentName.gridCallout, GridCallout)
