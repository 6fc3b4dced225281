/*
 * Pins down what a stripe draws and how its sections shift, through the public methods and fields
 * of GeomStripe alone. Each case reads a path, builds sections from the default patterns and
 * compares either the exact path text or the list of patterns with their starts. Path text covers
 * dashes, circles, jags, double lines and hidden stretches; section lists cover dragged breaks and
 * turn bays. Starts are fractions of the line, while the numbers in path text are inches.
 */
import { expect, test } from 'vitest'
import type { StripePattern } from '../../tenum'
import { readPolyArc } from '../../utility/GeomPath'
import { createPattern } from '../patternSections'
import type { StripeSection } from '../records'
import { GeomStripe, type TurnBaySpec } from '.'

/**
 * Whatever is in `more` wins over the pattern's defaults, so a case can set a single length, such
 * as a first gap of 40, and leave the others as they are.
 */
const section = (pattern: StripePattern, startPct = 0, more: Partial<StripeSection> = {}): StripeSection => ({
  ...createPattern(pattern),
  startPct,
  ...more,
})
/**
 * With the usual width of 4, both the circle radius and the distance of each side line come to
 * 0.75 * 4 = 3, which is why double stripes are expected at 3 and -3.
 */
const draw = (path: string, sections: StripeSection[], hidden: [number, number][] = [], width = 4) =>
  new GeomStripe(
    readPolyArc(path),
    0,
    sections,
    hidden.map(([startPct, stopPct]) => ({ startPct, stopPct })),
    width,
  ).computeRenderPath()

// The default dash is 96 long with a gap of 48, a cycle of 144. On 168 inches the second dash
// would start at 144 and have 24 left, exactly a quarter dash, so it is dropped. Before a stretch
// hidden from 200 on, the rest is 200 - 144 = 56, so the line starts with a dash of 56 and the
// next one runs from 104 to 200.
test.each<[string, string, StripeSection[], [number, number][], string]>([
  ['solid', 'M0,0L100,0', [section('singlesolid')], [], 'M0,0 L100,0'],
  ['nothing', 'M0,0L100,0', [section('invisible')], [], ''],
  ['dashes, the last one cut', 'M0,0L200,0', [section('singledash')], [], 'M0,0 L96,0 M144,0 L200,0'],
  ['a remainder of a quarter dash stays blank', 'M0,0L168,0', [section('singledash')], [], 'M0,0 L96,0'],
  ['a line shorter than a quarter dash is solid', 'M0,0L24,0', [section('singledash')], [], 'M0,0 L24,0'],
  [
    'a first gap',
    'M0,0L240,0',
    [section('singledash', 0, { initDash: 0, initGap: 40 })],
    [],
    'M40,0 L136,0 M184,0 L240,0',
  ],
  [
    'dashes without length are a solid line',
    'M0,0L99,0',
    [section('singledash', 0, { dashLength: 0 })],
    [],
    'M0,0 L99,0',
  ],
  ['gaps below 0 too', 'M0,0L99,0', [section('singledash', 0, { gapLength: -96 })], [], 'M0,0 L99,0'],
  ['no circles without distance', 'M0,0L99,0', [section('circles', 0, { gapLength: 0 })], [], ''],
  ['circles', 'M0,0L60,0', [section('circles')], [], 'M6,0 a3,3 0 1 1 6,0 a3,3 0 1 1 -6,0'],
  ['no circle in six radii', 'M0,0L18,0', [section('circles')], [], ''],
  ['jags', 'M0,0L30,0', [section('irregular')], [], 'M0,0L18,0.8394L30,0'],
  ['double', 'M0,0L100,0', [section('doublesolid')], [], 'M0,3 L100,3 M0,-3 L100,-3'],
  [
    'dashes on the left, solid on the right',
    'M0,0L200,0',
    [section('dashsolid')],
    [],
    'M0,3 L96,3 M144,3 L200,3 M0,-3 L200,-3',
  ],
  [
    'sections',
    'M0,0L100,0',
    [section('singlesolid'), section('invisible', 0.2), section('singlesolid', 0.5)],
    [],
    'M0,0 L20,0 M50,0 L100,0',
  ],
  [
    'a dash ends where the hidden stretch begins',
    'M0,0L1000,0',
    [section('singledash')],
    [[0.2, 0.8]],
    'M0,0 L56,0 M104,0 L200,0 M800,0 L896,0 M944,0 L1000,0',
  ],
  [
    'hidden from the start, and to the end',
    'M0,0L100,0',
    [section('singlesolid')],
    [
      [0, 0.1],
      [0.6, 1],
    ],
    'M10,0 L60,0',
  ],
  [
    'a section that begins while hidden',
    'M0,0L100,0',
    [section('singlesolid'), section('invisible', 0.5)],
    [[0.4, 0.6]],
    'M0,0 L40,0',
  ],
])('%s', (_, path, sections, hidden, expected) => {
  expect(draw(path, sections, hidden)).toBe(expected)
})

test('dashes of a double stripe stand opposite each other around a curve', () => {
  const text = draw('M0,0L300,0A200 200 0 0 1 500,200L500,500', [section('doubledash')])
  const dashes = text
    .split('M')
    .slice(1)
    .map((dash) => readPolyArc(`M${dash}`))
  // All dashes of the left line come before those of the right one, so the dash at `i` has its
  // partner at `i + half`.
  const half = dashes.length / 2
  // Without enough dashes the loop would compare few pairs or none and still pass.
  expect(half).toBeGreaterThan(4)
  for (let i = 0; i < half; i++) {
    // The side lines lie 3 to the left and 3 to the right, so partners are 6 apart, in the arc as
    // well as on the straights.
    expect(dashes[i].getPointStart()!.distance(dashes[i + half].getPointStart()!)).toBeCloseTo(6, 2)
    expect(dashes[i].getPointStop()!.distance(dashes[i + half].getPointStop()!)).toBeCloseTo(6, 2)
  }
})

const three = () => [section('singlesolid'), section('singledash', 0.4), section('circles', 0.7)]
// Starts are 0, 0.4 and 0.7 before each move. A break that passes another one swallows it: the
// section at 0.4 dragged to 0.8 vanishes, and the circles then begin at 0.8. Within 0.02 of an
// end, a drag still under way leaves a sliver of 0.001, and only the final step removes sections.
test.each<[string, number, number, boolean, [string, number][]]>([
  [
    'moved',
    1,
    0.5,
    true,
    [
      ['singlesolid', 0],
      ['singledash', 0.5],
      ['circles', 0.7],
    ],
  ],
  [
    'forward past another',
    1,
    0.8,
    true,
    [
      ['singlesolid', 0],
      ['circles', 0.8],
    ],
  ],
  [
    'back past another',
    2,
    0.3,
    true,
    [
      ['singlesolid', 0],
      ['circles', 0.3],
    ],
  ],
  [
    'near the start',
    1,
    0.01,
    false,
    [
      ['singlesolid', 0],
      ['singledash', 0.001],
      ['circles', 0.7],
    ],
  ],
  ['released near the start', 2, 0.01, true, [['circles', 0]]],
  [
    'near the end',
    1,
    0.99,
    false,
    [
      ['singlesolid', 0],
      ['singledash', 0.999],
    ],
  ],
  ['released near the end', 1, 0.99, true, [['singlesolid', 0]]],
])('a break %s', (_, index, fraction, final, expected) => {
  const stripe = new GeomStripe(readPolyArc('M0,0L100,0'), 0, three(), [], 4)
  stripe.applyPatternBreakUpdate(index, fraction, final)
  expect(stripe.arrPatterns.map(({ pattern, startPct }) => [pattern, startPct])).toEqual(expected)
})

const hiddenPart = (startPct: number) => section('invisible', startPct, { paintable: false })
/**
 * On a single segment the lines part at 0.5 - 0.2 = 0.3 for a bay at the start and at 0.5 + 0.2 =
 * 0.7 for one at the end.
 */
const bay: TurnBaySpec = {
  atEnd: false,
  multiSegment: false,
  transitionPercentFromStart: 0.5,
  curveStartOffset: 0.2,
  stopOffset: 48,
}
// With two segments of 100 the fractions count on the last one only: 200 - 100 * (1 - 0.7) = 170,
// which is 0.85 of the whole line. A `stopOffset` of 0 leaves just the invisible section,
// beginning at 0.
test.each<[string, string, StripeSection[], Partial<TurnBaySpec>, [string, number][]]>([
  [
    'start',
    'M0,0L100,0',
    [section('singlesolid'), hiddenPart(0)],
    {},
    [
      ['singlesolid', 0],
      ['invisible', 0.3],
    ],
  ],
  [
    'end',
    'M0,0L100,0',
    [hiddenPart(0), section('singledash')],
    { atEnd: true },
    [
      ['invisible', 0],
      ['singledash', 0.7],
    ],
  ],
  [
    'end of two segments',
    'M0,0L100,0L200,0',
    [hiddenPart(0), section('singledash')],
    { atEnd: true, multiSegment: true, curveStopOffset: 0.2 },
    [
      ['invisible', 0],
      ['singledash', 0.85],
    ],
  ],
  [
    'flattened end',
    'M0,0L100,0',
    [hiddenPart(0), section('singledash', 0.7)],
    { atEnd: true, stopOffset: 0 },
    [['invisible', 0]],
  ],
  [
    'flattened start',
    'M0,0L100,0',
    [section('singlesolid'), hiddenPart(0.3)],
    { stopOffset: 0 },
    [['invisible', 0]],
  ],
])('a turn bay at the %s parts the sections', (_, path, sections, spec, expected) => {
  const { arrPatterns } = new GeomStripe(readPolyArc(path), 0, sections, [], 4, { ...bay, ...spec })
  expect(arrPatterns.map(({ pattern, startPct }) => [pattern, startPct])).toEqual(expected)
  // However the sections are parted, exactly one of them stays closed to painting.
  expect(arrPatterns.filter(({ paintable }) => paintable === false)).toHaveLength(1)
})
