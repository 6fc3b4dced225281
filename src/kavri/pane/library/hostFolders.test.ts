/*
 * Runs records as a host might give them through the readers of hostRecords and then through the
 * two functions that mix them into library items. The results are checked in three ways: what a
 * folder contains, which top-level folders the tree would show, and what a search finds.
 */
import { expect, test } from 'vitest'
import { withCaseFolders, withStreetLabels } from './hostFolders'
import { type HostRecords, normalizeCaseData, normalizeVehicleData, readFavorites } from './hostRecords'
import { type Item, isRoot, readLibrary } from './items'
import { folder, libraryFile, root, symbol } from './library.testing'
import { searchLibrary } from './search'

const file = readLibrary(libraryFile(root(folder('Labels', ['Circle'])), symbol('Circle')))
const told = (more: Partial<HostRecords>) => ({ caseData: normalizeCaseData(null), favorites: [], ...more })
const inFolder = (items: Item[], name: string) => items.find((item) => item.name === name)!.symbols!
const shown = (items: Item[]) => items.filter((item) => isRoot(item) && !item.empty).map(({ name }) => name)

test('labels come before what the folder has of its own', () => {
  // The empty text and the 7 are dropped before the labels are numbered, so Elm St gets number 2
  // and not 4.
  const caseData = normalizeCaseData({ streetLabels: ['Main St', '', 7, 'Elm St'] })
  expect(inFolder(withStreetLabels(file, told({ caseData })), 'Labels')).toMatchObject([
    { id: 'streetLabel_1', name: 'Main St', type: 'labelstreet', filename: 'Vehicle_Label' },
    { id: 'streetLabel_2', name: 'Elm St' },
    { name: 'Circle' },
  ])
  // Without items there is no Labels folder to fill, so one is made; without unit names in the
  // case it gets the five default ones.
  const units = inFolder(withCaseFolders([], told({})), 'Labels')
  expect(units.map(({ name }) => name).join()).toBe('Unit 1,Unit 2,Unit 3,Unit 4,Unit 5')
  expect(shown(withStreetLabels([], told({})))).toEqual([])
  // Favorites is shown even with nothing in it, unlike the folders for required symbols and
  // vehicles.
  expect(shown(withCaseFolders(file, told({})))).toEqual(['Favorites', 'Labels'])
})

test.each([
  [' Unit 1 ', { Type: 'bus', TypeId: ' 60' }, 'Unit 1', ['Pickup']],
  ['', { vin: 'A', VIN: ' B ', type: 'Sport Utility Vehicle' }, 'B', ['SUV_3']],
  ['', { Type: 'cargo van' }, 'Unknown Vehicle', ['Van']],
  ['X', { Type: 'twoDoor' }, 'X', ['Sports_Car']],
  ['X', { Type: 'twodoor' }, 'X', []],
])('the vehicle "%s" with %j', (label, values, name, symbols) => {
  const data = Object.entries(values).map(([name, value]) => ({ name, value: value as string }))
  const items = withCaseFolders(
    file,
    told({ vehicleData: normalizeVehicleData({ vehicles: [{ label, data }] }) }),
  )
  const expected = [
    { name, type: 'labelunit', filename: 'Vehicle_Label', data: data.map((_, id) => ({ id })) },
    ...symbols.map((filename) => ({ name, type: 'symbol', filename })),
  ]
  // Arrays must agree in length here, so the last vehicle, for which no symbol is found, must
  // yield its label alone.
  expect(inFolder(items, 'Incident Vehicles')).toMatchObject(expected)
  // A default label is called "Unit 1" too; it has no data, so the filter leaves it out of the
  // count.
  expect(searchLibrary(items, name).filter(({ item }) => item.data)).toHaveLength(expected.length)
})

test('required symbols that name no file are skipped', () => {
  // Skipped entries still count for the id, hence symbolItem_3. The VIN stands in for the missing
  // label, and data that is no list is dropped.
  const symbols = [null, { label: 'None' }, { filename: 'Van', VIN: '1HG', data: 'rows' }]
  const [van, ...others] = inFolder(
    withCaseFolders([], told({ requiredSymbols: { symbols } })),
    'Required Symbols',
  )
  expect([van.id, van.name, van.type, van.data, others]).toEqual([
    'symbolItem_3',
    '1HG',
    'symbol',
    undefined,
    [],
  ])
})

test('a favorite is found once', () => {
  // The favorite is in its folder but not in the flat list, so only the library's own Circle is
  // found.
  const favorites = readFavorites({
    favorites: [{ id: 'Circle', name: 'Circle', type: 'symbol', filename: 'Circle' }],
  })
  expect(searchLibrary(withCaseFolders(file, told({ favorites })), 'circle')).toHaveLength(1)
})

test('malformed records are refused', () => {
  expect(() => normalizeCaseData({ roads: [] })).toThrow('Invalid Case Data Item "roads".')
  // In turn: no object, no list, an entry that is null, and an entry without type and filename.
  for (const record of [7, { favorites: {} }, { favorites: [null] }, { favorites: [{ id: 'a', name: 'a' }] }])
    expect(() => readFavorites(record)).toThrow('Attempted to set malformed favorites.')
  expect(readFavorites(null)).toEqual([])
})
