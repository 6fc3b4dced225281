/** Playgrounds, toys and fields. */
import { folder } from '../../catalog'
import {
  around,
  blob,
  both,
  box,
  circle,
  DARK,
  filled,
  GLASS,
  LIGHT,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polygon,
  rect,
  rod,
  SIGNAL_BLUE,
  SIGNAL_ORANGE,
  SIGNAL_RED,
  SIGNAL_YELLOW,
  STEEL,
  segment,
  shape,
  slab,
  spread,
  turned,
  WHITE,
  WOOD,
} from '../../figures'
import { aboutX } from '../../outline'
import { PALETTE } from '../../palette'
import { ladder } from '../../parts/fittings'
import { bear } from '../../parts/pictograms'
import { strewn } from '../../parts/scatter'
import { placed, portable } from './pieces'

/**
 * Draws playground equipment, toys and sports grounds as three folders, which outdoor.ts puts
 * beside its pools and garden things. Equipment and fields go through placed, toys through
 * portable. Mirroring and turning work about the origin, so a part is built there and moved
 * afterwards, and later shapes cover the loose ends of earlier ones. The Swing Set's beam comes
 * last, for instance, to lie over the tops of the ropes at y = 0. The Trampoline has 36 springs,
 * one every 10 degrees, from radius 60 to 72, and the mat of radius 61 hides their inner ends.
 */
export const playground = folder(
  'Playground',
  {},
  placed('Swing Set', [
    pair(rod('66,-42 70,0 66,42', 4, STEEL)),
    [-28, 28].map((x) => [
      merged([-9, 9].map((dx) => segment(x + dx, 0, x + dx, -26, MAIN))),
      rect(x, -28, 24, 9, 2, SIGNAL_RED),
    ]),
    rod('-72,0 72,0', 5, WOOD),
  ]),
  placed('Slide', [
    moved(ladder(36, 18, 4, DARK), -48, 0),
    rect(-22, 0, 22, 22, 1, STEEL),
    slab(-11, 66, 24, 4, SIGNAL_RED),
    slab(-11, 62, 16, 2, SIGNAL_YELLOW),
  ]),
  placed(
    'Trampoline',
    [
      circle(0, 0, 84),
      circle(0, 0, 72, LIGHT),
      around(36, segment(0, 60, 0, 72, MAIN)),
      circle(0, 0, 61, DARK),
    ],
    { paint: '#2F6DB5' },
  ),
  placed('Seesaw', [
    rect(0, 0, 10, 20, 1, DARK),
    rect(0, 0, 120, 9, 2, WOOD),
    pair(rect(51, 0, 16, 15, 4, SIGNAL_RED), rod('38,-8 38,8', 2.4, DARK)),
  ]),
  placed(
    'Sandbox',
    [
      rect(0, 0, 60, 60, 1),
      rect(0, 0, 48, 48, 0, filled('#F0DDB8')),
      pair(both(shape('24,24 24,11 11,24'))),
      strewn(40, 40, 40, () => circle(0, 0, 0.5, DARK)),
      circle(-6, 2, 8, SIGNAL_RED),
      circle(-6, 2, 6, DARK),
      turned(
        [rod('4,0 14,0', 2, SIGNAL_BLUE), shape('14,-3.6,1 14,3.6,1 22,2.6,2 22,-2.6,2', SIGNAL_BLUE)],
        -50,
      ),
    ],
    { paint: '#C49A6C' },
  ),
)

/** From the side, with its wheels in two pairs. */
const rollerSkate = [
  [-3.4, 3.4].map((x) => [
    rod(`${x},1.2 ${x},3`, 1, STEEL),
    circle(x, 1.2, 1.2, DARK),
    circle(x, 1.2, 0.5, LIGHT),
  ]),
  box(-5, 2.6, 5.4, 3.4, 0.2, DARK),
  circle(5.6, 2.3, 0.7, SIGNAL_RED),
  blob('-5,3.4,0 -5.2,6 -5,10.4,0 -0.8,10.6,0 -0.2,7.6 3,6.6 5.6,5.4 5.8,3.4,0'),
  merged([9.4, 8.4, 7.4].map((y) => segment(-2.4, y, -0.2, y - 0.4, MAIN))),
]

/**
 * The Ball's pentagon has a corner at 90 degrees, where the first of five seams starts at the same
 * radius of 1.6; turn one without the other and the seams leave the corners. The Skateboard is 7.6
 * wide with corners of 3.8, half of that, which makes its ends round. Roller Skates are one
 * drawing placed twice, 6 apart across and 6.8 in height, the second over the first. The Toy Gun
 * merges two circles into a ring for the trigger guard. The Teddy Bear's limbs come first, so that
 * the body covers where they begin, and the head goes on last.
 */
export const toys = folder(
  'Toys',
  {},
  portable(
    'Ball',
    [
      circle(0, 0, 4.5),
      polygon(5, 1.6, 90, 0, DARK),
      around(5, segment(0, 1.6, 0, 3.2), shape('-1.1,4.36 0,3 1.1,4.36,0.4 0,4.6,3', DARK)),
    ],
    { collection: 'OutdoorToysandRecreation|ObjectsOther' },
  ),
  portable(
    'Skateboard',
    [
      pair(both(rect(9.6, 3.5, 2.6, 2, 0.6, LIGHT))),
      rect(0, 0, 32, 7.6, 3.8),
      pair(both(circle(8.4, 1.1, 0.45, DARK), circle(10.8, 1.1, 0.45, DARK))),
      rect(0, 0, 13, 7.6, 0, DARK),
    ],
    { paint: '#F28C38', collection: 'OutdoorToysandRecreation|VehiclePersonal' },
  ),
  portable('Roller Skates', [moved(rollerSkate, -3, 3.4), moved(rollerSkate, 3, -3.4)], {
    paint: '#EC8FB2',
    collection: 'OutdoorToysandRecreation|VehiclePersonal',
  }),
  portable(
    'Tricycle',
    [
      both(rect(-9.6, 8, 9, 3.4, 1.4, DARK)),
      rod('-9.6,-6.6 -9.6,6.6', 1.6, STEEL),
      rod('-9.6,0 8,0', 2.6),
      rect(7, 0, 14, 3.4, 1.5, DARK),
      rod('7,-4.6 7,4.6', 1.2, STEEL),
      both(rect(7, 5, 3, 3.4, 0.6, DARK)),
      rod('2,9 5,5,2 5,-5,2 2,-9', 1.6, STEEL),
      both(rod('3.6,7 2,9', 2, SIGNAL_YELLOW)),
      blob(aboutX('-11,4.4 -6,4.4 -1.6,1.6'), DARK),
    ],
    { paint: PALETTE.red },
  ),
  portable(
    'Toy Gun',
    [
      shape('-4.4,0.4,0.6 -4.4,2.6,0.8 2.6,2.6 2.6,0.2 -0.6,0.2 -1,-2.8,0.6 -3.6,-3,0.6 -3,0.2'),
      shape('2.6,3 2.6,-0.2 4.6,0.2,0.4 4.6,2.6,0.4', SIGNAL_ORANGE),
      merged(circle(-0.1, -0.7, 0.9), circle(-0.1, -0.7, 0.5)),
      circle(-1.4, 2.6, 1.1, SIGNAL_YELLOW),
    ],
    { paint: '#2FA84F' },
  ),
  portable(
    'Teddy Bear',
    [
      pair(
        rod('3,-0.4 5,0.6 5.4,1', 3, MAIN),
        rod('1.6,-5.6 4,-6.6', 3.4, MAIN),
        circle(4.3, -6.6, 1.1, STEEL),
      ),
      oval(0, -2.6, 7, 8.6),
      oval(0, -2.8, 4, 5, STEEL),
      moved(bear(3.6), 0, 4),
    ],
    { paint: '#C49A6C', collection: 'OutdoorToysandRecreation|ObjectsOther' },
  ),
)

/**
 * The hoop's net is made around the origin and then moved part by part to the ring at y = -17. Net
 * lines of the Soccer Goal follow its slanting sides: these come in by 16 over 66, about 1 in 4.1,
 * hence y / 4.1. On the Soccer Field the penalty box reaches from 1417 to 2067, the goal line, and
 * the arc starts at that same 1417. The infield's grass has its corners 620 from the middle and
 * the bases lie about 763 from it, which leaves some 143 of dirt. Bases are turned by 45 before
 * they are moved.
 */
export const sports = folder(
  'Sports',
  {},
  placed('Basketball Hoop', [
    rect(0, 19, 40, 16, 4, DARK),
    rod('0,19 0,-5', 4, STEEL),
    rect(0, -6, 60, 4, 0.6),
    around(10, segment(0, 3.6, 0, 8), segment(0, 8, 2.1, 3)).map((part) => moved(part, 0, -17)),
    merged(circle(0, -17, 9.6, SIGNAL_ORANGE), circle(0, -17, 7.6)),
  ]),
  placed('Soccer Goal', [
    shape('-140,-30 140,-30 124,36 -124,36', GLASS),
    merged(
      spread(-1, 1, 21, (t) => segment(t * 140, -30, t * 124, 36)),
      [-16, -3, 10, 23].map((y) => segment(y / 4.1 - 132, y, 132 - y / 4.1, y)),
    ),
    rod('-124,36 124,36', 3, DARK),
    rod('-141,-32 141,-32', 8, MAIN),
  ]),
  placed(
    'Bleachers',
    [
      rect(0, 0, 180, 110, 0, DARK),
      spread(-46, 44, 5, (y) => pair(rect(50, y, 78, 13, 0, WOOD))),
      rect(0, 0, 20, 110, 0, STEEL),
      merged(spread(-55, 55, 11, (y) => segment(-10, y, 10, y, MAIN))),
    ],
    {
      backdrop: [
        box(-90, -84, 90, -55, 0, filled('#8FBF6A')),
        rect(0, -62, 180, 2.4, 0, WHITE),
        [circle(34, -73, 8), circle(34, -73, 3.2, DARK)],
      ],
    },
  ),
  placed(
    'Basketball Court',
    [
      rect(0, 0, 1128, 600),
      segment(0, -300, 0, 300, MAIN),
      circle(0, 0, 72, MAIN),
      pair(
        line('564,264 394,264 -256,0,285 394,-264 564,-264', MAIN),
        rect(450, 0, 228, 192, 0, filled(PALETTE.clothRed)),
        circle(336, 0, 72, MAIN),
      ),
    ],
    { paint: '#E3B778' },
  ),
  placed(
    'Soccer Field',
    [
      rect(0, 0, 4134, 2677),
      segment(0, -1338, 0, 1338, MAIN),
      circle(0, 0, 360),
      circle(0, 0, 30, DARK),
      pair(
        rect(1742, 0, 650, 1587),
        rect(1958, 0, 217, 721),
        line('1417,287 1037,0,360 1417,-287', MAIN),
        circle(1634, 0, 30, DARK),
      ),
    ],
    { paint: '#8FBF6A' },
  ),
  placed(
    'Baseball Infield',
    [
      shape('-110,-110,140 110,-110,140 1078,1078 0,4227,1140 -1078,1078'),
      moved(polygon(4, 620, 90, 0, filled('#8FBF6A')), 0, 763),
      circle(0, 726, 108),
      [
        [0, 0],
        [763, 763],
        [0, 1527],
        [-763, 763],
      ].map(([x, y]) => turned(rect(0, 0, 70, 70, 0, LIGHT), 45).map((f) => moved(f, x, y))),
    ],
    { paint: '#D2A679' },
  ),
)
