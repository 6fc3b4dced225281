/*
 * Builds the context menu of a street as one flat list: a lane submenu when a region is selected,
 * then the intersection items, then a split command. The axis agent is handed the same array last
 * and adds its own segment entries to it. The entries don't edit the street here: they publish a
 * topic or call the transactor when run.
 */
import { nls } from '../../../nls'
import { isRegion } from '../../../streets/components'
import { Topic } from '../../../tenum'
import { publish } from '../../../topic'
import type { GeomPoint } from '../../../utility/GeomPoint'
import { kavri } from '../../engine'
import type { MenuItem } from '../../types'
import { intersectionItems, travelDirectionItem } from '../common/menu'
import type { Street } from '.'

const text = nls.core

/** What the context menu offers at the point, for the selected part and for the street. */
export function streetMenuItems(street: Street, point: GeomPoint): MenuItem[] {
  const items = [...laneItems(street), ...intersectionItems(street)]
  // A street with an offset profile gets neither the split command nor the segment entries of its
  // axis.
  if (street.hasOffsetProfile()) return items
  const run = () => publish(Topic.cmdStreetSplit, point)
  items.push({ id: 'streetSplit', label: text.streetSplit, run })
  street.axisAgent.addCustomSegmentMenus(items, point)
  return items
}

function laneItems(street: Street): MenuItem[] {
  const region = street._getComponentItem(street.idSelectedComponent)
  if (!isRegion(region)) return []
  const items = [travelDirectionItem(region.travelDir)]
  const run = () => kavri.transactor.selectedShapeSelectedComponentDelete()
  // With one lane left the entry is missing, so this menu can't take the last lane.
  if (street.getLaneCount() > 1) items.push({ id: 'removeLane', label: text.removeLane, run })
  return [{ id: 'lane', label: text.lane, submenu: { id: 'kavriLaneContextMenu', items } }]
}
