import { expect, test } from 'vitest'
import { mergeFavorites } from './favorites'

const list = (names: string) => names.split(' ').flatMap((id) => (id ? [{ id }] : []))

test.each([
  ['both add one', 'Van TowTruck', 'Van', 'Van Ambulance', 'Van TowTruck Ambulance'],
  ['both add the same', 'TowTruck', '', 'TowTruck', 'TowTruck'],
  ['one adds, the other takes away', 'Van Bus TowTruck', 'Van Bus', 'Bus', 'Bus TowTruck'],
  ['one takes away what the other still shows', 'Bus', 'Van Bus', 'Van Bus Ambulance', 'Bus Ambulance'],
  ['one that was taken away by the other comes back', 'Bus', 'Bus', 'Bus Van', 'Bus Van'],
])('favorites of two windows: %s', (_, stored, before, after, expected) => {
  expect(mergeFavorites(list(stored), list(before), list(after))).toEqual(list(expected))
})

test('favorites that the editor has refused are replaced by the next ones', () => {
  for (const stored of [undefined, 7, [null, { name: 'Van' }]])
    expect(mergeFavorites(stored, stored, list('Bus'))).toEqual(list('Bus'))
})
