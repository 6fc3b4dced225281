import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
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
type Names = [name: string, stored: string][]

const namesIn = (group: object, path = ''): Names =>
  Object.entries(group).flatMap(([name, value]) =>
    typeof value === 'object' ? namesIn(value, `${path}${name}.`) : [[path + name, String(value)]],
  )

test('released.txt names all that diagrams hold, and each that it names is there', () => {
  const text = readFileSync(new URL('released.txt', import.meta.url), 'utf8')
  const released = new Map(
    text
      .trimEnd()
      .split('\n')
      .map((line) => line.split(' ')) as Names,
  )
  const properties = { kvrAttr, kvrMeta, agentName, role, layerName }
  const now = new Map(namesIn({ ...properties, shapeOrder, streetIntersectionLocation, ...values }))
  const [gone, added] = [
    [...released].filter(([name]) => !now.has(name)),
    [...now].filter(([name]) => !released.has(name)),
  ]
  const changed = [...released].filter(([name, stored]) => now.has(name) && now.get(name) !== stored)
  /** The code may call it otherwise, as long as the same is stored. */
  const unlike = (names: Names, others: Names) =>
    names.filter(([, stored]) => !others.some(([, other]) => other === stored))
  const told = (names: Names) => names.map((name) => name.join(' '))
  expect(told([...changed, ...unlike(gone, added)]), 'Diagrams hold these: store them as before').toEqual([])
  expect(told(unlike(added, gone)), 'Add these new lines to released.txt').toEqual([])
})
