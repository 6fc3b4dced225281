import { Measurement } from '../../utility/Measurement'
import { formatNumber } from '../../widget/numberText'

// How paper is measured, in display units like all that is typed, and how a scale is told.

const { uoms } = Measurement
const isMetric = () => Measurement.currentUom === uoms.meters

/** Millimetres or hundredths of an inch: the finest that paper is measured in. */
export const paperParts = () => (isMetric() ? 1000 : 1200)

/** The same for the scene, or thousandths of a foot where the drawing has tenths. */
export const sceneParts = () => (Measurement.currentUom === uoms.feetAndTenths ? 1000 : paperParts())

export const toSteps = (length: number, parts: number) => Math.round(length * parts) / parts

const toDisplay = (inches: number) =>
  Measurement.convertFromStandardUnits(inches, Measurement.currentUom, false)

export const toInches = (length: number) =>
  Measurement.convertToStandardUnits(length, Measurement.currentUom, false)

export const toPaperLength = (inches: number) => toSteps(toDisplay(inches), paperParts())

export const formatPaperLength = (length: number) =>
  isMetric()
    ? `${formatNumber(length * 100, 1)} cm`
    : Measurement.format(length, { uom: uoms.feetAndInches, fine: true })

/** In tenths of a foot where the drawing is; a scale of whole metres has no decimals. */
export function formatSceneLength(length: number): string {
  const { currentUom } = Measurement
  const isDecimal = isMetric() || currentUom === uoms.feetAndTenths
  return Measurement.format(length, { uom: isDecimal ? currentUom : uoms.feetAndInches, fine: true })
}

/** The length on paper that a scale starts from, in inches. */
const scaleUnit = () => (isMetric() ? Measurement.oneCentimeter : 1)

export const formatScaleUnit = () => formatPaperLength(toPaperLength(scaleUnit()))

/** The length at the scene that this unit stands for; the factor is inches of paper for each inch of diagram. */
export const toSceneLength = (scaleFactor: number) => toDisplay(scaleUnit() / scaleFactor)

export const toScaleFactor = (sceneLength: number) => scaleUnit() / toInches(sceneLength)

/** "1 in = 20 ft" */
export const formatScale = (scaleFactor: number) =>
  `${formatScaleUnit()} = ${formatSceneLength(toSceneLength(scaleFactor))}`

/** The largest scale up to this one that can be told exactly. */
export function roundScale(scaleFactor: number): number {
  const parts = sceneParts()
  return toScaleFactor(Math.ceil(toSceneLength(scaleFactor) * parts) / parts)
}
