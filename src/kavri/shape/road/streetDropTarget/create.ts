/*
 * Builds the transparent cover that lets streets of a surface take drops and pointer input. The
 * cover consists of copies of the surface's street and transition fills, stripped of their own
 * paint, inside a shape that remembers the surface type. The functions that pick and copy fills
 * are shared with the drop target, which uses them to keep its cover up to date.
 */
import { agentName, Color, kvrAttr, kvrMeta, role, type SurfaceType, svgAttr } from '../../../tenum'
import { serializeMetadata } from '../../../utility/UtilitySerialize'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { asStreetLayer } from '../roles'
import { StreetSurface } from '../streetSurface'

/**
 * Null is in the type so that the role of a fill without one can be looked up here as well; it
 * matches neither entry.
 */
const STREETS: readonly (string | null)[] = [role.fill.street, role.fill.transition]

/** An unseen cover over the streets of the surface; null when it has none. */
export function createStreetDropTarget(surface: SVGElement): SVGElement | null {
  const fills = streetFillsOf(surface)
  if (!fills.length) return null
  const cover = createSvgElement('g', role.dropTarget)
  cover.append(...fills.map(copyOfFill))
  writeAttributes(cover, {
    fill: Color.white,
    'fill-opacity': 0,
    'fill-rule': 'nonzero',
    class: 'kvr-selection-line',
  })
  setShapeStrokeNone(cover)
  const target = createSvgElement('g', null, agentName.streetDropTarget)
  // Keeps the target out of stored documents.
  target.setAttribute(kvrAttr.serialize, 'false')
  serializeMetadata(target, { [kvrMeta.surfaceType]: surfaceTypeOf(surface) })
  // The cover is filled with opacity 0 instead of having no fill, because SVG by default sends
  // pointer events to painted areas whatever their opacity.
  target.append(cover)
  return target
}

export function copyOfFill(fill: Element): Element {
  const copy = fill.cloneNode(true) as Element
  // The id must not occur twice in the document, and without its own paint the copy inherits that
  // of the cover. The link id stays, since a click finds the owner of the fill by it.
  for (const name of ['id', svgAttr.stroke, svgAttr.strokeWidth, svgAttr.fill]) copy.removeAttribute(name)
  return copy
}

/** They lie before those of the corners, which are many more. */
export function streetFillsOf(surface: SVGElement): Element[] {
  const fills: Element[] = []
  for (let fill = surface.firstElementChild; fill; fill = fill.nextElementSibling) {
    // An old fill gets its role written on it here, so later calls find it directly.
    const kind = fill.getAttribute(kvrAttr.role) ?? nameOldFill(fill)
    if (kind === role.fill.curbReturn) break
    if (STREETS.includes(kind)) fills.push(fill)
  }
  return fills
}

const surfaceTypeOf = (surface: SVGElement): SurfaceType => agentOf(surface, StreetSurface).getSurfaceType()

/** The first surfaces didn't say what their fills belong to. */
function nameOldFill(fill: Element): string | null {
  // A missing link id reads as 0, which counts as no key.
  const key = Number(fill.getAttribute(kvrAttr.linkId))
  // The fill's parent is the surface, and the layer around that holds the streets.
  const layer = fill.parentElement?.parentElement
  if (key && kavri.diagramManager && asStreetLayer(layer)?.getStreetByKey(key))
    fill.setAttribute(kvrAttr.role, role.fill.street)
  return fill.getAttribute(kvrAttr.role)
}
