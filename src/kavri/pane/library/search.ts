import type { Item } from './items'

const MAX_CANDIDATES = 401
const MAX_MATCHES = 99

export interface Match {
  item: Item
  score: number
}

const wordsOf = (text: string, separators = /[\s,.;:/]+/) => text.split(separators).filter(Boolean)

/** The items that answer the text best, the best first. A folder lends its content a part of its score. */
export function searchLibrary(items: readonly Item[], text: string): Match[] {
  const query = text.trim().toLowerCase()
  const words = wordsOf(query)
  const scores = new Map<Item, number>()

  function walk(item: Item, inherited: number): void {
    const score = Math.max(scoreOf(item, query, words), inherited)
    if (item.symbols) for (const symbol of item.symbols) walk(symbol, score / 4)
    else if (item.children) for (const folder of item.children) walk(folder, score / 2)
    else scores.set(item, Math.max(score, scores.get(item) ?? 0))
  }

  const mentions = (said = '') => words.some((word) => said.toLowerCase().includes(word))
  const candidates = items.filter(({ name, keywords }) => mentions(name) || mentions(keywords))
  for (const item of candidates.slice(0, MAX_CANDIDATES)) walk(item, 0)
  return Array.from(scores, ([item, score]) => ({ item, score }))
    .filter(({ item }) => item.filename)
    .sort((a, b) => b.score - a.score || compare(a.item.name, b.item.name))
    .slice(0, MAX_MATCHES)
}

const compare = (a: string, b: string) => (a < b ? -1 : Number(a > b))

function scoreOf(item: Item, query: string, words: readonly string[]): number {
  const name = item.name.trim().toLowerCase()
  if (name === query) return 100
  const nameWords = wordsOf(name)
  const asked = (word: string) => words.includes(word)
  const inName = new Set(nameWords.filter(asked))
  const keywords = wordsOf(item.keywords?.toLowerCase() ?? '', /[\s,.;:/|]+/)
  const inKeywords = new Set(keywords.filter((word) => asked(word) && !inName.has(word)))
  const share = inName.size && inName.size ** 2 / (nameWords.length * words.length)
  const score = 90 * share + 5 * inKeywords.size
  return score > 0 ? Math.min(score, 99) : Number(words.some((word) => name.includes(word)))
}
