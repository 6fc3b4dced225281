import { i18n } from './i18n'

function freeze<T extends object>(record: T): T {
  for (const value of Object.values(record)) if (typeof value === 'object' && value !== null) freeze(value)
  return Object.freeze(record)
}

/** Folders beside the per-user data folder in which earlier installations kept their settings. */
export const USER_CONFIG_PRIOR_VERSIONS = [
  'Lintrova Draw NET 25.0',
  'Vadazir Erivid 8.1',
  'Orvadel Editor 8.1',
  'Orvadel Editor 8.0',
  'Orvadel Editor 7.7',
  'Orvadel Editor 7.6',
]

export const USER_CONFIG_DEFAULTS: Readonly<Record<string, unknown>> = freeze({
  userSettings: {
    laneWidth: '12ft',
    shoulderWidth: '6ft',
    stripeWidth: '4in',
    strokeWidth: '1in',
    uom: 'feetAndInches',
    showCurbReturnApex: false,
    dimInactiveLayer: true,
    outlineOnly: false,
    includeFieldMeasurements: false,
    includeFieldMeasurementsPrint: false,
    includeFieldMeasurementsExport: false,
    curbReturnSetback_paved: '5ft',
    curbReturnSetback_gravel: '5ft',
    curbReturnSetback_dirt: '5ft',
    interiorStripeSetback: '4ft',
    stripeDashLength: '8ft',
    stripeGapLength: '4ft',
    textSize: null,
    dirOfTravel: 'normal',
    exportOptions: {
      width: 1200,
      height: 1200,
      margin: 15,
      format: 'image/png',
      imageQuality: 0.75,
      resolutionPixels: 150,
      resolutionUnit: 'inch',
    },
    excludedSymbolCollections: [
      'FireSafetyPlan',
      'VostralRail',
      'MappingHazmat',
      'MappingMarkings',
      'MappingWildLand',
      'MarineWaterRescue',
      'ObjectsShoring',
      'ObjectsSuppression',
      'RadiationTools',
      'VehicleFire',
      'VehicleMilitary',
      'AircraftMilitary',
    ],
    excludedSymbolRegions: ['EG', 'ES', 'GB', 'IT', 'MS-Metric', 'SA', 'TW'],
  },
  gisConfiguration: {
    geoCodeScheme: { schemeId: 'ESRI' },
    mapSchemes: [{ schemeId: 'ESRI Base Layer' }],
  },
  templates: { custom: false, location: null, enableManagement: false },
  autoDraw: {
    dataSources: [
      {
        schemeId: 'OSM',
        displayName: i18n('Open Street Maps'),
        options: {
          include: {
            streets: true,
            streetLabels: true,
            structures: true,
            structureLabels: true,
            symbols: true,
            parking: false,
            crosswalks: true,
          },
        },
      },
      { schemeId: 'VectorTile', displayName: i18n('ESRI Vector Tile') },
    ],
  },
  measurementSystem: 'standard',
  usUOM: 'feetAndInches',
  metricUOM: 'meters',
})

export const WINDOW_CONFIG_DEFAULTS: Readonly<Record<string, unknown>> = freeze({ maximizeOnStartup: false })
