import { expect, test } from 'vitest'
import { kvrMeta, role, shapeOrder, surfaceType } from '.'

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
