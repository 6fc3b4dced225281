import { kavri } from '../../kavri'
import { nls } from '../../nls'
import { isRegion } from '../../streets/components'
import { directionOfTravel, surfaceType, Topic } from '../../tenum'
import { publish } from '../../topic'
import type { GeomPoint } from '../../utility/GeomPoint'
import type { PolyArc } from '../polyArc'
import type { MenuItem } from '../types'
import type { Street } from '.'

const text = nls.core

/** What the context menu offers at the point, for the selected part and for the street. */
export function streetMenuItems(street: Street, point: GeomPoint): MenuItem[] {
  const items = [...laneItems(street), ...intersectionItems(street)]
  if (street.hasOffsetProfile()) return items
  const run = () => publish(Topic.cmdStreetSplit, point)
  items.push({ id: 'streetSplit', label: text.streetSplit, run })
  ;(street.axisAgent as object as PolyArc).addCustomSegmentMenus(items, point)
  return items
}

function laneItems(street: Street): MenuItem[] {
  const region = street._getComponentItem(street.idSelectedComponent)
  if (!isRegion(region)) return []
  const { normal, notNormal } = directionOfTravel
  const value = region.travelDir === normal ? notNormal : normal
  const items: MenuItem[] = [
    {
      id: 'changeTravelDirection',
      label: text.changeTravelDirection,
      run: () =>
        kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'DirectionOfTravel', value }),
    },
  ]
  if (street.getLaneCount() > 1)
    items.push({
      id: 'removeLane',
      label: text.removeLane,
      run: () => kavri.transactor.selectedShapeSelectedComponentDelete(),
    })
  return [{ id: 'lane', label: text.lane, submenu: { id: 'kavriLaneContextMenu', items } }]
}

function intersectionItems(street: Street): MenuItem[] {
  const area = street.getSelectedIntersectionInfo()
  if (!area || street.getSurfaceType() !== surfaceType.paved) return []
  const items: MenuItem[] = []
  if (!area.isOverpass && !area.isUnderpass) {
    const id = area.suppressStripes ? 'interiorStripesShow' : 'interiorStripesHide'
    items.push({ id, label: text[id], run: () => publish(Topic.cmdInnerStripeVisibilityToggle) })
  }
  const id = area.isOverpass ? 'removeOverpass' : 'makeOverpass'
  return [...items, { id, label: text[id], run: () => publish(Topic.cmdOverpassToggle) }]
}
