/*
 * Adds to the marked axes a line with a head direction and an increment, both kept in metadata.
 * The base class handles the arms and the marker list; this class tells it where a marker lies and
 * converts the stations when the increment changes. The output record is put together from
 * getMarkers.
 */
import { storedNumber } from '../../../measuring/lengths'
import { compassAround, type Frame, type StationMarker, stationPoint } from '../../../measuring/markers'
import { type FieldMeasurements, stationLineEntry } from '../../../measuring/record'
import { withIncrement } from '../../../measuring/stations'
import { nls } from '../../../nls'
import { agentName, kvrMeta } from '../../../tenum'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { registerShape } from '../../agents'
import type { FieldMeasurement } from '../../roles'
import { _MarkedAxesBase, NEW_ARMS } from '../_MarkedAxesBase'

const INCREMENT = kvrMeta.StnLineLenStation

/** Points that were measured along a base line, which may be divided into increments, and beside it. */
export class StationLine extends _MarkedAxesBase<StationMarker> implements FieldMeasurement {
  override propertyUI = 'StationLinePropertyUI'

  override initNew(): boolean {
    // An increment of 0 stands for a line that isn't divided.
    return this.initWith({ [INCREMENT]: 0, ...NEW_ARMS, [kvrMeta.stnLineHeadDirection]: 'N' })
  }

  /** What the head stands for; turning the line doesn't change it. */
  getDirection(): string | undefined {
    return this.getMetadata<string>(kvrMeta.stnLineHeadDirection)
  }
  getDirectionLabels(): string[] {
    // Each point that compassAround gives needs its own text, under "label" and the point.
    return compassAround(this.getDirection()).map((point) => nls.nls_StationLine[`label${point}`])
  }

  override getMarkers() {
    return { ...super.getMarkers(), direction: this.getDirection(), stationLength: this.getStationLength() }
  }
  protected locate(frame: Frame, marker: StationMarker): GeomPoint | undefined {
    return stationPoint(frame, marker)
  }

  getStationLength(): number {
    return Math.max(0, this.getLength(INCREMENT))
  }
  /** Stations keep their reading; from or to no increment, they keep their place. */
  setStationLength(value: unknown): void {
    // A value that isn't a number, or is negative, becomes 0 and so ends the division into
    // increments.
    const [before, after] = [this.getStationLength(), Math.max(0, storedNumber(value) || 0)]
    if (after === before) return
    const moved = (marker: StationMarker) => {
      const station = withIncrement(storedNumber(marker.station), before, after)
      // A station that can't be read as a number leaves its marker as it was.
      return Number.isNaN(station) ? marker : { ...marker, station }
    }
    const { markers } = this.getMarkers()
    // Both increments were read above, so the markers can be converted before the new one is
    // stored.
    if (before && after && markers.length) this.setMarkers({ markers: markers.map(moved) })
    this.setMetadata(INCREMENT, after)
  }

  getOutputMetadata(record: FieldMeasurements): void {
    const { markers, stationLength, direction } = this.getMarkers()
    record.stationLines.push(stationLineEntry(markers, stationLength, direction))
  }
}

registerShape(agentName.stationLine, StationLine)
