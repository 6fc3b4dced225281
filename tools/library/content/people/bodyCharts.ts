/** Outlines on which injuries are marked. Heads are larger than life, so that a mark fits on them. */
import { folder } from '../../catalog'
import {
  blob,
  circle,
  curve,
  DETAIL,
  type Drawing,
  flippedX,
  merged,
  oval,
  pair,
  segment,
  tapered,
} from '../../figures'
import { aboutX, aboutY } from '../../outline'
import { symbol } from '../../symbols'

const chart = (name: string, line: number, ...drawing: Drawing[]) => symbol(name, drawing, { line })

const fingers = merged(
  ['14.5,25.4 14.7,22.6', '15.4,25.6 15.8,22.6', '16.3,26 16.8,23.2'].map((gap) => curve(gap)),
)
const adult = [
  pair(oval(4.2, 63.6, 1.6, 3)),
  blob(
    aboutY(
      '0,69 4,69 4.6,63 3.6,59.6 2,57.8 2.5,55.6 9.4,54.6 10.6,47 11.6,41 14.4,35 15.6,29.4 18.6,26.4 18.6,24.6 17.2,25.4 17.4,22 15.4,20.8 14,22 13.4,27 12.8,31 9.8,37 8.4,43 7,50,0 6.4,44 6.2,40 7.8,35 7.4,27 5.4,19 6.4,13 4,4.6 6.2,0.6 5,-0.6 2,-0.2 2,5 1.2,13 1.6,19 0.4,26 0,32.4,0',
    ),
  ),
  pair(fingers),
]

const face = [
  pair(circle(1.7, 64.2, 0.35), segment(0.9, 65.4, 2.5, 65.4)),
  curve('0.2,64 0.9,62.4 -0.5,62.4'),
  segment(-1.2, 60.8, 1.2, 60.8),
]

const adultSide = [
  blob(
    '0,69.4 4.4,69 4.8,65 4.4,64.2 6.4,62.4,0.5 4.8,61.8 5,60.4 4.6,58.6 1.6,58.4 2,55.4 6,51 5.8,45 4.8,41 5.6,35 5,27 3.4,20 2.6,12 1.8,4.4 5,2.6 9,1.4 8.6,-0.2 -3.6,-0.2 -2.4,5 -4.8,13 -2.2,20 -5,27 -7.2,34 -4.6,40 -3,43 -6.4,50 -5,55.4 -2.4,57.4 -5,60 -5.8,65 -4.4,69',
  ),
  tapered('-0.8,54.6 -0.8,50 -1.2,42 0.6,34 1.4,27 1.8,25', [3, 5.4, 4, 2.8, 3.4, 2]),
  oval(-0.6, 63.4, 1.7, 3, DETAIL),
  segment(3.2, 64.4, 4, 64.4),
  segment(3.4, 60.8, 4.6, 60.8),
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

const headSide = [
  blob(
    '0,30.4 8,30 10.6,24 9.8,20.4 13.6,16,0.8 10.8,15.2 11.8,13.6 10.6,13 11.4,11.8 10.2,10.8 10.6,7.6 6,7.8 3.2,6.4 3.6,2 6,0,0 -10,0,0 -7.4,5 -7.4,10 -11.6,14 -12.4,25 -7,30.4',
  ),
  blob('-3.6,20 -1,21.6 0.6,19.6 -0.6,16.4 -2,14 -2.8,15', DETAIL),
  curve('-1.4,13 0,9.4 5,7.8'),
  curve('8.8,18.6 6.4,19.2 8.6,20.2'),
  curve('5.6,21.8 7.4,23 9.4,22'),
  segment(8, 13, 10.6, 13),
]

export const bodyCharts = folder(
  'Body Charts',
  { collection: 'PersonBodilyInjury' },
  chart(
    'Body Chart, Front',
    0.5,
    adult,
    face,
    pair(circle(3.8, 48.4, 0.5), curve('0.8,55 4,54.2 7.6,54.6')),
    circle(0, 39.4, 0.4),
  ),
  chart(
    'Body Chart, Back',
    0.5,
    adult,
    segment(0, 56, 0, 37),
    pair(curve('2,52 2,47 5,46.4'), curve('0,36.6 0,31 3,30.6 6.4,32.4'), curve('2.4,2.4 3.2,1.4 4,2.4')),
  ),
  chart('Body Chart, Left Side', 0.5, flippedX(adultSide)),
  chart('Body Chart, Right Side', 0.5, adultSide),
  chart('Head Chart, Front', 0.3, headFront),
  chart('Head Chart, Back', 0.3, skull, pair(curve('1.6,6.4 1.8,4 2.4,1'))),
  chart('Head Chart, Left Side', 0.3, flippedX(headSide)),
  chart('Head Chart, Right Side', 0.3, headSide),
  chart(
    'Head Chart, Top',
    0.3,
    [1, -1].map((side) => blob(`-2,${8 * side} -1.6,${10.6 * side} 0.8,${10 * side} 1,${8 * side}`)),
    blob('9.4,1.8 13.6,0,0.8 9.4,-1.8'),
    blob(aboutX('11,0 10.4,4.4 5,8.4 -4,9.6 -10.4,7.4 -12,0')),
  ),
)
