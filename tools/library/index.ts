/** The symbol library: every file of it, by its path below the engine's resources. */
import { itemsIn, libraryFile, placesOf, ringsOf } from './catalog'
import { libraries, unlisted } from './content'
import { translators } from './names'

export { dragImages } from './dragImages'
export { stampOf } from './recorded'

export const items = [...new Set([...itemsIn(Object.values(libraries).flat()), ...unlisted])]

/** Many ask for the same text, and it stays the same. */
function once(write: () => string): () => string {
  let text: string | undefined
  return () => (text ??= write())
}

/** What writes each symbol document, by its name. */
export const documents = new Map(
  items
    .flatMap((item) => [[item.file, item.document] as const, ...Object.entries(item.aspects ?? {})])
    .map(([name, write]) => [name, once(write)]),
)

/** The folders that lead to each symbol in the library, by its document's name. */
export const places = placesOf(libraries['Symbols.txt'])

export const files = new Map<string, () => string>()

for (const [name, write] of documents) files.set(`symbols/svg/${name}.svg`, write)
for (const [locale, translate] of Object.entries(translators)) {
  for (const [name, folders] of Object.entries(libraries))
    files.set(
      `locales/${locale}/App/${name}`,
      once(() => libraryFile(folders, translate)),
    )
  files.set(`locales/${locale}/App/SymbolRings.txt`, () => JSON.stringify(ringsOf(items)))
}
