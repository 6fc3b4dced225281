import { expect, test } from 'vitest'
import { faultsOf } from './faults.testing'
import type { StreetNet } from './net'
import { applied, netOf, sketchStreet, withStreets } from './net.testing'
import { differences, randomNumbers, randomStreet } from './randomStreets.testing'
import { recompute } from './recompute'

const joined = (net: StreetNet, changed?: number[]) => applied(net, recompute(net, { changed }))

/** Up to 40 streets, about as dense whatever their number; every other drawing on a grid. */
function checkRandomStreets(seed: number): void {
  const next = randomNumbers(seed)
  const count = 2 + Math.floor(next(seed % 5 ? 6 : 39))
  const sketch = () => randomStreet(next, 1200 * Math.sqrt(count), seed % 2 ? 1 : 144)
  let net = joined(netOf(...Array.from({ length: count }, sketch)))
  expect(faultsOf(net)).toEqual([])
  expect(differences(net, joined(net)), 'twice').toEqual([[], []])
  for (const isDeleted of [false, false, true]) {
    const { key, areas } = net.streets[Math.floor(next(count))]
    const edited = isDeleted ? [] : [{ ...sketchStreet(sketch(), key), areas }]
    const streets = net.streets.flatMap((street) => (street.key === key ? edited : street))
    const { curbReturns, lastOutlines, nextKey } = net
    net = joined({ ...withStreets(streets, curbReturns), lastOutlines, nextKey }, [key])
    expect(differences(net, joined(net)), `edit of ${key}`).toEqual([[], []])
  }
  expect(faultsOf(net)).toEqual([])
}

test.each(Array.from({ length: 60 }, (_, i) => i))('random streets %i', checkRandomStreets)
