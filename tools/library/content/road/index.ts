/** What stands on and beside roads. Signal heads are face on and twice their size, as signs are. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  blob,
  both,
  box,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  dice,
  filled,
  GLASS,
  HEAD_LAMP,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  planks,
  polar,
  rect,
  ribs,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  stripes,
  times,
  turned,
  WHITE,
} from '../../figures'
import { SMOOTH } from '../../outline'
import { walker } from '../../parts/pictograms'
import { symbol } from '../../symbols'
import { barriers, ditch, railroadTracks, sidewalk } from '../lines'
import { laneMarkers } from './markings'

const LENSES = ['#FF4A3D', '#FFC400', '#2EB24B'].map(filled)
const UNLIT = filled('#4A4A4A')
const HOUSING = { paint: '#333333' }
const ORANGE = { paint: '#FF7A1A' }

/** The lens that is lit has rays, which also show in a print without colour. */
function head(lit?: number): Drawing {
  const lens = (i: number) => {
    const rays = i === lit && pair([-28, 0, 28].map((angle) => turned(segment(19, 0, 30, 0, MAIN), angle)))
    return moved([circle(0, 0, 11, lit === undefined || i === lit ? LENSES[i] : UNLIT), rays], 0, 27 - 27 * i)
  }
  return [rect(0, 0, 29, 84, 5), times(3, lens)]
}

/** From above, true to size and facing -y. The visors are drawn one beyond the other, to show all colours. */
const headFromAbove = (x: number) => [
  [...LENSES].reverse().map((lens, i) => box(x - 6, -22 + 4 * i, x + 6, -5, 3, lens)),
  rect(x, -5, 14, 8, 1, DARK),
]

const mast = (length: number, ...heads: number[]) => [
  shape(`0,4 ${length},2 ${length},-2 0,-4`),
  circle(0, 0, 10),
  circle(0, 0, 5, DARK),
  heads.map(headFromAbove),
]

const signals = folder(
  'Signals',
  { collection: 'RoadwaySignals', keywords: 'signal|light' },
  symbol('Traffic Signal', head(), HOUSING),
  symbol('Red Signal', head(0), HOUSING),
  symbol('Yellow Signal', head(1), HOUSING),
  symbol('Green Signal', head(2), HOUSING),
  symbol(
    'Left Turn Signal',
    [
      rect(0, 0, 29, 84, 5),
      times(3, (i) =>
        moved([circle(0, 0, 11, BLACK), arrow('8,0 -9,0', 4.5, 14, LENSES[i], 9)], 0, 27 - 27 * i),
      ),
    ],
    HOUSING,
  ),
  symbol('Pedestrian Signal', [rect(0, 0, 36, 36, 4), scaled(walker({ ...WHITE, stroke: '#FFFFFF' }), 0.7)], {
    ...HOUSING,
    line: 1.5,
  }),
  symbol('Signal on Mast Arm', mast(300, 170, 286), { isAnchored: true }),
  symbol('Signal on Pole', [circle(0, 4, 5), circle(0, 4, 2, DARK), headFromAbove(0)], { line: 1 }),
  symbol(
    'Railroad Gate',
    [
      slab(-30, 0, 12, 1, DARK),
      slab(0, 240, 6, 1),
      stripes(20, 240, 6, 32, '#C62828'),
      circle(0, 0, 9, STEEL),
      both(circle(0, 17, 6, LENSES[0])),
    ],
    { isAnchored: true, keywords: 'railway' },
  ),
)

const cone = [
  box(-14, 0, 14, 3, 1, DARK),
  shape('-10,3 -2.4,56,1.5 2.4,56,1.5 10,3'),
  shape('-6.5,27 -5.4,35 5.4,35 6.5,27', filled('#FFFFFF')),
  shape('-4.8,39 -3.3,50 3.3,50 4.8,39', filled('#FFFFFF')),
]

const workZone = folder(
  'Barrels/Cones',
  { collection: 'RoadwayBarrelsandCones' },
  symbol(
    'Traffic Cone',
    [
      rect(0, 0, 15, 15, 2.5),
      circle(0, 0, 5.5),
      circle(0, 0, 3.6, filled('#FFFFFF')),
      circle(0, 0, 1.6, DETAIL),
    ],
    { ...ORANGE, line: 0.5 },
  ),
  symbol('Traffic Cone, Side', scaled(cone, 0.5), ORANGE),
  symbol(
    'Barrel',
    [
      circle(0, 0, 14, DARK),
      circle(0, 0, 11.5),
      circle(0, 0, 9.4, filled('#FFFFFF')),
      circle(0, 0, 7.4, DETAIL),
      rect(0, 0, 9, 2.2, 1, DARK),
    ],
    ORANGE,
  ),
  symbol('Barricade', [
    pair(rect(38, 0, 4, 44, 1, DARK)),
    slab(-48, 48, 10, 0.5),
    stripes(-48, 48, 9, 17, '#FF7A1A'),
  ]),
  symbol(
    'Crash Cushion',
    [
      shape('0,15,15 250,18 250,-18 0,-15,15'),
      ribs(36, 214, 6, 30),
      shape('0,15,15 24,15 24,-15 0,-15,15', filled('#FFD600')),
    ],
    { align: 'street' },
  ),
)

const luminaire = [slab(0, 76, 3.5, 0, DETAIL), oval(86, 0, 32, 16), oval(89, 0, 19, 10, HEAD_LAMP)]
const POLE = filled('#A1795A')

const roadside = folder(
  'Roadside',
  { collection: 'RoadwayRoadside' },
  sidewalk,
  railroadTracks,
  ditch,
  symbol('Street Lamp', [luminaire, circle(0, 0, 7), circle(0, 0, 3, DARK)], {
    isAnchored: true,
    keywords: 'light|pole',
  }),
  symbol('Double Lamp', [pair(luminaire), circle(0, 0, 7), circle(0, 0, 3, DARK)], {
    keywords: 'light|pole',
  }),
  symbol(
    'Utility Pole',
    [rect(0, 8, 96, 4.5), pair([22, 43].map((x) => circle(x, 8, 3, DARK))), circle(0, 0, 7, POLE)],
    { isAnchored: true, collection: 'OutdoorUtilities' },
  ),
  symbol(
    'Sign Post',
    [
      oval(0, 0, 12, 5, DARK),
      box(-1.5, 0, 1.5, 40, 0.5, STEEL),
      box(-12, 24, 12, 54, 2),
      box(-10, 26, 10, 52, 1, DETAIL),
    ],
    {
      isAnchored: true,
      line: 1,
      keywords: 'pole',
    },
  ),
  symbol(
    'Fire Hydrant',
    [
      slab(-9.5, 9.5, 4.6, 0.8),
      box(-3.4, -9.6, 3.4, 0, 0.8),
      circle(0, 0, 6.4),
      circle(0, 0, 4.2, DETAIL),
      shape(
        times(5, (i) => polar(1.7, 90 + 72 * i)),
        DARK,
      ),
    ],
    { paint: '#D32F2F', line: 0.5, collection: 'OutdoorUtilities', keywords: 'water' },
  ),
  symbol(
    'Manhole',
    [
      circle(0, 0, 15),
      circle(0, 0, 12.5, DETAIL),
      circle(0, 0, 4, DETAIL),
      merged(around(12, segment(6, 0, 10.6, 0, MAIN))),
    ],
    { paint: '#D9D9D9', collection: 'OutdoorUtilities' },
  ),
  symbol(
    'Storm Drain',
    [rect(0, 0, 36, 24, 1), merged(spread(-13.5, 13.5, 7, (x) => rect(x, 0, 2.4, 18, 1, DARK)))],
    { paint: '#D9D9D9', align: 'street', collection: 'OutdoorUtilities' },
  ),
  symbol('Mailbox', [
    rect(0, 0, 20, 9, 1.5),
    segment(8, -4.5, 8, 4.5),
    segment(-10, 0, 8, 0),
    box(-2, 4.5, 6, 6, 0, filled('#C62828')),
  ]),
  symbol('Bench', [rect(0, 0, 72, 24, 2), planks(-33, 33, 4, 14), pair(rect(34, 0, 3, 24, 1, DARK))]),
  symbol('Bus Shelter', [rect(0, 0, 144, 60, 3), spread(-46, 46, 3, (x) => rect(x, 0, 42, 50, 1, GLASS))], {
    align: 'street',
  }),
  symbol(
    'Lateral Marker Green',
    [blob('0,0,0 -20,30 -20,56 20,56 20,30'), circle(0, 38, 7, filled('#FFFFFF'))],
    { paint: '#2EB24B', isAnchored: true, collection: 'RoadwayRoadside|System', keywords: 'marker' },
  ),
)

/** A crown of so many lobes. */
function crown(radius: number, lobes: number, seed: number, style = MAIN) {
  const between = dice(seed)
  const corners = times(lobes, (i) => {
    const step = 360 / lobes
    const [at, out] = [i * step + between(-0.12, 0.12) * step, radius * between(0.97, 1.04)]
    return [polar(out * 0.88, at), polar(out, at + step * 0.2, SMOOTH), polar(out, at + step * 0.76, SMOOTH)]
  })
  return shape(corners.flat(), style)
}

const TRUNK = filled('#7A5C43')
const LEAVES = { paint: '#CFE5B8' }
const tree = (radius: number, lobes: number) => [
  crown(radius, lobes, lobes),
  turned(crown(radius * 0.62, lobes - 4, 3, DETAIL), 20),
  circle(0, 0, radius / 11, TRUNK),
]
const star = (outer: number, inner: number, points: number, style = MAIN) =>
  shape(
    times(2 * points, (i) => polar(i % 2 ? inner : outer, (180 * i) / points)),
    style,
  )

const plants = folder(
  'Trees/Bushes',
  { collection: 'OutdoorVegetation' },
  symbol('Tree, Large', tree(144, 15), LEAVES),
  symbol('Tree, Small', tree(72, 11), LEAVES),
  symbol('Conifer', [star(84, 62, 18), turned(star(52, 34, 12, DETAIL), 10), circle(0, 0, 7, TRUNK)], {
    paint: '#A9CFA4',
    keywords: 'tree',
  }),
  symbol(
    'Palm',
    [
      around(9, blob('0,0,0 36,20 72,18 90,-6,0 66,-4 34,-10'), curve('6,1 50,12 86,-4')),
      circle(0, 0, 8, TRUNK),
    ],
    { ...LEAVES, keywords: 'tree' },
  ),
  symbol('Bush', [crown(26, 9, 5), crown(14, 6, 2, DETAIL)], { ...LEAVES, line: 1 }),
  symbol(
    'Rock',
    [
      shape('-24,-4,4 -15,13,5 6,17,6 23,6,4 21,-11,5 -6,-17,6'),
      line('-15,12 -5,3 12,5 22,5'),
      line('-5,3 -6,-16'),
    ],
    { paint: '#D9D9D9', line: 1, collection: 'OutdoorTerrain' },
  ),
)

export const road = folder(
  'Road',
  {},
  signals,
  workZone,
  folder('Barriers/Fences', { collection: 'OutdoorBarriers', keywords: 'barrier' }, barriers),
  roadside,
  laneMarkers,
  plants,
)
