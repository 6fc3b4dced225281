import '../../test/settings.testing'
import { expect, test } from 'vitest'
import { findPath } from './fileDialog'

test.each<[string, string | undefined]>([
  ['Case 12', '/cases/Case 12.svg'],
  ['CASE12.SVG', '/cases/CASE12.SVG'],
  ['Case 12.Svg', '/cases/Case 12.Svg'],
  ['Case 12.', '/cases/Case 12..svg'],
  ['Case 12.png', '/cases/Case 12.png.svg'],
  [' Case 12.svg', '/cases/ Case 12.svg'],
  ['Smith/a', '/cases/Smith/a.svg'],
  ['../a.svg', '/a.svg'],
  ['/home/a.svg', '/home/a.svg'],
  ...['', '.', '..', 'Smith/', 'Smith/..', '.svg', '.SVG'].map((name): [string, undefined] => [
    name,
    undefined,
  ]),
])('"%s", typed as the name of a diagram, is the file %s', (name, path) => {
  expect(findPath('/cases', name, ['.svg'])).toBe(path)
})

test('a picture may have any of its endings', () => {
  const endings = ['.jpg', '.jpeg']
  expect(['a.JPEG', 'a.jpg', 'a'].map((name) => findPath('/', name, endings))).toEqual([
    '/a.JPEG',
    '/a.jpg',
    '/a.jpg',
  ])
})
