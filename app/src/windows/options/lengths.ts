import {
  buildGrammar,
  type LengthParts,
  type NumberSigns,
  readParts,
} from '../../../../src/kavri/utility/Measurement/grammar'
import { getLocale, i18n } from '../../utility/i18n'

export const UOMS = [
  'feetAndInches',
  'feetAndQuarterInches',
  'feetAndEighthInches',
  'feetAndTenths',
  'meters',
] as const

export type Uom = (typeof UOMS)[number]

/** Whole feet and metres, or inches, tenths of a foot and centimetres. */
export type StepKind = 'major' | 'minor'

/** In the units in which it was written: metres, or centimetres, or feet and inches. */
export type Length = Omit<LengthParts, 'number'>

const POINT: NumberSigns = { decimal: '.' }
const CM_PER_INCH = 2.54
const FEET_PER_METER = 3.28084

/** Half up, also where the double lies a hair below the half. */
export const round = (value: number, decimals = 0) =>
  Math.round(value * 10 ** decimals + 1e-7) / 10 ** decimals

const isMetric = ({ meters, centimeters }: Length) => meters !== undefined || centimeters !== undefined

/** The signs with which the user's language writes numbers. */
export function localSigns(): NumberSigns {
  try {
    const half = new Intl.NumberFormat(getLocale(), { numberingSystem: 'latn' }).format(0.5)
    if (half.includes(',')) return { decimal: ',', group: '.' }
  } catch {
    // The locale comes from a settings file and may be none.
  }
  return { decimal: '.', group: ',' }
}

function read(text: unknown, uom: Uom, signs: NumberSigns): Length | undefined {
  const grammar = buildGrammar({
    feet: ["'", '’', 'ft', 'feet', i18n('ft'), i18n('feet')],
    inches: ['"', '”', 'in', 'inch', 'inches', i18n('in'), i18n('inch'), i18n('inches')],
    meters: ['m', 'meters', i18n('m'), i18n('meters')],
    centimeters: ['cm', 'centimeters', i18n('cm'), i18n('centimeters')],
  })
  const parts = readParts(`${text}`, grammar, signs)
  if (!parts || !Object.values(parts).every(Number.isFinite)) return undefined
  if (parts.number === undefined) return parts
  return uom === 'meters' ? { meters: parts.number } : { feet: parts.number, inches: 0 }
}

/**
 * What a user has typed, or a settings file holds; a bare number is in the unit. Fields show a point in every
 * language, so it never groups thousands where it could begin a fraction, as in "3.456 m".
 */
export function parseMeasurementText(text: unknown, uom: Uom = 'feetAndInches'): Length | undefined {
  return read(text, uom, POINT) ?? read(text, uom, localSigns())
}

/** With a point and a unit, so that it is the same length in every language and unit. */
export function toStoredText({ meters, centimeters, feet = 0, inches = 0 }: Length): string {
  if (meters !== undefined) return `${round(meters, 6)}m`
  if (centimeters !== undefined) return `${round(centimeters, 6)}cm`
  return writeFeetAndInches(round(feet, 6), round(inches, 6)) || "0'"
}

const writeFeetAndInches = (feet: number, inches: number) =>
  [feet && `${feet}'`, inches && `${inches}"`].filter(Boolean).join(' ')

function carry(feet: number, inches: number) {
  const dozens = Math.floor(inches / 12)
  return { feet: feet + dozens, inches: round(inches - 12 * dozens, 6) }
}

/** Whole centimetres from a metre on, tenths of one below. */
function convertFeetInchesToMetric({ feet = 0, inches = 0 }: Length): Length {
  const total = CM_PER_INCH * (12 * feet + inches)
  return total < 100 ? { centimeters: round(total, 1) } : { meters: round(total) / 100 }
}

function convertMetricToFeetInches({ meters = 0, centimeters = 0 }: Length) {
  const total = FEET_PER_METER * (meters + centimeters / 100)
  return carry(Math.floor(total), round(12 * (total % 1), 1))
}

/** Feet with a fraction become whole feet and whole inches. */
function splitDecimalFeet({ feet = 0, inches = 0 }: Length) {
  return carry(Math.floor(feet), inches + round(12 * (feet % 1)))
}

const inFeetAndInches = (length: Length) =>
  isMetric(length) ? convertMetricToFeetInches(length) : splitDecimalFeet(length)

function inInches(length: Length): number {
  const { feet = 0, inches = 0 } = isMetric(length) ? convertMetricToFeetInches(length) : length
  return 12 * feet + inches
}

/** The text that shows the length in the unit; empty for none. */
export function formatMeasurement(
  length: Length | undefined,
  uom: Uom,
  stepKind?: StepKind,
  wholeCentimeters = false,
): string {
  if (!length) return ''
  if (uom === 'meters') {
    const metric = isMetric(length) ? length : convertFeetInchesToMetric(splitDecimalFeet(length))
    const { meters = 0, centimeters = 0 } = metric
    const shown = wholeCentimeters ? round(centimeters) : centimeters
    return shown ? `${shown}cm` : `${meters}m`
  }
  if (uom === 'feetAndTenths') {
    const { feet = 0, inches = 0 } = isMetric(length) ? convertMetricToFeetInches(length) : length
    const text = inches ? round(feet + inches / 12, 1).toFixed(1) : `${feet}`
    return Number(text) > 0 ? text : '0.1'
  }
  const { feet, inches } = inFeetAndInches(length)
  return writeFeetAndInches(feet, round(inches, 4)) || (stepKind === 'major' ? "0'" : '0"')
}

/** The length after one press of a spinner's button. It never goes below nothing. */
export function stepMeasurement(length: Length, uom: Uom, stepKind: StepKind, direction: 1 | -1): Length {
  if (uom === 'meters') {
    const metric = isMetric(length) ? length : convertFeetInchesToMetric(length)
    return (stepKind === 'major' ? stepMeters : stepCentimeters)(metric, direction)
  }
  if (uom === 'feetAndTenths') {
    const amount = stepKind === 'major' ? direction : direction / 10
    return { feet: Math.max(0, round(inInches(length) / 12 + amount, 1)) }
  }
  const { feet, inches } = inFeetAndInches(length)
  if (stepKind === 'major') return { feet: Math.max(0, feet + direction) }
  return carry(0, Math.max(0, 12 * feet + Math.floor(inches + direction)))
}

/** Down from a fraction goes one metre further than the next whole one. */
function stepMeters({ meters = 0, centimeters = 0 }: Length, direction: number): Length {
  return { meters: Math.max(0, Math.floor(meters + centimeters / 100) + direction) }
}

function stepCentimeters({ meters = 0, centimeters = 0 }: Length, direction: number): Length {
  if (meters > 0) return { meters: Math.max(0, round(meters + direction / 100, 2)) }
  return { centimeters: Math.max(0, round(centimeters + direction, 1)) }
}

/**
 * Both limits are included. Metric lengths count to a tenth of an inch, so that "91.4cm" passes for 3 ft,
 * but fall no further short of the minimum than "2.5cm" does of an inch: the editor would refuse them.
 */
export function isMeasurementInRange(length: Length | undefined, min: string, max: string): boolean {
  if (!length) return false
  const [lowest, highest] = [min, max].map((limit) => inInches(parseMeasurementText(limit)!))
  const { meters = 0, centimeters = 0 } = length
  if (isMetric(length) && 100 * meters + centimeters < 2.5 * lowest) return false
  return lowest <= inInches(length) && inInches(length) <= highest
}
