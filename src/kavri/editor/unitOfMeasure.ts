import { Topic } from '../tenum'
import { publish } from '../topic'
import { Measurement } from '../utility/Measurement'

/** The unit that lengths are shown and typed in. */
export function setUnitOfMeasure(uom: unknown): void {
  if (!Measurement.isValidUOM(uom)) throw new Error(`${uom} is not a supported unit-of-measure.`)
  if (uom === Measurement.currentUom) return
  Measurement.setCurrentUom(uom)
  publish(Topic.uomChange)
}
