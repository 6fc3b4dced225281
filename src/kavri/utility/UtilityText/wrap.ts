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
  return breakLines(tokens, (line) => measure(line) <= width, false)
}

/** Each line ends with the word that reaches beyond the length. */
function balanceLines(tokens: readonly string[], length: number, measure: Measure): string[] {
  return breakLines(tokens, (line) => measure(line) <= length, true)
}

/** @param takesLast whether the word that doesn't fit any more belongs to the line all the same */
function breakLines(
  tokens: readonly string[],
  fits: (line: string) => boolean,
  takesLast: boolean,
): string[] {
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
    if (tokens[i] === hardLineBreak) {
      i++
      endLine()
      continue
    }
    const count = countFitting(tokens, i, fits)
    line = tokens.slice(i, i + count).join('')
    i += count
    if (i === tokens.length || tokens[i] === hardLineBreak) continue
    if (takesLast || !line) line += tokens[i++]
    endLine()
    // A line that is full at a line break ends there only once.
    if (tokens[i] === hardLineBreak) {
      i++
      skipSpaces()
    }
  }
  return line || !lines.length ? [...lines, toDrawnLine(line)] : lines
}

/**
 * How many tokens fit on the line that starts there. To measure a text takes time for each of its letters,
 * so a long line is tried in steps that double, and then halve.
 */
function countFitting(tokens: readonly string[], start: number, fits: (line: string) => boolean): number {
  let [count, step, isGrowing] = [0, 1, true]
  let line = ''
  while (step >= 1) {
    const more = tokens.slice(start + count, start + count + step)
    const isWhole = more.length === step && !more.includes(hardLineBreak)
    if (isWhole && fits(line + more.join(''))) {
      line += more.join('')
      count += step
    } else isGrowing = false
    step = isGrowing ? step * 2 : step / 2
  }
  return count
}
