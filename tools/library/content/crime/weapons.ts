/** Weapons, ammunition and what a shot leaves, from the side as they lie on a floor. Muzzles and blades point to +x. */

import { folder } from '../../catalog'
import {
  around,
  arrow,
  BLACK,
  BRASS,
  band,
  blob,
  both,
  box,
  COPPER,
  centred,
  circle,
  curve,
  DARK,
  DARK_WOOD,
  DETAIL,
  dice,
  filled,
  flat,
  LIGHT,
  line,
  merged,
  moved,
  oval,
  planks,
  polar,
  rect,
  ribs,
  rod,
  SIGNAL_RED,
  STEEL,
  scaled,
  segment,
  shape,
  slab,
  spread,
  tapered,
  times,
  turned,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { PALETTE } from '../../palette'
import { ragged } from '../../parts/scatter'
import { ringed } from '../../parts/things'
import { exhibit } from '../../symbols'
import { bulletPath } from '../indicators'

const guard = (x: number, y: number) => [
  rod(`${x - 0.9},${y} ${x - 0.8},${y - 1.15},0.4 ${x + 1},${y - 1.15},0.5 ${x + 1.1},${y}`, 0.18, DARK),
  rod(`${x - 0.1},${y} ${x - 0.2},${y - 0.5},0.4 ${x + 0.15},${y - 0.85}`, 0.18, DARK),
]

const handgun = [
  guard(3.2, 3.9),
  shape('0.2,4.5 7.2,4.5 7.2,3.8,0.2 2.5,3.7,0.2 1.9,0.1,0.15 -0.2,0.1,0.3 0.9,3.7,0.6 0.1,4'),
  shape('0.4,0.6,0.1 1.6,0.6,0.1 2,3.2,0.1 1.2,3.2,0.1', DARK),
  [0.6, 6.8].map((x) => box(x, 5.2, x + 0.3, 5.5, 0, DARK)),
  box(0.3, 4.4, 7.4, 5.3, 0.15),
  moved(ribs(0.8, 1.8, 5, 0.6), 0, 4.85),
  box(3.2, 4.85, 4.4, 5.3, 0, DARK),
]

const revolver = [
  guard(3.3, 3.2),
  shape('2,4.6 1.2,5.3,0.1 1.5,5.4 2.6,4.8', DARK),
  shape('8.6,5 9.3,5.4 9.4,5', DARK),
  box(4.8, 3.8, 7.2, 4.3, 0.2, STEEL),
  box(4.6, 4.3, 9.5, 5.05, 0.1),
  shape('1.2,3.4 2.4,5.15,0.8 5,5.15,0.1 5,3.1,0.4 2.2,3'),
  box(2.9, 3.45, 4.6, 4.95, 0.15, STEEL),
  box(3.6, 4, 4.6, 4.4, 0.2, DETAIL),
  blob('1.5,3.9,0 0.2,2.8 -0.1,0,0.3 1.9,0,0.3 1.7,2.2 2.5,3.1,0', DARK_WOOD),
]

const rifle = [
  guard(13.6, 4),
  box(16, 5.3, 42, 6.1, 0.1),
  shape(
    '0,0,0.3 0,5,0.3 8,4.8,2 10,4.2,2 12.6,5.4 30,5.4,0.4 30,4.4,0.6 12,3.6,2 10,1.9,0.3 8.6,2.6,1',
    DARK_WOOD,
  ),
  box(12.4, 5.2, 19.6, 6.4, 0.4),
  [14.4, 18.4].map((x) => box(x, 6.4, x + 0.6, 7.2, 0, DARK)),
  shape(
    '10.6,6.9 13,6.9 13.6,7.1 20,7.1 21,6.7 23.4,6.7 23.4,8.5 21,8.5 20,8.1 13.6,8.1 13,8.3 10.6,8.3',
    DARK,
  ),
]

const shotgun = [
  guard(14.4, 4.2),
  box(20, 4.3, 35, 5.2, 0.3),
  box(19, 5.3, 40, 6.2, 0.1),
  shape('0,0,0.3 0,5,0.3 8.6,5.2,2 10.4,4.8,2 13,5.8 13,4,1 10.6,2.4,0.3 9,3,1', DARK_WOOD),
  shape('12.8,4 12.8,5.8 14.6,6.3,2 20.4,6.3 20.4,4'),
  box(16.4, 5, 19.2, 5.8, 0.3, DARK),
  box(24, 3.7, 31.6, 5.5, 0.6, DARK_WOOD),
  moved(ribs(25.2, 30.4, 7, 1.6), 0, 4.6),
]

export const knife = [
  shape('4.8,0.75 10,0.75,12 12.4,0.3 9.6,-0.85,6 4.8,-0.85'),
  line('5.2,-0.45 9.6,-0.45,6 11.9,0.3'),
  shape('0,0.75,0.4 4.7,0.75 4.7,-0.4 1,-0.3,2 0,-0.6,0.3', DARK),
  box(4.6, -0.9, 5, 0.8, 0.1, STEEL),
  spread(1, 3.8, 3, (x) => circle(x, 0.2, 0.13, STEEL)),
]

const GUNMETAL = { paint: '#8C8C8C', keywords: 'gun|firearm' }

const semiRifle = [
  guard(12.6, 3.2),
  box(24, 5, 36, 5.7, 0.1),
  box(33.6, 4.7, 36, 6, 0.2, DARK),
  shape('0,1.6,0.4 0,6.2,0.3 7.4,6.2,0.3 7.4,4.6,0.4 5,4.2,1 2,1.4,0.4', DARK),
  box(7, 5, 10, 5.8, 0),
  shape('9.4,3.4 11.6,3.4 10,-0.6,0.3 7.6,-0.2,0.3', DARK),
  shape('14.4,3.4 17.2,3.4 17.6,0.2,4 18.8,-1.6 16.4,-2.2 14.9,0.4,4', DARK),
  box(9.4, 3.2, 18.8, 6.4, 0.3),
  box(18.8, 4, 29, 6.2, 0.2, DARK),
  spread(20.6, 27.2, 4, (x) => rect(x, 5.1, 1.1, 0.7, 0.35, STEEL)),
  box(11, 6.4, 17.6, 7, 0, DARK),
  shape('30,5.7 30.6,7.4 31.4,7.4 31.4,5.7', DARK),
]

const sawedOff = [
  guard(6.8, 1.7),
  shape('8,3.8 8,2.2,0.6 6.6,1.4,2 3.4,0.4,2 1.6,-1.6,0.6 0,-0.6,0.8 1,2,3 5,3.7,2', DARK_WOOD),
  box(9.4, 1.5, 14.4, 3, 0.6, DARK_WOOD),
  box(7.8, 2.2, 19.6, 3.1, 0.1),
  box(7.8, 3, 19.9, 4, 0.1),
  shape('5.4,2 5,3.7,0.8 8.8,4.2,0.3 8.8,1.9', STEEL),
  shape('5.6,3.8 4.4,4.7,0.2 6.6,4.1', DARK),
]

const holster = [
  shape('0.2,3.4,0.3 2.4,5 3.6,3.2 2.6,1 1.2,0.6,0.4', DARK),
  shape('1.8,4.7 3.4,5.4,0.2 4.4,4.4 3,2.4', filled('#8C8C8C')),
  shape('2.4,5,0.6 9,4.5,0.8 9,2.5,0.8 5.4,1.9,1.4 4.4,0.2,0.8 2.2,0.4,0.6 3.4,2.6'),
  line('3,4.5 8.5,4.1,0.6 8.5,2.9,0.6 5.2,2.3,1.4 4.2,0.8'),
  box(5, 2.5, 6, 4.4, 0.2, DARK),
]

const stunGun = [
  [0.9, -1].map((y) => [
    curve(`5.6,3.4 6.6,${3.6 + y} 7.4,${3.2 + y} 8.4,${3.6 + y}`),
    shape(`8.4,${3.9 + y} 8.9,${3.9 + y} 9.6,${3.6 + y} 8.9,${3.3 + y} 8.4,${3.3 + y}`, DARK),
  ]),
  guard(2.9, 2.6),
  shape('0,0,0.3 0.7,3 0.2,4.4,0.4 5,4.4,0.2 5,2.6,0.3 2.4,2.5,0.5 2,0,0.3'),
  box(4.5, 2.4, 5.8, 4.5, 0.2, DARK),
  shape('0.6,0.4,0.1 1.6,0.4,0.1 1.9,2.3 1.1,2.3', DARK),
  shape('2.6,4.2 3.6,3.5 3.1,3.4 3.9,2.8 2.5,3.5 3,3.6', DARK),
]

const pepperSpray = [
  slab(0, 3.2, 1.4, 0.25),
  slab(0.6, 2.9, 1.4, 0, LIGHT),
  tapered('0.9,0.25 1.4,-0.1 2,-0.2 2.7,0.2', [0.5, 0.6, 0.4, 0.06], SIGNAL_RED),
  rod('0.95,0.2 0.7,0.5', 0.16, filled('#5E9E3E')),
  shape('3.2,-0.6 3.2,0.6 4.4,0.5,0.2 4.8,-0.1,0.2 4.4,-0.6', DARK),
]

const baton = [
  slab(13, 20.4, 0.5),
  circle(20.6, 0, 0.45),
  slab(6.6, 13.6, 0.8),
  slab(0, 7, 1.2, 0.3, DARK),
  ribs(0.8, 6.2, 9, 0.9, { stroke: '#8C8C8C' }),
]

const foldingKnife = [
  moved(turned(shape('-0.3,-0.35 -0.3,0.4 2.7,0.45,2 3.6,-0.4 0.4,-0.45', filled('#EDEDED')), 38), 3.7, 0.3),
  shape('0,0.5,0.6 0.2,-0.6,0.5 4,-0.4,0.4 4.1,0.6,0.4 2,0.4,3'),
  [0.8, 3.7].map((x) => circle(x, 0.05, 0.16, STEEL)),
]

const machete = [
  shape('5.4,0.6 22,1.8,1.6 24,0.6,2 21.6,-1.2,3 5.4,-0.8'),
  shape('0,1,0.5 1,0.7,1 5.6,0.8 5.6,-0.9 1.6,-0.8,1 0,-1.2,0.5', DARK),
  [1.6, 3, 4.4].map((x) => circle(x, -0.05, 0.25, STEEL)),
]

const sword = [
  shape('8,0.9 33,0.8,8 38,0 33,-0.8,8 8,-0.9'),
  segment(8, 0, 32, 0),
  slab(1.6, 7.4, 1.1, 0.2, DARK),
  circle(1, 0, 1, BRASS),
  slab(7, 8.2, 6, 0.6, BRASS),
]

const boxCutter = [
  shape('4.6,-0.35 4.6,0.35 6.5,0.35 6,-0.35', filled('#EDEDED')),
  [5.2, 5.8].map((x) => segment(x - 0.2, -0.35, x + 0.1, 0.35)),
  slab(0, 5, 1.2, 0.3),
  slab(1, 5, 0.4, 0, DARK),
  box(2.6, -0.4, 3.6, 0.4, 0.1, STEEL),
]

const scissors = [
  ...both(
    merged(oval(1.3, 1.3, 2.6, 1.9), oval(1.3, 1.3, 1.7, 1)),
    shape('2,1.7 2.5,0.9 4.2,0.1 8,-1.6 7.4,-0.7 4.6,0.6,1', STEEL),
  ),
  circle(4, 0.02, 0.25, DARK),
]

const knuckles = [
  shape(aboutY('0,2.6 0.5,2.7,0.4 1.5,2.5,0.5 2.25,1.9,0.6 2.25,1,0.4 1.5,0.5 1.4,0,0.4 0,0')),
  [-1.62, -0.55, 0.55, 1.62].map((x) => oval(x, 1.65 - Math.abs(x) * 0.1, 0.84, 1.1, LIGHT)),
]

const crossbow = [
  line('23,11.6 12,0 23,-11.6'),
  band('22.6,12 27,8,6 28.6,0,9 27,-8,6 22.6,-12', 1.4, DARK, 0.6),
  slab(11, 33, 0.5, 0, SIGNAL_RED),
  shape(aboutX('33,0.9 34,0'), DARK),
  shape(aboutX('0,2.2,0.6 5,1.8,3 9,1,2 28,1.1,0.4')),
  slab(10, 29, 0.5, 0, DARK),
]

const brokenBottle = [
  shape(
    '0,0.45 2.4,0.5,1 3.4,1.4,0.6 4.2,1.5 5.8,1.3 4.6,0.8 6,0.3 4.6,-0.2 5.8,-0.7 4.6,-1 5.4,-1.5 3.4,-1.4,0.6 2.4,-0.5,1 0,-0.45',
  ),
  slab(0, 0.4, 1.1, 0.1, STEEL),
]

/** Open; its back is thicker than its edge. */
const razor = [
  blob('0,0.3 -1.6,0.5 -3.6,0.2 -5.4,-0.6 -5.7,-1 -5.3,-1.3 -3.4,-0.8 -1.4,-0.5 0.2,-0.4'),
  shape('-0.3,0.2,0.2 0.7,0.3 1,0.55,0.2 3.9,0.6,0.3 3.9,-0.5,0.1 1,-0.55,0.3 0.7,-0.1 -0.3,-0.2,0.2', STEEL),
  segment(1.1, 0.3, 3.8, 0.34),
  shape('1,-0.32 3.9,-0.26 3.9,-0.5,0.1 1,-0.55,0.2', LIGHT),
  circle(-0.05, 0, 0.14, BRASS),
  circle(-5.2, -0.95, 0.12, BRASS),
]

export const weapons = folder(
  'Weapons',
  { collection: 'ObjectsWeapons', keywords: 'weapon' },
  exhibit('Handgun', handgun, { ...GUNMETAL, keywords: 'gun|firearm|pistol' }),
  exhibit('Revolver', revolver, GUNMETAL),
  exhibit('Rifle', rifle, { ...GUNMETAL, line: 0.25 }),
  exhibit('Shotgun', shotgun, { ...GUNMETAL, line: 0.25 }),
  exhibit('Knife', knife, { paint: '#EDEDED', line: 0.12 }),
  exhibit('Baseball Bat', shape(aboutX('0,1,0.4 0.8,1,0.3 1,0.5,0.3 12,0.55,40 24,1.3,40 33,1.3,0.9')), {
    paint: '#D9B98C',
    line: 0.25,
  }),
  exhibit('Semi-Automatic Rifle', semiRifle, { ...GUNMETAL, line: 0.25 }),
  exhibit('Sawed-Off Shotgun', sawedOff, { ...GUNMETAL, line: 0.2 }),
  exhibit('Holster', holster, { paint: '#8D6E63', line: 0.15 }),
  exhibit('Stun Gun', stunGun, { paint: PALETTE.yellow, line: 0.12 }),
  exhibit('Pepper Spray', pepperSpray, {
    paint: PALETTE.red,
    line: 0.1,
    backdrop: shape('4.6,0.2 7.8,1.6 8.2,0.2,1 7.8,-1.2', filled('#F6C9A0')),
  }),
  exhibit('Baton', baton, { paint: '#8C8C8C', line: 0.15 }),
  exhibit('Folding Knife', foldingKnife, { paint: '#A1795A', line: 0.1 }),
  exhibit('Machete', machete, { paint: '#D9D9D9', line: 0.2 }),
  exhibit('Sword', sword, { paint: '#EDEDED', line: 0.25 }),
  exhibit('Box Cutter', boxCutter, { paint: PALETTE.amber, line: 0.1 }),
  exhibit('Straight Razor', razor, { paint: '#5D4037', line: 0.08 }),
  exhibit('Scissors', scissors, { paint: PALETTE.red, line: 0.12 }),
  exhibit('Brass Knuckles', knuckles, { paint: PALETTE.brass }),
  exhibit('Crossbow', crossbow, { paint: '#A1795A', line: 0.3 }),
  exhibit('Broken Bottle', brokenBottle, { paint: '#6E9E5B' }),
  exhibit('Brick', [rect(0, 0, 8, 3.8, 0.2), [-2.4, 0, 2.4].map((x) => circle(x, 0, 0.75, DARK))], {
    paint: PALETTE.brick,
  }),
)

const cartridge = [
  blob(aboutX('0.7,0.17,0 0.95,0.17 1.2,0.1 1.2,0'), COPPER),
  slab(0.08, 0.78, 0.36, 0.02, BRASS),
  slab(0, 0.08, 0.4, 0.02, BRASS),
]

const shell = [
  slab(0.7, 2.8, 0.8, 0.08),
  planks(0.8, 2.7, 6, 0.6),
  slab(0.12, 0.9, 0.82, 0, BRASS),
  slab(0, 0.14, 0.9, 0.04, BRASS),
]

const deformed = [
  slab(-0.35, 0.1, 0.34, 0.05, COPPER),
  [-0.24, -0.14].map((x) => segment(x, -0.17, x, 0.17)),
  blob(
    '0.04,0.16 -0.2,0.24 -0.12,0.4 0.12,0.34 0.3,0.3 0.4,0 0.3,-0.24 0.16,-0.38 -0.1,-0.36 -0.16,-0.24 0.04,-0.16',
    filled('#9AA0A4'),
  ),
]

const magazine = [
  moved(turned(scaled(cartridge, 1.35), 82), 4.75, -0.72),
  shape('0,-0.7,0.1 0,0.7,0.1 4.5,0.75,0.1 4.8,0.2 4.7,-0.75,0.1'),
  box(-0.2, -0.85, 0.25, 0.85, 0.1, DARK),
  spread(1, 3.8, 5, (x) => oval(x, 0, 0.26, 0.5, BRASS)),
]

/** In the face of a wall or floor. */
const ricochet = [
  shape('2,0.3 8,1.25 7,0.6 7.8,0.2 7,-0.3 8,-1.25 2,-0.3', flat('#A8A8A8')),
  blob(aboutX('0,0 1.4,0.5 4,0.4 5.6,0,0')),
]
/** How the bullet came and went. */
const deflected = [
  [0, 1, 2].map((i) => segment(-3.4 + i * 1.2, 2 - i * 0.7, -2.7 + i * 1.2, 1.6 - i * 0.7)),
  arrow('5,0.3 10.4,2.6', 0.3, 1.2, DARK, 1.2),
]

const between = dice(11)
const pellets = times(64, (i) => {
  const [x, y] = polar(9 * (i / 63) ** 0.72, between(0, 360))
  return circle(x, y, 0.46, DETAIL)
})

export const ammunition = folder(
  'Ammunition',
  { collection: 'ObjectsWeapons', keywords: 'weapon' },
  exhibit(
    'Casing',
    ringed(
      slab(-0.4, 0.38, 0.36, 0, DARK),
      slab(-0.27, 0.38, 0.39, 0, BRASS),
      slab(-0.4, -0.33, 0.39, 0, BRASS),
    ),
    { line: 0.08, keywords: 'ammunition' },
  ),
  exhibit('Bullet', ringed(shape(aboutX('-0.3,0.18 0.05,0.18,0.5 0.32,0.06,0.1'), COPPER)), {
    line: 0.08,
    keywords: 'ammunition',
  }),
  exhibit(
    'Bullet Hole',
    ringed(
      merged(around(9, line('0.3,0 0.6,0.07 0.95,0'))),
      shape(ragged(0.5, 12, 3, 0.7), STEEL),
      circle(0, 0, 0.2, BLACK),
    ),
    { line: 0.08 },
  ),
  exhibit('Live Cartridge', ringed(centred(scaled(cartridge, 1.35))), { line: 0.08 }),
  exhibit('Shotgun Shell', shell, { paint: PALETTE.red }),
  bulletPath,
  exhibit('Magazine', magazine, { paint: '#607078' }),
  exhibit('Deformed Bullet', ringed(scaled(deformed, 1.35)), { line: 0.08 }),
  exhibit('Ricochet Mark', ricochet, { paint: '#4A4A4A', backdrop: deflected }),
  exhibit('Pellet Pattern', pellets, { paint: '#333333', line: 0.2 }),
)
