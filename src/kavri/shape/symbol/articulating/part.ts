import { type _PosnBase, PosnJointedPart } from '../../../position'
import type { PartTurn } from '../../../symbols/aspects'
import {
  dragJoint,
  frameForChildren,
  handlePoint,
  isHinged,
  type Joint,
  placeJoint,
} from '../../../symbols/joints'
import { agentName, kvrMeta, svgAttr } from '../../../tenum'
import { type BoxLike, GeomRect } from '../../../utility/GeomRect'
import { type AffineMatrix, Matrix } from '../../../utility/Matrix'
import { parseToGeomPoint } from '../../../utility/Utility'
import { composeTransformMatrixAttr } from '../../../utility/UtilityMath'
import { registerShape } from '../../agents'
import type { DragHandleDef } from '../../DragHandleDef'
import { writeAttributes } from '../../elements'
import { asLinearPart } from '../../roles'
import { refreshMembers } from '../group/members'
import { KeyedPart } from './keyed'

/** One piece of a multi-part symbol, around a cluster or a linear symbol. Its joint says where it lies. */
export class JointedPart extends KeyedPart {
  override version = 2
  /** The container links the parts; all lie side by side in it. */
  logicalParent: JointedPart | undefined
  logicalChildren: JointedPart[] = []

  getParentKey(): number | undefined {
    return this.readNumber(kvrMeta.parentKey)
  }
  /** Itself, and then all that hangs from it. */
  withDescendants(): JointedPart[] {
    return [this, ...this.logicalChildren.flatMap((child) => child.withDescendants())]
  }

  // ── Where it lies. `box` is the transform of the controlling box.

  private getJoint(): Joint {
    const { rotation, scale } = this.getTurn()
    return {
      pin: parseToGeomPoint(this.getMetadata(kvrMeta.ptPin)),
      handle: parseToGeomPoint(this.getMetadata(kvrMeta.ptHandle)),
      edgeToPin: Math.max(0, this.readNumber(kvrMeta.edgeToPin) ?? 0),
      edgeToHandle: Math.max(0, this.readNumber(kvrMeta.edgeToHandle) ?? 0),
      rotation,
      scale,
    }
  }
  private readNumber(key: string): number | undefined {
    const value = this.getMetadata(key)
    return typeof value === 'number' && Number.isFinite(value) ? value : undefined
  }

  private getFrame(box: Matrix, joints = AS_PLACED): Matrix {
    const parent = this.logicalParent
    return parent && isHinged(this.getJoint())
      ? frameForChildren(parent.getFrame(box, joints), joints(parent.getJoint()))
      : box
  }
  computeTransformMatrix(box: Matrix): Matrix {
    return placeJoint(this.getFrame(box), this.getJoint())
  }
  /** Where it lies in the coordinates of the symbol's box when no part is turned, but stretched as it is. */
  computeStraightMatrix(): Matrix {
    return placeJoint(this.getFrame(Matrix.identity, STRAIGHT), STRAIGHT(this.getJoint()))
  }
  getDrawnRect(): GeomRect {
    return new GeomRect(this.getUntransformedBoundingBox())
  }

  /** What another aspect of the symbol takes over. A linear part is never scaled: its axis becomes longer. */
  getTurn(): PartTurn {
    const scale = this.readNumber(kvrMeta.scale) ?? 1
    return {
      key: this.getKey(),
      rotation: this.readNumber(kvrMeta.rotation) ?? 0,
      scale: scale > 0 && scale !== 1 && !asLinearPart(this.core) ? scale : 1,
    }
  }
  /** False for a part that hangs nowhere. */
  setTurn({ rotation, scale }: PartTurn): boolean {
    if (!this.logicalParent || !isHinged(this.getJoint())) return false
    this.setMetadata(kvrMeta.rotation, rotation || undefined)
    this.setMetadata(kvrMeta.scale, scale === 1 ? undefined : scale)
    return true
  }
  refreshPlacement(box: Matrix): void {
    this.writeTransform(this.computeTransformMatrix(box))
    refreshMembers(this.node)
  }
  override offset(dx: number, dy: number): void {
    this.writeTransform(Matrix.translation(dx, dy).multiply(this.getTransformMatrix()))
  }
  private writeTransform(matrix: Matrix): void {
    const transform = composeTransformMatrixAttr(matrix)
    if (!/NaN|Infinity/.test(transform)) writeAttributes(this.node, { transform })
  }

  override getUntransformedBoundingBox(): BoxLike | undefined {
    return this.coreAgent.getUntransformedBoundingBox()
  }

  override getPosition(): PosnJointedPart {
    return new PosnJointedPart({
      transform: this.node.getAttribute(svgAttr.transform),
      joint: Object.fromEntries(DRAGGED.map((key) => [key, this.getMetadata(key)])),
      core: asLinearPart(this.core)?.getPosition(),
    })
  }
  override setPosition(record: _PosnBase): void {
    const { transform, joint, core } = record as PosnJointedPart
    writeAttributes(this.node, { transform })
    for (const key of DRAGGED) if (joint[key] !== this.getMetadata(key)) this.setMetadata(key, joint[key])
    if (core) this.coreAgent.setPosition(core)
  }

  dragHandleDefsAdd(handles: DragHandleDef[]): void {
    const point = handlePoint(this.getTransformMatrix(), this.getJoint())
    handles.push(...this.keyedHandleDef(point, handles.length))
  }
  /** Turns it after its handle, which has moved that far. A root can't be turned against the box. */
  followHandle(box: Matrix, dx: number, dy: number, canStretch: boolean): void {
    const joint = this.getJoint()
    if (!this.logicalParent || !isHinged(joint)) return
    const { rotation, scale, target } = dragJoint(this.getFrame(box), joint, dx, dy)
    this.setMetadata(kvrMeta.rotation, rotation)
    if (!canStretch || !scale) return
    const linear = asLinearPart(this.core)
    if (!linear) this.setMetadata(kvrMeta.scale, scale)
    else if (box.determinant) {
      const end = this.computeTransformMatrix(box).inverse().apply(target)
      this.setMetadata(kvrMeta.ptHandle, end.toString())
      linear.stretchTo(end)
    }
  }

  override getSelectionMarksShape(): SVGElement | undefined {
    return this.getRectSelectionMarksShape()
  }
  override cloneAsTopLevelShape(matrix: AffineMatrix): SVGElement | undefined {
    return this.coreAgent.cloneAsTopLevelShape(Matrix.from(matrix).multiply(this.getTransformMatrix()))
  }
}

const AS_PLACED = (joint: Joint): Joint => joint
const STRAIGHT = (joint: Joint): Joint => ({ ...joint, rotation: 0 })

/** What a drag of the handle changes. */
const DRAGGED = [kvrMeta.rotation, kvrMeta.scale, kvrMeta.ptHandle]

registerShape(agentName.articulatingNode, JointedPart)
