/** Small figures from the side that signs and signals show, each about its middle. */
import { blob, box, centred, circle, merged, rod, type Style, shape } from '../figures'

/** 40 high, walking to the left. */
export const walker = (style: Style) =>
  centred([
    circle(-2, 36.4, 3.5, style),
    rod('-1,31.5 1,16', 7, style),
    rod('-1,29.5 -5.6,22.4,2 -11.6,19', 2.8, style),
    rod('0,30 7,26,2 8.6,17.6', 2.8, style),
    rod('0,19 -5,10,3 -8,0', 3.8, style),
    rod('1.4,19 4,9.6,3 11,1', 3.8, style),
  ])

/** 44 long, leaping to the left. */
export const leapingDeer = (style: Style) =>
  centred([
    blob(
      '-21,25,0.6 -15,29.6 -11,28 -8,22 2,20 13,19 16,21,0 15.6,14 12,9.6 2,11 -9,11.6 -13,17 -15,24',
      style,
    ),
    rod('-9,14 -18,14.4,1 -16,8', 2, style),
    rod('11,14 14,7,2 22,0', 2.4, style),
    rod('9,13 10,5.6,2 17,-1.4', 2, style),
    rod('-14,28 -12,34,3 -7,37', 1.2, style),
    rod('-12.6,32.6 -15,37.6', 1.1, style),
    rod('-10.4,35 -11,39.4', 1.1, style),
    rod('-13,28 -8.4,30', 1.8, style),
  ])

/** From behind, 24 wide. */
export const carFromBehind = (style: Style) =>
  centred([
    merged(
      shape('-12,4,1 -12,12,2 -9.6,13 -7.4,20,2 7.4,20,2 9.6,13 12,12,2 12,4,1', style),
      shape('-7.4,13 -6,18 6,18 7.4,13'),
    ),
    box(-11, 0, -6.6, 4.4, 1, style),
    box(6.6, 0, 11, 4.4, 1, style),
  ])
