import { strFromU8 } from 'fflate'
import { format, nls } from '../../nls'
import { Limits } from '../../tenum'
import { isNonEmptyString } from '../../utility/Utility'
import { parseXml } from '../../utility/UtilityXml'
import { listEntries, unpack } from '../../utility/zip'

const MOBILE_CASEBOOK = 'export.xml'
const WORKBOOK = 'manifest.json'

/** The casebook was opened, but can't be understood. */
export class InvalidCasebook extends Error {
  constructor() {
    super(nls.core.invalidDiagramMsg)
  }
}

/** The text of the entry whose name passes first; nothing without one. Throws when it is no archive. */
export function readEntry(
  bytes: Uint8Array,
  passes: (entryName: string) => boolean,
  decode: (bytes: Uint8Array) => string = strFromU8,
): string | undefined {
  const entry = plainly(() => listEntries(bytes)).find(({ name }) => passes(name))
  if (!entry) return undefined
  const size = Limits.maxFileLoadSizeInMb
  if (entry.originalSize > size * 1024 ** 2)
    throw new Error(format(nls.errorMessages.diagramSizeError, { size }))
  return decode(plainly(() => unpack(bytes, entry)))
}

/** What the library says of a broken archive helps nobody. */
function plainly<Result>(read: () => Result): Result {
  try {
    return read()
  } catch (cause) {
    throw new Error('', { cause })
  }
}

const named = (wanted: string) => (name: string) => name === wanted

/** The diagram of a file that is a casebook, whatever its name; nothing for other files. */
export function readDiagramOfArchive(bytes: Uint8Array): string | undefined {
  let names: string[]
  try {
    names = listEntries(bytes).map(({ name }) => name)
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
