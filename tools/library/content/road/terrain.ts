/** The lie of the land. */
import { folder } from '../../catalog'
import {
  BLACK,
  blob,
  circle,
  curve,
  DARK,
  DETAIL,
  filled,
  flat,
  line,
  MAIN,
  merged,
  moved,
  polar,
  rod,
  scaled,
  segment,
  shape,
  times,
  turned,
} from '../../figures'
import { readCorners } from '../../outline'
import { ragged, strewn } from '../../parts/scatter'
import { ripple } from '../../parts/water'
import { exhibit, symbol } from '../../symbols'
import { cliff, ditch, embankment, footpath, snowBank, stream } from '../lines'
import { grass } from './plants'

/**
 * Shared by the Mound, the Pit and the Mud, so a change here recolours all three.
 */
const EARTH = { paint: '#B08D66' }

/**
 * Drawn about the origin, which boulder relies on when it turns and scales it. The second crease
 * starts on a corner of the first, at -5,3, so the two join, and their outer ends stop one unit
 * short of corners of the outline, as -15,12 does below -15,13.
 */
const rock = [
  shape('-24,-4,4 -15,13,5 6,17,6 23,6,4 21,-11,5 -6,-17,6'),
  line('-15,12 -5,3 12,5 22,5'),
  line('-5,3 -6,-16'),
]
/**
 * Turns and scales about the origin first and moves last; moved earlier, the rock would have its
 * place swung and shrunk too. With size 0.5 a rock 47 wide becomes about 23 wide and still lands
 * on -36,-16.
 */
const boulder = (x: number, y: number, size: number, angle: number) =>
  moved(scaled(turned(rock, angle), size), x, y)

/** Ticks about an oval, from one of its sizes to another. */
const ticks = (count: number, length: number, width: number, from: number, to: number) =>
  merged(
    times(count, (i) => {
      // The radius is 0.5, so length and width below are whole extents and not half ones. For 26
      // ticks the step is 360 / 26, about 13.8 degrees.
      const [x, y] = polar(0.5, (360 * i) / count)
      // Both ends lie in the same direction from the centre. The first tick of the Pit runs from
      // 78 * 0.5 * 0.96 = 37.4 to 78 * 0.5 * 0.66 = 25.7 along x.
      return segment(x * length * from, y * width * from, x * length * to, y * width * to, MAIN)
    }),
  )

/**
 * Has to surround the origin, since the Hill draws it at four shrinking sizes about that point and
 * shifts each by 24,8 more than the last.
 */
const SHORE =
  '-180,10 -150,70 -90,96 -20,84 40,118 120,110 170,60 180,0 140,-50 80,-60 40,-110 -40,-118 -120,-90 -150,-40'
/**
 * Drawn at full size and again at 0.84 for the inner line, which stays inside because the origin
 * lies within the outline: the corner at -180,0 comes to -151.2,0.
 */
const POND = '-180,0 -160,80 -70,116 30,90 110,112 176,70 170,-50 100,-80 60,-116 -60,-112 -140,-90'

/**
 * Entries made elsewhere stand among those drawn here. The ditch is spread into a new object with
 * its collection written after the spread, which replaces that field and leaves the shared ditch
 * as it was. In the Mud the third number of each corner is the radius of a bubble.
 */
export const terrain = folder(
  'Terrain',
  { collection: 'OutdoorTerrain' },
  embankment,
  { ...ditch, collection: 'RoadwayRoadside|OutdoorTerrain' },
  exhibit('Slope Arrow', [shape('-48,0 14,11 14,18 48,0 14,-18 14,-11'), shape('16,-6 33,-6 16,8', BLACK)], {
    text: { left: -22, right: 12, bottom: -6, top: 6 },
    collection: 'OutdoorTerrain|InvestigationCollision|InvestigationIndicatorsandArrows',
  }),
  cliff,
  symbol(
    'Hill, Contours',
    [1, 0.76, 0.52, 0.28].map((size, i) =>
      moved(scaled(blob(SHORE), 1.66 * size, 1.8 * size), 24 * i, 8 * i),
    ),
    { paint: '#E8DCC4' },
  ),
  symbol(
    'Mound',
    [
      blob('-48,0,0 -34,14 -22,36 2,50 22,38 34,18 48,0,0'),
      strewn(16, 56, 22, (seed) => shape(ragged(1.5 + (seed % 3), 6, seed), DARK)).map((clod) =>
        moved(clod, 0, 15),
      ),
      [-44, 40, 47].map((x, i) => moved(shape(ragged(5 - i, 7, i + 2)), x, 3)),
    ],
    EARTH,
  ),
  symbol(
    'Pit',
    [
      blob(ragged(42, 18, 6, 0.9, 0.6)),
      ticks(26, 78, 46, 0.96, 0.66),
      blob(ragged(27, 14, 4, 0.9, 0.56), filled('#6B4F35')),
      moved(blob(ragged(21, 12, 9, 0.9, 0.5), DARK), 1, -2),
    ],
    EARTH,
  ),
  symbol('Rock', rock, { paint: '#D9D9D9', line: 1 }),
  symbol(
    'Boulders',
    [
      boulder(-22, 14, 0.95, 0),
      boulder(20, 18, 0.8, 160),
      boulder(0, -16, 0.9, 70),
      boulder(-36, -16, 0.5, 20),
      boulder(34, -14, 0.62, 200),
    ],
    { paint: '#D9D9D9', line: 1 },
  ),
  stream,
  symbol(
    'Pond',
    [
      blob(POND),
      scaled(blob(POND, DETAIL), 0.84),
      readCorners('-60,20 50,-20 0,-54').map(([x, y]) => ripple(x, y, 72)),
    ],
    { paint: '#A5D3EE' },
  ),
  symbol(
    'Marsh',
    readCorners('-70,10 8,40 76,6 -24,-48 50,-56').map(([x, y]) => [
      rod(`${x - 42},${y - 4} ${x + 42},${y - 4}`, 3.4, flat('#3C8DC5')),
      moved(scaled(grass(3), 1.5), x, y),
    ]),
    { paint: '#8DB86B' },
  ),
  symbol(
    'Mud',
    [
      blob(ragged(62, 22, 8, 0.62, 0.66)),
      readCorners('-64,30,5 -68,-22,4 60,34,6 70,-10,4 36,-44,4').map(([x, y, r = 0]) => circle(x, y, r)),
      curve('-34,8 -10,18 10,4 34,12'),
      curve('-26,-10 0,-2 16,-14 36,-6'),
    ],
    EARTH,
  ),
  footpath,
  snowBank,
)
