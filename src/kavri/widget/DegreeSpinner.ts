import { nls } from '../nls'
import { MeasurementSpinner, type MeasurementSpinnerOptions } from './MeasurementSpinner'
import type { Limits } from './NumberField'
import { parseNumber } from './numberText'

const wrap = (degrees: number) => ((Math.round(degrees) % 360) + 360) % 360

/** Whole degrees that go round in a circle. */
export class DegreeSpinner extends MeasurementSpinner {
  override parse(text: string): number {
    const degrees = parseNumber(text.trim().replace(/°$/, ''), false)
    return Number.isNaN(degrees) ? degrees : wrap(degrees)
  }

  override format(value: number): string {
    return `${wrap(value)}°`
  }

  override getErrorMessage(): string {
    return nls.nlsDegreeSpinner.errorMessage
  }

  /** Goes to the nearest multiple of the step, and past one limit to the other. */
  override adjust(value: number | null, step: number): number {
    const { min, max } = this.constraints
    if (value === null) return min
    const multiple = Math.max(1, Math.abs(step))
    const next = wrap(Math.round(wrap(value + step) / multiple) * multiple)
    return next > max ? min : next < min ? max : next
  }

  protected override start(options: MeasurementSpinnerOptions): void {
    this.addClass('kavriDegreeSpinner')
    super.start({ promptMessage: nls.nlsDegreeSpinner.promptMessage, ...options })
  }

  protected override completeLimits({ min = 0, max = 360 }: Limits): Required<Limits> {
    return { min: Math.max(0, min || 0), max: Math.min(360, Number.isNaN(max) ? 360 : max) }
  }

  protected override setSteps(): void {
    const major = this.delta === 'major'
    this.smallDelta = major ? 5 : 1
    this.largeDelta = major ? 15 : 5
  }
}
