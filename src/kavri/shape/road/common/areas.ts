import { areaAt, storedArea } from '../../../streets/areas'
import { areasOf, crossSectionOf } from '../../../streets/components'
import type { IntersectionAreaRecord } from '../../../streets/records'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { StreetBase } from './base'

/** Where other streets meet this one. */
export abstract class StreetAreas extends StreetBase {
  getIntersectionAreas(): IntersectionAreaRecord[] {
    return areasOf(this.getComponents())
  }
  setIntersectionAreas(areas: readonly IntersectionAreaRecord[]): void {
    this.setComponents([...crossSectionOf(this.getComponents()), ...areas.map(storedArea)])
  }
  /** While the street is dragged, no point lies in an area. */
  discardIntersectionBoundaryLineMetadata(): void {
    for (const area of this.getIntersectionAreas()) {
      area.border1 = ''
      area.border2 = ''
    }
  }

  _getIntersectionAreaAtPoint(point: GeomPoint): IntersectionAreaRecord | undefined {
    return areaAt(this.getIntersectionAreas(), point)
  }
  isPointInOverpass(point: GeomPoint): boolean {
    return !!this._getIntersectionAreaAtPoint(point)?.isOverpass
  }
}
