import { numberSigns, pageLocale } from '../nls'
import { readDigits } from '../utility/Measurement/grammar'

/** A number as written in the page's language; NaN when the text is none. */
export function parseNumber(text: string, decimals = true): number {
  const signs = numberSigns[pageLocale]
  const [, minus, digits] = /^(-?)(.*)$/s.exec(text.trim())!
  if (!decimals && digits.includes(signs.decimal)) return Number.NaN
  return (minus ? -1 : 1) * readDigits(digits, signs)
}

export function formatNumber(value: number, maxDecimals = 8): string {
  const plain = value.toFixed(maxDecimals)
  const trimmed = plain.includes('.') ? plain.replace(/\.?0+$/, '') : plain
  return (trimmed === '-0' ? '0' : trimmed).replace('.', numberSigns[pageLocale].decimal)
}
