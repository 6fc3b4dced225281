/** What a collision leaves on the road. */
import { folder } from '../../catalog'
import {
  BLACK,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  flat,
  GRASS,
  line,
  MAIN,
  merged,
  moved,
  oval,
  polar,
  rect,
  rod,
  STEEL,
  type Style,
  scaled,
  segment,
  shape,
  spread,
  times,
  turned,
  WOOD,
} from '../../figures'
import { every, FINE, linear, rail, wave } from '../../linear'
import { readCorners } from '../../outline'
import { PALETTE } from '../../palette'
import { stop } from '../../parts/plates'
import { at, ragged, strewn } from '../../parts/scatter'
import { shoePrint } from '../../parts/things'
import { exhibit } from '../../symbols'
import { tireMarks } from '../lines'
import { reportForms } from './forms'
import { impairedDriving } from './impaired'
import { interior, parts } from './parts'
import { reconstruction } from './reconstruction'

/**
 * The outer call fixes size, corner count and style, and the function it returns needs only a
 * seed, which is the form strewn takes. The seed sets both the outline and the scale: for whole
 * seeds from zero up the factor runs from 0.55 to 1, so seed 3 gives 21 % 10 = 1, a factor of 0.6,
 * and a size of 9 becomes 5.4. Ten seeds in a row give ten different sizes.
 */
const shard = (size: number, corners: number, style: Style) => (seed: number) =>
  shape(ragged(size * (0.55 + ((seed * 7) % 10) / 20), corners, seed, 0.5, 0.75), style)

/**
 * Works like shard, but with six corners drawn as a blob and a factor from 0.6 to 1.1625, so a
 * clod can come out larger than the size asked for.
 */
const clod = (size: number) => (seed: number) => blob(ragged(size * (0.6 + ((seed * 7) % 10) / 16), 6, seed))

/** Stripes that break up, two tires apart. */
const spun = both(
  box(-180, 24.5, 0, 33, 3),
  spread(0, 1, 8, (t) => rect(14 + 162 * t, 28.8, 17 - 11 * t, 8 - 4 * t, 1.5)),
)

/** The mark of a tire that slides sideways, from the left to the right. */
const sliding = (from: number, to: number) => {
  // A straight climb between the two heights plus a bulge of 34 that fades to nothing at both
  // ends. With -118 and 94 the track starts at y = -118, passes y = 22 in the middle and ends at
  // 94.
  const places = spread(
    -1,
    1,
    41,
    (t) => [430 * t, (from + to) / 2 + ((to - from) / 2) * t + 34 * (1 - t * t)] as const,
  )
  // The strokes reuse the places of the curve, so each begins exactly on it. All have the same
  // offset of 16 across and 24 up, which keeps them parallel however the curve bends.
  return [curve(places, MAIN), merged(places.map(([x, y]) => segment(x, y, x + 16, y + 24, DETAIL)))]
}

/** A tire's print in soft ground, which it heaped up beside it. */
const furrow = linear(
  'Furrow',
  {
    width: 30,
    length: 180,
    sample: 90,
    paint: '#A87848',
    collection: 'RoadwayMarks|InvestigationCollision',
    backdrop: box(-45, -23, 45, 23, 0, GRASS),
  },
  wave(readCorners('0,0 5,5,3 13,3,3 19,6,3 27,0,3 34,4,3 41,6,3 48,0,3 55,3,3 60,0'), 9, FINE, true),
  wave(readCorners('0,0 9,1.4,3 20,-1,3 31,1.6,3 44,-1.2,3 60,0'), -13, FINE, true),
  rail(-4, { 'stroke-width': 12, stroke: '#4A3420' }),
  every(10, shape('-3,5 0,5 3,0 0,-5 -3,-5 0,0', flat('#A87848')), -4),
  [3, 5, 8]
    .map((seed, i) => every(60, shape(ragged(4, 6, seed), filled('#7A5636')), 8 + (i % 2) * 2, 12 + 18 * i))
    .join(''),
)

/**
 * The radii repeat 30, 13, 22, 13, so long and short spikes take turns with a notch between them.
 * 24 corners of 15 degrees close the circle, and 24 is a multiple of 4, so the pattern has no
 * break at the seam.
 */
const burst = shape(times(24, (i) => polar([30, 13, 22, 13][i % 4], i * 15)))

/**
 * Scatter comes from fixed seeds and formulas, so the pictures are the same on every run. In the
 * fluid trail the drops grow from 5 by 4 to 14 by 11 on their way to the pool, which is shifted to
 * x = 100. The fallen sign is scaled and turned about the origin before it is moved; moving it
 * first would swing it away from its post.
 */
const marks = folder(
  'Impact/Debris',
  { collection: 'InvestigationCollision' },
  exhibit('Point of Impact', [burst, circle(0, 0, 3.5, BLACK)], { paint: PALETTE.yellow, keywords: 'crash' }),
  exhibit(
    'Impact Cross',
    [circle(0, 0, 18), turned([segment(-18, 0, 18, 0, MAIN), segment(0, -18, 0, 18, MAIN)], 45)],
    { line: 2, keywords: 'crash' },
  ),
  exhibit(
    'Debris',
    [merged(strewn(17, 96, 56, shard(9, 5, DETAIL))), merged(strewn(11, 108, 66, shard(4, 4, DARK)))],
    { paint: '#A6A6A6' },
  ),
  exhibit('Broken Glass', merged(strewn(34, 66, 42, shard(5.6, 3, DETAIL))), {
    paint: '#BFDDF2',
    keywords: 'debris',
  }),
  exhibit(
    'Fluid Spill',
    [
      blob(ragged(44, 13, 4, 0.55, 0.62)),
      blob(ragged(20, 8, 9, 0.6, 0.5), DETAIL),
      circle(44, -14, 3.4),
      circle(-40, 17, 2.6),
    ],
    { paint: '#B9C7CF', line: 1, keywords: 'oil|water' },
  ),
  exhibit(
    'Gouge',
    [
      shape('-18,0 -9,2 -5,1.2 3,3.2 12,2 18,0.4 13,-2.4 6,-1.6 0,-3 -8,-1.2'),
      shape('-8,5 2,6.4 12,5.6 3,4.8'),
      shape('-12,-4.4 -2,-5 8,-5.6 -3,-6.4'),
    ],
    {
      paint: '#333333',
      collection: 'RoadwayMarks',
    },
  ),
  exhibit(
    'Scrape Marks',
    ['-30,6 -8,7 22,5.6', '-22,2.4 4,3 30,2', '-28,-1.4 0,-0.8 16,-1.8', '-14,-5 8,-4.6 26,-6'].map(
      (corners) => line(corners, MAIN),
    ),
    { line: 1, collection: 'RoadwayMarks' },
  ),
  exhibit(
    'Fluid Trail',
    [
      blob(ragged(20, 11, 5, 0.75, 0.45).map(([x, y]) => [x + 100, y] as const)),
      spread(0, 1, 13, (t) => oval(-118 + 186 * t ** 0.9, Math.sin(t * 40) * 2, 5 + 9 * t, 4 + 7 * t)),
    ],
    { paint: '#6F8FA6', line: 1, collection: 'RoadwayMarks|InvestigationCollision' },
  ),
  exhibit('Underbody Dirt', [merged(strewn(26, 70, 46, clod(2.4))), merged(strewn(22, 42, 26, clod(4.4)))], {
    paint: '#8A6240',
    line: 0.6,
    collection: 'RoadwayMarks',
  }),
  exhibit(
    'Groove',
    [
      shape('-48,0 -30,1.6 20,2 44,1,1 48,0 30,-1.6 -24,-1.4'),
      ['-44,3.4 10,3.8', '-20,-3.4 38,-3.2', '18,3.8 42,3.2', '-40,-2.8 -26,-3'].map((scratch) =>
        line(scratch, MAIN),
      ),
    ],
    { paint: '#333333', line: 0.8, collection: 'RoadwayMarks' },
  ),
  exhibit(
    'Shoe Scuff',
    [
      [-1.9, -1, 0, 0.9, 1.8].map((y, i) =>
        shape(`${((i * 3) % 5) - 10},${y} 5,${y + 0.55} 5,${y - 0.4}`, flat('#8A8A8A')),
      ),
      shoePrint,
    ],
    { paint: '#333333', line: 0.15 },
  ),
  exhibit(
    'Knocked-Down Sign',
    [
      rod('-55,-9 -30,-6,4 -8,4,20 44,0', 4, STEEL),
      blob('-55,-5,0 -50,-3 -47,-12 -56,-14', filled('#9B8468')),
      moved(turned(scaled(stop, 0.92), -78), 40, 0),
    ],
    { paint: PALETTE.red, line: 1 },
  ),
  exhibit(
    'Spilled Cargo',
    [
      at(
        '28,-10,-14',
        [-20, 0, 20].map((x) => rect(x, 0, 6, 42, 0, WOOD)),
        [-18, -9, 0, 9].map((y) => rect(0, y, 48, 6, 0, WOOD)),
        shape('-24,15 2,15 6,21 -24,21', WOOD),
      ),
      at(
        '-52,22,20 -14,30,-32 -44,-20,8 -8,-22,50 60,32,12 62,-34,38',
        rect(0, 0, 27, 20),
        rect(0, 0, 27, 3.4, 0, filled('#EBD8B7')),
      ),
    ],
    { paint: '#C79A66', line: 1 },
  ),
)

/**
 * The two crossing yaw tracks share the same bulge, so it cancels out and only their slopes decide
 * where they meet: -12 + 106t = -5 + 15t gives t of about 0.08, or x near 33. Changing the end
 * heights moves that point or removes it.
 */
export const collision = folder(
  'Collision',
  {},
  marks,
  folder('Tire Marks', { collection: 'RoadwayMarks', keywords: 'tire|skid' }, tireMarks, furrow, [
    exhibit('Acceleration Marks', spun, { paint: '#333333', line: 1 }),
    exhibit(
      'Collision Scrub',
      [
        shape('-90,-18 6,-18,10 40,-16 90,0 88,14 70,22 34,8 2,-9,10 -90,-9'),
        ['-86,-13.4 6,-13.4', '24,-11 84,7', '20,-6 70,16', '38,-12 86,2'].map((streak) =>
          line(streak, { stroke: '#B0B0B0' }),
        ),
      ],
      { paint: '#333333', line: 1 },
    ),
    exhibit('Yaw Marks, Crossing', [sliding(-118, 94), sliding(-20, 10)], { line: 8 }),
  ]),
  parts,
  interior,
  reconstruction,
  reportForms,
  impairedDriving,
)
