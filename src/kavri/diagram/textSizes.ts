import { Limits } from '../tenum'
import { convertToStandardUnits, getMinimumStandardUnits, roundStandardUnits } from '../utility/Measurement'

// Sizes are in inches.
const SMALLEST = 0.1
const LARGEST = 6000

export function constrainTextSize(size: number): number {
  return Math.min(LARGEST, Math.max(SMALLEST, size))
}

export function isMinimumTextSize(size: number): boolean {
  return size <= convertToStandardUnits(Limits.minTextSize)
}

export function isMaximumTextSize(size: number): boolean {
  return size >= convertToStandardUnits(Limits.maxTextSize)
}

/** In whole steps of the unit of measure, and always at least one step away. */
export function scaleTextSize(size: number, factor: number): number {
  const scaled = roundStandardUnits(size * factor)
  return scaled === size ? size + getMinimumStandardUnits() * Math.sign(factor - 1) : scaled
}
