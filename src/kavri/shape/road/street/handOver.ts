import { curbReturnKeys } from '../../../streets/areas'
import type { IntersectionAreaRecord, StripeSetback } from '../../../streets/records'
import type { ConnectedStripe } from '../../../streets/StreetLike'
import type { GeomPolyArc } from '../../../utility/GeomPolyArc'
import { agentOf } from '../../agents'
import { changeShape } from '../../changeShape'
import type { ShapeCommand } from '../../types'
import { CurbReturnShape } from '../curbReturn'
import type { StreetTransition } from '../streetTransition'
import type { Street } from '.'

type NextStripe = (stripeKey: number) => ConnectedStripe | undefined

/**
 * The transition takes over an end of the street, which was as long as `before`: the crossings there stay as
 * the user made them.
 */
export function handOver(
  street: Street,
  atStart: boolean,
  before: GeomPolyArc,
  transition: StreetTransition,
): ShapeCommand[] {
  const left = street.getAxisPath().getLength()
  const nextStripe: NextStripe = (key) =>
    atStart ? street.getConnectedStripeAtStart(key) : street.getConnectedStripeAtEnd(key)
  const corners = street
    .getCurbReturnsForStreet()
    .map((shape) => agentOf(shape, CurbReturnShape))
    .filter((corner) => {
      const apex = corner.getPointApex()
      const at = apex && before.getOffsetsToPoint(apex)?.fromStart
      return at !== undefined && (atStart ? at < before.getLength() - left : at > left)
    })
  const keys = corners.map((corner) => corner.getKey())
  const areas = street
    .getIntersectionAreas()
    .filter((area) => curbReturnKeys(area).some((key) => keys.includes(key)))
  transition.setIntersectionAreas([
    ...transition.getIntersectionAreas(),
    ...areas.map((area) => areaOnNext(area, nextStripe)),
  ])
  const [oldKey, newKey] = [street.getKey(), transition.getKey()]
  return corners.flatMap((corner) =>
    changeShape(corner, (one) => one.changeStreet(oldKey, newKey, nextStripe)),
  )
}

/** The area gets a key and its place when the streets are joined; until then it says what the user chose. */
function areaOnNext(area: IntersectionAreaRecord, nextStripe: NextStripe): IntersectionAreaRecord {
  const { startB1key, startB2key, stopB1key, stopB2key, stripeSetbacksStart, stripeSetbacksStop } = area
  let isBackwards = false
  const renamed = (setbacks: readonly StripeSetback[] = []) =>
    setbacks.flatMap(({ key, offset }) => {
      const next = nextStripe(key)
      isBackwards ||= !!next?.backwards
      return next ? { key: next.key, offset } : []
    })
  const [start, stop] = [renamed(stripeSetbacksStart), renamed(stripeSetbacksStop)]
  const own = { ...area, key: 0, stripeSetbacksStart: start, stripeSetbacksStop: stop }
  if (!isBackwards) return own
  return {
    ...own,
    startB1key: stopB1key,
    startB2key: stopB2key,
    stopB1key: startB1key,
    stopB2key: startB2key,
    stripeSetbacksStart: stop,
    stripeSetbacksStop: start,
  }
}
