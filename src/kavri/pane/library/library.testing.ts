type Entry = Record<string, unknown>

const to = (ids: string[]) => ids.map((_reference) => ({ _reference }))

export const symbol = (name: string, more: Entry = {}): Entry => ({
  id: name,
  name,
  type: 'symbol',
  filename: name.replaceAll(' ', '_'),
  collection: 'Common',
  region: 'All',
  ...more,
})

export const folder = (name: string, symbols: string[]): Entry => ({ id: name, name, symbols: to(symbols) })

export const branch = (name: string, children: string[]): Entry => ({
  id: name,
  name,
  children: to(children),
})

export const root = (entry: Entry): Entry => ({ ...entry, type: 'root' })

export const libraryFile = (...items: unknown[]) => ({ identifier: 'id', label: 'name', items })
