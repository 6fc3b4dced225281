/*
 * Keeps the text and its fitting settings in the metadata of the node, so the getters read them
 * from there and no field can go stale. The setters store a normalized or plain value first and
 * then call refresh, which a subclass supplies to redraw the text.
 */
import { type AutoTextSize, autoTextSize, kvrMeta } from '../../../tenum'
import { parseBoolean } from '../../../utility/Utility'
import { normalizeLineBreaks } from '../../../utility/UtilityText'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { _MixinLineStyle } from '../../mixins/_MixinLineStyle'
import { _ShapeBase } from '../../ShapeBase'

/** What the text says, and how it fits itself to its place. */
export abstract class TextContent extends compose(_ShapeBase, _MixinLifeCycle, _MixinLineStyle) {
  /**
   * Runs after the metadata is written, so it can read the new values through the getters.
   */
  abstract refresh(): void

  getTextContent(): string {
    return this.getMetadata<string>(kvrMeta.text) ?? ''
  }
  setTextContent(text: string): void {
    this.setMetadata(kvrMeta.text, normalizeLineBreaks(String(text)))
    this.refresh()
  }

  getAutoWrap(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.autoWrap))
  }
  setAutoWrap(on: unknown): void {
    this.setMetadata(kvrMeta.autoWrap, parseBoolean(on))
    this.refresh()
  }
  /** The rule has an effect only on a text that is wrapped. */
  getAutoTextSizeRule(): AutoTextSize | undefined {
    return this.getMetadata(kvrMeta.autoTextSize)
  }
  setAutoTextSizeRule(rule: AutoTextSize | undefined): void {
    this.setMetadata(kvrMeta.autoTextSize, rule)
    this.refresh()
  }
  /**
   * True for full and shrink alone; a missing rule or any other one leaves the size as it is set.
   */
  getAutoTextSize(): boolean {
    const rule = this.getAutoTextSizeRule()
    return rule === autoTextSize.full || rule === autoTextSize.shrink
  }
}
