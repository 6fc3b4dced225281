import * as arabic from './ar-eg'
import * as english from './en-us'
import * as spanish from './es-es'
import * as italian from './it-it'
import { findPageLocale, type Locale } from './locale'
import * as chinese from './zh-tw'

export { format } from './format'
export { type Locale, numberSigns, supportedLocales, toSupportedLocale } from './locale'
export { pointLabel } from './pointLabel'

type Bundle<Root> = { readonly [Key in keyof Root]: Root[Key] extends string ? string : readonly string[] }

/** All texts of one locale, by bundle and key. */
export type Texts = { readonly [Name in keyof typeof english]: Bundle<(typeof english)[Name]> }

const translations: Partial<Record<Locale, Texts>> = {
  'ar-eg': arabic,
  'es-es': spanish,
  'it-it': italian,
  'zh-tw': chinese,
}

export const textsOf = (locale: Locale): Texts => translations[locale] ?? english

/** The locale of the page, for as long as the page lives. */
export const pageLocale = findPageLocale()

/** The texts of the page: `nls.core.undo`, `nls.nlsToolbar.draw`. */
export const nls = textsOf(pageLocale)

/** The text under a key that is put together at run time; nothing when the bundle lacks it. */
export function findText(bundle: Texts[keyof Texts], key: string): string | undefined {
  const text: unknown = Object.hasOwn(bundle, key) ? Reflect.get(bundle, key) : undefined
  return typeof text === 'string' ? text : undefined
}
