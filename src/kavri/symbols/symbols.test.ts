/*
 * Checks the helpers that carry a symbol's label, paint and length from one aspect to another, and
 * those that prepare its text, data rows, table and evidence. Each test calls them directly with
 * small literal values, and no state passes from one test to the next. Several inputs are
 * deliberately incomplete or of the wrong type, as the lists may come from a file or a host.
 */
import { expect, test } from 'vitest'
import { GeomRect } from '../utility/GeomRect'
import { Matrix } from '../utility/Matrix'
import { carryLabel, carryPaint, lengthKeepingScale, nextInRing } from './aspects'
import { knownEvidence } from './evidence'
import { placeInside } from './insideText'
import { dataText, mergeDecoded, readRows } from './rows'
import { initialTableTextSize, layOutTable } from './table'

test('a ring leads on and back; nothing leads from a name that it lacks', () => {
  const rings = { a: 'b', b: 'c', c: 'a', d: 'a' }
  expect([nextInRing(rings, 'a'), nextInRing(rings, 'a', 'prev')]).toEqual(['b', 'c'])
  // Nothing leads to d, so it has no previous name. A plain lookup of "constructor" would find
  // what every object inherits, so the ring has to answer for its own names only.
  expect([nextInRing(rings, 'd', 'prev'), nextInRing(rings, 'constructor')]).toEqual([undefined, undefined])
})

const BESIDE = [0, 1, 2, 3]
/**
 * In these cases 4 is the place inside the symbol.
 */
const ANY = [0, 1, 2, 3, 4]

// Each case gives the label, the places before and after, whether there is a half turn, and the
// expected label. The inside colour is remembered only while the label is out because there was no
// place inside. In the fourth case 4 was available and the label was still at 2, so the memory is
// dropped.
test.each([
  ['white leaves the symbol as black', [4, '#ffffff'], ANY, BESIDE, false, [0, '#000000', '#FFFFFF']],
  ['and goes back in as white', [0, '#000000', '#FFFFFF'], BESIDE, ANY, false, [4, '#FFFFFF']],
  [
    'it waits through other aspects',
    [1, '#000000', '#FFFFFF'],
    BESIDE,
    BESIDE,
    false,
    [1, '#000000', '#FFFFFF'],
  ],
  ['what the user took out stays out', [2, '#000000', '#FFFFFF'], ANY, ANY, false, [2, '#000000']],
  ['inside stays inside', [4, '#FF0000'], ANY, ANY, true, [4, '#FF0000']],
  ['a half turn takes it to the other side', [0, '#FF0000'], BESIDE, BESIDE, true, [2, '#FF0000']],
  ['a place that is gone', [1, '#FF0000'], BESIDE, [4], false, [4, '#FF0000']],
] as const)(
  'label across aspects: %s',
  (_, [position, color, insideColor], before, after, isHalfTurn, expected) => {
    const label = carryLabel({ position, color, insideColor }, { before, after }, isHalfTurn)
    // A missing inside colour passes as undefined here, since toEqual ignores undefined
    // properties.
    expect(label).toEqual({ position: expected[0], color: expected[1], insideColor: expected[2] })
  },
)

test('paint waits while the underside shows', () => {
  const under = carryPaint({ fill: 'red', fillPainted: undefined }, 'bottom', undefined)
  expect(under).toEqual({ fill: '#FFFFFF', fillPainted: 'red' })
  // The painted red outlasts a second underside, and neither grey nor blue replaces it.
  expect(carryPaint(carryPaint(under, 'bottom', 'grey'), 'front', 'blue')).toEqual({ fill: 'red' })
})

// 100 / 80 gives 1.25, but 99.5 is close enough to count as unchanged, and a length of 0 must not
// lead to a division.
test.each([
  [['top', 'side'], 80, 1.25],
  [['top', 'side'], 99.5, 1],
  [['top', 'front'], 40, 1],
  [['top', 'side'], 0, 1],
])('from %s, 100 long, to %d', (subClasses, after, scale) => {
  expect(lengthKeepingScale(subClasses, 100, after)).toBe(scale)
})

// The result is the negated clockwise angle, so 30 becomes -330. With noInvert both quarter turns
// end at -270: 90 is 270 clockwise and stays, while -90 is 90 clockwise and is turned over.
test.each([
  [0, 'withShape', 0],
  [30, undefined, -330],
  [180, 'withShape', -180],
  [180, 'noInvert', 0],
  [90, 'noInvert', -270],
  [-90, 'noInvert', -270],
  [30, 'noRotate', 0],
])('a text in a symbol turned by %d°, %s', (rotation, rule, expected) => {
  const area = new GeomRect({ x: -30, y: -11.97 }, { x: 30, y: -39.97 })
  const { rAlign, rotateDeg } = placeInside(area, Matrix.rotation(rotation), 0.1, rule)
  // The line width comes off on both sides: 60 - 0.2 and 28 - 0.2.
  expect([rAlign.Width(), rAlign.Height(), rotateDeg]).toEqual(
    [59.8, 27.8, expected].map((n) => expect.closeTo(n)),
  )
  // Turned back, the centre must be that of the area, (-11.97 - 39.97) / 2 = -25.97.
  expect(Matrix.rotation(-rotation).apply(rAlign.Center()).toString()).toBe('0,-25.97')
})

test.each([
  [
    [3, undefined, undefined],
    [3, 4, 5],
  ],
  [
    [undefined, undefined],
    [0, 1],
  ],
  [
    [undefined, '3', 3],
    [4, 3, 5],
  ],
])('rows with the ids %j get %j', (ids, expected) => {
  // The null and the row without a name drop out first. New ids count on from the highest given
  // one, even if that comes later: in the last case the first row gets 4, '3' is read as 3, and
  // the repeated 3 becomes 5.
  expect(readRows([null, ...ids.map((id) => ({ name: 'n', id })), {}]).map(({ id }) => id)).toEqual(expected)
})

test('the data text keeps the space of an empty value, but none at the end', () => {
  const values = ['', 'Ford', 'F150', ''].map((value) => ({ name: 'n', value, show: true }))
  // The colour row has no show flag, so it is left out.
  expect(dataText([...values, { name: 'Color', value: 'red' }])).toBe(' Ford F150')
})

test('decoded values fill rows of any case, and empty ones change nothing', () => {
  const rows = ['MAKE', 'Model'].map((name) => ({ name, value: 'old', show: true }))
  // Null and the empty string both count as unknown: Model keeps its old value, and no row is
  // added for Year.
  const decoded = Object.entries({ Make: 'Ford', Model: null, TypeId: 60, Year: '' })
  expect(
    mergeDecoded(
      rows,
      decoded.map(([Variable, Value]) => ({ Variable, Value })),
    ),
  ).toEqual([
    { name: 'MAKE', value: 'Ford', show: true },
    { name: 'Model', value: 'old', show: true },
    { name: 'TypeId', value: '60', show: false },
  ])
})

test('a table of two rows, from left to right and from right to left', () => {
  // The width is 4 + 30 + 3 for the names and 3 + 50 + 4 for the values, 94 in all, centred on 0.
  // From right to left the same distances are mirrored, and a start is then the right end of its
  // text.
  const content = { rows: 2, names: 30, values: 50, size: 12, lineWidth: 1 }
  const common = {
    width: 94,
    height: 30,
    rules: [0],
    baselines: [3.54, -11.46].map((y) => expect.closeTo(y)),
  }
  expect(layOutTable({ ...content, isRightToLeft: false })).toEqual({
    ...common,
    ...{ nameColumn: { left: -47, width: 37 }, divider: -10, nameStart: -43, valueStart: -7 },
  })
  expect(layOutTable({ ...content, isRightToLeft: true })).toEqual({
    ...common,
    ...{ nameColumn: { left: 10, width: 37 }, divider: 10, nameStart: 43, valueStart: 7 },
  })
})

test.each([
  [30, 5, 12],
  [30, 1, 30],
  [8, 1, 10],
  [50, 1, 36],
])('with texts of %d, a table of %d rows begins at %d', (usual, rows, size) => {
  // More rows make the text smaller, and a single row stays between 10 and 36.
  expect(initialTableTextSize(usual, rows)).toBe(size)
})

test('evidence keeps the order of choice, and only ids that the host has exactly', () => {
  const records = [
    { id: 7, code: 'A1' },
    { id: 9, code: 'B2' },
  ]
  // The ids are compared strictly, so '7' doesn't find the record 7. The label follows these
  // entries, not the order of the records.
  const entries = [9, 12, '7', 7].map((id) => ({ id }))
  expect(knownEvidence(entries, records)).toEqual({ kept: [{ id: 9 }, { id: 7 }], label: 'B2,A1' })
})
