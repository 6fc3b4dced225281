/*
 * Redraws what a transition shows of itself within its transition area. With two connected streets
 * and laid out stripes these are the stripes and the median end caps, otherwise a placeholder
 * along the axis. Each drawing removes the elements of the last one by their role, appends the new
 * ones and then refreshes the lane fills. It reads stored records only, so they have to be laid
 * out before it runs. Caps for crossing streets are put into the same area by a separate call.
 */
import { jointsOfTransition } from '../../../streets/joints'
import type { Joint } from '../../../streets/laneFills'
import type { MedianCapArea } from '../../../streets/medianCaps'
import type { StripeRecord } from '../../../streets/records'
import { isTransitionStripe } from '../../../streets/transition/lookup'
import { medianEnd } from '../../../streets/transition/medianEnds'
import type { TransitionStripe } from '../../../streets/transition/records'
import { kvrAttr, svgAttr } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { UserSettings } from '../../../utility/UserSettings'
import { setShapeStrokeSelectionLine } from '../../../utility/UtilitySvg'
import { agentOf } from '../../agents'
import { writeAttributes } from '../../elements'
import { createMedianEndcap } from '../medianEndcap/create'
import { refreshMedianEndcaps, removeJointCaps } from '../streetFills'
import { createStripe } from '../stripe'
import type { StreetTransition } from '.'
import { META, TRANSITION_AREA } from './names'
import { createPlaceholder } from './placeholder'

/** Role of everything that a transition draws of itself. */
const STRIPE_TRANSITION = 'stripeTransition'
/** Width by which a transition without streets can be picked. */
const PLACEHOLDER_WIDTH = 240
const settingsWidth = () => UserSettings.getSettingInStdU('stripeWidth') ?? 0

/** The median of the joined street is hidden up to the joint. */
const isInIntersection = ({ isCovered, setbacks }: Joint) =>
  isCovered || setbacks?.some(({ extraOffset }) => extraOffset)

export function drawTransition(transition: StreetTransition): void {
  const area = transition.getComponent(TRANSITION_AREA)
  if (!area) return
  // A drag moves the area by a translate, while the parts appended below already have their final
  // coordinates. Left in place, it would shift them a second time.
  area.removeAttribute(svgAttr.transform)
  for (const old of area.querySelectorAll(`:scope > [${kvrAttr.role}="${STRIPE_TRANSITION}"]`)) old.remove()
  const stripes = transition.getSection().filter(isTransitionStripe)
  // Two connected streets aren't enough: with no stripe in the section there would be nothing to
  // see or pick, so the placeholder is drawn then too.
  const isJoined = stripes.length > 0 && transition.getConnectedStreets().length === 2
  const parts = isJoined
    ? [...stripes.map(drawStripe), ...drawMedianEnds(transition)]
    : createPlaceholder(transition.getAxisPath(), settingsWidth())
  // The next drawing finds the parts to remove by this role; without it they would pile up.
  for (const part of parts) part.setAttribute(kvrAttr.role, STRIPE_TRANSITION)
  area.append(...parts)
  dressCore(transition, isJoined)
  transition.refreshLaneFillShapes()
  // Asked after the new parts are in, since a redraw can drop the selected one, such as a stripe
  // whose connection was just deleted.
  if (!transition._getComponentItem(transition.idSelectedComponent)) transition.pick({})
}

/** It is seen by its stripes, and picked by its core only while it has none. */
function dressCore(transition: StreetTransition, isJoined: boolean): void {
  if (isJoined) setShapeStrokeSelectionLine(transition.axis)
  // Spreading false adds nothing, so the class of a joined axis isn't touched here.
  writeAttributes(transition.axis, {
    ...(!isJoined && { class: null }),
    [svgAttr.strokeWidth]: isJoined ? null : PLACEHOLDER_WIDTH,
  })
}

function drawMedianEnds(transition: StreetTransition): SVGElement[] {
  const streets = transition.getJoinedStreets()
  if (!streets) return []
  const [start, stop] = streets
  const caps = [
    [medianEnd(start, stop), META.streetStart],
    [medianEnd(stop, start), META.streetStop],
  ] as const
  // Each cap carries the key of the street at its own end, as capMedians names the caps to remove
  // by street keys.
  return caps.flatMap(([cap, street]) => {
    if (!cap) return []
    const element = createMedianEndcap(cap, undefined, cap.width)
    agentOf(element).setMetadata('streetKey', transition.getMetadata(street))
    return [element]
  })
}

/** Where a crossing street covers the joint, its own caps take the place of that of the joint. */
export function capMedians(transition: StreetTransition, areas: readonly MedianCapArea[]): void {
  const host = transition.getComponent(TRANSITION_AREA)
  if (!host) return
  const crossed = areas.flatMap((area) => transition.getMatchingIntersectionAreas(area))
  const { start, stop } = jointsOfTransition(transition)
  const covered = transition.getConnectedStreets().filter((_, i) => isInIntersection(i ? stop : start))
  // A street may be both crossed and covered, so a key can be listed twice.
  removeJointCaps(host, [...crossed.map(({ streetKey }) => streetKey), ...covered.map((one) => one.getKey())])
  refreshMedianEndcaps(transition, host, areas)
}

/**
 * A width of 0 is kept, and only a missing one falls back to the setting. The key written on the
 * element is what getComponentByKey searches for.
 */
function drawStripe({ key, primary, width, color }: TransitionStripe): SVGElement {
  const strokeWidth = width ?? settingsWidth()
  const record = { __serializedType: 'stripe', primary } as StripeRecord
  const element = createStripe(readPolyArc(primary.profile), record, strokeWidth)
  writeAttributes(element, { [kvrAttr.key]: key, [svgAttr.strokeWidth]: strokeWidth, stroke: color })
  return element
}
