/** Outlines on which injuries are marked. Heads are larger than life, so that a mark fits on them. */
import { folder } from '../../catalog'
import {
  blob,
  both,
  circle,
  curve,
  DARK,
  DETAIL,
  type Drawing,
  flippedX,
  line,
  MAIN,
  merged,
  moved,
  oval,
  pair,
  polar,
  rect,
  rod,
  scaled,
  segment,
  tapered,
  times,
  turned,
} from '../../figures'
import { aboutX, aboutY, type Corners, readCorners } from '../../outline'
import { along, drawingOf } from '../../parts/body'
import { joined } from '../../parts/joined'
import { symbol } from '../../symbols'
import { baby } from './poses'

/** The fingers of an open hand from their knuckles to the tips, and the thumb. Its wrist is at the origin. */
const FINGERS = [
  '3.2,1.3 7,2.4',
  '3.4,0.4 7.8,0.7',
  '3.3,-0.5 7.4,-1',
  '3,-1.4 6.2,-2.5',
  '0.9,0.9 2.4,2.5 4.2,3.4',
]

export const openHand = joined(
  blob('-1,1.2,0 0.8,1.5 3.6,1.9 4,0 3.4,-2 0.8,-1.5 -1,-1.2,0'),
  FINGERS.map((finger) => rod(finger, 1, MAIN)),
)

export const fingernails = FINGERS.map((finger) => {
  const [from, tip] = readCorners(finger).slice(-2)
  return along([tip[0], tip[1]], [2 * tip[0] - from[0], 2 * tip[1] - from[1]], () =>
    oval(-0.4, 0, 0.7, 0.5, DETAIL),
  )
})

/** A bare foot from above, its heel at the origin: right or left, as it is mirrored. */
const sole = blob('0,0 0.2,1.3 3,1.2 6.4,1.9 8.4,1.6 8.8,0 7.6,-1.8 5,-1.7 2.4,-1.2 0.2,-1.2')

const TOES = [
  [9.3, 1.2, 0.85],
  [9.4, 0.05, 0.55],
  [9, -0.75, 0.5],
  [8.5, -1.4, 0.46],
  [7.8, -1.95, 0.42],
] as const

/** Backs are grey, or a thumbnail wouldn't tell them from fronts. */
const chart = (name: string, line: number, ...drawing: Drawing[]) =>
  symbol(name, drawing, { line, paint: name.endsWith('Back') ? '#CBD3D7' : undefined })

const fingers = merged(
  ['14.5,25.4 14.7,22.6', '15.4,25.6 15.8,22.6', '16.3,26 16.8,23.2'].map((gap) => curve(gap)),
)
const ears = pair(oval(4.2, 63.6, 1.6, 3))
const head = blob(aboutY('0,69 4,69 4.6,63 3.6,59.6 2,57.8 2,55 0,55'))
const trunk = blob(
  aboutY(
    '0,58 2,57.8 2.5,55.6 9.4,54.6 10.6,47 11.6,41 14.4,35 15.6,29.4 18.6,26.4 18.6,24.6 17.2,25.4 17.4,22 15.4,20.8 14,22 13.4,27 12.8,31 9.8,37 8.4,43 7,50,0 6.4,44 6.2,40 7.8,35 7.4,27 5.4,19 6.4,13 4,4.6 6.2,0.6 5,-0.6 2,-0.2 2,5 1.2,13 1.6,19 0.4,26 0,32.4,0',
  ),
)
const adult = [ears, joined(head, trunk), pair(fingers)]

const face = [
  pair(circle(1.7, 64.2, 0.35), segment(0.9, 65.4, 2.5, 65.4)),
  curve('0.2,64 0.9,62.4 -0.5,62.4'),
  segment(-1.2, 60.8, 1.2, 60.8),
]

const spine = segment(0, 56, 0, 37)
const behind = [
  spine,
  pair(curve('2,52 2,47 5,46.4'), curve('0,36.6 0,31 3,30.6 6.4,32.4'), curve('2.4,2.4 3.2,1.4 4,2.4')),
]

const woman = [
  moved(ears, 0, -4.8),
  joined(
    moved(head, 0, -4.8),
    blob(
      aboutY(
        '0,53.4 1.8,53.4 2.2,51.4 8,50.2 9.4,44 10.4,38 13.2,32.4 14.6,27.4 17.4,24.4 17.2,22.8 16,23.6 16.2,20.4 14.4,19.4 13,20.4 12.4,25 11.6,29 9,34.6 7.6,40 6.4,46,0 5.8,42 4.6,37.6 8.4,31.4 8,25 5.6,17.6 6,12 3.6,4.4 5.6,0.6 4.6,-0.5 1.8,-0.2 1.8,4.8 1.2,12 1.4,17.6 0.5,25 0,29.6,0',
      ),
    ),
  ),
]

/** A fine line: whatever is heavier looks like a wound. */
const navel = (y: number) => segment(0, y - 0.4, 0, y + 0.4)

/** The adult's body under a larger head. */
const child = (...marks: Drawing[]) => {
  const above = (drawing: Drawing) => moved(scaled(moved(drawing, 0, -57), 0.78), 0, 33)
  return [above(ears), joined(scaled(trunk, 0.6), above(head)), scaled(pair(fingers), 0.6), above(marks)]
}

const infant = (isFaceUp: boolean, ...marks: Drawing[]) =>
  turned(scaled([joined(drawingOf(baby([], [], isFaceUp))), marks], 0.4), 90)
const infantFace = [
  both(circle(70, 2.8, 0.7, DARK)),
  segment(64.4, -1.8, 64.4, 1.8),
  curve('69,0.4 67.4,1 67.4,-0.8'),
]

const adultSide = [
  blob(
    '0,69.4 4.4,69 5,65 4.6,64.2 6.8,62.4,0.5 5,61.8 5.2,60.4 4.6,58.6 1.6,58.4 2,55.6 7,51 7,45 6,41 7,35 8.4,27 7.6,20 8.4,13 7.6,4.6 10.6,2.6 14.4,1.4 14,-0.2 3.4,-0.2 4,5 2.2,13 3.4,20 2,27 0.4,30,0 -1,26 -2.6,19 -4,12 -4.6,4.4 -1.4,2.6 2,1.2 1.6,-0.2 -9.6,-0.2 -8.6,5 -9.8,13 -7,20 -7.6,27 -8,34 -5.2,40 -4,43 -7.4,50 -5.4,55.4 -2.4,57.4 -5,60 -5.8,65 -4.4,69',
  ),
  tapered('-0.8,54 -0.6,49 0,41 2.6,33 4.6,27 5.4,23.6', [3, 5.6, 4.2, 3, 3.6, 2.2]),
  oval(-0.6, 63.4, 1.7, 3, DETAIL),
  segment(3.2, 64.4, 4, 64.4),
  segment(3.6, 60.8, 5, 60.8),
]

const skull = [
  blob(aboutY('4.8,13,0 4.6,4.6 7,2.6 11,1.6 11,0,0')),
  pair(blob('7.4,21 10,22.6 10.2,18.6 8.8,14 7.2,15')),
  blob(aboutY('0,30.6 5,30.4 9,27 8.6,19 7.8,12.6 4.4,7.2 0,6.6')),
]

const headFront = [
  skull,
  pair(
    blob('1.6,19.4,0 3.5,21 5.4,19.4,0 3.5,18.2', DETAIL),
    circle(3.5, 19.5, 0.6),
    curve('1.5,21.8 3.6,23.2 6,21.6'),
    curve('0.8,19.6 0.9,16 2,14.8 0,14.2'),
    curve('1,1.4 5,2 10,1'),
  ),
  curve('-2.8,11.4 -0.8,12.4 0,11.8 0.8,12.4 2.8,11.4'),
  curve('-2.8,11.4 0,9.6 2.8,11.4'),
]

/** @param neck Where it ends, from the throat to the nape. */
export const headSide = (neck: Corners = '6,0,0 -10,0,0') => [
  blob([
    ...readCorners(
      '0,30.4 8,30 10.6,24 9.8,20.4 13.6,16,0.8 10.8,15.2 11.8,13.6 10.6,13 11.4,11.8 10.2,10.8 10.6,7.6 6,7.8 3.2,6.4 3.6,2',
    ),
    ...readCorners(neck),
    ...readCorners('-7.4,5 -7.4,10 -11.6,14 -12.4,25 -7,30.4'),
  ]),
  blob('-3.6,20 -1,21.6 0.6,19.6 -0.6,16.4 -2,14 -2.8,15', DETAIL),
  curve('-1.4,13 0,9.4 5,7.8'),
  curve('8.8,18.6 6.4,19.2 8.6,20.2'),
  curve('5.6,21.8 7.4,23 9.4,22'),
  segment(8, 13, 10.6, 13),
]

/** Seen from below the raised chin. */
const neck = [
  blob(aboutY('0,17 6.8,16 6,9 7.4,4.6 12,3.2,0 12,0,0')),
  pair(blob('7.4,15 9.8,15.6 10.4,18.4 8.4,20')),
  blob(aboutY('0,24 5,24 8.4,21 8.2,16 4.6,11.6 0,11')),
  curve('-3.2,16.4 0,15 3.2,16.4'),
  curve('-3.2,16.4 0,17.6 3.2,16.4'),
  blob(aboutY('0,21.8 1.6,21.2 2.2,19.8 0,18.8'), DETAIL),
  pair(oval(0.9, 20, 0.9, 0.6, DARK), segment(2.8, 22.4, 5.2, 22.2)),
  pair(curve('5.6,11 4,6 0.9,2.6'), curve('0.9,2 5,3 11,1.4')),
  curve('-1.3,8.4 0,6.2 1.3,8.4'),
]

const inPair = (drawing: Drawing, apart: number, size: number) =>
  pair(moved(scaled(turned(drawing, 90), size), apart))

const palm = ['0.6,0.6 2,0.7 2.6,1.9', '3,1.5 2,0 2.4,-1.8', '1.8,1.6 1.6,0 0.2,-1'].map((crease) =>
  curve(crease),
)
const knuckles = FINGERS.map((finger) => {
  const [[x1, y1], [x2, y2]] = readCorners(finger).slice(-2)
  return [0.2, 0.56].map((t) => {
    const [x, y] = [x1 + (x2 - x1) * t, y1 + (y2 - y1) * t]
    return segment(x, y - 0.25, x, y + 0.25)
  })
})
const toes = (nails: boolean) =>
  TOES.map(([x, y, r]) => [oval(x, y, 2.1 * r, 1.7 * r), nails && oval(x + r * 0.4, y, r * 0.9, r, DETAIL)])

const arch = times(16, (i) => {
  const t = Math.abs(i - 7.5) / 7.5
  const [x, y] = polar(1, 6 + (168 * i) / 15)
  const tooth = t > 0.6 ? rect(0, 0, 2.5, 2.2, 0.6) : rect(0, 0, 2, 1.5, 0.5)
  return moved(turned(tooth, (Math.atan2(y * 6.6, x * 9) * 180) / Math.PI), x * 6.6, 1.6 + y * 8.4)
})

export const bodyCharts = folder(
  'Body Charts',
  { collection: 'PersonBodilyInjury' },
  chart('Body Chart, Front', 0.5, adult, face, pair(curve('0.8,55 4,54.2 7.6,54.6')), navel(39.4)),
  chart('Body Chart, Back', 0.5, adult, behind),
  chart('Body Chart, Left Side', 0.5, flippedX(adultSide)),
  chart('Body Chart, Right Side', 0.5, adultSide),
  chart(
    'Female Chart, Front',
    0.5,
    woman,
    moved(face, 0, -4.8),
    pair(curve('0.8,42 3.4,40.4 5.4,43.4')),
    navel(35.4),
  ),
  chart('Female Chart, Back', 0.5, woman, oval(0, 61.6, 4.6, 3.4, DETAIL), scaled(behind, 1, 0.92)),
  chart('Child Chart, Front', 0.4, child(face), navel(23.6)),
  chart('Child Chart, Back', 0.4, child(), scaled(behind, 0.6)),
  chart(
    'Infant Chart',
    0.4,
    moved(infant(true, infantFace, segment(40.4, 0, 41.6, 0)), -9),
    moved(infant(false, segment(55, 0, 32, 0)), 9),
  ),
  chart('Head Chart, Front', 0.3, headFront),
  chart('Head Chart, Back', 0.3, skull, pair(curve('1.6,6.4 1.8,4 2.4,1'))),
  chart('Head Chart, Left Side', 0.3, flippedX(headSide())),
  chart('Head Chart, Right Side', 0.3, headSide()),
  chart(
    'Head Chart, Top',
    0.3,
    [1, -1].map((side) => blob(`-2,${8 * side} -1.6,${10.6 * side} 0.8,${10 * side} 1,${8 * side}`)),
    blob('9.4,1.8 13.6,0,0.8 9.4,-1.8'),
    blob(aboutX('11,0 10.4,4.4 5,8.4 -4,9.6 -10.4,7.4 -12,0')),
  ),
  chart('Neck Chart', 0.3, neck),
  chart('Hands Chart, Palms', 0.3, flippedX(inPair([openHand, palm], -8.4, 2.2))),
  chart('Hands Chart, Backs', 0.3, inPair([openHand, fingernails, knuckles], 9.4, 2.2)),
  chart('Feet Chart, Soles', 0.3, inPair([toes(false), sole], 5.4, 2.1)),
  chart(
    'Feet Chart, Tops',
    0.3,
    inPair(
      [
        toes(true),
        sole,
        oval(1.6, 0, 2.4, 1.9),
        ['4.4,0.7 7.4,1.1', '4.4,0 7.6,0', '4.2,-0.6 7,-0.9'].map((tendon) => line(tendon)),
      ],
      5.4,
      2.1,
    ),
  ),
  chart('Teeth Chart', 0.3, both(arch)),
)
