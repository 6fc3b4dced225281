import { expect, test } from 'vitest'
import type { StreetNet } from './net'
import { recompute } from './recompute'
import { applied, netOf, type StreetSketch, sketchStreet, withStreets } from './testNet'

const joined = (net: StreetNet, changed?: number[]) => applied(net, recompute(net, { changed }))

/** Small numbers that come out the same whatever their order. */
function random(seed: number) {
  let state = seed * 2654435761 + 1
  return (below: number) => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 3266489917) | 0
    return ((state >>> 8) % 1000) * (below / 1000)
  }
}

function randomStreet(next: (below: number) => number): StreetSketch {
  const at = () => `${Math.round(next(4000))},${Math.round(next(4000))}`
  const [a, b, c] = [at(), at(), at()]
  const axis = [`M${a}L${b}`, `M${a}L${b}L${c}`, `M${a}A3000 3000 0 0 ${next(2) < 1 ? 0 : 1} ${b}`][
    Math.floor(next(3))
  ]
  return { axis, lanes: 1 + Math.floor(next(4)), divider: next(3) < 1 ? 4 : undefined }
}

function different(before: StreetNet, after: StreetNet): unknown[] {
  const lines = ({ streets, curbReturns }: StreetNet) => [
    ...curbReturns.map((one) => JSON.stringify(one)),
    ...streets.flatMap(({ key, areas, stripes }) => [
      ...areas.map((area) => `${key} ${JSON.stringify(area)}`),
      ...stripes.map(({ record }) => `${key} ${record.key} ${JSON.stringify(record.hiddenSegments)}`),
    ]),
  ]
  const [a, b] = [lines(before), lines(after)]
  return [...a.filter((line) => !b.includes(line)), '----', ...b.filter((line) => !a.includes(line))]
}

test.each(Array.from({ length: 200 }, (_, i) => i))('random streets %i', (seed) => {
  const next = random(seed)
  const count = 2 + Math.floor(next(seed < 100 ? 5 : 20))
  let net = joined(netOf(...Array.from({ length: count }, () => randomStreet(next))))
  expect(different(net, joined(net)), 'twice').toEqual(['----'])
  for (let i = 0; i < 4; i++) {
    const key = 1 + Math.floor(next(count))
    const streets = net.streets.map((street) =>
      street.key === key ? { ...sketchStreet(randomStreet(next), key), areas: street.areas } : street,
    )
    const before = net
    net = withStreets(streets, net.curbReturns)
    net = joined({ ...net, lastOutlines: before.lastOutlines, nextKey: before.nextKey }, [key])
    expect(different(net, joined(net)), `edit ${i} of ${key}`).toEqual(['----'])
  }
})
