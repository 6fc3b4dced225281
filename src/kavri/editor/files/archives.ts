import { strFromU8, Unzip, type UnzipFileInfo, UnzipInflate, unzipSync } from 'fflate'
import { format, nls } from '../../nls'
import { Limits } from '../../tenum'
import { isNonEmptyString } from '../../utility/Utility'
import { parseXml } from '../../utility/UtilityXml'

const MOBILE_CASEBOOK = 'export.xml'
const WORKBOOK = 'manifest.json'
/** Packed bytes; they unpack to a thousand times as many at most. */
const PIECE = 16_384

/** The casebook was opened, but can't be understood. */
export class InvalidCasebook extends Error {
  constructor() {
    super(nls.core.invalidDiagramMsg)
  }
}

/** The text of the entry whose name passes first; nothing without one. Throws when it is no archive. */
export function readEntry(bytes: Uint8Array, passes: (entryName: string) => boolean): string | undefined {
  const entry = listEntries(bytes).find(({ name }) => passes(name))
  if (!entry) return undefined
  const size = Limits.maxFileLoadSizeInMb
  if (entry.originalSize > size * 1024 ** 2)
    throw new Error(format(nls.errorMessages.diagramSizeError, { size }))
  return strFromU8(plainly(() => unpack(bytes, entry)))
}

function listEntries(bytes: Uint8Array): UnzipFileInfo[] {
  const entries: UnzipFileInfo[] = []
  plainly(() => unzipSync(bytes, { filter: (entry) => !entries.push(entry) }))
  return entries
}

/** Piece by piece: it fails as soon as there is more than the archive has claimed. */
function unpack(bytes: Uint8Array, { name, originalSize }: UnzipFileInfo): Uint8Array {
  const content = new Uint8Array(originalSize)
  let length = 0
  let isComplete = false
  const reader = new Unzip((file) => {
    if (file.name !== name) return
    file.ondata = (error, piece, isLast) => {
      if (error) throw error
      content.set(piece, length)
      length += piece.length
      isComplete = isLast
    }
    file.start()
  })
  reader.register(UnzipInflate)
  for (let at = 0; !isComplete && at < bytes.length; at += PIECE) {
    reader.push(bytes.subarray(at, at + PIECE), at + PIECE >= bytes.length)
  }
  if (length !== originalSize) throw new Error(`${name} is cut off.`)
  return content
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
