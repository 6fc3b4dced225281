import { expect, test } from 'vitest'
import { findFolder, findNewFolder, findPath } from './fileNames'

const nothing = 'Enter a name for the file.'
const sign = (sign: string) => `On this disk a name cannot contain "${sign}".`
const kept = (name: string) => `Windows keeps the name "${name}" for itself. Enter another one.`
const share = 'Enter a shared folder, too, as in "\\\\server\\folder".'
const long = 'With all its folders this name is too long.'
const plain = (answer: ReturnType<typeof findPath>) => (typeof answer === 'string' ? answer : answer.problem)

test.each([
  // Typed, on Linux, on Windows
  ['Case 12', '/cases/Case 12.svg', 'C:\\cases\\Case 12.svg'],
  ['CASE12.SVG', '/cases/CASE12.SVG', 'C:\\cases\\CASE12.SVG'],
  ['Case 12.Svg', '/cases/Case 12.Svg', 'C:\\cases\\Case 12.Svg'],
  ['Case 12.', '/cases/Case 12..svg', 'C:\\cases\\Case 12..svg'],
  ['Case 12.png', '/cases/Case 12.png.svg', 'C:\\cases\\Case 12.png.svg'],
  [' Case 12.svg', '/cases/ Case 12.svg', 'C:\\cases\\ Case 12.svg'],
  ['Smith/a', '/cases/Smith/a.svg', 'C:\\cases\\Smith\\a.svg'],
  ['Smith\\a', '/cases/Smith\\a.svg', 'C:\\cases\\Smith\\a.svg'],
  ['../a.svg', '/a.svg', 'C:\\a.svg'],
  ['/home/a.svg', '/home/a.svg', 'C:\\home\\a.svg'],
  ['E:\\x\\a', '/cases/E:\\x\\a.svg', 'E:\\x\\a.svg'],
  ['e:/a', '/cases/e:/a.svg', 'e:\\a.svg'],
  ['\\\\server\\share\\a', '/cases/\\\\server\\share\\a.svg', '\\\\server\\share\\a.svg'],
  ['\\\\server', '/cases/\\\\server.svg', share],
  ['//server/a.svg', '/server/a.svg', share],
  ['', nothing, nothing],
  ['.', nothing, nothing],
  ['..', nothing, nothing],
  ['Smith/', nothing, nothing],
  ['Smith/..', nothing, nothing],
  ['.svg', nothing, nothing],
  ['.SVG', nothing, nothing],
  ['Smith\\', '/cases/Smith\\.svg', nothing],
  ['Case 18?', '/cases/Case 18?.svg', sign('?')],
  // It would go into a hidden part of the file "Case 18".
  ['Case 18: Smith', '/cases/Case 18: Smith.svg', sign(':')],
  ['A: Smith', '/cases/A: Smith.svg', sign(':')],
  ['a|b', '/cases/a|b.svg', sign('|')],
  ['18\tSmith', '/cases/18\tSmith.svg', sign('\t')],
  ['con', '/cases/con.svg', kept('con.svg')],
  ['Com1.a', '/cases/Com1.a.svg', kept('Com1.a.svg')],
  ['NUL /a', '/cases/NUL /a.svg', kept('NUL ')],
  ['Contact', '/cases/Contact.svg', 'C:\\cases\\Contact.svg'],
  // With "C:\cases\" the longest that Windows' programs open.
  ['x'.repeat(246), `/cases/${'x'.repeat(246)}.svg`, `C:\\cases\\${'x'.repeat(246)}.svg`],
  ['x'.repeat(247), `/cases/${'x'.repeat(247)}.svg`, long],
  ['x'.repeat(252), `/cases/${'x'.repeat(252)}.svg`, 'This name is too long.'],
])('"%s", typed as the name of a diagram, is the file %s, and on Windows %s', (name, linux, windows) => {
  expect(plain(findPath('/cases', name, ['.svg'], 'linux'))).toBe(linux)
  expect(plain(findPath('C:\\cases', name, ['.svg'], 'win32'))).toBe(windows)
})

test('a picture may have any of its endings', () => {
  const endings = ['.jpg', '.jpeg']
  const find = (name: string) => findPath('/', name, endings, 'linux')
  expect(['a.JPEG', 'a.jpg', 'a'].map(find)).toEqual(['/a.JPEG', '/a.jpg', '/a.jpg'])
})

test.each([
  ['Case 18', '/cases/Case 18', 'C:\\cases\\Case 18'],
  ['Case 18. .', '/cases/Case 18. .', 'C:\\cases\\Case 18'],
  ['Case 18?', '/cases/Case 18?', sign('?')],
  ['a\\b', '/cases/a\\b', sign('\\')],
  ['Aux', '/cases/Aux', kept('Aux')],
  ['x'.repeat(251), `/cases/${'x'.repeat(251)}`, long],
])('a new folder "%s" is %s, and on Windows %s', (name, linux, windows) => {
  expect(plain(findNewFolder('/cases', name, 'linux'))).toBe(linux)
  expect(plain(findNewFolder('C:\\cases', name, 'win32'))).toBe(windows)
})

test.each([
  ['E:', 'E:\\'],
  ['e:/Cases/..', 'e:\\'],
  ['\\\\server\\share', '\\\\server\\share\\'],
  ['//server/share/Case 18', '\\\\server\\share\\Case 18'],
  ['\\\\server', share],
  // Drives are listed: nothing lies in there.
  ['Cases', 'Choose a folder first.'],
])('the folder %s is %s on Windows', (path, expected) => {
  expect(plain(findFolder(path, 'win32'))).toBe(expected)
})

test('where drives are listed, no file and no folder can be made', () => {
  const expected = { problem: 'Choose a folder first.' }
  expect([findPath('', 'a', ['.svg'], 'win32'), findNewFolder('', 'a', 'win32')]).toEqual([
    expected,
    expected,
  ])
})
