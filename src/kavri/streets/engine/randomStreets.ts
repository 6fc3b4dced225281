/*
 * Builds random street sketches from seeded numbers and lists how two nets differ. The number
 * source keeps its state in a closure and each draw advances it, so a sketch depends on the seed
 * and on how many draws came before.
 */
import type { StreetNet } from './net'
import type { StreetSketch } from './testNet'

/** Small numbers that come out the same whatever their order. */
export function randomNumbers(seed: number) {
  let state = seed * 2654435761 + 1
  return (below: number) => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 3266489917) | 0
    return ((state >>> 8) % 1000) * (below / 1000)
  }
}

export function randomStreet(next: (below: number) => number): StreetSketch {
  // With 4000 as the bound, a draw is a multiple of 4 from 0 to 3996.
  const at = () => `${Math.round(next(4000))},${Math.round(next(4000))}`
  const [a, b, c] = [at(), at(), at()]
  // The farthest two points are about 5651 apart, less than twice the radius of 3000, so the arc
  // fits between them. The draw for its direction is made whichever shape is chosen.
  const axis = [`M${a}L${b}`, `M${a}L${b}L${c}`, `M${a}A3000 3000 0 0 ${next(2) < 1 ? 0 : 1} ${b}`][
    Math.floor(next(3))
  ]
  return { axis, lanes: 1 + Math.floor(next(4)), divider: next(3) < 1 ? 4 : undefined }
}

/** What the two nets don't have in common: of the first, then of the second. */
export function differences(before: StreetNet, after: StreetNet): string[][] {
  const lines = ({ streets, curbReturns }: StreetNet) => [
    ...curbReturns.map((one) => JSON.stringify(one)),
    ...streets.flatMap(({ key, areas, stripes }) => [
      ...areas.map((area) => `${key} ${JSON.stringify(area)}`),
      ...stripes.map(({ record }) => `${key} ${record.key} ${JSON.stringify(record.hiddenSegments)}`),
    ]),
  ]
  const [a, b] = [lines(before), lines(after)]
  return [a.filter((line) => !b.includes(line)), b.filter((line) => !a.includes(line))]
}
