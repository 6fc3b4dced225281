import {
  getBreakLineAlternateStreet,
  getBreakLineType1,
  getBreakLineType3,
  getBreakLineType4,
} from '../curbReturn/breakLines'
import { breakLineOf, inOrder, type StreetBreakLine } from './breakLine'
import { type BreakLineProposal, bordersOf, type CurbReturn, type NetStreet, type StreetNet } from './net'
import type { Places } from './places'

/** Curb returns that face each other are looked for in steps of a fifth of the street's width. */
const STEPS = [1, 2, 3, 4, 5]

type Pairing = (one: CurbReturn, other: CurbReturn) => BreakLineProposal | undefined

/** The lines that divide the street where others meet it at the given corners, in their order along it. */
export function findBreakLines(
  net: StreetNet,
  street: NetStreet,
  places: Places,
  corners: ReadonlySet<CurbReturn>,
): StreetBreakLine[] {
  const onBorders = bordersOf(street).map(({ key }) =>
    cornersOn(places, street.key, key).filter((corner) => corners.has(corner)),
  )
  const proposals = [
    ...acrossStreet(net, street, onBorders),
    ...acrossJoints(net, street, onBorders, places),
    ...withoutPartner(net, street, onBorders),
  ]
  return inOrder(proposals.map(breakLineOf))
}

function cornersOn(places: Places, streetKey: number, stripeKey: number): CurbReturn[] {
  return places.on(streetKey, stripeKey).map((place) => place.curbReturn)
}

function acrossStreet(
  { settings }: StreetNet,
  street: NetStreet,
  [first, second]: CurbReturn[][],
): BreakLineProposal[] {
  const setback = settings.interiorStripeSetback
  const step = street.width / 5
  return [
    ...takePairs(first, second, (one, other) => getBreakLineType1(street, one, other, setback)),
    ...STEPS.flatMap((count) =>
      takePairs(first, second, (one, other) => getBreakLineType3(street, one, other, count * step, setback)),
    ),
  ]
}

/** Where another street meets this one and a connected shape at their joint. */
function acrossJoints(
  { byKey, settings }: StreetNet,
  street: NetStreet,
  [first, second]: CurbReturn[][],
  places: Places,
): BreakLineProposal[] {
  const step = street.width / 5
  return street.connected.flatMap(({ key, isBackwards }) => {
    const next = byKey.get(key)
    if (!next || next.stripes.length < 2) return []
    const [nextFirst, nextSecond] = bordersOf(next).map((border) => cornersOn(places, key, border.key))
    const pairings = [
      [first, nextSecond],
      [second, nextFirst],
      [first, nextFirst],
      [second, nextSecond],
    ]
    return pairings.flatMap(([own, others]) =>
      STEPS.flatMap((count) =>
        takePairs(own, others, (one, other) =>
          getBreakLineAlternateStreet(
            street,
            one,
            other,
            count * step,
            settings.interiorStripeSetback,
            isBackwards,
          ),
        ),
      ),
    )
  })
}

function withoutPartner(
  { settings }: StreetNet,
  street: NetStreet,
  [first, second]: CurbReturn[][],
): BreakLineProposal[] {
  const setback = settings.interiorStripeSetback
  const [a, b] = bordersOf(street)
  return [
    ...first.flatMap((one) => getBreakLineType4(street, one, a, b, setback) ?? []),
    ...second.flatMap((one) => getBreakLineType4(street, one, b, a, setback) ?? []),
  ]
}

/** Takes the curb returns that make a pair out of both lists, each with the nearest that will do. */
function takePairs(first: CurbReturn[], second: CurbReturn[], pairUp: Pairing): BreakLineProposal[] {
  const lines: BreakLineProposal[] = []
  for (const one of [...first]) {
    const distance = ({ apex }: CurbReturn) => apex.distanceSquared(one.apex)
    for (const other of second.toSorted((a, b) => distance(a) - distance(b))) {
      const line = pairUp(one, other)
      if (!line) continue
      lines.push(line)
      first.splice(first.indexOf(one), 1)
      second.splice(second.indexOf(other), 1)
      break
    }
  }
  return lines
}
