import { Measurement } from '../../utility/Measurement'
import { MeasurementSpinner } from '../../widget/MeasurementSpinner'

const isMetric = () => Measurement.currentUom === Measurement.uoms.meters

/** Paper is measured in plain feet and inches, or in metres, whatever the drawing uses. */
export const paperUom = () => (isMetric() ? Measurement.uoms.meters : Measurement.uoms.feetAndInches)

/** Millimetres or hundredths of an inch, in display units: the finest that paper is measured in. */
const finest = (length: number) => {
  const parts = isMetric() ? 1000 : 1200
  return Math.round(length * parts) / parts
}

/** Inches as a length on paper. */
export const toPaperLength = (inches: number) =>
  finest(Measurement.convertFromStandardUnits(inches, Measurement.currentUom, false))

export const toInches = (length: number) =>
  Measurement.convertToStandardUnits(length, Measurement.currentUom, false)

export const formatPaperLength = (length: number) =>
  Measurement.format(length, { uom: paperUom(), fine: true })

/** In tenths of a foot where the drawing is. Not rounded to its steps: a printed scale must be true. */
export const formatSceneLength = (length: number) =>
  Measurement.currentUom === Measurement.uoms.feetAndTenths
    ? Measurement.format(Math.round(length * 1000) / 1000, { fine: true })
    : formatPaperLength(length)

/** A length that isn't rounded to the steps of the drawing. */
class PaperLengthSpinner extends MeasurementSpinner {
  override parse(text: string): number {
    return finest(Measurement.parse(text, { uom: paperUom() }, false))
  }

  override format(value: number): string {
    return formatPaperLength(value)
  }
}

/** The margin of a printed page; its arrows step by a twentieth of an inch or a millimetre. */
export class PrintMarginSelector extends PaperLengthSpinner {
  override adjust(value: number | null, step: number): number {
    const { min, max } = this.constraints
    const stepsPerUnit = isMetric() ? 1000 : 240
    const next = Math.round((value ?? min) * stepsPerUnit) + Math.sign(step)
    return Math.max(min, Math.min(next / stepsPerUnit, max))
  }
}

/** How much of the scene one inch or centimetre of paper shows. */
export class PrintScaleSelector extends PaperLengthSpinner {
  override format(value: number): string {
    return formatSceneLength(value)
  }
}
