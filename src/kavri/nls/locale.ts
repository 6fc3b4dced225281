/** In the order in which a language without texts looks for its stand-in. */
export const supportedLocales = ['en-us', 'it-it', 'ar-eg', 'zz-zz', 'zh-tw', 'es-es'] as const

export type Locale = (typeof supportedLocales)[number]

/** Other languages get the first supported locale that begins with the same letter, else English. */
export function toSupportedLocale(language: string): Locale {
  const code = language.toLowerCase()
  return (
    supportedLocales.find((locale) => locale === code) ??
    supportedLocales.find((locale) => locale[0] === code[0]) ??
    'en-us'
  )
}

/**
 * The locale of the page: the one that its script element gives, as text or as the name of a global
 * function, else the browser's first language.
 */
export function findPageLocale(): Locale {
  if (typeof document === 'undefined') return 'en-us'
  const attribute = 'data-diagram-editor-locale'
  const given = document.querySelector(`script[${attribute}]`)?.getAttribute(attribute)?.trim() ?? ''
  const provider: unknown = Reflect.get(globalThis, given)
  const language = typeof provider === 'function' ? String(provider() ?? '') : given
  return toSupportedLocale(language || navigator.languages[0] || navigator.language)
}

/** Fixed, for the platform's own data writes other digits for some of these locales. */
export const numberSigns: Readonly<Record<Locale, { decimal: string; group: string }>> = {
  'en-us': { decimal: '.', group: ',' },
  'it-it': { decimal: ',', group: '.' },
  'ar-eg': { decimal: '.', group: ',' },
  'zz-zz': { decimal: '.', group: ',' },
  'zh-tw': { decimal: '.', group: ',' },
  'es-es': { decimal: ',', group: '.' },
}
