import { frozen } from './frozen'

/**
 * Limits and defaults. Each has its own unit: "display unit" is the one that the user has chosen.
 */
export const Limits = frozen({
  // Lines, text and general sizes
  maxLineWidth: 50, // display unit; feet
  maxTerminatorWidth: 300, // display unit
  minIntervalWidth: 0.01, // feet
  maxIntervalWidth: 100, // feet
  minShapeLength: 0.1 / 12, // feet
  maxShapeLength: 45000, // feet
  minShapeWidth: 0.1 / 12, // feet
  minShapeHeight: 0.1 / 12, // feet
  maxWidth: 500, // feet
  maxCornerRadius: 22500, // feet
  maxShapeChord: 45000, // feet
  minShapeOrdinate: 0, // feet
  maxShapeOrdinate: 45000, // feet
  minCircleRadius: 0.1 / 12, // feet
  maxCircleRadius: 45000, // feet
  minRotation: 0, // degrees
  maxRotation: 360, // degrees
  minTextSize: 0.1 / 12, // feet
  maxTextSize: 500, // feet
  maxTextLength: 2000, // characters
  defaultCalloutStrokeWidth: 0.15, // feet
  maxSymbolLinearLength: 5000, // feet
  minFeatureSize: 1 / 12, // display unit
  maxFeatureSize: 10000, // display unit
  maxDiagramCoordinate: 190080, // inches
  // Streets and road markings
  minLaneWidth: 1, // feet
  maxLaneWidth: 100, // feet
  turnBayMaxSizeFactor: 4, // factor
  minStallWidth: 1, // feet
  maxStallWidth: 200, // feet
  minStallLength: 1, // feet
  maxStallLength: 200, // feet
  defaultCrosswalkWidth: 6, // feet
  defaultCrosswalkOutsideStripeWidth: 8 / 12, // feet
  defaultCrosswalkVerticalStripeWidth: 1, // feet
  defaultCrosswalkVerticalGapWidth: 1.5, // feet
  defaultCrosswalkZebraStripeWidth: 1.5, // feet
  defaultCrosswalkZebraGapWidth: 1, // feet
  minCrosswalkWidth: 1, // feet
  maxCrosswalkWidth: 200, // feet
  maxCrosswalkLength: 7400, // feet
  maxCrosswalkStripeGapWidth: 20, // feet
  minCurbReturnSetback: 1, // feet
  maxCurbReturnSetback: 50, // feet
  maxInteriorStripeSetback: 50, // feet
  minStripeDashLength: 1, // feet
  maxStripeDashLength: 200, // feet
  minStripeGapLength: 1, // feet
  maxStripeGapLength: 200, // feet
  defaultOffsetArcTransitionRadius: 30, // inches
  defaultOffsetArcTransitionLengthFactor: 1.33, // factor
  defaultOffsetArcTransitionPercentFromStart: 0.5, // fraction
  defaultOffsetArcCurveStartOffset: 0.2, // fraction
  minOffsetArcCurveStartOffset: 0.05, // fraction
  maxAutoDrawStreetCount: 200, // streets
  // Structures and stairs
  minWallWidth: 0.1 / 12, // feet
  maxWallWidth: 10, // feet
  minWallLength: 1, // feet
  maxWallLength: 1000, // feet
  minWindowWidth: 0.1 / 12, // feet
  maxWindowWidth: 100, // feet
  minWallOpeningWidth: 0.1 / 12, // feet
  maxWallOpeningWidth: 100, // feet
  minDoorGarageWidth: 1, // feet
  maxDoorGarageWidth: 100, // feet
  minDoorGarageHeight: 1, // feet
  maxDoorGarageHeight: 100, // feet
  minTreadDepth: 1 / 12, // feet
  maxTreadDepth: 200, // feet
  defaultTreadDepth: 10 / 12, // feet
  minTreadWidth: 1 / 12, // feet
  maxTreadWidth: 200, // feet
  defaultTreadWidth: 3, // feet
  minStairAngle: 30, // degrees
  defaultStairTextSize: 15, // inches
  minCounterWidth: 2, // inches
  maxCounterWidth: 240, // inches
  defaultCounterWidth: 24, // inches, and device pixels
  // Measurements, printing, files and templates
  maxStationLength: 500, // feet
  maxStationLineDistance: 189600, // inches
  maxXYMeasurementDistance: 189600, // inches
  minCsvImportColumns: 3, // columns
  maxCsvImportColumns: 10, // columns
  maxCsvImportRows: 500, // rows
  minPrintScale: 1 / 12, // feet
  maxPrintScale: 10000, // feet
  maxFileLoadSizeInMb: 150, // megabytes of 1048576 bytes
  templateMinDistance: 100, // see use
  templateMaxDistance: 633360, // see use
})

export const zoomPan = frozen({
  // Device pixels kept free around the drawing.
  marginPixels: 26,
  // Inches per device pixel: the closest zoom, and the zoom after a reset.
  minUserUnitsPerPixel: 0.004,
  initialUserUnitsPerPixel: 2.5,
  // Fractions.
  zoomInOutPercent: 0.5,
  wheelZoomPercent: 0.15,
  pinchZoomThresholdPercent: 0.025,
})

/** Device pixels per typographic point. */
export const displayPxPerPt = 96 / 72

/** Margins of placed text, as fractions of the text size. */
export const textMargin = frozen({ x: 0.2, y: 0.17 })

export const guideSize = frozen({ rightAngleSymbolPixels: 22, guidelineBoxInflatePixels: 50 })

export const MeasuringTapeSizes = frozen({
  fontSizePt: 8,
  strokeWidthSizePt: 0.25,
  minStrokeWidthSizePx: 0.5,
  tapeWidthSizePt: 8,
  minTapeWidthSizePx: 10,
  majorUnitTickLengthPt: 8,
  minMinorMeasurementLengthPts: 5,
})

/** How much shorter than the longest a ruler's hatch mark is, as a fraction. */
export const RulerHatchShrinkPct = frozen({ major: 0, mid: 0.3, minor: 0.5, micro: 0.75 })
