import { customColor } from '../../../src/kavri/tenum'
import { folder, type Listing } from '../catalog'
import {
  BLACK,
  band,
  both,
  box,
  circle,
  type Drawing,
  flat,
  line,
  MAIN,
  moved,
  pair,
  rect,
  STEEL,
  scaled,
  shape,
  spread,
} from '../figures'
import { cluster, drawingMarkup } from '../markup'
import type { Order } from '../orders'
import { bicycleMark } from '../parts/pictograms'
import { recorded, type Thumbnail } from '../recorded'

const STRAIGHT = '-900,0 900,0'
const { streetFill_paved, streetFill_gravel, streetFill_dirt, grass } = customColor
const [PAVED, GRAVEL, DIRT, GRASS] = [streetFill_paved, streetFill_gravel, streetFill_dirt, grass].map(flat)
/** Paler than what crosses the street. */
const STREET_LINES = flat('#9E9E9E')
const MEDIAN = flat('#D9D9D9')
const PALE = { fill: streetFill_paved, stroke: '#9E9E9E' }

type Street = Omit<Extract<Order, { kind: 'street' }>, 'kind' | 'axis'>

/** The surface belongs to the layer, not to the street: the thumbnail gets a strip in its place. */
function street(name: string, order: Street, width: number, more: Listing & Thumbnail = {}, surface = PAVED) {
  const half = Math.min(width * 1.05, 900)
  const shown = { left: -half, right: half, bottom: -width / 2, top: width / 2 }
  const backdrop = [band(STRAIGHT, width, surface), more.backdrop]
  return recorded(name, { kind: 'street', axis: 'M-900,0L900,0', ...order }, { shown, ...more, backdrop })
}

/** What lies along both sides, beyond the distance from the axis. */
const beside = (from: number, to: number, style = GRASS) => both(box(-900, from, 900, to, 0, style))

const curved = recorded(
  'Curved Street',
  { kind: 'street', axis: 'M-600,-150A900,900 0 0 0 600,-150', lanes: 2 },
  { backdrop: band('-600,-150 0,386.66,900 600,-150', 288, PAVED) },
)

const roundabout = recorded(
  'Roundabout, One Lane',
  { kind: 'street', axis: 'M648,0A648,648 0 0 1 -648,0A648,648 0 0 1 648,0Z', lanes: 1, isOneWay: true },
  {
    backdrop: [
      rect(0, 0, 2000, 288, 0, PALE),
      rect(0, 0, 288, 1600, 0, PALE),
      circle(0, 0, 720, PAVED),
      circle(0, 0, 576, GRASS),
    ],
  },
)

const ramp = recorded(
  'Exit Ramp',
  {
    kind: 'street',
    axis: 'M-720,-100L-240,-100A2400,2400 0 0 1 720,100',
    lanes: 1,
    isOneWay: true,
    atBothSides: 'shoulder',
  },
  {
    backdrop: [
      rect(0, -400, 1440, 288, 0, PALE),
      spread(-600, 600, 6, (x) => rect(x, -400, 120, 8, 0, STREET_LINES)),
    ],
  },
)

function crosswalk(name: string, type?: 'vertical' | 'ladder') {
  const backdrop = [
    rect(0, 0, 288, 200, 0, PAVED),
    pair(rect(142, 0, 4, 200, 0, STREET_LINES)),
    [-74, 74].map((y) => rect(0, y, 4, 40, 0, STREET_LINES)),
  ]
  return recorded(name, { kind: 'crosswalk', axis: 'M-144,0L144,0', type }, { backdrop })
}

/** Lies over the edge of a street, or at its end. */
function patch(name: string, drawing: Drawing, more: Listing & Thumbnail = {}) {
  const style = { fill: streetFill_paved, stroke: '#000000', 'stroke-width': 4 }
  return recorded(
    name,
    { kind: 'bare', markup: cluster(undefined, style, {}, drawingMarkup(drawing, 4)) },
    more,
  )
}

/** Where the patch joins the street it has no line, and covers that of the street. */
const SURFACE = { stroke: 'none' }
const BULB = 'M-750,144L-384,144A576,576 0 1 0 -384,-144L-750,-144'
const ROADSIDE = { collection: 'Streets|RoadwayRoadside' }

export const streets = folder(
  'Streets',
  { collection: 'Streets' },
  street('Straight Street', { lanes: 2 }, 288, { file: 'Paved_1', tip: 'Streets join where they meet.' }),
  curved,
  street('One-Way Street', { lanes: 2, isOneWay: true }, 288, {
    tip: 'All its lanes run the same way. Lane Markers has arrows for them.',
  }),
  street('Four-Lane Street', { lanes: 4, centreLine: 'doublesolid' }, 576),
  street('Turn-Lane Street', { lanes: 2, divider: '2way' }, 432),
  street('Divided Street', { lanes: 4, divider: 'grass' }, 720, { backdrop: band(STRAIGHT, 144, GRASS) }),
  roundabout,
  street('Highway with Shoulders', { lanes: 2, atBothSides: 'shoulder' }, 432, {
    shown: { left: -560, right: 560, bottom: -280, top: 280 },
    backdrop: beside(216, 280),
  }),
  street('Freeway', { lanes: 6, divider: 'wide', atBothSides: 'shoulder' }, 1296, {
    shown: { left: -900, right: 900, bottom: -720, top: 720 },
    backdrop: [band(STRAIGHT, 288, MEDIAN), beside(648, 720)],
  }),
  ramp,
  street('Bike-Lane Street', { lanes: 2, atBothSides: 'bikeLane' }, 432, {
    backdrop: [
      beside(144, 216, flat('#A9CDEB')),
      both([-220, 0, 220].map((x) => moved(scaled(bicycleMark(BLACK), 1.6), x, 180))),
    ],
  }),
  street('Alley', { lanes: 1 }, 144, {
    shown: { left: -220, right: 220, bottom: -110, top: 110 },
    backdrop: beside(76, 110, MEDIAN),
  }),
  street('Gravel Road', { lanes: 2, surface: 'gravel' }, 288, { file: 'Gravel_Road_1' }, GRAVEL),
  street('Dirt Road', { lanes: 2, surface: 'dirt' }, 288, { file: 'Dirt_Road_1' }, DIRT),
  patch(
    'Driveway',
    [
      shape('-180,-60 110,-60,50 180,-96 190,-96 190,96 180,96 110,60,50 -180,60', SURFACE),
      both(line('-180,60 110,60,50 180,96', MAIN)),
    ],
    { ...ROADSIDE, backdrop: [rect(296, 0, 240, 340, 0, PALE), rect(320, 0, 6, 120, 0, STREET_LINES)] },
  ),
  patch('Cul-de-Sac', [
    { d: `${BULB}Z`, style: SURFACE },
    { d: BULB, style: { fill: 'transparent' } },
  ]),
  crosswalk('Crosswalk'),
  crosswalk('Zebra Crosswalk', 'vertical'),
  crosswalk('Ladder Crosswalk', 'ladder'),
  patch('Bridge', both(band('-360,160 -300,138 300,138 360,160', 14, STEEL)), {
    ...ROADSIDE,
    backdrop: [box(-200, -230, 200, 230, 0, flat('#A9D8EF')), rect(0, 0, 720, 264, 0, PALE)],
  }),
)
