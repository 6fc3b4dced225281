import { expect, test } from 'vitest'
import type { StreetNet } from './net'
import { differences, randomNumbers, randomStreet } from './randomStreets'
import { recompute } from './recompute'
import { applied, netOf, sketchStreet, withStreets } from './testNet'

const joined = (net: StreetNet, changed?: number[]) => applied(net, recompute(net, { changed }))

test.each(Array.from({ length: 200 }, (_, i) => i))('random streets %i', (seed) => {
  const next = randomNumbers(seed)
  const count = 2 + Math.floor(next(seed < 100 ? 5 : 20))
  let net = joined(netOf(...Array.from({ length: count }, () => randomStreet(next))))
  expect(differences(net, joined(net)), 'twice').toEqual([[], []])
  for (let i = 0; i < 4; i++) {
    const key = 1 + Math.floor(next(count))
    const streets = net.streets.map((street) =>
      street.key === key ? { ...sketchStreet(randomStreet(next), key), areas: street.areas } : street,
    )
    const before = net
    net = withStreets(streets, net.curbReturns)
    net = joined({ ...net, lastOutlines: before.lastOutlines, nextKey: before.nextKey }, [key])
    expect(differences(net, joined(net)), `edit ${i} of ${key}`).toEqual([[], []])
  }
})
