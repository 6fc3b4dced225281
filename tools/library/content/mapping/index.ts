/** Map symbols of emergencies, of a building's fire protection, and the marks that crews leave on buildings. */
import { type Folder, folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  box,
  circle,
  type Drawing,
  line,
  MAIN,
  merged,
  moved,
  PAINT,
  pair,
  polygon,
  rect,
  rod,
  type Style,
  scaled,
  segment,
  shape,
  spread,
  star,
  times,
  turned,
  WHITE,
} from '../../figures'
import type { Corner } from '../../outline'
import { icon } from '../../parts/icons'
import { joined } from '../../parts/joined'
import { lettering, letters } from '../../parts/letters'
import {
  carFromSide,
  FIST_RAISED,
  fireEngine,
  handgun,
  helmet,
  person,
  STANDING,
} from '../../parts/pictograms'
import { cross as plus } from '../../parts/plates'
import { symbol } from '../../symbols'

const INK = { line: 1 }
const diamond = polygon(4, 24, 0)
const disc = circle(0, 0, 24)
const square = rect(0, 0, 48, 48)

const framed =
  (frame: Drawing) =>
  (name: string, ...mark: Drawing[]) =>
    symbol(name, [frame, mark], { ...INK })
const incident = framed(diamond)
const operation = framed(disc)
const building = framed(square)

const ground = (y: number, length: number) => box(-length / 2, y - 0.6, length / 2, y + 0.6, 0, BLACK)
const waves = (y: number) =>
  rod(
    spread(-12, 12, 9, (x): Corner => [x, y + (x % 6 ? 1.2 : -1.2), 2]),
    1.4,
    BLACK,
  )
const crashingCar = moved(turned(scaled(carFromSide(BLACK), 0.42), -8), -9.8, 0)

const incidents = folder(
  'Incidents',
  {},
  incident('Vehicle Accident', pair(crashingCar), moved(star(7, 7, 3, BLACK), 0, 9)),
  incident('Rail Accident', turned(icon('temaki/train-diesel', 0, 3.4, 23), -24), ground(-11, 25)),
  incident('Aircraft Accident', turned(icon('maki/airport', 0, 3, 23), 215, 0, 3), ground(-11, 25)),
  incident(
    'Marine Accident',
    shape('-9,-3 9.6,13.6,0.6 9,2,5 5,-3', BLACK),
    turned([box(-1, 1, 8, 4, 0, BLACK), box(1, 4, 6, 7, 0, BLACK)], 41.6),
    [-5, -9].map(waves),
  ),
  incident(
    'Structure Fire',
    [-4.4, 4.4].map((x, i) => icon('temaki/gas', x, 6 + 2 * i, 13 + 3 * i)),
    shape('-13,-2 0,6 13,-2 9.6,-2 9.6,-13 -9.6,-13 -9.6,-2', { fill: '#000000', stroke: '#FFFFFF' }),
    box(-2.4, -13, 2.4, -5, 0, WHITE),
  ),
  incident(
    'Wildland Fire',
    icon('temaki/tree-needleleaved', 0, 5, 25),
    [-9.4, 9.4].map((x) => icon('temaki/gas', x, -5, 14)),
  ),
  incident(
    'Hazmat Incident',
    moved(
      turned(shape('-2,12 -2,5 -10,-8,1.4 10,-8,1.4 2,5 2,12 3.8,12 3.8,14 -3.8,14 -3.8,12', BLACK), -115),
      -2.4,
      3.6,
    ),
    [0, 1, 2].map((i) => icon('maki/water', 10.4 - i, -6.4 - 4.6 * i, 4)),
  ),
  incident(
    'Explosion Incident',
    star(9, 12, 5.6, BLACK),
    times(9, (i) => turned(box(13, -0.9, 14.8, 0.9, 0, BLACK), 70 + 40 * i)),
  ),
  incident('Bomb Threat', [
    circle(-1.6, -3, 8.4, BLACK),
    turned(box(5, -2.4, 9.4, 2.4, 0, BLACK), 50, -1.6, -3),
    line('4,4 7,8,3 10,6', { line: undefined }),
    moved(star(6, 3.6, 1.4, BLACK), 10.6, 6),
  ]),
  incident('Shooting Incident', moved(handgun(BLACK), -3, 0), moved(star(7, 5, 2, BLACK), 13, 5)),
  incident(
    'Civil Disturbance',
    [-9, 9, 0].map((x) =>
      moved(scaled(person(BLACK, FIST_RAISED, STANDING, { breadth: 5 }), 0.5), x, x ? -9 : -12),
    ),
  ),
)

/** Of medicine: a staff with a snake. */
const staff = (style: Style) => [
  rod('0,-9 0,9', 1.4, style),
  rod('0,-6 3,-4.6,1.4 0,-2.4,0.4 -3,-0.6,1.4 0,1.6,0.4 3,3.4,1.4 0.6,6 -3,6', 1.2, style),
]

const operations = folder(
  'Operations',
  {},
  operation('Emergency Medical Services', icon('temaki/asterisk', 0, 0, 36), scaled(staff(WHITE), 1.5)),
  operation(
    'Triage Area',
    icon('temaki/briefcase', 0, 0, 32),
    moved([staff(WHITE), pair(shape('1.4,7 12,10.4 9.4,6.6 10.4,6 7.4,3.4 1.4,4', WHITE))], 0, -4),
  ),
  operation('Hospital', merged(rect(0, 0, 28, 28, 0, BLACK), rect(0, 0, 24, 24)), letters('H', 0, 0, 17)),
  operation(
    'Evacuation Point',
    [-10, 0, 10].map((x) => moved(scaled(person(BLACK, STANDING, STANDING, { breadth: 5 }), 0.55), x, -8)),
    arrow('-14,-13 14,-13', 2.4, 7, BLACK),
  ),
  operation(
    'Emergency Operations Center',
    merged(
      shape('-15,-13 -15,3 0,16 15,3 15,-13', BLACK),
      shape('-12.6,-10.6 -12.6,2 0,12.8 12.6,2 12.6,-10.6'),
    ),
    shape('-8,-8 8,-8 0,5.6', BLACK),
  ),
  operation('Emergency Shelter', icon('temaki/sleep-shelter', 0, 0, 31)),
  operation('Fire Station', fireEngine(BLACK)),
  operation('Firefighting Operation', helmet(BLACK)),
  operation('Police Station', icon('maki/road-accident', 0, 1, 31)),
  operation(
    'Law Enforcement Operation',
    star(6, 17, 9.8, BLACK),
    around(6, circle(0, 17.4, 2.4, BLACK)),
    merged(circle(0, 0, 6.6, WHITE), circle(0, 0, 5.4)),
  ),
  operation(
    'Traffic Control Point',
    icon('maki/police', 0, 5, 26),
    box(-17, -15, 17, -10, 0, BLACK),
    spread(-10, 10, 3, (x) => shape(`${x - 3},-14.4 ${x},-14.4 ${x + 3},-10.6 ${x},-10.6`, WHITE)),
  ),
)

const infrastructure = folder(
  'Infrastructure',
  {},
  building('School Building', icon('maki/college', 0, 0, 38)),
  building(
    'House of Worship',
    shape('-16,-18 -16,-4 -5,3 -5,8 0,15 5,8 5,3 16,-4 16,-18 3,-18 3,-10,3 -3,-10,3 -3,-18', BLACK),
    rod('0,14 0,22', 1.6, BLACK),
    rod('-2.6,19 2.6,19', 1.6, BLACK),
  ),
  building('Airport', icon('maki/airport', 0, 0, 38)),
)

const lettered = (frame: Drawing, text: string, name: string) =>
  symbol(`${name} Symbol`, [frame, letters(text, 0, 0, 20, BLACK, 34)], { ...INK })
const octagon = polygon(8, 25.98, 22.5)

const fireService: Folder = folder(
  'Fire Service',
  { collection: 'MappingNFPA' },
  folder(
    'Access/Alarm',
    {},
    lettered(square, 'FD', 'Fire Dept Access'),
    lettered(square, 'K', 'Key Box'),
    lettered(square, 'RA', 'Roof Access'),
    lettered(square, 'SV', 'Smoke Vent'),
    lettered(square, 'AP', 'Annunciator Panel'),
  ),
  folder(
    'Detection/Extinguishing',
    {},
    lettered(octagon, 'SD', 'Smoke Detector'),
    lettered(octagon, 'HD', 'Heat Detector'),
    lettered(octagon, 'PS', 'Pull Station'),
    symbol(
      'Fire Extinguisher Symbol',
      [shape('-24,-22 24,-22 0,22'), letters('ABC', 0, -13, 10, BLACK, 26)],
      {
        ...INK,
      },
    ),
    symbol('Sprinkler Head Symbol', [segment(-24, 0, 24, 0, MAIN), circle(0, 0, 9)], {
      line: 2,
    }),
  ),
  folder(
    'Water Supply',
    {},
    symbol(
      'Hydrant Symbol',
      [box(-24, -3, 24, 3, 0, BLACK), box(-6, -24, 6, 0, 0, BLACK), circle(0, 0, 15)],
      { ...INK },
    ),
    symbol(
      'Fire Dept Connection Symbol',
      [rod('0,-22 0,0', 5, BLACK), pair(rod('0,0 14,14', 5, BLACK), circle(16, 15, 8))],
      { ...INK },
    ),
    symbol('Standpipe Symbol', [box(0, -4, 24, 4), box(20, -7, 24, 7), circle(-6, 0, 18)], {
      ...INK,
      paint: '#000000',
    }),
    lettered(disc, 'SR', 'Sprinkler Riser'),
    lettered(disc, 'HC', 'Hose Cabinet'),
    lettered(disc, 'FP', 'Fire Pump'),
    symbol(
      'Post Indicator Valve Symbol',
      [shape('-22,-22 -22,0 22,-22 22,0'), rod('0,-11 0,12', 3, BLACK), circle(0, 15, 8)],
      { ...INK },
    ),
  ),
)

/** Sprayed lines are the whole symbol: they have its colour. */
const sprayed = (name: string, strokes: Drawing, ...notes: Drawing[]) =>
  symbol(name, [joined(strokes), notes], { paint: '#FF6A13', line: 0.2 })
const stroke = (corners: string) => rod(corners, 2, MAIN)
const outline = merged(rect(0, 0, 24, 24), rect(0, 0, 20, 20))
const slash = stroke('-11,11 11,-11')
const cross = [slash, stroke('-11,-11 11,11')]
const note = (text: string, x: number, y: number) => letters(text, x, y, 3.4, PAINT)
const victim = stroke('-7,8 0,-8 7,8')
const ring = merged(circle(0, 0, 12), circle(0, 0, 10))

const tag = (name: string, paint: string, heading: string[]) =>
  symbol(
    name,
    [
      rect(0, 0, 8.5, 11),
      moved(lettering(heading.length > 1 ? 1.2 : 1.5, 1.7, 7.4, BLACK, ...heading), 0, 3.4),
      spread(0.8, -4.4, 6, (y) => rect(0, y, 7, 0.3, 0, BLACK)),
    ],
    { paint },
  )

const buildingMarks = folder(
  'Building Marks',
  {},
  sprayed('Low Hazard Structure', outline),
  sprayed('Moderate Hazard Structure', [outline, slash]),
  sprayed('High Hazard Structure', [outline, cross]),
  sprayed('Search in Progress', slash, note('TF1', -6, -2), note('0900', -6, -7)),
  sprayed(
    'Search Complete',
    cross,
    note('9-12', 0, 9.4),
    note('TF1', -8, 0),
    note('NE', 8, 0),
    note('0', 0, -8),
  ),
  sprayed('Possible Victim', stroke('-10,11 0,-11 10,11')),
  sprayed('Confirmed Victim', [ring, victim]),
  sprayed('Deceased Victim', [ring, victim, stroke('-11,0 11,0')]),
  symbol(
    'International Search Mark',
    [
      merged(rect(0, 0, 47, 24), rect(0, 0, 43, 20)),
      letters('B-2', 0, 0, 14, MAIN),
      letters('USA-1', 0, 16, 5, PAINT),
      letters('12 SEP', 0, -16, 5, PAINT),
    ],
    { paint: '#FF6A13', line: 0.3 },
  ),
  symbol(
    'Vacant Building, Red X',
    [
      rect(0, 0, 24, 24),
      merged(rect(0, 0, 22.4, 22.4, 0, WHITE), rect(0, 0, 19.4, 19.4)),
      turned(plus(10, 1.7, WHITE), 45),
    ],
    { paint: '#C8102E' },
  ),
  tag('Inspected Placard', '#3DAE49', ['INSPECTED']),
  tag('Restricted Use Placard', '#FFD100', ['RESTRICTED', 'USE']),
  tag('Unsafe Placard', '#E5484D', ['UNSAFE']),
)

/** The bar lies on the building's side. */
const side = (letter: string, angle: number) =>
  symbol(
    `Side ${letter}`,
    [
      square,
      turned(box(-24, 17, 24, 24, 0, BLACK), angle),
      turned(moved(turned(letters(letter, 0, 0, 26), -angle), 0, -3.5), angle),
    ],
    { ...INK },
  )

const command = folder(
  'Command',
  {},
  building('Command Post', shape('-24,-24 24,-24 24,24', BLACK)),
  operation('Staging Area', letters('S', 0, 0, 30)),
  operation('Incident Base', letters('B', 0, 0, 30)),
  side('A', 0),
  side('B', -90),
  side('C', 180),
  side('D', 90),
  symbol(
    'Point Last Seen',
    [
      around(4, box(-0.8, 14, 0.8, 24, 0, BLACK)),
      circle(0, 0, 18),
      moved(scaled(person(BLACK, STANDING, STANDING, { breadth: 5 }), 0.56), 0, -7),
      letters('PLS', 0, -12, 5),
    ],
    { ...INK },
  ),
)

export const mapping = folder(
  'Mapping',
  {},
  folder('Emergency', { collection: 'MappingERS' }, incidents, operations, infrastructure),
  fireService,
  { ...buildingMarks, collection: 'MappingMarkings' },
  { ...command, collection: 'MappingMarkings' },
)
