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
  let found: string | undefined
  const filter = ({ name }: { name: string }) => {
    if (found !== undefined || !passes(name)) return false
    found = name
    return true
  }
  const entries: Unzipped = unzipSync(bytes, { filter })
  return found === undefined ? undefined : strFromU8(entries[found]!)
}

const named = (wanted: string) => (name: string) => name === wanted

/** The diagram of a zip archive that holds a casebook; nothing for other files. */
export function readDiagramOfArchive(bytes: Uint8Array): string | undefined {
  const isArchive = bytes[0] === 0x50 && bytes[1] === 0x4b
  if (!isArchive) return undefined
  const names = new Set<string>()
  readEntry(bytes, (name) => {
    names.add(name)
    return false
  })
  if (names.has(MOBILE_CASEBOOK)) return readMobileCasebook(bytes)
  return names.has(WORKBOOK) ? readWorkbook(bytes) : undefined
}

export function readMobileCasebook(bytes: Uint8Array): string {
  const text = readEntry(bytes, named(MOBILE_CASEBOOK))
  if (text === undefined) throw new Error()
  const root = parseXml(text)
  if (!root) throw new InvalidCasebook()
  const diagram = root.ownerDocument.getElementsByTagName('diagramSvg')[0]?.firstChild
  return requireDiagram(diagram instanceof CharacterData ? diagram.data : undefined)
}

/** Its first diagram. */
export function readWorkbook(bytes: Uint8Array): string {
  const path = `diagrams/${readFirstDiagramId(readEntry(bytes, named(WORKBOOK)))}/diagram.svg`
  const diagram = readEntry(bytes, named(path))
  if (diagram === undefined) throw new Error()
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
