import { readFile, stat } from 'node:fs/promises'
import { listEntries, unpack } from '../../src/kavri/utility/zip'
import { MOST_MEGABYTES, tooLarge } from './api/pageCalls'
import { notInstalled } from './drawService'
import { constants } from './utility/constants'

// The drawing service's readers for the forms that this program knows. They go by content, not by name.

const MOST_BYTES = MOST_MEGABYTES * constants.ONE_MB

interface CasebookDiagram {
  id: unknown
  diagramSvg: string
}

export async function readLimited(path: string): Promise<Buffer> {
  const file = await stat(path)
  if (!file.isFile()) throw new Error(`${path} is no file.`)
  if (file.size > MOST_BYTES) throw tooLarge()
  return readFile(path)
}

/** The text of a stored diagram, or of the first diagram of a casebook. */
export async function loadDiagramFromFile(path: string): Promise<string> {
  const bytes = await readLimited(path)
  if (isArchive(bytes)) return readCasebook(bytes)[0]!.diagramSvg
  const text = new TextDecoder().decode(bytes)
  if (!/^\s*</.test(text) || !text.includes('<svg')) throw notInstalled()
  return text
}

export async function loadCasebookFromFile(path: string): Promise<string> {
  return JSON.stringify({ diagrams: readCasebook(await readLimited(path)) })
}

export function loadCasebookFromString(base64: string): string {
  return JSON.stringify({ diagrams: readCasebook(Buffer.from(base64, 'base64')) })
}

const isArchive = (bytes: Buffer) => bytes.toString('latin1', 0, 2) === 'PK'

/** Never an empty list, nor an empty diagram. */
function readCasebook(bytes: Buffer): CasebookDiagram[] {
  if (!isArchive(bytes)) throw notInstalled()
  const read = entryReader(bytes)
  const mobile = read('export.xml')
  const diagrams = mobile === undefined ? readWorkbook(read) : readMobileCasebook(mobile)
  if (diagrams.length === 0 || diagrams.some(({ diagramSvg }) => !diagramSvg.trim())) throw notInstalled()
  return diagrams
}

/** The limit holds for all that is unpacked, together. */
function entryReader(bytes: Buffer): (name: string) => string | undefined {
  const entries = listEntries(bytes)
  let room = MOST_BYTES
  return (name) => {
    const entry = entries.find((candidate) => candidate.name === name)
    if (!entry) return undefined
    room -= entry.originalSize
    if (room < 0) throw tooLarge()
    return new TextDecoder().decode(unpack(bytes, entry))
  }
}

function readWorkbook(read: (name: string) => string | undefined): CasebookDiagram[] {
  const { Diagrams: ids } = Object(JSON.parse(read('manifest.json') ?? '{}'))
  if (!Array.isArray(ids)) return []
  return ids.map((id) => ({ id, diagramSvg: read(`diagrams/${id}/diagram.svg`) ?? '' }))
}

/** Its diagrams have no names: they are counted from 1. */
function readMobileCasebook(xml: string): CasebookDiagram[] {
  return xml
    .split(/<diagramSvg(?:\s[^<>]*)?>/)
    .slice(1)
    .map((rest, index) => ({
      id: index + 1,
      diagramSvg: textOf(rest.slice(0, Math.max(0, rest.indexOf('</diagramSvg')))),
    }))
}

const ENTITIES: Record<string, string> = { lt: '<', gt: '>', amp: '&', quot: '"', apos: "'" }

function textOf(content: string): string {
  return content.replace(
    /<!\[CDATA\[(.*?)(?:\]\]>|$)|&(?:#(x?[\da-f]+)|(\w+));/gis,
    (whole, data, code, name) => {
      return data ?? (code ? String.fromCodePoint(Number(`0${code}`)) : (ENTITIES[name] ?? whole))
    },
  )
}
