import type { AutoTextSize } from '../../tenum'
import { role as roles } from '../../tenum'
import { agentOf } from '../agents'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import type { ShapeAgent } from '../types'

/** What a shape asks of the text that labels it. */
export interface TextAgent extends ShapeAgent {
  getTextContent(): string
  setTextContent(text: string): void
  setTextContentNoRefresh(text: string): void
  getTextSize(): number
  setTextSize(size: number): void
  setTextSizeNoRefresh(size: number): void
  getTextBold(): boolean
  setTextBold(on: boolean): void
  getTextItalic(): boolean
  setTextItalic(on: boolean): void
  getTextUnderline(): boolean
  setTextUnderline(on: boolean): void
  getTextColor(): string | undefined
  setTextColor(color: string | undefined): void
  setBackgroundColor(color: string): void
  adjustTextSize(factor: number): void
  getAutoTextSizeRule(): AutoTextSize | undefined
  setAutoTextSizeRule(rule: AutoTextSize | undefined): void
  setAutoWrap(on: boolean): void
  /** The text as a text box of its own. */
  cloneAsTextWrap(): SVGElement | undefined
  refresh(): void
  refreshTextPlacement(): void
}

/** The texts in a shape, one for each role. Without a role, the shape's label. */
export interface WithTextBase {
  getTextChild(role?: string): SVGElement | undefined
  getTextAgent(role?: string): TextAgent | undefined
  getTextContent(role?: string): string
  /** `create` makes the text when there is none yet; it isn't made for an empty content. */
  setRoleTextContent(text: string, role: string, create: () => SVGElement | undefined): void
  hasTextContent(role?: string): boolean
  getTextSize(role?: string): number | undefined
  setTextSize(size: number, role?: string): void
  setTextSizeNoRefresh(size: number, role?: string): void
  getTextBold(role?: string): boolean | undefined
  setTextBold(on: boolean, role?: string): void
  getTextItalic(role?: string): boolean | undefined
  setTextItalic(on: boolean, role?: string): void
  getTextUnderline(role?: string): boolean | undefined
  setTextUnderline(on: boolean, role?: string): void
  getTextColor(role?: string): string | undefined
  setTextColor(color: string | undefined, role?: string): void
  adjustTextSize(factor: number, role?: string): void
  refreshTextPlacement(role?: string): void
  deleteTextChild(role?: string): void
}

export const _MixinTextBase = mixin<WithTextBase, _ShapeBase>([], (Base) => {
  abstract class TextBase extends Base implements WithTextBase {
    getTextChild(role: string = roles.text) {
      return this.getComponent(role)
    }
    getTextAgent(role?: string) {
      const text = this.getTextChild(role)
      return text && agentOf<TextAgent>(text)
    }

    getTextContent(role?: string) {
      return this.getTextAgent(role)?.getTextContent() ?? ''
    }
    setRoleTextContent(text: string, role: string, create: () => SVGElement | undefined) {
      if (!this.getTextChild(role) && (!text || !create())) return
      this.getTextAgent(role)?.setTextContent(text)
    }
    hasTextContent(role?: string) {
      return this.getTextContent(role) !== ''
    }

    getTextSize(role?: string) {
      return this.getTextAgent(role)?.getTextSize()
    }
    setTextSize(size: number, role?: string) {
      this.getTextAgent(role)?.setTextSize(size)
    }
    setTextSizeNoRefresh(size: number, role?: string) {
      this.getTextAgent(role)?.setTextSizeNoRefresh(size)
    }
    getTextBold(role?: string) {
      return this.getTextAgent(role)?.getTextBold()
    }
    setTextBold(on: boolean, role?: string) {
      this.getTextAgent(role)?.setTextBold(on)
    }
    getTextItalic(role?: string) {
      return this.getTextAgent(role)?.getTextItalic()
    }
    setTextItalic(on: boolean, role?: string) {
      this.getTextAgent(role)?.setTextItalic(on)
    }
    getTextUnderline(role?: string) {
      return this.getTextAgent(role)?.getTextUnderline()
    }
    setTextUnderline(on: boolean, role?: string) {
      this.getTextAgent(role)?.setTextUnderline(on)
    }
    getTextColor(role?: string) {
      return this.getTextAgent(role)?.getTextColor()
    }
    setTextColor(color: string | undefined, role?: string) {
      this.getTextAgent(role)?.setTextColor(color)
    }
    adjustTextSize(factor: number, role?: string) {
      this.getTextAgent(role)?.adjustTextSize(factor)
    }

    override refreshTextPlacement(role?: string) {
      this.getTextAgent(role)?.refreshTextPlacement()
    }
    deleteTextChild(role?: string) {
      this.getTextChild(role)?.remove()
    }
  }
  return TextBase
})
