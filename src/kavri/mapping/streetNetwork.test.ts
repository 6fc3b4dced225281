/*
 * Pins down how map ways turn into drawn streets, by running small hand-drawn networks through two
 * stages and comparing the outcome. Text such as `0,0 1000,0` becomes points and then a way;
 * `joinStreets` merges ways into longer ones, and `connectStreets` turns ways into streets with an
 * axis, hints and a place for the name, plus the transitions between them. Many cases hand their
 * ways straight to `connectStreets`, which can merge pieces itself; others run `joinStreets`
 * first. Coordinates are in inches, 144 to a lane, except where a helper takes feet. Expectations
 * pick streets by index, so the order of the ways in a case matters.
 */
import { expect, test } from 'vitest'
import { kavri } from '../kavri'
import { GeomPoint } from '../utility/GeomPoint'
import { isBelowBridge } from './crosswalks'
import { bendBetween, createWay, joinStreets, type Way } from './joinStreets'
import { lengthOf, pointsOf } from './polyline'
import type { StreetItem } from './record'
import { connectStreets } from './streetNetwork'

/**
 * Pairs are split at single spaces and then at the comma, so a doubled space would yield a broken
 * point. `Number` also reads exponents, which the computed ring corners need when a sine comes out
 * as something like -2e-13.
 */
const lineOf = (text: string) => text.split(' ').map((pair) => new GeomPoint(...pair.split(',').map(Number)))
const way = (line: string, about: Omit<StreetItem, 'path'> = {}) => createWay(about, lineOf(line))
/**
 * The trip through JSON leaves plain data: class instances lose their prototypes and keys that are
 * undefined vanish, so whole transitions can be compared with literals. Numbers are rounded on the
 * way, at whatever depth they sit.
 */
const rounded = (value: unknown) =>
  JSON.parse(JSON.stringify(value, (_, part) => (typeof part === 'number' ? Math.round(part) + 0 : part)))
const textOf = (line: readonly GeomPoint[]) =>
  line.map(({ x, y }) => `${Math.round(x)},${Math.round(y)}`).join(' ')
const bridge = { bridge: true }

// Each row describes the second way and how many streets remain. The first one runs from 0,0 to
// 1000,0, so a second that starts at 1010 still joins while one that starts at 1030 does not. A
// lane count of `2;3` is no number and therefore does not conflict with 2, and a different name
// stops counting when the piece is only 100 long.
test.each([
  ['10 apart, 5° bent', '1010,0 2000,87', {}, 1],
  ['30 apart', '1030,0 2000,0', {}, 2],
  ['20° bent', '1000,0 2000,364', {}, 1],
  ['at a right angle', '1000,0 1000,1000', {}, 1],
  ['turning back', '1000,0 0,364', {}, 2],
  ['at a right angle, with another name', '1000,0 1000,1000', { name: 'B' }, 2],
  ['against each other', '2000,0 1000,0', {}, 2],
  ['another name', '1000,0 2000,0', { name: 'B' }, 2],
  ['another name, but short', '1000,0 1100,0', { name: 'B' }, 1],
  ['more lanes', '1000,0 2000,0', { laneCount: '3' }, 2],
  ['lanes unknown', '1000,0 2000,0', { laneCount: '2;3' }, 1],
  ['one way', '1000,0 2000,0', { hints: { oneway: true } }, 2],
])('two ways, %s', (_, line, about, count) => {
  // `about` is spread last, so a row overrides the name or the lanes that both ways share by
  // default.
  const ways = [
    way('0,0 1000,0', { name: 'A', laneCount: 2 }),
    way(line, { name: 'A', laneCount: 2, ...about }),
  ]
  // Both orders must give the same count, since the result may not depend on which way is taken
  // first.
  expect([joinStreets(ways).length, joinStreets(ways.toReversed()).length]).toEqual([count, count])
})

// Two ways at a right angle do become one in the table above. Here a third way ends in the same
// point, about 42° off the first one's course, and that is enough to keep all three apart.
test('a road that bends where another street meets it stays in two', () => {
  const ways = ['0,0 1000,0', '1000,0 1000,1000', '1000,0 2000,-900'].map((line) => way(line))
  expect(joinStreets(ways)).toHaveLength(3)
})

// The last row ends in 0,0, which is its second point and not its first: a loop with a tail. Such
// a line must not count as closed, or the tail would become part of the ring.
test.each([
  ['one way', ['0,0 900,0 900,900 0,900 0,0'], true],
  ['two ways', ['0,0 500,-90 900,0 900,900', '900,900 500,990 0,900 0,0'], true],
  ['a way that only returns to its middle', ['-900,0 0,0 900,0 900,900 0,900 0,0'], undefined],
])('%s around a block: is it closed?', (_, lines, isClosed) => {
  // The arrow function matters: `map` passes an index as the second argument, which a bare `way`
  // would take for its `about`. The closed state is checked twice, because `joinStreets` leaves it
  // undefined for an open line while the axis answers with false.
  const [street] = joinStreets(lines.map((line) => way(line)))
  expect([street.isClosed, connectStreets([street]).streets[0].gpaAxis.isClosed]).toEqual([
    isClosed,
    !!isClosed,
  ])
})

// The second way already returns to its own start at 0,0, and the first one reaches that point in
// line with it, under the same name and one-way. Were the two merged, the ring would no longer be
// closed, so one closed street has to survive in either order.
test('a road that runs straight into a roundabout of its name ends there', () => {
  const about = { name: 'A', hints: { oneway: true } }
  const ways = [way('-3000,0 0,0', about), way('0,0 800,0 900,900 0,900 0,0', about)]
  for (const given of [ways, ways.toReversed()])
    expect(joinStreets(given).map(({ isClosed }) => !!isClosed)).toContain(true)
})

// The sliver is 50 long and is given last, yet its points come first in the joined line. Its own
// name and single lane are dropped for those of A, while B, which touches the far end of A, stays
// separate because the names differ.
test('a sliver takes after the first road that it joins, and swallows no other', () => {
  const joined = joinStreets([
    way('50,0 1000,0', { name: 'A', laneCount: 4, hints: { oneway: true } }),
    way('1000,0 2000,0', { name: 'B' }),
    way('0,0 50,0', { name: 'Edge', laneCount: 1 }),
  ])
  expect(joined.map(({ name, laneCount, hints, line }) => [name, laneCount, hints, textOf(line)])).toEqual([
    ['A', 4, { oneway: true }, '0,0 50,0 1000,0'],
    ['B', undefined, {}, '1000,0 2000,0'],
  ])
})

// The piece without a lane count comes first along the road, so the 5 has to be carried back from
// the later piece. The width follows from it: 5 lanes of 144 make 720.
test('a road is as wide as the lanes that it has from a piece that it joins', () => {
  const [road] = joinStreets([way('1000,0 2000,0', { laneCount: 5 }), way('0,0 1000,0')])
  expect([road.laneCount, road.effectiveLaneCount, road.width]).toEqual([5, 5, 5 * 144])
})

// Sections are measured along the joined line. The bridge is the second piece, so it starts where
// the first one's 400 end and stops at the full 1000, even if it was the piece that the join
// started with.
test('a bridge keeps its place in the joined street, whichever piece is taken first', () => {
  const ways = [way('0,0 400,0'), way('400,0 1000,0', { hints: bridge })]
  for (const order of [ways, ways.toReversed()])
    expect(connectStreets(joinStreets(order)).streets[0].hints).toEqual({
      bridge: true,
      bridgeSections: [{ start: 400, end: 1000 }],
    })
})

// The setback is the length that the street loses at the joint. The street 400 long loses 200,
// half of itself, where one of 2000 with the same lanes loses 300. A lane count of -1 is ignored
// and gives the same 300 as no count at all.
test.each([
  ['2 lanes, 400 long', '-400,0 0,0', {}, 200],
  ['2 lanes', '-2000,0 0,0', {}, 300],
  ['lanes that are a slip in the data', '-2000,0 0,0', { laneCount: '-1' }, 300],
  ['2 lanes and one for bikes', '-2000,0 0,0', { hints: { bikelane_left: true } }, 450],
  ['4 lanes', '0,0 -3000,0', { laneCount: 4 }, 1200],
])('a street of %s gives way to its transition', (_, line, about, setback) => {
  // The two ends lie 30 apart, too far for `joinStreets` but near enough for a transition. The
  // second street gives up 300 of its own, so its end of the transition lies at 30 + 300 = 330.
  const { streets, transitions } = connectStreets([way(line, about), way('30,0 2000,0')])
  expect(lengthOf(lineOf(line)) - streets[0].gpaAxis.getLength()).toBeCloseTo(setback)
  // `startEnd` and `stopEnd` are true where the transition meets the first point of a street's
  // line. The varied street mostly runs towards 0,0 and meets it with its last point; the row with
  // 4 lanes is drawn away from 0,0, which the leading `0` of its text tells.
  expect(rounded(transitions)).toMatchObject([
    {
      startStreet: 1,
      startEnd: true,
      startPoint: { x: 330, y: 0 },
      stopStreet: 0,
      stopEnd: line.startsWith('0'),
      stopPoint: { x: -setback, y: 0 },
    },
  ])
})

// A gap of 30 is bridged in the cases above, one of 40 is not. The folding line sets off straight
// ahead for 20 and only then turns back, so its first stretch alone would look like a good
// continuation.
test.each([
  ['are 40 apart', '40,0 2000,0'],
  ['fold', '0,0 20,0 -1000,100'],
])('streets that %s get no transition', (_, line) => {
  expect(connectStreets([way('-2000,0 0,0'), way(line)]).transitions).toEqual([])
})

// Street 1 goes on exactly straight but has a single lane. Of the two with 4 lanes, street 3 bends
// by about 6° and street 2 by about 18°, so the road of 5 lanes continues into street 3, and the
// other two get no transition.
test('at a fork the motorway goes on as the motorway, not as the ramp', () => {
  const { transitions } = connectStreets([
    way('-9000,0 0,0', { laneCount: 5 }),
    way('0,0 9000,0', { laneCount: 1 }),
    way('0,0 9000,3000', { laneCount: 4 }),
    way('0,0 9000,-1000', { laneCount: 4 }),
  ])
  expect(transitions.map(({ startStreet, stopStreet }) => [startStreet, stopStreet])).toEqual([[3, 0]])
})

// Sections count from the start of the transition, which is at 330 on the second street. Its first
// 300 replace that street, the next 30 span the gap, and the last 300, up to 630, replace the
// first street. The gap becomes a bridge only if both streets are bridges.
test.each([
  ['its stop street', [bridge, {}], [{ start: 330, end: 630 }]],
  ['its start street', [{}, bridge], [{ start: 0, end: 300 }]],
  [
    'both',
    [bridge, bridge],
    [
      { start: 330, end: 630 },
      { start: 300, end: 330 },
      { start: 0, end: 300 },
    ],
  ],
])('a transition is a bridge where %s was', (_, [first, second], bridgeSections) => {
  const { transitions } = connectStreets([
    way('-2000,0 0,0', { hints: first }),
    way('30,0 2000,0', { hints: second }),
  ])
  expect(rounded(transitions[0].trimHints)).toEqual({ bridge: true, bridgeSections })
})

// The two bridges follow on each other without a gap, but their layers differ, so their sections
// must not be merged. The layers go in as text and come out as numbers.
test('of a road on bridges of several layers each section keeps its own', () => {
  const on = (layer: string) => ({ hints: { ...bridge, layer } })
  const [road] = joinStreets([way('0,0 400,0', on('2')), way('400,0 1000,0', on('3'))])
  expect(connectStreets([road]).streets[0].hints.bridgeSections).toEqual([
    { start: 0, end: 400, layer: 2 },
    { start: 400, end: 1000, layer: 3 },
  ])
})

// The crosswalk runs along the y axis, so it crosses the first street at 0,0 and lies lengthwise
// on the second. `own` are the hints of the street it belongs to, `other` those of the one that
// may cover it. A bridge covers a street on the ground even with layer 0, and a bridge without a
// layer counts as lower than one on layer 2.
test.each([
  ['a street beneath a bridge', {}, bridge, true],
  ['a street beneath a bridge that the map has on the ground', {}, { ...bridge, layer: '0' }, true],
  ['the street on the bridge', { ...bridge, layer: '1' }, {}, false],
  ['a street on a lower bridge', bridge, { ...bridge, layer: '2' }, true],
])('a crosswalk of %s: is it hidden?', (_, own, other, isHidden) => {
  const streets = [way('-900,0 0,0 900,0', { hints: own }), way('0,-900 0,900', { hints: other })]
  expect(isBelowBridge(lineOf('0,-200 0,0 0,200'), streets)).toBe(isHidden)
})

// `aside` mirrors the carriageways to the other side of the road, to suit the side on which
// traffic drives. In both cases the carriageway that leads away has 2 lanes and the returning one
// 1, so the road before the split must show 2 forward and 1 backward, although the map gives it 4.
test.each([
  ['normal', -1],
  ['notNormal', 1],
])('before it splits, a road has the lanes of its carriageways in their directions: %s', (side, aside) => {
  kavri.userSettings = { dirOfTravel: side }
  const { streets } = connectStreets([
    way('-9000,0 0,0', { laneCount: 4 }),
    way(`0,0 1200,${150 * aside} 9000,${150 * aside}`, { laneCount: 2, hints: { oneway: true } }),
    way(`9000,${-150 * aside} 1200,${-150 * aside} 0,0`, { laneCount: 1, hints: { oneway: true } }),
  ])
  // The settings are shared by all tests in this file, so they are cleared before the check: a
  // failing expectation then cannot leave its driving side to the tests after it.
  kavri.userSettings = undefined
  expect(streets.map(({ hints }) => hints)).toContainEqual({ lanes_forward: 2, lanes_backward: 1 })
})

// A direction that has no count is taken as one lane, so 3 backward make 4 in total, unless the
// street is one-way. A list such as `2;3` gives no count at all.
test.each<[StreetItem['hints'], number | undefined]>([
  [{ lanes_forward: '2', lanes_backward: '1' }, 3],
  [{ lanes_backward: 3 }, 4],
  [{ lanes_forward: 2 }, 3],
  [{ lanes_forward: 2, oneway: true }, 2],
  [{ lanes_forward: '2;3' }, undefined],
])('of a street with the hints %j the map tells %j lanes', (hints, count) => {
  expect(way('0,0 900,0', { hints }).laneCount).toBe(count)
  // An explicit lane count wins over the sum of the directions.
  expect(way('0,0 900,0', { hints, laneCount: '5' }).laneCount).toBe(5)
  // An absurd count is kept below 100, so that one slip in the data cannot produce a street of
  // enormous width.
  expect(way('0,0 900,0', { hints, laneCount: 1e9 }).laneCount).toBeLessThan(100)
})

/** Where a ring of 75 ft radius has its sixteen corners. */
const cornerAt = (i: number, radius = 900) => {
  // Steps of 22.5°. Indexes past 15 go round again, so corner 16 meets corner 0 up to rounding
  // error, and fractions give points between corners.
  const angle = (i * Math.PI) / 8
  return `${radius * Math.cos(angle)},${radius * Math.sin(angle)}`
}
/** A ring that is split at its arms, which lie at these corners. */
function roundabout(corners: readonly number[]) {
  const arcs = corners.map((first, i) => {
    // The steps from this arm to the next one, from 1 to 16. With arms at 0, 5 and 11 the last arc
    // gets (0 - 11 + 15) % 16 + 1 = 5 steps and so crosses corner 0. Adding 15 before and 1 after
    // the remainder makes a lone arm yield a full ring of 16, not an empty arc.
    const count = ((corners[(i + 1) % corners.length] - first + 15) % 16) + 1
    return way(Array.from({ length: count + 1 }, (_, k) => cornerAt(first + k)).join(' '), {
      hints: { oneway: true },
    })
  })
  // Arcs come before arms, so the merged ring is expected as the first street. The arms run
  // straight outwards from radius 900 to 4000.
  return [...arcs, ...corners.map((corner) => way(`${cornerAt(corner)} ${cornerAt(corner, 4000)}`))]
}

test.each([
  [2, [0, 8]],
  [3, [0, 5, 11]],
  [4, [0, 4, 8, 12]],
])('a roundabout that bends by 22° at each of its %i arms is one closed street', (count, corners) => {
  const { streets, transitions } = connectStreets(roundabout(corners))
  expect(streets.map(({ gpaAxis }) => gpaAxis.isClosed)).toEqual([true, ...Array(count).fill(false)])
  // Sixteen chords, each 2 · 900 · sin(π/16) long, make about 5619. A missing or doubled piece of
  // the ring would show here, even if the street still counted as closed.
  expect(streets[0].gpaAxis.getLength()).toBeCloseTo(32 * 900 * Math.sin(Math.PI / 16))
  expect(transitions).toEqual([])
})

/** A ring in so many arcs, which the map calls a roundabout, and an arm that goes on from each along it. */
function calledRoundabout(arcs: number, about: (arc: number) => Omit<StreetItem, 'path'> = () => ({})) {
  // `arcs` has to divide 16, or the corners would not fall on whole steps.
  const span = 16 / arcs
  return Array.from({ length: arcs }, (_, i) => {
    const [first, last] = [i * span, (i + 1) * span]
    const line = Array.from({ length: span + 1 }, (_, k) => cornerAt(first + k)).join(' ')
    // The arm leaves nearly along the ring, with the same name and direction as the arc before it.
    // It is therefore a tempting continuation, which only the roundabout hint rules out.
    const arm = `${cornerAt(last)} ${cornerAt(last + 0.7, 1000)} ${cornerAt(last + 1, 4000)}`
    const { hints, ...rest } = about(i)
    return [
      way(line, { name: 'Ring', ...rest, hints: { oneway: true, roundabout: true, ...hints } }),
      way(arm, { name: 'Ring', hints: { oneway: true } }),
    ]
  }).flat()
}

test.each([1, 2, 4, 8])('in %i arcs, what the map calls a roundabout is one ring of its own', (count) => {
  // Only the first arc knows its lanes and the arcs all have different names. Neither may split
  // the ring, and the 3 lanes must reach the whole of it.
  const lanes = (arc: number) => ({ laneCount: arc ? undefined : 3, name: `Street ${arc}` })
  for (const about of [undefined, lanes])
    for (const ways of [calledRoundabout(count, about), calledRoundabout(count, about).toReversed()]) {
      // With `about` undefined the default of `calledRoundabout` applies, so the ring has no lane
      // count and `about && 3` is undefined as well. The arms each remain a street, which makes 1
      // + count in total.
      const { streets, transitions } = connectStreets(joinStreets(ways))
      const rings = streets.filter(({ gpaAxis }) => gpaAxis.isClosed)
      expect(rings.map(({ gpaAxis }) => Math.round(gpaAxis.getLength()))).toEqual([5619])
      expect([streets.length, rings[0].laneCount, transitions]).toEqual([1 + count, about && 3, []])
    }
})

test('two roundabouts that touch stay two, and one that leaves the area stays an arc', () => {
  // Turns the ways by half a circle about the point far/2,0, which keeps the direction of travel
  // round the ring. With 1800 the second ring is centred on 1800,0 and touches the first one in
  // 900,0.
  const aside = (ways: readonly Way[], far = 1800) =>
    ways.map((one) => ({ ...one, line: one.line.map(({ x, y }) => new GeomPoint(far - x, -y)) }))
  const arcs = (count: number) => calledRoundabout(count).filter(({ isRoundabout }) => isRoundabout)
  const [first, second] = arcs(2)
  // The halves of the first ring are given with the other ring's arcs between them, so neighbours
  // in the list are no hint to what belongs together.
  const rings = joinStreets([second, ...aside(arcs(4)), first])
  expect(rings.map(({ isClosed, line }) => [isClosed, Math.round(lengthOf(line))])).toEqual([
    [true, 5619],
    [true, 5619],
  ])
  // `slice(1)` drops the first arc but keeps its arm. What is left of that ring is three quarters
  // of 5619, or 4214, and it must not be closed by force. The second ring lies 9000 away, beyond
  // the reach of the arms.
  const open = [...calledRoundabout(4).slice(1), ...aside(arcs(1), 9000)]
  const { streets, transitions } = connectStreets(joinStreets(open.toReversed()))
  expect(streets.slice(0, 2).map(({ gpaAxis }) => Math.round(gpaAxis.getLength()))).toEqual([4214, 5619])
  expect(transitions).toEqual([])
})

test('a roundabout has the lanes of its longest arc', () => {
  const arc = (first: number, last: number, laneCount: number) => {
    const corners = Array.from({ length: last - first + 1 }, (_, i) => cornerAt(first + i))
    return way(corners.join(' '), { laneCount, hints: { oneway: true, roundabout: true } })
  }
  // The arcs span 4, 9 and 3 steps. The expected 2 belongs to the longest one, and is neither the
  // first count nor the highest.
  const arcs = [arc(0, 4, 1), arc(4, 13, 2), arc(13, 16, 3)]
  for (const ways of [arcs, arcs.toReversed()])
    expect(joinStreets(ways).map(({ laneCount }) => laneCount)).toEqual([2])
})

test('a roundabout over a motorway is a bridge only where its arcs are', () => {
  // Arcs 1 and 3 are bridges and have ground between them, so merging the ring must leave two
  // separate sections.
  const ways = calledRoundabout(4, (arc) => (arc % 2 ? { hints: bridge } : {}))
  const [ring] = connectStreets(joinStreets(ways)).streets.filter(({ gpaAxis }) => gpaAxis.isClosed)
  expect(ring.hints.bridgeSections).toHaveLength(2)
})

test('a roundabout out of which a ramp goes straight on stays in its pieces, and no street meets itself', () => {
  // At 0,900 the ring heads left, and so does the ramp, which makes it a rival to the next arc.
  // Without it, a ring with these four arms closes into one street in the table above.
  const ramp = way('0,900 -960,1050 -3000,1800', { hints: { oneway: true } })
  const { streets } = connectStreets([...roundabout([0, 4, 8, 12]), ramp])
  // Four arcs, four arms and the ramp: nothing has been merged.
  expect(streets).toHaveLength(9)
  for (const { gpaAxis } of streets) {
    // A repeated point within one axis would mean that the street runs through itself.
    const points = pointsOf(gpaAxis).map(({ x, y }) => `${Math.round(x)},${Math.round(y)}`)
    expect(new Set(points).size).toBe(points.length)
  }
})

test('a ramp that goes straight on out of a roundabout with two arms is no street that meets itself', () => {
  const about = { laneCount: 1, hints: { oneway: true } }
  // The arcs run from corner 4 to 8 and from 8 round to 20, which is corner 4 again. There, at
  // 0,900, the ramp sets off nearly straight on from the second arc.
  const arc = (first: number, count: number) =>
    way(Array.from({ length: count + 1 }, (_, i) => cornerAt(first + i)).join(' '), about)
  const ramp = way('0,900 -960,1050 -3000,1800', about)
  const ways = joinStreets([arc(4, 4), arc(8, 12), ramp, way('-900,0 -4000,0', { laneCount: 2 })])
  expect(connectStreets(ways).streets).toHaveLength(3)
})

// The middle way is about 100 long and too short to be a street of its own. It vanishes into the
// transition between A and B, each of which gives up 300, and its bridge survives as a section
// that begins after the 300 taken from B.
test('a short way between two bends becomes part of one transition', () => {
  const { streets, transitions } = connectStreets([
    way('-2000,0 0,0', { name: 'A' }),
    way('0,0 94,34', { hints: bridge }),
    way('94,34 2094,34', { name: 'B' }),
  ])
  expect(streets.map(({ name, gpaAxis }) => `${name} ${textOf(pointsOf(gpaAxis))}`)).toEqual([
    'A -2000,0 -300,0',
    'B 394,34 2094,34',
  ])
  expect(rounded(transitions)).toMatchObject([
    {
      startStreet: 1,
      startEnd: true,
      stopStreet: 0,
      stopEnd: false,
      trimHints: { bridgeSections: [{ start: 300, end: 395 }] },
    },
  ])
})

/** In feet, a street on each line: its name, its lanes, `>` when it is one-way, `^` when it is a bridge, and its course. */
function network(text: string) {
  const ways = text
    .trim()
    .split('\n')
    .map((line) => {
      // The lines of a case are indented, so each is trimmed before it is split.
      const [name, lanes, ...course] = line.trim().split(' ')
      const points = course.map((pair) => new GeomPoint(...pair.split(',').map((feet) => 12 * Number(feet))))
      // Spreading `false` adds nothing, so a street without a mark gets empty hints.
      const hints = { ...(lanes.endsWith('>') && { oneway: true }), ...(lanes.endsWith('^') && bridge) }
      // The mark is cut off the lanes and the rest stays text. A bare `>` leaves no digits, which
      // makes a one-way street of unknown lanes.
      return createWay({ name, laneCount: lanes.replace(/\D/, ''), hints }, points)
    })
  const { streets, transitions } = connectStreets(ways)
  const feet = ({ x, y }: GeomPoint) => `${Math.round(x / 12) + 0},${Math.round(y / 12) + 0}`
  // Streets come first, in the order that `connectStreets` gives them, then the transitions. A
  // nameless street, such as one that is inserted before a split, shows as `-`. Lengths are
  // rounded to whole feet, so smaller shifts go unnoticed.
  return [
    ...streets.map(({ name = '-', laneCount, gpaAxis }) =>
      [name, laneCount, ...pointsOf(gpaAxis).map(feet)].join(' '),
    ),
    ...transitions.map(({ startPoint, stopPoint }) => `transition ${feet(startPoint)} ${feet(stopPoint)}`),
  ]
}

// Lanes are 12 ft wide, which explains most offsets. A road of 3 lanes spans -18 to 18, so where
// it forks, the piece of 2 lanes begins at -6 and the single lane at 12. Carriageways of 3 and 2
// lanes need 18 + 12 = 30 ft between their lines: at 28 each moves out by 1, at 32 each moves in
// by 1. With 2 and 4 lanes, 36 ft are needed where the map has 32, so -15 and 17 become -17 and
// 19.
test.each([
  [
    'a street crosses where the lanes change: all run up to it',
    `West 5 -200,0 0,0
     East 3 0,0 200,0
     Cross 2 0,-200 0,200`,
    ['West 5 -200,0 0,0', 'East 3 0,0 200,0', 'Cross 2 0,-200 0,200'],
  ],
  [
    'opposite the stem of a T the narrower road tapers behind the corner, 12 + 15 ft from the middle',
    `West 5 -200,0 0,0
     East 3 0,0 227,0
     Stem 2 0,0 0,200`,
    ['West 5 -200,0 0,0 27,0', 'East 3 127,0 227,0', 'Stem 2 0,0 0,200', 'transition 127,0 27,0'],
  ],
  [
    'a transition leaves room for the lanes at the next junction, whose corner ends 27 ft from its middle',
    `West 4 -400,0 0,0
     East 2 0,0 47,0 400,0
     Cross 2 47,-200 47,200`,
    ['West 4 -400,0 -100,0', 'East 2 10,0 400,0', 'Cross 2 47,-200 47,200', 'transition 10,0 -100,0'],
  ],
  [
    'where it is the only one up to that junction, it takes 50 ft of the 73',
    `West 5 -400,0 0,0 200,0
     East 4 500,0 200,0
     Cross 2 100,-200 100,200`,
    ['West 5 -400,0 150,0', 'East 4 500,0 300,0', 'Cross 2 100,-200 100,200', 'transition 300,0 150,0'],
  ],
  [
    'between two junctions that leave it no room, there is none',
    `West 2 -200,0 0,0
     East 1 0,0 200,0
     Cross 2 -20,-200 -20,200
     Cross 2 20,-200 20,200`,
    ['West 2 -200,0 0,0', 'East 1 0,0 200,0', 'Cross 2 -20,-200 -20,200', 'Cross 2 20,-200 20,200'],
  ],
  [
    'at a fork the wider road runs up to it, and tapers on the narrower one',
    `Road 5 -400,0 0,0
     Road 3 0,0 600,0
     Ramp 1 0,0 400,80`,
    ['Road 5 -400,0 0,0 3,0', 'Road 3 166,0 600,0', 'Ramp 1 0,0 400,80', 'transition 166,0 3,0'],
  ],
  [
    'where a ramp brings lanes, the road becomes wider behind it',
    `Road 3> -600,0 0,0
     Road 5> 0,0 600,0
     Ramp 1> -400,-80 0,0`,
    ['Road 3 -600,0 0,0 3,0', 'Road 5 166,0 600,0', 'Ramp 1 -400,-80 0,0', 'transition 166,0 3,0'],
  ],
  [
    'where a lane begins at a side street, the road has it from there on',
    `Road 2> -400,0 0,0
     Road 3> 0,0 400,0
     Side 1 0,200 0,0`,
    ['Road 2 -400,0 -21,0', 'Road 3 0,0 400,0', 'Side 1 0,200 0,0', 'transition 0,0 -21,0'],
  ],
  [
    'a one-way road that bends at side streets stays one, up to where its lanes change',
    `Ramp 2> 200,60 600,60
     Ramp 2> 0,0 200,60
     Road 4> 600,60 1200,60
     Ramp 2> -200,0 0,0
     Side 2 0,0 0,-200
     Side 2 200,60 200,260`,
    [
      'Road 4 700,60 1200,60',
      'Ramp 2 -200,0 0,0 200,60 575,60',
      'Side 2 0,0 0,-200',
      'Side 2 200,60 200,260',
      'transition 700,60 575,60',
    ],
  ],
  [
    'between two ramps that bring lanes, the road becomes wider before them: it has no waist',
    `Road 3> -600,0 0,0
     Road 4> 0,0 600,0
     Left 2> -400,80 0,0
     Right 2> -400,-80 0,0`,
    [
      'Road 3 -600,0 -140,0',
      'Road 4 -3,0 0,0 600,0',
      'Left 2 -400,80 0,0',
      'Right 2 -400,-80 0,0',
      'transition -3,0 -140,0',
    ],
  ],
  [
    'opposite the stem of a T whose next side street is near, the road tapers within the junction',
    `West 5 -200,0 0,0
     East 3 0,0 227,0
     Stem 2 0,0 0,200
     Near 2 60,0 60,-200`,
    [
      'West 5 -200,0 -100,0',
      'East 3 17,0 227,0',
      'Stem 2 0,0 0,200',
      'Near 2 60,0 60,-200',
      'transition 17,0 -100,0',
    ],
  ],
  [
    'two ramps meet the road at a slant, and hide no corner of it: it tapers behind them',
    `West 5 -400,0 0,0
     East 3 0,0 400,0
     Off 1> 0,0 150,150
     On 1> 150,-150 0,0`,
    [
      'West 5 -400,0 0,0 53,0',
      'East 3 216,0 400,0',
      'Off 1 0,0 150,150',
      'On 1 150,-150 0,0',
      'transition 216,0 53,0',
    ],
  ],
  [
    'a ramp that goes straight on does not take the taper of the road',
    `West 5 -400,0 0,0
     East 3 0,0 400,0
     Ramp 2> -150,-90 0,0`,
    ['West 5 -400,0 0,0 3,0', 'East 3 166,0 400,0', 'Ramp 2 -150,-90 0,0', 'transition 166,0 3,0'],
  ],
  [
    'where one direction forks at a crossing, the lanes lie where the map has them',
    `Road 5> -200,0 0,0
     Road 3> 0,0 200,0
     Turn 2> 0,0 200,40
     Cross 2 0,-200 0,200`,
    ['Road 5 -200,0 0,0', 'Road 3 0,0 200,0', 'Turn 2 0,0 200,40', 'Cross 2 0,-200 0,200'],
  ],
  [
    'a lane that forks off begins beside its road, and then follows the map',
    `Road 3> -200,0 0,0
     Road 2> 0,0 300,0
     Road 1> 0,0 60,12 90,60`,
    ['Road 3 -200,0 0,0', 'Road 2 0,-6 5,-6 75,0 300,0', 'Road 1 0,12 5,12 65,19 90,60'],
  ],
  [
    'a lane that forks off to a junction is back on its line 37 ft before it',
    `Road 3> -200,0 0,0
     Road 2> 0,0 300,0
     Turn 1> 0,0 70,14 97,14
     Cross 2 97,-200 97,200`,
    [
      'Road 3 -200,0 0,0',
      'Road 2 0,-6 5,-6 65,0 300,0',
      'Turn 1 0,12 5,12 61,12 70,14 97,14',
      'Cross 2 97,-200 97,200',
    ],
  ],
  [
    'what passes on a bridge is no junction',
    `West 4 -400,0 0,0
     East 2 0,0 400,0
     Over 2^ 47,-200 47,200`,
    ['West 4 -400,0 -100,0', 'East 2 25,0 400,0', 'Over 2 47,-200 47,200', 'transition 25,0 -100,0'],
  ],
  [
    'round a corner the wider road goes on for half its width',
    `West 4 -200,0 0,0
     North 2 0,0 0,227`,
    ['West 4 -200,0 0,0 0,27', 'North 2 0,127 0,227', 'transition 0,127 0,27'],
  ],
  [
    'a road of four lanes becomes two carriageways that begin side by side',
    `Road 4 -200,0 0,0
     Out 2> 0,0 60,-20 300,-20
     In 2> 300,20 60,20 0,0`,
    ['Road 4 -200,0 0,0', 'Out 2 0,-12 5,-12 47,-16 60,-20 300,-20', 'In 2 300,20 60,20 47,16 5,12 0,12'],
  ],
  [
    'carriageways run straight into the crossing at which a road splits, each as far beside its line',
    `Road 6 -200,0 0,0
     Road 2> 0,0 30,-15 300,-15
     Road 4> 300,17 30,17 0,0
     Cross 2 0,-200 0,200`,
    [
      'Road 6 -200,0 0,0',
      'Road 2 0,-17 5,-17 46,-17 300,-17',
      'Road 4 300,19 45,19 5,19 0,19',
      'Cross 2 0,-200 0,200',
    ],
  ],
  [
    'the fifth lane ends before',
    `Road 5 -400,0 0,0
     Out 2> 0,0 60,-20 300,-20
     In 2> 300,20 60,20 0,0`,
    [
      'Road 5 -400,0 -145,0',
      'Out 2 0,-12 5,-12 47,-16 60,-20 300,-20',
      'In 2 300,20 60,20 47,16 5,12 0,12',
      '- 4 -10,0 0,0',
      'transition -10,0 -145,0',
    ],
  ],
  [
    'carriageways that lie over each other by 2 ft move beside each other, each by as much',
    `Road 3> 0,0 400,0
     Road 2> 400,28 0,28`,
    ['Road 3 0,-1 400,-1', 'Road 2 400,29 0,29'],
  ],
  [
    'carriageways with a gap of 2 ft close it',
    `Road 3> 0,0 400,0
     Road 2> 400,32 0,32`,
    ['Road 3 0,1 400,1', 'Road 2 400,31 0,31'],
  ],
  [
    'where the other one has ended, a carriageway comes back within 15 ft for each foot',
    `Road 4> 0,0 200,0
     Road 4> 600,37 0,37`,
    ['Road 4 0,-6 200,-6', 'Road 4 600,37 295,37 210,43 0,43'],
  ],
  [
    'carriageways that end on opposite sides of a crossing stay where the map has them',
    `Road 4> -400,0 0,0
     Road 4> 400,30 0,30
     Cross 2 0,-200 0,200`,
    ['Road 4 -400,0 0,0', 'Road 4 400,30 0,30', 'Cross 2 0,-200 0,200'],
  ],
  [
    'carriageways of unknown lanes have those of the road',
    `Road 2 -200,0 0,0
     Out > 0,0 60,-20 300,-20
     In > 300,20 60,20 0,0`,
    ['Road 2 -200,0 0,0', 'Out 1 0,-6 5,-6 47,-16 60,-20 300,-20', 'In 1 300,20 60,20 47,16 5,6 0,6'],
  ],
])('%s', (_, ways, expected) => {
  // The whole list is compared in order, so a surplus street or transition fails a case as well as
  // a misplaced point does.
  expect(network(ways)).toEqual(expected)
})

/** Fractions of the streets at which their names lie. */
const placesOfNames = (lines: Record<string, string>, crosswalks: string[] = []) =>
  connectStreets(
    Object.entries(lines).map(([name, line]) => way(line, { name: name.replace(/\d/, '') })),
    crosswalks.map(lineOf),
  ).streets.map(({ namePlace }) => namePlace)

// The lines are in feet. The lane number is that of one carriageway, and the road before the split
// has twice as many.
test.each([
  ['at a crossing', 2, ['0,0 100,-20 400,-20', '400,20 100,20 0,0', '0,-200 0,200']],
  ['in a bend', 2, ['0,0 100,10 400,10', '400,50 100,50 0,0']],
  ['into many lanes', 4, ['0,0 104,-31 400,-31', '400,8 104,8 0,0']],
  ['into lines that part unevenly', 4, ['0,0 62,-16 400,-16', '400,30 52,30 0,0']],
])('between a road that splits %s and its median, a line parts the directions', (_, lanes, others) => {
  const ways = ['-400,0 0,0', ...others]
  const hints = [{}, { oneway: true }, { oneway: true }, {}]
  // Turns each whole number of the text into inches, signs included.
  const feet = (line: string) => line.replace(/-?\d+/g, (length) => String(12 * Number(length)))
  const { streets } = connectStreets(
    ways.map((line, i) => way(feet(line), { laneCount: i ? lanes : 2 * lanes, hints: hints[i] })),
  )
  // This relies on the streets keeping the order of the ways: the road, the carriageway that leads
  // away, the one that comes back.
  const [, away, back] = streets.map(({ gpaAxis }) => gpaAxis)
  // Samples the first 60 ft behind the split. Half the width of each carriageway is lanes · 72, so
  // taking lanes · 144 from the distance of the lines leaves the clear space between the edges. It
  // has to exceed 2 inches at each sample, or there would be no room for the line.
  const gaps = [10, 20, 30, 40, 50, 60].map((at) => {
    const point = away.getPointAtLength(12 * at)
    return back.getPointClosest(point)!.distance(point) - lanes * 144
  })
  expect(Math.min(...gaps)).toBeGreaterThan(2)
})

// Bends of 4 inches vanish only if the street ends at junctions on both sides and nothing meets it
// at a bend; those of 9 stay. In the fourth row the ends stop 10 short of the crossing streets, so
// they are open and the course is kept. At 700,4 and 900,4 another street and a crosswalk end on
// the line, and straightening would tear them off.
test.each([
  ['runs straight up to its junctions if it hardly bends', '0,0 300,4 2600,-4 3000,0', '0,0 3000,0'],
  ['keeps its real bends', '0,0 300,9 2600,-9 3000,0', '0,0 300,9 2600,-9 3000,0'],
  [
    'keeps its course between them',
    '0,0 1000,200 1500,204 2000,200 3000,0',
    '0,0 1000,200 1500,204 2000,200 3000,0',
  ],
  ['keeps its course up to open ends', '10,0 300,4 2600,-4 2990,0', '10,0 300,4 2600,-4 2990,0'],
  ['still runs through the end of another one', '0,0 700,4 3000,0', '0,0 700,4 3000,0'],
  ['still runs through the end of a crosswalk', '0,0 900,4 3000,0', '0,0 900,4 3000,0'],
  ['round a block has no ends', '0,0 500,4 900,0 900,900 0,900 0,0', '0,0 500,4 900,0 900,900 0,900 0,0'],
])('a street %s', (_, line, drawn) => {
  const [street] = joinStreets([way(line)])
  // Crossing streets at both ends, and one that begins at 700,4. They follow the tested street,
  // which therefore stays at index 0.
  const others = ['0,-900 0,0 0,900', '3000,-900 3000,0 3000,900', '700,4 700,900'].map((one) => way(one))
  const { streets } = connectStreets([street, ...others], [lineOf('900,4 900,200')])
  expect(textOf(pointsOf(streets[0].gpaAxis))).toBe(drawn)
})

test('carriageways that part slowly do so without a step', () => {
  const ways = ['-4000,0 0,0', '0,0 1740,-190 9000,-190', '9000,190 1740,190 0,0']
  const { streets } = connectStreets(
    ways.map((line, i) => way(line, { laneCount: i ? 1 : 2, hints: { oneway: i > 0 } })),
  )
  // For the inner point at index i + 1, the first slice ends in it and the second begins with it,
  // so `bendBetween` gets the course before and after that point. The map's own bend is only about
  // 6°, so a sudden sideways step would stand out.
  const bends = streets.slice(1).flatMap(({ gpaAxis }) => {
    const line = pointsOf(gpaAxis)
    return line.slice(1, -1).map((_, i) => bendBetween(line.slice(0, i + 2), line.slice(i + 1)))
  })
  expect(Math.max(...bends)).toBeLessThan(15)
})

test('where carriageways part just before a junction, no speck of ground is left between them', () => {
  // As drawn, the point 90,-150 would stay bare: it lies about 75 and 79 from the two
  // carriageways, which reach only 72 to each side, and 150 from the road, which reaches 144.
  const lines = ['-2000,0 2000,0', '0,0 72,-720', '84,-720 192,0']
  const { streets } = connectStreets(
    lines.map((line, i) => way(line, { name: `${i}`, laneCount: i ? 1 : 2, hints: { oneway: i > 0 } })),
  )
  // A point is paved if it lies within half the width of some street: 144 for the road of 2 lanes,
  // 72 for a carriageway of one. The 0.01 absorbs rounding at the edge.
  const isPaved = (point: GeomPoint) =>
    streets.some(
      ({ gpaAxis }, i) => gpaAxis.getPointClosest(point)!.distance(point) <= (i === 0 ? 144 : 72) + 0.01,
    )
  // A grid just beyond the edge of the road, in the wedge between the carriageways. The sign of y
  // is turned because they lie on the negative side.
  const points = [150, 170, 190, 210, 230].flatMap((y) =>
    [60, 75, 90, 105, 120].map((x) => new GeomPoint(x, -y)),
  )
  expect(points.filter((point) => !isPaved(point)).map(String)).toEqual([])
})

// The place is a fraction of the length, so 0.3 of this street is at 600 and 0.7 at 1400. When
// 600, 1000 and 1400 are all taken, the name moves to 0.1, at 200. A parallel street or a crossing
// at 1700 does not disturb the usual 0.3.
test.each([
  ['meets no other', [], [], 0.3],
  ['is crossed near its end', ['1700,-900 1700,900'], [], 0.3],
  ['is crossed where names lie', ['600,-900 600,900'], [], 0.7],
  ['has another one beside it', ['0,300 2000,300'], [], 0.3],
  ['has a crosswalk where names lie', [], ['600,-200 600,200'], 0.7],
  [
    'has crosswalks and junctions all along',
    ['600,-900 600,900', '1400,-900 1400,900'],
    ['1000,-200 1000,200'],
    0.1,
  ],
])('the name of a street that %s lies clear of them', (_, others, crosswalks, place) => {
  const lines = Object.fromEntries(others.map((line, i) => [`Side ${i}`, line]))
  expect(placesOfNames({ Main: '0,0 2000,0', ...lines }, crosswalks)[0]).toBe(place)
})

// The street is about 2014 long, so 0.3 would fall at 604, right behind the bend at 600. The name
// moves to 0.7, well inside the sloping stretch.
test('where a street bends at the usual place of its name, that lies on a straight stretch', () => {
  expect(placesOfNames({ Main: '0,0 600,0 1600,1000' })).toEqual([0.7])
})

test('of a road that runs through a junction, only the longer side has the name', () => {
  // The digits only keep the keys of the object apart; `placesOfNames` removes them, so both
  // halves are called Main.
  const lines = { Main1: '-1500,0 0,0', Main2: '0,0 2000,0', Cross: '0,-2000 0,2000' }
  expect(placesOfNames(lines)).toEqual([undefined, 0.3, 0.3])
})

test('a long road is named again after 400 ft, and its two carriageways once', () => {
  // At 0.3 the names of the first two would be only about 300 ft apart, as the second runs the
  // other way at 400 inches beside the first, so it gets none. The name of the third lies about
  // 780 ft on, far enough to be repeated.
  const lines = { Main1: '0,0 9000,0', Main2: '9000,400 0,400', Main3: '9100,0 19000,0' }
  expect(placesOfNames(lines)).toEqual([0.3, undefined, 0.3])
})

// The hidden stretch is given in fractions of a street 2000 long: the carriageways at 900 and 1300
// make 0.45 to 0.65, and the crosswalk at 700 before the junction at 900 makes 0.35 to 0.45. Two
// streets with different names, or a crosswalk 700 away from the junction, leave the lines whole.
test.each([
  [
    'between the carriageways of the road that it crosses',
    ['A> 900,-900 900,900', 'A> 1300,900 1300,-900'],
    [],
    [0.45, 0.65],
  ],
  ['between the streets of a narrow block', ['A 900,-900 900,900', 'B 1300,900 1300,-900'], [], undefined],
  ['from a crosswalk to the junction', ['A 900,-900 900,900'], ['700,-200 700,200'], [0.35, 0.45]],
  ['at a crosswalk far from the junction', ['A 900,-900 900,900'], ['200,-200 200,200'], undefined],
])('lane lines %s', (_, others, crosswalks, hidden) => {
  const sides = others.map((text) => {
    // The first word is the name, of which only the first letter is kept; a `>` after it makes the
    // street one-way. Two sides both called A can thus pass for one road.
    const [name, ...line] = text.split(' ')
    return way(line.join(' '), { name: name[0], hints: name.endsWith('>') ? { oneway: true } : {} })
  })
  const { streets } = connectStreets([way('0,0 2000,0'), ...sides], crosswalks.map(lineOf))
  expect(streets[0].withoutLines.map(({ start, end }) => [start, end])).toEqual(hidden ? [hidden] : [])
})
