import { getLines, hardLineBreak, nonBreakingSpace, toDrawnLine } from './lines'

type Measure = (text: string) => number

/**
 * Breaks the text into lines no wider than that. Where there are more of them than allowed, all lines
 * are made about equally long instead, however wide that is. Words are never split.
 */
export function wrapText(text: string, width: number, maxLines: number, measure: Measure): string[] {
  const tokens = tokensOf(text)
  const lines = fillLines(tokens, width, measure)
  return lines.length > maxLines ? balanceLines(tokens, measure(text) / maxLines, measure) : lines
}

/** Words, spaces and line breaks. Spaces count from the second on at the start of a line. */
function tokensOf(text: string): string[] {
  const lines = getLines(text)
  const tokens = lines.flatMap((line, i) => [...(i ? [hardLineBreak] : []), ...wordsOf(line)])
  if (lines.length > 1 && !lines.at(-1)) tokens.push(hardLineBreak)
  return tokens
}

function wordsOf(line: string): string[] {
  const words = line.split(nonBreakingSpace)
  return words.flatMap((word, i) => {
    if (!word) return i ? [nonBreakingSpace] : []
    return i < words.length - 1 ? [word, nonBreakingSpace] : [word]
  })
}

/** Each line takes what fits into the width, and at least one word. */
function fillLines(tokens: readonly string[], width: number, measure: Measure): string[] {
  return breakLines(tokens, (line, token) => {
    if (measure(line + token) <= width) return 'goesOn'
    return line ? 'endsBefore' : 'endsWith'
  })
}

/** Each line ends with the word that reaches beyond the length. */
function balanceLines(tokens: readonly string[], length: number, measure: Measure): string[] {
  return breakLines(tokens, (line, token) => (measure(line + token) <= length ? 'goesOn' : 'endsWith'))
}

type Place = (line: string, token: string) => 'goesOn' | 'endsBefore' | 'endsWith'

function breakLines(tokens: readonly string[], place: Place): string[] {
  const lines: string[] = []
  let line = ''
  let i = 0
  const skipSpaces = () => {
    while (tokens[i] === nonBreakingSpace) i++
  }
  const endLine = () => {
    lines.push(toDrawnLine(line))
    line = ''
    skipSpaces()
  }
  while (i < tokens.length) {
    const token = tokens[i]
    if (token === hardLineBreak) {
      i++
      endLine()
      continue
    }
    const result = place(line, token)
    if (result !== 'endsBefore') {
      line += token
      i++
    }
    if (result === 'goesOn') continue
    endLine()
    // A line that is full at a line break ends there only once.
    if (tokens[i] === hardLineBreak) {
      i++
      skipSpaces()
    }
  }
  return line || !lines.length ? [...lines, toDrawnLine(line)] : lines
}
