/** Bloodstain patterns by the names that analysts give them; those on a wall are seen from the front. */
import { folder } from '../../catalog'
import {
  blob,
  circle,
  DARK,
  DETAIL,
  dice,
  flat,
  LIGHT,
  MAIN,
  merged,
  moved,
  oval,
  PAINT,
  polar,
  rod,
  scaled,
  segment,
  shape,
  slab,
  spread,
  tapered,
  times,
  turned,
} from '../../figures'
import { aboutX, type Corner } from '../../outline'
import { PALETTE } from '../../palette'
import { joined } from '../../parts/joined'
import { at, ragged, strewn } from '../../parts/scatter'
import { exhibit } from '../../symbols'

/**
 * Entries that need a line of their own spread this object and add it; the others pass it as it
 * stands, so the colour is changed here for the whole folder.
 */
const BLOOD = { paint: PALETTE.darkRed }
/**
 * The third argument of `ragged` follows from the size: 110 for a drop of 1.1, 90 for one of 0.9.
 * Different sizes thus ask for different outlines, and the rounding clears the remains of the
 * multiplication.
 */
const drop = (size: number) => blob(ragged(size, 7, Math.round(size * 100), 0.8), DETAIL)

/** A drop that came from the origin: its tail points away, along +x. */
const tailed = (length: number, width: number) =>
  blob(aboutX(`0,${width / 2} ${length * 0.7},${width / 2} ${length},0,0`), PAINT)

/** Fine dots, densest about the origin. */
const mist = (count: number, radius: number, size: number) => {
  // Made once per mist, outside the loop, so that the dots draw one after another from the same
  // sequence.
  const between = dice(count)
  return merged(
    times(count, (i) => {
      // An exponent of 0.5 would spread the dots evenly over the disc; 0.8 pulls them inwards.
      // With 200 dots and a radius of 6, dot 100 lies at about 3.45 instead of 4.24. As `i` stays
      // below `count`, no centre reaches the radius itself.
      const [x, y] = polar(radius * (i / count) ** 0.8, i * 137.5 + between(-20, 20))
      return circle(x, y, size * between(0.5, 1), PAINT)
    }),
  )
}

/** From the left edge, as far as each of the hairs or fingers that left it reached. */
const streaked = (width: number, ends: readonly number[]) => {
  // One lane for each end: a width of 4 with eight ends gives lanes of 0.5. The list must not be
  // empty, since the division would then give Infinity.
  const step = width / ends.length
  return shape(
    [
      [0, width / 2, step],
      ...ends.flatMap((end, i): Corner[] => {
        // The upper edge of lane `i`. For width 4 and a first end of 11 the corners are (11, 1.9),
        // (10.78, 1.7) and the notch (6.05, 1.5), where the next lane starts. The last notch falls
        // on -width / 2, level with the closing corner.
        const y = width / 2 - i * step
        return [
          [end, y - step * 0.2, step / 3],
          [end * 0.98, y - step * 0.6, step / 3],
          [end * 0.55, y - step],
        ]
      }),
      [0, -width / 2, step],
    ],
    PAINT,
  )
}

/**
 * Radii of 0.62 and 0.52 take turns every 10 degrees, which makes 18 scallops. The number of
 * points has to stay even and fill 360 degrees, or two crests would meet where the outline closes.
 */
const dripStain = [
  blob(times(36, (i) => polar(i % 2 ? 0.52 : 0.62, i * 10))),
  [20, 85, 150, 215, 290, 335].map((angle, i) => {
    const [x, y] = polar(0.72, angle)
    return circle(x, y, i % 2 ? 0.03 : 0.05, DETAIL)
  }),
]

/**
 * Each drop is turned about its own blunt end and then moved onto the arc. Along the row the tilt
 * goes from 20 to -20 degrees, the length grows from 2.6 to 6.8 and the width shrinks from 2.6 to
 * 1.88.
 */
const castOff = times(13, (i) => {
  // Runs from -0.5 to 0.5, so x goes from -34 to 34 while y is 12 in the middle and 3 at both
  // ends. Within this callback the name hides the imported `at`.
  const at = i / 12 - 0.5
  return moved(turned(tailed(2.6 + i * 0.35, 2.6 - i * 0.06), -at * 40), at * 68, 12 - at * at * 36)
})

/**
 * Shared by all drops of the impact, which take two values each: first the width, then the angle.
 * One more draw in the loop would shift the values of every later drop.
 */
const between = dice(5)
const impact = times(56, (i) => {
  // The square root spreads the drops evenly over the area of the fan, from 3 to 33. Here the move
  // comes before the turn, so the drop swings about the origin and its tail keeps pointing away
  // from it.
  const distance = 3 + 30 * Math.sqrt(i / 55)
  return turned(moved(tailed(1.5 + distance * 0.08, 1.2 + between(0, 0.5)), distance), between(-21, 21))
})

const projected = times(25, (i) => {
  // A zigzag with a period of eight drops: y is -3.4 at `i` = 0, 11 at `i` = 4 and -3.4 again at
  // `i` = 8.
  const [x, y] = [i * 2, 11 - Math.abs((i % 8) - 4) * 3.6]
  // Every third drop runs down, by 5, 11 and 8 in turn; for the rest the entry below is `false`.
  // The run comes before its drop in the list, so that the drop covers its upper end.
  const run = i % 3 ? 0 : 5 + ((i * 5) % 9)
  return [
    run > 0 &&
      [slab(0, run, 0.8, 0, PAINT), circle(run, 0, 0.8, PAINT)].map((part) => moved(turned(part, -90), x, y)),
    moved(drop(1.7 + (i % 2) * 0.3), x, y),
  ]
})

/**
 * The streams start at y = 2, inside the stain, which is drawn last and hides their upper ends.
 */
const flow = [
  [
    [-4.4, -14],
    [-1.6, -20],
    [1.4, -12],
    [4.2, -23],
  ].map(([x, y]) => [rod(`${x},2 ${x},${y}`, 1), oval(x, y, 1.9, 2.6, DETAIL)]),
  blob('-6,3 -4,6 1,5.4 6,5 5.6,0 2.8,-1.6 -0.4,0 -3,-2 -5.6,0'),
]

/**
 * The inner circle is set 4% farther out than the outer one, so the rim of a bubble is thinner on
 * the side away from the middle; the bubble at the origin stays even.
 */
const expired = [
  mist(60, 5, 0.2),
  [
    [0, 0, 1.1],
    [2.3, 1.4, 0.8],
    [-2.2, 1.6, 0.9],
    [-1.4, -2.2, 0.8],
    [1.8, -2, 1],
  ].map(([x, y, r]) => merged(circle(x, y, r * 1.15, PAINT), circle(x * 1.04, y * 1.04, r * 0.74))),
]

const wiped = [
  blob(ragged(5.4, 14, 4, 0.78, 0.72), PAINT),
  shape(
    '-3,1.4,0.8 3,1.9 7,1.7 6,1.2 7.4,0.7 6.2,0.1 7.2,-0.5 5.8,-1 6.8,-1.6 3,-1.8 -3,-1.5,0.8',
    flat('#EBC9C4'),
  ),
  spread(-0.9, 1.1, 4, (y) => rod(`${y - 1.5},${y} 4.6,${y}`, 0.18, PAINT)),
]

const handSmear = [
  joined(
    blob('0,1.6 0.4,3 3,2.8 5.4,2.7 5.4,-2 3,-2.8 0.4,-2.6', PAINT),
    [2, 0.7, -0.6, -1.8].map((y, i) => {
      // Picked by index, so this list needs as many entries as the list of heights. The factors on
      // `y` grow from 1 to 1.4 and spread the fingers: the upper one goes from 2 to 2.8.
      const end = [13.6, 16, 15.4, 12.4][i]
      return tapered(
        `4,${y} 6.4,${y * 1.15} 10,${y * 1.3} ${end - 2},${y * 1.35} ${end},${y * 1.4}`,
        [1.1, 1.2, 1.1, 0.7, 0.1],
      )
    }),
    tapered('1.6,-1.8 3.4,-3 6,-3.6 8,-3.5', [1.2, 1.3, 0.9, 0.1]),
  ),
]

/** As broad as the body all the way: the farther it was dragged, the paler. */
const dragged = [
  shape(
    '0,9 30,9.6,40 60,8.6,40 88,9 83,7 90,5.6 84,3 89,0.6 82,-2 88,-4 81,-6 87,-8.4 60,-9,40 30,-8.4,40 0,-9',
    flat('#E3A19B'),
  ),
  times(9, (i) => {
    // Nine streaks from y = 8 down to -8, one end for each. An end must exceed 16, or the point at
    // `end - 8` would fall behind the one at half length; the shortest, 36, gives 18 and 28.
    const [y, end] = [8 - 2 * i, [52, 78, 40, 66, 84, 46, 74, 36, 62][i]]
    return tapered(
      `4,${y} ${end * 0.5},${y + 0.5} ${end - 8},${y - 0.3} ${end},${y}`,
      [2.4, 1.9, 1, 0.2],
      PAINT,
    )
  }),
  blob('-14,2 -11,11 -2,10 5,13 14,9.6 22,8 17,3 25,-1 18,-5 22,-8.6 10,-9 4,-12 -6,-10 -13,-7', PAINT),
  at('-12,13 -16,-9 12,14 1,-14', drop(1.1)),
]

/** The drops leave free what a thing has kept clean. */
const isHidden = (x: number, y: number) => Math.abs(x) < 7.4 && Math.abs(y) < 5.2
const aroundVoid = merged(
  times(260, (i) => {
    // The square root keeps the density even out to about 16.9, and the tests then cut the disc to
    // a window with a hole. Dot 100 lands near (3.6, 9.9) and stays; dot 0 lies at the origin and
    // becomes `false`. The tests look at centres, so a dot may reach slightly over the border.
    const [x, y] = polar(1.05 * Math.sqrt(i), i * 137.5)
    return (
      !isHidden(x, y) && Math.abs(x) < 15 && Math.abs(y) < 12 && circle(x, y, 0.34 + (i % 4) * 0.1, PAINT)
    )
  }),
)

/**
 * Line and drop are laid along +x and turned together, which keeps every tail in line with the
 * centre. The circles come last and cover the inner ends of the lines.
 */
const convergence = [
  [15, 55, 100, 140, 195, 235, 285, 325].map((angle, i) =>
    turned([segment(2, 0, 20, 0, MAIN), moved(tailed(7, 3.4), 16 + (i % 3))], angle),
  ),
  circle(0, 0, 4.4, LIGHT),
  circle(0, 0, 0.8, DARK),
]

export const bloodstains = folder(
  'Bloodstains',
  { collection: 'InvestigationBloodMarkings' },
  exhibit(
    'Blood Pool',
    [blob(ragged(16, 14, 6, 0.62, 0.72)), moved(drop(1.4), 16, -6), moved(drop(0.9), -14, 9)],
    { ...BLOOD, line: 0.3 },
  ),
  exhibit(
    'Blood Spatter',
    [
      shape(ragged(4, 26, 2, 0.45), DETAIL),
      merged(
        strewn(30, 24, 16, (seed) => oval(0, 0, 0.5 + (seed % 4) * 0.35, 0.4 + (seed % 3) * 0.2, DETAIL)),
      ),
    ],
    { ...BLOOD, line: 0.15 },
  ),
  exhibit(
    'Blood Trail',
    times(8, (i) => moved(drop(1.5 - i * 0.11), i * 5, Math.sin(i * 1.9) * 1.6)),
    { ...BLOOD, line: 0.15 },
  ),
  exhibit('Drip Stain', dripStain, BLOOD),
  exhibit(
    'Elliptical Stain',
    [joined(oval(0.65, 0, 1.3, 0.7), tapered('1,0 1.35,0 1.7,0', [0.4, 0.14, 0.02])), circle(1.88, 0, 0.06)],
    BLOOD,
  ),
  exhibit('Cast-Off Pattern', castOff, { ...BLOOD, line: 0.3 }),
  exhibit('Impact Pattern', impact, { ...BLOOD, line: 0.15 }),
  exhibit('Mist Pattern', mist(200, 6, 0.24), { ...BLOOD, line: 0.05 }),
  exhibit('Projected Pattern', projected, { ...BLOOD, line: 0.3 }),
  exhibit('Flow Pattern', flow, { ...BLOOD, line: 0.2 }),
  exhibit('Expiration Pattern', expired, { ...BLOOD, line: 0.08 }),
  exhibit('Swipe Pattern', streaked(4, [11, 13, 9.6, 14, 11.4, 13.2, 10, 12]), { ...BLOOD, line: 0.08 }),
  exhibit('Wipe Pattern', wiped, BLOOD),
  exhibit('Bloody Hand Smear', handSmear, BLOOD),
  exhibit('Blood Drag Marks', scaled(dragged, 0.88), { ...BLOOD, line: 0.4 }),
  exhibit('Void Pattern', aroundVoid, { ...BLOOD, line: 0.15 }),
  exhibit(
    'Perimeter Stain',
    merged(blob(ragged(1, 22, 5, 0.88), PAINT), blob(ragged(0.78, 16, 9, 0.86))),
    BLOOD,
  ),
  exhibit('Area of Convergence', convergence, { ...BLOOD, line: 0.4 }),
)
