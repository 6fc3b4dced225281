/** Placards with a number, orange panels, marks and fire diamonds. */
import { folder } from '../../catalog'
import {
  BLACK,
  blob,
  box,
  type Drawing,
  merged,
  moved,
  polar,
  polygon,
  rect,
  segment,
  shape,
  spread,
  times,
  turned,
  WHITE,
} from '../../figures'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { IN_RED, ORANGE, PLAIN, RED, YELLOW } from '../../parts/plates'
import { BLUE, diamond, flame, placard, plate } from './placards'

/**
 * Centred at y = -1, the same height as the number that numbered writes on it.
 */
const numberBand = rect(0, -1, 33, 10, 0, WHITE)
/**
 * The placard gets no text, as the number takes that place. With isWhiteBelow the white runs from
 * y = 4.5 down to the lowest corner, so the class at the foot turns red; in white it would vanish.
 */
const numbered = (name: string, number: string, hazard: string, isWhiteBelow = false) =>
  placard(name, {
    paint: RED,
    ink: WHITE,
    mark: [
      flame(WHITE),
      isWhiteBelow ? shape('-18.8,4.5 18.8,4.5 23.4,0 0,-23.4 -23.4,0', WHITE) : numberBand,
      letters(number, 0, -1, 8.4),
    ],
    hazard,
    foot: isWhiteBelow ? IN_RED : WHITE,
  })

/**
 * The smaller rect cuts a hole in the black one, leaving a frame 1.7 wide, 0.5 in from the edge,
 * at whatever height is given. Inside, marks is the parameter and not the folder below.
 */
const panel = (name: string, height: number, marks: Drawing) =>
  plate(name, ORANGE, [
    rect(0, 0, 48, height),
    merged(rect(0, 0, 47, height - 1, 0, BLACK), rect(0, 0, 43.6, height - 4.4)),
    marks,
  ])

/**
 * Lies just under the line at y = -5 in the Marine Pollutant Mark. The white X must follow the
 * black body.
 */
const fish = [
  blob('-4,-9 0,-5.6 7,-6 12,-9.4,1 7,-12.6 0,-12.6', BLACK),
  shape('-2,-9.2 -6.4,-5.8 -5.4,-9.2 -6.4,-12.6', BLACK),
  letters('X', 8, -8.8, 2.6, WHITE),
]

/**
 * For one that leans, pass 0, then turn and move it: turning is about the origin, so any other x
 * would swing it aside.
 */
const battery = (x: number) => [box(x - 3, -7, x + 3, 6, 0.6, BLACK), box(x - 1.4, 6, x + 1.4, 8, 0, BLACK)]

/** @param hazards Health, fire and reactivity. */
const fireDiamond = (name: string, hazards: string) =>
  plate(name, PLAIN, [
    diamond(0),
    [BLUE, RED, YELLOW].map((colour, i) => {
      // The angles 180, 90 and 0 give left, top and right, so '130' puts 1 at the left, 3 at the
      // top and 0 at the right. Fields of radius 12, set 12 from the middle, just fill the 24 of
      // the diamond. The lower quarter keeps the plate's own paint.
      const [x, y] = polar(12, 180 - 90 * i)
      return [
        moved(polygon(4, 12, 0, 0, { fill: colour, line: 'detail' }), x, y),
        hazards && letters(hazards[i], x, y, 11),
      ]
    }),
    segment(-12, -12, 0, 0),
    segment(12, -12, 0, 0),
  ])

/**
 * Each side of the Lithium Battery Mark is the same row of nine slanted dashes, 5 apart and 2.6
 * wide, turned by 90 degrees a time.
 */
export const marks = folder(
  'ID Numbers/Marks',
  {},
  numbered('Gasoline Placard 1203', '1203', '3'),
  numbered('Diesel Placard 1993', '1993', '3', true),
  numbered('Propane Placard 1075', '1075', '2'),
  panel('Orange Panel 1203', 19.2, letters('1203', 0, 0, 11)),
  panel('Orange Panel 33/1203', 36, [
    rect(0, 0, 44, 1.8, 0, BLACK),
    letters('33', 0, 8.2, 11),
    letters('1203', 0, -8.2, 11),
  ]),
  panel('Orange Panel, Blank', 36, []),
  plate('HOT Mark', PLAIN, [
    diamond(0),
    merged(diamond(0.6, BLACK), diamond(2.6)),
    letters('HOT', 0, 0, 12, BLACK, 28),
  ]),
  plate('Marine Pollutant Mark', PLAIN, [
    diamond(0),
    merged(diamond(0.6, BLACK), diamond(2.2)),
    icon('temaki/tree-leafless', -4, 5, 19),
    box(-14, -5, 2, -4.2, 0, BLACK),
    fish,
  ]),
  plate('Lithium Battery Mark', PLAIN, [
    rect(0, 0, 48, 48),
    times(4, (side) =>
      turned(
        spread(-21, 19, 9, (x) => shape(`${x},19.4 ${x + 2.6},19.4 ${x + 4.6},23.6 ${x + 2},23.6`, IN_RED)),
        90 * side,
      ),
    ),
    moved([-11, -3].map(battery), 0, 4),
    moved(turned(battery(0), -18), 7, 3),
    icon('temaki/gas', 11, 12, 10, IN_RED),
    letters('UN3480', 0, -12, 7, BLACK, 32),
  ]),
  plate('Asbestos Sign', RED, [
    rect(0, 0, 40, 48, 1),
    box(-20, 2, 20, 24, 0, BLACK),
    letters('a', 0, 13, 19, WHITE),
    letters('ASBESTOS', 0, -9, 8, WHITE, 34),
    rect(0, -18, 34, 1.4, 0, WHITE),
  ]),
  fireDiamond('704 Diamond, Blank', ''),
  fireDiamond('704 Diamond, Gasoline', '130'),
  fireDiamond('704 Diamond, Propane', '240'),
)
