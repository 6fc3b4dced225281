/** Remains, bone by bone. */
import { folder } from '../../catalog'
import {
  band,
  blob,
  both,
  box,
  centred,
  circle,
  curve,
  DARK,
  type Drawing,
  figuresOf,
  filled,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  rect,
  rod,
  scaled,
  segment,
  shape,
  spread,
  tapered,
  turned,
  WHITE,
} from '../../figures'
import { aboutX, aboutY, type Corner, readCorners } from '../../outline'
import { type Build, bodyParts, type Pose } from '../../parts/body'
import { joined } from '../../parts/joined'
import { strewn } from '../../parts/scatter'
import { ringed } from '../../parts/things'
import { exhibit, jointed } from '../../symbols'
import { curledUp, flatOut } from './poses'

const BONE = { paint: '#FFF8E1' }

/** Flared at both ends, along +x. */
const shaft = (length: number, width: number, head = 2) => {
  const [w, h] = [width / 2, (width * head) / 2]
  return shape(
    aboutX(
      `0,0 ${-h * 0.3},${h * 0.8},${h / 2} ${h * 0.7},${h},${h / 2} ${h * 2.4},${w},${h} ${length - h * 2.4},${w},${h} ${length - h * 0.7},${h},${h / 2} ${length + h * 0.3},${h * 0.8},${h / 2} ${length},0`,
    ),
  )
}
const twin = (length: number, a: number, b: number, apart: number) => [
  moved(shaft(length, b, 1.7), 0, -apart),
  moved(shaft(length, a, 1.9), 0, apart),
]

/** Rays of bones, each from a root to its tip. */
const rays = (axes: readonly string[], parts: readonly number[], width: number) =>
  axes.map((axis) => {
    const [from, to] = readCorners(axis).slice(-2)
    const at = (t: number): Corner => [from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]
    return parts.slice(1).map((t, i) => rod([at(parts[i] + 0.03), at(t - 0.03)], width, MAIN))
  })

const handBones = [
  strewn(8, 1.9, 2.3, () => oval(0, 0, 0.8, 0.64)),
  rays(
    ['1.4,0.8 7,2.2', '1.5,0.3 7.6,0.6', '1.5,-0.3 7.2,-1', '1.3,-0.8 6.2,-2.3'],
    [0, 0.42, 0.68, 0.86, 1],
    0.56,
  ),
  rays(['0.5,1.2 4,3.2'], [0, 0.45, 0.76, 1], 0.6),
]
const footBones = [
  blob('-2.4,1.2 0.4,1 0.8,-0.9 -2.4,-1.2'),
  [1.3, 2.2].flatMap((x) => [0.7, -0.5].map((y) => oval(x, y, 1, 1.1))),
  rays(['2.9,1.1 7,1.7'], [0, 0.5, 0.78, 1], 0.9),
  rays(
    ['2.9,0.45 6.9,0.6', '2.9,-0.15 6.5,-0.3', '2.8,-0.7 6,-1.2', '2.5,-1.2 5.3,-2'],
    [0, 0.55, 0.75, 0.88, 1],
    0.5,
  ),
]

const skullFront = [
  blob(aboutY('0,9 2.6,8.8 3.2,6 2.9,4.4 2.6,3 2.1,1 1.2,0 0,0')),
  pair(blob('0.5,5.2 2.2,5.4 2.4,4 1.2,3.6 0.4,4.2', DARK)),
  shape('0,4 0.55,2.7,0.2 -0.55,2.7,0.2', DARK),
  box(-1.5, 1, 1.5, 2, 0.2, WHITE),
  segment(-1.5, 1.5, 1.5, 1.5),
  [-1, -0.5, 0, 0.5, 1].map((x) => segment(x, 1, x, 2)),
]
const skullSide = [
  blob('0.6,1.4 2.6,1 3.4,0,0.4 3.8,1.4 3.4,2.6 3.4,3.6 3.8,5 3,7.4 0,8 -3.2,7 -3.4,4 -2,2.4 -0.8,2.6'),
  blob('1.8,4.6 3.3,4.8 3.2,3.6 2,3.5', DARK),
  shape('3.5,3.4 3.4,2.5 2.9,2.7', DARK),
  curve('1.8,3.4 0.4,3.2 -0.8,3.4'),
  box(1.6, 1.3, 3.4, 2.3, 0.2, WHITE),
  segment(1.6, 1.8, 3.4, 1.8),
  [2.05, 2.5, 2.95].map((x) => segment(x, 1.3, x, 2.3)),
]
const skullAbove = moved(turned(scaled(skullFront, 0.95), -90), 58.6)

const vertebra = (size: number) => [
  rect(0, 0, size * 0.4, size * 2.2, size * 0.2),
  rect(0, 0, size * 0.86, size, size * 0.2),
]
const spine = spread(0, 26, 19, (x) => moved(vertebra(1.2 + x / 60), x, Math.sin(x / 5) * 0.8))

/** About its breastbone, the neck at +y. */
const ribCage = [
  spread(-5.4, 5.6, 7, (y) =>
    pair(
      tapered(
        `0,${y} 4,${y + 2.4} ${6 - y * 0.3},${y + 0.6} ${5.6 - y * 0.3},${y - 1.6} 3.6,${y - 2}`,
        [0.8, 0.9, 0.9, 0.8, 0.6],
      ),
    ),
  ),
  blob(aboutY('0,7.4 1.5,7 1,2 1,-4 0,-6.4'), DARK),
]

const pelvis = [
  merged(
    blob(aboutY('0,0.8 1.4,0.4 2.8,-0.8 4,0.8 3.8,3 5.8,5.4 5.4,8.6 3,8.8 1.8,6.8 0,6.6')),
    blob(aboutY('0,2.2 2,2.6 2.4,4.2 1.4,5.6 0,5.6')),
    pair(oval(2.4, 0.9, 1.3, 1.1)),
  ),
  shape(aboutY('0,7.4 1.9,7.2,0.4 0.7,3.4,0.4 0,3.2')),
  [4.4, 5.3, 6.2].map((y) => pair(circle(0.6, y, 0.18, DARK))),
]

/** Its ball sits aside on a neck. */
const thighBone = joined(
  tapered('0.4,0.6 4,0 10,-0.2 15,0 17.4,0', [2.2, 1.3, 1.2, 1.8, 3]),
  rod('2.4,0.4 0.4,-2', 1.5, MAIN),
  circle(0.2, -2.3, 1.1),
  [0.9, -0.9].map((y) => circle(17, y, 1)),
)
/** Its ball is in line with the shaft. */
const upperArmBone = joined(
  circle(1, 0.2, 1.25),
  tapered('0.4,-0.2 3,0 7,0 11,0 12.4,0', [2.2, 1.3, 0.9, 1.3, 2.6]),
  rod('12.4,-0.9 12.4,0.9', 0.9, MAIN),
)

const jawbone = [
  band('-2,2.2 1.4,2,2.4 1.4,-2,2.4 -2,-2.2', 1, MAIN, 0.4),
  both(spread(-1, 1, 4, (x) => rect(x, 1.9 - Math.max(0, x) * 0.2, 0.5, 0.5, 0.1, WHITE))),
  [0.9, 0.3, -0.3, -0.9].map((y) => rect(1.66 - y * y * 0.24, y, 0.5, 0.46, 0.1, WHITE)),
]

const tooth = [
  blob(
    '-0.2,0.9 0,0.8 0.2,0.9 0.42,0.7 0.3,0.42 0.34,0,0.04 0.16,0.1 0,0.34 -0.16,0.1 -0.34,0,0.04 -0.3,0.42 -0.42,0.7',
    filled(BONE.paint),
  ),
  curve('-0.34,0.5 0,0.42 0.34,0.5'),
]

const fragments = [
  moved(turned(shape('0,0 3.4,0.5,0.3 4.6,1.4 4,-0.6 3,-0.4 1,-1.2'), 20), -3.6, 1.6),
  moved(
    turned(
      joined(
        shape('0,0.5 3,0.6 2.4,0 3.4,-0.6 0,-0.5'),
        [0.6, -0.6].map((y) => circle(0, y, 0.8)),
      ),
      -30,
    ),
    -2.8,
    -1.2,
  ),
  moved(shape('0,0 1.6,0.7 2.4,0.1 1,-0.9'), 1, 0.4),
  moved(shape('0,0 0.9,1.6 2,1.9 1.4,0.4'), 2, 1.2),
  moved(turned(shape('0,0 2.6,0.5 3.2,-0.2 0.8,-0.6'), -16), 0.8, -1.8),
]

const animalSkull = [
  blob('-6,3.4 -4,5 -1,4.8 0.6,3.6 5,2.8 6,2 5.6,1 1,1.2 -2,1 -3.4,1.8 -5.4,1.8'),
  blob('-5,1.6,0 -3,1.4 -2,0 4.6,0 5.4,0.9,0 -1,0.9 -3.6,2.2'),
  blob('-1.4,3.8 0.2,3.6 0,2.4 -1.4,2.4', DARK),
  oval(5, 2.2, 0.9, 0.5, DARK),
  shape('4,1.1 4.6,1.1 4.4,-0.2', WHITE),
  shape('4.7,0.7 5.2,0.8 5.1,1.9', WHITE),
  spread(-0.6, 3.2, 6, (x) => shape(`${x - 0.3},1.15 ${x},0.6 ${x + 0.3},1.15`, WHITE)),
]

const grave = [
  strewn(60, 80, 8, (seed) => oval(0, 0, 4 + (seed % 3), 3, filled('#A1887F'))).map((clod) =>
    moved(clod, 38, 18),
  ),
  shape('0,-15,5 0,13,5 76,13,5 76,-15,5', filled('#5D4037')),
  shape('4,-12,4 4,9,4 72,9,4 72,-12,4', DARK),
]

/** The limbs of the body, as bones. */
const bones: Build = (kind, isLower, length) => {
  const width = kind === 'arm' ? 1 : 1.4
  return isLower ? twin(length, width * 0.9, width * 0.7, width * 0.8) : shaft(length, width * 1.4)
}
/** Few and thick, for they are small there. */
const tips = {
  arm: ['0,0.9 6,2', '0,0 6.6,0', '0,-0.9 5.6,-1.9', '0,1 3,3'].map((finger) => rod(finger, 0.9, MAIN)),
  leg: [oval(-1, 0, 3.4, 2), ['0.6,0.7 5,1.2', '0.6,-0.5 4.4,-1'].map((toe) => rod(toe, 1.2, MAIN))],
}
const bare = (limbs: Pose['under'] = []): Pose['under'] =>
  limbs.map(([kind, [root, middle, end, side]]) => [
    kind,
    [root, middle, end, side, scaled(tips[kind], 1, side)],
  ])

/** So many outlines would blot out a thumbnail. */
const fine = (drawing: Drawing) =>
  figuresOf(drawing).map(({ d, style }) => ({ d, style: { ...style, line: 'detail' as const } }))

function remains(name: string, pose: Pose, trunk: Drawing, head: Drawing) {
  const skeletal = { ...pose, trunk, head, under: bare(pose.under), over: bare(pose.over) }
  const parts = bodyParts(skeletal, 1, bones).map((part) => ({ ...part, drawing: fine(part.drawing) }))
  return jointed(name, parts, { ...BONE, line: 1, keywords: 'dead body' })
}

const onBack = [
  spread(35, 58, 11, (x) => moved(vertebra(1.7), x)),
  both(rod('57,0.6 55.6,7', 1.1, MAIN)),
  spread(44.6, 54.6, 5, (x) =>
    both(tapered(`${x},0 ${x + 2.4},4 ${x - 0.4},6.6 ${x - 3},4`, [1.1, 1.2, 1.2, 0.9])),
  ),
  moved(turned(pelvis, -90), 31),
]
const onSide = [
  blob('-2,2.4 2,4.4 4.4,1 1,-3.4 -3.4,-2'),
  [
    [0, 4.4],
    [1.8, 6],
    [4, 7.2],
    [6.4, 7.8],
    [8.8, 7.6],
    [11.2, 6.8],
    [13.4, 5.6],
    [15.6, 4.2],
    [17.6, 2.6],
  ].map(([x, y], i) => moved(turned(vertebra(1.7), 46 - i * 11), x, y)),
  spread(6, 15.4, 6, (x) => curve(`${x},${7.4 - (x - 6) ** 2 / 26} ${x + 4},1 ${x - 1},-2.6`, MAIN)),
]

export const skeleton = folder(
  'Skeleton',
  { collection: 'PersonSkeletal' },
  remains('Skeleton', flatOut([], []), onBack, skullAbove),
  remains('Skeleton, Curled Up', curledUp, onSide, moved(turned(scaled(skullSide, 1.1), -130), 18.5, 0.8)),
  exhibit('Skull, Front', skullFront, BONE),
  exhibit('Skull, Side', skullSide, BONE),
  exhibit('Jawbone', jawbone, BONE),
  exhibit('Tooth', ringed(centred(scaled(tooth, 0.9, 1.2))), { line: 0.08 }),
  exhibit('Spine', spine, BONE),
  exhibit('Rib Cage', scaled(ribCage, 0.84, 0.92), BONE),
  exhibit('Pelvis', pelvis, BONE),
  exhibit('Upper Arm Bone', upperArmBone, BONE),
  exhibit('Forearm Bones', twin(10, 0.8, 0.7, 0.75), BONE),
  exhibit('Hand Bones', handBones, BONE),
  exhibit('Thigh Bone', thighBone, BONE),
  exhibit('Shin Bones', [moved(shaft(15, 1.6, 2.2), 0, 0.8), moved(shaft(14.4, 0.6, 2), 0.6, -1.5)], BONE),
  exhibit('Foot Bones', footBones, BONE),
  exhibit('Bone Fragments', fragments, BONE),
  exhibit('Animal Skull', animalSkull, BONE),
  exhibit('Shallow Grave', grave, { line: 0.7 }),
)
