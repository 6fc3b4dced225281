import { kavri } from '../../kavri'
import { format, type Locale, nls, pageLocale } from '../../nls'
import { Topic } from '../../tenum'
import { publish } from '../../topic'
import { TextBox } from '../../ui'
import { Measurement } from '../../utility/Measurement'
import { _MixinShapeAttributeSelector, attribute } from '../adapters'
import { action, degrees } from '../kinds'
import { StationLineMarkerGrid, TriangulationNetworkMeasurementsGrid, XYMeasurementMarkerGrid } from './grids'
import { createStationLengthSelector } from './stationLength'
import { XYMeasurementImportCsvButton } from './XYMeasurementImportCsvButton'

const MAX_NAME_LENGTH = 30

const UNIT_WORDS: Partial<Record<Locale, [metric: string, other: string]>> = {
  'it-it': ['meteri', 'piedi'],
  'ar-eg': ['المتر', 'قدم'],
  'es-es': ['metros', 'pies'],
  'zh-tw': ['米', '呎'],
}

/** The text marks its first paragraph as an element. */
export function incrementHint(): string {
  const [metric, other] = UNIT_WORDS[pageLocale] ?? ['meters', 'feet']
  const text = nls.nlsStationLineMarkerGrid.stationLineIncrement.replace(/<div[^>]*>(.*)<\/div>/, '$1\n\n')
  return format(text, { unitTxt: Measurement.currentUom === 'meters' ? metric : other })
}

function alignToGrid(): void {
  const aligned: { id?: string } = {}
  publish(Topic.getIdOfCurrentlyAlignedToGrid, aligned)
  kavri.transactor.alignGridToShape({
    attributeName: 'AlignToGrid',
    previouslySelectedId: aligned.id,
    value: true,
  })
}

/** The controls of the pages of field measurements. */
export const measurementSelectors = {
  XYMeasurementMarkerGrid: () => new XYMeasurementMarkerGrid(),
  StationLineMarkerGrid: () => new StationLineMarkerGrid(),
  TriangulationNetworkMeasurementsGrid: () => new TriangulationNetworkMeasurementsGrid(),
  XYMeasurementImportCsvButton: () => new XYMeasurementImportCsvButton(),
  AlignToGridButton: action(() => ({ label: nls.nlsAlignToGridButton.alignRulersAndGrid }), alignToGrid),
  StationLineStationLengthSelector: createStationLengthSelector,
  AngleNameTextBox: () =>
    _MixinShapeAttributeSelector(
      new TextBox({ className: 'kavriAngleNameTextBox', maxLength: MAX_NAME_LENGTH }),
      'Name',
      {
        convertExternalValueToInternalValue: (name) => String(name ?? ''),
      },
    ),
  ShapeAngleSelector: degrees(attribute('AngleMeasurementAngle'), 'kavriShapeRotationSelector'),
  AngleMeasurementRotationSelector: degrees(
    attribute('AngleMeasurementRotation'),
    'kavriShapeRotationSelector',
  ),
}
