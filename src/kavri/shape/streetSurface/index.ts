import { kavri } from '../../kavri'
import type { SurfaceFill } from '../../streets/records'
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
} from '../../tenum'
import { isNumeric } from '../../utility/Utility'
import { createSvgElement } from '../../utility/UtilitySvg'
import { agentOf, registerShape } from '../agents'
import { writeAttributes } from '../elements'
import { compose } from '../mixin'
import { _MixinLifeCycle } from '../mixins/_MixinLifeCycle'
import { _ShapeBase } from '../ShapeBase'

/** The map shows through the pavement. */
const OVER_MAP = '0.6'

interface MapAgent {
  hasMap?(): boolean
}

/** The pavement of all streets of one surface type in a layer, just below the streets. */
export class StreetSurface extends compose(_ShapeBase, _MixinLifeCycle) {
  override version = 1

  override initComplete(): boolean {
    const map = kavri.diagramManager.getLayer(layerName.map)
    this.dim(!!map && !!agentOf<MapAgent>(map).hasMap?.())
    return true
  }

  /** One path for each fill, in their order. What looks as before stays untouched. */
  setFillPaths(fills: readonly SurfaceFill[]): void {
    const paths = Array.from(this.node.querySelectorAll<SVGElement>('path'))
    for (const path of paths.splice(fills.length)) path.remove()
    fills.forEach(({ key, role, pathData }, i) => {
      const path = paths[i] ?? this.node.appendChild(createSvgElement('path'))
      writeAttributes(path, { [kvrAttr.role]: role, [svgAttr.fill]: null })
      if (!pathData) return
      writeAttributes(path, {
        [kvrAttr.linkId]: isNumeric(key) ? key : null,
        [svgAttr.d]: pathData,
        [svgAttr.opacity]: null,
        [svgAttr.strokeOpacity]: null,
        [svgAttr.strokeWidth]: null,
      })
    })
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

registerShape(agentName.streetSurface, StreetSurface)
