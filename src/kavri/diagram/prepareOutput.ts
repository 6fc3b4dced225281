import { asPicture } from '../shape/basic/image/role'
import { agentName, diagramLayerNames, id, kvrAttr, layerName } from '../tenum'
import { isDefinition } from '../utility/editorIds'
import type { GeomRect } from '../utility/GeomRect'
import { Layer } from './Layer'
import { layerAgentOf } from './layers'
import type { ParsedOutputOptions } from './outputOptions'
import { DOCUMENT_VERSION } from './storedDiagram'

const MEASURING_AIDS = [id.measurementLayerShadeShape, id.measurementLayerDropTarget]

/**
 * Turns a copy of the canvas into what is stored, printed or exported: complete for the rectangle, and
 * without what belongs to the editor. `unitsPerPixel` is the resolution of the output.
 */
export function prepareForOutput(
  copy: SVGSVGElement,
  rect: GeomRect,
  unitsPerPixel: number,
  options: ParsedOutputOptions,
): void {
  removeById(copy, [id.inactiveLayerFilter])
  if (!options.includeFieldMeasurements) removeById(copy, MEASURING_AIDS)

  const topmost: SVGElement[] = []
  const prepare = (layer: SVGElement) => {
    layerAgentOf(layer).beforeStore(rect, topmost, options, unitsPerPixel)
    removeScreenState(layer)
  }
  const [measurement, watermark] = [layerName.measurement, layerName.watermark].map((name) =>
    findLayer(copy, name),
  )
  for (const name of diagramLayerNames) {
    const layer = findLayer(copy, name)
    if (layer) prepare(layer)
  }
  if (!options.watermarkText) watermark?.remove()
  else if (watermark) prepare(watermark)
  if (topmost.length) prepare(addTopmostLayer(findById(copy, id.diagram)!, topmost, measurement))

  for (const part of copy.querySelectorAll(`[${kvrAttr.serialize}="false"]`)) part.remove()
  // In groups, too.
  for (const picture of copy.querySelectorAll(`[${kvrAttr.agent}="${agentName.image}"]`))
    asPicture(picture)?.clipInFile()
  writeFrame(copy, rect)
}

function findById(copy: Element, elementId: string): SVGElement | null {
  return copy.querySelector<SVGElement>(`#${elementId}`)
}

function findLayer(copy: Element, name: string): SVGElement | null {
  return findById(copy, id.layerRoot + name)
}

function removeById(copy: Element, ids: readonly string[]): void {
  for (const elementId of ids) findById(copy, elementId)?.remove()
}

/** Ids are given anew when a diagram is read; definitions are referred to and keep theirs. */
function removeScreenState(layer: SVGElement): void {
  for (const element of layer.querySelectorAll('[id]')) {
    if (!isDefinition(element)) element.removeAttribute('id')
  }
  for (const shape of layer.querySelectorAll(`[${kvrAttr.damaged}]`)) shape.removeAttribute(kvrAttr.damaged)
  for (const name of ['id', 'pointer-events', 'opacity', 'filter']) layer.removeAttribute(name)
}

/** What lies above the drawing but below the measurements, as the dimension lines of walls. */
function addTopmostLayer(diagram: Element, content: SVGElement[], above: SVGElement | null): SVGElement {
  const layer = Layer.createLayer(layerName.topmost)
  diagram.insertBefore(layer, above)
  layer.append(...content)
  return layer
}

/** Zoom and pan stay behind; the drawing keeps its y axis, which points up. */
function writeFrame(copy: SVGSVGElement, rect: GeomRect): void {
  const host = findById(copy, id.host)
  const diagram = findById(copy, id.diagram)
  host?.setAttribute('transform', 'matrix(1 0 0 1 0 0)')
  diagram?.setAttribute('transform', 'matrix(1 0 0 -1 0 0)')
  for (const element of [copy, host, diagram]) element?.removeAttribute('id')
  for (const name of ['style', 'cursor', 'data-dojo-attach-point', kvrAttr.idShapeNext]) {
    copy.removeAttribute(name)
  }
  copy.setAttribute(kvrAttr.diagramVersion, String(DOCUMENT_VERSION))
  copy.setAttribute('viewBox', [rect.left, -rect.top, rect.Width(), rect.Height()].join(' '))
}
