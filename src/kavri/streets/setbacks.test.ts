import { expect, test } from 'vitest'
import { readPolyArc } from '../utility/GeomPath'
import type { IntersectionAreaRecord } from './records'
import type { ConnectedStripe } from './StreetLike'
import { draggedSetback } from './setbacks'

/** Its stripe begins at the origin, where one of a transition arrives from above. */
const street = {
  getStripePathDataPrimary: () => 'M0,0L1000,0',
  getConnectedStripeAtStart: () =>
    ({ key: 8, streetKey: 2, backwards: true, gpaStripe: readPolyArc('M0,0L-300,400') }) as ConnectedStripe,
  getConnectedStripeAtEnd: () => undefined,
}
const area = {
  edgeStart: 'M200,-100L200,100',
  stripeSetbacksStart: [{ key: 3, offset: 48 }],
} as Partial<IntersectionAreaRecord> as IntersectionAreaRecord

test.each([
  ['along the stripe', -52, 0, { key: 3, offset: 100, fromStart: 100 }],
  [
    'on into the transition, measured along its stripe',
    -212,
    80,
    {
      key: 3,
      offset: 300,
      fromStart: -100,
      extraOffset: -100,
      otherStripe: { key: 8, streetKey: 2, backwards: true },
    },
  ],
])('the end of a stripe at an intersection is dragged %s', (_, dx, dy, expected) => {
  expect(draggedSetback(street, area, { side: 0, stripeKey: 3 }, [dx, dy])).toEqual(expected)
})
