import type { StripePattern } from '../../kavri/tenum'
import { buildings } from './buildings'
import { bodies, freewayExit, parkingGarage, places, railroadCrossing } from './places'

/** A template that comes with the program. Lengths in feet, y upwards. */
export interface BuiltInTemplate {
  groupName: string
  name: string
  description: string
  keywords: string
  /** As `drawStreets` in `layouts.testing.ts` reads them. */
  streets?: string[]
  /** The pattern of the middle stripe, for the streets in their order; the usual one is dashed. */
  centreLines?: StripePattern[]
  /** Each from one point to another: x, y, x, y. */
  crosswalks?: number[][]
  /** Rows of parking stalls, on the left of their lines; a fifth number is the width of each stall. */
  stalls?: number[][]
  /** What is no street, the lowest first: opposite corners and the colour. */
  grounds?: string[]
  /** Symbols on the ground that follow a line: its path data, and after a bar a width of their own. */
  lines?: Record<string, string[]>
  /** Symbols on the ground; they are placed as the others are. */
  markings?: Record<string, string[]>
  /** As `wallsAround` reads them. */
  rooms?: string[]
  /**
   * Kind, inches and place, which is near its wall, of a doorway, door, french, sliding or garage door or window. A door
   * also has the sides of its hinge and to which it opens: "door 36 12,4 SE".
   */
  openings?: string[]
  /** The middle of a counter top from point to point, and after a bar its depth when that isn't 24 inches. */
  counters?: string[]
  /** From the lowest tread to the highest, x, y, x, y, and the width. */
  stairs?: number[][]
  /** By the file name in the library: the middle of the back, and the side to which that looks, as in "3,8 N". */
  symbols?: Record<string, string[]>
}

/** The file names of the symbols that the template shows. */
export const symbolsIn = ({ lines, markings, symbols }: BuiltInTemplate) =>
  Object.keys({ ...lines, ...markings, ...symbols })

export type Template = Omit<BuiltInTemplate, 'groupName'>

const ring = (radius: number) =>
  `M${radius},0 A${radius},${radius} 0 0 1 -${radius},0 A${radius},${radius} 0 0 1 ${radius},0 Z`

const roads: Template[] = [
  {
    name: 'Straight Road, Two Lanes',
    description: 'One lane each way, with shoulders.',
    keywords: 'undivided, rural, street',
    streets: ['M-75,0 L75,0 | shoulders'],
  },
  {
    name: 'Straight Road, Four Lanes',
    description: 'Two lanes each way.',
    keywords: 'undivided, arterial, street',
    streets: ['M-90,0 L90,0 | lanes 4'],
    centreLines: ['doublesolid'],
  },
  {
    name: 'Center Turn Lane',
    description: 'Two lanes each way and a two-way left turn lane.',
    keywords: 'five lanes, straight, arterial, street',
    streets: ['M-90,0 L90,0 | lanes 4 | turn'],
  },
  {
    name: 'Curved Road',
    description: 'Two lanes with shoulders, in a bend of 120 ft radius.',
    keywords: 'curve, bend, rural, run off',
    streets: ['M-80,-120 L-80,-80 A120,120 0 0 0 40,40 L80,40 | shoulders'],
    centreLines: ['doublesolid'],
  },
  {
    name: 'Winding Road',
    description: 'Two lanes in an S-curve.',
    keywords: 'curve, reverse, bend, rural',
    streets: ['M-120,-40 L-80,-40 A100,100 0 0 1 0,0 A100,100 0 0 0 80,40 L120,40'],
  },
]

const intersections: Template[] = [
  {
    name: 'T Intersection',
    description: 'A two-lane street ends at another.',
    keywords: 'tee, three-way, junction, side street',
    streets: ['M-75,0 L75,0', 'M0,-90 L0,0'],
  },
  {
    name: 'Four-Way Intersection',
    description: 'Two streets of two lanes cross at right angles.',
    keywords: 'crossing, crossroads, junction',
    streets: ['M-75,0 L75,0', 'M0,-75 L0,75'],
  },
  {
    name: 'Four-Way with Crosswalks',
    description: 'Two streets of four lanes, with a crosswalk on each arm.',
    keywords: 'crossing, signal, urban, pedestrian, junction',
    streets: ['M-100,0 L100,0 | lanes 4', 'M0,-100 L0,100 | lanes 4'],
    centreLines: ['doublesolid', 'doublesolid'],
    crosswalks: [
      [-30.5, -24, -30.5, 24],
      [30.5, -24, 30.5, 24],
      [-24, -30.5, 24, -30.5],
      [-24, 30.5, 24, 30.5],
    ],
  },
  {
    name: 'Skewed Intersection',
    description: 'Two streets of two lanes cross at 60°.',
    keywords: 'crossing, angle, oblique, junction',
    streets: ['M-85,0 L85,0', 'M-42.5,-73.612 L42.5,73.612'],
  },
  {
    name: 'Left Turn Bays',
    description: 'A divided street with a left turn bay on each approach.',
    keywords: 'crossing, turn lane, pocket, median, junction',
    streets: [
      'M-170,0 L0,0 | lanes 4 | wide | bay 4 12',
      'M170,0 L0,0 | lanes 4 | wide | bay 4 12',
      'M0,-110 L0,110',
    ],
  },
  {
    name: 'Right Turn Bay',
    description: 'A side street with a right turn bay ends at a street of four lanes.',
    keywords: 'tee, turn lane, pocket, junction',
    streets: ['M-90,0 L90,0 | lanes 4', 'M0,-150 L0,0 | bay 3 -12'],
    centreLines: ['doublesolid', 'doublesolid'],
  },
  {
    name: 'Roundabout',
    description: 'One circulating lane and four arms.',
    keywords: 'circle, rotary, junction',
    streets: [`${ring(45)} | lanes 1`, 'M110,0 L45,0', 'M0,110 L0,45', 'M-110,0 L-45,0', 'M0,-110 L0,-45'],
  },
]

const highways: Template[] = [
  {
    name: 'Divided Highway',
    description: 'Two lanes each way, with a grass median and shoulders.',
    keywords: 'freeway, interstate, motorway, straight',
    streets: ['M-120,0 L120,0 | lanes 4 | grass | shoulders'],
  },
  {
    name: 'Entrance Ramp',
    description: 'A ramp merges into a divided highway.',
    keywords: 'on-ramp, merge, freeway, interstate',
    streets: ['M-170,0 L170,0 | lanes 4 | grass', 'M-136,-107 A400,400 0 0 0 110,-22.5 | lanes 1'],
  },
  {
    name: 'Overpass',
    description: 'A two-lane street passes over a divided highway.',
    keywords: 'bridge, underpass, freeway, interstate',
    streets: ['M-120,0 L120,0 | lanes 4 | grass', 'M0,-110 L0,110 | over 0,0'],
  },
]

const parking: Template[] = [
  {
    name: 'Parking Lot',
    description: 'Two aisles with four rows of stalls, beside a street.',
    keywords: 'car park, private property, stalls, aisle',
    streets: ['M-100,-80 L-100,80', 'M-100,30 L-68,30', 'M-100,-30 L-68,-30'],
    centreLines: ['singledash', 'invisible', 'invisible'],
    stalls: [
      [68.1, 60, -68, 60],
      [-68, 0, 68.1, 0],
      [68.1, 0, -68, 0],
      [-68, -60, 68.1, -60],
    ],
  },
]

export const builtInTemplates: BuiltInTemplate[] = Object.entries({
  Roads: [...roads, railroadCrossing],
  Intersections: intersections,
  Highways: [...highways, freewayExit],
  Parking: [...parking, parkingGarage],
  Buildings: buildings,
  Places: places,
  People: bodies,
}).flatMap(([groupName, templates]) => templates.map((template) => ({ groupName, ...template })))
