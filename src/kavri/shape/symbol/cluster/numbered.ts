/*
 * Ties the size of a cluster's core to its text for as long as automatic numbering is on. The flag
 * lives in the metadata; adding the shape, finishing its drawing or switching the flag on asks the
 * diagram manager for the number. A text handed in as a number, or a new text size, leads to
 * sizeToText, which measures the text and resizes the core about its centre. Any other text clears
 * the flag, after which the core keeps its size and the full set of handles returns.
 */
import { kavri } from '../../../kavri'
import { HandleBehavior, kvrMeta } from '../../../tenum'
import { parseBoolean } from '../../../utility/Utility'
import type { DragHandleDef } from '../../DragHandleDef'
import { getNumberAppearance } from '../../viewFontSize'
import { LabelledCluster } from './labelled'

/** The widest that the frame of a number may be for its height. */
const ASPECT = 1.5

/** Clusters that number themselves, and fit their core to the number. */
export abstract class NumberedCluster extends LabelledCluster {
  override getAutoNumber(): boolean {
    return this.getMetadata<boolean>(kvrMeta.autoNumber) ?? false
  }
  /** Turned off, the number goes. */
  setAutoNumber(value: unknown): void {
    const on = parseBoolean(value)
    this.setMetadata(kvrMeta.autoNumber, on)
    if (on) this._updateAutoNumber()
    else super.setTextContent('')
  }
  _updateAutoNumber(): void {
    kavri.diagramManager.updateAutoNumberedShapeText(this)
  }
  _initializeAutoNumberAppearance(): void {
    const { textSize, lineWidth } = getNumberAppearance()
    this.setTextSize(textSize)
    this.setLineWidth(lineWidth)
  }

  override notifyAdded(isFirstTime?: boolean): void {
    super.notifyAdded(isFirstTime)
    if (!this.getAutoNumber()) return
    this._updateAutoNumber()
    // Only for the first time, so that a shape added again keeps the text size and line width it
    // has.
    if (isFirstTime) this._initializeAutoNumberAppearance()
  }
  override drawComplete(): void {
    super.drawComplete()
    if (!this.getAutoNumber()) return
    this._updateAutoNumber()
    this._initializeAutoNumberAppearance()
    this.selectionMarksRefresh()
    this.dragHandlesRefresh()
  }

  /** Whoever types over a number ends the numbering. */
  override setTextContent(text: string, fromNumbering?: unknown): void {
    // Strictly true: any other second argument counts as typed text.
    const isNumber = fromNumbering === true
    const endsNumbering = !isNumber && this.getAutoNumber()
    // Cleared before the text is written, but after endsNumbering has read the flag, which still
    // decides about the handles.
    if (endsNumbering) this.setMetadata(kvrMeta.autoNumber, false)
    super.setTextContent(text)
    if (isNumber) this.sizeToText()
    if (endsNumbering && kavri.diagramManager.isShapeSelected(this.getId())) this.dragHandlesRefresh()
  }
  override setTextSize(size: number, role?: string): void {
    super.setTextSize(size, role)
    if (this.getAutoNumber()) this.sizeToText()
  }
  override adjustTextSize(factor: number, role?: string): void {
    super.adjustTextSize(factor, role)
    if (this.getAutoNumber()) this.sizeToText()
  }

  /** A number's frame has the size that the number needs: it can only be turned. */
  override getDragHandleDefs(): DragHandleDef[] {
    const defs = super.getDragHandleDefs()
    return this.getAutoNumber() ? defs.filter(({ behavior }) => behavior === HandleBehavior.rotate) : defs
  }

  /** Fits the core around the text; its centre stays. */
  sizeToText(): void {
    const text = this.getTextAgent()
    const box = text?.getUntransformedBoundingBox()
    if (!text?.getTextContent() || !box) return
    // With line width 2 and text size 12 the margin is 1 + 3 = 4, so a text box of 20 by 12 asks
    // for 24 by 16, or for a side of 24.
    const margin = this.getLineWidth() / 2 + text.getTextSize() / 4
    // Read before the resizing, which may shift the centre.
    const center = this.inner.getCenter()
    this.resizeCore(box.width + margin, box.height + margin, Math.max(box.width, box.height) + margin)
    this.inner.centerShapeAt(center)
    this.refreshNonCoreElements()
  }
  /**
   * A core with a radius gets half the side, one without a height gets the side as its width, and
   * the rest get both measures with neither above 1.5 times the other. Asked for 40 by 16 it
   * becomes 40 by 26.7; asked for 10 by 16 it becomes 24 by 16.
   */
  private resizeCore(width: number, height: number, side: number): void {
    const dimensions = this.inner.getDimensions() ?? {}
    if (dimensions.radius) {
      dimensions.radius[1](side / 2)
    } else if (!dimensions.height) {
      dimensions.width?.[1](side)
    } else {
      dimensions.width?.[1](Math.max(width, ASPECT * height))
      dimensions.height[1](Math.max(height, width / ASPECT))
    }
  }
}
