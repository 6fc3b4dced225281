import { nls } from '../nls'
import { kvrMeta, type LayerName } from '../tenum'
import { parseSvg } from '../utility/parseSvg'
import { createError, type NumberedError } from '../utility/Utility'
import { reachesTooFar } from './farShapes'

/** Version of the stored format: written, and the highest that is read. */
export const DOCUMENT_VERSION = 13

/**
 * The version in the start tag of the drawing, which must stand on one line. Only tags count: users may
 * write anything into their texts.
 */
export function getDiagramVersion(text: string): number | undefined {
  const version = Number(/<svg [^\n<>]*diagramVersion=["'](\d+)["']/i.exec(text)?.[1])
  return version > 0 ? version : undefined
}

/** The error that refuses a diagram of this version. */
export function checkDiagramVersion(version: number | undefined): NumberedError | undefined {
  const { diagramTypeUnknown1050, diagramVersion1Error1030, diagramVersionError1040 } = nls.errorMessages
  if (!version) return createError(diagramTypeUnknown1050, 1050)
  if (version === 1) return createError(diagramVersion1Error1030, 1030)
  if (version > DOCUMENT_VERSION) return createError(diagramVersionError1040, 1040)
  return undefined
}

/** A parsed diagram, of which nothing has reached the document yet. */
export interface StoredDiagram {
  root: SVGElement
  viewport: SVGElement
}

/** Nothing when the text isn't a diagram. */
export function parseDiagram(text: string): StoredDiagram | undefined {
  const root = parseSvg(text)
  const viewport = root?.querySelector<SVGElement>('g[data-dojo-attach-point="viewport"]')
  const layers = Array.from(viewport?.children ?? []).filter(nameOfLayer)
  const missing = layers.length > 0 ? undefined : viewport ? 'layer' : root ? 'viewport' : 'root SVG'
  if (root && viewport && !missing && !layers.some(reachesTooFar)) return { root, viewport }
  const reason = missing ? `${missing} element missing` : 'a shape reaches far beyond the canvas'
  console.error(`Unable to load diagram, ${reason}`)
  return undefined
}

/** One, unless somebody has put two drawings into one. */
export function findStoredLayers({ viewport }: StoredDiagram, name: LayerName): Element[] {
  return Array.from(viewport.children).filter((layer) => nameOfLayer(layer) === name)
}

/** Layers are known by their metadata, which come first in them. */
function nameOfLayer({ firstElementChild: first }: Element): string | null {
  return first?.tagName === 'metadata' ? first.getAttribute('s' + kvrMeta.layerName) : null
}
