import { strFromU8, type Unzipped, unzipSync } from 'fflate'
import { nls } from '../../nls'
import { isNonEmptyString } from '../../utility/Utility'
import { parseXml } from '../../utility/UtilityXml'

const MOBILE_CASEBOOK = 'export.xml'
const WORKBOOK = 'manifest.json'

/** The casebook was opened, but can't be understood. */
export class InvalidCasebook extends Error {
  constructor() {
    super(nls.core.invalidDiagramMsg)
  }
}

/** The text of the entry whose name passes first; nothing without one. Throws when it is no archive. */
export function readEntry(bytes: Uint8Array, passes: (entryName: string) => boolean): string | undefined {
  const name = listEntries(bytes).find(passes)
  return name === undefined ? undefined : strFromU8(unzip(bytes, (entry) => entry === name)[name]!)
}

function listEntries(bytes: Uint8Array): string[] {
  const names: string[] = []
  unzip(bytes, (name) => {
    names.push(name)
    return false
  })
  return names
}

/** What the library says of a broken archive helps nobody. */
function unzip(bytes: Uint8Array, passes: (entryName: string) => boolean): Unzipped {
  try {
    return unzipSync(bytes, { filter: ({ name }) => passes(name) })
  } catch (cause) {
    throw new Error('', { cause })
  }
}

const named = (wanted: string) => (name: string) => name === wanted

/** The diagram of a file that is a casebook, whatever its name; nothing for other files. */
export function readDiagramOfArchive(bytes: Uint8Array): string | undefined {
  let names: string[]
  try {
    names = listEntries(bytes)
  } catch {
    return undefined
  }
  if (names.includes(MOBILE_CASEBOOK)) return readMobileCasebook(bytes)
  return names.includes(WORKBOOK) ? readWorkbook(bytes) : undefined
}

export function readMobileCasebook(bytes: Uint8Array): string {
  const text = readEntry(bytes, named(MOBILE_CASEBOOK))
  if (text === undefined) throw new Error('')
  const root = parseXml(text)
  if (!root) throw new InvalidCasebook()
  const diagram = root.ownerDocument.getElementsByTagName('diagramSvg')[0]?.firstChild
  return requireDiagram(diagram instanceof CharacterData ? diagram.data : undefined)
}

/** Its first diagram. */
export function readWorkbook(bytes: Uint8Array): string {
  const path = `diagrams/${readFirstDiagramId(readEntry(bytes, named(WORKBOOK)))}/diagram.svg`
  const diagram = readEntry(bytes, named(path))
  if (diagram === undefined) throw new Error('')
  return requireDiagram(diagram)
}

function readFirstDiagramId(manifest = ''): unknown {
  try {
    return (JSON.parse(manifest) as { Diagrams: unknown[] }).Diagrams[0]
  } catch {
    throw new Error(nls.core.invalidDiagramMsg)
  }
}

function requireDiagram(text: string | undefined): string {
  if (isNonEmptyString(text)) return text
  throw new Error(nls.core.loadEmptyDiagMsg)
}
