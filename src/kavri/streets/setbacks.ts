import { Limits } from '../tenum'
import { readPolyArc } from '../utility/GeomPath'
import type { GeomPoint, PointLike } from '../utility/GeomPoint'
import { GeomPolyArc } from '../utility/GeomPolyArc'
import { normalizeAngleDeg } from '../utility/UtilityMath'
import { copyOf, type Editable, type IntersectionAreaRecord, type StripeSetback } from './records'
import type { ConnectedStripe, StreetLike } from './StreetLike'

/** Inches by which the end of a stripe can be moved either way. */
const REACH = 12 * Limits.maxInteriorStripeSetback

/** What the setbacks of a street follow from. */
type StripeSource = Pick<
  StreetLike,
  'getStripePathDataPrimary' | 'getConnectedStripeAtStart' | 'getConnectedStripeAtEnd'
>

/** 0 where the street enters the area, 1 where it leaves it. */
export type AreaSide = 0 | 1

/** Where the painted part of an inner stripe ends beside an intersection. */
export interface SetbackPlace {
  side: AreaSide
  stripeKey: number
  /** Where the stripe crosses the edge that setbacks are measured from. */
  crossing: GeomPoint
  end: GeomPoint
  /** Degrees. */
  rotation: number
  /** The stripe with what continues it in joined streets. */
  line: GeomPolyArc
  /** The stretch of the line on which the end can be. */
  reach: GeomPolyArc
}

export function setbackPlaces(street: StripeSource, area: IntersectionAreaRecord): SetbackPlace[] {
  const places = (side: AreaSide) => {
    const { edge, setbacks } = sideOf(area, side)
    return edge ? (setbacks ?? []).flatMap((setback) => setbackPlace(street, edge, setback, side) ?? []) : []
  }
  return [...places(0), ...places(1)]
}

function sideOf(area: IntersectionAreaRecord, side: AreaSide) {
  return side === 0
    ? { edge: area.edgeStart, setbacks: area.stripeSetbacksStart }
    : { edge: area.edgeStop, setbacks: area.stripeSetbacksStop }
}

function setbackPlace(
  street: StripeSource,
  edge: string,
  { key, offset }: StripeSetback,
  side: AreaSide,
): SetbackPlace | undefined {
  const stripe = readPolyArc(street.getStripePathDataPrimary(key) ?? '')
  const crossing = stripe.getIntersection(readPolyArc(edge))[0]?.pt
  if (!crossing) return undefined
  const line = continued(stripe, street.getConnectedStripeAtStart(key), street.getConnectedStripeAtEnd(key))
  const from = line.getOffsetsToPoint(crossing)!.fromStart
  const at = from + (side === 0 ? -offset : offset)
  const { ptAlign, rotateDeg } = line.getAlignmentAtLength(at)!
  return {
    side,
    stripeKey: key,
    crossing,
    end: ptAlign,
    rotation: normalizeAngleDeg((side === 0 ? 180 : 0) - rotateDeg),
    line,
    reach: line.stretch(Math.max(0, from - REACH), Math.min(line.getLength(), from + REACH)),
  }
}

function continued(stripe: GeomPolyArc, before?: ConnectedStripe, after?: ConnectedStripe): GeomPolyArc {
  const line = stripe.clone()
  if (before) line.prepend(inDirection(before))
  if (after) line.append(inDirection(after))
  return line
}

function inDirection({ gpaStripe, backwards }: ConnectedStripe): GeomPolyArc {
  const path = new GeomPolyArc(gpaStripe.arrSegments)
  if (backwards) path.reverse()
  return path
}

/** The setback after its end was dragged; `before` is the area as the drag found it. */
export function draggedSetback(
  street: StripeSource,
  before: IntersectionAreaRecord,
  { side, stripeKey }: Pick<SetbackPlace, 'side' | 'stripeKey'>,
  [dx, dy]: readonly [number, number],
): Editable<StripeSetback> | undefined {
  const { edge, setbacks } = sideOf(before, side)
  const setback = setbacks?.find(({ key }) => key === stripeKey)
  const place = edge && setback && setbackPlace(street, edge, setback, side)
  if (!place) return undefined
  const { line, end } = place
  const stripe = readPolyArc(street.getStripePathDataPrimary(stripeKey) ?? '')
  const length = stripe.getLength()
  const crossing = stripe.getOffsetsToPoint(place.crossing)!.fromStart
  // Measured along what continues the stripe: a bend there doesn't go on as the stripe would.
  const along = (point: PointLike) => line.getOffsetsToPoint(point)!.fromStart
  const fromStart = crossing + along({ x: end.x + dx, y: end.y + dy }) - along(place.crossing)
  const dragged: Editable<StripeSetback> = {
    key: stripeKey,
    offset: side === 0 ? crossing - fromStart : fromStart - crossing,
    fromStart,
  }
  if (fromStart >= 0 && fromStart <= length) return dragged
  const isBefore = fromStart < 0
  const other = isBefore
    ? street.getConnectedStripeAtStart(stripeKey)
    : street.getConnectedStripeAtEnd(stripeKey)
  dragged.extraOffset = isBefore ? fromStart : fromStart - length
  if (other) {
    const { gpaStripe: _, ...otherStripe } = other
    dragged.otherStripe = copyOf(otherStripe)
  }
  return dragged
}
