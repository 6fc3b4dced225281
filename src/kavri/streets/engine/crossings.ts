import { crossingPoints, SAME_POINT } from './crossingPoints'
import { areJoined, bordersOf, type Crossing, type CrossingSide, type NetStreet } from './net'
import { boxesMeet, isInStreet, outwardOf } from './outline'

type Border = Pick<CrossingSide, 'street' | 'stripe'>

/**
 * Where borders of the given streets make corners: each border with all later ones, in the order of the
 * streets. `all` are the streets in which a corner may vanish.
 */
export function findCrossings(streets: readonly NetStreet[], all: readonly NetStreet[]): Crossing[] {
  const borders = streets.flatMap((street) => bordersOf(street).map((stripe) => ({ street, stripe })))
  return borders.flatMap((border, i) =>
    borders
      .filter((other, j) => j > i && canCross(border, other))
      .flatMap((other) => crossingsOf(border, other))
      .filter((crossing) => crossing.sides.every(comesOut) && !isUnderThird(all, crossing)),
  )
}

function canCross(a: Border, b: Border): boolean {
  return (
    a.street !== b.street &&
    boxesMeet(a.stripe.box, b.stripe.box, SAME_POINT) &&
    !areJoined(a.street, b.street)
  )
}

function crossingsOf(a: Border, b: Border): Crossing[] {
  return crossingPoints(a.stripe.path, b.stripe.path).map(({ pt, offset0, offset1, isToLeft }) => ({
    pt,
    sides: [
      { ...a, offset: offset0, leadsAway: isToLeft === isLeft(b) },
      { ...b, offset: offset1, leadsAway: isToLeft !== isLeft(a) },
    ],
  }))
}

function isLeft({ street, stripe }: Border): boolean {
  return outwardOf(street, stripe.path) > 0
}

/** A border that ends just where it would leave the other street has no corner with it. */
function comesOut({ stripe, offset, leadsAway }: CrossingSide): boolean {
  return stripe.path.isClosed || (leadsAway ? stripe.length - offset : offset) > SAME_POINT
}

/** In the middle of a larger junction there are no corners. */
function isUnderThird(streets: readonly NetStreet[], { pt, sides: [a, b] }: Crossing): boolean {
  return streets.some((street) => street !== a.street && street !== b.street && isInStreet(street, pt))
}
