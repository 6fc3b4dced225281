import { expect, test } from 'vitest'
import { readPolyArc } from '../../utility/GeomPath'
import { nearestBorders } from './nearestBorders'

/** Two lanes, 24 ft wide. */
function courseOf(pathData: string) {
  const axis = readPolyArc(pathData)
  const border = (offset: number) => {
    const path = axis.clone()
    path.offsetNormal(offset)
    return path
  }
  return { axis, borders: [border(144), border(-144)] as const }
}
const HOME = courseOf('M0,-1800 L0,1800')
const ACROSS = 'M-1800,0 L1800,0'
const [LEFT, RIGHT] = ['M0,0 L-1800,0', 'M0,0 L1800,0']

/** How far up its own street a thing lies, the streets that were there when it was painted, and those that came later. */
test.each<[string, 'crosswalk' | 'stop bar', number, string[], string[], number[]]>([
  ['the nearest street', 'crosswalk', 222, ['M-1800,600 L1800,600', ACROSS], [], [2]],
  ['both halves of a street, an inch apart', 'crosswalk', 222, [LEFT, 'M0,1 L1800,1'], [], [1, 2]],
  ['no street that is too far away', 'crosswalk', 400, [ACROSS], [], []],
  ['a street that is as far away', 'stop bar', 400, [ACROSS], [], [1]],
  ['a newer street where none was', 'crosswalk', 130, [], [ACROSS], [1]],
  ['the older street, not its copy', 'crosswalk', 222, [ACROSS], ['M-1800,60 L1800,60'], [1]],
  ['the side street, not its copy', 'crosswalk', 222, ['M-100,0 L-1800,0'], ['M20,60 L-1680,60'], [1]],
  ['the older street, not one drawn over it', 'crosswalk', 222, [ACROSS], ['M-1800,346 L1800,346'], [1]],
  ['the newer half of its street, too', 'crosswalk', 222, [LEFT], [RIGHT], [1, 2]],
])('what is painted belongs to %s', (_, kind, up, older, newer, expected) => {
  const streets = [...older, ...newer].map((path, i) => ({
    key: i + 1,
    age: i < older.length ? 0 : 2,
    before: courseOf(path),
  }))
  const one = { center: HOME.axis.getPointAtLength(1800 + up), isCrosswalk: kind === 'crosswalk', age: 1 }
  const found = nearestBorders(one, HOME, streets, streets)
  expect(found.map(({ street }) => street)).toEqual(expected)
})

test('a copy takes nothing from the street that it covers, even while only the copy meets the other one', () => {
  const [street, copy] = [0, 2].map((age) => ({ key: age, age, before: courseOf(ACROSS) }))
  const one = { center: HOME.axis.getPointAtLength(1800 + 222), isCrosswalk: true, age: 1 }
  expect(nearestBorders(one, HOME, [copy], [street, copy])).toMatchObject([{ street: street.key }])
})
