import { Limits } from '../../../tenum'
import { convertFeetToStandardUnits, Measurement } from '../../../utility/Measurement'

const SMALLEST = convertFeetToStandardUnits(Limits.minTextSize)
const LARGEST = convertFeetToStandardUnits(Limits.maxTextSize)
/** Sizes that differ by less are the same length, converted twice. */
const ROUNDING = 1e-9

/** Sizes are in inches. */
export function constrainTextSize(size: unknown): number {
  return Math.min(LARGEST, Math.max(SMALLEST, Number(size) || 0))
}

export function isMinimumTextSize(size: number): boolean {
  return size <= Measurement.convertToStandardUnits(Limits.minTextSize)
}

export function isMaximumTextSize(size: number): boolean {
  return size >= Measurement.convertToStandardUnits(Limits.maxTextSize)
}

/** In whole steps of the unit of measure, and always at least one step away. */
export function scaleTextSize(size: number, factor: number): number {
  const scaled = Measurement.roundStandardUnits(size * factor)
  if (Math.abs(scaled - size) > ROUNDING) return scaled
  return size + Measurement.getMinimumStandardUnits() * Math.sign(factor - 1)
}
