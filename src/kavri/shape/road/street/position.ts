/*
 * Describes a street's position as a record: axis and component records must be named, though the
 * axis may be undefined; the rest is optional.
 */
import { type _PosnBase, recordOf } from '../../../position/_PosnBase'
import type { StreetComponent } from '../../../streets/records'

export class PosnStreet extends recordOf<{
  axis: _PosnBase | undefined
  axisStopOffset?: number
  axisTransitionFactor?: number
  axisTransitionPct?: number
  componentMetadata: readonly StreetComponent[]
  text?: _PosnBase
  textPosnAxisPct?: number
  textPosnAxisNormal?: number
}>() {}
