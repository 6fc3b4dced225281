import { expect, test } from 'vitest'
import { applyChange, findChange } from './textChange'

const arrives = (before: string, after: string) => {
  const change = findChange(before, after)
  expect(applyChange(before, JSON.parse(JSON.stringify(change)))).toBe(after)
  return change
}

test.each([
  ['', 'street', 'street'],
  ['street', 'street', ''],
  ['a street', 'a wide street', 'wide '],
  ['a wide street', 'a street', ''],
  ['car car', 'car', ''],
  ['car', 'car car', ' car'],
  ['street', '', ''],
  ['tree 🌲', 'tree 🌳', '\udf33'],
])('"%s" becomes "%s"', (before, after, text) => {
  expect(arrives(before, after).text).toBe(text)
})

const drawing = (width: number, ...shapes: string[]) => `<svg width="${width}">${shapes.join('')}</svg>`
/** Both end alike, as pictures do. */
const photograph = (letter: string, width = 9) =>
  `<g><image href="data:${letter.repeat(9000)}==" width="${width}"/></g>`
const [car, house] = [photograph('a'), photograph('b')]
const many = Array.from({ length: 5000 }, (_, i) => `<g><rect x="${i}"/></g>`)
const moved = '<g><rect x="-1"/></g>'

test.each([
  ['a shape beyond the edge', drawing(1, car, house), drawing(2, car, house, moved)],
  ['another order', drawing(1, car, house), drawing(2, house, car)],
  ['a copy', drawing(1, car, house), drawing(2, car, house, car)],
  ['another size', drawing(1, car, house), drawing(2, photograph('a', 8), house)],
  ['the first and the last of many', drawing(1, ...many), drawing(1, moved, ...many.slice(1, -1), moved)],
])('%s costs few letters, whatever lies between', (_, before, after) => {
  expect(JSON.stringify(arrives(before, after)).length).toBeLessThan(400)
})

test('whatever becomes of a text, it arrives as it is', () => {
  let seed = 1
  const choose = (count: number) => {
    seed = (seed * 48_271) % 2_147_483_647
    return seed % count
  }
  const pieces = ['<g>', '</g>', '<', '"', 'street', '🌲', car, house, many.slice(0, 99).join('')]
  const write = () => Array.from({ length: choose(12) }, () => pieces[choose(pieces.length)]).join('')
  let before = ''
  for (let edits = 0; edits < 300; edits++) {
    const [from, to] = [choose(before.length + 1), choose(before.length + 1)]
    const after = choose(9) ? before.slice(0, from) + write() + before.slice(to) : write()
    arrives(before, after)
    before = after.slice(0, 99_999)
  }
})
