import { kavri } from '../../../kavri'
import type { ConnectedStripe, StreetTransitionLike } from '../../../streets/StreetLike'
import { agentName } from '../../../tenum'
import { readPolyArc } from '../../../utility/GeomPath'
import { agentOf } from '../../agents'
import type { ShapeAgent } from '../../types'
import { StreetDragging } from './dragging'

/** A stripe of a transition joins two others. */
interface StripeConnection {
  key: number
  stripeStartKey?: number
  stripeStopKey?: number
}

export type TransitionAgent = ShapeAgent &
  StreetTransitionLike & {
    /** Without a street, the end is free. */
    connectStart(street: SVGElement | null): void
    connectEnd(street: SVGElement | null): void
  }

/** An end of a transition that is joined to an end of a street. */
export interface Joint {
  transition: TransitionAgent
  end: 'start' | 'stop'
}

/** The transitions that continue a street. */
export abstract class StreetJoined extends StreetDragging {
  getConnectedStreets(): TransitionAgent[] {
    const key = this.getKey()
    if (!key) return []
    return kavri.diagramManager
      .findShapesByAgentName(agentName.streetTransition)
      .map((shape) => agentOf<TransitionAgent>(shape))
      .filter((one) => one.getMetadata('streetStart') === key || one.getMetadata('streetStop') === key)
  }

  /** Everything that is joined to the start of the street, or to its stop. */
  protected jointsAt(atStart: boolean): Joint[] {
    const key = this.getKey()
    return this.getConnectedStreets().flatMap((transition) => {
      const joins = (name: string) =>
        transition.getMetadata(name) === key && !!transition.getMetadata(`${name}End`) === atStart
      const ends = [joins('streetStart') && 'start', joins('streetStop') && 'stop'] as const
      return ends.flatMap((end) => (end ? { transition, end } : []))
    })
  }
  private connectedStripe(stripeKey: number, atStart: boolean): ConnectedStripe | undefined {
    const [joint] = this.jointsAt(atStart)
    if (!joint) return undefined
    const { transition, end } = joint
    const connections = transition.getMetadata<StripeConnection[]>('stripeConnections') ?? []
    const name = end === 'start' ? 'stripeStartKey' : 'stripeStopKey'
    const connection = connections.find((one) => one[name] === stripeKey)
    const stripe = connection && transition.getStripes().find(({ key }) => key === connection.key)
    if (!stripe) return undefined
    return {
      ...structuredClone(stripe),
      backwards: (end === 'start') === atStart,
      gpaStripe: readPolyArc(stripe.primary.profile),
      streetKey: transition.getKey(),
    }
  }
  getConnectedStripeAtStart(stripeKey: number): ConnectedStripe | undefined {
    return this.connectedStripe(stripeKey, true)
  }
  getConnectedStripeAtEnd(stripeKey: number): ConnectedStripe | undefined {
    return this.connectedStripe(stripeKey, false)
  }
}
