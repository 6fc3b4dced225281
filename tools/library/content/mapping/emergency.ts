/** What happened, who works where, and which buildings matter: pictures on white in three kinds of frames. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  box,
  centred,
  circle,
  type Drawing,
  line,
  merged,
  moved,
  pair,
  polygon,
  rect,
  ring,
  rod,
  type Style,
  scaled,
  shape,
  spread,
  star,
  times,
  turned,
  WHITE,
} from '../../figures'
import type { Corner } from '../../outline'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { carFromSide, handgun, helmet, person, STANDING, standingPerson } from '../../parts/pictograms'
import { symbol } from '../../symbols'

export const INK = { line: 1 }
export const disc = circle(0, 0, 24)
export const square = rect(0, 0, 48, 48)

const FIST_RAISED = [
  [-12, -4],
  [140, 178],
] as const

/** With its ladder, from the left, 36 long, about its middle. */
const fireEngine = (style: Style) =>
  centred([
    merged(
      shape('-18,4 -18,11,1 -15.6,18,1 -7,18 -7,14 18,14 18,4', style),
      shape('-15.6,11.4 -14,16 -9.6,16 -9.6,11.4'),
    ),
    [-10.4, 10].map((x) => merged(circle(x, 3.4, 4.2, style), circle(x, 3.4, 1.6))),
    turned(
      [
        rod('-6,17 20,17', 1.2, style),
        rod('-6,20.6 20,20.6', 1.2, style),
        spread(-4, 18, 6, (x) => rod(`${x},17 ${x},20.6`, 1.1, style)),
      ],
      6,
    ),
  ])

const diamond = polygon(4, 24, 0)

const framed =
  (frame: Drawing) =>
  (name: string, ...mark: Drawing[]) =>
    symbol(name, [frame, mark], INK)
const incident = framed(diamond)
const operation = framed(disc)
const building = framed(square)

const ground = box(-12.5, -11.6, 12.5, -10.4, 0, BLACK)
const waves = (y: number) =>
  rod(
    spread(-12, 12, 9, (x): Corner => [x, y + (x % 6 ? 1.2 : -1.2), 2]),
    1.4,
    BLACK,
  )
const crashingCar = moved(turned(scaled(carFromSide(BLACK), 0.42), -8), -9.8, 0)

export const incidents = folder(
  'Incidents',
  { collection: 'MappingERS' },
  incident('Vehicle Accident', pair(crashingCar), moved(star(7, 7, 3, BLACK), 0, 9)),
  incident('Rail Accident', turned(icon('temaki/train-diesel', 0, 3.4, 23), -24), ground),
  incident('Aircraft Accident', turned(icon('maki/airport', 0, 3, 23), 215, 0, 3), ground),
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
const staff = [
  rod('0,-9 0,9', 1.4, WHITE),
  rod('0,-6 3,-4.6,1.4 0,-2.4,0.4 -3,-0.6,1.4 0,1.6,0.4 3,3.4,1.4 0.6,6 -3,6', 1.2, WHITE),
]

export const operations = folder(
  'Operations',
  { collection: 'MappingERS' },
  operation('Emergency Medical Services', icon('temaki/asterisk', 0, 0, 36), scaled(staff, 1.5)),
  operation(
    'Triage Area',
    icon('temaki/briefcase', 0, 5.4, 25),
    moved(scaled(staff, 0.8), 0, 2),
    pair(shape('1.4,6 9.4,8.4 7,5 7.6,3.4 1.4,3', WHITE)),
    letters('TRIAGE', 0, -13, 6.4, BLACK, 30),
  ),
  operation(
    'Evacuation Point',
    [-10, 0, 10].map((x) => standingPerson(x, -8, 0.55)),
    arrow('-14,-13 14,-13', 2.4, 7, BLACK),
  ),
  operation(
    'Emergency Operations Center',
    merged(
      shape('-16,-13 -16,5 0,19 16,5 16,-13', BLACK),
      shape('-13.6,-10.6 -13.6,4 0,15.8 13.6,4 13.6,-10.6'),
    ),
    shape('-6,2.4 6,2.4 0,11.6', BLACK),
    letters('EOC', 0, -5, 9, BLACK, 23),
  ),
  operation('Emergency Shelter', icon('temaki/sleep-shelter', 0, 0, 31)),
  operation('Firefighting Operation', helmet(BLACK)),
  operation(
    'Law Enforcement Operation',
    star(6, 17, 9.8, BLACK),
    around(6, circle(0, 17.4, 2.4, BLACK)),
    ring(6.6, 5.4, WHITE),
  ),
  operation(
    'Traffic Control Point',
    icon('maki/police', 0, 5, 26),
    box(-17, -15, 17, -10, 0, BLACK),
    spread(-10, 10, 3, (x) => shape(`${x - 3},-14.4 ${x},-14.4 ${x + 3},-10.6 ${x},-10.6`, WHITE)),
  ),
)

export const infrastructure = folder(
  'Infrastructure',
  { collection: 'MappingERS' },
  operation('Hospital', merged(rect(0, 0, 28, 28, 0, BLACK), rect(0, 0, 24, 24)), letters('H', 0, 0, 17)),
  operation('Fire Station', fireEngine(BLACK)),
  operation(
    'Police Station',
    moved(scaled(carFromSide(BLACK), 0.82), 0, 1),
    rod('-3.4,9 2,9', 3, BLACK),
    pair(rod('6,12.6 10,15.4', 1.6, BLACK), rod('2.6,14 4,18', 1.6, BLACK)),
    letters('POLICE', 0, -13, 6.4, BLACK, 30),
  ),
  building('School Building', icon('maki/college', 0, 0, 38)),
  building(
    'House of Worship',
    shape('-16,-18 -16,-4 -5,3 -5,8 0,15 5,8 5,3 16,-4 16,-18 3,-18 3,-10,3 -3,-10,3 -3,-18', BLACK),
    rod('0,14 0,22', 1.6, BLACK),
    rod('-2.6,19 2.6,19', 1.6, BLACK),
  ),
  symbol('Airport', [square, icon('maki/airport', 0, 0, 38)], INK),
)
