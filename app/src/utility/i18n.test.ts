import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { afterEach, expect, test } from 'vitest'
import { getEngineLocale, i18n, setLocale } from './i18n'
import { appFolder } from './paths'
import { readTextTable } from './textTables'

afterEach(() => setLocale('en-US', {}))

test.each([
  ['de-DE', 'OK'],
  ['zz-zz', '你好你OK有效期'],
  ['ar-SA', 'موافق'],
  ['ar-EG', 'OK'],
  ['../../package', 'OK'],
])('locale %s shows "%s"', (locale, expected) => {
  setLocale(locale, readTextTable(locale))
  expect(i18n('OK')).toBe(expected)
})

test('a language without a table for the country uses its own', () => {
  expect(readTextTable('ar-SA')).toEqual(readTextTable('ar'))
  expect(Object.keys(readTextTable('ar-SA')).length).toBeGreaterThan(0)
})

test('placeholders take the values in order, also in a translation; an unfinished entry counts as none', () => {
  setLocale('xx', { 'Save %s': '%s!', 'Page %d of %d': '=== NOT TRANSLATED ===' })
  expect(i18n('Save %s', '$& 100%d')).toBe('$& 100%d!')
  expect(i18n('Page %d of %d', 2, 3)).toBe('Page 2 of 3')
  expect(i18n('constructor')).toBe('constructor')
})

/** Texts that reach `i18n` through a variable. */
const INDIRECT = ['Quick Start Guide', 'Attributions']

/** The texts that the code in the folder looks up. */
function textsIn(name: string): string[] {
  const folder = join(appFolder, name)
  const texts = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /(?<!\.test)\.(ts|html)$/.test(file))
    .flatMap((file) => [...readFileSync(join(folder, file), 'utf8').matchAll(/i18n\(\s*(['"])(.+?)\1/g)])
  return [...new Set(texts.map((match) => match[2]!))]
}

const used = [...textsIn('src'), ...INDIRECT]

test('the test locale knows every text, so that one that is not looked up is seen at once', () => {
  const table = readTextTable('zz-zz')
  expect(used.filter((text) => table[text] !== `你好你${text}有效期`)).toEqual([])
})

test.each(['ar', 'ar-EG', 'it', 'it-IT', 'zz-zz'])(
  '%s has no text that nobody asks for, and keeps the placeholders',
  (name) => {
    const placeholders = (text: string) => `${text.match(/%[sd]/g)}`
    const isWrong = ([english, text]: string[]) =>
      !used.includes(english) || placeholders(english) !== placeholders(text)
    expect(Object.entries(readTextTable(name)).filter(isWrong)).toEqual([])
  },
)

const NAMES = [
  'Google',
  'Bing',
  'ESRI',
  'Azure',
  'NearMap',
  'Open Street Maps',
  'ESRI Vector Tile World BaseMap',
]

test.each([
  ['ar', NAMES],
  ['it', [...NAMES, 'Editor', 'OK', 'ft', 'in', 'm', 'cm']],
])('%s translates the whole options window but for names', (name, unchanged) => {
  const table = readTextTable(name)
  const left = textsIn('src/windows/options').filter((text) => (table[text] ?? text) === text)
  expect(left.sort()).toEqual(unchanged.toSorted())
})

test.each([
  ['it-CH', 'it-CH'],
  ['ar', 'ar'],
  ['id-ID', 'en-US'],
  ['af-ZA', 'en-US'],
  ['arn-CL', 'en-US'],
])('under %s the engine is given %s', (locale, given) => {
  setLocale(locale, {})
  expect(getEngineLocale()).toBe(given)
})
