import type { Locale } from '../../nls'

type Ending = readonly [pattern: RegExp, instead: string]

/** What one and many don't have in common. */
const ENDINGS: Partial<Record<Locale, readonly Ending[]>> = {
  'en-us': [
    [/ies$/, 'y'],
    [/es$|(?<=[^us])s$|e$/, ''],
  ],
  'es-es': [
    [/(z|ces?)$/, 'c'],
    [/es$|(?<=[^u])s$|e$/, ''],
  ],
  'it-it': [[/h?[aeio]+$/, '']],
  'ar-eg': [[/(ات|ين|ون|ة|ه)$/, '']],
}

/** The words in small letters and without accents, as most people search for them. */
export const wordsOf = (text: string): string[] =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .split(/[\s,.;:/]+/)
    .filter(Boolean)

/** The same for one and many. Short words are left as they are: "bus", "gas". */
export function stemOf(word: string, locale: Locale): string {
  const ending = word.length > 3 && ENDINGS[locale]?.find(([pattern]) => pattern.test(word))
  return ending ? word.replace(...ending) : word
}
