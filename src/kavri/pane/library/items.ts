import { isNonEmptyString } from '../../utility/Utility'
import type { VehicleDataRow } from '../../utility/vehicleData'

/** A folder, or something that can be dragged into the drawing. Items are told apart by identity. */
export interface Item {
  id: string
  name: string
  /** "root", "symbol", "command", "labelstreet" or "labelunit"; a folder inside another has none. */
  type?: string
  /** A folder has these or `children`. */
  symbols?: Item[]
  children?: Item[]
  filename?: string
  /** These three are lists, joined by "|". */
  collection?: string
  region?: string
  keywords?: string
  tree?: string
  toolTip?: string
  command?: string
  argument?: string
  commandType?: string
  data?: VehicleDataRow[]
  /** What the host calls a vehicle or another thing of the case. */
  label?: string
  /** A top-level folder that the tree doesn't show. */
  empty?: boolean
}

export interface Exclusions {
  collections: readonly string[]
  regions: readonly string[]
}

const TEXTS = [
  'type',
  'filename',
  'collection',
  'region',
  'keywords',
  'tree',
  'toolTip',
  'command',
  'argument',
  'commandType',
] as const

type Entry = Readonly<Record<string, unknown>>

export const isRoot = (item: Item): boolean => item.type === 'root'

export const isFolder = ({ type }: Item): boolean => !type || type === 'root'

/** The items of a library file in their order. References that lead nowhere or in a circle are left out. */
export function readLibrary(file: unknown): Item[] {
  const listed = (file as { items?: unknown } | null)?.items
  if (!Array.isArray(listed)) throw new Error('The library file has no list of items.')
  const entries = new Map<unknown, Entry>(
    listed.filter((entry) => isNonEmptyString(entry?.id)).map((entry) => [entry.id, entry]),
  )
  const complete = new Map<Entry, Item>()
  const begun = new Set<Entry>()

  const follow = (references: unknown[]) =>
    references.flatMap((reference) => {
      const entry = entries.get((reference as Entry | null)?._reference)
      return entry && (complete.has(entry) || !begun.has(entry)) ? [resolve(entry)] : []
    })

  function resolve(entry: Entry): Item {
    const known = complete.get(entry)
    if (known) return known
    begun.add(entry)
    const item: Item = { id: entry.id as string, name: typeof entry.name === 'string' ? entry.name : '' }
    for (const field of TEXTS) if (typeof entry[field] === 'string') item[field] = entry[field]
    if (Array.isArray(entry.symbols)) item.symbols = follow(entry.symbols)
    if (Array.isArray(entry.children)) item.children = follow(entry.children)
    complete.set(entry, item)
    return item
  }

  for (const entry of entries.values()) if (entry.type === 'root') resolve(entry)
  return [...entries.values()].map(resolve)
}

/** Without what the user has no use for, and without the folders that this leaves empty. */
export function filterLibrary(
  items: readonly Item[],
  excluded: Exclusions,
  onHollowFolder: (folder: Item) => void,
): Item[] {
  const outcome = new Map<Item, Item[]>()
  const keep = (item: Item): Item[] => {
    const kept = outcome.get(item) ?? decide(item)
    outcome.set(item, kept)
    return kept
  }

  function decide(item: Item): Item[] {
    if (!isFolder(item)) return isWanted(item, excluded) ? [item] : []
    const list = item.symbols ? 'symbols' : 'children'
    const content = item[list]?.flatMap(keep)
    if (content) return content.length ? [{ ...item, [list]: content }] : []
    onHollowFolder(item)
    return [item]
  }

  return items.flatMap(keep)
}

function isWanted({ region = '', collection = '' }: Item, { regions, collections }: Exclusions): boolean {
  const hasOneBesides = (ids: string, excluded: readonly string[]) =>
    ids.split('|').some((id) => !excluded.includes(id))
  return hasOneBesides(region, regions) && hasOneBesides(collection, collections)
}

/** What has a picture in and below the folder, one sub-folder after the other. */
export function contentOf(item: Item): Item[] {
  const own = item.symbols ?? (item.filename ? [item] : [])
  return [...(item.children ?? []).flatMap(contentOf), ...own]
}
