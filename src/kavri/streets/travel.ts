import { directionOfTravel, streetLaneType } from '../tenum'
import type { GeomPolyArc } from '../utility/GeomPolyArc'
import { crossSectionOf, isRegion, isStripe, lanesOf, regionsOf, widthOf } from './components'
import { directionOf, runsForward } from './directions'
import { layOut } from './layout'
import type { Editable, StreetComponent, StripeRecord } from './records'

interface LaidOut {
  readonly components: readonly Editable<StreetComponent>[]
  readonly axis: GeomPolyArc
  /** The street was made for traffic in one direction. */
  readonly isOneWay?: boolean
}

const { normal, notNormal } = directionOfTravel

/** Whether traffic runs along the street, by the keys of the regions; nothing where there is no direction. */
function travelIn({ components, axis }: LaidOut): Map<number, boolean | undefined> {
  const { travelBorderOffset } = layOut(components, axis)
  let left = widthOf(components) / 2
  return new Map(
    regionsOf(components).map((region) => {
      const center = left - region.width / 2
      left -= region.width
      return [region.key, runsForward(center - travelBorderOffset, directionOf(region))]
    }),
  )
}

/** The direction that all travel lanes have. A single lane may be used both ways. */
function onlyWay({ components, isOneWay }: LaidOut, travel: ReadonlyMap<number, boolean | undefined>) {
  const lanes = lanesOf(components).filter(({ laneType }) => laneType === streetLaneType.travel)
  const [way, ...others] = lanes.map(({ key }) => travel.get(key))
  return (others.length > 0 || isOneWay) && others.every((other) => other === way) ? way : undefined
}

/**
 * Directions are stored by the side of the line between them, which an edit of the cross-section may move:
 * traffic goes on the way it went. Where all lanes run one way, what is new does too. A divider that is put
 * between others is meant to part the directions.
 */
export function keepTravel<Result>(street: LaidOut, edit: () => Result, isOfDivider = false): Result {
  const before = travelIn(street)
  const way = onlyWay(street, before)
  const result = edit()
  if (isOfDivider && way === undefined) return result
  const now = travelIn(street)
  for (const region of regionsOf(street.components)) {
    const wanted = before.has(region.key) ? before.get(region.key) : way
    const runs = now.get(region.key)
    if (wanted === undefined || runs === undefined || runs === wanted) continue
    region.travelDir = directionOf(region) === normal ? notNormal : normal
  }
  return result
}

/** The stripe on whose sides traffic runs in opposite directions. */
export function lineBetweenDirections(street: LaidOut): Editable<StripeRecord> | undefined {
  const section = crossSectionOf(street.components)
  const travel = travelIn(street)
  const lines = section.filter((record, i) => {
    const [left, right] = [section[i - 1], section[i + 1]]
    if (!isStripe(record) || !isRegion(left) || !isRegion(right)) return false
    const [one, other] = [travel.get(left.key), travel.get(right.key)]
    return one !== undefined && other !== undefined && one !== other
  })
  return lines.length === 1 && isStripe(lines[0]) ? lines[0] : undefined
}
