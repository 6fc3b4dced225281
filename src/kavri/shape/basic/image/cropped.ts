/*
 * Gives a picture its crop mode and keeps its visible rectangle in step with selection, undo,
 * storing and dragging. PictureParts holds the crop rectangle and knows whether cropping is going
 * on; this class decides when to start or stop and updates the wrapper's text, marks and handles
 * to match. Positions and states both carry the crop rectangle, so a drag can return to where it
 * was at the press. Cropping begins with activateCropMode and ends when the picture is unselected,
 * added, stored or restored.
 */
import { kavri } from '../../../kavri'
import { type _PosnBase, PosnTransform } from '../../../position'
import { HandleBehavior, svgAttr } from '../../../tenum'
import { GeomPoint } from '../../../utility/GeomPoint'
import type { BoxLike, GeomRect } from '../../../utility/GeomRect'
import { agentOf, hasAgent } from '../../agents'
import { toBox } from '../../base/box'
import type { DragHandleDef } from '../../DragHandleDef'
import { compose } from '../../mixin'
import { _MixinActionButtonRect } from '../../mixins/_MixinActionButtonRect'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import type { WithText } from '../../mixins/_MixinText'
import { _MixinTransformMatrix } from '../../mixins/_MixinTransformMatrix'
import { _MixinTransparency } from '../../mixins/_MixinTransparency'
import { _ShapeBase } from '../../ShapeBase'
import type { ActionButtonDefs, DragOptions, ShapeAgent } from '../../types'
import { dragCropRect } from './cropDrag'
import { PictureParts } from './parts'

/** Pixels that a crop rectangle keeps in each direction. */
const MINIMUM_PIXELS = 50

interface CropState {
  isCropInProgress: boolean
  cropMaskRect: GeomRect
}

const Base = compose(
  _ShapeBase,
  _MixinTransformMatrix,
  _MixinTransparency,
  _MixinActionButtonRect,
  _MixinLifeCycle,
)

/** A picture that the user can crop. While that goes on, the whole picture is shown. */
export abstract class CroppedPicture extends Base {
  protected readonly parts = new PictureParts(this.node)

  get isCropInProgress(): boolean {
    return this.parts.isCropping()
  }
  /**
   * The agent of the parent element, or undefined where the parent has none. Text is optional too,
   * hence the chained question marks in the callers.
   */
  protected get wrapper(): (ShapeAgent & Partial<WithText>) | undefined {
    const parent = this.node.parentElement
    return hasAgent(parent) ? agentOf(parent) : undefined
  }
  /**
   * Selection is asked for by the id of the top-level shape, which need not be this node.
   */
  private isSelected(): boolean {
    return kavri.diagramManager.isShapeSelected(this._getTopLevelShapeId())
  }

  getCropMaskRectGeometry(): GeomRect {
    return this.parts.getCropRect()
  }
  override getControllingRect(): GeomRect {
    return this.parts.getCropRect()
  }
  /**
   * While cropping, the box is that of the whole picture, though getControllingRect stays with the
   * crop rectangle.
   */
  override getUntransformedBoundingBox(): BoxLike {
    return toBox(this.isCropInProgress ? this.parts.getPictureRect() : this.parts.getCropRect())
  }

  override canCrop(): boolean {
    return true
  }
  override isCloneable(): boolean {
    return !this.isCropInProgress
  }
  override getActionButtonDefs(): ActionButtonDefs | undefined {
    return this.isCropInProgress ? undefined : this.getActionButtonDefsRect()
  }

  override activateCropMode(): void {
    this.startCropping(this.parts.getCropRect())
    this.wrapper?.selectionMarksRefresh()
    this.refreshHandles()
  }
  /**
   * The wrapper's text is made invisible but stays in the document; stopCropping removes the
   * opacity again and has the text placed anew for the final rectangle.
   */
  private startCropping(crop: GeomRect): void {
    this.parts.startCropping(crop)
    this.wrapper?.getTextChild?.()?.setAttribute(svgAttr.opacity, '0')
  }
  private stopCropping(crop?: GeomRect): void {
    this.parts.stopCropping(crop)
    this.wrapper?.getTextChild?.()?.removeAttribute(svgAttr.opacity)
    this.wrapper?.refreshTextPlacement?.()
  }
  /**
   * The two modes have different sets of handles, so the old set goes before the new one is drawn.
   */
  protected refreshHandles(): void {
    this.dragHandlesHide()
    this.dragHandlesRefresh()
  }

  override notifyUnselected(): void {
    if (this.isCropInProgress) this.stopCropping()
  }
  /** A copy that was taken while the picture was being cropped. */
  override notifyAdded(): void {
    if (this.isCropInProgress) this.stopCropping()
  }

  /** Ends the cropping, and keeps the picture selected. */
  override notifyStoring(): void {
    if (!this.isCropInProgress) return
    const id = this._getTopLevelShapeId()
    // Unselecting ends the cropping by way of notifyUnselected, and selecting again brings back
    // the normal handles. Without the check above, each store would disturb the selection of
    // pictures that are not being cropped.
    kavri.diagramManager.shapeUnselectById(id)
    kavri.diagramManager.shapeSelectById(id)
  }
  override beforeStore(): void {
    if (this.isCropInProgress) this.parts.stopCropping()
  }

  override getState(): CropState {
    return { isCropInProgress: this.isCropInProgress, cropMaskRect: this.parts.getCropRect() }
  }
  /** After an undo the cropping is over. */
  override setState(state: object | undefined): void {
    // The rectangle comes from the state being restored, so the picture shows the crop of that
    // state and not the one being dragged.
    if (this.isCropInProgress) this.stopCropping((state as CropState | undefined)?.cropMaskRect)
    if (!this.isSelected()) return
    this.wrapper?.selectionMarksRefresh()
    this.refreshHandles()
  }

  override getPosition(): PosnTransform {
    return new PosnTransform({ transform: this.node.getAttribute(svgAttr.transform), ...this.getState() })
  }
  override setPosition(record: _PosnBase): void {
    super.setPosition(record)
    // A record without a crop rectangle stands for the uncropped picture.
    const { isCropInProgress, cropMaskRect = this.parts.getPictureRect() } = record as PosnTransform
    const selected = this.isSelected()
    // Cropping resumes only for a selected picture, because losing the selection is what ends it.
    // A record taken during cropping therefore just sets the rectangle of an unselected picture.
    if (isCropInProgress && selected) this.startCropping(cropMaskRect)
    else if (this.isCropInProgress) this.stopCropping(cropMaskRect)
    else if (cropMaskRect.isNotEqual(this.parts.getCropRect())) this.parts.showCropped(cropMaskRect)
    if (selected) this.dragHandlesRefresh()
  }

  override getDragHandleDefs(): DragHandleDef[] {
    const defs = super.getDragHandleDefs()
    if (!this.isCropInProgress) return defs
    const handles = defs.filter(({ behavior }) => behavior !== HandleBehavior.rotate)
    for (const handle of handles) this.makeCropHandle(handle)
    return handles
  }
  /** The arms of a corner handle point into the picture, also when it is turned or mirrored. */
  private makeCropHandle(handle: DragHandleDef): void {
    const isCorner = handle.behavior === HandleBehavior.resizeProportional
    handle.behavior = isCorner ? HandleBehavior.cropProportional : HandleBehavior.cropNonProportional
    // The fallback turns minus zero into plain zero.
    handle.rotationDeg = -this.getRotation() || 0
    if (!isCorner || !this.isFlipped()) return
    // Mirroring swaps the directions of the arms, so corners need a quarter turn. At a rotation of
    // 180, "lt" and "rb" get -180 - 90 = -270, the other two -180 + 90 = -90.
    handle.rotationDeg += this._IsHandleOneOf(handle.idHandle, ['lt', 'rb']) ? -90 : 90
  }
  isFlipped(): boolean {
    return this.getTransformMatrix().determinant < 0
  }

  override dragHandle(
    start: _PosnBase | undefined,
    handle: DragHandleDef,
    dx: number,
    dy: number,
    options: DragOptions,
  ): void {
    if (this.isCropInProgress) this.cropImage(start, handle, dx, dy)
    else super.dragHandle(start, handle, dx, dy, options)
  }

  cropImage(start: _PosnBase | undefined, { idHandle = '' }: DragHandleDef, dx: number, dy: number): void {
    // Must be read before setPosition, which puts back the rectangle of the press. dragCropRect
    // falls back on this one when the new rectangle would be too small.
    const previous = this.parts.getCropRect()
    if (start) this.setPosition(start)
    const matrix = this.getTransformMatrix()
    // Subtracting the mapped origin removes the translation, leaving a pure displacement in the
    // picture's own coordinates.
    const origin = matrix.inverse().apply({ x: 0, y: 0 })
    const { x, y } = matrix.inverse().apply({ x: dx, y: dy })
    // The minimum is fixed on the screen, so it is divided by the scale of each axis below. At one
    // unit per pixel and a horizontal scale of 2, the width may not fall below 50 / 2 = 25.
    const minimum = MINIMUM_PIXELS * kavri.diagramManager.getUserUnitsPerPixel()
    const rect = dragCropRect({
      start: this.parts.getCropRect(),
      previous,
      picture: this.parts.getPictureRect(),
      handle: idHandle.slice(-2),
      drag: new GeomPoint(x - origin.x, y - origin.y),
      minimum: {
        width: minimum / Math.hypot(matrix.a, matrix.b),
        height: minimum / Math.hypot(matrix.c, matrix.d),
      },
    })
    this.parts.setCropRect(rect)
  }
}
