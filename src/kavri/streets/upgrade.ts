import type { GeomSegment } from '../utility/GeomIntersect'
import { readPolyArc } from '../utility/GeomPath'
import { areasOf, stripesOf } from './components'
import type { Editable, StreetComponent, StripeRecord, StripeSetback } from './records'
import { type BayEnd, NO_BAY, readBay, writeBay } from './turnBay'

/** Intersections of old streets don't say where the inner stripes end. */
export function addSetbacks(components: readonly Editable<StreetComponent>[], offset: number): void {
  const inner = stripesOf(components).slice(1, -1)
  const setbacks = (): Editable<StripeSetback>[] => inner.map(({ key }) => ({ offset, key }))
  for (const area of areasOf(components)) {
    if (area.edgeStart) area.stripeSetbacksStart = setbacks()
    if (area.edgeStop) area.stripeSetbacksStop = setbacks()
  }
}

/** Turn bays of old streets don't say how long their curve is; those that lost their line go. */
export function addBayCurves(components: readonly Editable<StreetComponent>[]): void {
  for (const stripe of stripesOf(components).filter((one) => one.axis)) {
    const axis = readPolyArc(stripe.axis!.profile).arrSegments
    const primary = readPolyArc(stripe.primary.profile).arrSegments
    for (const end of ['Start', 'Stop'] as const) addBayCurve(stripe, end, axis, primary)
  }
}

function addBayCurve(
  stripe: Editable<StripeRecord>,
  end: BayEnd,
  axis: readonly GeomSegment[],
  primary: readonly GeomSegment[],
): void {
  const { trPct } = readBay(stripe, end)
  if (typeof trPct !== 'number') return
  if (primary.length < 2 || !axis.length) {
    writeBay(stripe, end, NO_BAY)
    delete stripe.axis
    return
  }
  const [segment, curve] = end === 'Start' ? [axis[0], primary[1]] : [axis.at(-1)!, primary.at(-1)!]
  const at = segment.getOffsetsToPoint(curve.ptStart).fromStartPercent
  writeBay(stripe, end, { trCurveOffset: end === 'Start' ? trPct - at : at - trPct })
}
