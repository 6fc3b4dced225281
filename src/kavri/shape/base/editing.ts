import { kavri } from '../../kavri'
import type { _PosnBase } from '../../position/_PosnBase'
import { DrawStatus, type LayerName, layerName, role, shapeArrangeActivity, shapeOrder } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomSize } from '../../utility/GeomSize'
import { getMinimumStandardUnits } from '../../utility/Measurement'
import { getTopLevelShape } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import type { DragHandleDef } from '../DragHandleDef'
import type {
  ClickTarget,
  DragOptions,
  DrawEvent,
  DrawResult,
  LayerAgent,
  ShapeCommand,
  ShapeTransaction,
} from '../types'
import { Marks } from './marks'

/** Drawing a new shape, dragging it, and what the editor tells it meanwhile. */
export abstract class Editing extends Marks {
  /** Answers whether drawing at the point would continue this kind of shape; `marks` are then shown. */
  preDrawQueryResumeAtPoint(_pt: GeomPoint, _marks: SVGElement[]): boolean {
    return false
  }
  /** The shape that drawing from the point continues. */
  preDrawShapeResumeAtPoint(_pt: GeomPoint, _marks: SVGElement[]): SVGElement | undefined {
    return undefined
  }
  drawNewShapeInit(_arg?: unknown): void {}
  drawStart(_pt: GeomPoint): void {}
  drawOnMouseDown(_event: DrawEvent): DrawResult {
    return DrawStatus.CONTINUE
  }
  drawOnMouseMove(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    this.newShapeDrawTo(ptStart, event.kavriUserPt)
    return DrawStatus.CONTINUE
  }
  /** A shape that is too short to be meant is given up. */
  drawOnMouseUp(ptStart: GeomPoint, event: DrawEvent): DrawResult {
    if (ptStart.distance(event.kavriUserPt) < getMinimumStandardUnits()) return DrawStatus.CANCEL
    this.newShapeDrawTo(ptStart, event.kavriUserPt)
    return DrawStatus.COMPLETE
  }
  /** The Escape key: shapes drawn point by point drop their last one. */
  drawDelete(): DrawResult {
    return DrawStatus.CONTINUE
  }
  drawOnZoomPan(_a?: unknown, _b?: unknown): void {}
  /** An arrow key while drawing. */
  drawOnNudge?(signX: number, signY: number): void
  newShapeDrawTo(_ptStart: GeomPoint, _pt: GeomPoint): void {}
  drawComplete(): void {}
  drawResume(_event: DrawEvent): DrawResult {
    return DrawStatus.CANCEL
  }
  drawResumeCancel(_savedCopy: SVGElement): void {}
  drawResumeComplete(_savedCopy: SVGElement): ShapeCommand[] | undefined {
    return undefined
  }
  mustSelectAfterDraw(): boolean {
    return this.getComponentAgent(role.core)?.mustSelectAfterDraw() ?? true
  }

  /** `step` is the move since the last call, `total` that since the press. */
  dragShape(
    step: GeomSize,
    _total: GeomSize,
    _preDragPosition: _PosnBase | undefined,
    _final: boolean,
    _multiple: boolean,
  ): void {
    this.offset(step.cx, step.cy)
  }
  /** `dx` and `dy` are the move of the handle since the press. */
  dragHandle(
    _preDragPosition: _PosnBase | undefined,
    _handle: DragHandleDef,
    _dx: number,
    _dy: number,
    _options: DragOptions,
  ): void {}
  /** What a drag with the Ctrl key copies, when it isn't the shape itself. */
  getDragCloneItem(_pt: GeomPoint): string | undefined {
    return undefined
  }

  getParentLayerName(): LayerName | undefined {
    const parent = this.node.parentElement
    return parent ? agentOf<LayerAgent>(parent).getLayerName() : undefined
  }

  /** Adds the commands that delete the shape, and what can't stay without it. */
  deletionCommandsPrepare(commands: ShapeCommand[]): void {
    if (commands.some((command) => command.svgShape === this.node)) return
    const { diagramManager, command } = kavri
    commands.push(
      new command.ShapeDelete({
        svgShape: this.node,
        idShape: this.getId(),
        idNextShape: diagramManager.getShapeIdNextShape(this.node),
        bSelected: diagramManager.isShapeSelected(this.getId()),
        layerName: this.getParentLayerName(),
      }),
    )
  }

  onShapeWillArrange(layer: SVGElement, activity: string): void {
    const shape = getTopLevelShape(this.node)
    if (!shape) return
    const agent = agentOf(shape)
    if (activity === shapeArrangeActivity.bringToFront) agent.setOrderGroup(shapeOrder.defaultOrder)
    if (activity !== shapeArrangeActivity.sendToBack) return
    const inStructures = agentOf<LayerAgent>(layer).getLayerName() === layerName.structures
    const behindSymbols = inStructures && agent.canBeInsideStructure()
    agent.setOrderGroup(behindSymbols ? shapeOrder.structure + 1 : shapeOrder.bottomMost)
  }

  /** After an attribute command on the shape: dependent changes join the list. */
  onShapeChangeAttribute(_commands: ShapeCommand[]): void {}
  transactionPending(_transaction: ShapeTransaction): void {}
  transactionAborted(): void {}

  notifySelected(): void {}
  notifyUnselected(): void {}
  notifyMultiSelect(): void {}
  /** A click on the selected shape; true when the shape used it. */
  notifyMouseUp(_event: DrawEvent): boolean {
    return false
  }
  notifyMouseDblClick(_event: DrawEvent): boolean {
    return false
  }
  /** True when the selection must be shown anew. */
  notifyPropertyDialogShow(_shown: boolean): boolean {
    return false
  }
  notifyDragStart(_clickTarget?: ClickTarget): void {}
  notifyDragDropStart(): void {}
  notifyDragDropStop(): void {}
  /** After a paste or a drop. */
  notifyAdded(_flag?: boolean): void {}
}
