import { directionOfTravel, streetLaneType, streetRegionType, stripePattern } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { UserSettings } from '../utility/UserSettings'
import { regionsOf, stripesOf } from './components'
import { layOut } from './layout'
import { createPattern } from './patternSections'
import type { Editable, RegionRecord, StreetComponent } from './records'
import { createRegion, createStripe, defaultDirection } from './regions'
import type { StreetHints } from './StreetLike'

/** Inches: a bike lane that map data tell of. */
const BIKE_LANE_WIDTH = 48
const { normal, notNormal } = directionOfTravel

/** The cross-section of a new street, laid out along the axis. */
export function newCrossSection(
  laneCount: number,
  axis: GeomPolyArc,
  hints: StreetHints = {},
): Editable<StreetComponent>[] {
  const components: Editable<StreetComponent>[] = []
  const laneWidth = UserSettings.getSettingInStdU('laneWidth') ?? 0
  const add = (...kinds: ('stripe' | 'lane' | 'bike')[]) => {
    for (const kind of kinds) components.push(createRecord(kind, components.length + 1, laneWidth))
  }
  if (hints.bikelane_left) add('stripe', 'bike')
  for (let i = 0; i < laneCount; i++) add('stripe', 'lane')
  add('stripe')
  if (hints.bikelane_right) add('bike', 'stripe')

  const stripes = stripesOf(components)
  const solid = [
    stripes[0],
    stripes.at(-1),
    hints.bikelane_left && stripes[1],
    hints.bikelane_right && stripes.at(-2),
  ]
  for (const stripe of solid) if (stripe) stripe.primary.patterns = [createPattern(stripePattern.singleSolid)]
  const { travelDirBorder } = layOut(components, axis)
  setDirections(regionsOf(components), readPolyArc(travelDirBorder), hints)
  return components
}

function createRecord(
  kind: 'stripe' | 'lane' | 'bike',
  key: number,
  laneWidth: number,
): Editable<StreetComponent> {
  if (kind === 'stripe') return createStripe(key, createPattern(stripePattern.singleDash))
  const laneType = kind === 'bike' ? streetLaneType.bike : streetLaneType.travel
  const lane = createRegion({ type: streetRegionType.lane, kind: laneType }, key, laneWidth)
  if (kind === 'bike') lane.width = BIKE_LANE_WIDTH
  return lane
}

/** Traffic keeps to the side that the user has chosen, and runs one way or in as many lanes as the hints say. */
function setDirections(regions: Editable<RegionRecord>[], border: GeomPolyArc, hints: StreetHints): void {
  const keepsLeft = defaultDirection() === notNormal
  const { bikelane_left: leftBikes, bikelane_right: rightBikes } = hints
  const told = [
    countOf(hints.lanes_forward, keepsLeft ? leftBikes : rightBikes),
    countOf(hints.lanes_backward, keepsLeft ? rightBikes : leftBikes),
  ]
  const restOf = (count: number) => count && regions.length - count
  const [forward, backward] = [told[0] || restOf(told[1]), told[1] || restOf(told[0])]
  const fromOwnSide = keepsLeft ? regions : regions.toReversed()
  for (const [i, region] of fromOwnSide.entries()) {
    const start = readPolyArc(region.profile).getPointStart()
    const isLeft = !!start && (border.getOffsetsToPoint(start)?.normal ?? 0) >= 0
    const isAhead = isLeft === keepsLeft ? i < regions.length - backward : i < forward
    region.travelDir = (hints.oneway || isAhead) === isLeft ? notNormal : normal
  }
}

/** The bike lane on that side counts as one more. */
function countOf(lanes: number | string | undefined, hasBikeLane: boolean | undefined): number {
  const count = Math.trunc(Number(lanes)) || 0
  return count > 0 ? count + (hasBikeLane ? 1 : 0) : 0
}
