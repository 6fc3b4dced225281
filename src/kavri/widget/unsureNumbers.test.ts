import { afterEach, expect, test, vi } from 'vitest'
import { checkImport } from '../measuring/csv'
import { Sheet } from '../measuring/Sheet'
import { xyRules } from '../measuring/sheetRules'
import { Measurement } from '../utility/Measurement'
import { parseNumber } from './numberText'

/** With English texts. */
function useComputer(language: string, browserLanguage = 'en-US'): void {
  vi.stubGlobal('document', { documentElement: { lang: language } })
  vi.stubGlobal('navigator', { language: browserLanguage })
}

afterEach(() => void vi.unstubAllGlobals())

const explanation = expect.stringContaining('Write 3.456 or 3456')
const frame = { zero: { x: 0, y: 0 }, rotation: 0 }

test.each([
  ['de-DE', 'en-US', '3,456 m', Number.NaN],
  ['en', 'pt-BR', '12,500', Number.NaN],
  ['fr-CA', 'en-US', '3,456 ft 6 in', Number.NaN],
  ['de-DE', 'en-US', '3.456 m', 3.456],
  ['de-DE', 'en-US', '1,234.5 m', 1234.5],
  ['de-DE', 'en-US', '1,234,567', 1234567],
  ['en-GB', 'en-US', '3,456 m', 3456],
  ['no language', 'zh-TW', '3,456 m', 3456],
])('where programs speak %s and the browser %s, "%s" is %d', (language, browserLanguage, text, length) => {
  useComputer(language, browserLanguage)
  expect(Measurement.parseTyped(text, { uom: 'meters' }, false)).toBe(length)
})

test('numbers, measured points and imported ones say what is unsure', () => {
  useComputer('de-DE')
  expect([parseNumber('3,456'), parseNumber('3,456', false)]).toEqual([Number.NaN, 3456])
  const sheet = new Sheet(xyRules(frame), [])
  const [row] = sheet.rows
  sheet.edit(row, 'x', '3,456 m')
  sheet.check(row, 'x')
  expect(row.problems).toMatchObject([{ fields: ['x'], message: explanation }])
  const { markers, messages } = checkImport([['A', '3,456', '1']], ['3', '1', '2'], 'meters', frame, ',')
  expect([markers, ...messages]).toEqual([undefined, explanation])
})
