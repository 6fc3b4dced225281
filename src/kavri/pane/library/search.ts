import { type Locale, pageLocale } from '../../nls'
import type { Item } from './items'
import { stemsIn, wordsOf } from './words'

const MAX_CANDIDATES = 401
const MAX_MATCHES = 99

export interface Match {
  item: Item
  score: number
}

/** The items that answer the text best, the best first. A folder lends its content a part of its score. */
export function searchLibrary(items: readonly Item[], text: string, locale: Locale = pageLocale): Match[] {
  const typed = wordsOf(text)
  const query = stemsIn(text, locale)
  const scores = new Map<Item, number>()

  const isWithin = (said: string) => typed.some((word) => said.includes(word))
  const isAsked = (stem: string) => query.includes(stem)
  const isAll = (stems: readonly string[]) =>
    stems.length === query.length && stems.every((stem, i) => stem === query[i])

  function scoreOf({ name, keywords = '' }: Item): number {
    const stems = stemsIn(name, locale)
    if (isAll(stems)) return 100
    const aliases = keywords.split('|').map((keyword) => stemsIn(keyword, locale))
    // Several words that belong together are another name.
    if (query.length > 1 && aliases.some(isAll)) return 99
    const inName = new Set(stems.filter(isAsked))
    const inKeywords = new Set(aliases.flat().filter((stem) => isAsked(stem) && !inName.has(stem)))
    const share = inName.size && inName.size ** 2 / (stems.length * query.length)
    return Math.min(90 * share + 5 * inKeywords.size, 99) || Number(isWithin(wordsOf(name).join(' ')))
  }

  function walk(item: Item, inherited: number): void {
    const score = Math.max(scoreOf(item), inherited)
    if (item.symbols) for (const symbol of item.symbols) walk(symbol, score / 4)
    else if (item.children) for (const folder of item.children) walk(folder, score / 2)
    else scores.set(item, Math.max(score, scores.get(item) ?? 0))
  }

  const candidates = items.filter(
    (item) => scoreOf(item) > 0 || isWithin(wordsOf(item.keywords ?? '').join(' ')),
  )
  for (const item of candidates.slice(0, MAX_CANDIDATES)) walk(item, 0)
  return Array.from(scores, ([item, score]) => ({ item, score }))
    .filter(({ item }) => item.filename)
    .sort((a, b) => b.score - a.score || compare(a.item.name, b.item.name))
    .slice(0, MAX_MATCHES)
}

const compare = (a: string, b: string) => (a < b ? -1 : Number(a > b))
