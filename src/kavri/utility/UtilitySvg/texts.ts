import { kavri } from '../../kavri'
import { agentName, kvrAttr, layerName, Namespace } from '../../tenum'
import { removeEditorMarks } from '../editorIds'
import { parseSvg } from '../parseSvg'
import { hashCode } from '../Utility/values'
import { cleanText } from '../xmlText'
import { isShapeElement } from './elements'
import { addOpacities } from './transparency'

const NAMESPACES = `xmlns:xlink="${Namespace.xlink}" xmlns="${Namespace.svg}"`
const DATA_ADDRESS = 'data:image/svg+xml;utf8,'
const serializer = new XMLSerializer()

/** Writes files and clipboard alike, so that both can be read again, and show the same in every program. */
export function serializeSvg(element: Element): string {
  return cleanText(addOpacities(serializer.serializeToString(element), element))
}

/** The text of shapes on the clipboard. */
export function serializeShapes(shapes: readonly Element[]): string {
  const version = `clipboard-diagram-version="${kavri.diagramManager.documentVersion}"`
  return `<svg ${NAMESPACES} ${version}><g>${shapes.map(serializeSvg).join('')}</g></svg>`
}

export function deserializeShapes(text: string): SVGElement[] {
  const shapes = Array.from(parseSvg(text)?.firstElementChild?.children ?? []).filter(isShapeElement)
  for (const shape of shapes) {
    shape.remove()
    // The drawing declares it, and stored texts would repeat it.
    shape.removeAttribute('xmlns')
    removeEditorMarks(shape)
  }
  return shapes
}

/** The shape in a symbol's document, which holds it in a layer named "symbol". */
export function symbolToSvgShape(root: ParentNode | null | undefined): SVGElement | null {
  const name = `g[${kvrAttr.agent}="${agentName.layer}"] > metadata[slayer="${layerName.symbol}"]`
  const layer = root?.querySelector(name)?.parentElement
  return Array.from(layer?.children ?? []).find(isShapeElement) ?? null
}

export function symbolTextToSvgShape(text: string): SVGElement | null {
  return symbolToSvgShape(parseSvg(text))
}

export function convertSvgToSvgDataUri(text: string): string {
  return DATA_ADDRESS + encodeURIComponent(text)
}

export function convertSvgDataUriToSvg(address: string | null | undefined): string | undefined {
  if (!address?.startsWith(DATA_ADDRESS)) return undefined
  try {
    return decodeURIComponent(address.slice(DATA_ADDRESS.length))
  } catch {
    return undefined
  }
}

/** The drawing that a picture of the page shows, when it came from `convertSvgToSvgDataUri`. */
export function getImageSvg(image: HTMLImageElement): SVGElement | null {
  return parseSvg(convertSvgDataUriToSvg(image.src))
}

/** Equal definitions get equal ids. */
export function setSelfHashId(prefix: string, element: Element): void {
  element.id = `${prefix}-${element.tagName}-${hashCode(serializeSvg(element))}`
}
