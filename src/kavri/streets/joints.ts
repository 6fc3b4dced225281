import { streetIntersectionLocation } from '../tenum'
import type { FilledStreet, Joint } from './laneFills'
import type { StreetLike, StreetTransitionLike } from './StreetLike'

export const isTransition = (street: StreetLike): street is StreetTransitionLike =>
  'streetIsBackwards' in street

/** Reads what the lane fills of a street or transition depend on; nothing for one without colours. */
export function readFilledStreet(street: StreetLike): FilledStreet | undefined {
  const stripes = street.getStripes()
  const regions = stripes.slice(0, -1).map(({ key }) => street.getAdjacentRegions(key).next)
  if (!regions.some((region) => region?.fillColor)) return undefined
  return {
    stripes,
    regions,
    areas: street.getIntersectionAreas(),
    ...(isTransition(street) ? jointsOfTransition(street) : jointsOfStreet(street)),
  }
}

type Joints = Record<'start' | 'stop', Joint>

function jointsOfStreet(street: StreetLike): Joints {
  const joints: Joints = { start: {}, stop: {} }
  for (const transition of street.getConnectedStreets().filter(isTransition)) {
    const beginsHere = transition.getConnectedStreets()[0]?.getKey() === street.getKey()
    // Running against each other, both begin at the joint, or both end there.
    const isAtStart = transition.streetIsBackwards(street) === beginsHere
    joints[isAtStart ? 'start' : 'stop'].setbacks = setbacksAtEnd(transition, beginsHere)
  }
  return joints
}

/** Where an area of a joined street covers the joint, the transition has neither fills nor caps. */
export function jointsOfTransition(transition: StreetTransitionLike): Joints {
  const [first, last] = transition.getConnectedStreets()
  if (!first || !last) return { start: {}, stop: {} }
  return {
    start: jointWith(first, transition.streetIsBackwards(first)),
    stop: jointWith(last, !transition.streetIsBackwards(last)),
  }
}

function jointWith(street: StreetLike, atItsStart: boolean): Joint {
  const { streetStart, streetStop } = streetIntersectionLocation
  const end = atItsStart ? streetStart : streetStop
  return {
    setbacks: setbacksAtEnd(street, atItsStart),
    isCovered: street
      .getIntersectionAreas()
      .some(({ suppressStripes, intLocation }) => suppressStripes && intLocation === end),
  }
}

function setbacksAtEnd(street: StreetLike, atStart: boolean) {
  const areas = street.getIntersectionAreas()
  return atStart ? areas[0]?.stripeSetbacksStart : areas.at(-1)?.stripeSetbacksStop
}
