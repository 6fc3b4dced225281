/*
 * Checks splitting and wrapping without a page: the measure passed in returns the number of
 * characters, so widths are counts of characters. The last test limits the letters measured, not
 * the time taken.
 */
import { expect, test } from 'vitest'
import { getLines, normalizeLineBreaks } from './lines'
import { wrapText } from './wrap'

const shown = (lines: readonly string[]) => lines.map((line) => line.replaceAll('\u00A0', '_'))

test('line breaks of every system become one kind', () => {
  // The pair \r\n is one break, but \n\r is two, hence the two at the end.
  expect(normalizeLineBreaks('a\r\nb\rc\nd\n\r')).toBe('a\nb\nc\nd\n\n')
})

test.each([
  ['', ['']],
  ['a\n', ['a', '']],
  ['a  b  ', ['a__b']],
  [' \ta\n\n\u2003', ['__a', '', '']],
])('lines of %j', (text, lines) => {
  expect(shown(getLines(text))).toEqual(lines)
})

const manyLines = 99

// Columns are name, text, width, line limit and result. Six words of 2 characters at width 2 would
// need six lines; with a limit of 2, each line takes three words, 8 characters.
test.each([
  ['fits', 'one two', 7, manyLines, ['one two']],
  ['breaks between words', 'one two three', 7, manyLines, ['one two', 'three']],
  ['a long word stays whole', 'a enormous b', 5, manyLines, ['a', 'enormous', 'b']],
  ['spaces at a break go', 'one   two', 3, manyLines, ['one', 'two']],
  ['spaces between words stay', 'a   b', 9, manyLines, ['a   b']],
  ['one leading space is lost', '  a', 9, manyLines, [' a']],
  ['leading spaces of later lines are lost', 'a\n  b', 9, manyLines, ['a', 'b']],
  ['a line break is kept', 'a\n\nb', 9, manyLines, ['a', '', 'b']],
  ['a full line ends once', 'enormous \nb', 3, manyLines, ['enormous', 'b']],
  ['a last empty line stays', 'a\n', 9, manyLines, ['a', '']],
  ['nothing is one empty line', '', 9, manyLines, ['']],
  ['too many lines become long ones', 'aa bb cc dd ee ff', 2, 2, ['aa bb cc', 'dd ee ff']],
  ['one line takes all', 'aa bb cc', 2, 1, ['aa bb cc']],
])('%s', (_, text, width, maxLines, lines) => {
  const wrapped = wrapText(text, width, maxLines, (part) => part.length)
  expect(wrapped.map((line) => line.replaceAll('\u00A0', ' '))).toEqual(lines)
})

test('on long lines, few of the places where they could end are measured', () => {
  let letters = 0
  const measure = (part: string) => {
    letters += part.length
    return part.length
  }
  const text = 'lorem '.repeat(20_000)
  // Width 1 would need 20,000 lines and meets the limit of 2; 1e6 holds all 120,000 characters on
  // one line.
  for (const width of [1, 1e6])
    expect(wrapText(text, width, 2, measure).join(' ').length).toBeCloseTo(text.length, -1)
  // Measuring one long line from its start to each word end would take about 1.2 billion letters;
  // the bound is 12 million for both widths.
  expect(letters).toBeLessThan(100 * text.length)
})
