import { type Locale, numberSigns, pageLocale, textsOf, toSupportedLocale } from '../../nls'
import { isNonEmptyString, isNumeric } from '../Utility/values'
import {
  convertFeetToMeters,
  convertMetersToStandardUnits,
  convertStandardUnitsToFeet,
  convertToStandardUnits,
  currentUom,
  type Measured,
  round,
  type Uom,
  uoms,
} from './units'

export interface ParseOptions {
  uom?: Uom
  locale?: string
  /** In place of those of the locale; without a group sign, numbers are digits and a fraction. */
  numberSigns?: NumberSigns
}

interface NumberSigns {
  decimal: string
  group?: string
}

/** The display value of a length as people write it, such as "5 ft 6 1/2 in"; NaN when it is none. */
export function parse(text: unknown, options: ParseOptions = {}, rounded = true): number {
  if (!isNonEmptyString(text)) return Number.NaN
  const uom = options.uom || currentUom
  const locale = options.locale ? toSupportedLocale(options.locale) : pageLocale
  const value = readLength(text, uom, locale, options.numberSigns ?? numberSigns[locale])
  return rounded ? round(value, uom) : value
}

/** Lengths in settings and files: English words and a decimal point in every locale, unless a user typed them. */
export function parseStored(text: unknown, uom: Uom = currentUom): number {
  const numberSigns = { decimal: '.' }
  const readings: ParseOptions[] = [{ locale: 'en-us', numberSigns }, { numberSigns }, {}]
  const values = readings.map((options) => parse(text, { ...options, uom }))
  return values.find((value) => !Number.isNaN(value)) ?? Number.NaN
}

/** Inches of a display value or a typed length. */
export function convertMeasurementToStandardUnits<Value>(
  value: Value,
  uom: Uom = currentUom,
  rounded = true,
  locale?: string,
): Measured<Value> {
  const isText = typeof value === 'string' && !isNumeric(value)
  const display = isText ? parse(value, { uom, locale }, rounded) : value
  return convertToStandardUnits(display, uom, rounded) as Measured<Value>
}

function readLength(text: string, uom: Uom, locale: Locale, signs: NumberSigns): number {
  const found = grammarOf(locale).exec(text)?.groups
  if (!found) return Number.NaN
  const { number, meters, centimeters, feet, inches = found.onlyInches } = found
  const read = (digits: string) => readNumber(digits, signs)
  if (number) return read(number)
  if (meters) return fromMeters(read(meters), uom)
  if (centimeters) return fromMeters(read(centimeters) / 100, uom)
  const wholeFeet = feet ? read(feet) : 0
  if (inches && !Number.isInteger(wholeFeet)) return Number.NaN
  const total = wholeFeet + (inches ? readInches(inches, read) / 12 : 0)
  return uom === uoms.meters ? convertFeetToMeters(total, false) : total
}

function fromMeters(meters: number, uom: Uom): number {
  return uom === uoms.meters ? meters : convertStandardUnitsToFeet(convertMetersToStandardUnits(meters))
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

/** Group signs may be left out, but not stand anywhere else: "3,5" is no English number. */
function readNumber(text: string, { decimal, group }: NumberSigns): number {
  const [whole, fraction = '', ...rest] = text.split(decimal)
  const groups = group ? whole.split(group) : [whole]
  const isGrouped = groups.length === 1 || (/^\d{1,3}$/.test(groups[0]) && groups.slice(1).every(isGroup))
  const digits = `${groups.join('')}.${fraction}`
  return rest.length === 0 && isGrouped && /^\d+\.\d*$|^\.\d+$/.test(digits) ? Number(digits) : Number.NaN
}

const isGroup = (text: string) => /^\d{3}$/.test(text)

const grammars = new Map<Locale, RegExp>()

function grammarOf(locale: Locale): RegExp {
  const known = grammars.get(locale)
  if (known) return known
  const grammar = buildGrammar(locale)
  grammars.set(locale, grammar)
  return grammar
}

function buildGrammar(locale: Locale): RegExp {
  const words = textsOf(locale).nlsMeasurement
  const word = (list: readonly string[]) => `\\s?(?:${list.map(literally).join('|')})`
  const [feetWord, inchWord] = [word(words.feet), word(words.inches)]
  const number = '[\\d.,]+'
  const inches = `${number}(?:\\s+\\d+/\\d+)?|\\d+/\\d+`
  const forms = [
    `(?<number>${number})`,
    `(?<meters>${number})${word(words.meters)}`,
    `(?<centimeters>${number})${word(words.centimeters)}`,
    `(?<feet>${number})${feetWord}(?:\\s+(?<inches>${inches})${inchWord})?`,
    `(?<onlyInches>${inches})${inchWord}`,
  ]
  return new RegExp(`^\\s*(?:${forms.join('|')})\\s*$`, 'i')
}

const literally = (text: string) => text.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')
