/*
 * Takes from a street shape what a transition joined to one end of it needs: its axis, its
 * cross-section and a way to look up a stripe's width and colour by key.
 */
import { crossSectionOf } from '../../../streets/components'
import type { JoinedStreet } from '../../../streets/transition/joinedStreet'
import { kvrMeta, svgAttr } from '../../../tenum'
import { agentOf } from '../../agents'
import type { StreetShape } from '../common'

/** Reads a street as a transition at that end of it needs it. */
export function joinedStreet(street: StreetShape, atStart: boolean): JoinedStreet {
  return {
    atStart,
    axis: street.getAxisPath(),
    components: crossSectionOf(street.getComponents()),
    travelDirBorder: street.getMetadata<string>(kvrMeta.travelDirBorder),
    lookOf(key) {
      const stripe = street.getComponentByKey(key)
      // A missing stripe gives undefined and an unreadable width gives NaN; both end as width 0.
      const width = stripe && Number(agentOf(stripe).getEffectiveAttribute(svgAttr.strokeWidth))
      return { width: width || 0, color: stripe?.getAttribute(svgAttr.stroke) ?? null }
    },
  }
}
