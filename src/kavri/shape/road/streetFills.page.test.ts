/*
 * Runs refreshLaneFills, removeLaneFills and refreshMedianEndcaps on a small hand-built `g` and
 * checks which elements result and in what order. The stub street looks its stripe elements up in
 * the shared `host`, which is built anew before each test, so the street itself can stay the same.
 * Both refreshes run twice in a row, since neither may leave a second set of elements behind.
 */
import { beforeEach, expect, test } from 'vitest'
import { openTestDrawing } from '../../diagram/drawing.testing'
import type { MedianCapArea } from '../../streets/medianCaps'
import type { RegionRecord, StripeRecord } from '../../streets/records'
import type { StreetLike } from '../../streets/StreetLike'
import { createSvgElement } from '../../utility/UtilitySvg'
import '../allShapes'
import { agentOf } from '../agents'
import type { MedianEndcap } from './medianEndcap'
import './medianEndcap'
import { refreshLaneFills, refreshMedianEndcaps, removeLaneFills } from './streetFills'

let host: SVGElement
const lane = { __serializedType: 'lane', fillColor: '#00FF00' } as RegionRecord

beforeEach(() => {
  openTestDrawing()
  host = createSvgElement('g')
  host.setAttribute('stroke-width', '4')
  host.innerHTML = '<path class="axis"/><g class="stripe"/><g class="stripe"/>'
})

/** A street of one lane, whose elements are those of `host`. */
const street = {
  getKey: () => 5,
  getSurfaceType: () => 'paved',
  // The index serves as the key, so keys 0 and 1 pick the first and second `.stripe` element in
  // getComponentByKey.
  getStripes: () =>
    [50, -50].map((y, key) => ({ key, primary: { profile: `M0,${y}L100,${y}` } })) as StripeRecord[],
  getAdjacentRegions: () => ({ previous: null, next: lane }),
  getComponentByKey: (key: number) => host.querySelectorAll<SVGElement>('.stripe')[key],
  getIntersectionAreas: () => [],
  getConnectedStreets: () => [],
} as Partial<StreetLike> as StreetLike

const parts = () =>
  Array.from(host.children, (part) => part.getAttribute('kvr-role') ?? part.getAttribute('class'))

test('lanes are coloured under the stripes, and what looks as before stays', () => {
  refreshLaneFills(street, host)
  expect(parts()).toEqual(['axis', 'laneFill', 'stripe', 'stripe'])
  const [group] = host.querySelectorAll('[kvr-role="laneFill"]')
  // The new group equals the shown one, so this call returns early. toBe checks identity, which an
  // equal replacement would fail.
  refreshLaneFills(street, host)
  expect(host.querySelector('[kvr-role="laneFill"]')).toBe(group)
  removeLaneFills(host)
  expect(parts()).toEqual(['axis', 'stripe', 'stripe'])
})

test('medians end round, over the stripes', () => {
  const points = [0, 3, 6, 9].map((y) => ({ x: 1, y }))
  const area = {
    key: 8,
    medianEndCapAuto: true,
    ptsMedianCapAtStart: points,
    stripePatternAtStart: 'doublesolid',
    ptsMedianCapAtStop: points.slice(1),
    fillColor: '#4DBD33',
  } as Partial<MedianCapArea> as MedianCapArea
  // One cap is expected from these three areas, at the start of the first. Its stop has three
  // points instead of four, and the copies are an underpass and one with medianEndCapAuto off.
  const areas = [area, { ...area, isUnderpass: true }, { ...area, medianEndCapAuto: false }]
  refreshMedianEndcaps(street, host, areas)
  refreshMedianEndcaps(street, host, areas)
  const caps = host.querySelectorAll<SVGElement>('[kvr-agent="medianEndcap"]')
  expect(caps).toHaveLength(1)
  const lines = Array.from(caps[0].querySelectorAll('path'), (path) =>
    ['d', 'stroke-width', 'stroke', 'fill'].map((name) => path.getAttribute(name)),
  )
  const d = 'M1,0C 1,3 1,6 1,9'
  expect(lines).toEqual([
    [d, '10', null, '#4DBD33'],
    [d, '2', '#FFFFFF', 'none'],
    [d, '2.1', '#4DBD33', 'none'],
  ])
  const cap = agentOf<MedianEndcap>(caps[0])
  // The cap knows its street by the 5 of getKey; 8 is the key of the area.
  expect([cap.isConnectedToStreet(5), cap.isConnectedToStreet(8)]).toEqual([true, false])
})
