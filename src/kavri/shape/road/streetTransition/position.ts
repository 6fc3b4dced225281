/*
 * Describes the position of a transition: its core, its stripes and how they connect, and the
 * street at each end. The street fields are optional, since an end may be free.
 */
import { type _PosnBase, recordOf } from '../../../position/_PosnBase'
import type { StreetComponent } from '../../../streets/records'
import type { ConnectionItem, StripeStatus } from '../../../streets/transition/records'
import type { TransitionType } from '../../../tenum'

export class PosnStreetTransition extends recordOf<{
  startStreet?: number
  startStreetEnd?: boolean
  core: _PosnBase | undefined
  stopStreet?: number
  stopStreetEnd?: boolean
  stripeConnections: readonly ConnectionItem[]
  stripes: readonly StreetComponent[]
  stripeStatus: StripeStatus
  transitionType?: TransitionType
}>() {}
