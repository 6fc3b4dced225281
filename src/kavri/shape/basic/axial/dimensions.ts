import { kavri } from '../../../kavri'
import {
  customColor,
  kvrMeta,
  strokePattern,
  type TerminatorStyle,
  type TerminatorType,
  TransparentColor,
  terminatorStyle,
  terminatorType,
} from '../../../tenum'
import { Measurement } from '../../../utility/Measurement'
import { EditedLine } from './editing'

/** Inches, where no view says how large texts are. */
const SIZES = { meters: { line: 1.25 / 2.54, terminator: 30 / 2.54 }, feet: { line: 0.5, terminator: 12 } }

/** Lines that show a length or a direction. */
export abstract class DimensionLine extends EditedLine {
  /** For a line that the user draws with the dimension tool. */
  setupDimensionLine(): void {
    const fontSize = this.getInitialFontSize()
    const usual = Measurement.currentUom === 'meters' ? SIZES.meters : SIZES.feet
    const line = fontSize ? fontSize / 10 : usual.line
    this.setShowLength(true)
    this.setLineWidth(line)
    this.setTerminatorStyle(terminatorStyle.arrowSimple)
    this.setTerminatorWidth(fontSize ? 12 * line : usual.terminator)
  }

  /**
   * For the dimensions that other shapes show while they are edited, always as large on the screen. They
   * are no text of the diagram, and so don't choose its text size.
   */
  configureShapeDimensionLine(textPosition: number): void {
    const { diagramManager } = kavri
    const hadTextSize = diagramManager.getDefaultTextSize() !== undefined
    const pixel = diagramManager.getUserUnitsPerPixel()
    this.setShapeAttr('stroke-width', 1.5 * pixel)
    this.present(customColor.dimensionLine, {
      [kvrMeta.terminatorType]: terminatorType.both,
      [kvrMeta.terminatorStyle]: terminatorStyle.arrowTriangleLine,
      [kvrMeta.terminatorWidth]: 7 * pixel,
      [kvrMeta.showLength]: true,
      [kvrMeta.textPosn]: textPosition,
    })
    this.writeLength()
    const text = this.getTextAgent()
    text?.setTextSize(13 * pixel)
    text?.setTextColor(customColor.dimensionText)
    text?.setBackgroundColor(TransparentColor)
    if (!hadTextSize) diagramManager.restoreTextSize(null)
  }

  /** For arrows that show a direction of travel, as large on the screen at any zoom. Sizes are in pixels. */
  configureZoomAwareArrow(
    lineWidth: number,
    type: TerminatorType,
    style: TerminatorStyle,
    terminatorWidth: number,
    color: string,
  ): void {
    const pixel = kavri.diagramManager.getUserUnitsPerPixel()
    this.setShapeAttr('stroke-width', lineWidth * pixel)
    this.present(color, {
      [kvrMeta.terminatorType]: type,
      [kvrMeta.terminatorStyle]: style,
      [kvrMeta.terminatorWidth]: terminatorWidth * pixel,
      [kvrMeta.showLength]: false,
    })
  }

  /** Whoever calls it says all, so nothing is held to the limits for users. */
  private present(color: string, metadata: Record<string, unknown>): void {
    this.beginMetaDataTransaction()
    for (const [key, value] of Object.entries(metadata)) this.setMetadata(key, value)
    this.setMetadata(kvrMeta.showInterval, false)
    this.setStrokePattern(strokePattern.solid)
    this.endMetaDataTransaction()
    this.setPrimaryColor(color)
  }
}
