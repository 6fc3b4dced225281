import { DividerType, type DividerTypeCode, streetLaneType, streetRegionType } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { PointLike } from '../utility/GeomPoint'
import { regionClosest } from './closest'
import { crossSectionOf, isDivider, isRegion, isShoulder, lanesOf, stripesOf } from './components'
import {
  addRegion,
  type CrossSection,
  hasMoreLanesInFront,
  paintDividerEdges,
  removeRegion,
} from './crossSection'
import { layOut } from './layout'
import type { RegionRecord } from './records'
import { type DividerKind, dividerWidth, isDividerKind, paintDivider } from './regions'

const MAX_LANES = 20

const travelLane = { type: streetRegionType.lane, kind: streetLaneType.travel } as const
const bikeLane = { type: streetRegionType.lane, kind: streetLaneType.bike } as const
const shoulder = { type: streetRegionType.shoulder } as const

export const addTravelLane = (street: CrossSection, point?: PointLike) => addRegion(street, travelLane, point)
export const addBikeLane = (street: CrossSection, point?: PointLike) => addRegion(street, bikeLane, point)

/** Bike lanes count as lanes. */
export function setLaneCount(street: CrossSection, count: number): void {
  const wanted = Math.max(1, Math.min(MAX_LANES, Math.round(Number(count)) || 1))
  const lanes = () => lanesOf(street.components).length
  while (lanes() < wanted && addTravelLane(street));
  while (lanes() > wanted && removeTravelLane(street));
}

/** From the side of the divider that has more lanes, or else the lane nearest the middle of the axis. */
function removeTravelLane(street: CrossSection): boolean {
  const section = crossSectionOf(street.components)
  const divider = section.findIndex(isDivider)
  const lane =
    divider < 0
      ? regionClosest(street.components, street.axis.getMidPoint(), streetRegionType.lane)
      : section[hasMoreLanesInFront(section, divider) ? divider - 2 : divider + 2]
  if (!isRegion(lane)) return false
  removeRegion(street, lane)
  return true
}

/** Refuses the last lane. */
export function removeRegionAt(street: CrossSection, point: PointLike): boolean {
  const region = regionClosest(street.components, point)
  const lanes = lanesOf(street.components)
  if (!region || (lanes.length === 1 && lanes[0] === region)) return false
  removeRegion(street, region)
  return true
}

/** Changes, adds or removes the divider. */
export function setDividerType(street: CrossSection, type: DividerTypeCode): void {
  const section = crossSectionOf(street.components)
  const index = section.findIndex(isDivider)
  const divider = section[index]
  if (!isDivider(divider)) {
    if (isDividerKind(type)) addRegion(street, { type: streetRegionType.divider, kind: type })
  } else if (isDividerKind(type)) {
    divider.divider = type
    divider.width = dividerWidth(type)
    paintDivider(divider)
    paintDividerEdges(divider, section[index - 1], section[index + 1])
    layOut(street.components, street.axis)
  } else if (type === DividerType.noDivider) removeRegion(street, divider)
}

/** The names by which drops call the kinds. */
const DIVIDER_NAMES: Readonly<Record<string, DividerTypeCode>> = {
  ...DividerType,
  '2way': DividerType.twoWayLeftTurnLane,
  none: DividerType.noDivider,
  wide: DividerType.raisedDepressed,
}

/** Puts a divider in place of the stripe whose line begins at the point, and of any other divider. */
export function addDividerAt(street: CrossSection, name: string, lineStart: PointLike): boolean {
  const type = Object.hasOwn(DIVIDER_NAMES, name) ? DIVIDER_NAMES[name] : DividerType.notSpecified
  const isRemoval = type === DividerType.noDivider && street.components.some(isDivider)
  if (!isDividerKind(type) && !isRemoval) return false
  setDividerType(street, DividerType.noDivider)
  return (
    isRemoval || addRegion(street, { type: streetRegionType.divider, kind: type as DividerKind }, lineStart)
  )
}

/** On the side nearer the point; refused where there is one. */
export function addShoulderAt(street: CrossSection, point: PointLike): boolean {
  const stripes = stripesOf(street.components)
  const [first, last] = [stripes[0], stripes.at(-1)].map((stripe) =>
    readPolyArc(stripe?.primary.profile ?? ''),
  )
  const distance = (line: typeof first) => Math.abs(line.getOffsetsToPoint(point)?.normal ?? Number.NaN)
  const start = (distance(first) < distance(last) ? first : last).getPointStart()
  if (!start || isShoulder(regionClosest(street.components, start))) return false
  return addRegion(street, shoulder, start)
}

/** Succeeds only when both sides got one. */
export function addShoulders(street: CrossSection): boolean {
  const add = (side: 0 | -1) => {
    const border = stripesOf(street.components).at(side)
    const start = readPolyArc(border?.primary.profile ?? '').getPointStart()
    return !!start && addShoulderAt(street, start)
  }
  const [left, right] = [add(0), add(-1)]
  return left && right
}

/** Lanes that have the old width follow. */
export function changeLaneWidth(street: CrossSection, width: number): void {
  for (const lane of lanesOf(street.components)) if (lane.width === street.laneWidth) lane.width = width
  layOut(street.components, street.axis)
}

export function setRegionWidth(street: CrossSection, region: RegionRecord, width: number): void {
  region.width = width
  layOut(street.components, street.axis)
}
