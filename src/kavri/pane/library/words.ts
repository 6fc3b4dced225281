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

/** Chinese needs no blank beside a number or letter: "速限50". */
const SCRIPTS_MEET = /(?<=\p{Script=Han})(?=[a-z\d])|(?<=[a-z\d])(?=\p{Script=Han})/gu

/** Without accents. In Arabic the article is a part of its word, and many write one letter for another at the end. */
const plainOf = (text: string) =>
  text
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replaceAll('ى', 'ي')
    .replace(/(?<!\p{L})ال(?=\p{L}{2})/gu, '')
    .replace(SCRIPTS_MEET, ' ')

/** The words as most people search for them, in small letters. */
export function wordsOf(text: string): string[] {
  const said = text.toLowerCase()
  return (/[^ -~]/.test(said) ? plainOf(said) : said).split(/[\s,.;:/()'’،؛]+/).filter(Boolean)
}

/** The same for one and many. Short words are left as they are: "bus", "gas". */
export function stemsOf(words: readonly string[], locale: Locale): string[] {
  const endings = ENDINGS[locale] ?? []
  return words.map((word) => {
    const ending = word.length > 3 && endings.find(([pattern]) => pattern.test(word))
    return ending ? word.replace(...ending) : word
  })
}
