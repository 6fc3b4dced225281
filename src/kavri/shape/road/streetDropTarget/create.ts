import { kavri } from '../../../kavri'
import { agentName, Color, kvrAttr, kvrMeta, role, type SurfaceType, svgAttr } from '../../../tenum'
import { serializeMetadata } from '../../../utility/UtilitySerialize'
import { createSvgElement, setShapeStrokeNone } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import { asStreetLayer } from '../roles'
import type { StreetSurface } from '../streetSurface'

const STREETS: readonly (string | null)[] = [role.fill.street, role.fill.transition]

/** An unseen cover over the streets of the surface; null when it has none. */
export function createStreetDropTarget(surface: SVGElement): SVGElement | null {
  const fills = Array.from(surface.querySelectorAll(':scope > path')).filter((fill) => {
    nameOldFill(fill)
    return STREETS.includes(fill.getAttribute(kvrAttr.role))
  })
  if (!fills.length) return null
  const cover = createSvgElement('g', role.dropTarget)
  for (const fill of fills) {
    const copy = fill.cloneNode(true) as Element
    for (const name of ['id', svgAttr.stroke, svgAttr.strokeWidth, svgAttr.fill]) copy.removeAttribute(name)
    cover.append(copy)
  }
  writeAttributes(cover, { fill: Color.white, 'fill-opacity': 0, class: 'kvr-selection-line' })
  setShapeStrokeNone(cover)
  const target = createSvgElement('g', null, agentName.streetDropTarget)
  target.setAttribute(kvrAttr.serialize, 'false')
  serializeMetadata(target, { [kvrMeta.surfaceType]: surfaceTypeOf(surface) })
  target.append(cover)
  return target
}

const surfaceTypeOf = (surface: SVGElement): SurfaceType => agentOf<StreetSurface>(surface).getSurfaceType()

/** The first surfaces didn't say what their fills belong to. */
function nameOldFill(fill: Element): void {
  if (fill.hasAttribute(kvrAttr.role)) return
  const key = Number(fill.getAttribute(kvrAttr.linkId))
  const layer = fill.parentElement?.parentElement
  if (key && kavri.diagramManager && asStreetLayer(layer)?.getStreetByKey(key))
    fill.setAttribute(kvrAttr.role, role.fill.street)
}
