import { isTransition, jointsOfTransition, readFilledStreet } from '../../streets/joints'
import { type FillSettings, type LaneFill, laneFills } from '../../streets/laneFills'
import { type MedianCapArea, medianCaps } from '../../streets/medianCaps'
import type { StreetLike } from '../../streets/StreetLike'
import { agentName, kvrAttr, svgAttr } from '../../tenum'
import { UserSettings } from '../../utility/UserSettings'
import { childrenWith, createSvgElement, getEffectiveAttribute } from '../../utility/UtilitySvg'
import { agentOf } from '../agents'
import { writeAttributes } from '../elements'
import { createMedianEndcap } from './medianEndcap/create'

const LANE_FILL = 'laneFill'
const STREET_ENDCAP = 'streetEndcap'
/** Of the caps that a transition draws itself, at its joints. */
const STRIPE_TRANSITION = 'stripeTransition'
const JOINED_STREET_KEY = 'streetKey'

/**
 * Colours the lanes, dividers and shoulders of a street or transition anew, under its stripes. `host` is
 * the element that holds the stripes.
 */
export function refreshLaneFills(street: StreetLike, host: SVGElement): void {
  const filled = readFilledStreet(street)
  const group = filled && createLaneFillGroup(laneFills(filled, readSettings()))
  const shown = childrenWith(host, kvrAttr.role, LANE_FILL)
  if (group && shown.length === 1 && shown[0].isEqualNode(group)) return
  removeLaneFills(host)
  if (!group?.hasChildNodes()) return
  const [first] = street.getStripes()
  const below = isTransition(street) ? host.firstElementChild : first && street.getComponentByKey(first.key)
  host.insertBefore(group, below ?? null)
}

const readSettings = (): FillSettings => ({
  stripeWidth: UserSettings.getSettingInStdU('stripeWidth') ?? 0,
  setback: UserSettings.getSettingInStdU('interiorStripeSetback') ?? 0,
  shortest: UserSettings.getSettingInStdU('interiorStripeSegmentMin') ?? 0,
})

/** While a street is dragged or hidden. */
export function removeLaneFills(host: SVGElement): void {
  for (const group of childrenWith(host, kvrAttr.role, LANE_FILL)) group.remove()
}

function createLaneFillGroup(fills: readonly LaneFill[]): SVGGElement {
  const group = createSvgElement('g', LANE_FILL)
  for (const { d, fill, opacity } of fills) {
    const path = createSvgElement('path', null, agentName.polyArc)
    writeAttributes(path, { d, fill, [svgAttr.strokeWidth]: 0, [svgAttr.strokeOpacity]: 0, opacity })
    group.append(path)
  }
  return group
}

/** Rounds off the medians of a street or transition at its intersections, over its stripes. */
export function refreshMedianEndcaps(
  street: StreetLike,
  host: SVGElement,
  areas: readonly MedianCapArea[],
): void {
  const inTransition = isTransition(street)
  if (inTransition && street.getConnectedStreets().length < 2) return
  const caps = medianCaps(areas, inTransition ? jointsOfTransition(street) : { start: {}, stop: {} })
  const width = Number.parseFloat(getEffectiveAttribute(host, svgAttr.strokeWidth) ?? '') || 0
  for (const cap of childrenWith(host, kvrAttr.agent, agentName.medianEndcap))
    if (!inTransition || cap.getAttribute(kvrAttr.role) === STREET_ENDCAP) cap.remove()
  const pavement = UserSettings.getSetting(`streetFillColor_${street.getSurfaceType()}`)
  for (const cap of caps) {
    const element = createMedianEndcap(cap, street.getKey(), width, pavement)
    if (inTransition) element.setAttribute(kvrAttr.role, STREET_ENDCAP)
    host.append(element)
  }
}

/** Where a street that is joined to a transition meets the same crossing street, the cap at the joint goes. */
export function removeJointCaps(host: SVGElement, streetKeys: readonly number[]): void {
  for (const cap of childrenWith(host, kvrAttr.agent, agentName.medianEndcap)) {
    const key = agentOf(cap).getMetadata<number>(JOINED_STREET_KEY)
    const isJointCap = cap.getAttribute(kvrAttr.role) === STRIPE_TRANSITION
    if (isJointCap && key !== undefined && streetKeys.includes(key)) cap.remove()
  }
}
