/*
 * Holds each listed translation against the English texts. allTexts() flattens a locale into one
 * map, and the readers in `kept` reduce each text to the part that must agree. zz-zz isn't listed,
 * since textsOf() gives it the English texts themselves.
 */
import { describe, expect, test } from 'vitest'
import { type Locale, pointLabel, textsOf } from '.'

/** Every text under "bundle.key", in order; the lists of unit words aside. */
function allTexts(locale: Locale): Map<string, string> {
  const entries = Object.entries(textsOf(locale)).flatMap(([bundle, texts]) =>
    Object.entries(texts).map(([key, text]) => [`${bundle}.${key}`, text] as const),
  )
  return new Map(
    entries.filter((entry): entry is [`${string}.${string}`, string] => !Array.isArray(entry[1])),
  )
}

const english = allTexts('en-us')
/**
 * The patterns need the g flag; without it match() returns only the first hit.
 */
const all = (pattern: RegExp) => (text: string) => text.match(pattern) ?? []

/** The keys of the shortcut at the end of a text, however they are joined and spelled. */
function shortcut(text: string): string {
  // "(ALT/Opzione+C)" and "（ALT/選項 C）" both become "alt/optionc".
  const [, hint = ''] = /[(（]((?:ctrl|alt)[^)）]*)[)）]$/i.exec(text) ?? []
  return hint
    .replace(/opzione|選項/i, 'option')
    .replace('拖曳', 'drag')
    .replace(/ (or|o|或) /, '')
    .replace(/[+ ](?=.)/g, '')
    .toLowerCase()
}

/**
 * Exceptions are matched against "bundle.key", not the text, and must not have the g flag, which
 * would make test() remember its position between keys.
 */
const kept: [what: string, read: (text: string) => unknown, exceptions?: Partial<Record<Locale, RegExp>>][] =
  [
    ['placeholders', all(/\$?\{\w+\}|@\w+/g)],
    ['tags', all(/<\/?\w[^>]*>/g)],
    ['line breaks', all(/\n/g), { 'it-it': /distance\dHint/ }],
    [
      'digits',
      all(/[\d٠-٩]+/g),
      { 'it-it': /\.(ARCH|ENG)/, 'zh-tw': /twoWayLeftTurnLane/, 'ar-eg': /twoWayLeftTurnLane/ },
    ],
    ['shortcut keys', shortcut],
    ['closing colon or dots', (text) => /(?:[:：]|\.\.\.)$/.test(text)],
    ['being there', (text) => text.trim() !== ''],
  ]

describe.each([
  ['es-es', 85, 'A'],
  ['it-it', 75, 'A'],
  ['zh-tw', 40, '一個'],
  ['ar-eg', 25, 'أ'],
] as const)('%s', (locale, untranslated, firstLetter) => {
  const texts = allTexts(locale)

  test('has the keys of the English texts, in their order', () => {
    expect([...texts.keys()]).toEqual([...english.keys()])
  })

  test.each(kept)('keeps their %s', (_, read, exceptions) => {
    const readAll = (from: Map<string, string>) =>
      [...from].filter(([key]) => !exceptions?.[locale]?.test(key)).map(([key, text]) => [key, read(text)])
    expect(readAll(texts)).toEqual(readAll(english))
  })

  test('leaves in English only the names, letters and sentences that are meant to be', () => {
    expect([...texts.keys()].filter((key) => texts.get(key) === english.get(key))).toHaveLength(untranslated)
  })

  // 800 labels reach past index 702, where a 26-letter alphabet starts on three letters. Entries
  // of several characters could otherwise join into equal labels unnoticed.
  test('gives no two reference points one label', () => {
    const labels = Array.from({ length: 800 }, (_, index) => pointLabel(index, textsOf(locale).nlsLetters))
    expect([labels[0], labels[26], new Set(labels).size]).toEqual([firstLetter, firstLetter.repeat(2), 800])
  })
})
