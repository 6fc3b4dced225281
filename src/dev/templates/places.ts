import type { Template } from './builtIn'

export const railroadCrossing: Template = {
  name: 'Railroad Crossing',
  description: 'A two-lane street crosses a track, with gates.',
  keywords: 'train, level crossing, grade crossing, railway',
  streets: ['M-90,0 L90,0'],
  centreLines: ['doublesolid'],
  lines: { Railroad_Tracks: ['M0,-60 L0,60'] },
  markings: { Railway_Marking: ['-55,-6 0', '55,6 180'], Stop_Bar: ['-20,-6 0', '20,6 0'] },
  symbols: { Railroad_Gate: ['-13,-8 90 16', '13,8 270 16'] },
}

export const freewayExit: Template = {
  name: 'Freeway Exit',
  description: 'A ramp leaves a divided highway and ends at the street that passes over it.',
  keywords: 'off-ramp, interchange, interstate, motorway',
  streets: [
    'M-170,0 L210,0 | lanes 4 | grass',
    'M170,-150 L170,80 | over 170,0',
    'M-150,-22.5 A400,400 0 0 0 -13.2,-46.6 L71.4,-77.4 A200,200 0 0 1 139.8,-89.5 L170,-89.5 | lanes 1',
  ],
}

export const parkingGarage: Template = {
  name: 'Parking Garage',
  description: 'A level with two aisles, a ramp, stairs and an elevator.',
  keywords: 'car park, parking structure, deck, stalls, floor plan',
  rooms: ['0,0 120,120', '-17.5,52 -0.5,68'],
  openings: ['doorway 240 12,0', 'door 36 -0.25,61 SW', 'door 36 -3,52 WS'],
  stalls: [
    [33, 0, 114, 0, 9],
    [96, 60, 24, 60, 9],
    [114, 120, 6, 120, 9],
  ],
  lines: { Concrete_Barrier: ['M24,60.5 L96,60.5 | 1', 'M24,77.5 L96,77.5 | 1'] },
  markings: { Straight_Arrow: ['60,69 0'] },
  symbols: {
    U_Shaped_Stairs: ['-12,55.2 0'],
    Elevator: ['-17.5,63.6 W'],
    Barrier_Arm: ['17.5,8 0 9', '6.5,8 180 9'],
    Column_Square: [51, 78].flatMap((x) => [15, 45, 105].map((y) => `${x},${y} 0`)),
  },
}

export const places: Template[] = [
  {
    name: 'Gas Station',
    description: 'Four pumps in front of a store, beside a street.',
    keywords: 'fuel, petrol, filling station, robbery, forecourt',
    grounds: ['-44,25 44,51 #E6E6E3'],
    streets: ['M-75,0 L75,0', 'M-56,25 L-56,0', 'M56,25 L56,0'],
    centreLines: ['singledash', 'invisible', 'invisible'],
    rooms: ['-20,97 20,117', '20.5,97 28.5,105', '20.5,105.5 28.5,108.5', '20.5,109 28.5,117'],
    openings: [
      'french 72 5,97 S',
      'window 72 -14,97',
      'window 72 -5,97',
      'door 36 24.5,97 WS',
      'door 30 28.75,107 SE',
      'door 36 20.25,113 SE',
    ],
    stalls: [[18, 88.5, -18, 88.5, 9]],
    counters: ['12,97 12,104 17,104'],
    symbols: {
      Fuel_Pump: ['-33,38 0', '-11,38 0', '11,38 0', '33,38 0'],
      Store_Shelves: ['-6,104 0 16', '-6,111 0 16'],
      Toilet: ['22,105 N'],
      Washbasin: ['28.5,102 E'],
    },
  },
  {
    name: 'Marina',
    description: 'A pier with slips on both sides, a boat ramp and an office.',
    keywords: 'harbor, dock, boat, waterfront, drowning',
    grounds: [
      '-80,0 80,140 #9CCBE6',
      '-4,-6 4,116 #C79F6B',
      ...[26, 56, 86].flatMap((y) => [`-34,${y} -4,${y + 4} #C79F6B`, `4,${y} 34,${y + 4} #C79F6B`]),
      '-40,116 40,124 #C79F6B',
    ],
    rooms: ['-44,-24 -24,-12'],
    openings: ['door 36 -30,-12 WN', 'window 48 -38,-12'],
    markings: { Boat_Ramp: ['58,-10 90'] },
    symbols: { Piling: [28, 58, 88].flatMap((y) => [`-35,${y} 0`, `35,${y} 0`]) },
  },
  {
    name: 'Airfield',
    description: 'A runway with a taxiway, an apron and hangars.',
    keywords: 'airport, airstrip, aircraft, plane crash',
    grounds: ['-250,-330 250,-215 #5A5F63'],
    lines: {
      Taxiway: ['M-800,0 L-800,-150 A50,50 0 0 1 -750,-200 L750,-200 A50,50 0 0 1 800,-150 L800,0 | 40'],
      Runway: ['M-900,0 L900,0 | 100'],
    },
    rooms: ['-240,-390 -160,-330', '-140,-390 -60,-330', '-40,-390 40,-330', '80,-370 140,-330'],
    openings: ['garage 720 -200,-330', 'garage 720 -100,-330', 'garage 720 0,-330', 'french 72 110,-330 N'],
    markings: { Runway_Threshold: ['-815,0 0', '815,0 180'] },
    symbols: { Windsock: ['300,-120 0'] },
  },
]

export const bodies: Template[] = [
  {
    name: 'Body Chart',
    description: 'Front, back and both sides of a body, to mark injuries on.',
    keywords: 'injury, wound, autopsy, assault, medical, anatomy',
    symbols: {
      Body_Chart_Front: ['0,0 0 - Front'],
      Body_Chart_Back: ['4,0 0 - Back'],
      Body_Chart_Left_Side: ['7.6,0 0 - Left'],
      Body_Chart_Right_Side: ['10.6,0 0 - Right'],
    },
  },
]
