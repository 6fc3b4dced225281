/*
 * Checks how objects are written into an element's metadata and read back. Expected markup is
 * compared as text; round trips go through text and a fresh parse. Further tests write repeatedly
 * over the same element, since that takes another path than a first write.
 */
import { expect, test } from 'vitest'
import { Namespace } from '../tenum'
import { deserializeMetadata, serializeMetadata } from './UtilitySerialize'

const svg = (content = '') =>
  new DOMParser().parseFromString(`<svg xmlns="${Namespace.svg}">${content}</svg>`, 'image/svg+xml')
    .documentElement
/**
 * Drops the opening tag of the root but leaves its closing tag, which is why the expected texts
 * end with it.
 */
const inner = (element: Element) => new XMLSerializer().serializeToString(element).replace(/^<svg[^>]*>/, '')

test('writes each type in its own form', () => {
  const element = svg('<g/>')
  serializeMetadata(element, {
    version: 3,
    layer: 'base',
    showResizeHandles: true,
    rotateExtra: undefined,
    scaleInfo: { x: 1, y: -0 },
    components: [{ __serializedType: 'lane', width: 144 }, null, 5, [], ['a<b']],
  })
  // The metadata element is in the SVG namespace and its children in another, so each direct child
  // declares it.
  const engine = `xmlns="${Namespace.kavri}"`
  // The letter before a key gives the type. Undefined and null leave no trace, -0 is written as 0,
  // and the type of a list item becomes its tag name.
  expect(inner(element)).toBe(
    '<metadata nversion="3" slayer="base" bshowResizeHandles="true">' +
      `<scaleInfo ${engine} nx="1" ny="0"/>` +
      `<components ${engine} type="array"><lane nwidth="144"/><item n="5"/>` +
      '<item type="array"/><item type="array"><item s="a&lt;b"/></item></components>' +
      '</metadata><g/></svg>',
  )
})

test.each([
  ['numbers', { a: 0.1, b: 1e21, c: 1e-7, d: Number.NaN, e: Number.NEGATIVE_INFINITY }],
  ['texts and flags', { empty: '', blank: ' "x" & <y> ', yes: true, no: false }],
  ['nesting', { list: [], record: {}, deep: [[1, 'two', [false]], { a: { b: [{ c: 1 }] } }] }],
  ['typed items', { stripes: [{ __serializedType: 'stripe', key: 1 }, { key: 2 }] }],
])('gives back %s', (_, object) => {
  // toEqual ignores the prototypes, which differ between the objects read and the literals here.
  const element = svg()
  serializeMetadata(element, object)
  // The closing tag is cut off because svg() adds its own.
  const stored = svg(inner(element).replace('</svg>', ''))
  expect(deserializeMetadata(stored)).toEqual(object)
})

test('the metadata element is replaced where it stands and removed when the object has no keys', () => {
  const element = svg('<g/><metadata na="1"><old/></metadata><path/>')
  // A key with a null value still counts as a key, so an empty metadata element stays in place;
  // the object without keys removes it.
  serializeMetadata(element, { gone: null })
  expect(inner(element)).toBe('<g/><metadata/><path/></svg>')
  expect(deserializeMetadata(element)).toEqual({})
  serializeMetadata(element, {})
  expect(inner(element)).toBe('<g/><path/></svg>')
  expect(deserializeMetadata(element)).toBeNull()
})

test('what is written over other metadata reads as if there had been none', () => {
  // Width takes numbers and texts: going from 2 to '3' changes the attribute from nwidth to
  // swidth, and the old one must not remain.
  const lane = (width: unknown) => ({ __serializedType: 'lane', width })
  const objects = [
    { key: 1, parts: [lane(1), lane(2), 3] },
    { key: 1, parts: [lane(1), lane('2'), true] },
    { key: 2, parts: [lane(2), lane('3'), false] },
    { key: 1, parts: [{ width: 1 }] },
    { key: 1, parts: [] },
    { key: 1, parts: {}, more: [[1]] },
    { key: 1, more: [[1, 2]] },
    { key: 1 },
    { other: 1 },
  ]
  const written = (...inTurn: object[]) => {
    const element = svg('<g/>')
    for (const object of inTurn) serializeMetadata(element, object)
    return inner(element)
  }
  // Each object is written after each other one and after itself, so lists grow, shrink, turn into
  // records and vanish.
  for (const before of objects)
    for (const object of objects) expect(written(before, object)).toBe(written(object))
})

test('reads loose flags and ignores what it does not know; names from files touch no prototype', () => {
  // The type attribute has no known first letter and is skipped, while n="7" has an empty key. The
  // flag "yes" reads as false.
  const read = deserializeMetadata(
    svg(
      '<metadata bon="TRUE" bone="1" boff="yes" type="x" n="7" s__proto__="x"><constructor n="1"/></metadata>',
    ),
  )
  // Attributes come before child elements. As the objects read inherit no setter, __proto__
  // becomes an ordinary key of their own.
  expect(Object.keys(read!)).toEqual(['on', 'one', 'off', '', '__proto__', 'constructor'])
  expect(read).toMatchObject({ on: true, one: true, off: false })
  expect(Object.getPrototypeOf({})).toBe(Object.prototype)
})
