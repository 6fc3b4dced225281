import {
  constrainTextSize,
  isMaximumTextSize,
  isMinimumTextSize,
  scaleTextSize,
} from '../../shape/basic/text/sizes'
import { asSizedText } from '../../shape/roles'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { Measurement } from '../../utility/Measurement'
import { UserSettings } from '../../utility/UserSettings'
import type { DiagramManager } from '.'

/** A diagram narrower than 35 feet gets texts as if it were that wide. */
const MIN_WIDTH = 420
const PAGE_RATIO = 4 / 3
const TEXT_SHARE = 0.025
const READABLE_PX = 12
/** Inches: how far the zoom may raise the first size. */
const MOST_READABLE = 30
const LARGER = 1.2
const SMALLER = 0.833333333

/** The diagram's default text size, in inches, kept as the font size of the viewport. */
export const textSize = {
  getDefaultTextSize(): number | undefined {
    const size = Number(this.viewport.getAttribute('font-size'))
    return size > 0 ? size : undefined
  },

  setDefaultTextSize(size: number): void {
    this.viewport.setAttribute('font-size', String(constrainTextSize(size)))
    this.enableTextSizeActions()
  },

  /** Puts the attribute back as it was. */
  restoreTextSize(size: string | null): void {
    if (size === null) this.viewport.removeAttribute('font-size')
    else this.viewport.setAttribute('font-size', size)
    this.enableTextSizeActions()
  },

  enableTextSizeActions(): void {
    const size = this.getDefaultTextSize()
    publish(Topic.editorActionEnable, 'textSmaller', size !== undefined && !isMinimumTextSize(size))
    publish(Topic.editorActionEnable, 'textLarger', size !== undefined && !isMaximumTextSize(size))
  },

  /** Before text is made: chooses a size that suits the diagram, unless there is one. */
  ensureDefaultTextHeight(): void {
    if (this.getDefaultTextSize() !== undefined) return
    const size = Math.max(this.computeDefaultFontSize(), Math.min(getReadableTextSize(this), MOST_READABLE))
    if (size > 0) this.setDefaultTextSize(size)
  },

  /** Whether a text would change with it. */
  isDefaultTextSizeInUse(): boolean {
    const texts: Element[] = []
    this.forEachShape((shape) => void texts.push(...shape.querySelectorAll('text')))
    return texts.some((text) => text.closest('[font-size]') === this.viewport)
  },

  /** For a drawing begun from a template: one whose texts all have sizes of their own says nothing about others. */
  renewDefaultTextSize(): void {
    if (this.isDefaultTextSizeInUse() || this.getDefaultTextSize() === undefined) return
    const chosen = UserSettings.getSettingInStdU('textSize')
    this.restoreTextSize(chosen === undefined ? null : String(chosen))
    this.ensureDefaultTextHeight()
  },

  /** A share of the height of the page that the diagram would fill. */
  computeDefaultFontSize(): number {
    const bounds = this.getDiagramBBox()
    const width = Math.max(bounds.Width(), MIN_WIDTH)
    const height = bounds.Height() || width / PAGE_RATIO
    return TEXT_SHARE * Math.max(height, width / PAGE_RATIO)
  },

  /** Makes all text one step larger or smaller, unless it has reached the limit. */
  resizeAllText(larger: boolean): void {
    const size = this.getDefaultTextSize()
    if (size === undefined || (larger ? isMaximumTextSize(size) : isMinimumTextSize(size))) return
    const factor = larger ? LARGER : SMALLER
    this.setDefaultTextSize(scaleTextSize(size, factor))
    this.forEachShape((shape) => asSizedText(shape)?.adjustTextSize(factor))
    this.refreshSelectedShapes()
  },
} satisfies ThisType<DiagramManager>

/** A drawing that has only been begun says little about its page: the zoom says what can be read. */
function getReadableTextSize(manager: DiagramManager): number {
  return manager.isHidden ? 0 : Measurement.roundStandardUnits(READABLE_PX * manager.getUserUnitsPerPixel())
}
