/*
 * Checks that the constant groups can't be altered, that foreign names find nothing in them, and
 * that what diagrams store still matches released.txt. For the last, the groups are flattened to
 * pairs of place and value and compared with the lines of that file in both directions.
 */
import { readFileSync } from 'node:fs'
import { describe, expect, test } from 'vitest'
import {
  agentName,
  kvrAttr,
  kvrMeta,
  layerName,
  role,
  shapeOrder,
  streetIntersectionLocation,
  surfaceType,
} from '.'
import * as values from './stored'

test.each([kvrMeta, role.ruler, shapeOrder.street])(
  'a group and the groups in it cannot be changed',
  (group) => {
    // A copy, since comparing the group with itself would prove nothing.
    const before = { ...group }
    expect(() => Object.assign(group, { text: 'other', added: 1 })).toThrow(TypeError)
    expect({ ...group }).toEqual(before)
  },
)

test('a name from a file finds nothing but members', () => {
  const names: Readonly<Record<string, unknown>> = surfaceType
  expect(names['constructor']).toBeUndefined()
  expect('toString' in names).toBe(false)
})

/** By its place in the code, what is stored: "kvrMeta.textPosn" is "txtPosition". */
type Names = [place: string, stored: string][]

/**
 * Nested groups extend the path: `shapeOrder.street.paved` becomes the pair
 * "shapeOrder.street.paved" and "-10". Values become strings because the file holds text.
 */
const namesIn = (group: object, path = ''): Names =>
  Object.entries(group).flatMap(([name, value]) =>
    typeof value === 'object' ? namesIn(value, `${path}${name}.`) : [[path + name, String(value)]],
  )

const read = (file: string) => readFileSync(new URL(file, import.meta.url), 'utf8')
const isFile = ([place]: Names[number]) => place.endsWith('.ts')
const told = (names: Names) => names.map((name) => name.join(' '))

describe('released.txt', () => {
  const lines = read('released.txt').trimEnd().split('\n')
  const all = lines.map((line) => line.split(' ')) as Names
  // Lines whose place ends in .ts name a source file and a word in it, so they are kept out of
  // this map.
  const released = new Map(all.filter((name) => !isFile(name)))
  const properties = { kvrAttr, kvrMeta, agentName, role, layerName }
  const now = new Map(namesIn({ ...properties, shapeOrder, streetIntersectionLocation, ...values }))
  const gone = [...released].filter(([place]) => !now.has(place))
  const added = [...now].filter(([place]) => !released.has(place))
  /** The code may call it otherwise, as long as the same is stored. */
  const unlike = (names: Names, others: Names) =>
    names.filter(([, stored]) => !others.some(([, other]) => other === stored))

  test('diagrams hold these names and values: they stay', () => {
    // Only places that still exist; the vanished ones are in `gone`, where a renamed member passes
    // if its value turns up among the added ones.
    const changed = [...released].filter(([place, stored]) => now.has(place) && now.get(place) !== stored)
    // Such a word must still stand, as a whole word, in the source file named beside it.
    const unspelled = all
      .filter(isFile)
      .filter(([file, word]) => !RegExp(`\\b${word}\\b`).test(read(`../${file}`)))
    expect(told([...changed, ...unlike(gone, added), ...unspelled])).toEqual([])
  })

  test('these new ones are missing: add their lines', () => expect(told(unlike(added, gone))).toEqual([]))
})
