import { numberSigns, pageLocale } from '../nls'

/** The user's languages: of the program or page around the editor, and of the browser. Texts may have another one. */
export const userLanguages = (): string[] =>
  typeof document === 'undefined' ? [] : [document.documentElement.lang, navigator.language]

function writesFractionWith(sign: string, language: string): boolean {
  try {
    return new Intl.NumberFormat(language || undefined, { numberingSystem: 'latn' })
      .format(0.5)
      .includes(sign)
  } catch {
    // Pages may name any language.
    return false
  }
}

/**
 * Whether the text has a number such as "3,456" that the languages of texts and user read differently: laser
 * meters and people write it for a fraction where the texts take it for thousands.
 */
export function isUnsureNumber(text: string): boolean {
  const { group } = numberSigns[pageLocale]
  const isGrouped = new RegExp(`(?<![\\d.,])[1-9]\\d{0,2}\\${group}\\d{3}(?![\\d.,])`).test(text)
  return isGrouped && userLanguages().some((language) => writesFractionWith(group, language))
}
