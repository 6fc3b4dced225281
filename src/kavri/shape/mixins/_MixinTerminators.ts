/*
 * Keeps type, style and width of a line's arrowheads in metadata and makes sure that they fit
 * together. The setters pass their change to changeTerminators, which fills in what is missing
 * within one metadata transaction, then has the arrowheads redrawn and the text placed again. The
 * proportions and the drawing are left to the concrete shape, and the line width scales both the
 * least and the usual arrowhead.
 */
import {
  kvrMeta,
  Limits,
  type TerminatorStyle,
  type TerminatorType,
  terminatorStyle,
  terminatorType,
} from '../../tenum'
import { Measurement } from '../../utility/Measurement'
import { mixin } from '../mixin'
import type { _ShapeBase } from '../ShapeBase'
import type { WithLineStyle } from './_MixinLineStyle'

/** Whether a line has arrowheads, and of what kind and size. */
export interface WithTerminators {
  getTerminatorType(): TerminatorType
  setTerminatorType(type: TerminatorType): void
  getTerminatorStyle(): TerminatorStyle | undefined
  setTerminatorStyle(style: TerminatorStyle): void
  /** Inches; nothing without arrowheads. */
  getTerminatorWidth(): number | undefined
  setTerminatorWidth(width: number | undefined): void
  hasTerminatorAtStart(): boolean
  hasTerminatorAtStop(): boolean
  /** In line widths: the narrowest arrowhead that may be asked for, and the one that nobody has chosen. */
  getTerminatorProportions(): { least: number; usual: number }
  /** Draws them anew. */
  refreshTerminators(): void
}

export const _MixinTerminators = mixin<WithTerminators, _ShapeBase & WithLineStyle>([], (Base) => {
  abstract class Terminators extends Base implements WithTerminators {
    abstract getTerminatorProportions(): { least: number; usual: number }
    abstract refreshTerminators(): void

    getTerminatorType() {
      return this.getMetadata<TerminatorType>(kvrMeta.terminatorType) ?? terminatorType.none
    }
    setTerminatorType(type: TerminatorType) {
      this.changeTerminators(() => {
        this.setMetadata(kvrMeta.terminatorType, type)
        // Style and width must go along with the type: if either remained, changeTerminators would
        // take it for a wish for arrowheads and set the type to both.
        if (type !== terminatorType.none) return
        this.removeMetadata(kvrMeta.terminatorStyle)
        this.removeMetadata(kvrMeta.terminatorWidth)
      })
    }
    getTerminatorStyle() {
      return this.getMetadata<TerminatorStyle>(kvrMeta.terminatorStyle)
    }
    setTerminatorStyle(style: TerminatorStyle) {
      this.changeTerminators(() => this.setMetadata(kvrMeta.terminatorStyle, style))
    }
    getTerminatorWidth() {
      return this.getMetadata<number>(kvrMeta.terminatorWidth)
    }
    setTerminatorWidth(width: number | undefined) {
      const least = this.getTerminatorProportions().least * this.getLineWidth()
      const most = Measurement.convertToStandardUnits(Limits.maxTerminatorWidth)
      // With least at 3 and a line width of 0.02, a request for 0.01 is raised to 0.06. The upper
      // limit is applied last, so it wins should the line be so thick that the least exceeds it.
      // Undefined passes through, and an existing arrowhead then gets the usual width.
      const allowed = width === undefined ? undefined : Math.min(most, Math.max(least, Number(width)))
      this.changeTerminators(() => this.setMetadata(kvrMeta.terminatorWidth, allowed))
    }

    hasTerminatorAtStart() {
      const ends: TerminatorType[] = [terminatorType.startOnly, terminatorType.both]
      return ends.includes(this.getTerminatorType())
    }
    hasTerminatorAtStop() {
      const ends: TerminatorType[] = [terminatorType.stopOnly, terminatorType.both]
      return ends.includes(this.getTerminatorType())
    }

    /** Whoever asks for one property of arrowheads gets the others as well. */
    private changeTerminators(change: () => void) {
      // Groups the requested change and the values filled in below, so that they take effect
      // together.
      this.beginMetaDataTransaction()
      change()
      const width = this.getTerminatorWidth()
      const isPlain = this.getTerminatorType() === terminatorType.none
      // A line with no type, style or width stays plain. Setting just a style on such a line makes
      // the type both and adds the usual width.
      if (!isPlain || this.getTerminatorStyle() || width) {
        if (isPlain) this.setMetadata(kvrMeta.terminatorType, terminatorType.both)
        if (!this.getTerminatorStyle()) this.setMetadata(kvrMeta.terminatorStyle, terminatorStyle.arrowSimple)
        const usual = this.getTerminatorProportions().usual * this.getLineWidth()
        // A width of 0 counts as not set and is replaced as well.
        if (!width) this.setMetadata(kvrMeta.terminatorWidth, usual)
      }
      this.endMetaDataTransaction()
      // Drawn only after the transaction has ended, when the three properties are complete.
      this.refreshTerminators()
      // A text keeps clear of the arrowheads.
      this.refreshTextPlacement?.()
    }
  }
  return Terminators
})
