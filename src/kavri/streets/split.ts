import type { PointLike } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { cornersOf } from './areas'
import { areasOf, crossSectionOf, isStripe } from './components'
import { layOut } from './layout'
import { copyOf, type Editable, type StreetComponent, type StripeRecord } from './records'
import { forgetClosedBays, isStopBayInStartFields, NO_BAY, writeBay } from './turnBay'

/** Inches between the two parts, and the least length of each. */
const GAP = 1
const SHORTEST = 1

export interface StreetPart {
  axis: GeomPolyArc
  components: StreetComponent[]
}

/** The parts of a street that is cut at the point; nothing when one of them would be too short. */
export function splitStreet(
  axis: GeomPolyArc,
  components: readonly StreetComponent[],
  point: PointLike,
): [StreetPart, StreetPart] | undefined {
  const length = axis.getLength()
  const at = axis.getOffsetsToPoint(point)?.fromStart ?? 0
  if (!(at >= SHORTEST && length - at - GAP >= SHORTEST)) return undefined
  const open = new GeomPolyArc(axis.arrSegments)
  const part = (from: number, to: number, cutEnd: 'Start' | 'Stop'): StreetPart => {
    const copies = copyOf(crossSectionOf(components))
    for (const stripe of copies.filter(isStripe)) {
      removeBay(stripe, cutEnd)
      delete stripe.hiddenSegments
      delete stripe.otherBays
    }
    const course = open.stretch(from, to)
    layOut(copies, course, axis)
    const areas = areasOf(components).filter((area) =>
      cornersOf(area)?.some((corner) => isBeyondCut(axis, point, corner) === (cutEnd === 'Start')),
    )
    return { axis: course, components: [...copies, ...structuredClone(areas)] }
  }
  return [part(0, at, 'Stop'), part(at + GAP, length, 'Start')]
}

/** Whether the place belongs to the second part of the street. */
export function isBeyondCut(axis: GeomPolyArc, cut: PointLike, place: PointLike): boolean {
  const along = (point: PointLike) => axis.getOffsetsToPoint(point)?.fromStart ?? 0
  return along(place) > along(cut)
}

/** The bay at the cut goes; that at the other end stays. */
function removeBay(stripe: Editable<StripeRecord>, end: 'Start' | 'Stop'): void {
  const isInStartFields = isStopBayInStartFields(stripe)
  if (end === 'Stop') writeBay(stripe, isInStartFields ? 'Start' : 'Stop', NO_BAY)
  else if (!isInStartFields) writeBay(stripe, 'Start', NO_BAY)
  forgetClosedBays(stripe)
}
