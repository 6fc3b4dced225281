import { cleanText } from '../xmlText'

export const nonBreakingSpace = '\u00A0'
/** The only line separator in stored texts. */
export const hardLineBreak = '\n'

export function normalizeLineBreaks(text: string): string {
  return cleanText(text).replace(/\r\n?/g, hardLineBreak)
}

/** The lines as they are drawn: the page would run ordinary spaces together. */
export function getLines(text: string): string[] {
  return text.split(hardLineBreak).map(toDrawnLine)
}

export function toDrawnLine(line: string): string {
  return line.trimEnd().replace(/\s/g, nonBreakingSpace)
}
