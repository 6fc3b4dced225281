// How lengths are written. The desktop's options window reads them with this too: it imports nothing.

export interface NumberSigns {
  decimal: string
  group?: string
}

export type UnitWords = Readonly<Record<'feet' | 'inches' | 'meters' | 'centimeters', readonly string[]>>

/** A bare number, or metres, or centimetres, or feet and inches. Digits that are no number give NaN. */
export interface LengthParts {
  number?: number
  meters?: number
  centimeters?: number
  feet?: number
  inches?: number
}

export function buildGrammar(words: UnitWords): RegExp {
  const word = (list: readonly string[]) => `\\s?(?:${list.map(literally).join('|')})`
  const [feetWord, inchWord] = [word(words.feet), word(words.inches)]
  const number = '[\\d.,]+'
  const inches = `${number}(?:\\s+\\d+/\\d+)?|\\d+/\\d+`
  const forms = [
    `(?<number>${number})`,
    `(?<meters>${number})${word(words.meters)}`,
    `(?<centimeters>${number})${word(words.centimeters)}`,
    `(?<millimeters>${number})${word(['mm'])}`,
    `(?<feet>${number})${feetWord}(?:\\s+(?<inches>${inches})${inchWord})?`,
    `(?<onlyInches>${inches})${inchWord}`,
  ]
  return new RegExp(`^\\s*(?:${forms.join('|')})\\s*$`, 'i')
}

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')

/** Nothing for a text that fits no form. */
export function readParts(text: string, grammar: RegExp, signs: NumberSigns): LengthParts | undefined {
  const found = grammar.exec(text)?.groups
  if (!found) return undefined
  const { number, meters, centimeters, millimeters, feet, inches = found.onlyInches } = found
  const read = (digits: string) => readDigits(digits, signs)
  if (number) return { number: read(number) }
  if (meters) return { meters: read(meters) }
  if (centimeters) return { centimeters: read(centimeters) }
  if (millimeters) return { centimeters: read(millimeters) / 10 }
  const wholeFeet = feet ? read(feet) : 0
  if (inches && !Number.isInteger(wholeFeet)) return undefined
  return { feet: wholeFeet, inches: inches ? readInches(inches, read) : 0 }
}

/** Reads "6.5", "6 1/2" and "1/2". */
function readInches(text: string, read: (digits: string) => number): number {
  const [last, first] = text.split(/\s+/).reverse()
  if (!last.includes('/')) return read(last)
  const [numerator, denominator] = last.split('/').map(Number)
  const fraction = numerator / denominator
  const whole = first ? read(first) : 0
  return fraction < 1 && Number.isInteger(whole) ? whole + fraction : Number.NaN
}

/** Group signs may be left out, but not stand anywhere else: neither "3,5" nor "0,750" is an English number. */
export function readDigits(text: string, { decimal, group }: NumberSigns): number {
  const [whole, fraction = '', ...rest] = text.split(decimal)
  const groups = group ? whole.split(group) : [whole]
  const isGrouped =
    groups.length === 1 || (/^[1-9]\d{0,2}$/.test(groups[0]) && groups.slice(1).every(isGroup))
  const digits = `${groups.join('')}.${fraction}`
  return rest.length === 0 && isGrouped && /^\d+\.\d*$|^\.\d+$/.test(digits) ? Number(digits) : Number.NaN
}

const isGroup = (text: string) => /^\d{3}$/.test(text)
