import { type AutoTextSize, kvrMeta, Limits, role, svgAttr } from '../../tenum'
import { GeomAlignRect } from '../../utility/GeomAlignRect'
import type { GeomPoint, PointLike } from '../../utility/GeomPoint'
import { GeomRect } from '../../utility/GeomRect'
import { createTextShape } from '../basic/text/create'
import { kavri } from '../engine'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import { registerShapeTextRole } from '../textRoles'
import type { ShapeCommand } from '../types'
import { _MixinTextBase, type WithTextBase } from './_MixinTextBase'

/** The label of a shape. */
export interface WithText extends WithTextBase {
  /** The places that the class offers for its label, in the order in which the user steps through them. */
  getSupportedTextPositions(): number[]
  isValidTextPosition(position: number): boolean
  getTextPosition(): number | undefined
  /** Without a position, the first one that the class offers. */
  initializeTextPosition(position?: number): void
  setTextPosition(position: number): void
  /** `isNumber` keeps an automatically numbered shape so. */
  setTextContent(text: string, isNumber?: boolean): void
  /** Changes the content by a command; the list is empty when that isn't possible. */
  updateText(text: string, point?: PointLike): ShapeCommand[]
  getInitialFontSize(): number | undefined
  createTextChild(): SVGElement | undefined
  getTextPlacementRect(size: number, length: number, rule?: string): GeomAlignRect | undefined
  getAutoTextSizeRule(): AutoTextSize | undefined
  setAutoTextSizeRule(rule: AutoTextSize | undefined): void
}

registerShapeTextRole(role.text, 'getTextPlacementRect')

export const _MixinText = mixin<WithText, _ShapeBase & WithTextBase>([_MixinTextBase], (Base) => {
  abstract class Text extends Base implements WithText {
    override canAttachText() {
      return true
    }

    getSupportedTextPositions(): number[] {
      return []
    }
    isValidTextPosition(position: number) {
      return this.getSupportedTextPositions().includes(position)
    }
    getTextPosition() {
      return this.getMetadata<number>(kvrMeta.textPosn)
    }
    initializeTextPosition(position?: number) {
      const supported = this.getSupportedTextPositions()
      const wanted = position ?? supported[0]
      if (supported.includes(wanted)) this.setMetadata(kvrMeta.textPosn, wanted)
    }
    setTextPosition(position: number) {
      if (!this.isValidTextPosition(position)) return
      this.setMetadata(kvrMeta.textPosn, position)
      this.refreshTextPlacement()
    }

    setTextContent(text: string) {
      this.setRoleTextContent(text, role.text, () => this.createTextChild())
    }
    updateText(text: string) {
      if (text.length > Limits.maxTextLength) return []
      const idShape = this.getId()
      const command = new kavri.command.ShapeChangeAttribute({
        idShape,
        attributeName: 'TextContent',
        value: text,
      })
      if (!command.execute()) {
        command.undo()
        return []
      }
      if (kavri.diagramManager.isShapeSelected(idShape)) this.selectionMarksRefresh()
      return [command]
    }

    getInitialFontSize(): number | undefined {
      return undefined
    }
    createTextChild(): SVGElement | undefined {
      const child = createTextShape(this.toLocal(this.getBoundingBoxCenter()), role.text)
      this.node.append(child)
      if (!this.adoptTextPlacement()) {
        const size = this.getInitialFontSize()
        if (size !== undefined) child.setAttribute(svgAttr.fontSize, String(size))
      }
      return child
    }
    private toLocal(inLayer: GeomPoint) {
      return this.getMatrixToLayer().inverse().apply(inLayer)
    }
    /** Takes over what the text area of a symbol says about its text; false without a text area. */
    private adoptTextPlacement() {
      const area = this.getComponentAgent(role.textPlacement)
      const text = this.getTextAgent()
      if (!area || !text) return false
      const size = Number.parseFloat(area.node.getAttribute(svgAttr.fontSize) ?? '')
      if (size) text.setTextSizeNoRefresh(size)
      const rule = area.getMetadata<AutoTextSize>(kvrMeta.autoTextSize)
      text.setMetadata(kvrMeta.autoTextSize, rule)
      if (rule) text.setMetadata(kvrMeta.autoWrap, true)
      return true
    }

    getTextPlacementRect(_size: number, _length: number, _rule?: string): GeomAlignRect | undefined {
      const rAlign = this.getBoundingBox() ?? new GeomRect()
      return new GeomAlignRect({ rAlign, rotateDeg: this.getRotation() })
    }

    getAutoTextSizeRule() {
      return this.getTextAgent()?.getAutoTextSizeRule()
    }
    setAutoTextSizeRule(rule: AutoTextSize | undefined) {
      this.getTextAgent()?.setAutoTextSizeRule(rule)
    }
  }
  return Text
})
