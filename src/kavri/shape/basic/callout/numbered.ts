import { kavri } from '../../../kavri'
import { kvrMeta } from '../../../tenum'
import { parseBoolean } from '../../../utility/Utility'
import { getNumberAppearance } from '../../viewFontSize'
import { DecoratedCallout } from './decorated'

/** Of the room that box and arrowhead take on the leader. */
const CLEARANCE = 1.1

/** What the callout says: a text of the user, or the next free number. */
export abstract class NumberedCallout extends DecoratedCallout {
  override canAutoNumber(): boolean {
    return true
  }
  override getAutoNumber(): boolean {
    return parseBoolean(this.getMetadata(kvrMeta.autoNumber))
  }
  /** Turned off, the number goes. */
  setAutoNumber(value: unknown): void {
    this.setMetadata(kvrMeta.autoNumber, parseBoolean(value))
    if (this.getAutoNumber()) kavri.diagramManager.updateAutoNumberedShapeText(this)
    else this.setTextContent('')
  }
  /** Takes a number, the size and line that numbers have, and its distance from the tip. */
  protected becomeNumber(): void {
    kavri.diagramManager.updateAutoNumberedShapeText(this)
    const { textSize, lineWidth } = getNumberAppearance()
    this.setLineWidth(lineWidth)
    this.setTextSize(textSize)
  }
  override notifyAdded(isFirstTime?: boolean): void {
    super.notifyAdded(isFirstTime)
    if (!this.getAutoNumber()) this.refreshNonCoreElements()
    else if (isFirstTime) this.becomeNumber()
    else kavri.diagramManager.updateAutoNumberedShapeText(this)
  }

  /** Whoever types over a number ends the numbering. */
  override setTextContent(text: string, keepAutoNumber?: unknown): void {
    if (!keepAutoNumber && this.getAutoNumber()) this.setMetadata(kvrMeta.autoNumber, false)
    if (!this.getTextChild()) this.refreshNonCoreElements()
    super.setTextContent(text)
    this.onTextChange()
  }
  override setTextSize(size: number): void {
    super.setTextSize(size)
    this.onTextChange()
    this.clearTip()
  }
  override adjustTextSize(factor: number): void {
    super.adjustTextSize(factor)
    this.onTextChange()
    this.clearTip()
  }
  override setTextBold(on: boolean): void {
    super.setTextBold(on)
    this.onTextChange()
  }
  override setTextItalic(on: boolean): void {
    super.setTextItalic(on)
    this.onTextChange()
  }
  private onTextChange(): void {
    this.refreshNonCoreElements()
    if (kavri.diagramManager.isShapeSelected(this.getId())) this.dragHandlesRefresh()
  }

  /** Moves the box of a number away from the arrowhead when it covers that. */
  private clearTip(): void {
    const box = this.box?.getBox()
    if (!box || !this.getAutoNumber() || !this.getLength()) return
    const room = CLEARANCE * (Math.hypot(box.width, box.height) / 2 + this.terminatorLength)
    if (this.getLength() >= room) return
    const stop = this.getPointStart()
    stop.offsetToward(this.getPointStop(), room)
    this.setPointStop(stop)
    if (!kavri.diagramManager.isShapeSelected(this.getId())) return
    this.selectionMarksRefresh()
    this.dragHandlesRefresh()
  }
}
