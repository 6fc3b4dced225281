import { crossingPoints } from './crossingPoints'
import type { Crossing, NetStreet, NetStripe } from './net'
import { boxesMeet, isInStreet } from './outline'

interface Border {
  street: NetStreet
  stripe: NetStripe
}

/** The first and the last stripe. */
export function bordersOf(street: NetStreet): Border[] {
  const { stripes } = street
  return stripes.length < 2 ? [] : [stripes[0], stripes.at(-1)!].map((stripe) => ({ street, stripe }))
}

/**
 * Where borders of the given streets cross: each border with all later ones, in the order of the streets.
 * `all` are the streets in which a crossing may vanish.
 */
export function findCrossings(streets: readonly NetStreet[], all: readonly NetStreet[]): Crossing[] {
  const borders = streets.flatMap(bordersOf)
  return borders.flatMap((border, i) =>
    borders
      .filter((other, j) => j > i && canCross(border, other))
      .flatMap((other) => crossingsOf(border, other))
      .filter((crossing) => !isUnderThird(all, crossing)),
  )
}

function canCross(a: Border, b: Border): boolean {
  return a.street !== b.street && boxesMeet(a.stripe.box, b.stripe.box) && !areJoined(a.street, b.street)
}

/** A transition meets the two streets that it joins at their ends, without corners. */
export function areJoined(a: NetStreet, b: NetStreet): boolean {
  return a.connected.some(({ key }) => key === b.key) || b.connected.some(({ key }) => key === a.key)
}

function crossingsOf(a: Border, b: Border): Crossing[] {
  return crossingPoints(a.stripe.path, b.stripe.path).map(({ pt, offset0, offset1 }) => ({
    pt,
    sides: [
      { ...a, offset: offset0 },
      { ...b, offset: offset1 },
    ],
  }))
}

/** In the middle of a larger junction there are no corners. */
function isUnderThird(streets: readonly NetStreet[], { pt, sides: [a, b] }: Crossing): boolean {
  return streets.some((street) => street !== a.street && street !== b.street && isInStreet(street, pt))
}
