import { round as roundDecimals } from '../UtilityMath'
import {
  convertFromStandardUnits,
  convertStandardUnitsToFeet,
  convertStandardUnitsToMeters,
  convertToStandardUnits,
  currentUom,
  uoms,
} from './units'

// Distances at the scene in inches, brought to the round numbers that a person would write down.

const isMetric = () => currentUom === uoms.meters

/** Down to whole feet or tenths of a metre. */
export function floorSceneDistance(inches: number): number {
  return convertToStandardUnits(
    isMetric()
      ? floor(convertStandardUnitsToMeters(inches) * 10) / 10
      : floor(convertStandardUnitsToFeet(inches)),
  )
}

/** To the nearest whole foot or tenth of a metre. */
export function roundSceneDistance(inches: number): number {
  const distance = isMetric() ? convertStandardUnitsToMeters(inches) : convertFromStandardUnits(inches)
  return convertToStandardUnits(roundDecimals(distance, isMetric() ? 1 : 0))
}

/** To the nearest whole inch or centimetre. */
export function roundSceneDistanceSmall(inches: number): number {
  if (!isMetric()) return Math.round(inches)
  return convertToStandardUnits(roundDecimals(convertStandardUnitsToMeters(inches), 2))
}

/** A whole number that conversion left a hair short stays whole. */
function floor(value: number): number {
  return Math.floor(value + 1e-9)
}
