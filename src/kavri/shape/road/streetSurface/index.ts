import type { SurfaceFill } from '../../../streets/records'
import {
  agentName,
  kvrAttr,
  kvrMeta,
  layerName,
  type SurfaceType,
  shapeOrder,
  streetShapeOrderOffset,
  surfaceType,
  svgAttr,
} from '../../../tenum'
import { isNumeric } from '../../../utility/Utility'
import { createSvgElement } from '../../../utility/UtilitySvg'
import { registerShape } from '../../agents'
import { writeAttributes } from '../../elements'
import { kavri } from '../../engine'
import { compose } from '../../mixin'
import { _MixinLifeCycle } from '../../mixins/_MixinLifeCycle'
import { asMapGround } from '../../roles'
import { _ShapeBase } from '../../ShapeBase'

/** The map shows through the pavement. */
const OVER_MAP = '0.6'

/** The pavement of all streets of one surface type in a layer, just below the streets. */
export class StreetSurface extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1
  private readonly drawn = new WeakMap<SurfaceFill, Element>()

  override initComplete(): boolean {
    // Where a street crosses itself it is paved; the borders of a loop run against each other.
    this.node.setAttribute(svgAttr.fillRule, 'nonzero')
    const map = kavri.diagramManager.getLayer(layerName.map)
    this.dim(!!asMapGround(map)?.hasMap())
    return true
  }

  /** One path for each fill, in their order. What looks as before stays untouched. */
  setFillPaths(fills: readonly SurfaceFill[]): void {
    const { node, drawn } = this
    for (const path of node.querySelectorAll(`[${svgAttr.opacity}]`)) path.remove()
    const paths = fills.map((fill) => drawn.get(fill))
    const spare = this.pathsBesides(paths)
    const byOutline = new Map(Array.from(spare, (path) => [path.getAttribute(svgAttr.d), path]))
    const places: number[] = []
    paths.forEach((path, i) => {
      if (!path?.parentNode || spare.has(path)) places.push(i)
    })
    for (const i of places) {
      const old = byOutline.get(fills[i].pathData)
      paths[i] = old && isPathOf(old, fills[i]) && spare.delete(old) ? old : createFillPath(fills[i])
      drawn.set(fills[i], paths[i])
    }
    for (const path of spare) path.remove()
    for (const i of places.reverse()) {
      const [path, next = null] = [paths[i]!, paths[i + 1]]
      if (!path.parentNode || path.nextElementSibling !== next) node.insertBefore(path, next)
    }
  }
  /** All but those of the given ones that lie in their order. */
  private pathsBesides(wanted: readonly (Element | undefined)[]): Set<Element> {
    const spare = new Set<Element>()
    let i = 0
    for (let path = this.node.firstElementChild; path; path = path.nextElementSibling) {
      while (i < wanted.length && wanted[i] !== path && !wanted[i]?.parentNode) i++
      if (wanted[i] === path) i++
      else if (path.localName === 'path') spare.add(path)
    }
    return spare
  }

  getSurfaceType(): SurfaceType {
    return this.getMetadata<SurfaceType>(kvrMeta.surfaceType) || surfaceType.paved
  }
  override getOrderGroup(): number {
    const streets = shapeOrder.street[this.getSurfaceType()] ?? shapeOrder.street.paved
    return streets + streetShapeOrderOffset.surface
  }

  dim(isOverMap: boolean): void {
    this.node.style.opacity = isOverMap ? OVER_MAP : '1'
  }
  override beforeStore(): void {
    this.dim(false)
  }
  override isReadyToStore(): boolean {
    return this.node.style.opacity === '1'
  }

  override isSelectable(): boolean {
    return false
  }
  override canBeInsideStructure(): boolean {
    return false
  }
}

const linkOf = ({ key }: SurfaceFill) => (isNumeric(key) ? String(key) : null)

function createFillPath(fill: SurfaceFill): SVGPathElement {
  const path = createSvgElement('path', fill.role)
  writeAttributes(path, { [kvrAttr.linkId]: linkOf(fill), [svgAttr.d]: fill.pathData || null })
  return path
}

/** Not one that a drag has hidden, or that has a look of its own from an old document. */
function isPathOf(path: Element, fill: SurfaceFill): boolean {
  const link = linkOf(fill)
  const hasNothingElse = path.getAttributeNames().length === (link === null ? 2 : 3)
  return (
    hasNothingElse &&
    path.getAttribute(kvrAttr.role) === fill.role &&
    path.getAttribute(kvrAttr.linkId) === link
  )
}

registerShape(agentName.streetSurface, StreetSurface)
