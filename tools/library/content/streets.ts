import { customColor } from '../../../src/kavri/tenum'
import type { Listing } from '../catalog'
import { folder } from '../catalog'
import { band, flat, pair, rect } from '../figures'
import type { Order } from '../orders'
import { recorded, type Thumbnail } from '../recorded'

const STRAIGHT = '-900,0 900,0'
const { streetFill_paved, streetFill_gravel, streetFill_dirt, grass } = customColor
const [PAVED, GRAVEL, DIRT, GRASS] = [streetFill_paved, streetFill_gravel, streetFill_dirt, grass].map(flat)
/** Paler than what crosses the street. */
const STREET_LINES = flat('#9E9E9E')

type Street = Omit<Extract<Order, { kind: 'street' }>, 'kind' | 'axis'>

/** The surface belongs to the layer, not to the street: the thumbnail gets a strip in its place. */
function street(name: string, order: Street, width: number, more: Listing & Thumbnail = {}, surface = PAVED) {
  const half = width * 1.05
  const shown = { left: -half, right: half, bottom: -width / 2, top: width / 2 }
  const backdrop = [band(STRAIGHT, width, surface), more.backdrop]
  return recorded(name, { kind: 'street', axis: 'M-900,0L900,0', ...order }, { ...more, shown, backdrop })
}

const curved = recorded(
  'Curved Street',
  { kind: 'street', axis: 'M-600,-150A900,900 0 0 0 600,-150', lanes: 2 },
  { backdrop: band('-600,-150 0,386.66,900 600,-150', 288, PAVED) },
)

export const streets = folder(
  'Streets',
  { collection: 'Streets' },
  street('Straight Street', { lanes: 2 }, 288, { file: 'Paved_1' }),
  curved,
  street('One-Way Street', { lanes: 2, isOneWay: true }, 288, {
    tip: 'All its lanes run the same way. Lane Markers has arrows for them.',
  }),
  street('Four-Lane Street', { lanes: 4, centreLine: 'doublesolid' }, 576),
  street('Turn-Lane Street', { lanes: 2, divider: '2way' }, 432),
  street('Divided Street', { lanes: 4, divider: 'grass' }, 720, {
    backdrop: band(STRAIGHT, 144, GRASS),
  }),
  street('Gravel Road', { lanes: 2, surface: 'gravel' }, 288, { file: 'Gravel_Road_1' }, GRAVEL),
  street('Dirt Road', { lanes: 2, surface: 'dirt' }, 288, { file: 'Dirt_Road_1' }, DIRT),
  recorded(
    'Crosswalk',
    { kind: 'crosswalk', axis: 'M-144,0L144,0' },
    {
      backdrop: [
        rect(0, 0, 288, 200, 0, PAVED),
        pair(rect(142, 0, 4, 200, 0, STREET_LINES)),
        [-74, 74].map((y) => rect(0, y, 4, 40, 0, STREET_LINES)),
      ],
    },
  ),
)
