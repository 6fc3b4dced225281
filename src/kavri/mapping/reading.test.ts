import { expect, test } from 'vitest'
import { crossroads } from '../../dev/standIn/session.testing'
import { cutIntoTiles } from '../../dev/standIn/vectorTiles.testing'
import { kavri } from '../kavri'
import { GeomPoint } from '../utility/GeomPoint'
import { tilesBetween, toTiles } from './mercator'
import { defaultInclude, defaultTagMap, type OsmElement, overpassQuery, readOsmElements } from './osm'
import { joinOutlines, spreadLabels } from './outlines'
import { findBrokenPart, findLocation, type GeoPoint } from './record'
import { readVectorTiles } from './vectorTiles'

const path = [
  { lat: 1, lon: 2 },
  { lat: 3, lon: 4 },
]

function read(element: OsmElement, include = {}) {
  const lists = readOsmElements([element], { ...defaultInclude, ...include }, defaultTagMap)
  return Object.fromEntries(Object.entries(lists).filter(([, items]) => items.length > 0))
}

const street = (more: object) => ({ streets: [{ surfaceType: 'paved', path, hints: {}, ...more }] })

test.each([
  [{ highway: 'primary', name: 'A', lanes: '3' }, {}, street({ name: 'A', laneCount: '3' })],
  [{ highway: 'primary', name: 'A' }, { streetLabels: false }, street({})],
  [{ highway: 'primary' }, { streets: false }, {}],
  [
    { highway: 'trunk', cycleway: 'lane', oneway: 'yes' },
    {},
    street({ hints: { oneway: true, bikelane_right: true } }),
  ],
  [{ highway: 'trunk', 'cycleway:right': 'lane' }, {}, street({ hints: { bikelane_right: true } })],
  [
    { highway: 'trunk', cycleway: 'lane' },
    {},
    street({ hints: { bikelane_right: true, bikelane_left: true } }),
  ],
  [
    { highway: 'trunk', oneway: '-1', 'cycleway:right': 'lane', 'lanes:backward': '2' },
    {},
    street({ path: path.toReversed(), hints: { oneway: true, bikelane_left: true } }),
  ],
  [{ highway: 'primary', junction: 'circular' }, {}, street({ hints: { oneway: true, roundabout: true } })],
  [{ highway: 'motorway' }, {}, street({ hints: { oneway: true } })],
  [{ highway: 'motorway', oneway: 'reversible' }, {}, street({})],
  [{ highway: 'primary', oneway: '1' }, {}, street({ hints: { oneway: true } })],
  [
    { highway: 'trunk', bridge: 'yes', 'lanes:forward': '2' },
    {},
    street({ hints: { bridge: true, lanes_forward: '2' } }),
  ],
  [{ highway: 'service' }, {}, {}],
  [{ highway: 'service', lanes: '2' }, { parking: true }, street({ laneCount: 1 })],
  [
    { amenity: 'parking' },
    { parking: true },
    { closedShapes: [{ path, transparency: 40, color: '#808080' }] },
  ],
  [{ highway: 'footway', footway: 'crossing' }, {}, { crosswalks: [{ path }] }],
  [{ highway: 'footway', footway: 'sidewalk' }, {}, { linearSymbols: [{ symbolName: 'Sidewalk', path }] }],
  [{ highway: 'footway', footway: 'sidewalk' }, { symbols: false }, {}],
  [
    { building: 'yes', 'addr:housenumber': '7' },
    {},
    { structures: [{ outerWallPath: path, houseNumber: '7' }] },
  ],
  [{ constructor: 'name', railway: 'toString' }, {}, {}],
])('a way with %j, including %j', (tags, include, expected) => {
  expect(read({ type: 'way', tags: tags as never, geometry: path }, include)).toEqual(expected)
})

test('the one bike lane of a one-way street lies where traffic keeps', () => {
  kavri.userSettings = { dirOfTravel: 'notNormal' }
  const hintsOf = (tags: object) => read({ type: 'way', tags: { highway: 'trunk', ...tags }, geometry: path })
  const [one, two] = [{ cycleway: 'lane', oneway: 'yes' }, { cycleway: 'lane' }].map(hintsOf)
  kavri.userSettings = undefined
  expect(one).toEqual(street({ hints: { oneway: true, bikelane_left: true } }))
  expect(two).toEqual(street({ hints: { bikelane_right: true, bikelane_left: true } }))
})

test('what has no geometry gives at most a symbol', () => {
  const members = [{ geometry: path }, { geometry: path }, { lat: 1, lon: 2 }, { type: 'relation' }]
  const structure = { outerWallPath: path, name: 'Hall' }
  expect(read({ type: 'relation', tags: { building: 'yes', name: 'Hall' }, members })).toEqual({
    structures: [structure, structure],
  })
  expect(read({ tags: { emergency: 'phone', highway: 'crossing' }, lat: 1, lon: 2 })).toEqual({})
  expect(read({ tags: { emergency: 'fire_hydrant' }, lat: 1, lon: 2 })).toEqual({
    symbols: [{ symbolName: 'Fire_Hydrant', point: path[0] }],
  })
})

test('the query names south, west, north and east', () => {
  const query = overpassQuery({
    MinLongitude: 2,
    MinLatitude: 1,
    MaxLongitude: 4,
    MaxLatitude: 3,
  }).replaceAll('\n', '')
  expect(query).toMatch(
    /^\[bbox:1,2,3,4\]\[out:json\]\[timeout:90\];\(way\[highway=primary\];.*node\[emergency\];\);out geom;$/,
  )
})

test.each([
  [[], 'JSON'],
  [{ bbox: { MinLatitude: 1 } }, 'bbox'],
  [{ streets: {} }, 'streets'],
  [{ streets: [{ path }, { name: 'A' }] }, 'streets[1]'],
  [{ symbols: [{ point: { lat: '', lon: '1' } }] }, 'symbols[0]'],
  [{ closedShapes: [{ path, color: 'url(https://example.com/)' }] }, 'closedShapes[0]'],
  [{ structures: [{ outerWallPath: path, bbox: [[1, 91]] }] }, 'structures[0]'],
  [
    {
      symbols: [{ point: { lat: '1.5', lon: '-2' } }],
      closedShapes: [{ path, color: '#808080' }],
      streets: null,
    },
    undefined,
  ],
])('what is broken in %j: %s', (record, part) => {
  expect(findBrokenPart(record)).toBe(part)
})

test.each([
  [{ bbox: { MinLatitude: 1, MinLongitude: 2, MaxLatitude: 3, MaxLongitude: 6 } }, [2, 4]],
  [{ streets: [{ path, bbox: [[8, 9]] }], connectedLines: [{ path }] }, [9, 8]],
  [{ connectedLines: [{ path }], symbols: [{ symbolName: 'A', point: { lat: '5', lon: '6' } }] }, [5, 6]],
  [{ crosswalks: [{ path }] }, []],
])('the location that %j gives', (record, expected) => {
  expect(Object.values(findLocation(record) ?? {})).toEqual(expected)
})

const outline = (text: string, houseNumber?: string) => ({
  line: text.split(' ').map((pair) => new GeomPoint(...pair.split(',').map(Number))),
  houseNumber,
})

test.each([
  ['two halves, whatever their numbers', [outline('0,0 9,0 9,9', '1'), outline('9,9 0,9 0,1', '2')], [5]],
  [
    'three walls of one house',
    [outline('0,0 9,0', '1'), outline('9,9 0,9', '1'), outline('9,1 9,9', '1')],
    [4],
  ],
  ['pieces that were drawn in opposing directions', [outline('0,0 9,0 9,9'), outline('0,0 0,9 9,9')], [5]],
  [
    'three walls of one house, one of them turned round',
    [outline('0,0 9,0'), outline('0,9 9,9'), outline('9,1 9,9')],
    [4],
  ],
  ['walls of two houses', [outline('0,0 9,0', '1'), outline('9,0 9,9', '2')], [2, 2]],
  [
    'two houses that are cut off at their common wall',
    ['0,9 0,0 9,0 9,9', '9,9 9,0 18,0 18,9'].map((line) => ({ ...outline(line), isWhole: true })),
    [4, 4],
  ],
  ['a whole house and a wall', [outline('0,0 9,0 9,9 0,0'), outline('0,0 -9,0')], [2, 4]],
])('outlines: %s', (_, pieces, corners) => {
  expect(joinOutlines(pieces).map(({ line }) => line.length)).toEqual(corners)
})

test('labels are neither repeated nor on top of each other', () => {
  const labels = ['A', 'A', 'B', 'C'].map((text, x) => ({ text, position: { x, y: 0 } }))
  expect(spreadLabels(labels).map(({ text, position }) => `${text} ${position.y}`)).toEqual([
    'A 0',
    'B -75',
    'C -150',
  ])
})

const way = (tags: Record<string, string>, ...points: number[][]) => ({
  tags,
  geometry: points.map(([north, east]) => ({ lat: 45 + north / 10_000, lon: -90 + east / 10_000 })),
})

/** In ten-thousandths of a degree from the middle of the place, from whichever end comes first. */
function course(points: GeoPoint[]): string {
  const texts = points.map(
    ({ lat, lon }) => `${Math.round((+lat - 45) * 1e4)},${Math.round((+lon + 90) * 1e4)}`,
  )
  return [texts.join(' '), texts.toReversed().join(' ')].sort()[0]
}

test.each([16, 15])('vector tiles that end at zoom %d give whole streets and buildings', (deepest) => {
  const cut = cutIntoTiles([
    ...crossroads,
    way({ highway: 'motorway', tunnel: 'yes', name: 'Below' }, [-5, 30], [5, -30]),
    way({ highway: 'service' }, [3, -9], [3, 9]),
    way({ highway: 'primary', viz: '3' }, [4, -9], [4, 9]),
    way({ highway: 'residential' }, [-9, 0], [-20, 0]),
    way({ railway: 'rail' }, [6, -9], [6, 9]),
  ])
  const corner = (sign: number) => toTiles({ latitude: 45 - sign * 0.004, longitude: -90 + sign * 0.005 }, 16)
  const tiles = tilesBetween(corner(-1), corner(1), 16).flatMap((square) => {
    const tile = { z: deepest, x: square.x >> (16 - deepest), y: square.y >> (16 - deepest) }
    const bytes = cut(tile.z, tile.x, tile.y)
    return bytes ? { square, tile, bytes } : []
  })
  const { streets, structures, linearSymbols } = readVectorTiles(tiles)
  expect(
    streets
      .map(({ name, laneCount, hints, path }) => `${name} ${laneCount} ${!!hints?.tunnel} ${course(path)}`)
      .sort(),
  ).toEqual([
    '5th Ave 2 false -30,2 30,2',
    'Below 3 true -5,30 5,-30',
    'Main St 2 false 0,-40 0,2',
    'Main St 2 false 0,2 0,40',
    'undefined 2 false -20,0 -9,0',
  ])
  expect(linearSymbols.map(({ symbolName, path }) => `${symbolName} ${course(path)}`)).toEqual([
    'Railroad_Tracks 6,-9 6,9',
  ])
  const [{ outerWallPath: wall }, ...others] = structures
  expect([wall.length, wall[0], others]).toEqual([5, wall[4], []])
})
