import { numberSigns, pageLocale } from '../nls'
import { writeDecimal } from '../utility/decimalKey'
import { readDigits } from '../utility/Measurement/grammar'
import { isUnsureNumber } from '../utility/unsureNumber'

/** A number as written in the page's language; NaN when the text is none. */
export function parseNumber(text: string, decimals = true): number {
  const signs = numberSigns[pageLocale]
  const [, minus, digits] = /^(-?)(.*)$/s.exec(text.trim())!
  if (decimals ? isUnsureNumber(digits) : digits.includes(signs.decimal)) return Number.NaN
  return (minus ? -1 : 1) * readDigits(digits, signs)
}

/** For keys in a field that takes numbers or lengths. */
export const writeDecimalSign = (event: KeyboardEvent): void =>
  writeDecimal(event, numberSigns[pageLocale].decimal)

export function formatNumber(value: number, maxDecimals = 8): string {
  const plain = value.toFixed(maxDecimals)
  const trimmed = plain.includes('.') ? plain.replace(/\.?0+$/, '') : plain
  return (trimmed === '-0' ? '0' : trimmed).replace('.', numberSigns[pageLocale].decimal)
}
