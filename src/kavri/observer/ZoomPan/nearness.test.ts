import { expect, test } from 'vitest'
import { Nearness } from './nearness'

/** The sizes as texts, and how near the drawing is in each of them, next to the first. */
function nearnessIn(...sizes: string[]): number[] {
  const nearness = new Nearness()
  let now = 1
  return sizes.map((size) => {
    const [width, height] = size.split('x').map(Number)
    now *= nearness.changeTo({ width, height })
    return Math.round(1000 * now) / 1000
  })
}

test.each([
  [
    'half the screen and back',
    ['1600x900', '800x900', '1600x900', '800x900', '1600x900'],
    [1, 0.5, 1, 0.5, 1],
  ],
  ['a quarter, then half', ['1600x900', '800x450', '800x900', '1600x900'], [1, 0.5, 0.5, 1]],
  ['one edge, then the other', ['800x600', '1200x600', '1200x900', '800x600'], [1, 1.5, 2.25, 1]],
  ['a sliver', ['1600x900', '1600x300', '100x300', '1600x900'], [1, 0.333, 0.063, 1]],
])('an area that gets an old size back shows what it showed: %s', (_, sizes, expected) => {
  expect(nearnessIn(...sizes)).toEqual(expected)
})
