import { Topic } from '../tenum'
import { publish } from '../topic'
import { Measurement, type Uom } from '../utility/Measurement'

/** The unit that lengths are shown and typed in. */
export function setUnitOfMeasure(uom: unknown): void {
  checkUnit(uom)
  if (uom === Measurement.currentUom) return
  Measurement.setCurrentUom(uom)
  publish(Topic.uomChange)
}

export function checkUnit(uom: unknown): asserts uom is Uom {
  if (!Measurement.isValidUOM(uom)) throw new Error(`${uom} is not a supported unit-of-measure.`)
}
