import type { StreetNet } from './net'
import type { StreetSketch } from './net.testing'

type Random = (below: number) => number

/** For tests: small numbers that come out the same for the same seed. */
export function randomNumbers(seed: number): Random {
  let state = seed * 2654435761 + 1
  return (below: number) => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 3266489917) | 0
    return ((state >>> 8) % 1000) * (below / 1000)
  }
}

/**
 * A street in a square of that size: straight, bent, curved, a ring or very short. On a coarse `grid` its
 * ends and borders often lie exactly on those of others.
 */
export function randomStreet(next: Random, size = 4000, grid = 1): StreetSketch {
  const snapped = (below: number) => grid * Math.round(next(below) / grid)
  const [x, y, x2, y2] = [size, size, size, size].map(snapped)
  const [a, b, r] = [`${x},${y}`, `${x2 === x && y2 === y ? x + 720 : x2},${y2}`, 576 + snapped(600)]
  const bend = `${x + 1008},${y} L${x + 1008 + snapped(1000)},${y + 1008}`
  const axes = [
    `M${a} L${b}`,
    `M${a} L${x},${y + 576 + snapped(size / 2)}`,
    `M${a} L${x - 576 - snapped(size / 2)},${y}`,
    `M${a} L${bend}`,
    `M${a} A${size},${size} 0 0 ${Math.floor(next(2))} ${b}`,
    `M${a} A${r},${r} 0 0 1 ${x - 2 * r},${y} A${r},${r} 0 0 1 ${a} Z`,
    `M${a} L${x + grid + snapped(100)},${y + snapped(100)}`,
  ]
  const axis = axes[Math.floor(next(axes.length))]
  return { axis, lanes: 1 + Math.floor(next(4)), divider: next(4) < 1 ? 4 : undefined }
}

/** What the two nets don't have in common: of the first, then of the second. */
export function differences(before: StreetNet, after: StreetNet): string[][] {
  const lines = ({ streets, curbReturns }: StreetNet) =>
    new Set([
      ...curbReturns.map((one) => JSON.stringify(one)),
      ...streets.flatMap(({ key, areas, stripes }) => [
        ...areas.map((area) => `${key} ${JSON.stringify(area)}`),
        ...stripes.map(({ record }) => `${key} ${record.key} ${JSON.stringify(record.hiddenSegments)}`),
      ]),
    ])
  const [a, b] = [lines(before), lines(after)]
  return [[...a].filter((line) => !b.has(line)), [...b].filter((line) => !a.has(line))]
}
