import type { PosnPath } from '../../../position'
import { recordOf } from '../../../position/_PosnBase'
import type { CurbReturnStripeRecord } from '../../../streets/records'
import type { GeomPoint } from '../../../utility/GeomPoint'
import type { StripeSpan } from './parts'

/** How the handle in the middle moves both setbacks: its distance from the apex for each inch of theirs. */
export interface Proportions {
  ptDragProportional: GeomPoint
  setbackRatioStripe0: number
  setbackRatioStripe1: number
}

export class PosnCurbReturn extends recordOf<
  {
    pathData: PosnPath
    stripeMetadata: CurbReturnStripeRecord[]
    spans: (StripeSpan | undefined)[]
  } & Partial<Proportions>
>() {}
