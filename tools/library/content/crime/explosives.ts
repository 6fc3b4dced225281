/** Rings around a bomb, what an explosion left, and what a bomb squad finds and brings. */
import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  band,
  blob,
  both,
  box,
  COPPER,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  dashedOval,
  filled,
  flat,
  GLASS,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  rect,
  ribs,
  ring,
  rod,
  SIGNAL_ORANGE,
  SIGNAL_YELLOW,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  star,
  times,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, aboutY, SMOOTH } from '../../outline'
import { PALETTE } from '../../palette'
import { icon } from '../../parts/icons'
import { letters } from '../../parts/letters'
import { carFromSide, standingPerson } from '../../parts/pictograms'
import { IN_RED } from '../../parts/plates'
import { ragged, strewn } from '../../parts/scatter'
import { exhibit, symbol, trueToSize } from '../../symbols'

/** Its radius, with what may explode in the middle. */
const evacuation = (what: string, feet: number, metres: number, mark: Drawing) => {
  // Twelve units to the foot, so that the ring comes out true to size: 70 feet give 840.
  const radius = feet * 12
  // The lettering, the arrow and the mark are measured in 24ths of the radius, and so every ring
  // looks the same at its own scale. For 70 feet a unit is 35, and the arrow ends at 714 of 840.
  const unit = radius / 24
  // The mark is enlarged by 1.1 and laid over a star whose points reach 13 units; it should be
  // drawn about the origin and stay well within that. The pipe, at 9 to each side, comes to 9.9.
  return trueToSize(
    `Evacuation, ${what}`,
    [
      dashedOval(2 * radius, 2 * radius, 24, radius * 0.09),
      moved(scaled(star(11, 13, 8, flat(PALETTE.litYellow)), unit), 0, unit * 6),
      moved(scaled(mark, unit * 1.1), 0, unit * 6),
      arrow(`0,${-unit * 6} ${unit * 20.4},${-unit * 6}`, unit, unit * 4, BLACK),
      letters(`${feet} ft`, 0, -unit * 11.6, unit * 6.6, BLACK, unit * 26),
      letters(`${metres} m`, 0, -unit * 18, unit * 3.8, BLACK),
    ],
    { paint: PALETTE.red, line: radius / 200 },
  )
}

/**
 * Pipe, caps and fuse are all black, as they have to stand out against the yellow star. The caps
 * start at -9 and 6 and are 3 wide, so they close the pipe on both sides.
 */
const pipeMark = [
  box(-7, -2, 7, 2, 0, BLACK),
  [-9, 6].map((x) => box(x, -3, x + 3, 3, 0.6, BLACK)),
  rod('0,2 0,5,2 5,6.4', 1, BLACK),
]

/**
 * Only the right half of the vest is written out; `aboutY` supplies the left. The four bars, 2.8
 * apart, are merged with it into one figure.
 */
const vestMark = merged(
  shape(aboutY('0,2.6 2.2,6.2 4.6,5.8,1 4,2.4,2 6,0.4 5.8,-6 0,-6'), BLACK),
  [-4.2, -1.4, 1.4, 4.2].map((x) => rect(x, -2.9, 1.3, 3.8, 0.5)),
)

/**
 * The remainder by 4 gives a long ray, a notch, a shorter ray and a notch. The count of 22 is
 * even, so rays and notches still alternate where the outline closes. The yellow star uses the
 * same angles with smaller radii, which keeps it inside.
 */
const blastPoint = [
  shape(times(22, (i) => polar([24, 12, 19, 13][i % 4], 90 + (i * 360) / 22))),
  shape(
    times(22, (i) => polar([14, 7, 11, 7.4][i % 4], 90 + (i * 360) / 22)),
    SIGNAL_YELLOW,
  ),
]

/**
 * The cracks start at 19, under the outer blob of 23 that follows them, so they seem to come out
 * from the rim. The blobs then go inwards from 23 to 11.
 */
const crater = [
  around(7, line('19,0 24,2 27,-0.6 30,1', MAIN)),
  blob(ragged(23, 17, 4, 0.84)),
  blob(ragged(17, 15, 9, 0.8), filled('#6D5A48')),
  blob(ragged(11, 11, 2, 0.72), DARK),
]

/** Each lies over the next, and so the middle is the darkest. */
const damageZones = [600, 400, 200].map((radius) => circle(0, 0, radius))

/**
 * The arcs span -28 to 28 degrees and keep just within the border lines at 30. Their thickness
 * falls from 44 to 20 as the radius grows from 150 to 590.
 */
const directedBlast = [
  [-30, 30].map((angle) => turned(segment(0, 0, 600, 0, MAIN), angle)),
  [150, 260, 370, 480, 590].map((radius, i) =>
    band(
      spread(-28, 28, 7, (angle) => polar(radius, angle, SMOOTH)),
      44 - i * 6,
    ),
  ),
  star(9, 60, 30, SIGNAL_YELLOW),
]

/**
 * Lies about the origin, so that it can be turned in place or enlarged; both the fragment field
 * and the perimeter use it.
 */
const shard = shape('-22,-14 -8,18 28,6 6,-20')
const fragments = [
  star(9, 60, 30, SIGNAL_YELLOW),
  times(30, (i) => {
    // Six distances that recur, about 120, 187, 215, 236, 254 and 270; the square root sets them
    // closer together towards the outside.
    const distance = 120 + 150 * Math.sqrt((i % 6) / 5)
    // The inner turn tumbles the shard about its own middle, the outer one sends it with its trail
    // to its direction. Steps of 47 degrees give 30 different directions. The nearest trail starts
    // at 60, where the points of the star end.
    return turned(
      [segment(distance - 60, 0, distance - 16, 0, MAIN), moved(turned(shard, i * 40), distance)],
      i * 47,
    )
  }),
]

/**
 * The dashed ring has a radius of 900, one and a half times the 600 at which the far fragment
 * lies. If either moves, the other has to follow to keep that ratio.
 */
const perimeter = [
  dashedOval(1800, 1800, 24, 50),
  star(9, 230, 120, SIGNAL_YELLOW),
  turned([segment(250, 0, 450, 0, MAIN), moved(scaled(shard, 5), 600)], 30),
]

/** Who is this far away stays indoors. */
const shelter = [
  ring(22000, 17500, MAIN),
  dashedOval(45600, 45600, 36, 700, BLACK),
  moved(star(9, 6000, 3000, SIGNAL_ORANGE), 0, 10500),
  moved(
    [
      shape('-13000,-1000 0,9000 13000,-1000 9600,-1000 9600,-12000 -9600,-12000 -9600,-1000', BLACK),
      [-4400, 4400].map((x) => standingPerson(x, -11600, 290, WHITE)),
    ],
    0,
    -2200,
  ),
]

/**
 * The metres are passed in, not worked out from the feet, so both need to be changed together: 70
 * feet are 21.3 metres, given as 21. Lines are in drawing units as well, from 1 for the small
 * blast point to 80 for the shelter zone.
 */
export const explosions = folder(
  'Explosion',
  { collection: 'InvestigationBlastRadius' },
  symbol('Blast Point', blastPoint, { paint: '#F4511E', line: 1 }),
  symbol('Blast Crater', crater, { paint: '#B59B7E', line: 1 }),
  symbol('Damage Zones', damageZones, { paint: PALETTE.red, opacity: 0.4 }),
  symbol('Directed Blast', directedBlast, { paint: '#F4511E', isAnchored: true }),
  symbol('Fragment Field', fragments, { paint: '#5A5A5A' }),
  symbol('Post-Blast Perimeter', perimeter, { paint: PALETTE.red, line: 5 }),
  evacuation('Pipe Bomb', 70, 21, pipeMark),
  evacuation('Suicide Vest', 110, 34, vestMark),
  evacuation('Car Bomb', 320, 98, scaled(carFromSide(BLACK), 0.44)),
  symbol('Shelter Zone', shelter, { paint: PALETTE.litYellow, opacity: 0.7, line: 80 }),
)

/**
 * The two strips of tape cross in the middle. Of the three stamps the second sits 0.4 lower and
 * has another style, both picked by its index.
 */
const parcel = [
  rect(0, 0, 14, 10, 0.3),
  rect(0, 0, 1.2, 10, 0, filled('#E8D9B0')),
  rect(0, 0, 14, 1.2, 0, filled('#E8D9B0')),
  [2, 3.7, 5.4].map((x, i) =>
    box(x, 2.6 - (i % 2) * 0.4, x + 1.4, 4.4 - (i % 2) * 0.4, 0, [IN_RED, GLASS, IN_RED][i]),
  ),
  blob('-6,-4.4 -5.8,-1.6 -3.4,-1.2 -1.6,-2.2 -2.4,-4.4 -4.4,-4.8', filled('#6D4C2F')),
  [-1.6, -2.6, -3.6].map((y) => segment(1.6, y, 5.6, y, MAIN)),
]

/**
 * The pipe runs from 1 to 9 and its ends disappear in the caps, which cover 0 to 2 and 8 to 10.
 * Each cap brings its three grooves along, measured from its own start.
 */
const pipeBomb = [
  curve('5,1 5,2.4 7,2.8 8.4,2 9.4,2.8', MAIN),
  slab(1, 9, 1.7),
  [0, 8].map((x) => [
    slab(x, x + 2, 2.5, 0.2),
    [0.5, 1, 1.5].map((at) => segment(x + at, -1.1, x + at, 1.1)),
  ]),
  circle(5, 0.5, 0.3, DARK),
]

/**
 * The middle stick is last in the list and lies over the outer two, which it overlaps by 0.1 on
 * each side. The straps reach to 2.1, just past the bundle's edge at 2.
 */
const dynamite = [
  curve('7,0 8.4,0.4 8.8,2 10,1.4 10.6,2.4', MAIN),
  moved(star(8, 0.8, 0.36, SIGNAL_YELLOW), 10.7, 2.6),
  [1.3, -1.3, 0].map((y) =>
    [slab(0, 7, 1.4, 0.2), slab(6.6, 7, 1.4, 0.2, filled('#E8D9B0'))].map((part) => moved(part, 0, y)),
  ),
  [1.4, 4.6].map((x) => box(x, -2.1, x + 0.8, 2.1, 0, DARK)),
]

/**
 * The wires mirror each other but are written out twice, since each has its own colour. Both start
 * at 2.6, where the tube ends.
 */
const detonator = [
  curve('2.6,0.12 4.6,0.4 6,1.4 5,2.2 3.8,1.4 5,0.6 6,0.6', { stroke: PALETTE.red }),
  curve('2.6,-0.12 4.6,-0.4 6,-1.4 5,-2.2 3.8,-1.4 5,-0.6 6,-0.6', { stroke: '#2F6DB5' }),
  slab(0, 2.6, 0.5, 0.1),
  slab(2, 2.2, 0.54, 0, DARK),
]

/**
 * The head starts at 3.2, just inside the body's end at 3.3, and the lever comes last so that it
 * lies over the head and along the side.
 */
const grenade = [
  merged(circle(3.9, 1.4, 0.62), circle(3.9, 1.4, 0.42)),
  blob(aboutX('0,0.4 0.1,1.5 1.8,1.6 3.1,1.2 3.3,0.5,0')),
  [0.9, 1.7, 2.4].map((x) => segment(x, -1.25, x, 1.25, MAIN)),
  [-0.5, 0.5].map((y) => segment(0.3, y, 3, y, MAIN)),
  box(3.2, -0.5, 4, 0.5, 0.1, DARK),
  shape('3.5,-0.5 4.3,-0.5 4.4,-0.9,0.3 3.6,-1.5,0.6 1,-1.9,0.3 1,-1.6,0.3 3.3,-1.1,0.3', STEEL),
]

/**
 * The 20 marks lie between the rim at 6 and the inner circle at 4.2, and the three prongs end at
 * 2.2, inside the dark plate of 2.6.
 */
const landMine = [
  circle(0, 0, 6),
  around(20, segment(4.4, 0, 5.8, 0)),
  circle(0, 0, 4.2),
  circle(0, 0, 2.6, DARK),
  around(3, box(0.6, -0.25, 2.2, 0.25, 0.2, STEEL)),
]

/**
 * The copper band is 6.2 wide, slightly more than the body's 6, and so stands out at both sides.
 * The steel tip starts at 23.4 and covers the blunt end of the body at 25.
 */
const artilleryShell = [
  shape(aboutX('0,2.7 0.4,3 16,3,30 25,0.9 25,0')),
  slab(2.6, 4.2, 6.2, 0, COPPER),
  shape(aboutX('23.4,1.2 27,0.4,0.3 27,0'), STEEL),
  segment(15.4, -3, 15.4, 3),
]

/**
 * The soil is drawn after the bomb and hides its nose, which reaches to 58. The pebbles are strewn
 * about the origin and then moved one by one to x = 51, onto the soil.
 */
const unexploded = [
  shape('0,6,0.4 10,6.4 10,-6.4 0,-6,0.4', DARK),
  shape(aboutX('6,2.4 16,6.6,10 40,7,16 58,2,3 58,0')),
  [-6, 0, 6].map((y) => segment(0, y, 14, y * 0.9, MAIN)),
  slab(24, 26, 14, 0, SIGNAL_YELLOW),
  shape('40,-11 42,-6,3 39,0,3 43,5,3 40,11 60,11,3 60,-11,3', filled('#8A6B4D')),
  strewn(9, 13, 17, () => circle(0, 0, 0.7, DARK)).map((pebble) => moved(pebble, 51)),
]

/**
 * The front is at +x. The hull is 15 wide and overlaps the inner edges of the tracks, which start
 * 7 from the axis; the arm turns on the steel disc at x = 14 and carries the gripper.
 */
const robot = [
  [10.5, -10.5].map((y) =>
    moved([slab(0, 34, 7, 3.4, DARK), ribs(3, 31, 9, 6, { stroke: '#8C8C8C' })], 0, y),
  ),
  slab(3, 31, 15, 2),
  slab(14, 40, 3.6, 1, STEEL),
  circle(14, 0, 4.4, STEEL),
  both(band('39,1 43,4.4,1 50,2.4', 1.6, DARK)),
  rect(7, 4, 4, 4, 0.6, GLASS),
]

/**
 * Limbs are given for the right side and mirrored by `pair`, while torso, visor and collar are
 * halves completed by `aboutY`. The order is from back to front: the torso covers the tops of the
 * legs, and the collar comes after the helmet to cover its lower edge.
 */
const technician = [
  pair(
    shape('1,4 1,34,2 11,36,3 11,4,2', MAIN),
    shape('0.8,0,1 0.8,5,2 11.6,5,2 13,0,2', DARK),
    shape('8,56,3 13.6,54,4 16,34,4 15,28,2 10.6,28,2 9,40'),
    oval(13, 27, 5, 6, DARK),
    segment(1, 18, 11, 18),
  ),
  shape(aboutY('0,32 11,32,2 12,44,4 11.4,58,5 0,58')),
  shape(aboutY('0,30 8,32,2 8,42,2 0,42'), DETAIL),
  letters('EOD', 0, 49, 6),
  circle(0, 67, 8.8),
  shape(aboutY('0,62.6 5.6,63,2 6.6,69,4 4,73,3 0,73'), GLASS),
  shape(aboutY('0,55 7,55 12,64,2 9.4,64,2 6,60.6,3 0,60')),
]

const sandbag = [
  rect(0, 0, 22, 13, 5),
  line('-10.6,2 -8,0 -10.6,-2'),
  segment(-6, 3.6, 6, 3.6),
  segment(-4, -3.4, 7, -3.4),
]
/**
 * The bags of a row are 24.6 apart and 22 long, which leaves small gaps. The second row is shifted
 * by about half a bag, so that its bags lie over the gaps of the first.
 */
const sandbags = [
  [-37, -12.4, 12.2, 36.8].map((x) => moved(sandbag, x, -7.4)),
  [-26, -1.4, 23.2].map((x) => moved(sandbag, x, 7.4)),
]

/**
 * The red triangle is smaller than the outer one and leaves a rim in the sign's own paint. At the
 * height of the word it is still about 37 wide, so the 23 allowed for the letters fit.
 */
const mineSign = [
  shape('-25,-18,1.4 25,-18,1.4 0,18,1.4'),
  shape('-21,-16 21,-16 0,14.6', IN_RED),
  icon('maki/danger', 0, -1, 13.4, WHITE),
  letters('MINES', 0, -12.3, 4.6, WHITE, 23),
]

/**
 * The robot sets its own collection and names the folder's one again in front of the second, so
 * that it is listed under both.
 */
export const bombDisposal = folder(
  'Bomb Disposal',
  { collection: 'ObjectsOrdnanceDisposal' },
  exhibit('Suspicious Package', parcel, { paint: '#C79A66' }),
  exhibit('Pipe Bomb', pipeBomb, { paint: '#9AA5AB' }),
  exhibit('Dynamite', dynamite, { paint: PALETTE.red }),
  exhibit('Detonator', detonator, { paint: PALETTE.brass }),
  exhibit('Hand Grenade', grenade, { paint: '#6B7F4A' }),
  exhibit('Land Mine', landMine, { paint: '#7D8B5A' }),
  exhibit('Artillery Shell', artilleryShell, { paint: '#7D8B5A', line: 0.4 }),
  exhibit('Unexploded Bomb', unexploded, { paint: '#7D8B5A', line: 0.6 }),
  exhibit('Bomb Robot', robot, {
    paint: PALETTE.amber,
    line: 0.5,
    collection: 'ObjectsOrdnanceDisposal|VehicleEmergency',
  }),
  exhibit('Bomb Technician', technician, { paint: '#93A56E', line: 0.6 }),
  exhibit('Sandbag Wall', sandbags, { paint: '#D9C39A', line: 0.6 }),
  symbol('Mine Warning Sign', mineSign, { paint: PALETTE.yellow }),
)
