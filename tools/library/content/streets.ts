import { customColor } from '../../../src/kavri/tenum'
import { folder, type Listing } from '../catalog'
import {
  BLACK,
  band,
  both,
  DARK,
  type Drawing,
  flat,
  line,
  MAIN,
  moved,
  pair,
  rect,
  ring,
  scaled,
  shape,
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

type Street = Omit<Extract<Order, { kind: 'street' }>, 'kind' | 'axis'>

/** The surface belongs to the layer, not to the street: the thumbnail gets a strip in its place. */
function street(name: string, order: Street, width: number, more: Listing & Thumbnail = {}, surface = PAVED) {
  const half = Math.min(width * 1.05, 900)
  const shown = { left: -half, right: half, bottom: -width / 2, top: width / 2 }
  const backdrop = [band(STRAIGHT, width, surface), more.backdrop]
  return recorded(name, { kind: 'street', axis: 'M-900,0L900,0', ...order }, { shown, ...more, backdrop })
}

const curved = recorded(
  'Curved Street',
  { kind: 'street', axis: 'M-600,-150A900,900 0 0 0 600,-150', lanes: 2 },
  { backdrop: band('-600,-150 0,386.66,900 600,-150', 288, PAVED) },
)

const roundabout = recorded(
  'Roundabout, One Lane',
  { kind: 'street', axis: 'M648,0A648,648 0 0 1 -648,0A648,648 0 0 1 648,0Z', lanes: 1, isOneWay: true },
  {
    backdrop: ring(720, 576, PAVED),
  },
)

const ramp = recorded('Exit Ramp', {
  kind: 'street',
  axis: 'M-720,-100L-240,-100A2400,2400 0 0 1 720,100',
  lanes: 1,
  isOneWay: true,
  atBothSides: 'shoulder',
})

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
  street('Highway with Shoulders', { lanes: 2, atBothSides: 'shoulder' }, 432),
  street('Freeway', { lanes: 6, divider: 'wide', atBothSides: 'shoulder' }, 1296),
  ramp,
  street('Bike-Lane Street', { lanes: 2, atBothSides: 'bikeLane' }, 432, {
    backdrop: both([-220, 0, 220].map((x) => moved(scaled(bicycleMark(BLACK), 1.6), x, 180))),
  }),
  street('Alley', { lanes: 1 }, 144, {
    shown: { left: -220, right: 220, bottom: -110, top: 110 },
  }),
  street('Gravel Road', { lanes: 2, surface: 'gravel' }, 288, { file: 'Gravel_Road_1' }, GRAVEL),
  street('Dirt Road', { lanes: 2, surface: 'dirt' }, 288, { file: 'Dirt_Road_1' }, DIRT),
  patch(
    'Driveway',
    [
      shape('-180,-60 110,-60,50 180,-96 190,-96 190,96 180,96 110,60,50 -180,60', SURFACE),
      both(line('-180,60 110,60,50 180,96', MAIN)),
    ],
    ROADSIDE,
  ),
  patch('Cul-de-Sac', [
    { d: `${BULB}Z`, style: SURFACE },
    { d: BULB, style: { fill: 'transparent' } },
  ]),
  crosswalk('Crosswalk'),
  crosswalk('Zebra Crosswalk', 'vertical'),
  crosswalk('Ladder Crosswalk', 'ladder'),
  patch('Bridge', both(band('-360,160 -300,138 300,138 360,160', 14, DARK)), ROADSIDE),
)
