/*
 * Checks how library files are read and filtered, on small files made in code: which folders
 * survive the exclusions, what is below them, and how broken references are handled.
 */
import { expect, test } from 'vitest'
import { contentOf, filterLibrary, type Item, readLibrary } from './items'
import { branch, folder, libraryFile, root, symbol } from './library.testing'

const names = (items: Item[]) => items.map(({ name }) => name).join()

const signs = readLibrary(
  libraryFile(
    root(branch('Signs', ['Here', 'Abroad'])),
    folder('Here', ['Stop', 'Arrow']),
    branch('Abroad', ['Britain']),
    folder('Britain', ['Give Way']),
    symbol('Stop', { region: 'US' }),
    symbol('Arrow', { region: 'US|MS-Metric', collection: 'RoadwayLaneMarkers|Streets' }),
    symbol('Give Way', { region: 'GB' }),
  ),
)

// An item goes only when all its regions or all its collections are excluded: without US, Arrow
// stays for MS-Metric. Without GB, Britain is empty and takes Abroad with it.
test.each([
  [[], [], 'Signs,Here,Abroad,Britain,Stop,Arrow,Give Way', 'Stop,Arrow,Give Way'],
  [['GB'], ['RoadwayLaneMarkers'], 'Signs,Here,Stop,Arrow', 'Stop,Arrow'],
  [['US'], [], 'Signs,Here,Abroad,Britain,Arrow,Give Way', 'Arrow,Give Way'],
  [['GB'], ['RoadwayLaneMarkers', 'Streets'], 'Signs,Here,Stop', 'Stop'],
  [['GB', 'US', 'MS-Metric'], [], '', ''],
])('without the regions %j and the collections %j', (regions, collections, left, shown) => {
  const items = filterLibrary(signs, { regions, collections }, () => expect.unreachable())
  expect([names(items), names(items.slice(0, 1).flatMap(contentOf))]).toEqual([left, shown])
})

test('a folder without any list is told of, and stays', () => {
  const told: string[] = []
  // The folder is met twice, below Top and in the list itself, but is reported once because the
  // outcome is remembered.
  const items = readLibrary(libraryFile(root(branch('Top', ['7'])), { id: '7', name: 'Hollow' }))
  const left = filterLibrary(items, { regions: [], collections: [] }, ({ id }) => told.push(id))
  expect([names(left), told]).toEqual(['Top,Hollow', ['7']])
})

test('references that lead nowhere or in a circle are skipped', () => {
  // Inner comes first in the file, yet Top is resolved first as a root. Inner then skips Top and
  // itself, which are both begun, and still leads through Leaf to Cone. Starting with Inner would
  // leave Top without content.
  const items = readLibrary(
    libraryFile(
      branch('Inner', ['Top', 'Inner', 'Leaf']),
      root(branch('Top', ['Inner', 'Gone'])),
      { ...folder('Leaf', []), symbols: [null, { _reference: 'Gone' }, { _reference: 'Cone' }] },
      symbol('Cone'),
      null,
    ),
  )
  expect(names(contentOf(items[1]))).toBe('Cone')
  expect(() => readLibrary({ items: 'none' })).toThrow('no list of items')
})
