/** What the library lists, and the files that list it. */
import type { Order } from './orders'

/** Items take from their folders what they don't say themselves; keywords add up. */
interface Inherited {
  /** Ids joined by "|", as the regions and keywords are. */
  collection?: string
  region?: string
  keywords?: string
  tip?: string
}

export interface Listing extends Inherited {
  /** Diagrams and favorites remember it. Made from the name unless given: give it when a name changes. */
  file?: string
  /** Stands for "{}" in the name, in every language. */
  value?: number
  /** A text to translate that stands for "{}" in the name: "{} mm", or the thing that is seen from a side. */
  inserted?: string
  /** The other sides of the thing in the order of its ring, by file name. */
  aspects?: Record<string, () => string>
}

export interface Item extends Listing {
  name: string
  file: string
  document(): string
  /** Its shape is made by the editor's own code. */
  order?: Order
  command?: { command: string; argument: string; commandType: string }
}

export interface Folder extends Inherited {
  name: string
  /** Folders or items, not both. */
  entries: readonly Entry[]
}

export type Entry = Folder | Item
export type Translate = (english: string) => string

export const folder = (name: string, shared: Inherited, ...entries: (Entry | Entry[])[]): Folder => ({
  ...shared,
  name,
  entries: entries.flat(),
})

const withValue = (name: string, { value }: Listing) => name.replace('{}', String(value))

export const fileOf = (name: string, listing: Listing) =>
  listing.file ??
  withValue(name, listing)
    .split(/[^A-Za-z0-9]+/)
    .filter(Boolean)
    .join('_')

const isFolder = (entry: Entry) => 'entries' in entry

export const itemsIn = (entries: readonly Entry[]): Item[] =>
  entries.flatMap((entry) => (isFolder(entry) ? itemsIn(entry.entries) : [entry]))

export const placesOf = (entries: readonly Entry[], path = ''): Map<string, string> =>
  new Map(
    entries.flatMap((entry) =>
      isFolder(entry)
        ? [...placesOf(entry.entries, path ? `${path}/${entry.name}` : entry.name)]
        : [[entry.file, path] as const],
    ),
  )

function inherit(outer: Inherited, inner: Inherited): Inherited {
  return {
    collection: inner.collection ?? outer.collection,
    region: inner.region ?? outer.region,
    tip: inner.tip ?? outer.tip,
    keywords: [inner.keywords, outer.keywords].filter(Boolean).join('|'),
  }
}

/** The items with all that they take from their folders. */
export function complete(entry: Entry, outer: Inherited = {}): Item[] {
  const shared = inherit(outer, entry)
  return isFolder(entry)
    ? entry.entries.flatMap((inner) => complete(inner, shared))
    : [{ ...entry, ...shared }]
}

function recordOf(item: Item, shared: Inherited, path: string[], translate: Translate): object {
  const [called, ...words] = translate(item.name).split('|')
  const [inserted, ...others] = item.inserted ? translate(item.inserted).split('|') : ['{}']
  const fill = (text: string) => withValue(text.replace('{}', inserted), item)
  const name = fill(called)
  const known = [...words.map(fill), ...others.map((other) => called.replace('{}', other))]
  if (shared.keywords) known.push(...shared.keywords.split('|').flatMap((word) => translate(word).split('|')))
  return {
    name,
    type: item.command ? 'command' : 'symbol',
    filename: item.file,
    collection: shared.collection,
    region: shared.region ?? 'All',
    tree: path.join('\\'),
    keywords: [...new Set(known)].join('|') || undefined,
    // The pane cuts a long name short.
    toolTip: shared.tip ? translate(shared.tip) : name,
    ...item.command,
    ringOnly: '0',
    products: 'ZUV',
  }
}

/** The text of the library file with these folders at its top. */
export function libraryFile(folders: readonly Folder[], translate: Translate): string {
  const records: object[] = []
  const add = (entry: Entry, outer: Inherited, path: string[]) => {
    const shared = inherit(outer, entry)
    const record = { id: String(records.length) }
    records.push(record)
    if (isFolder(entry)) {
      const [name] = translate(entry.name).split('|')
      const references = entry.entries.map((inner) => add(inner, shared, [...path, name]))
      const list = entry.entries.some(isFolder) ? 'children' : 'symbols'
      Object.assign(record, { name, type: path.length ? undefined : 'root', [list]: references })
    } else Object.assign(record, recordOf(entry, shared, path, translate))
    return { _reference: record.id }
  }
  for (const top of folders) add(top, {}, [])
  return `\uFEFF${JSON.stringify({ identifier: 'id', label: 'name', items: records })}`
}

/** For each file name in a ring, that of the next aspect. */
export function ringsOf(items: readonly Item[]): Record<string, string> {
  const rings = items.flatMap(({ file, aspects }) => (aspects ? [[file, ...Object.keys(aspects)]] : []))
  return Object.fromEntries(
    rings.flatMap((ring) => ring.map((file, i) => [file, ring[(i + 1) % ring.length]])),
  )
}
