import { GeomPoint } from '../../utility/GeomPoint'
import { findCrossings } from '../engine/crossings'
import type { CurbReturn, StreetNet } from '../engine/net'
import { createCurbReturn } from './fit'

export interface Wishes {
  /** Of the two stripes, in the order of the streets. */
  setbacks?: [number, number]
  key?: number
}

/** For tests: the corner of two streets nearest to the point, reaching away from both as far as wished. */
export function cornerAt(net: StreetNet, x: number, y: number, wishes: Wishes = {}): CurbReturn {
  const { setbacks = [60, 60], key = 1 } = wishes
  const point = new GeomPoint(x, y)
  const [crossing] = findCrossings(net.streets, []).sort(
    (a, b) => a.pt.distance(point) - b.pt.distance(point),
  )
  const fits = setbacks.map((setbackPref) => ({ setbackPref, isOverpass: false }))
  return { ...createCurbReturn(net, crossing, fits), key }
}
