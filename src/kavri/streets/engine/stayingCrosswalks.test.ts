/*
 * Checks where the lane lines of a horizontal street end before a street that crosses it, while a
 * crosswalk stays at x = -300. The tests start from a net with known setbacks, redraw one street
 * through `withLanes`, which recomputes the net, and read the ends with `endsOf` as x coordinates.
 * Chained edits build on the net that the last one left, since the former ends decide whether a
 * line keeps to the crosswalk.
 */
import { expect, test } from 'vitest'
import { readPolyArc } from '../../utility/GeomPath'
import type { StreetNet } from './net'
import { applied, netOf, sketchStreet, withStreets } from './net.testing'
import { recompute } from './recompute'

const crosswalks = [readPolyArc('M-300,-200L-300,200')]

function joined(net: StreetNet, changed?: number[]): StreetNet {
  return { ...applied(net, recompute({ ...net, crosswalks }, { changed })), crosswalks }
}

/** The first street gets lane lines that end so many inches before the second one. */
function crossing(setback: number, lanes = 2): StreetNet {
  const net = joined(netOf({ axis: 'M-2000,0L2000,0', lanes }, 'M0,-2000L0,2000'))
  // Two lanes of 144 in put the junction's edge at x = -144, 1856 in along an axis that starts at
  // -2000. A setback of 156 gives 1700, right at the crosswalk.
  const [first, ...others] = net.streets
  const areas = first.areas.map((area) => ({
    ...area,
    stripeSetbacksStart: area.stripeSetbacksStart?.map((one) => ({
      ...one,
      offset: setback,
      fromStart: 1856 - setback,
    })),
  }))
  return { ...withStreets([{ ...first, areas }, ...others], net.curbReturns), crosswalks }
}

function withLanes(net: StreetNet, key: number, lanes: number, at = 0): StreetNet {
  const axis = key === 1 ? 'M-2000,0L2000,0' : `M${at},-2000L${at},2000`
  const streets = net.streets.map((street) =>
    street.key === key ? { ...sketchStreet({ axis, lanes }, key), areas: street.areas } : street,
  )
  const { lastOutlines, nextKey } = net
  return joined({ ...withStreets(streets, net.curbReturns), lastOutlines, nextKey }, [key])
}

/** Where the lane lines of the first street end before the second one. */
const endsOf = ({ streets }: StreetNet) =>
  streets[0].areas[0].stripeSetbacksStart!.map(({ fromStart }) => Math.round(fromStart! - 2000))

test('lane lines end at a crosswalk that stays, unless it lies in the middle of the street beyond', () => {
  let net = crossing(156)
  // Five lanes put the edge at -360, with the crosswalk only 60 in within. Twelve put it at -864,
  // and 564 in is too far within, so the default of 48 applies: -912.
  const ends = [1, 4, 5, 12, 3, 2].map((lanes) => {
    net = withLanes(net, 2, lanes)
    return endsOf(net)[0]
  })
  expect(ends).toEqual([-300, -300, -300, -912, -300, -300])
})

test('lane lines that end elsewhere keep their distance from the street beyond', () => {
  expect(endsOf(withLanes(crossing(48), 2, 4))).toEqual([-336])
  expect(endsOf(withLanes(crossing(250), 2, 4))).toEqual([-538])
})

test('a crosswalk belongs to the street that comes to it', () => {
  const away = withLanes(crossing(156), 2, 2, 1000)
  expect(endsOf(away)).toEqual([1000 - 144 - 48])
  expect(endsOf(withLanes(away, 2, 2))).toEqual([-300])
})

test('a new lane line ends at the crosswalk of the others', () => {
  expect(endsOf(withLanes(crossing(156, 3), 1, 4))).toEqual([-300, -300, -300])
  // A single lane has no line between its borders, so no former end is left to follow.
  expect(endsOf(withLanes(withLanes(crossing(156), 1, 1), 1, 2))).toEqual([-300])
})
