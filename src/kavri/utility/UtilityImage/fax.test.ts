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
`.trim()
const [WIDTH, ROWS] = [44, 7]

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
    '2d77ea113074ebb80d9c77ea10c5c074eba74e8743a1d0ebfe3505403543a1d0e8743ab0303c',
  ],
  [
    'as it is sent',
    3,
    false,
    false,
    '0012d00177ea11300174ebb80d9c002efd4218b8005d3ae9d3a1d0e8743aff8004d4150004d50e8743a1d0eac0c0f0',
  ],
  [
    'sent by edges and runs',
    3,
    true,
    false,
    '00019680011767d1850001ba75dc06ce000146f2866001ba75d3a743a1d0e875ff00010422222222245350019aa1d0e8743a1d58181e',
  ],
  [
    'by its edges',
    4,
    false,
    false,
    '9767d185822e96436746f2867045d27974474474474474b084444444448a6b2872872872872872ac8181e0020020',
  ],
  [
    'with its bits reversed',
    4,
    false,
    true,
    'e9e68ba1417469c2e6624f610ea24b9e2ee2222ee2222e0d212222222251d6144ee1144ee1144e35818107400004',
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
  expect(rows.map((row, i) => row === expected[i])).toEqual([true, true, false, true, true, true, true])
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

test.each([2, 3, 4])('a damaged page is refused: packing %i', (packing) => {
  const noise = Uint8Array.from({ length: 40 }, () => 1)
  expect(() => unpackFax(noise, 100, 50, { packing, hasEdges: false, isReversed: false })).toThrow()
})
