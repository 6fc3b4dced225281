import { isNumeric, isValid } from '../Utility/values'

/** Lengths are stored in inches. Users read and type them in feet or metres, the display units. */
export const uoms = Object.freeze({
  feetAndInches: 'feetAndInches',
  feetAndQuarterInches: 'feetAndQuarterInches',
  feetAndEighthInches: 'feetAndEighthInches',
  feetAndTenths: 'feetAndTenths',
  meters: 'meters',
})

export type Uom = keyof typeof uoms

/** The unit in force; `setCurrentUom` changes it. */
export let currentUom: Uom = uoms.feetAndInches

export function setCurrentUom(uom: Uom): void {
  currentUom = uom
}

export function isValidUOM(uom: unknown): uom is Uom {
  return typeof uom === 'string' && Object.hasOwn(uoms, uom)
}

export const oneFoot = 12
export const oneTenthFoot = 1.2
export const oneCentimeter = 1 / 2.54
export const oneMeter = 39.370078740157474

const METERS_PER_FOOT = 0.3048
const FEET_PER_METER = 3.280839895013123

interface Steps {
  /** In the display unit. */
  unit: number
  /** For lengths below one step, in the display unit. */
  finer: number
  inches: number
}

const STEPS: Record<Uom, Steps> = {
  feetAndInches: { unit: 1 / 12, finer: 1 / 120, inches: 1 },
  feetAndQuarterInches: { unit: 1 / 48, finer: 1 / 192, inches: 0.25 },
  feetAndEighthInches: { unit: 1 / 96, finer: 1 / 192, inches: 0.125 },
  feetAndTenths: { unit: 0.1, finer: 0.01, inches: 1.2 },
  meters: { unit: 0.01, finer: 0.001, inches: oneCentimeter },
}

const stepsOf = (uom: Uom) => STEPS[uom] ?? STEPS.meters

export function getMinimumUnit(uom: Uom = currentUom): number {
  return stepsOf(uom).unit
}

export function getMinimum(uom: Uom = currentUom): number {
  return stepsOf(uom).finer
}

export function getMinimumStandardUnits(uom: Uom = currentUom): number {
  return stepsOf(uom).inches
}

export function convertFeetToStandardUnits(feet: number): number {
  return feet * 12
}

export function convertStandardUnitsToFeet(inches: number): number {
  return inches / 12
}

export function convertStandardUnitsToMeters(inches: number): number {
  return (inches / 12) * METERS_PER_FOOT
}

export function convertMetersToStandardUnits(meters: number): number {
  return meters * FEET_PER_METER * 12
}

export function convertFeetToMeters(feet: number, roundToWhole = true): number {
  const meters = feet * METERS_PER_FOOT
  return roundToWhole ? Math.round(meters) : meters
}

/** What isn't there stays away; everything else becomes a number, NaN if need be. */
export type Measured<Value> = number | Extract<Value, null | undefined>

/** Inches of a display value. */
export function convertToStandardUnits<Value>(
  value: Value,
  uom: Uom = currentUom,
  rounded = true,
): Measured<Value> {
  return measure(value, (display) => {
    const inches = uom === uoms.meters ? convertMetersToStandardUnits(display) : display * 12
    return rounded ? roundStandardUnits(inches, uom) : inches
  })
}

/** Display value of inches. */
export function convertFromStandardUnits<Value>(
  inches: Value,
  uom: Uom = currentUom,
  rounded = true,
): Measured<Value> {
  return measure(inches, (length) => {
    const display = uom === uoms.meters ? convertStandardUnitsToMeters(length) : length / 12
    return rounded ? round(display, uom) : display
  })
}

/** Rounds a display value to the unit's step, below one step to the finer one. */
export function round<Value>(value: Value, uom: Uom = currentUom): Measured<Value> {
  return measure(value, (display) => roundTo(display, getMinimumUnit(uom), getMinimum(uom)))
}

/** The same for inches. */
export function roundStandardUnits<Value>(inches: Value, uom: Uom = currentUom): Measured<Value> {
  const finer = convertToStandardUnits(getMinimum(uom), uom, false)
  return measure(inches, (length) => roundTo(length, getMinimumStandardUnits(uom), finer))
}

/** In steps. A half goes up, also one that turning or moving a shape has left a hair short. */
const HAIR = 1e-7

function roundTo(value: number, step: number, finer: number): number {
  const used = Math.abs(value) < step ? finer : step
  return Math.round(value / used + HAIR) * used
}

function measure<Value>(value: Value, convert: (length: number) => number): Measured<Value> {
  if (!isValid(value)) return value as Measured<Value>
  if (!isNumeric(value)) return Number.NaN
  return value === 0 ? value : convert(Number(value))
}
