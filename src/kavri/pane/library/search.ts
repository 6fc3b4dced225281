import { type Locale, pageLocale } from '../../nls'
import type { Item } from './items'
import { isPart, type Phrase, phraseOf, tellingOf, wordsOf } from './words'

const MAX_MATCHES = 99

export interface Match {
  item: Item
  score: number
}

interface Answer {
  score: number
  /** How many of the words the item has itself, in its name or keywords; 0 for a single one. */
  words: number
}

/** What an item is called. */
interface Names {
  locale: Locale
  name: Phrase
  aliases: readonly Phrase[]
  /** All stems of both. */
  stems: ReadonlySet<string>
}

/** The whole library is asked with each letter that is typed. */
const known = new WeakMap<Item, Names>()

function namesOf(item: Item, locale: Locale): Names {
  const before = known.get(item)
  if (before?.locale === locale) return before
  const [name, ...aliases] = [item.name, ...(item.keywords?.split('|') ?? [])].map((text) =>
    phraseOf(text, locale),
  )
  const names = { locale, name, aliases, stems: new Set([name, ...aliases].flatMap(({ stems }) => stems)) }
  known.set(item, names)
  return names
}

/**
 * The items that answer the text best, the best first: who has more of several words ("man", "gun") comes before who has
 * one of them in his name, then the score counts, then the order of the library. A folder lends its content a part of its
 * score.
 */
export function searchLibrary(items: readonly Item[], text: string, locale: Locale = pageLocale): Match[] {
  const typed = tellingOf(wordsOf(text), locale)
  const { stems, together, apart } = phraseOf(text, locale)
  const asked = [...new Set(stems)]
  const parts = typed.some(isPart) ? typed.filter(isPart) : typed
  const answers = new Map<Item, Answer>()

  const isWithin = ({ written }: Phrase) => parts.some((word) => written.includes(word))
  const isWhole = (phrase: Phrase) => phrase.apart === apart || phrase.together === together

  function answerOf(item: Item): Answer {
    const { name, aliases, stems } = namesOf(item, locale)
    const several = (count: number) => (count > 1 ? count : 0)
    if (isWhole(name)) return { score: 100, words: several(asked.length) }
    const isAlias = aliases.some(isWhole)
    // Several words that belong together are another name.
    if (isAlias && asked.length > 1) return { score: 99, words: asked.length }
    const inAll = asked.filter((stem) => stems.has(stem)).length
    const inName = asked.filter((stem) => name.stems.includes(stem)).length
    const share = inName && inName ** 2 / (name.stems.length * asked.length)
    // Who asks for a car means a sedan before a car battery.
    if (isAlias) return { score: 46 + 9 * share, words: 0 }
    const score = Math.min(90 * share + 5 * (inAll - inName), 99) || Number(isWithin(name))
    return { score, words: several(inAll) }
  }

  function walk(item: Item, inherited: number): void {
    const answer = answerOf(item)
    const score = Math.max(answer.score, inherited)
    if (!score && !namesOf(item, locale).aliases.some(isWithin)) return
    if (item.symbols) for (const symbol of item.symbols) walk(symbol, score / 4)
    else if (item.children) for (const folder of item.children) walk(folder, score / 2)
    else answers.set(item, { ...answer, score: Math.max(score, answers.get(item)?.score ?? 0) })
  }

  if (typed.length) for (const item of items) walk(item, 0)
  return Array.from(answers, ([item, answer]) => ({ item, ...answer }))
    .filter(({ item }) => item.filename)
    .sort((a, b) => b.words - a.words || b.score - a.score)
    .slice(0, MAX_MATCHES)
}
