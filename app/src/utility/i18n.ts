/** Texts of one locale, by their English wording. */
export type TextTable = Readonly<Record<string, string>>

const NOT_TRANSLATED = '=== NOT TRANSLATED ==='

let locale = 'en-US'
let table: TextTable = {}

export function setLocale(newLocale: string, texts: TextTable): void {
  locale = newLocale
  table = texts
}

export function getLocale(): string {
  return locale
}

/** The engine goes by a language's first letter: it would give Italian for Indonesian. */
export function getEngineLocale(): string {
  return /^(ar|es|it|zh|zz)(-|$)/i.test(locale) ? locale : 'en-US'
}

export function getTexts(): TextTable {
  return table
}

/** The text in the program's locale; "%s" and "%d" take the values in order. */
export function i18n(english: string, ...values: (string | number)[]): string {
  const entry = Object.hasOwn(table, english) ? table[english]! : english
  const text = entry === NOT_TRANSLATED ? english : entry
  let next = 0
  return text.replace(/%[sd]/g, (placeholder) => (next < values.length ? `${values[next++]}` : placeholder))
}
