import { expect, test } from 'vitest'
import { unpackFax } from './fax'

const PAGE = `
............................................
..####.......#...#..........................
..#..#......##...#####################......
..####.......#...#...................#......
..#..#......###..#..#.#.#.#.#.......##......
############################################
#.#.#.#.#.#....#########################.###
..........###.####..##.#.##..#...##....##.#.
........##..###.#..#..##.#..##.#..#.#.#..###
`.trim()
const [WIDTH, ROWS] = [44, 9]

const fromHex = (text: string) => Uint8Array.from(text.match(/../g)!, (byte) => Number.parseInt(byte, 16))

function show(bytes: Uint8Array, width: number): string {
  const bits = Array.from(bytes, (byte) => byte.toString(2).padStart(8, '0')).join('')
  const rows = bits.match(new RegExp(`.{${8 * Math.ceil(width / 8)}}`, 'g')) ?? []
  return rows.map((row) => row.slice(0, width).replaceAll('0', '.').replaceAll('1', '#')).join('\n')
}

/** What libtiff makes of the page. */
const packed: [string, number, boolean, boolean, string][] = [
  [
    'by its runs',
    2,
    false,
    false,
    '2d77ea113074ebb80d9c77ea10c5c074eba74e8743a1d0ebfe3505403543a1d0e8743ab0303c3c3b7c743eea3bc743809ef0e9d3e3a7c74e8743a780',
  ],
  [
    'as it is sent',
    3,
    false,
    false,
    '0012d00177ea11300174ebb80d9c002efd4218b8005d3ae9d3a1d0e8743aff8004d4150004d50e8743a1d0eac0c0f0009e1dbe3a1f751de3a1c0067bc3a74f8e9f1d3a1d0e9e',
  ],
  [
    'sent by edges and runs',
    3,
    true,
    false,
    '00019680011767d185000141174b21b3800146f2866001ba75d3a743a1d0e875ff00010422222222245350014a1ca1ca1ca1ca1cab206078000108888c345b9c72873b9507b6128001cf7874e9f1d3e3a743a1d3c0',
  ],
  [
    'with the marks of its end',
    3,
    false,
    false,
    '0012d00177ea11300174ebb80d9c002efd4218b8005d3ae9d3a1d0e8743aff8004d4150004d50e8743a1d0eac0c0f0009e1dbe3a1f751de3a1c0067bc3a74f8e9f1d3a1d0e9e001001001001001001',
  ],
  [
    'by its edges',
    4,
    false,
    false,
    '9767d185822e96436746f2867045d27974474474474474b084444444448a6b2872872872872872ac8181e222230d16e71ca1cee541ed84a102084111d209694204e08a1c24c0040040',
  ],
  [
    'with its bits reversed',
    4,
    false,
    true,
    'e9e68ba1417469c2e6624f610ea24b9e2ee2222ee2222e0d212222222251d6144ee1144ee1144e3581814744c4b068e7388573a782b72185401082884b909642200751382403200002',
  ],
]

test.each(packed)('a page packed %s', (_, packing, hasEdges, isReversed, bytes) => {
  const page = unpackFax(fromHex(bytes), WIDTH, ROWS, { packing, hasEdges, isReversed })
  expect(show(page, WIDTH)).toBe(PAGE)
})

test('of a row that was damaged on its way the rest is white, and the others come', () => {
  const [, , , , sent] = packed[1]
  const bytes = fromHex(sent)
  // In the third row.
  bytes.fill(0, 12, 12 + 1)
  const rows = show(
    unpackFax(bytes, WIDTH, ROWS, { packing: 3, hasEdges: false, isReversed: false }),
    WIDTH,
  ).split('\n')
  const expected = PAGE.split('\n')
  expect(rows.map((row, i) => row === expected[i])).toEqual(expected.map((_, i) => i !== 2))
})

test.each(packed)(
  'a page packed %s has fewer rows than it claims',
  (_, packing, hasEdges, isReversed, bytes) => {
    const page = unpackFax(fromHex(bytes), WIDTH, ROWS + 2, { packing, hasEdges, isReversed })
    expect(show(page, WIDTH)).toBe([PAGE, ...Array(2).fill('.'.repeat(WIDTH))].join('\n'))
  },
)

test('runs of thousands', () => {
  const bits = '000000011111 000000011111 11011 101010 1101'.replaceAll(' ', '')
  const bytes = Uint8Array.from(bits.padEnd(40, '0').match(/.{8}/g)!, (byte) => Number.parseInt(byte, 2))
  const page = unpackFax(bytes, 2 * 2560 + 64 + 16, 1, { packing: 2, hasEdges: false, isReversed: false })
  expect([page.length, page.every((byte) => byte === 0)]).toEqual([650, true])
})

test('rows that are longer than the page, and codes that there are not, are damage', () => {
  const [runs, , , , edges] = packed.map(([, packing, hasEdges, isReversed, bytes]) => ({
    kind: { packing, hasEdges, isReversed },
    bytes: fromHex(bytes),
  }))
  expect(() => unpackFax(runs.bytes, WIDTH - 8, ROWS, runs.kind)).toThrow('Too long')
  // In the last row.
  edges.bytes.fill(0, -10, -6)
  expect(() => unpackFax(edges.bytes, WIDTH, ROWS, edges.kind)).toThrow('Unknown code')
})

test.each([2, 3, 4])('a damaged page is refused: packing %i', (packing) => {
  const noise = Uint8Array.from({ length: 40 }, () => 1)
  expect(() => unpackFax(noise, 100, 50, { packing, hasEdges: false, isReversed: false })).toThrow()
})
