import {
  angleMeasurementMarkup,
  stationLineMarkup,
  xyMeasurementMarkup,
} from '../../../src/kavri/measuring/libraryShapes'
import type { Compass } from '../../../src/kavri/measuring/markers'
import { fileOf, folder, type Item } from '../catalog'
import { box, boxOf, type Drawing, turned } from '../figures'
import { drawingMarkup, symbolDocument, thumbnailStyle } from '../markup'
import { letters } from '../parts/letters'
import { referencePoint } from './commands'

function measurement(name: string, markup: string, extent: Drawing, caption?: Drawing): Item {
  const document = () =>
    symbolDocument(markup, boxOf([extent, caption]), thumbnailStyle(1), drawingMarkup(caption, 1))
  return { name, file: fileOf(name, {}), document }
}

/** The labels of the cross are too small for a thumbnail: a caption stands beside it there. */
function cross(name: string, markup: string, rotation: number, text: string) {
  const way = rotation === 0 || rotation === 90 ? 1 : -1
  const caption =
    rotation % 180 ? letters(text, 230, way * 72, 150, undefined, 270) : letters(text, way * 310, 0, 130)
  return measurement(name, markup, turned(box(-80, -80, 226, 80), rotation), caption)
}

const stationLine = (name: string, direction: Compass, rotation: number) =>
  cross(name, stationLineMarkup(direction), rotation, direction)

const SHARED = { collection: 'FieldMeasurements' }

export const measurements = [
  folder(
    'Station Line',
    { ...SHARED, tip: 'Drop it on the zero point, then enter stations and offsets in its properties.' },
    stationLine('North Station Line', 'N', 90),
    stationLine('South Station Line', 'S', 270),
    stationLine('East Station Line', 'E', 0),
    stationLine('West Station Line', 'W', 180),
  ),
  folder(
    'Triangulation',
    { ...SHARED, tip: 'Drop it on each point that you measured from.' },
    referencePoint,
  ),
  folder(
    'Angle Measurement',
    { ...SHARED, tip: 'Drop it on the corner of the angle.' },
    measurement('Angle Measurement', angleMeasurementMarkup(), box(-72, -2, 2, 72)),
  ),
  folder(
    'X-Y Measurement',
    { ...SHARED, tip: 'Drop it on the zero point, then enter X and Y in its properties.' },
    cross('X-Y Measurement', xyMeasurementMarkup(), 90, 'XY'),
  ),
]
