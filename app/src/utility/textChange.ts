/** How a text differs from the one before: what stands in it between the letters that stayed at both ends. */
export interface TextChange {
  start: number
  end: number
  text: string
}

export function findChange(before: string, after: string): TextChange {
  const most = Math.min(before.length, after.length)
  let start = 0
  while (start < most && before.charCodeAt(start) === after.charCodeAt(start)) start++
  let end = 0
  const [last, lastAfter] = [before.length - 1, after.length - 1]
  while (end < most - start && before.charCodeAt(last - end) === after.charCodeAt(lastAfter - end)) end++
  return { start, end, text: after.slice(start, after.length - end) }
}

export const applyChange = (before: string, { start, end, text }: TextChange) =>
  before.slice(0, start) + text + before.slice(before.length - end)
