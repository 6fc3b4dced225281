/*
 * Offers the menu entries for a street's selected lane and selected intersection. The lane entry
 * changes an attribute of the selected shapes through the transactor, while the intersection
 * entries only publish a topic and leave the work to its subscribers.
 */
import { nls } from '../../../nls'
import { type DirectionOfTravel, directionOfTravel, surfaceType, Topic } from '../../../tenum'
import { publish } from '../../../topic'
import { kavri } from '../../engine'
import type { MenuItem } from '../../types'
import type { StreetCommon } from '.'

const text = nls.core

/** Turns the traffic of the selected lane round. */
export function travelDirectionItem(current: DirectionOfTravel | undefined): MenuItem {
  const { normal, notNormal } = directionOfTravel
  // A lane without a direction counts as not normal, so the first turn makes it normal.
  const value = current === normal ? notNormal : normal
  const run = () =>
    kavri.transactor.changeAttributeSelectedShapes({ attributeName: 'DirectionOfTravel', value })
  return { id: 'changeTravelDirection', label: text.changeTravelDirection, run }
}

/** None unless an intersection of a paved street is selected. */
export function intersectionItems(street: StreetCommon): MenuItem[] {
  const area = street.getSelectedIntersectionInfo()
  if (!area || street.getSurfaceType() !== surfaceType.paved) return []
  const items: MenuItem[] = []
  // The stripes entry appears only while the area is level with the others; its id is also the key
  // of its label.
  if (!area.isOverpass && !area.isUnderpass) {
    const id = area.suppressStripes ? 'interiorStripesShow' : 'interiorStripesHide'
    items.push({ id, label: text[id], run: () => publish(Topic.cmdInnerStripeVisibilityToggle) })
  }
  const id = area.isOverpass ? 'removeOverpass' : 'makeOverpass'
  return [...items, { id, label: text[id], run: () => publish(Topic.cmdOverpassToggle) }]
}
