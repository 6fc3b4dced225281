/*
 * Keeps the look of a text as attributes on its SVG group: getters read them back, and no field
 * here holds a copy. Setters of size, weight, slant and underline end in a refresh, as does adding
 * a background, while a change of colour alone does without. The size has a second setter that
 * leaves the refresh to the caller.
 */
import { kvrAttr, svgAttr, TransparentColor } from '../../../tenum'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { TextContent } from './content'
import { constrainTextSize } from './sizes'

/** The look of a text. Its colour and font are attributes of the group around its lines. */
export abstract class StyledText extends TextContent {
  protected getLineElements(): SVGTextElement[] {
    return Array.from(this.node.children).filter((child) => child instanceof SVGTextElement)
  }

  /** Inches; a text without a size of its own has that of the diagram. */
  getTextSize(): number {
    return Number.parseFloat(this.getEffectiveAttribute(svgAttr.fontSize) ?? '')
  }
  setTextSize(size: number): void {
    this.setTextSizeNoRefresh(size)
    this.refresh()
  }
  setTextSizeNoRefresh(size: number): void {
    this.setShapeAttr(svgAttr.fontSize, constrainTextSize(size))
  }

  getTextBold(): boolean {
    return this.node.hasAttribute(svgAttr.fontWeight)
  }
  setTextBold(on: boolean): void {
    // The getter goes by the attribute being there, whatever its value, so off is undefined;
    // 'normal' would still read as bold.
    this.setShapeAttr(svgAttr.fontWeight, on ? 'bold' : undefined)
    this.refresh()
  }
  getTextItalic(): boolean {
    return this.node.getAttribute(svgAttr.fontStyle) === 'italic'
  }
  setTextItalic(on: boolean): void {
    this.setShapeAttr(svgAttr.fontStyle, on ? 'italic' : undefined)
    this.refresh()
  }
  getTextUnderline(): boolean {
    return this.node.hasAttribute(svgAttr.textDecoration)
  }
  setTextUnderline(on: boolean): void {
    this.setShapeAttr(svgAttr.textDecoration, on ? 'underline' : undefined)
    this.refresh()
  }

  getTextColor(): string | undefined {
    return this.getEffectiveAttribute(svgAttr.fill)
  }
  setTextColor(color: string | undefined): void {
    this.setShapeAttr(svgAttr.fill, color)
  }

  protected getBackground(): SVGElement | undefined {
    // A rect with a role is passed over, so it can be a sibling of the background.
    return Array.from(this.node.children).find(
      (child) => child instanceof SVGRectElement && !child.hasAttribute(kvrAttr.role),
    ) as SVGElement | undefined
  }
  getBackgroundColor(): string {
    return this.getBackground()?.getAttribute(svgAttr.fill) ?? TransparentColor
  }
  setBackgroundColor(color: string): void {
    const background = this.getBackground()
    if (color === TransparentColor) {
      background?.remove()
      return
    }
    const rect = background ?? createSvgElement('rect')
    rect.setAttribute(svgAttr.fill, color)
    if (background) return
    // SVG paints in document order, so the rect must precede the first line or it would cover the
    // text; with no lines it goes last.
    this.node.insertBefore(rect, this.getLineElements()[0] ?? null)
    this.refresh()
  }
}
