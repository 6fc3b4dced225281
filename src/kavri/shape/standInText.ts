/*
 * Gives tests a text shape whose extent follows from arithmetic, so that no font has to be
 * measured. Content, wrapping and the size rule are kept as metadata, while size, weight and style
 * are attributes. Changing the content or the size ends in refresh, which asks the placement
 * function for a rectangle and moves the text to its center. Importing the module is enough to
 * register the class for 'text'.
 */
import type { AutoTextSize } from '../tenum'
import type { BoxLike } from '../utility/GeomRect'
import { registerShape } from './agents'
import type { TextAgent } from './mixins/_MixinTextBase'
import { _ShapeBase } from './ShapeBase'
import { getTextPlacementRectFunction } from './textRoles'

/** For tests: a text whose characters are as wide as they are high. It stands where its shape puts it. */
class StandInText extends _ShapeBase implements TextAgent {
  /**
   * Sees only what is set on the node itself, unlike getEffectiveAttribute, which getTextSize
   * uses.
   */
  private read = (name: string) => this.node.getAttribute(name)

  getTextContent() {
    return this.getMetadata<string>('text') ?? ''
  }
  setTextContent(text: string) {
    this.setMetadata('text', text)
    this.refresh()
  }
  getTextSize() {
    return Number(this.getEffectiveAttribute('font-size') ?? 10)
  }
  setTextSize(size: number) {
    this.setTextSizeNoRefresh(size)
    this.refresh()
  }
  /**
   * Leaves the text where it was, so a caller that uses this has to call refresh for the new size
   * to affect the placement.
   */
  setTextSizeNoRefresh(size: number) {
    this.setShapeAttr('font-size', size)
  }
  adjustTextSize(factor: number) {
    this.setTextSize(this.getTextSize() * factor)
  }
  adjustTextSizeNoRefresh(factor: number) {
    this.setTextSizeNoRefresh(this.getTextSize() * factor)
  }
  getTextBold() {
    return this.read('font-weight') === 'bold'
  }
  setTextBold(on: boolean) {
    this.setShapeAttr('font-weight', on ? 'bold' : undefined)
  }
  getTextItalic() {
    return this.read('font-style') === 'italic'
  }
  setTextItalic(on: boolean) {
    this.setShapeAttr('font-style', on ? 'italic' : undefined)
  }
  getTextUnderline() {
    return false
  }
  setTextUnderline() {}
  getTextColor() {
    return this.getFillColor()
  }
  setTextColor(color: string | undefined) {
    this.setFillColor(color)
  }
  setBackgroundColor() {}
  getAutoTextSizeRule(): AutoTextSize | undefined {
    return this.getMetadata('txtAutoSize')
  }
  setAutoTextSizeRule(rule: AutoTextSize | undefined) {
    this.setMetadata('txtAutoSize', rule)
  }
  setAutoWrap(on: boolean) {
    this.setMetadata('autoWrap', on)
  }
  cloneAsTextWrap() {
    return this.clone()
  }

  refresh() {
    this.refreshTextPlacement()
  }
  override refreshTextPlacement() {
    // Without a placement function, or when it answers nothing, the transform stays as it is.
    const place = getTextPlacementRectFunction(this)?.(this.getTextSize(), this.getLength())
    if (place) this.setShapeAttr('transform', `translate(${place.rAlign.Center()})`)
  }
  private getLength() {
    // Nine characters at size 10 make a length of 90; an empty text has length 0.
    return this.getTextContent().length * this.getTextSize()
  }
  override getUntransformedBoundingBox(): BoxLike {
    // Centered on the origin, because the transform moves the origin to the center of the
    // placement. A length of 90 at size 10 gives x from -45 to 45 and y from -5 to 5.
    const [width, height] = [this.getLength(), this.getTextSize()]
    return { x: -width / 2, y: -height / 2, width, height }
  }
}

registerShape('text', StandInText)
