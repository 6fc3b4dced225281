import type { Listing } from '../catalog'
import { folder } from '../catalog'
import { arrow, BLACK, band, flat } from '../figures'
import type { Order } from '../orders'
import { recorded, type Thumbnail } from '../recorded'

const STRAIGHT = '-900,0 900,0'
const ASPHALT = flat('#E4E4E4')

type Street = Omit<Extract<Order, { kind: 'street' }>, 'kind' | 'axis'>

/** The surface belongs to the layer, not to the street: the thumbnail gets a strip in its place. */
function street(
  name: string,
  order: Street,
  width: number,
  more: Listing & Thumbnail = {},
  surface = ASPHALT,
) {
  const half = width * 1.05
  const shown = { left: -half, right: half, bottom: -width / 2, top: width / 2 }
  const backdrop = [band(STRAIGHT, width, surface), more.backdrop]
  return recorded(name, { kind: 'street', axis: 'M-900,0L900,0', ...order }, { ...more, shown, backdrop })
}

const curved = recorded(
  'Curved Street',
  { kind: 'street', axis: 'M-600,-150A900,900 0 0 0 600,-150', lanes: 2 },
  { backdrop: band('-600,-150 0,386.66,900 600,-150', 288, ASPHALT) },
)

const oneWay = [72, -72].map((y) => arrow(`-200,${y} 200,${y}`, 24, 90, BLACK))

export const streets = folder(
  'Streets',
  { collection: 'Streets' },
  street('Straight Street', { lanes: 2 }, 288, { file: 'Paved_1' }),
  curved,
  street('One-Way Street', { lanes: 2, isOneWay: true }, 288, { backdrop: oneWay }),
  street('Four-Lane Street', { lanes: 4, centreLine: 'doublesolid' }, 576),
  street('Turn-Lane Street', { lanes: 2, divider: '2way' }, 432),
  street('Divided Street', { lanes: 4, divider: 'grass' }, 720, {
    backdrop: band(STRAIGHT, 144, flat('#4DBD33')),
  }),
  street('Gravel Road', { lanes: 2, surface: 'gravel' }, 288, { file: 'Gravel_Road_1' }, flat('#C8C4BC')),
  street('Dirt Road', { lanes: 2, surface: 'dirt' }, 288, { file: 'Dirt_Road_1' }, flat('#D2B48C')),
  recorded(
    'Crosswalk',
    { kind: 'crosswalk', axis: 'M-144,0L144,0' },
    { backdrop: band('0,-72 0,72', 288, ASPHALT) },
  ),
)
