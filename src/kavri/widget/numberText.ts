import { numberSigns, pageLocale } from '../nls'

/** A number as written in the page's language; NaN when the text is none. */
export function parseNumber(text: string, decimals = true): number {
  const { decimal, group } = numberSigns[pageLocale]
  const plain = text.trim().replaceAll(group, '').replace(decimal, '.')
  return (decimals ? /^-?(\d+\.?\d*|\.\d+)$/ : /^-?\d+$/).test(plain) ? Number(plain) : Number.NaN
}

export function formatNumber(value: number, maxDecimals = 8): string {
  const plain = value.toFixed(maxDecimals)
  const trimmed = plain.includes('.') ? plain.replace(/\.?0+$/, '') : plain
  return (trimmed === '-0' ? '0' : trimmed).replace('.', numberSigns[pageLocale].decimal)
}
