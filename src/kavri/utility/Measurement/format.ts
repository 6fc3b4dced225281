import { numberSigns, pageLocale, toSupportedLocale } from '../../nls'
import { toFixed } from '../UtilityMath'
import { currentUom, round, type Uom, uoms } from './units'

export interface FormatOptions {
  uom?: Uom
  /** Shows what is finer than the unit's step, and whole metres without decimals. */
  fine?: boolean
  locale?: string
}

/** Parts of an inch that hold every step of the unit. */
const PARTS: Partial<Record<Uom, number>> = { feetAndQuarterInches: 16, feetAndEighthInches: 16 }
const FINE = 10000

/**
 * The text of a display value: "12 ft 6 1/4 in", "12.5 ft" or "3.80 m". `parse` reads it back to the
 * same value. Every locale knows these unit words.
 */
export function format(
  value: number,
  { uom = currentUom, fine = false, locale }: FormatOptions = {},
): string {
  if (!Number.isFinite(value)) return ''
  if (value < 0) return `-${format(-value, { uom, fine, locale })}`
  const { decimal } = numberSigns[locale ? toSupportedLocale(locale) : pageLocale]
  const length = fine ? value : round(value, uom)
  const write = (number: number) => toFixed(number, fine ? 6 : 3).replace('.', decimal)
  if (uom === uoms.meters) return `${writeMeters(write(length), decimal, fine)} m`
  if (uom === uoms.feetAndTenths) return `${write(length)} ft`
  return formatFeetAndInches(length, fine ? FINE : (PARTS[uom] ?? 10), write)
}

/** Centimetres always show, for they say how finely was measured. */
function writeMeters(digits: string, decimal: string, mayBeWhole: boolean): string {
  const [whole, fraction = ''] = digits.split(decimal)
  return mayBeWhole && !fraction ? whole : `${whole}${decimal}${fraction.padEnd(2, '0')}`
}

function formatFeetAndInches(
  length: number,
  partsPerInch: number,
  write: (number: number) => string,
): string {
  const parts = Math.round(length * 12 * partsPerInch)
  const feet = Math.floor(parts / (12 * partsPerInch))
  const rest = parts % (12 * partsPerInch)
  const inches = partsPerInch === 16 ? writeFraction(rest) : write(rest / partsPerInch)
  if (!rest) return `${feet} ft`
  return feet ? `${feet} ft ${inches} in` : `${inches} in`
}

/** Sixteenths as "6 1/4". */
function writeFraction(sixteenths: number): string {
  const whole = Math.floor(sixteenths / 16)
  let [numerator, denominator] = [sixteenths % 16, 16]
  if (!numerator) return String(whole)
  while (numerator % 2 === 0) [numerator, denominator] = [numerator / 2, denominator / 2]
  return `${whole || ''} ${numerator}/${denominator}`.trim()
}
