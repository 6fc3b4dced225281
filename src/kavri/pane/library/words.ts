import type { Locale } from '../../nls'
import { cachedByText } from '../../utility/pathData'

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

/** Chinese needs no blank beside a number or letter: "速限50". */
const SCRIPTS_MEET = /(?<=\p{Script=Han})(?=[a-z\d])|(?<=[a-z\d])(?=\p{Script=Han})/gu

/**
 * The words in small letters and without accents, as most people search for them. In Arabic the article is
 * written as a part of its word, and many write one letter for another at the end.
 */
export const wordsOf: (text: string) => readonly string[] = cachedByText((text) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .toLowerCase()
    .replaceAll('ى', 'ي')
    .replace(SCRIPTS_MEET, ' ')
    .split(/[\s,.;:/()'’،؛]+/)
    .map((word) => word.replace(/^ال(?=..)/, ''))
    .filter(Boolean),
)

/** The same for one and many. Short words are left as they are: "bus", "gas". */
function stemOf(word: string, locale: Locale): string {
  const ending = word.length > 3 && ENDINGS[locale]?.find(([pattern]) => pattern.test(word))
  return ending ? word.replace(...ending) : word
}

const stemmers = new Map<Locale, (text: string) => readonly string[]>()

/** The stems of the words in a text. Those of the whole library are asked for with each letter that is typed. */
export function stemsIn(text: string, locale: Locale): readonly string[] {
  let stemmer = stemmers.get(locale)
  if (!stemmer) {
    stemmer = cachedByText((said) => wordsOf(said).map((word) => stemOf(word, locale)))
    stemmers.set(locale, stemmer)
  }
  return stemmer(text)
}
