/*
 * Lets a decorated shape behave like the single geometry element at its centre. Drawing, dragging,
 * transforming, state and notifications are forwarded to the agent of that element, and the
 * answers come back unchanged in nearly the same form. Methods that alter the geometry, such as
 * dragHandle, rotate and setPosition, then call refreshNonCoreElements so that the decoration
 * follows. The forwarding relies on the core field, so initCoreMixin has to find the core before
 * any of it is used.
 */
import type { _PosnBase } from '../../position'
import { DrawStatus, type FlipType, role, svgAttr, type TransformType } from '../../tenum'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { GeomRect } from '../../utility/GeomRect'
import type { GeomSize } from '../../utility/GeomSize'
import type { AffineMatrix } from '../../utility/Matrix'
import { getComponent } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import type { DragHandleDef } from '../DragHandleDef'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import type { ClickTarget, DragOptions, DrawEvent, ShapeAgent, ShapeState, ShapeTransaction } from '../types'

/** A shape that is made around one geometry element, its core, and decorates it. */
export interface WithCore {
  core: SVGElement
  readonly coreAgent: ShapeAgent
  /** Finds the core; false when there is none. */
  initCoreMixin(): boolean
  /** After the core has changed: text, arrowheads and the like follow it. */
  refreshNonCoreElements(): void
  deleteComponent(role: string): void
  /** A copy of the whole shape whose core is placed by the matrix, with its line as thick as it then looks. */
  cloneAroundCore(matrix: AffineMatrix): SVGElement | undefined
  /** A dimension of the core, such as "width"; nothing when the core has no such. */
  getDimension(name: string): number | undefined
  setDimension(name: string, value: number): void
  onChangeUndo(): boolean
  onChangeRedo(): boolean
}

export const _MixinCore = mixin<WithCore, _ShapeBase>([], (Base) => {
  abstract class Core extends Base implements WithCore {
    /**
     * Only declared, so no field is created here; under define semantics a real one would be reset
     * to undefined after the base constructor has run.
     */
    declare core: SVGElement

    /**
     * Asked for anew on each access, so that once core points to another element the forwarding
     * methods reach that element's agent.
     */
    get coreAgent(): ShapeAgent {
      return agentOf(this.core)
    }

    /**
     * When no core is found the field stays as it was, and the caller must take false as a sign
     * not to use the forwarding methods.
     */
    initCoreMixin() {
      const core = this.getComponent(role.core)
      if (core) this.core = core
      return !!core
    }

    /**
     * The text method is optional: a shape without it has nothing to update here. A shape with
     * further decoration can extend this method, and the forwarding methods will then refresh that
     * too.
     */
    refreshNonCoreElements() {
      this.refreshTextPlacement?.()
    }

    deleteComponent(role: string) {
      this.getComponent(role)?.remove()
    }

    /**
     * An unknown name yields undefined, because the reader is called only on a pair that was
     * found.
     */
    getDimension(name: string) {
      return this.findDimension(name)?.[0]()
    }
    /**
     * An unknown name is ignored without a refresh. After a known one is written the decoration is
     * refreshed, since the core may have a new size.
     */
    setDimension(name: string, value: number) {
      const dimension = this.findDimension(name)
      if (!dimension) return
      dimension[1](value)
      this.refreshNonCoreElements()
    }
    /**
     * A dimension is a pair of functions, the reader at index 0 and the writer at index 1. The
     * own-property test keeps inherited names such as "toString" from being taken for dimensions,
     * and a core that offers none is treated as having an empty set.
     */
    private findDimension(name: string) {
      const dimensions = this.coreAgent.getDimensions() ?? {}
      return Object.hasOwn(dimensions, name) ? dimensions[name] : undefined
    }

    override drawStart(pt: GeomPoint) {
      this.coreAgent.drawStart(pt)
    }
    override drawOnMouseDown(event: DrawEvent) {
      const result = this.coreAgent.drawOnMouseDown(event)
      this.refreshNonCoreElements()
      return result
    }
    override drawOnMouseMove(ptStart: GeomPoint, event: DrawEvent) {
      // The core moves first, then newShapeDrawTo gets the start and the current pointer position,
      // and the decoration comes last so that it sees the effect of both.
      const result = this.coreAgent.drawOnMouseMove(ptStart, event)
      this.newShapeDrawTo(ptStart, event.kavriUserPt)
      this.refreshNonCoreElements()
      return result
    }
    override drawOnMouseUp(ptStart: GeomPoint, event: DrawEvent) {
      const result = this.coreAgent.drawOnMouseUp(ptStart, event)
      // Only a release that completes the drawing updates the rest of the shape; with another
      // status the result is just passed on.
      if (result === DrawStatus.COMPLETE) {
        this.newShapeDrawTo(ptStart, event.kavriUserPt)
        this.refreshNonCoreElements()
      }
      return result
    }
    override drawDelete() {
      const result = this.coreAgent.drawDelete()
      this.refreshNonCoreElements()
      return result
    }
    override drawUndo() {
      const result = this.coreAgent.drawUndo()
      this.refreshNonCoreElements()
      return result
    }
    override drawFinish() {
      const hasFinished = this.coreAgent.drawFinish()
      this.refreshNonCoreElements()
      return hasFinished
    }
    override drawComplete() {
      this.coreAgent.drawComplete()
    }

    override getPosition() {
      return this.coreAgent.getPosition()
    }
    override setPosition(record: _PosnBase) {
      this.coreAgent.setPosition(record)
      this.refreshNonCoreElements()
    }
    override getState() {
      return this.coreAgent.getState()
    }
    override setState(state: ShapeState | undefined) {
      this.coreAgent.setState(state)
    }

    /**
     * The handles come from the core through getDragHandleDefs, so their drags go back to the same
     * agent, which knows what they mean.
     */
    override dragHandle(
      preDragPosition: _PosnBase | undefined,
      handle: DragHandleDef,
      dx: number,
      dy: number,
      options: DragOptions,
    ) {
      this.coreAgent.dragHandle(preDragPosition, handle, dx, dy, options)
      this.refreshNonCoreElements()
    }
    override rotate(angleDeg: number, ptPivot?: GeomPoint) {
      this.coreAgent.rotate(angleDeg, ptPivot)
      this.refreshNonCoreElements()
    }
    override flip(direction: FlipType) {
      // The question goes to the shape and not straight to the core, so a subclass that overrides
      // canFlip can refuse the flip even where the core would allow it.
      if (this.canFlip()) this.coreAgent.flip(direction)
      this.refreshNonCoreElements()
    }
    override startTransform(kind: TransformType, arg?: unknown) {
      return this.coreAgent.startTransform(kind, arg)
    }
    override endTransform() {
      this.coreAgent.endTransform()
    }
    /** Copies only the core. */
    override cloneTransformed(matrix: AffineMatrix) {
      return this.coreAgent.cloneTransformed(matrix)
    }

    /**
     * Works on a clone, leaving this shape as it is. The transformed core is made first, so that a
     * core which cannot be transformed ends the method before the whole shape is copied.
     */
    cloneAroundCore(matrix: AffineMatrix) {
      const core = this.coreAgent.cloneTransformed(matrix)
      if (!core) return undefined
      const copy = this.clone()
      // The clone still holds a core in the old place; the transformed one takes its position
      // among the children, which keeps the painting order.
      getComponent(copy, role.core)?.replaceWith(core)
      // The effective width may come from an ancestor that the copy will not have. It is written
      // on the copy itself, and only then does transformStrokeWidth adapt it to the matrix.
      const width = this.getEffectiveAttribute(svgAttr.strokeWidth)
      if (width) copy.setAttribute(svgAttr.strokeWidth, width)
      agentOf(copy).transformStrokeWidth(matrix)
      return copy
    }

    override getCanvasConstrainedOffset(offset: GeomSize, box: GeomRect) {
      return this.coreAgent.getCanvasConstrainedOffset(offset, box)
    }

    override getDragHandleDefs() {
      return this.coreAgent.getDragHandleDefs()
    }
    override getActionButtonDefs() {
      return this.coreAgent.getActionButtonDefs()
    }
    /** Without line attributes of its own, so that it looks like all selection marks. */
    override getSelectionMarksShape(arg?: unknown) {
      const marks = this.coreAgent.getSelectionMarksShape(arg)
      marks?.removeAttribute('class')
      // The core may have no marks to give, so undefined is passed through without asking for an
      // agent.
      if (marks) agentOf(marks).removeStrokeAttributes()
      return marks
    }

    override getRotation() {
      return this.coreAgent.getRotation()
    }
    override canFlip() {
      return this.coreAgent.canFlip()
    }
    override canCrop() {
      return this.coreAgent.canCrop()
    }
    override canScale() {
      return this.coreAgent.canScale()
    }
    override isCloneable() {
      return this.coreAgent.isCloneable()
    }

    override transactionPending(transaction: ShapeTransaction) {
      this.coreAgent.transactionPending(transaction)
    }
    override onShapeWillArrange(layer: SVGElement, activity: string) {
      this.coreAgent.onShapeWillArrange(layer, activity)
    }
    /**
     * The hook is optional on the core's agent; a core without it counts as having succeeded. The
     * same holds for redo.
     */
    override onChangeUndo() {
      return this.coreAgent.onChangeUndo?.() ?? true
    }
    override onChangeRedo() {
      return this.coreAgent.onChangeRedo?.() ?? true
    }
    override notifyDragStart(clickTarget?: ClickTarget) {
      this.coreAgent.notifyDragStart(clickTarget)
    }
    override notifyMultiSelect() {
      this.coreAgent.notifyMultiSelect()
    }
    override notifySelected() {
      this.coreAgent.notifySelected()
    }
    override notifyUnselected() {
      this.coreAgent.notifyUnselected()
    }
    override notifyMouseUp(event: DrawEvent) {
      return this.coreAgent.notifyMouseUp(event)
    }
    override notifyPropertyDialogShow(shown: boolean) {
      return this.coreAgent.notifyPropertyDialogShow(shown)
    }
  }
  return Core
})
