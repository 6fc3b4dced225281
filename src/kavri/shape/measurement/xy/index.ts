import { type Frame, type XYMarker, xyPoint } from '../../../measuring/markers'
import { type FieldMeasurements, xyEntry } from '../../../measuring/record'
import { nls } from '../../../nls'
import { agentName } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { registerShape } from '../../agents'
import type { FieldMeasurement } from '../../roles'
import { _MarkedAxesBase, NEW_ARMS } from '../_MarkedAxesBase'

/** Points that were measured along an axis and across it. */
export class XYMeasurement extends _MarkedAxesBase<XYMarker> implements FieldMeasurement {
  override propertyUI = 'XYMeasurementPropertyUI'

  override initNew(): boolean {
    return this.initWith(NEW_ARMS)
  }

  getDirectionLabels(): string[] {
    const { labelYPlus, labelYMinus, labelXMinus, labelXPlus } = nls.nls_XYMeasurement
    return [labelYPlus, labelYMinus, labelXMinus, labelXPlus]
  }
  protected locate(frame: Frame, marker: XYMarker): GeomPoint | undefined {
    return xyPoint(frame, marker)
  }

  getOutputMetadata(record: FieldMeasurements): void {
    record.xyMeasurements.push(xyEntry(this.getMarkers().markers))
  }
}

registerShape(agentName.xyMeasurement, XYMeasurement)
