/*
 * Finds the transitions that meet a given end of a street, and follows a stripe of the street
 * across that end. Joints come from matching the street's key against metadata on its connected
 * transitions. The stripe lookup takes the first joint the street reports, then goes through the
 * transition's connection records to the stripe there.
 */
import type { ConnectedStripe } from '../../../streets/StreetLike'
import { connectionsOf } from '../../../streets/transition/records'
import { readPolyArc } from '../../../utility/GeomPath'
import type { StreetTransition } from '../streetTransition'
import type { Street } from '.'

/** An end of a transition that is joined to an end of a street. */
export interface Joint {
  transition: StreetTransition
  end: 'start' | 'stop'
}

/** Everything that is joined to the start of the street, or to its stop. */
export function findJoints(street: Street, atStart: boolean): Joint[] {
  const key = street.getKey()
  return street.getConnectedStreets().flatMap((transition) => {
    // The End entry counts only as true or false: a truthy value means the start of the street, a
    // missing one its stop.
    const joins = (name: string) =>
      transition.getMetadata(name) === key && !!transition.getMetadata(`${name}End`) === atStart
    // Both ends are tested separately, so a transition that loops back to the same street end
    // yields two joints.
    const ends = [joins('streetStart') && 'start', joins('streetStop') && 'stop'] as const
    return ends.flatMap((end) => (end ? { transition, end } : []))
  })
}

export function connectedStripe(
  street: Street,
  stripeKey: number,
  atStart: boolean,
): ConnectedStripe | undefined {
  const [joint] = street.jointsAt(atStart)
  if (!joint) return undefined
  const { transition, end } = joint
  const connections = connectionsOf(transition.getConnections())
  const name = end === 'start' ? 'stripeStartKey' : 'stripeStopKey'
  const connection = connections.find((one) => one[name] === stripeKey)
  const stripe = connection && transition.getStripes().find(({ key }) => key === connection.key)
  if (!stripe) return undefined
  // Start meeting start, or stop meeting stop, makes the two run against each other, so backwards
  // is true; a transition's stop at the street's start gives false.
  return {
    ...stripe,
    backwards: (end === 'start') === atStart,
    gpaStripe: readPolyArc(stripe.primary.profile),
    streetKey: transition.getKey(),
  }
}
