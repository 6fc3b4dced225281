import { GeomPoint } from '../../utility/GeomPoint'
import type { Crossing, CrossingSide, CurbReturn, NetStreet, NetStripe, StreetNet } from '../engine/net'
import { createCurbReturn } from './fit'

export interface Wishes {
  /** Of the two stripes, in the order of the streets. */
  setbacks?: [number, number]
  key?: number
}

/** For tests: the corner of two streets nearest to the point, reaching away from both as far as wished. */
export function cornerAt(net: StreetNet, x: number, y: number, wishes: Wishes = {}): CurbReturn {
  const { setbacks = [60, 60], key = 1 } = wishes
  const crossing = nearestCrossing(net, new GeomPoint(x, y))
  const [a, b] = crossing.sides
  const reaches = [reach(a, b.street, setbacks[0]), reach(b, a.street, setbacks[1])]
  const sides = crossing.sides.map((side, i) => ({ ...side, next: nextOf(side, side.offset + reaches[i]) }))
  const fits = crossing.sides.map(({ offset }, i) => ({
    apexOffset: offset,
    setbackOffset: offset + reaches[i],
    setbackPref: setbacks[i],
    isOverpass: false,
  }))
  const corner = createCurbReturn(net, { pt: crossing.pt, sides: [sides[0], sides[1]] }, [fits[0], fits[1]])
  corner.key = key
  return corner
}

function nearestCrossing({ streets }: StreetNet, point: GeomPoint): Crossing {
  const borders = streets.flatMap((street) =>
    [street.stripes[0], street.stripes.at(-1)!].map((stripe) => ({ street, stripe })),
  )
  const crossings = borders.flatMap((a, i) =>
    borders.slice(i + 1).flatMap((b) => (a.street === b.street ? [] : crossingsOf(a, b))),
  )
  return crossings.sort((a, b) => a.pt.distance(point) - b.pt.distance(point))[0]
}

function crossingsOf(a: Border, b: Border): Crossing[] {
  return a.stripe.path.getIntersection(b.stripe.path).map(({ pt, offset0, offset1 }) => ({
    pt,
    sides: [
      { ...a, offset: offset0 },
      { ...b, offset: offset1 },
    ],
  }))
}

interface Border {
  street: NetStreet
  stripe: NetStripe
}

function reach({ stripe, offset }: CrossingSide, other: NetStreet, distance: number): number {
  const away = (at: number) => {
    const point = stripe.path.getPointAtLength(at)
    return other.axis.getPointClosest(point)!.distance(point)
  }
  return away(offset + 10) > away(offset - 10) ? distance : -distance
}

function nextOf({ stripe }: CrossingSide, at: number) {
  return at < 0 ? stripe.beforeStart : at > stripe.length ? stripe.afterStop : undefined
}
