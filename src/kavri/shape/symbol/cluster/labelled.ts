/*
 * Decides who holds the text of a cluster: at the centre position the inner shape does, otherwise
 * the cluster itself. The text methods ask for the position on each call, so a change of position
 * also changes where the next read or write lands. A move between the two owners therefore copies
 * the look of the text, drops the old element, stores the position and writes the look back, in
 * that order. Changes of alignment and line width end in a refresh of the parts outside the core.
 */
import {
  clusterTextPosition,
  kvrMeta,
  role as roles,
  type TextHorizontalAlign,
  type TextVerticalAlign,
  textHorizontalAlign,
  textVerticalAlign,
} from '../../../tenum'
import type { GeomAlignRect } from '../../../utility/GeomAlignRect'
import { GeomRect } from '../../../utility/GeomRect'
import { placeOnPerimeter } from '../../mixins/perimeterText'
import { getViewFontSize } from '../../viewFontSize'
import { ClusterBase } from './base'

const INSIDE = clusterTextPosition.centerPosition
/** Free room beside a text over the core, in text sizes. */
const MARGIN = 0.2
const WHITE = '#FFFFFF'
const BLACK = '#000000'

/** The label of a cluster: beside the core, over it, or inside a symbol, where it belongs to the core. */
export abstract class LabelledCluster extends ClusterBase {
  private isTextInside(): boolean {
    return this.getTextPosition() === INSIDE
  }
  /**
   * Only the plain text role is redirected; a text asked for by another role is looked up on the
   * cluster even while the label is inside.
   */
  override getTextChild(role: string = roles.text): SVGElement | undefined {
    if (role === roles.text && this.isTextInside()) return this.inner.getTextChild?.()
    return super.getTextChild(role)
  }
  override setTextContent(text: string): void {
    if (this.isTextInside()) this.inner.setTextContent?.(text)
    else super.setTextContent(text)
  }
  override createTextChild(): SVGElement | undefined {
    const child = super.createTextChild()
    if (this.getTextPosition() === undefined) this.getTextAgent()?.setAutoWrap(true)
    else this.getTextAgent()?.setBackgroundColor(WHITE)
    return child
  }
  override getInitialFontSize(): number | undefined {
    return getViewFontSize()
  }

  /**
   * A colour set here also ends the remembered one, so moveTextAcross can store that only after
   * its own call of this method.
   */
  override setTextColor(color: string | undefined, role?: string): void {
    super.setTextColor(color, role)
    this.removeMetadata(kvrMeta.textInSymbolColor)
  }
  override setLineWidth(width: number | undefined): void {
    super.setLineWidth(width)
    this.refreshNonCoreElements()
  }
  /** A text inside a symbol follows the rules of the symbol. */
  override adjustTextSize(factor: number, role?: string): void {
    if (!this.isTextInside()) super.adjustTextSize(factor, role)
  }

  getTextHorizontalAlignment(): TextHorizontalAlign {
    return this.getMetadata<TextHorizontalAlign>(kvrMeta.textHorizontalAlign) ?? textHorizontalAlign.center
  }
  setTextHorizontalAlignment(align: TextHorizontalAlign): void {
    this.setMetadata(kvrMeta.textHorizontalAlign, align)
    this.refreshNonCoreElements()
  }
  getTextVerticalAlignment(): TextVerticalAlign {
    return this.getMetadata<TextVerticalAlign>(kvrMeta.textVerticalAlign) ?? textVerticalAlign.middle
  }
  setTextVerticalAlignment(align: TextVerticalAlign): void {
    this.setMetadata(kvrMeta.textVerticalAlign, align)
    this.refreshNonCoreElements()
  }

  override setTextPosition(position: number): void {
    const current = this.getTextPosition()
    // An unchanged or invalid position leaves the text, its owner and its remembered colour as
    // they are.
    if (position === current || !this.isValidTextPosition(position)) return
    if (position === INSIDE || current === INSIDE) this.moveTextAcross(position)
    else super.setTextPosition(position)
  }

  /** Into the symbol or out of it: the text gets another owner, and may need another colour there. */
  private moveTextAcross(position: number): void {
    // The look has to be read now: the element is removed below, and once the position is stored
    // the setters reach the new owner.
    const text = this.getTextAgent()
    const look = text && {
      content: text.getTextContent(),
      color: text.getTextColor(),
      bold: text.getTextBold(),
      italic: text.getTextItalic(),
      size: text.getTextSize(),
    }
    const inside = position === INSIDE
    const remembered = this.getMetadata<string>(kvrMeta.textInSymbolColor)
    text?.node.remove()
    // Must precede setTextContent, which picks the owner by this position. It is stored even if
    // there is no text to carry over.
    this.setMetadata(kvrMeta.textPosn, position)
    if (!look) return

    this.setTextContent(look.content)
    // Upper case lets '#ffffff' match WHITE. Such a text turns black on its way out, with
    // '#FFFFFF' remembered, and gets its white back on the way in; a red one stays red both ways.
    const color = look.color?.toUpperCase()
    if (inside) this.setTextColor(remembered || look.color)
    else this.setTextColor(color === WHITE ? BLACK : look.color)
    this.setTextBold(look.bold)
    this.setTextItalic(look.italic)
    this.setTextSize(look.size)
    if (!inside) this.setMetadata(kvrMeta.textInSymbolColor, color)
  }

  override getTextPlacementRect(size: number, length: number): GeomAlignRect | undefined {
    const box = new GeomRect(this.inner.getUntransformedBoundingBox())
    // At text size 10 an extent of 50 leaves 48, while one of 1.5 is kept whole, since taking off
    // the margin of 2 would make it negative.
    const room = (extent: number) => (extent > MARGIN * size ? extent - MARGIN * size : extent)
    const vertical = this.getTextVerticalAlignment()
    return placeOnPerimeter({
      position: this.getTextPosition(),
      middles: box.getTransformedSegmentMidPoints(this.inner.getTransformMatrix()),
      size,
      length,
      lineWidth: this.getLineWidth(),
      centered: {
        width: room(box.Width()),
        height: room(box.Height()),
        alignHorz: this.getTextHorizontalAlignment(),
        alignVert: vertical === textVerticalAlign.middle ? 'center' : vertical,
      },
    })
  }
}
