/*
 * Builds the property pages for shapes that hold measurements and registers them, each followed by
 * the style page, under names that shapes ask for. The registration happens while the module
 * loads, so it must be imported before createPropertyUI looks for one of these names; until then
 * the lookup falls back to the pages of NullPropertyUI. The pages with a grid of points share one
 * cycle: the grid is refreshed when the page shows and gets onGridBlur when it hides.
 */
import { features } from '../../utility/Compatibility'
import type { ShapeGetter } from '../../widget/_MixinShapeValueSelector'
import { incrementHint } from '../../widget/measurement'
import { item } from './cells'
import { definePropertyUI } from './registry'
import { section } from './Section'
import { PrimaryColorStylePropertyPage as Style } from './stylePages'

/** What was measured belongs to one shape. */
const forOneShape = { isFor: (getters: readonly ShapeGetter[]) => getters.length === 1, comesFirst: true }

const XYMeasurementPropertyPage = section({
  primaryClass: 'kavriXYMeasurementPropertyUI',
  topic: 'Measurement',
  title: 'measurementPointsPageTitle',
  ...forOneShape,
  rows: [
    {
      xyMeasurementImportCsvButton: item('XYMeasurementImportCsvButton'),
      xyMeasurementAlignToGridButton: item('AlignToGridButton', { gap: 'small' }),
    },
    { measurementsGrid: item('XYMeasurementMarkerGrid') },
  ],
  // Visibility is worked out again at each showing, and the import button stays hidden on iOS,
  // iPadOS and Android. The grid is refreshed here because the points may have changed while the
  // page was hidden.
  onShow({ xyMeasurementImportCsvButton, measurementsGrid }) {
    xyMeasurementImportCsvButton.visible = !(features.ios || features.ipadOS || features.android)
    measurementsGrid.refreshGrid()
  },
  onHide: ({ measurementsGrid }) => measurementsGrid.onGridBlur(),
})

const StationLineMeasurementsPropertyPage = section({
  primaryClass: 'kavriStationLinePropertyUI',
  topic: 'Measurement',
  title: 'measurementPointsPageTitle',
  ...forOneShape,
  rows: [
    {
      stationLineStationLengthSelector: item('StationLineStationLengthSelector', {
        label: 'stationLineIncrement',
      }),
      stationLineAlignToGridButton: item('AlignToGridButton', { gap: 'wide' }),
    },
    { measurementsGrid: item('StationLineMarkerGrid') },
  ],
  // The hint is made inside the handler, so its text is worked out when the spinner gets the
  // focus, not when the page is built. It has to be focusin: that event bubbles up to the
  // spinner's outer node from a field within, which focus does not.
  api({ stationLineStationLengthSelector: spinner, measurementsGrid }) {
    spinner.listen(spinner.domNode, 'focusin', () => measurementsGrid.showHint(incrementHint()))
    return {}
  },
  onShow: ({ measurementsGrid }) => measurementsGrid.refreshGrid(),
  onHide: ({ measurementsGrid }) => measurementsGrid.onGridBlur(),
})

/**
 * This page does not spread forOneShape, so nothing here ties it to a single selected shape.
 */
const triangulationNetworkPropertyPage = section({
  primaryClass: 'kavriTriangulationNetworkPropertyUI',
  title: 'measurementPointsPageTitle',
  rows: [{ measurementsGrid: item('TriangulationNetworkMeasurementsGrid') }],
  onShow: ({ measurementsGrid }) => measurementsGrid.refreshGrid(),
  onHide: ({ measurementsGrid }) => measurementsGrid.onGridBlur(),
})

const AngleMeasurementPropertyPage = section({
  primaryClass: 'kavriAngleMeasurementPropertyUI',
  topic: 'AngleMeasurementAngle',
  title: 'angleMeasurementPageTitle',
  ...forOneShape,
  rows: [
    { angleNameTextBox: item('AngleNameTextBox', { label: 'name' }) },
    {
      shapeAngle: item('ShapeAngleSelector', { label: 'shapeAngleSelector' }),
      shapeRotation: item('AngleMeasurementRotationSelector', { label: 'shapeRotationSelector' }),
    },
  ],
})

// With two shapes selected, isFor receives two getters and answers false, which leaves the style
// page.
definePropertyUI('XYMeasurementPropertyUI', XYMeasurementPropertyPage, Style)
definePropertyUI('StationLinePropertyUI', StationLineMeasurementsPropertyPage, Style)
// Names are compared exactly, so the small first letter must match what the shape returns from
// getPropertyUI.
definePropertyUI('triangulationNetworkPropertyUI', triangulationNetworkPropertyPage, Style)
definePropertyUI('AngleMeasurementPropertyUI', AngleMeasurementPropertyPage, Style)
